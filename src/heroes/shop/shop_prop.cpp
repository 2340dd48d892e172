#include "heroes/shop/shop_prop.h"

#include "protocol/goods.h"

namespace heroes {

using protocol::Goods, protocol::GoodsOf;

namespace {

constexpr Rect kCurrency{30, 142, 34, 34};
constexpr std::uint32_t kInk = 0x141B2D;
constexpr double kNameSize = 23, kPriceSize = 28;

}  // namespace

ShopProp::ShopProp(ui::SLUIMaker& maker)
    : picture_(MakeRef<UrlImage>(maker, Rect{45, 12, 92, 92})),
      name_(LineAt({4, 106, 174, 32}, kNameSize, "", kInk)),
      price_(LineAt({64, 141, 90, 36}, kPriceSize)),
      gold_(PictureAt(maker, GoodsOf(Goods::Gold)->picture, kCurrency)),
      diamonds_(PictureAt(maker, GoodsOf(Goods::Diamonds)->picture, kCurrency)) {
  Add(PictureAt(maker, "kuang_dan_all", {0, 0, 182, 190}));
  Add(PictureAt(maker, "back_black_all", {21, 140, 140, 38}));
  for (const Ref<Node>& part :
       {Ref<Node>(picture_), Ref<Node>(name_), Ref<Node>(price_), gold_, diamonds_}) {
    Add(part);
  }
}

void ShopProp::Show(const Value& good) {
  picture_->Show(PropPicUrl(good["picID"].toInt()));
  Write(*name_, good["name"].textOr(""), kNameSize);
  Write(*price_, std::to_string(good["buyPrice"].toInt()), kPriceSize);
  const bool forGold = protocol::MoneyOf(good["buyMoney"].toInt()) == Goods::Gold;
  gold_->SetVisible(forGold);
  diamonds_->SetVisible(!forGold);
}

}  // namespace heroes
