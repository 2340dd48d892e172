// sl_scroll_data_item.h
// A card of a ring: its name, its picture, and who hears of a tap on it. A picture by address is
// loaded when the card is shown for the first time.
#pragma once

#include "ui/widgets/base/picture_use.h"

namespace ui {

class SLScrollDataItem : public base::Counted {
 public:
  // A picture, or the address of one; without either the card is a plain plate.
  struct TextureData {
    Ref<Texture> texture = {};
    std::string url = {};
    double x = 0, y = 0;           // in the card
    double width = 0, height = 0;  // 0: its own
  };
  // Hears the name and the parameter that the card was given.
  using ClickCall = base::Callback<const std::string&, const Value&>;

  SLScrollDataItem(SLUIMaker& maker, std::string name, int defaultPow)
      : name(std::move(name)), defaultPow(defaultPow), picture_(maker) {}

  const std::string name;
  const int defaultPow;  // cards stand in this order
  ClickCall clickCall;
  Value clickcallParam;
  void Callback() const { clickCall(name, clickcallParam); }

  const TextureData& textureData() const { return data_; }
  void SetTextureData(const TextureData& data);
  // None while pictures may not be shown.
  Ref<Texture> texture() const { return isCanShowPic ? data_.texture : nullptr; }
  bool isCanShowPic = false;
  // Who shows the card hears that its picture has come.
  base::Callback<> loadCallback;
  void SetNowShowState(bool shown);

 private:
  void Load();

  TextureData data_;
  PictureUse picture_;
  bool asked_ = false;  // for the picture of this address; it is not asked for twice
  bool shown_ = false;
};

}  // namespace ui
