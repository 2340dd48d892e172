// plain_fight.h
// A fight on an endless plain, without pictures or rules: fighters walk, strike what stands before
// them, flinch and fall. The fight AI sees and steers them as it would in a stage.
#pragma once

#include <deque>

#include "ai/arcade_fight_ai_ctrl.h"

// Lets the fight AI play against a world that is no more than a list of fighters. On each Tick the
// AI is asked for the keys of those it steers, and it looks back through the overridden methods to
// see where everyone stands. The keys are stored with the fighters, and Act then turns them into
// steps, blows and falls. No time passes between ticks, so a test repeats exactly with the same
// seed and the same calls.
class PlainFight : public ai::OutInterface {
 public:
  struct Fighter {
    std::string tag, team, action = "readySide";
    ai::Point place;
    double angle = 0, speed = 8, life = 100;
    int clock = 0;  // ticks in the present action
    int hits = 0, blows = 0;
    base::Value character;
    // Reaches 600 to both sides of the origin in the first direction and 250 in the second.
    std::vector<ai::Area> areas = {{-600, -250, 1200, 500}};
    control::KeyBoardCtrl keys;  // held until another record comes
  };

  explicit PlainFight(std::uint64_t seed = 1) : random(seed) {}

  // The reference stays good when more fighters are added, since a deque does not move its
  // elements at push_back. A character that is not a record leaves the fighter without AI, as a
  // mere target.
  Fighter& Add(std::string tag, std::string team, ai::Point place, base::Value character) {
    fighters.push_back({.tag = std::move(tag), .team = std::move(team)});
    fighters.back().place = place;
    fighters.back().character = std::move(character);
    return fighters.back();
  }
  void Tick() {
    scripts.Rest();
    // The tags are views into the fighters' own strings, so they are gathered afresh in case the
    // list has changed.
    tags_.clear();
    for (const Fighter& fighter : fighters) {
      if (fighter.character.isRecord()) tags_.push_back(fighter.tag);
    }
    // A fighter for whom nothing comes back keeps his former keys and goes on with what he did.
    for (const auto& [tag, keys] : control.getArcadeFightAiCtrl(tags_)) {
      for (Fighter& fighter : fighters) {
        if (fighter.tag == tag) fighter.keys = *keys;
      }
    }
    // Fighters act in the order they were added, so an earlier one's blow can stop a later one's
    // attack in the same tick.
    for (Fighter& fighter : fighters) Act(fighter);
  }

  double getGameDifficulty() const override { return difficulty; }
  std::vector<std::vector<std::string>> getCampArr() const override {
    return {{"monster"}, {"master"}};
  }
  std::vector<ai::Point> getTargetVectorArr() const override { return {}; }
  ai::Point getCamaraCenter() const override { return {}; }
  // The span and what its entries point to belong to this object; the next call refills the same
  // list, so a caller must not keep it.
  std::span<const ai::Sight> getAllFighterGroup() override {
    sights_.clear();
    for (const Fighter& fighter : fighters) {
      ai::Sight sight{.tag = fighter.tag, .place = fighter.place};
      sight.isFighter = true;
      sight.isMaster = fighter.team == "master";
      sight.life = fighter.life;
      sight.maxLife = 100;
      sight.maxSpeed = fighter.speed;
      sight.hitedTimes = fighter.hits;
      sight.angle = fighter.angle;
      sight.groupID = fighter.team;
      sight.action = fighter.action;
      sight.activeAreas = fighter.areas;
      sight.charCfg = fighter.character.isRecord() ? &fighter.character : nullptr;
      // In the middle of a blow or a flinch the AI is told that the fighter takes no orders, just
      // as Act ignores his keys then.
      sight.acceptCtrl = IsFree(fighter);
      sight.isBeAttacked = true;
      sights_.push_back(sight);
    }
    return sights_;
  }
  bool canArriveCoord(std::string_view, const ai::Point&, const ai::Point&) const override {
    return true;
  }
  // Looks at x alone, from the origin; an unknown tag is out of sight.
  bool isInFrustum(std::string_view tag) const override {
    for (const Fighter& fighter : fighters) {
      if (fighter.tag == tag) return std::abs(fighter.place.x) < 600;
    }
    return false;
  }
  base::Value getSceneObjectData(std::string_view tag, std::string_view path) const override {
    for (const Fighter& fighter : fighters) {
      // Life is the one path that is known; others give an empty value, as does an unknown tag.
      if (fighter.tag == tag && path == "life") return fighter.life;
    }
    return {};
  }
  void setDefenseShield(std::string_view, int) override { ++shields; }
  void SetFutureShowState(std::string_view, const base::Value& mark) override {
    marks.push_back(mark);
  }
  void ShowMoveAngle(std::string_view, int) override {}

  std::deque<Fighter> fighters;
  double difficulty = 0;
  int shields = 0;
  std::vector<base::Value> marks;
  base::Random random;
  script::Script scripts{{.steps = 100'000}};
  // Stands after random and scripts because it is built from them; members are made in the order
  // of their declaration.
  ai::ArcadeFightAiCtrl control{*this, random, scripts};

 private:
  static bool IsFree(const Fighter& fighter) {
    return fighter.action == "readySide" || fighter.action == "run";
  }
  static void Play(Fighter& fighter, const char* action) {
    fighter.action = action;
    fighter.clock = 0;
  }
  // Hits everyone living of another team within 230, whichever way the striker faces. Each blow
  // takes 10, so a fighter with life 100 falls at the tenth. A victim's action is replaced, so an
  // attack of his that has not struck yet is lost.
  void Strike(Fighter& fighter) {
    for (Fighter& other : fighters) {
      const ai::Point way = other.place - fighter.place;
      if (other.team == fighter.team || other.life <= 0 || way.length() > 230) continue;
      other.life -= 10;
      ++other.hits;
      ++fighter.blows;
      Play(other, other.life > 0 ? "hit" : "die");
    }
  }
  void Act(Fighter& fighter) {
    ++fighter.clock;
    if (fighter.life <= 0) return;
    if (!IsFree(fighter)) {
      // The clock starts at 0, so the blow lands on the sixth tick. On the fifteenth the fighter
      // is ready again, and his keys count from the tick after.
      if (fighter.action == "attack0" && fighter.clock == 6) Strike(fighter);
      if (fighter.clock > 14) Play(fighter, "readySide");
      return;
    }
    const auto& keys = fighter.keys;
    for (const auto& button : keys.buttons) {
      // A held button strikes again as soon as the fighter is free. Buttons come before walking,
      // so he does not move while he strikes.
      if (button.key.isPressed) return Play(fighter, "attack0");
    }
    const ai::Point way{keys.right.value - keys.left.value, 0, keys.up.value - keys.down.value};
    const char* action = way.length2() > 0 ? "run" : "readySide";
    if (fighter.action != action) Play(fighter, action);
    if (way.length2() == 0) return;
    // Right is 0 degrees and down is 90. Up gives -90, which the next line turns into 270.
    fighter.angle = std::atan2(-way.z, way.x) * 57.29577951308232;
    if (fighter.angle < 0) fighter.angle += 360;
    fighter.place = fighter.place + way * fighter.speed;
  }

  std::vector<std::string_view> tags_;
  std::vector<ai::Sight> sights_;
};
