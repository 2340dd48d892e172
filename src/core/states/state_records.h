// state_records.h
// What each screen can be told before it opens. States that are not here have the plain record or
// none.
#pragma once

#include <string>

#include "core/msg_item.h"
#include "core/screen_state.h"
#include "core/states/cstate.h"

namespace core {

class Facade;

// A record made of plain fields, which are copied and cleared as one.
template <class Record, class Fields, int kOwnState>
class StateOf : public CState, public Fields {
 public:
  static constexpr int kState = kOwnState;
  StateOf() : CState(kOwnState) {}

  void setStyle(const CState& other) override {
    if (const auto* same = dynamic_cast<const StateOf*>(&other)) fields() = *same;
  }
  void clearStyle() override { fields() = {}; }
  base::Ref<CState> clone() const override {
    auto copy = base::MakeRef<Record>();
    copy->setStyle(*this);
    return copy;
  }
  const base::PropertyTable& properties() const override { return Record::Properties(); }

 private:
  Fields& fields() { return *this; }
};

namespace fields {

struct MsgBox {
  base::Ref<MsgItem> msgItem;  // the request that is shown
};
struct OpenShow {
  std::string url;          // the video
  base::Value callBackFun;  // called with `param` when it has ended
  base::Value param;        // a list
  bool passSure = false;    // skipping takes two taps
  int passTime = 0;         // seconds until it may be skipped
};
// A fight: what the server is told with the request for it, the stage's settings here, and a call
// to make when it closes instead of going back to the map.
struct Game {
  base::Value upload = nullptr, local = nullptr, closeOpen = nullptr;
};
struct SafeHouse {
  std::string roleId;  // the hero on show
  std::string animationType;
  base::Value defaultLoadArr = nullptr;  // for the 3D view
};
struct Map {
  int type = 0;             // 0 story, 1 activities, 2 a stage that another screen hands in
  std::string sltGroup;     // "group0"; "-1" or empty: none
  std::string sltInstance;  // "instance0", likewise
  std::string sltRole;      // the hero to fight with
  int win = 0;              // 1: a fight was rated
  int backState = -1;       // where closing leads; -1: the hub
  std::string sltActivityInstance;
  base::Value instanceCfg = nullptr, resListCfg = nullptr;  // of the stage that was handed in
  int goWhere = 0;  // 0 the chapters; else the chosen stage, 2 its fight at once
  // What he comes for opens the chapter in which he can do it, once: "fight" the next stage's,
  // "sweep" the last one won. "": where he was last.
  std::string purpose;
};
struct Shop {
  int type = 0;  // the tab
};
struct Chatroom {
  int type = 0;
  int closeToOpenModule = -1;  // the state after closing; -1: the hub
};
struct Role {
  std::string roleId;
  int tebType = 0;  // the tab; 1: clothes
  bool clothesTabVisible = true;
  int openModuleName = -1;  // the state after closing; below 0: the hub
};
struct Set {
  int type = 0;                // 1: the account
  int closeToOpenModule = -1;  // the state after closing; -1: the hub
};
struct Bag {
  int tebType = 0;  // 0 materials, else drugs
};
struct Mail {
  int newMailNum = 0;    // so many of the newest letters count as new
  bool newTalk = false;  // and what a friend has written
  int nowMsgIndex = -1;  // the tab; -1: the first with new mail
};
struct Gang {
  int gangModuleIndex = 0;  // the part of the guild's screen
};
struct Grow {
  std::string roleId;
};
struct Web {
  std::string url;
};

}  // namespace fields

struct StateMsgBox : StateOf<StateMsgBox, fields::MsgBox, STATE_SHOWMSG> {
  static const base::PropertyTable& Properties();
};
struct StateOpenShow : StateOf<StateOpenShow, fields::OpenShow, STATE_OPENSHOW> {
  static const base::PropertyTable& Properties();
};
struct StateGame : StateOf<StateGame, fields::Game, STATE_GAME> {
  static const base::PropertyTable& Properties();
};
struct StateSafeHouse : StateOf<StateSafeHouse, fields::SafeHouse, STATE_HOUSE> {
  static const base::PropertyTable& Properties();
};
struct StateMap : StateOf<StateMap, fields::Map, STATE_MAP> {
  // A call to make when the map closes. Stays when the record is cleared or copied.
  base::Value closeOpen = nullptr;
  static const base::PropertyTable& Properties();

  // Opens the map with a stage of another screen, such as a guild's; `files` is the list of those
  // that it needs.
  static void HandIn(Facade& facade, const base::Value& stage, const base::Value& files,
                     const base::Value& closeOpen = nullptr);
};
struct StateShop : StateOf<StateShop, fields::Shop, STATE_SHOP> {
  static const base::PropertyTable& Properties();
};
struct StateChatroom : StateOf<StateChatroom, fields::Chatroom, STATE_CHARROOM> {
  base::Value closeOpen = nullptr;  // as above
  static const base::PropertyTable& Properties();
};
struct StateRole : StateOf<StateRole, fields::Role, STATE_ROLE> {
  static const base::PropertyTable& Properties();
};
struct StateSet : StateOf<StateSet, fields::Set, STATE_GAMESET> {
  static const base::PropertyTable& Properties();
};
struct StateBag : StateOf<StateBag, fields::Bag, STAGE_BAG> {
  static const base::PropertyTable& Properties();
};
struct MailState : StateOf<MailState, fields::Mail, STATE_MAIL> {
  static const base::PropertyTable& Properties();
};
struct StateGang : StateOf<StateGang, fields::Gang, STATE_GANG> {
  static const base::PropertyTable& Properties();
};
struct StateGrow : StateOf<StateGrow, fields::Grow, STATE_GROW> {
  static const base::PropertyTable& Properties();
};
struct StateWeb : StateOf<StateWeb, fields::Web, STATE_WEB> {
  static const base::PropertyTable& Properties();
};

// A new record of the state's class; null for a state without one.
base::Ref<CState> MakeState(int state);

}  // namespace core
