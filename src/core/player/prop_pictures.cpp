#include "core/player/prop_pictures.h"

#include "base/events/guarded.h"

namespace core {

using base::Value;
using platform::draw2d::Bitmap;
using platform::draw2d::Texture;

int PropPictures::GetPropTexture(const std::string& propId, CallBack callBack) {
  if (propId.empty() || !callBack) return 1;
  waiting_.push_back({propId, std::move(callBack)});
  Next();
  return 0;
}

void PropPictures::Next() {
  if (busy_ || waiting_.empty()) return;
  busy_ = true;
  if (!tables_["propsCon"].isContainer()) return End(PropPicture::CODE_MIS_PROP_CON);
  const Value& item = tables_.item(waiting_.front().propId);
  if (item.isNothing()) return End(PropPicture::CODE_MIS_PROP_CFG);
  net_.LoadPhoto("res/nomalRes/props/" + std::to_string(item["picID"].toInt()) + ".png",
                 {this,
                  [this](const Value& picture, const net::Request&) {
                    End(PropPicture::CODE_SUCCESS, Texture::Make(picture.hostAs<Bitmap>()));
                  }},
                 {this, [this](const std::string&, const net::Request&) {
                    End(PropPicture::CODE_MIS_PROP_RES);
                  }});
}

void PropPictures::End(PropPicture::Code code, base::Ref<Texture> texture) {
  const PropItem item = std::move(waiting_.front());
  waiting_.pop_front();
  base::Guarded("picture of an item", [&] {
    item.callBack({code, item.propId, std::move(texture)});
  });
  busy_ = false;
  Next();
}

}  // namespace core
