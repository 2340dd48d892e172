#include "ui/widgets/ring/sl_scroll_data_item.h"

namespace ui {

void SLScrollDataItem::SetTextureData(const TextureData& data) {
  picture_.Drop();
  asked_ = false;
  data_ = data;
  loadCallback();
  SetNowShowState(shown_);  // which may load it
}

void SLScrollDataItem::SetNowShowState(bool shown) {
  shown_ = shown;
  if (shown && isCanShowPic && !data_.texture && !data_.url.empty() && !asked_) Load();
}

void SLScrollDataItem::Load() {
  asked_ = true;
  picture_.Load(this, data_.url, [this](const Ref<Texture>& texture, const std::string& error) {
    if (!error.empty()) return;
    data_.texture = texture;
    if (shown_) loadCallback();
  });
}

}  // namespace ui
