// sl_frame_clip.h
// A short animation: frames that lie side by side in one picture, or that a sheet names by a prefix
// and a number.
//
//   auto sign = base::MakeRef<SLFrameClip>(maker);
//   sign->Init();
//   sign->setRect = Rect{0, 0, 80, 80};
//   sign->readyStart = true;
//   sign->LoadSource("res/library/Cbusy.png");
#pragma once

#include <vector>

#include "platform/draw2d/tree/frame_clip.h"
#include "ui/sl_ui_maker.h"
#include "ui/widgets/base/picture_use.h"

namespace ui {

class SLFrameClip : public Widget {
 public:
  static constexpr int DEFAULTFPS = 12;

  explicit SLFrameClip(SLUIMaker& maker) : maker_(maker), picture_(maker) {}

  // readyCall
  void Init(Arguments arguments = {}) override;

  std::optional<Rect> setRect;  // the size of one frame in a picture
  int setFrame = -1;            // frames a second; 0 or less: the usual ones
  bool readyStart = false;      // else it stands on its first frame
  Value readyCall;              // each time there is another animation

  // Each source takes the place of the former one; a late answer counts for nothing then. One that
  // cannot be had shows nothing.
  void LoadSource(const std::string& url);
  void LoadRourceWithXML(const std::string& url, const std::string& sheetUrl,
                         const std::string& prefix);
  // Row by row. Throws without the size of a frame.
  void SetSrcTextureData(const Ref<Texture>& picture);
  void SetSrcTexture(std::vector<Ref<Texture>> frames);

  void play();
  void pause();
  void stop();  // back to the first frame
  // Of the present animation, and false without one. Written before there is one, it holds for all.
  bool loop() const { return clip_ && clip_->loop; }
  void SetLoop(bool on);

  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 protected:
  Rect Measure() const override;

 private:
  void ForgetSource();
  void Cut(const Ref<Texture>& picture);
  void Play(std::vector<Ref<Texture>> frames);
  Value rectValue() const;
  void SetRectValue(const Value& rect);

  SLUIMaker& maker_;
  PictureUse picture_;
  int source_ = 0;  // counts them
  bool loop_ = true;
  Ref<platform::draw2d::FrameClip> clip_;
};

}  // namespace ui
