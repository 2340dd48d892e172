// corner_buttons.h
// The buttons at the lower right, and those that fly out of the last of them. A small sign tells of
// news; one that counts keeps its button outside of the closed menu. A gift in a letter that was
// read has one, too: on the mail, and while that is in the menu, on the button that opens it.
#pragma once

#include "hub/overlay/board.h"
#include "hub/sf_config.h"

namespace hub {

class CornerButtons : public base::Counted {
 public:
  static constexpr const char* kCatcher = "moreblackBack";  // the rest of the screen

  explicit CornerButtons(Board& board) : board_(board) {}

  // Once.
  void initBtns();
  void refreshCornerIcon(std::string_view key, int num);

  // The more button was touched; true when the menu opens. Not heard while something flies.
  bool OnMore();
  bool isBusy() const { return flying_.active(); }
  void HideMoreBtns();
  bool isOpen() const { return board_.areas.isClick(kCatcher); }
  // One of the menu stands out here while the tutorial points at it: until something is touched.
  void PointAt(std::string_view key);
  // Of a menu's button.
  bool canClick(std::string_view key) const;

  void SetAlpha(double alpha);
  // They are there and can be seen: what stands above them shows only then.
  bool isSeen() const;

  void disposeAll();

 private:
  struct Item {
    const SfConfig::Button* config;
    Ref<Container> node;
    Ref<Container> badge;     // none: no news of it
    Ref<TextField> count;     // of a badge that counts
    Ref<Node> gift;           // of the mail, and of the button before it
    Point home, target = {};  // in the menu: closed and open
    bool canClick = true;
    bool isKeep = false;      // stays outside
  };
  // Everything behind the open menu is dark.
  void Darken(bool on);
  Item NewButton(const SfConfig::Button& config);
  void AddBadge(Item& item);
  void AddGift(Item& item);
  void ShowGift();
  void AddMenu(Point home);
  Item* Find(std::string_view key);
  void Fly(Item& item, bool out);
  void Keep(Item& item);  // outside, or not

  Board& board_;
  std::vector<Item> buttons_, menu_;
  std::string pointedAt_;  // in the menu; "": none
  Ref<Node> veil_;
  base::Handle<> veiling_;
  base::Handle<> flying_;  // the last one that is on its way
  base::Scope scope_;
};

}  // namespace hub
