// activity_card.h
// The card of an activity: picture, name, a line about it, and for some a button to the ranking.
#pragma once

#include "map/parts/image_icon.h"

namespace map {

class fbContainer : public Container {
 public:
  // `picture`: the name of its pair of pictures; one that is not there is a closed gate.
  fbContainer(ui::SLUIMaker& maker, int instance, const std::string& picture,
              const std::string& info);
  ~fbContainer() override;

  const int instance;  // its number

  void AddRanking();
  void Press(Point inParent);  // the button looks pressed while a finger is on it
  void Release();
  bool onRanking(Point inParent) const;
  bool Holds(Point inParent) const;

  static constexpr double kWide = 234, kTall = 430;

 private:
  void OnPictures(bool there);

  ui::SLUIMaker& maker_;
  std::string url_;  // of its pictures
  Ref<Node> placeholder_;
  Ref<Image> up_, down_;
  base::Handle<> fade_;
};

}  // namespace map
