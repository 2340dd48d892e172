#include "hub/overlay/head_picture.h"

#include "hub/data/role_vo.h"
#include "hub/sf_config.h"
#include "net/loads/texture_restore.h"

namespace hub {
namespace {

constexpr double kSide = 128, kEdge = 10, kFadeTime = 0.5;

}  // namespace

HeadPicture::HeadPicture(Board& board) : board_(board), txt_(NewLine(80, 30, 32, "青铃兄X黑白")) {
  asLayer = true;
  SetPosition(kEdge, kEdge);
  SetScale(board.stage.s);
  txt_->SetPosition(-2, kSide - 30);
  Add(picture_);
  Add(txt_);
  const double side = kSide * board.stage.s;
  board.areas.Set(SfConfig::HEAD, {.eventArea = {kEdge, kEdge, side, side}});
}

void HeadPicture::Dispose() {
  fade_.Cancel();
  board_.ground().textures.DltTexture(picture_->texture());
  Container::Dispose();
}

void HeadPicture::refreshHead(const std::string& url, int level, int state) {
  url_ = url;
  level_ = level;
  state_ = state;
  picture_->texture() ? Fade(0, {this, &HeadPicture::Load}) : Load();
}

void HeadPicture::refreshLevel(int level) {
  level_ = level;
  ShowLevel();
}

// By the time it comes, somebody else may be on show.
void HeadPicture::Load() {
  core::Ground& ground = board_.ground();
  const auto answer = [this, url = url_](const Ref<Texture>& picture) {
    if (url == url_ && parent()) Show(picture);
  };
  ground.net.LoadURL(
      {.address = ground.net.ResetLocalURL(url_)}, net::TYPE_PHOTO,
      {this, [answer](const Value& picture, const net::Request&) {
         answer(Texture::Make(picture.hostAs<platform::draw2d::Bitmap>()));
       }},
      {this, [answer](const std::string&, const net::Request&) { answer({}); }});
}

// Without a picture only his level shows.
void HeadPicture::Show(const Ref<Texture>& picture) {
  net::TextureRestore& restore = board_.ground().textures;
  restore.DltTexture(picture_->texture());
  if (picture) restore.AddTextureBmd(picture, url_);
  picture_->SetTexture(picture);
  if (picture) picture_->FitToTexture();
  ShowLevel();
  Fade(1, {});
}

void HeadPicture::ShowLevel() {
  txt_->SetText("LV" + std::to_string(level_));
  txt_->SetVisible(state_ != RoleVo::kAsleep);
}

void HeadPicture::Fade(double alpha, base::Callback<> done) {
  fade_.Cancel();
  fade_ = board_.Move(Ref<Node>(this), kFadeTime, {{"alpha", alpha}}, std::move(done));
}

}  // namespace hub
