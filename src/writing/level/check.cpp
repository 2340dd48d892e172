/*
 * Walks a level twice along the field table of Level. The first walk tells nothing and gathers the
 * names that the level itself brings: placements, classes, conditions, events, scenes. The second
 * tells each slip, looks names up among those gathered or asks outside, and adds what no single
 * field shows: ids placed twice, fighters who never come, scenes that lead back at once. The
 * gathering has to be finished first, since a record may name something that is written further
 * down.
 */
#include "writing/level/check.h"

#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "writing/attributes.h"
#include "writing/level/level.h"

namespace writing {
namespace {

using base::FieldTable;
using base::Spot;

// Good for one Run: placed_ keeps its ids, so a second Run would tell every placement with an id
// as standing twice. It holds references, so the level and both functions must outlive it.
class Checker {
 public:
  Checker(const Value& level, const Knows& outside, const Tell& tell)
      : level_(level), outside_(outside), tell_(tell) {}

  void Run() {
    Gather();
    base::FieldCheck check;
    check.tell = tell_;
    check.knows = [this](const Meaning& meaning, const std::string& name) {
      return Knows(meaning, name);
    };
    check.look = [this, &check](const FieldTable& table, const FieldTable* kind,
                                const Value& record, const Spot& spot) {
      // Tables are told apart by their address, not by their content.
      if (&table == &base::TableOf<Placement>()) Stands(record, spot);
      // The table of Condition has "value" as a free value. When it is a record, it names another
      // value, and its fields are checked here as an OtherValue.
      if (&table == &base::TableOf<Condition>() && record["value"].isRecord()) {
        check.Record(base::TableOf<OtherValue>(), record["value"], {&spot, "value"});
      }
      if (kind == &base::TableOf<OnSetMap>()) LeadsBack(record, spot);
    };
    check.Record(base::TableOf<Level>(), level_);
  }

 private:
  // ---- What names there are
  void Gather() {
    // These words stand for somebody without being placed. The assignment replaces the whole set,
    // so it has to come before the first Add.
    for (const Meaning& who : {kWho, kPlacement}) names_[who.what] = {"uid", "self", "target"};
    const std::pair<Meaning, const char*> kTables[] = {{kClass, "monsters"},
                                                       {kCondition, "conditions"},
                                                       {kLine, "sceneStop"},
                                                       {kArea, "sceneArea"},
                                                       {kStill, "staticTime"}};
    for (const auto& [meaning, key] : kTables) {
      // The keys are the names. If a table has no entries, no set arises for its meaning, and
      // Knows turns to outside_.
      for (const auto& [name, entry] : level_[key].entries()) Add(meaning, Value(name));
    }
    base::FieldCheck visit;
    // Silent, or slips would be told in both walks.
    visit.tell = [](const Spot&, const std::string&) {};
    visit.look = [this](const FieldTable& table, const FieldTable* kind, const Value& record,
                        const Spot&) {
      // For an event or an action the table of its kind counts, while the family table shows
      // whether it is an event.
      Note(kind ? *kind : table, &table == &EventTable(), record);
    };
    visit.Record(base::TableOf<Level>(), level_);
  }
  void Note(const FieldTable& table, bool isEvent, const Value& record) {
    using base::TableOf;
    if (isEvent) Add(kEventName, record["id"]);
    if (&table == &TableOf<Placement>()) {
      Add(kWho, record["id"]);
      Add(kPlacement, record["id"]);
      names_[kWave.what].insert(record["areaID"].textOr(""));
    }
    const bool calls = &table == &TableOf<ShowObject>() || &table == &TableOf<JumpTo>() ||
                       &table == &TableOf<AddProp::Prop>();
    if (calls) called_.insert(record["id"].textOr(""));
    if (&table == &TableOf<SceneLine>()) called_.insert(record["object"].textOr(""));
    if (&table == &TableOf<PlayFilm>()) names_[kFilmName.what].insert(record["id"].textOr(""));
    if (&table == &TableOf<SetMap>()) Add(kEntered, record["className"]);
    if (&table == &TableOf<ChangeObjectAttri>()) Add(kChange, record["eventID"]);
  }
  void Add(const Meaning& meaning, const Value& name) {
    if (!name.isNothing()) names_[meaning.what].insert(name.toText());
  }

