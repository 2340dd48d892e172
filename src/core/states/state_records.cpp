#include "core/states/state_records.h"

#include "base/properties/properties_builder.h"
#include "core/mvc/facade.h"
#include "protocol/game_type.h"

namespace core {
namespace {

template <class Record>
base::PropertyTable::Builder<Record> TableOf(const char* name) {
  return base::PropertyTable::Of<Record>(name, &CState::Properties());
}

void SetMsgItem(StateMsgBox& record, const base::Value& item) {
  record.msgItem = item.hostAs<MsgItem>();
}

}  // namespace

const base::PropertyTable& StateMsgBox::Properties() {
  static const base::PropertyTable table =
      TableOf<StateMsgBox>("StateMsgBox").Value<&StateMsgBox::msgItem, &SetMsgItem>("msgItem");
  return table;
}

const base::PropertyTable& StateOpenShow::Properties() {
  static const base::PropertyTable table = TableOf<StateOpenShow>("StateOpenShow")
                                               .Text<&StateOpenShow::url>("url")
                                               .Value<&StateOpenShow::callBackFun>("callBackFun")
                                               .Value<&StateOpenShow::param>("param")
                                               .Bool<&StateOpenShow::passSure>("passSure")
                                               .Whole<&StateOpenShow::passTime>("passTime");
  return table;
}

const base::PropertyTable& StateGame::Properties() {
  static const base::PropertyTable table = TableOf<StateGame>("StateGame")
                                               .Value<&StateGame::upload>("upload")
                                               .Value<&StateGame::local>("local")
                                               .Value<&StateGame::closeOpen>("closeOpen");
  return table;
}

const base::PropertyTable& StateSafeHouse::Properties() {
  static const base::PropertyTable table =
      TableOf<StateSafeHouse>("StateSafeHouse")
          .Text<&StateSafeHouse::roleId>("roleId")
          .Text<&StateSafeHouse::animationType>("animationType")
          .Value<&StateSafeHouse::defaultLoadArr>("defaultLoadArr");
  return table;
}

const base::PropertyTable& StateMap::Properties() {
  static const base::PropertyTable table =
      TableOf<StateMap>("StateMap")
          .Whole<&StateMap::type>("type")
          .Text<&StateMap::sltGroup>("sltGroup")
          .Text<&StateMap::sltInstance>("sltInstance")
          .Text<&StateMap::sltRole>("sltRole")
          .Whole<&StateMap::win>("win")
          .Whole<&StateMap::backState>("backState")
          .Text<&StateMap::sltActivityInstance>("sltActivityInstance")
          .Value<&StateMap::instanceCfg>("instanceCfg")
          .Value<&StateMap::resListCfg>("resListCfg")
          .Value<&StateMap::closeOpen>("closeOpen")
          .Whole<&StateMap::goWhere>("goWhere")
          .Text<&StateMap::purpose>("purpose");
  return table;
}

void StateMap::HandIn(Facade& facade, const base::Value& stage, const base::Value& files,
                      const base::Value& closeOpen) {
  auto& map = facade.GetStateItem<StateMap>();
  map.clearStyle();
  map.type = int(protocol::GameType::Other);
  map.instanceCfg = stage;
  map.resListCfg = files;
  map.closeOpen = closeOpen;
  facade.SetState(STATE_MAP);
}

const base::PropertyTable& StateShop::Properties() {
  static const base::PropertyTable table =
      TableOf<StateShop>("StateShop").Whole<&StateShop::type>("type");
  return table;
}

const base::PropertyTable& StateChatroom::Properties() {
  static const base::PropertyTable table =
      TableOf<StateChatroom>("StateChatroom")
          .Whole<&StateChatroom::type>("type")
          .Whole<&StateChatroom::closeToOpenModule>("closeToOpenModule")
          .Value<&StateChatroom::closeOpen>("closeOpen");
  return table;
}

const base::PropertyTable& StateRole::Properties() {
  static const base::PropertyTable table =
      TableOf<StateRole>("StateRole")
          .Text<&StateRole::roleId>("roleId")
          .Whole<&StateRole::tebType>("tebType")
          .Bool<&StateRole::clothesTabVisible>("clothesTabVisible")
          .Whole<&StateRole::openModuleName>("openModuleName");
  return table;
}

const base::PropertyTable& StateSet::Properties() {
  static const base::PropertyTable table =
      TableOf<StateSet>("StateSet")
          .Whole<&StateSet::type>("type")
          .Whole<&StateSet::closeToOpenModule>("closeToOpenModule");
  return table;
}

const base::PropertyTable& StateBag::Properties() {
  static const base::PropertyTable table =
      TableOf<StateBag>("StateBag").Whole<&StateBag::tebType>("tebType");
  return table;
}

const base::PropertyTable& MailState::Properties() {
  static const base::PropertyTable table = TableOf<MailState>("MailState")
                                               .Whole<&MailState::newMailNum>("newMailNum")
                                               .Bool<&MailState::newTalk>("newTalk")
                                               .Whole<&MailState::nowMsgIndex>("nowMsgIndex");
  return table;
}

const base::PropertyTable& StateGang::Properties() {
  static const base::PropertyTable table =
      TableOf<StateGang>("StateGang").Whole<&StateGang::gangModuleIndex>("gangModuleIndex");
  return table;
}

const base::PropertyTable& StateGrow::Properties() {
  static const base::PropertyTable table =
      TableOf<StateGrow>("StateGrow").Text<&StateGrow::roleId>("roleId");
  return table;
}

const base::PropertyTable& StateWeb::Properties() {
  static const base::PropertyTable table =
      TableOf<StateWeb>("StateWeb").Text<&StateWeb::url>("url");
  return table;
}

base::Ref<CState> MakeState(int state) {
  switch (state) {
    case STATE_SHOWMSG:
      return base::MakeRef<StateMsgBox>();
    case STATE_OPENSHOW:
      return base::MakeRef<StateOpenShow>();
    case STATE_GAME:
      return base::MakeRef<StateGame>();
    case STATE_HOUSE:
      return base::MakeRef<StateSafeHouse>();
    case STATE_MAP:
      return base::MakeRef<StateMap>();
    case STATE_SHOP:
      return base::MakeRef<StateShop>();
    case STATE_CHARROOM:
      return base::MakeRef<StateChatroom>();
    case STATE_ROLE:
      return base::MakeRef<StateRole>();
    case STATE_GAMESET:
      return base::MakeRef<StateSet>();
    case STAGE_BAG:
      return base::MakeRef<StateBag>();
    case STATE_MAIL:
      return base::MakeRef<MailState>();
    case STATE_GANG:
      return base::MakeRef<StateGang>();
    case STATE_GROW:
      return base::MakeRef<StateGrow>();
    case STATE_WEB:
      return base::MakeRef<StateWeb>();
    case STATE_LOGIN:
    case STATE_DAYMISSION:
      return base::MakeRef<CState>(state);
    default:
      return nullptr;
  }
}

}  // namespace core
