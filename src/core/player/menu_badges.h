// menu_badges.h
// The numbers on the hub's buttons: new mail, new things in the bag, new goods in the shop. What
// the player has seen is remembered on the device. Changes are told by "shell" +
// "menuNumTipChange", {type, num}, where `type` is one of the `menuType…` texts of ConstShell.
#pragma once

#include <string_view>

#include "core/mvc/facade.h"
#include "net/files/cookie.h"

namespace core {

class MenuBadges {
 public:
  MenuBadges(net::Cookie& cookie, Facade& facade) : cookie_(cookie), facade_(facade) {}

  int GetMenuTipNum(std::string_view type) const;  // 0 for an unknown type
  // What the number of the mail counts: letters, and one for the friends who have written.
  int NewLetters() const;
  bool HasNewTalk() const;
  // The player has looked.
  void SaveMenuTipNum(std::string_view type);
  // He has looked for his mail, and so much of it did not come.
  void ReturnMail(int letters, bool talk);

  // Gifts that the player has seen in his letters and not taken.
  bool hasGifts() const { return cookie_.userCookie()["mail"]["gifts"].toBool(); }
  void SetGifts(bool has);

  // From the heartbeat: the number of mails, whether there is new chat, the goods on sale.
  void RefreshMailNum(int msgNumber, int chatisNew);
  void SetPlist(const base::Value& goods);
  const base::Value& plist() const { return plist_; }

 private:
  void Tell(std::string_view type, int num);

  net::Cookie& cookie_;
  Facade& facade_;
  base::Value plist_;
};

}  // namespace core
