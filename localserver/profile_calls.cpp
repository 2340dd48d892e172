// What players are called.
#include "base/codec/codec.h"
#include "base/text/text.h"
#include "localserver/call.h"

namespace localserver {
namespace {

constexpr std::size_t kLongestName = 6;

// The range is tested per UTF-16 unit: a sign beyond U+FFFF comes as two surrogates, which lie in
// none of the ranges, so emoji are refused.
bool mayStandInName(char16_t sign) {
  return (sign >= u'0' && sign <= u'9') || (sign >= u'a' && sign <= u'z') ||
         (sign >= u'A' && sign <= u'Z') || (sign >= u'一' && sign <= u'龥');
}

}  // namespace

// The first name is free.
void ChangeNickname(Call& call) {
  const std::string name = base::DecodeBase64(call.payload["nickName"].textOr(""));
  const std::u16string signs = base::Utf16(name).units();
  // An empty name needs its own test, since `all_of` is true for no signs. A missing "nickName"
  // ends here too.
  if (signs.empty() || signs.size() > kLongestName ||
      !std::all_of(signs.begin(), signs.end(), mayStandInName)) {
    throw Refusal("名字要用1到6个汉字、字母或数字。");
  }
  Player& player = call.player;
  const bool first = player.Get("4.nickName").textOr("").empty();
  const int cost = first ? 0 : call.world.tables.Get("pubinfo")["cgNameNeed"].toInt();
  // Refused before anything is changed, so a player who can't pay keeps both money and name.
  if (player.Get("0.userMoney").toInt() < cost) throw Refusal("钻石不够。");
  if (cost > 0) player.Add("0.userMoney", -cost);
  player.Set("4.nickName", base::EncodeBase64(name));
}

void RandomNickname(Call& call) {
  constexpr const char* kHow[] = {"夜归的", "爱笑的", "不睡的", "翻墙的", "路过的",
                                  "唱歌的", "怕冷的", "迟到的", "带伞的", "想家的"};
  constexpr const char* kWho[] = {"猫", "橘子", "拳手", "灯", "云", "邻居", "雨", "鱼", "月亮", "面包"};
  base::Random& random = call.world.random;
  // Only a suggestion: nothing is stored. The longest pair has 3 + 2 = 5 signs, within
  // `kLongestName`.
  call.returndata().Set("nickName", std::string(kHow[random.below(std::size(kHow))]) +
                                        kWho[random.below(std::size(kWho))]);
}

}  // namespace localserver
