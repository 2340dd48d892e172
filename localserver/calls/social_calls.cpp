// The calls by which players meet: letters, and whom they follow or do not want to hear.
#include "base/text/text.h"
#include "localserver/calls/call.h"
#include "localserver/players/goods.h"
#include "localserver/players/letters.h"

namespace localserver {
namespace {

using base::Value;

constexpr int kMost = 100;  // entries of any answer

int Wanted(const Value& number) { return std::clamp(number.toInt(), 0, kMost); }

// Follows somebody, or no longer; so with those who are blocked. Who asks again has missed the
// answer, and is told once more.
void Mark(Call& call, const std::string& list) {
  constexpr std::size_t kMostMarked = 100;
  const std::string uid = call.payload["uid"].toText();
  const std::string path = "5." + list, entry = path + ".u" + uid;
  const bool isMarked = call.player.Get(entry).isRecord();
  if (call.payload["act"].toInt() != 0) {
    return isMarked ? call.player.Delete(entry) : call.Act("delobj|" + entry);
  }
  if (isMarked) return call.player.Repeat(entry);
  if (uid == call.player.uid()) throw Refusal("这就是你自己。");
  if (!call.world.isPlayer(uid)) throw Refusal("没有这位玩家。");
  if (call.player.Get(path).size() >= kMostMarked) throw Refusal("名单满了。");
  call.player.Set(entry, call.world.FaceOf(uid));
}

}  // namespace

void FollowPlayer(Call& call) { Mark(call, "attention"); }
void BlockPlayer(Call& call) { Mark(call, "goout"); }

// The client asks again under the same number when it has missed the answer.
void VoiceFee(Call& call) {
  constexpr const char* kLast = "voiceFee";  // beside the parts that clients may read
  const Value& number = call.payload["k"];
  if (!number.isNothing() && number.same(call.player.Get(kLast))) return;
  Buy(call.player, Value::List({Amount(Goods::Diamonds, 1)}));
  call.player.Keep(kLast, number);
  call.world.voices.Await();
}

void LetterList(Call& call) {
  Letters letters(call.world, call.player);
  for (const Value& id : call.payload["delID"].items()) letters.Delete(id.toText());
  call.Set("returndata", letters.All(Wanted(call.payload["pageIndex"])));
}

void LetterGifts(Call& call) {
  Letters letters(call.world, call.player);
  const std::string id = call.payload["eid"].toText();
  std::string told;
  for (const Value& gift : letters.Find(id)["props"].items()) {
    const Value& item = call.world.tables.Get("propsCon")[gift["id"].toText()];
    told += (told.empty() ? "" : "，") + item["name"].textOr("") + "x" + gift["num"].toText();
  }
  call.Set("returndata", letters.TakeGifts(id));
  call.Tell("收进背包了：" + told);
}

void TalkList(Call& call) {
  call.Set("returndata", Letters(call.world, call.player).Talks(Wanted(call.payload["num"])));
}

void OneTalk(Call& call) {
  const std::string uid = call.payload["uid"].toText();
  Letters letters(call.world, call.player);
  letters.MarkAsRead(uid);
  call.Set("returndata", letters.Talk(uid, Wanted(call.payload["num"])));
}

void SendLetter(Call& call) {
  constexpr std::size_t kLongest = 300;  // UTF-16 units
  const std::string uid = call.payload["toUid"].toText();
  const std::string text(base::Trim(call.payload["msg"].text()));
  if (text.empty()) throw Refusal("信里还什么都没写。");
  if (base::Utf16Length(text) > kLongest) throw Refusal("信太长了，信封装不下。");
  if (uid == call.player.uid()) throw Refusal("写给自己的话，记在心里就好。");
  if (!call.world.isPlayer(uid)) throw Refusal("没有这位玩家。");
  Letters own(call.world, call.player);
  own.Hear(uid, call.player.uid(), text);
  call.Tell("信寄出去了。");
  if (call.world.neighbours[uid].isRecord()) return own.AwaitAnswer(uid);
  Player& reader = *call.world.Change(uid);
  if (reader.Get("5.goout.u" + call.player.uid()).isRecord())
    return;  // nobody is told who blocks him
  Letters(call.world, reader).Hear(call.player.uid(), call.player.uid(), text);
}

}  // namespace localserver
