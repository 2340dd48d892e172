#include "ui/widgets/pictures/sl_frame_clip.h"

#include <cmath>

#include "base/events/error.h"
#include "base/properties/properties_builder.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "net/files/file_manager.h"
#include "platform/draw2d/texture/atlas.h"
#include "ui/widgets/base/rect_value.h"

namespace ui {

using platform::draw2d::Atlas;
using platform::draw2d::FrameClip;
using platform::draw2d::TextureFrame;

namespace {

// The frames that a sheet names prefix1, prefix2, …
std::vector<Ref<Texture>> FramesOf(const Atlas& atlas, const std::string& prefix) {
  std::vector<Ref<Texture>> frames;
  for (int i = 1; i <= atlas.count(); ++i) {
    const std::string name = prefix + std::to_string(i);
    frames.push_back(atlas.Get(name));
    if (!frames.back()) throw base::DataError("an animation lacks its frame " + name);
  }
  return frames;
}

}  // namespace

void SLFrameClip::Init(Arguments arguments) {
  setFrame = -1;
  loop_ = true;
  readyStart = false;
  readyCall = arguments[0];
}

// ---- Where the frames come from

void SLFrameClip::ForgetSource() {
  ++source_;
  picture_.Drop();
}

void SLFrameClip::LoadSource(const std::string& url) {
  ForgetSource();
  picture_.Load(this, url, [this](const Ref<Texture>& texture, const std::string& error) {
    if (error.empty()) {
      Cut(texture);
    } else {
      picture_.Drop();
    }
  });
}

void SLFrameClip::LoadRourceWithXML(const std::string& url, const std::string& sheetUrl,
                                    const std::string& prefix) {
  ForgetSource();
  core::Ground& ground = maker_.game.ground;
  const auto entry = [&](const std::string& path) {
    return ground.loads.createUrlLoader(ground.fileManager.getUrlNativePath(path));
  };
  const auto build = [this, prefix, source = source_](std::vector<net::LoadEntry>& files) {
    if (source != source_) return;
    for (const net::LoadEntry& file : files) {
      if (file.error) throw base::DataError(file.errorInfo);
    }
    const Atlas atlas(Texture::Decode(files[0].data.bytes()), files[1].data.bytes()->view());
    SetSrcTexture(FramesOf(atlas, prefix));
  };
  ground.loads.LoadBatchList({entry(url), entry(sheetUrl)}, {this, build});
}

void SLFrameClip::SetSrcTextureData(const Ref<Texture>& picture) {
  ForgetSource();
  Cut(picture);
}

void SLFrameClip::Cut(const Ref<Texture>& picture) {
  if (!setRect) throw base::DataError("rect can not be null!");
  std::vector<Ref<Texture>> frames;
  const double width = setRect->width, height = setRect->height;
  if (picture && width > 0 && height > 0) {
    constexpr double kMost = 1000;
    const double across = std::floor(picture->width() / width);
    const double down = std::ceil(picture->height() / height);
    if (!(across * down <= kMost)) throw base::DataError("rect is too small: so many frames");
    const int columns = int(across), rows = int(down);
    // The last row may reach below the picture: its frames are as large as the others.
    const TextureFrame whole{0, 0, width, height};
    for (int i = 0; i < columns * rows; ++i) {
      const Rect part{i % columns * width, i / columns * height, width, height};
      frames.push_back(picture->Sub(part, whole));
    }
  }
  Play(std::move(frames));
}

void SLFrameClip::SetSrcTexture(std::vector<Ref<Texture>> frames) {
  ForgetSource();
  Play(std::move(frames));
}

void SLFrameClip::Play(std::vector<Ref<Texture>> frames) {
  if (clip_) clip_->Dispose();
  clip_.reset();
  if (frames.empty()) return;
  clip_ = base::MakeRef<FrameClip>(std::move(frames), setFrame > 0 ? setFrame : DEFAULTFPS);
  clip_->loop = loop_;
  if (!readyStart) clip_->Stop();
  Add(clip_);
  readyCall();
}

// ---- Playing

void SLFrameClip::play() {
  if (clip_) clip_->Play();
}
void SLFrameClip::pause() {
  if (clip_) clip_->Pause();
}
void SLFrameClip::stop() {
  if (clip_) clip_->Stop();
}

void SLFrameClip::SetLoop(bool on) { (clip_ ? clip_->loop : loop_) = on; }

void SLFrameClip::Dispose() {
  ForgetSource();
  Widget::Dispose();
  clip_.reset();
  setRect.reset();
  readyCall = Value();
}

Value SLFrameClip::rectValue() const { return setRect ? ValueOf(*setRect) : Value(nullptr); }
void SLFrameClip::SetRectValue(const Value& rect) {
  setRect = RectOf(rect);
  Resized();
}

// Until its picture comes it takes the room of a frame: sizes and touches of the item go by it.
Rect SLFrameClip::Measure() const {
  if (clip_ || !setRect) return Widget::Measure();
  return {0, 0, setRect->width, setRect->height};
}

const base::PropertyTable& SLFrameClip::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLFrameClip>("SLFrameClip", &Widget::Properties())
          .Value<&SLFrameClip::rectValue, &SLFrameClip::SetRectValue>("setRect")
          .Whole<&SLFrameClip::setFrame>("setFrame")
          .Bool<&SLFrameClip::readyStart>("readyStart")
          .Bool<&SLFrameClip::loop, &SLFrameClip::SetLoop>("loop")
          .Method<&SLFrameClip::LoadSource>("LoadSource")
          .Method<&SLFrameClip::LoadRourceWithXML>("LoadRourceWithXML")
          .Method<&SLFrameClip::play>("play")
          .Method<&SLFrameClip::pause>("pause")
          .Method<&SLFrameClip::stop>("stop");
  return table;
}

}  // namespace ui
