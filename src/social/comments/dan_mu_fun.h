// dan_mu_fun.h
// The comments that run over a fight. The level brings its own, which come as the hero walks on;
// what players wrote comes where they stood when they wrote it. They run on while the fight pauses.
//
//   comments.InitDanMu(stage->contain, stage->order);
//   comments.OpenNativeDanMu(script, fonts);
//   …
//   comments.CloseDanMu();
#pragma once

#include "social/comments/titles.h"

namespace core {
struct Ground;
}
namespace world {
class World;
struct FightOrder;
}

namespace social {

class DanMuFun : public base::Counted {
 public:
  DanMuFun(core::Ground& ground, const world::World& world) : ground_(ground), world_(world) {}
  ~DanMuFun() override { CloseDanMu(); }

  void InitDanMu(const base::Ref<platform::draw2d::Container>& container,
                 const world::FightOrder& order);
  // The level's own: {programs: [{num, text, occurProb, …}]}, and the fonts that these may use, a
  // list of names. Both are JSON.
  void OpenNativeDanMu(std::string_view script, std::string_view fonts);
  // Those of players, a record a line. `axis`: along which they stand, 0 x, 1 y, 2 z.
  void OpenExternalDanMu(std::string_view lines, int axis);

  void addTitles(double progress);  // those of the level that are due by now
  void addSingleTitle(const base::Value& record);

  void setTitlesAlpha(double alpha = 1);
  double getTitlesAlpha() const { return titlesAlpha_; }
  void CloseDanMu();

  // On the screen, oldest first.
  const std::vector<base::Ref<Titles>>& vector() const { return vector_; }

 private:
  struct Entry {
    double num;
    double occurProb;  // per cent
    TitleLook look;
  };
  struct PlayerComment {
    double place;
    TitleLook look;
  };
  void LoadFonts(std::string_view list) const;
  void OnFrame();
  void ReleasePassed();
  void Show(const TitleLook& look, double alpha);
  void Enter(const base::Ref<Titles>& title);
  void EnterLate();
  std::optional<double> FreeRow(const Titles& title) const;

  core::Ground& ground_;
  const world::World& world_;
  base::Ref<platform::draw2d::Container> contain_;
  base::Handle<> frames_;
  std::string gameId_;
  double titlesAlpha_ = 1;

  std::vector<Entry> programs_;  // by their numbers
  std::size_t next_ = 0;         // of them
  double fol_ = 0;               // how far the hero has come
  std::vector<PlayerComment> waiting_;
  int danMuDir_ = 0;
  std::vector<base::Ref<Titles>> vector_, late_;
};

}  // namespace social
