// frame_event.h
// Functions that run at every frame and are known by themselves, without a handle: a front on
// `base::Frames`. A function is there at most once.
#pragma once

#include <vector>

#include "base/time/frames.h"
#include "base/value/value.h"

namespace common::loading {

class FrameEvent {
 public:
  using Function = base::Callback<const base::Value&>;

  explicit FrameEvent(base::Frames& frames) : frames_(frames) {}

  // From the next frame on; a function that is there already keeps its first `param`.
  void RegistFrameFun(Function callBack, base::Value param = {});
  void DeleteFrameFun(const Function& callBack);

 private:
  struct Entry {
    Function callBack;
    base::Handle<> handle;
  };

  base::Frames& frames_;
  base::Scope scope_;
  std::vector<Entry> frameFunList_;
};

}  // namespace common::loading
