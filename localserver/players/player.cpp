/*
 * Changes a player's record by path and remembers what to tell the client. Set and Delete note
 * paths in two lists, while Keep stores without a note. TakeChanges turns the notes into updates
 * and acts and empties both lists; it reads the values only then, so a path that was set several
 * times goes out with its last value. The rest repairs the text of old records before it is
 * parsed, and builds the records of new players and heroes.
 */
#include "localserver/players/player.h"

#include <algorithm>
#include <set>
#include <utility>

#include "base/codec/json.h"
#include "base/text/text.h"
#include "base/value/value_path.h"

namespace localserver {
namespace {

// The client splits an update at each "|".
std::string UpdateOf(const std::string& path, const base::Value& value) {
  std::string wire = base::path::ToWire(path);
  const std::string json = base::WriteJson(value).value_or("null");
  return wire + "|" + base::ReplaceAll(json, "|", "\\u007c");
}

// Is one path the other, or above it?
bool Covers(std::string_view upper, std::string_view path) {
  // The dot matters: "2.props.p1" is not above "2.props.p12".
  return path.starts_with(upper) && (path.size() == upper.size() || path[upper.size()] == '.');
}

// Of several things in one place, the later ones move to free ones.
void PutApart(std::string& things) {
  constexpr std::string_view kThing = R"(":{"id":)";  // follows the name of its place
  std::set<std::string> taken;
  for (std::size_t end = 0; (end = things.find(kThing, end)) != things.npos; ++end) {
    // `end` is at the closing quote of the name, so the search backwards finds the opening one.
    const std::size_t start = things.rfind('"', end - 1) + 1;
    const std::string place = things.substr(start, end - start);
    if (taken.insert(place).second) continue;
    // Keeps the first letter and takes the lowest number not in use: with p1 to p7 there, a second
    // "p3" becomes "p8".
    const auto numbered = [&](int number) { return place[0] + std::to_string(number); };
    int free = 1;
    while (things.find('"' + numbered(free) + '"') != things.npos) ++free;
    things.replace(start, place.size(), numbered(free));
    // Goes back to the renamed place, so that the next round finds it again and enters its new
    // name in `taken`.
    end = start;
  }
}

}  // namespace

std::string RecordFileOf(const std::string& uid) { return "players/" + uid + ".json"; }

base::Value ReadRecord(std::string_view text) {
  const std::size_t bag = text.find(R"("2":{"props":{)"), next = text.find(R"(,"3":{)", bag);
  // Without one of the two marks, `next` is npos, since a search from npos finds nothing; the text
  // is then parsed as it is.
  if (next == text.npos) return base::ParseJson(text);
  std::string things(text.substr(bag, next - bag));
  PutApart(things);
  return base::ParseJson(std::string(text).replace(bag, next - bag, things));
}

base::Value Player::Get(std::string_view path) const { return base::path::Get(record_, path); }

void Player::Set(std::string_view path, base::Value value) {
  if (value.kind() == base::Kind::Bool) value = value.toBool() ? 1 : 0;
  // What is the same already makes no note and needs no saving.
  if (Get(path).same(value)) return;
  // Merge answers the paths it has changed; these are noted, rather than the path that was asked
  // for.
  const base::Value changed = base::path::Merge(record_, value, path);
  for (const base::Value& change : changed.items()) Note(change.toText());
  unsaved_ = true;
}

void Player::Note(const std::string& path) {
  const auto within = [&](const std::string& upper) { return Covers(upper, path); };
  // An update would merge into what the client still has there.
  if (std::any_of(deleted_.begin(), deleted_.end(), within)) return;
  // The update of a path carries all that is below it, so older notes from there would only send
  // it twice.
  std::erase_if(changed_, [&](const std::string& known) { return Covers(path, known); });
  changed_.push_back(path);
}

void Player::Keep(std::string_view path, base::Value value) {
  base::path::Replace(record_, std::move(value), path);
  unsaved_ = true;
}

// An update names a part and something in it: a whole part goes piece by piece.
void Player::Repeat(std::string_view path) {
  if (path.find('.') != path.npos) return Note(std::string(path));
  for (const std::string& key : Get(path).keys()) Note(std::string(path) + "." + key);
}

void Player::Add(std::string_view path, double amount) {
  Set(path, Get(path).numberOr(0) + amount);
}

void Player::Delete(std::string_view path) {
  if (!base::path::Delete(record_, path)) return;
  // Notes at or below this path would otherwise go out as updates of what is gone.
  std::erase_if(changed_, [&](const std::string& known) { return Covers(path, known); });
  std::erase_if(deleted_, [&](const std::string& known) { return Covers(path, known); });
  deleted_.emplace_back(path);
  unsaved_ = true;
}

Player Player::Copy() const {
  Player copy = *this;
  // Copying the Player alone would leave both with the same record, and a change to one would show
  // in the other.
  copy.record_ = record_.Clone();
  return copy;
}

Player::Changes Player::TakeChanges() {
  Changes changes;
  for (const std::string& path : changed_) changes.updates.push_back(UpdateOf(path, Get(path)));
  for (const std::string& path : deleted_) {
    // Note has held back the updates at and below this path, so when it is filled again, the act
    // alone tells of it.
    changes.acts.push_back((Get(path).isNothing() ? "delobj|" : "refobj|") + path);
  }
  changed_.clear();
  deleted_.clear();
  return changes;
}

base::Value NewRecord(const base::Value& heroes, std::string_view now) {
  base::Value record = base::ParseJson(R"({
    "0":{"gameMoney":5000,"userMoney":100,"tl":60,"maxTl":60,"vipLevel":0,"lxjl":0,
         "analytics":{"days":1},"gang":{},"guideRemember":{}},
    "1":{"roles":{}},
    "2":{"props":{"p1":{"id":"prop1","num":3,"canSale":1},"p2":{"id":"prop535","num":2,"canSale":0}},
         "fas":{},"chushiPropNum":[0,0,0,0,0]},
    "3":{"none":1},"4":{"headPic":0,"headType":0,"headTime":0,"userSex":1},
    "5":{"attention":{},"goout":{}},"6":{"story":{},"masterAi":{"lv":0}},
    "7":{"war":{"now_g":"0","now_i":"-1"}},"9":{}})");
  base::Value(record["0"]).Set("lastaddTime", now);
  base::Value roles = record["1"]["roles"];
  for (const auto& [key, hero] : heroes.entries()) {
    if (hero.isRecord())
      roles.Set("role" + hero["id"].textOr("0"), NewHero(hero));  // else a version
  }
  return record;
}

base::Value NewHero(const base::Value& entry) {
  base::Value hero =
      base::ParseJson(R"({"level":0,"exp":0,"grow":0,"life":60,"atk":4,"def":2,"crit":1,
      "wuShuang":1,"wsL":0,"ssL":0,"dress":{"dress0":{"level":0,"exp":0,"soul":0}}})");
  hero.Set("id", entry["id"]);
  // 1 when the table asks for nothing to wake him, else 0; "jumpSkill" works the same way.
  hero.Set("state", entry["growProp"].size() > 0 ? 0 : 1);
  hero.Set("jumpSkill", entry["jumpSkillProp"].size() > 0 ? 0 : 1);
  base::Value(hero["dress"]["dress0"]).Set("id", entry["defaultDress"].textOr("fas0"));
  return hero;
}

}  // namespace localserver
