#include "core/player/menu_badges.h"

#include <algorithm>

#include "core/names.h"

namespace core {

using base::Value;

namespace {

// Where the player's record keeps the badge of bag and shop; "" for other types.
std::string_view MarkOf(std::string_view type) {
  if (type == ConstShell::menuTypeBag) return "bagNewProp";
  if (type == ConstShell::menuTypeShop) return "shopNewProp";
  return "";
}

bool HoldsAll(const Value& list, const Value& wanted) {
  return std::all_of(wanted.items().begin(), wanted.items().end(), [&](const Value& one) {
    return std::any_of(list.items().begin(), list.items().end(),
                       [&](const Value& other) { return base::LooseEqual(one, other); });
  });
}

}  // namespace

int MenuBadges::GetMenuTipNum(std::string_view type) const {
  if (type == ConstShell::menuTypeMail) return NewLetters() + HasNewTalk();
  return cookie_.userCookie()[MarkOf(type)].toInt();
}

// The server's counts, less what the player has seen.
int MenuBadges::NewLetters() const {
  const Value& mail = cookie_.userCookie()["mail"];
  return std::max(0, mail["msgNum"].toInt() - mail["msgNum_local"].toInt());
}

bool MenuBadges::HasNewTalk() const {
  const Value& mail = cookie_.userCookie()["mail"];
  return mail["chatisNew"].toInt() != 0 &&
         mail["chatisNew"].toInt() != mail["chatisNew_local"].toInt();
}

void MenuBadges::SaveMenuTipNum(std::string_view type) {
  Value usr = cookie_.userCookie();
  Value mail = usr["mail"];
  if (type != ConstShell::menuTypeMail) {
    if (!MarkOf(type).empty() && usr.Set(MarkOf(type), 0)) cookie_.FlushCookie();
    return;
  }
  if (!mail.isRecord()) return;
  mail.Set("msgNum_local", mail["msgNum"].toInt());
  mail.Set("chatisNew_local", mail["chatisNew"].toInt());
  cookie_.FlushCookie();
  Tell(type, 0);
}

void MenuBadges::ReturnMail(int letters, bool talk) {
  Value mail = cookie_.userCookie()["mail"];
  if (!mail.isRecord() || (letters <= 0 && !talk)) return;
  mail.Set("msgNum_local", mail["msgNum_local"].toInt() - letters);
  if (talk) mail.Set("chatisNew_local", 0);
  cookie_.FlushCookie();
  Tell(ConstShell::menuTypeMail, GetMenuTipNum(ConstShell::menuTypeMail));
}

void MenuBadges::SetGifts(bool has) {
  Value mail = cookie_.userCookie()["mail"];
  if (has != hasGifts() && mail.isRecord() && mail.Set("gifts", has)) cookie_.FlushCookie();
}

void MenuBadges::RefreshMailNum(int msgNumber, int chatisNew) {
  Value usr = cookie_.userCookie();
  Value mail = usr["mail"].isRecord() ? usr["mail"] : Value::Record();
  usr.Set("mail", mail);  // kept nowhere while nobody has signed in
  mail.Set("msgNum", msgNumber);
  mail.Set("chatisNew", chatisNew);
  cookie_.FlushCookie();
  if (msgNumber == mail["msgNum_local"].toInt() && chatisNew == 0) return;
  Tell(ConstShell::menuTypeMail, GetMenuTipNum(ConstShell::menuTypeMail));
}

void MenuBadges::SetPlist(const Value& goods) {
  if (goods.isNothing()) return;
  const Value before = std::exchange(plist_, goods);
  if (before.isNothing()) return;
  if (before.size() == goods.size() && HoldsAll(goods, before)) return;
  Value usr = cookie_.userCookie();
  if (usr.Set(MarkOf(ConstShell::menuTypeShop), 1)) cookie_.FlushCookie();
  Tell(ConstShell::menuTypeShop, 1);
}

void MenuBadges::Tell(std::string_view type, int num) {
  facade_.DispatchEvent(ModuleConfige::shell, ConstShell::menuNumTipChange,
                        Value::Record({{"type", type}, {"num", num}}));
}

}  // namespace core
