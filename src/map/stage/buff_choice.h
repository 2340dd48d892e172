// buff_choice.h
// Items that the hero may take along into a stage: each makes him stronger there, and is used up.
// Two of them want company: a photo wants more heroes, a flag a guild.
#pragma once

#include <vector>

#include "core/server/ask.h"
#include "map/map_data.h"
#include "map/stage/bubble.h"

namespace map {

class BuffChoice : public base::Counted {
 public:
  BuffChoice(baseMap& panel, const MapData& data) : panel_(panel), data_(data) {}

  // Null when no item can be taken along.
  Ref<container> Build(const Value& record);
  void Release();

  bool Tap(Point at);
  std::vector<std::string> Chosen() const;
  // The item under a point of the section; "" when there is none.
  std::string ItemAt(Point at) const;
  const imageIcon* IconAt(Point at) const;

 private:
  struct Buff {
    std::string item;
    Ref<imageIcon> icon;
    int count;
  };
  enum Lack { NoGuild, SmallGuild, FewHeroes };

  void selectBuff(std::size_t index);
  int Companions() const;
  void AskGuild(std::size_t index);
  void getBangCallBack(const Ref<imageIcon>& icon, const core::Reply& reply);
  void Explain(std::size_t index, Lack lack);

  baseMap& panel_;
  const MapData& data_;
  std::vector<Buff> buffs_;
  Ref<container> section_;
  Ref<Bubble> bubble_;
};

}  // namespace map
