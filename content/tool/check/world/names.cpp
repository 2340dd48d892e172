/*
 * Decides whether a name used by content leads anywhere. The constructor reads the shared tables,
 * all roles and the levels once, and Gather collects from them the names that are defined deep
 * inside. Knows then picks a table, a set or, through KnowsFile, a place in the folder according
 * to the meaning. The folder is kept by reference and asked again at each file name, so it must
 * outlive Names. The free functions read targets and levels for the other checks and compare the
 * keys of a filter with what it resolves.
 */
#include "content/tool/check/world/names.h"

#include <fmt/format.h>

#include <algorithm>
#include <cctype>

#include "base/codec/json.h"
#include "content/tool/check/world/scripts.h"
#include "platform/draw3d/view/filter.h"
#include "protocol/fight_names.h"
#include "writing/effects.h"
#include "writing/filters.h"
#include "writing/level/check.h"
#include "writing/rules.h"

namespace content {

using base::Value;
using platform::storage::Folder;

namespace {

constexpr const char *kRoles = "res/world/role/", *kLevels = "res/world/gamelevel/";

// A name without a folder lies beside the file that names it.
std::string PathOf(const std::string& name, const std::string& folder) {
  return name.find('/') == name.npos ? folder + name : name;
}

bool Lists(const Value& list, std::string_view name) {
  return std::ranges::any_of(list.items(), [&](const Value& one) { return one.text() == name; });
}

}  // namespace

// An absent file gives an empty Value too, so callers index the result at once and ask for its
// kind afterwards.
Value ReadTarget(const Folder& target, const std::string& file) {
  const auto bytes = target.Read(file);
  return bytes ? base::ParseJson(bytes->view()) : Value();
}

void CheckFilter(const Value& record, const base::Spot& spot, Findings& findings) {
  using namespace platform::draw3d;
  // The place found in writing::kFilters is the index here, so both lists need the same order and
  // length. A name added there alone would reach past the end of this array.
  const base::Ref<Filter> filters[] = {
      base::MakeRef<BloomFilter>(),       base::MakeRef<HueSaturationFilter>(),
      base::MakeRef<RadialBlurFilter>(),  base::MakeRef<GodRaysFilter>(),
      base::MakeRef<ColorMatrixFilter>(), base::MakeRef<TiltShiftFilter>()};
  const auto& known = writing::kFilters;
  const auto place = std::ranges::find(known, record["className"].text()) - std::begin(known);
  // With an unknown class there is no filter to compare the keys with.
  if (place == std::ssize(known)) return;
  for (const auto& [key, value] : record.entries()) {
    if (base::TableOf<writing::Filter3D>().Find(key) || writing::EffectTable().Find(key)) continue;
    std::string_view name = key;
    // Each ending is tried once, in this order: "x_speed_dest" becomes "x", but "x_dest_speed"
    // only "x_dest".
    for (const std::string_view end : {"_dest", "_speed", "_repeat"}) {
      if (name.ends_with(end)) name.remove_suffix(end.size());
    }
    if (filters[place]->Resolve(name)) continue;
    findings.At(base::Spot{&spot, key}.path(), fmt::format("{} has no \"{}\"", known[place], key));
  }
}

Value ReadLevel(const Folder& target, const std::string& folder) {
  const auto bytes = target.Read(folder + "data");
  const Value level = base::ParseJson(bytes ? bytes->view() : "");
  // Only a file that exists but holds no JSON record is tried as a script. Asking for the bytes
  // first keeps the call from reading through nothing.
  return level.isRecord() || !bytes ? level : LevelOfScript(bytes->view());
}

Names::Names(const Folder& target)
    : target_(target),
      symbols_(ReadTarget(target, "res/library/symbols.json")),
      characters_(ReadTarget(target, "res/world/config/monsterChar")),
      buffers_(ReadTarget(target, "res/world/config/buffer")),
      skills_(ReadTarget(target, "res/world/config/skill")),
      fight_(ReadTarget(target, "res/world/config/fight")) {
  for (const std::string& name : target.List(kRoles)) {
    if (!name.ends_with('/')) continue;
    const Value role = ReadTarget(target, kRoles + name + "data");
    if (!role.isRecord()) continue;
    // The folder's closing slash is cut off, because roles are looked up by the bare name, such as
    // the last part of a url.
    roles_[name.substr(0, name.size() - 1)] = role;
    // One set for all roles: it tells that somebody has the action, not who. Whoever needs it of a
    // certain role must ask that role's "baseAct".
    for (const auto& [action, record] : role["baseAct"].entries()) actions_.emplace(action);
    Gather(role["baseAct"]);
  }
  for (const std::string& level : target.List(kLevels))
    Gather(ReadTarget(target, kLevels + level + "data"));
}

// Called objects and awaited keys may sit at any depth, so every container below is searched as
// well.
void Names::Gather(const Value& node) {
  if (node["id"].text() == "gameShowObject") called_.insert(node["objectID"].toText());
  if (node["type"].text() == protocol::kEventInput) pressed_.insert(node["key"].toText());
  for (const Value& item : node.items()) {
    if (item.isContainer()) Gather(item);
  }
}

bool Names::Knows(const base::Meaning& meaning, const std::string& name,
                  const std::string& folder) const {
  using namespace writing;
  const std::string_view what = meaning.what;
  if (what == kRoleAction.what) return actions_.contains(name);
  if (what == kCalled.what) return called_.contains(name);
  if (what == kFilter.what) return std::ranges::find(kFilters, name) != std::end(kFilters);
  if (what == kPressed.what) return pressed_.contains(name);
  if (what == kAttribute.what) return IsAttribute(name);
  if (what == kPlaceName.what) {
    // A place may carry something in brackets: "x(3)" is looked up as "x". Without a bracket the
    // whole name is compared.
    const auto& places = protocol::kAiPlaces;
    return std::ranges::find(places, name.substr(0, name.find('('))) != std::end(places);
  }
  if (what == kListed.what) return Lists(fight_["allAttri"], name);
  if (what == kFormula.what) return KnowsFormula(name);
  if (what == kCharacter.what) return characters_.has(name);
  if (what == kBuffer.what) return buffers_.has(name);
  if (what == kSkill.what) return skills_.has(name);
  if (what == kSymbol.what) return symbols_.has(name);
  // A sound is a symbol of that kind or a file. If the symbol does not fit, KnowsFile still gets
  // its turn.
  if (what == kSound.what && symbols_[name]["kind"].text() == "sound") return true;
  return KnowsFile(what, name, folder);
}

// Its words are "attack.life", "defence.life" and those of the hit.
bool Names::KnowsFormula(std::string_view formula) const {
  const auto isPart = [](char c) {
    return std::isalnum(static_cast<unsigned char>(c)) || c == '.';
  };
  // Cuts the formula at every sign that is no letter, digit or dot. In "attack.life*2-x", "life"
  // must stand in "allAttri", "2" is passed over and "x" must stand in "other". An empty formula
  // is known.
  for (std::size_t at = 0, end; at < formula.size(); at = end + 1) {
    end = at;
    while (end < formula.size() && isPart(formula[end])) ++end;
    const std::string_view word = formula.substr(at, end - at);
    // Two signs in a row leave an empty word, and numbers do not begin with a letter; neither is a
    // name.
    if (word.empty() || !std::isalpha(static_cast<unsigned char>(word[0]))) continue;
    const std::size_t dot = word.find('.');
    // The part after the dot is only used if one of these beginnings fits, so `dot` is a real
    // position there. Any other word is looked up whole, dots included.
    const bool isOfSide = word.starts_with("attack.") || word.starts_with("defence.");
    const bool isKnown =
        isOfSide ? Lists(fight_["allAttri"], word.substr(dot + 1)) : Lists(fight_["other"], word);
    if (!isKnown) return false;
  }
  return true;
}

bool Names::KnowsFile(std::string_view what, const std::string& name,
                      const std::string& folder) const {
  using namespace writing;
  const auto there = [&](const std::string& file) { return target_.Exists(file); };
  // Either a folder with data, beside the naming file or by full path, or the bare name of a role
  // read at the start.
  if (what == kRole.what) return there(PathOf(name, folder) + "/data") || roles_.contains(name);
  if (what == kScene.what) return there("res/world/scene/" + name + "/data");
  if (what == kFilm.what) return there(PathOf(name, folder) + "/data");
  if (what == kParticle.what) return there("res/world/Particle/" + name + "/particle.zip");
  if (what == kModel.what || what == kCover.what)
    return there("res/world/effect/" + name + "/data");
  if (what == kOverlay.what) return there("res/world/effect/" + name + ".atf");
  // Unlike music, a sound's path is taken as it stands and never completed with the folder.
  if (what == kSound.what) return there(name);
  if (what == kMusic.what || what == kFile.what) return there(PathOf(name, folder));
  // A meaning without a line in Knows or here passes, so a new one stays unchecked until it gets
  // its own.
  return true;
}

}  // namespace content
