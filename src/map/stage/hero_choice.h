// hero_choice.h
// The heroes who may fight a stage: who has won it, who is ready, who is strong enough, and the one
// who is chosen.
#pragma once

#include <vector>

#include "map/map_data.h"
#include "map/stage/bubble.h"

namespace map {

class HeroChoice {
 public:
  HeroChoice(baseMap& panel, const MapData& data) : panel_(panel), data_(data) {}

  // Null without heroes. Chooses one; `ShowChoice` shows him once the panel stands.
  Ref<container> Build(const Selection& stage, const Value& record);
  void Release();
  void ShowChoice();

  // At a point of the section. False when there is no hero.
  bool Tap(Point at);
  void OnBubble();  // it was tapped
  void HideBubble();
  // What happens when a hero who is too weak asks how to become stronger.
  base::Callback<> onHelp;

  int curRole = -1;          // his place among the stage's heroes; -1: none
  std::string hero() const;  // his key, or ""
  // The chosen one, who still is when he comes back. Gives his key.
  std::string SendToGrow() { return comesBack_ = hero(); }
  // The picture of a hero, lent to others; null when he may not fight here.
  Ref<Texture> getRoleTexture(const std::string& hero) const;

 private:
  struct Candidate {
    std::string key;
    Ref<imageIcon> icon;
    bool usable, won;
  };
  void AddHero(const Selection& stage, const std::string& key);
  bool IsWeak(int place) const;
  int Best() const;
  void selectRole(int place);

  baseMap& panel_;
  const MapData& data_;
  Value suggest_;
  std::vector<Candidate> heroes_;
  Ref<container> section_;
  Ref<Node> frame_;
  Ref<Bubble> bubble_;
  bool isWeak_ = false;  // the bubble says so
  std::string comesBack_;
};

}  // namespace map
