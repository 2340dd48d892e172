#include "map/chapter_gifts.h"

#include <fmt/format.h>

#include "base/text/text.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/sharing/we_chat_share.h"
#include "map/proxy_map.h"
#include "net/loads/cnet.h"

namespace map {

using device::WeChatShare;
using platform::draw2d::Bitmap;

namespace {

const Value& AnyOf(const Value& list, base::Random& random) {
  return list[list.size() > 0 ? random.below(int(list.size())) : 0];
}

}  // namespace

void ChapterGifts::showS(int chapter) {
  const Value& story = data_.player.progress.story();
  if (!story.isRecord()) return;
  const std::string key = std::to_string(chapter);
  const auto flag = [&](const char* name) {
    return story[fmt::format("g{}{}", chapter, name)].toInt() == 1;
  };
  if (!flag("tgs")) {
    if (!common::PassJudge(data_.mapCfg, story, chapter)) return AddMsg(data_.text("notAllPass"));
    return data_.server().GetBestJudgeReword(key, MapData::STORY, ProxyMap::ForWinning);
  }
  if (flag("ssed")) {
    if (!common::SJudge(data_.mapCfg, story, chapter)) {
      return AddMsg(base::ReplaceFirst(data_.text("notAllS"), "@gift@", SecondOf(chapter)));
    }
    return data_.server().GetBestJudgeReword(key, MapData::STORY, ProxyMap::ForBestGrades);
  }
  const auto answer = [this, chapter](const core::MsgAnswer& chosen) {
    if (chosen.button == 0) Share(chapter);
  };
  const auto& texts = game.configuration;
  AddMsg({.info = base::ReplaceFirst(data_.text("share"), "@instance@",
                                     data_.language()["number"][chapter].textOr("")),
          .btns = {{texts.text("base", "btn_share"), texts.text("base", "btn_cancle")}},
          .callBackFun = {this, answer}});
}

std::string ChapterGifts::SecondOf(int chapter) const {
  std::vector<std::string> clothes;
  for (const auto& [key, clothing] : game.tables["propsConFas"].entries()) {
    if (clothing["chapter"].intOr(-1) == chapter) clothes.push_back(clothing["name"].textOr(""));
  }
  return clothes.empty() ? data_.text("secondGift") : base::Join(clothes, "、");
}

void ChapterGifts::Share(int chapter) {
  const Value& pictures = data_.language()["ShareObj0"][chapter]["pic"];
  const std::string url = AnyOf(pictures, game.ground.random).textOr("");
  if (url.empty()) return SharePicture(chapter, {});
  game.ground.net.LoadURL(
      {.address = url}, net::TYPE_PHOTO,
      {this, [this, chapter](const Value& picture, const net::Request&) {
         SharePicture(chapter, picture.hostAs<Bitmap>());
       }},
      {this, [this, chapter](const std::string&, const net::Request&) {
         SharePicture(chapter, {});
       }});
}

void ChapterGifts::SharePicture(int chapter, const base::Ref<Bitmap>& picture) {
  const Value& texts = data_.language()["ShareObj0"][chapter];
  const std::string text = AnyOf(texts["intr"], game.ground.random).textOr("");
  const auto shared = [this, chapter](int result) {
    if (result != WeChatShare::RESULT_SUCCESS) {
      return AddMsg(game.configuration.text("base", "share_err"));
    }
    data_.server().sendShare(std::to_string(chapter));
  };
  game.ground.device.share.Share(text, AnyOf(texts["url"], game.ground.random).textOr(""), text,
                                 picture, {this, shared});
}

}  // namespace map
