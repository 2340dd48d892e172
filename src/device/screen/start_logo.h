// start_logo.h
// What the player sees while the screen is measured: the logo on black, with a sound. It fades out
// when the title screen is there.
#pragma once

#include "base/time/frames.h"
#include "platform/app/picture/surface.h"
#include "platform/draw2d/tree/container.h"

namespace device {

class StartLogo : public base::Counted {
 public:
  StartLogo(base::Frames& frames, const base::Ref<platform::draw2d::Container>& ctn,
            base::Ref<platform::draw2d::Node> logo);

  // In the middle of the stage, on a background that covers it. Each change of the size shows it
  // anew.
  void Show(platform::app::Size stage);
  bool shown() const { return logo_ != nullptr; }

  // Fades it out and calls back; at once when there is none. A second call while it fades only
  // hurries it.
  void Release(base::Callback<> done, double ms);

 private:
  void Step();
  void Remove();

  base::Frames& frames_;
  base::Ref<platform::draw2d::Node> back_, logo_;
  base::Handle<> fade_;
  double left_ = 0, total_ = 0;  // ms
  base::Callback<> done_;
};

}  // namespace device
