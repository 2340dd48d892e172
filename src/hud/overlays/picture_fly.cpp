#include "hud/overlays/picture_fly.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "net/loads/cnet.h"

namespace hud {

namespace {

constexpr int kWithoutBanner = 10, kHold = 30;  // a kind of stage; frames
constexpr double kStoryWidth = 755.0 / 512;

}  // namespace

PictureFly::PictureFly(ui::SLUIMaker& maker, const Value& other, base::Callback<> callBack)
    : maker_(maker), other_(other), callBack_(std::move(callBack)) {}

void PictureFly::Start() {
  const int gameType = other_["gameType"].toInt();
  const auto name = other_["nameTexture"].hostAs<Texture>();
  if (!other_.isRecord() || gameType == kWithoutBanner || (gameType == 0 && !name)) return End();
  if (gameType == 0) return Build(name, kStoryWidth);
  maker_.game.ground.net.LoadPhoto(
      "res/nomalRes/fight/kstz.png",
      {this, [this](const Value& picture, const net::Request&) {
         if (scope_.cancelled()) return;
         Build(Texture::Make(picture.hostAs<platform::draw2d::Bitmap>()), 1);
       }},
      {this, [this](const std::string&, const net::Request&) { End(); }});
}

void PictureFly::Build(const Ref<Texture>& name, double stretch) {
  sheet_ = MakeRef<Sheet>(maker_);
  name_ = std::make_unique<FlyingName>(*sheet_, other_, name, stretch);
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
  if (scope_.cancelled()) return;
  const Ref<PictureFly> keep(this);
  Release();
  callBack_();
}

void PictureFly::Release() {
  scope_.Cancel();
  if (sheet_) sheet_->Dispose();
  sheet_ = {};
}

}  // namespace hud
