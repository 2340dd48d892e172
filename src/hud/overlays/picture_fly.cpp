/*
 * Plays the opening banner and then calls back. Start picks the name's picture, Build puts it on a
 * sheet, and OnFrame takes it through flying in, 30 frames of blinking and flying out. Practice, a
 * missing name and a failed load go straight to End, so the fight need not wait for a banner.
 */
#include "hud/overlays/picture_fly.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "net/loads/cnet.h"

namespace hud {

using protocol::GameType;

namespace {

constexpr int kHold = 30;  // frames
constexpr double kStoryWidth = 755.0 / 512;

}  // namespace

PictureFly::PictureFly(ui::SLUIMaker& maker, const world::FightOrder& order,
                       base::Callback<> callBack)
    : maker_(maker), order_(order), callBack_(std::move(callBack)) {}

void PictureFly::Start() {
  const Ref<Texture>& name = order_.brief.banner.name;
  if (order_.type == GameType::Practice) return End();
  if (order_.type == GameType::Story) return name ? Build(name, kStoryWidth) : End();
  maker_.game.ground.net.LoadPhoto(
      "res/nomalRes/fight/kstz.png",
      {this, [this](const Value& picture, const net::Request&) {
         // A picture that arrives after the release must not build a new sheet.
         if (scope_.cancelled()) return;
         Build(Texture::Make(picture.hostAs<platform::draw2d::Bitmap>()), 1);
       }},
      {this, [this](const std::string&, const net::Request&) { End(); }});
}

void PictureFly::Build(const Ref<Texture>& name, double stretch) {
  sheet_ = MakeRef<Sheet>(maker_);
  name_ = std::make_unique<FlyingName>(*sheet_, order_, name, stretch);
  maker_.game.PlaySound("huachuguanqia");
  scope_.Own(sheet_->EveryFrame({this, &PictureFly::OnFrame}));
}

void PictureFly::OnFrame() {
  if (name_->FlyIn()) return;
  if (stopFrame_ < kHold) {
    ++stopFrame_;
    return name_->Blink();
  }
  if (!name_->FlyOut()) End();
}

void PictureFly::End() {
  // Release cancels the scope, so this also keeps a second end from calling back.
  if (scope_.cancelled()) return;
  // The callback may drop the last reference to this object while End is still running.
  const Ref<PictureFly> keep(this);
  // Frames and sheet are gone before the callback runs.
  Release();
  callBack_();
}

void PictureFly::Release() {
  scope_.Cancel();
  if (sheet_) sheet_->Dispose();
  sheet_ = {};
}

}  // namespace hud
