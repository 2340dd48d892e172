// What players are called, how they look to others, and by what account they come in.
#include "base/codec/codec.h"
#include "localserver/calls/call.h"
#include "localserver/players/goods.h"
#include "localserver/players/names.h"
#include "protocol/constants.h"

namespace localserver {
namespace {

// Changes how a player appears and ties his record to an account. Names and pictures are checked
// first, then paid for in diamonds, then written to part 4, with the photo itself in part 9.
// Accounts take two steps: HashPasswords puts the hashes into the payload, and BindAccount reads
// them there, so it has to run second. This limit applies to the decoded name, not to the Base64
// text in which it arrives and is kept.
constexpr std::size_t kLongestName = 6;

// Changes cost diamonds, as many as the table "pubinfo" says.
void Pay(Call& call, const char* price) {
  const int cost = call.world.tables.Get("pubinfo")[price].toInt();
  Buy(call.player, base::Value::List({Amount(Goods::Diamonds, cost)}));
}

}  // namespace

// The first name is free.
void ChangeNickname(Call& call) {
  // The rule is checked on the decoded text, and the name is encoded anew for the record, so what
  // is stored comes from the checked name.
  const std::string name = base::DecodeBase64(call.payload["nickName"].textOr(""));
  if (!IsName(name, 1, kLongestName)) throw Refusal("名字要用1到6个汉字、字母或数字。");
  Player& player = call.player;
  // Must be asked before the new name is set, or each change would look like a later one and cost
  // diamonds.
  const bool first = player.Get("4.nickName").textOr("").empty();
  if (!first) Pay(call, "cgNameNeed");
  player.Set("4.nickName", base::EncodeBase64(name));
}

void RandomNickname(Call& call) {
  constexpr const char* kHow[] = {"夜归的", "爱笑的", "不睡的", "翻墙的", "路过的",
                                  "唱歌的", "怕冷的", "迟到的", "带伞的", "想家的"};
  constexpr const char* kWho[] = {"猫",   "橘子", "拳手", "灯",   "云",
                                  "邻居", "雨",   "鱼",   "月亮", "面包"};
  base::Random& random = call.world.random;
  // A proposal, with nothing stored or paid. Three characters and at most two more make five,
  // within the limit of six.
  call.returndata().Set("nickName", std::string(kHow[random.below(std::size(kHow))]) +
                                        kWho[random.below(std::size(kWho))]);
}

void ChangeHeadSystem(Call& call) {
  constexpr int kHeads = 16;
  const base::Value& wanted = call.payload["headPic"];
  const int head = wanted.toInt();
  // A missing number is refused by itself, as it would otherwise read as 0, which is a valid
  // picture.
  if (wanted.isNothing() || head < 0 || head >= kHeads) throw Refusal("没有这个头像。");
  Pay(call, "cgHeadPicNeed");
  call.player.Set("4.headPic", head);
  call.player.Set("4.headType", 0);
}

// Others fetch it by the time at which it was made.
void ChangeHeadCustom(Call& call) {
  constexpr std::size_t kLongest = 256 << 10;
  const std::string data = call.payload["headData"].textOr("");
  // Measured on the encoded text, before the work of decoding. 256 KiB of it hold a picture of
  // about 192 KiB.
  if (data.size() > kLongest) throw Refusal("照片太大了。");
  const std::string picture = base::DecodeBase64(data, protocol::BASE64_CHARS_Encode);
  // A JPEG begins with these three bytes. Nothing beyond them is examined here.
  if (!picture.starts_with("\xFF\xD8\xFF")) throw Refusal("这张照片看不清。");
  Pay(call, "cgHeadPicNeed");
  // Kept in its encoded form; the decoded picture served for the check alone.
  call.player.Set("9.headData", data);
  call.player.Set("4.headType", 1);
  call.player.Set("4.headTime", call.world.now());
}

void HashPasswords(Accounts& accounts, base::Value payload) {
  const base::Value& old = payload["oldpassword"];
  // An absent old password goes in as empty text. BindAccount tells the two cases apart by the
  // field itself, not by its hash.
  const Accounts::NewPassword made =
      accounts.Prepare(payload["account"].textOr(""), old.isNothing() ? "" : old.toText(),
                       payload["password"].textOr(""));
  payload.Set("hash", made.hash);
  payload.Set("oldhash", made.old);
}

// His record tells him, too, so that it is known when the answer is lost.
void BindAccount(Call& call) {
  constexpr const char* kAddress = "0.account";
  Accounts& accounts = call.world.accounts;
  const std::string& uid = call.player.uid();
  const std::string account = call.payload["account"].textOr("");
  const Accounts::NewPassword password{.hash = call.payload["hash"].textOr(""),
                                       .old = call.payload["oldhash"].textOr("")};
  // The presence of "oldpassword" decides: with it an existing password is changed, without it an
  // account is bound.
  if (!call.payload["oldpassword"].isNothing()) {
    if (!accounts.ChangePassword(uid, account, password)) {
      throw Refusal("原来的密码不对，或新密码不是4到20个字母或数字。");
    }
    call.Tell("密码换好了。");
  } else {
    // Just a successful binding leaves the switch; the other results throw, so "errorCode" 0 is
    // never set after a failure.
    switch (accounts.Bind(uid, account, password)) {
      case Accounts::Bound::Yes:
        call.player.Set(kAddress, account);
        break;
      case Accounts::Bound::NameTaken:
        throw Refusal("这个邮箱已经有人用了。");
      case Accounts::Bound::HasOne:
        throw Refusal("你已经绑定过邮箱" + call.player.Get(kAddress).textOr("") + "了。");
      case Accounts::Bound::BrokenRule:
        throw Refusal("账号要写邮箱，密码要写4到20个字母或数字。");
    }
  }
  call.returndata().Set("errorCode", 0);
}

void InformationText(Call& call) {
  call.returndata().Set("sysinfo",
                        "<b>屋里的消息</b><br>今晚十点修水管，<br>十分钟就好，灯不灭。<br>"
                        "<font size='17' color='#7C7A78'>安全屋 " +
                            std::string(protocol::ver) + "</font>");
}

}  // namespace localserver
