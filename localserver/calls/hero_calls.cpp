// The calls of a hero's screen: clothes to buy, wear and forge, and skills to raise.
#include "common/rules/hero_formulas.h"
#include "localserver/calls/call.h"
#include "localserver/players/goods.h"
#include "localserver/players/growth.h"
#include "localserver/players/wardrobe.h"

namespace localserver {
namespace {

using base::Value;

// Works on one record: clothes hang under "2.fas", a hero wears his under "dress" in "1.roles",
// and a change of clothes swaps the two. HeroOf turns the "roleid" of a call into the path on
// which the later steps work. The calls check first and pay next, and write the gain last. Forging
// gathers experience into levels, and what a level gives for good reaches the hero through Fix, at
// once for worn clothing and otherwise when FixProperty is called. These pairs name the hero's
// property and the column of a level's row that feeds it.
constexpr std::pair<const char*, const char*> kFixed[] = {
    {"atk", "fixAtk"}, {"def", "fixDef"}, {"crit", "fixCrit"}, {"life", "fixLife"}};

// Keys from the payload become one step of a path. A dot inside would lead to a deeper place in
// the record, and an empty key would name no entry.
bool isPlain(const std::string& key) { return !key.empty() && key.find_first_of(".|") == key.npos; }

// The path of a hero who is awake.
std::string HeroOf(const Call& call) {
  const std::string key = call.payload["roleid"].textOr("");
  const std::string path = "1.roles." + key;
  if (!isPlain(key) || call.player.Get(path + ".state").toInt() != 1) {
    throw Refusal("这位英雄还没有醒。");
  }
  return path;
}

// What the levels since then give for good goes into the hero.
void Fix(Call& call, const std::string& hero, const std::string& clothing) {
  const Value own = Whole(call.player.Get(clothing));
  // "fixed" is the last level already paid out. With fixed 2 and level 4, levels 3 and 4 are
  // added; setting "fixed" to 4 afterwards makes a second run add nothing.
  for (int level = own["fixed"].toInt() + 1; level <= own["level"].toInt(); ++level) {
    for (const auto& [property, fixed] : kFixed) {
      const int more = LevelOf(call.world, own["id"].toText(), level)[fixed].toInt();
      if (more > 0) call.player.Add(hero + "." + property, more);
    }
  }
  call.player.Set(clothing + ".fixed", own["level"]);
  call.player.Set(clothing + ".existFixProperty", 0);
}

// Souls are those of the clothing at this path.
void PayWithSouls(Call& call, const Value& costs, const std::string& clothing) {
  const std::string souls = clothing + ".soul";
  // The souls lie with the clothing, so their number is handed to the check. It comes before Pay,
  // and the loop below then takes the souls off at the clothing's own path.
  CheckCosts(call.player, costs, Value::Record({{"soul", call.player.Get(souls).toInt()}}));
  Pay(call.player, costs);
  for (const Value& cost : costs.items()) {
    if (static_cast<Goods>(cost["type"].toInt()) != Goods::Souls) continue;
    call.player.Add(souls, -cost["num"].toInt());
  }
}

// What he has worn hangs in its place then.
void PutOn(Call& call, const std::string& hero, const std::string& hung) {
  const std::string worn = hero + ".dress.dress0";
  // Both are read before either is written; otherwise the second Set would hang up the piece that
  // was just put on.
  const Value on = Whole(call.player.Get(hung)), off = Whole(call.player.Get(worn));
  call.player.Set(worn, on);
  call.player.Set(hung, off);
}

}  // namespace

void BuyClothing(Call& call) {
  const std::string id = call.payload["id"].textOr("");
  const Value& type = call.world.tables.Get("propsConFas")[id];
  const int price = type["buyPrice"].toInt();
  if (!type.isRecord() || price <= 0) throw Refusal("没有这件衣服。");
  if (Owns(call.player, id)) throw Refusal("这件衣服已经在衣柜里了。");
  const Goods money = protocol::MoneyOf(type["buyMoney"].toInt());
  Buy(call.player, Value::List({Amount(money, price)}));
  const std::string hung = HangUp(call.player, id);
  // Who has tried it on and buys it keeps it on, however he leaves the wardrobe.
  const Value heroes = call.player.Get("1.roles");
  // The first hero who is awake and whom it fits gets it, and the search ends there. If there is
  // none, the new piece stays in the wardrobe.
  for (const auto& [key, hero] : heroes.entries()) {
    const std::string path = "1.roles." + std::string(key);
    if (hero["state"].toInt() == 1 && Fits(call.world, hero, id)) return PutOn(call, path, hung);
  }
}

void WearClothing(Call& call) {
  const std::string hero = HeroOf(call), key = call.payload["propsid"].textOr("");
  const Value next = isPlain(key) ? call.player.Get("2.fas." + key) : Value();
  // The key names a place in the wardrobe, not a kind of clothing, so the fit is judged by the
  // "id" found there.
  if (!next.isRecord() || !Fits(call.world, call.player.Get(hero), next["id"].toText())) {
    throw Refusal("这件衣服不合身。");
  }
  PutOn(call, hero, "2.fas." + key);
  call.returndata().Set("useprop", 1);
}

void ForgeClothing(Call& call) {
  const std::string hero = HeroOf(call);
  const std::string hung = call.payload["propsid"].textOr("");
  const std::string on = call.payload["dress"].textOr("");
  // Without "propsid" the worn piece named by "dress" is forged, otherwise the hung one. Only the
  // key that was chosen has to be plain.
  const bool worn = hung.empty();
  const std::string path = worn ? hero + ".dress." + on : "2.fas." + hung;
  const Value before = isPlain(worn ? on : hung) ? call.player.Get(path) : Value();
  if (!before.isRecord()) throw Refusal("没有这件衣服。");
  const Value own = Whole(before);
  const Value& forge = NextForge(call.world, own);
  if (forge.isNone()) throw Refusal("这件衣服已经强化到头了。");
  PayWithSouls(call, forge["cost"], path);

  const std::string id = own["id"].toText();
  const int most = call.world.tables.Get("propsConFas")[id]["maxLevel"].toInt();
  int level = own["level"].toInt();
  int exp = own["exp"].toInt() + forge["addExp"].toInt();
  // One forging may pass several levels, and the rest of the experience is kept. If level 1 needs
  // 100 and level 2 needs 150, 290 points at level 1 leave 40 at level 3. The last level reached
  // is maxLevel - 1, and a row without "maxExp" ends the climb too.
  for (int full; level + 1 < most &&
                 (full = LevelOf(call.world, id, level)["maxExp"].toInt()) > 0 && exp >= full;
       ++level) {
    exp -= full;
  }
  call.player.Set(path + ".exp", exp);
  if (level > own["level"].toInt()) {
    // Written along with the new level, since Fix reads "fixed" back from the record to know where
    // to begin.
    call.player.Set(path + ".fixed", own["fixed"]);
    call.player.Set(path + ".level", level);
    // A hung piece has no hero to receive the gains, so it is marked as still owing them.
    worn ? Fix(call, hero, path) : call.player.Set(path + ".existFixProperty", 1);
  }
  call.returndata().Set("upprop", 1);
}

void FixProperty(Call& call) {
  const std::string hero = HeroOf(call), key = call.payload["dress"].textOr("");
  const std::string path = hero + ".dress." + key;
  if (!isPlain(key) || !call.player.Get(path).isRecord()) throw Refusal("没有这件衣服。");
  Fix(call, hero, path);
}

void RaiseSkill(Call& call) {
  const std::string hero = HeroOf(call), skill = call.payload["ski"].textOr("");
  // The name becomes part of the path that is raised at the end, so nothing but these two fields
  // may pass.
  if (skill != "wsL" && skill != "ssL") throw Refusal("没有这个本事。");
  const Value& need = NextLesson(call.world, call.player.Get(hero), skill);
  if (need.size() == 0) throw Refusal("这招已经练到头了。");
  // Either skill is paid with the souls of the piece in "dress0".
  PayWithSouls(call, need, hero + ".dress.dress0");
  call.player.Add(hero + "." + skill, 1);
}

void LearnToJump(Call& call) {
  constexpr int kUsual = 188;  // diamonds
  const std::string hero = HeroOf(call);
  if (call.player.Get(hero + ".jumpSkill").toInt() != 0) throw Refusal("这招已经会了。");
  // The first entry of the hero type's own price list counts; the usual price stands in when it
  // has no number.
  const int price =
      TypeOf(call.world, call.player.Get(hero))["jumpSkillProp"][0]["num"].intOr(kUsual);
  Buy(call.player, Value::List({Amount(Goods::Diamonds, price)}));
  call.player.Set(hero + ".jumpSkill", 1);
}

}  // namespace localserver