  // Once the level has a set for a meaning, that set decides alone: with the one event id "a", "b"
  // is unknown, and outside_ is not asked.
  bool Knows(const Meaning& meaning, const std::string& name) const {
    if (meaning.what == kAttribute.what) return IsAttribute(name);
    const auto own = names_.find(meaning.what);
    if (own != names_.end()) return own->second.contains(name);
    return !outside_ || outside_(meaning, name);
  }

  // ---- What cannot be won
  void Stands(const Value& placement, const Spot& spot) {
    const std::string id = placement["id"].textOr("");
    // insert gives false in second when the id is there already. Placements without an id are
    // never doubles.
    const bool isNew = id.empty() || placed_.insert(id).second;
    if (!isNew) tell_({&spot, "id"}, fmt::format("id {} stands twice", id));
    Comes(placement, spot);
  }
  // An area is clear when all have fallen who are placed in it: nobody passes one who never comes.
  void Comes(const Value& placement, const Spot& spot) const {
    const std::string id = placement["id"].textOr("");
    // The test for an empty outside_ must stand before the call, since calling an empty
    // std::function throws.
    const bool comes = placement["showType"].text() == "now" || called_.contains(id) ||
                       placement["dynamic"].toBool() || !outside_ || outside_(kCalled, id);
    if (comes || placement["areaID"].textOr("").empty()) return;
    tell_({&spot, "id"}, fmt::format("{} never comes: nothing calls him", id));
  }

  // A scene that leads at once to one that leads at once back to it.
  void LeadsBack(const Value& event, const Spot& spot) const {
    const std::string first = event["className"].textOr("");
    std::set<std::string> seen;
    // Follows the scenes until one leads nowhere or was seen before. With A to B and B to A, `at`
    // ends as A, which is first, and is told. With A to B, B to C and C to B it ends as B: nothing
    // is told for A, but the event of B tells it.
    std::string at = first;
    while (!at.empty() && seen.insert(at).second) at = NextAtOnce(at);
    if (at == first && !first.empty()) {
      tell_({&spot, "className"}, fmt::format("the scene {} leads back to itself at once", first));
    }
  }
  // The scene to which the level goes on without condition or delay, or "". A missing delay counts
  // as 0. It looks at the events of "gameLevel" alone, not at those that "addEvent" brings.
  std::string NextAtOnce(const std::string& scene) const {
    for (const Value& event : level_["gameLevel"]["event"].items()) {
      if (event["type"].text() != protocol::kEventSetMap || event["className"].text() != scene)
        continue;
      if (!event["condition"].isNothing()) continue;
      for (const Value& action : event["action"].items()) {
        const bool isNext = action["type"].text() == SetMap::kTitle.name;
        if (isNext && action["delay"].numberOr(0) == 0) return action["className"].textOr("");
      }
    }
    return "";
  }

  const Value& level_;
  // Written with its namespace because the member function Knows hides the type in here.
  const writing::Knows& outside_;
  const Tell& tell_;
  // The keys are views and own no text: the `what` of a Meaning has to outlive the Checker.
  std::map<std::string_view, std::set<std::string>> names_;  // by what they mean
  std::set<std::string> called_, placed_;                    // placements
};

}  // namespace

void CheckLevel(const Value& level, const Knows& outside, const Tell& tell) {
  Checker(level, outside, tell).Run();
}

// Judges the part before the first dot: of "totalData.life" it looks up "totalData". Without a
// dot, find gives npos and substr takes the whole name.
bool IsAttribute(std::string_view name) {
  return std::ranges::find(kAttributes, name.substr(0, name.find('.'))) != std::end(kAttributes);
}

}  // namespace writing
