// top_bar.h
// Gold, diamonds and stamina, and the VIP badge at the end of the row.
#pragma once

#include "hub/overlay/board.h"

namespace hub {

class TopBar : public Container {
 public:
  // `x`: its left edge.
  TopBar(Board& board, double x);

  void refreshTopCenter(std::int64_t gold, std::int64_t diamonds, std::int64_t stamina);
  void refreshVIP();
  void SetShown(bool on);

  void Dispose() override;

 private:
  // An icon, with a number behind it that fits its room.
  struct Number {
    Ref<Node> icon;
    Ref<TextField> text;
    double end() const { return text->x() + text->textWidth(); }
  };
  Number AddNumber(const Ref<Node>& icon);
  static void Show(const Number& number, double x, std::int64_t value);
  void SetArea(std::string_view key, const Number& number);
  void PlaceVip();

  enum Kind { kNone = -1, kFirstDay, kPlain, kMember };
  Kind handleVIPState(int level) const;

  Board& board_;
  const Ref<Container> back_;
  Number gold_, diamonds_, stamina_;
  const Ref<Container> vip_;  // stands beside it
  Kind vipKind_ = kNone;
  int vipLevel_ = 0;
};

}  // namespace hub
