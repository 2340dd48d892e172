#include "hub/overlay/image_btn.h"

#include <cmath>

#include "net/loads/texture_restore.h"

namespace hub {

void ImageBtn::init(const Ref<Texture>& defaultTexture, CallBack callBack, Align align) {
  defaultTexture_ = defaultTexture;
  callBack_ = std::move(callBack);
  align_ = align;
}

void ImageBtn::setImgByPath_PNG(const std::string& url) {
  Stop();
  picURL_ = url;
  if (url.empty()) return ShowBtnBmd(defaultTexture_);
  const auto ok = [this](const Value& picture, const net::Request&) {
    loadCode_ = kLoaded;
    ShowBtnBmd(Texture::Make(picture.hostAs<platform::draw2d::Bitmap>()));
  };
  const auto failed = [this](const std::string&, const net::Request&) {
    loadCode_ = kFailed;
    ShowBtnBmd(defaultTexture_);
  };
  net::CNet& net = place_.ground().net;
  loadId_ =
      net.LoadURL({.address = net.ResetLocalURL(url)}, net::TYPE_PHOTO, {this, ok}, {this, failed});
}

void ImageBtn::ShowBtnBmd(const Ref<Texture>& picture) {
  DropPicture();
  if (!icon_) {
    icon_ = MakeRef<Image>();
    icon_->SetScale(place_.stage.s);
    Add(icon_);
  }
  icon_->SetTexture(picture);
  icon_->FitToTexture();
  if (picture && picture != defaultTexture_) {
    place_.ground().textures.AddTextureBmd(picture, picURL_);
  }
  if (align_ == kCentre) {
    icon_->SetPosition(-std::ceil(int(icon_->width()) / 2.0),
                       -std::ceil(int(icon_->height()) / 2.0));
  }
  callBack_(loadCode_);
}

// The usual picture is everybody's.
void ImageBtn::DropPicture() {
  if (icon_ && icon_->texture() != defaultTexture_) {
    place_.ground().textures.DltTexture(icon_->texture());
  }
}

void ImageBtn::Stop() {
  if (loadId_ > 0) place_.ground().net.KillURL(std::exchange(loadId_, -1));
}

void ImageBtn::Release() {
  callBack_ = {};
  Stop();
  DropPicture();
  picURL_.clear();
  loadCode_ = kNone;
  if (icon_) icon_->Dispose();
  icon_.reset();
  defaultTexture_.reset();
}

void ImageBtn::Dispose() {
  Release();
  Container::Dispose();
}

}  // namespace hub
