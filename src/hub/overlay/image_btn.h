// image_btn.h
// A picture by its address, and another one while it cannot be had.
#pragma once

#include "hub/site.h"

namespace hub {

class ImageBtn : public Container {
 public:
  enum Align { kCentre, kLeft };  // where its own place lies in the picture
  // How the last load ended.
  enum Code { kNone = -1, kLoaded, kFailed };
  using CallBack = base::Callback<Code>;  // there is another picture

  explicit ImageBtn(const Site& place) : place_(place) {}

  void init(const Ref<Texture>& defaultTexture, CallBack callBack, Align align = kCentre);
  // The last address counts. An empty one shows the usual picture, inside the call.
  void setImgByPath_PNG(const std::string& url);
  void Release();

  void Dispose() override;

 private:
  void ShowBtnBmd(const Ref<Texture>& picture);
  void DropPicture();
  void Stop();

  const Site& place_;
  Ref<Texture> defaultTexture_;
  CallBack callBack_;
  Align align_ = kCentre;
  std::string picURL_;
  int loadId_ = -1;
  Code loadCode_ = kNone;
  Ref<Image> icon_;
};

}  // namespace hub
