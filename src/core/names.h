// names.h
// Every name by which modules speak to each other, written once: their commands and proxies, the
// types of what a command is told, and the notices they send. Descriptions of screens use the same
// texts. The modules themselves are named beside their screens, in `core/screen_state.h`.
//
//   DispatchEvent(ModuleConfige::map, ConstMap::cmdMap, Value::Record({{"type", …}}));
#pragma once

#include "core/screen_state.h"

namespace core {

// What may lie above every screen and is no module: see `Facade::SetBaseUiState`.
namespace BaseUiName {
// One of these in Facade's list is enough for hasBase to answer true, and others wait meanwhile,
// so the closing call has to give the very text that the opening one gave. Only setUserName holds
// a text that differs from its own name.
inline constexpr Text progressbar = "progressbar", loadRes = "loadRes", camera = "camera",
                      setUserName = "SLSetUserName";
}

namespace ConstShell {
// A command's name is joined to the module's name to make the key: "shell" and "cmdAct" give
// "shellcmdAct". Keys are compared as plain text, so a misspelt one raises no error; the bus
// merely answers 0 when nobody ever listened to it.
inline constexpr Text cmdAct = "cmdAct", cmdData = "cmdData", cmdGuide = "cmdGuide",
                      cmdReturnAct = "returnAct", proxyConData = "proxyConData",
                      proxyUsrData = "proxyUsrData";
// Told to cmdAct and to cmdData.
inline constexpr Text gameStart = "gameStart", finishStep = "finishStep";
// These texts drop the prefix of their constants: cmdDataTypeGetConData is "getConData". Search
// for both forms when tracing who sends or handles a type.
inline constexpr Text cmdDataTypeGetConData = "getConData", cmdDataTypeGetUsrData = "getUsrData",
                      cmdDataTypeUpdata = "updata";
// Notices: the screen changed; paths of the player's record changed or went.
inline constexpr Text changeState = "changeState", cmdDataTypeChange = "change",
                      cmdDataTypeDelete = "delete", timeChange = "timeChange",
                      activitiesChange = "activitiesChange", menuNumTipChange = "menuNumTipChange",
                      buyMoney = "buyMoney";
// The badges that menuNumTipChange speaks of.
inline constexpr Text menuTypeMail = "menuTypeMail", menuTypeShop = "menuTypeShop",
                      menuTypeBag = "menuTypeBag";
}  // namespace ConstShell

namespace ConstMsgBox {
// The module's row has pow 1000, the highest in kScreenRows, which places its box above the
// screens of the other modules.
inline constexpr Text cmdMsg = "cmdMsg";
// "close" is also the text of cmdTypeClose in ConstChatRoom and ConstMail, while four other
// namespaces hold "cmdTypeClose" under that name. The type alone therefore does not tell which
// module is meant; the key it is sent to does.
inline constexpr Text cmdTypeAddMsg = "addMsg", cmdTypeClose = "close", cmdReset = "reset";
inline constexpr Text closeCurMsg = "closeCurMsg";  // notice: close the box as dismissed
}  // namespace ConstMsgBox

namespace ConstUserAccount {
// The proxy's name is one half of what Facade::retrieveProxy looks for; the module's name is the
// other.
inline constexpr Text cmdUserAccount = "cmdUserAccount", proxyUserAccount = "proxyUserAccount";
inline constexpr Text cmdTypeRegister = "cmdTypeRegister", cmdTypeLogin = "cmdTypeLogin";
}  // namespace ConstUserAccount

namespace ConstGameSet {
// The last three names of this namespace are whole keys by themselves, so their texts must stay
// distinct from all other keys on the bus, joined ones included.
inline constexpr Text cmdGameSet = "cmdGameSet", proxyGameSet = "proxyGameSet";
// ConstRunWeb, ConstGrow and ConstShop have a cmdTypeClose too. The namespaces keep them apart,
// but using-directives for two of them in one scope make the bare name ambiguous.
inline constexpr Text cmdTypeClose = "cmdTypeClose", cmdTypeCopyId = "cmdTypeCopyId",
                      cmdTypeBoundEmail = "cmdTypeBoundEmail",
                      cmdTypeChangeHeadSystem = "cmdTypeChangeHeadSystem",
                      cmdTypeChangeHeadCustom = "cmdTypeChangeHeadCustom",
                      cmdTypeNickName = "cmdTypeNickName", getRandomUserName = "getRandomUserName";
// Notices without a module in front.
inline constexpr Text closeBoundEmail = "closeBoundEmail", nickNameGetOk = "nickNameGetOk",
                      closeSetNickName = "closeSetNickName";
}  // namespace ConstGameSet

namespace ConstRunWeb {
// No proxy is named here, nor in ConstMsgBox and ConstTester, so these namespaces offer nothing to
// pass to retrieveProxy.
inline constexpr Text cmdRunWeb = "cmdRunWeb";
inline constexpr Text cmdTypeShowWeb = "cmdTypeShowWeb", cmdTypeClose = "cmdTypeClose";
}  // namespace ConstRunWeb

namespace ConstTester {
// The tester's row has state 0, so no change of state shows or closes its screen.
inline constexpr Text cmdTester = "cmdTester";
inline constexpr Text cmdTypeUi = "cmdTypeUi";
}  // namespace ConstTester

namespace ConstGame {
inline constexpr Text cmdGame = "cmdGame", proxyGame = "proxyGame";
inline constexpr Text cmdStartGame = "cmdStartGame", cmdDoGame = "cmdDoGame",
                      cmdGameOver = "cmdGameOver", cmdCloseGame = "cmdCloseGame";
// A different text from cmdGameOver: the bus matches whole keys, so whoever listens for one does
// not hear the other.
inline constexpr Text evtTypeGameOver = "evtTypeGameOver";  // notice
}  // namespace ConstGame

namespace ConstSafeHouse {
// The prefix does not show what a name is for. Names with cmdType stand below both among what the
// buttons open and among the notices, and proxyFightData and proxyDanmuData are notices, while
// proxySafeHouse names a proxy.
inline constexpr Text cmdSafeHouse = "cmdSafeHouse", proxySafeHouse = "proxySafeHouse";
// Screens and panels that its buttons open.
inline constexpr Text cmdTypeStartGame = "cmdTypeStartGame", cmdTypeFuben = "cmdTypeFuben",
                      cmdTypeOpenShop = "cmdTypeOpenShop", cmdTypeOpenRole = "cmdTypeOpenRole",
                      cmdTypeGrow = "cmdTypeGrow", cmdTypeClothes = "cmdTypeClothes",
                      cmdTypeBag = "cmdTypeBag", cmdTypeOpenChatRoom = "cmdTypeOpenChatRoom",
                      cmdTypeSetting = "cmdTypeSetting", cmdTypeUserAccount = "cmdTypeUserAccount",
                      cmdTypeLianmeng = "cmdTypeLianmeng", cmdTypeOpenEmail = "cmdTypeOpenEmail",
                      cmdTypeBaoxiang = "cmdTypeBaoxiang", cmdTypeCollect = "cmdTypeCollect",
                      cmdTypeMovie = "cmdTypeMovie", cmdTypeVip = "cmdTypeVip",
                      cmdTypeUserMoney = "cmdTypeUserMoney", cmdTypeActivity = "cmdTypeActivity",
                      cmdTypeTimeActivity = "cmdTypeTimeActivity",
                      cmdTypeCommunity = "cmdTypeCommunity", cmdTypeTask = "cmdTypeTask";
// What it does and asks.
inline constexpr Text cmdTypeGameMoney = "cmdTypeGameMoney", cmdTypeLife = "cmdTypeLife",
                      cmdTypeFillLife = "cmdTypeFillLife",
                      cmdTypeOfflineAward = "cmdTypeOfflineAward",
                      cmdTypeFightData = "cmdTypeFightData", cmdTypeDanmuData = "cmdTypeDanmuData",
                      cmdTypeGoFight = "cmdTypeGoFight",
                      cmdTypeReportWartime = "cmdTypeReportWartime";
// Notices: from other modules to the hub, and its proxy's answers.
inline constexpr Text cmdTypeRoleModuleOpen = "cmdTypeRoleModuleOpen",
                      cmdTypeChatroomMsgUpdate = "cmdTypeChatroomMsgUpdate",
                      cmdTypeOpenLifeWin = "cmdTypeOpenLifeWin", proxyFightData = "proxyFightData",
                      proxyDanmuData = "proxyDanmuData";
}  // namespace ConstSafeHouse

namespace ConstMap {
inline constexpr Text cmdMap = "cmdMap", proxyMap = "proxyMap";
// The spelling is part of the value, down to the three s in sendGetAllPasssReword. A text changed
// here must change wherever it is written out by hand, or the two no longer match.
inline constexpr Text sendCloseMsg = "sendCloseMsg", sendWarMsg = "sendWarMsg",
                      showGameCfg = "showGameCfg",
                      sendGetBestJudgeReword = "sendGetBestJudgeReword",
                      sendGetAllPasssReword = "sendGetAllPasssReword",
                      sendGetUserList = "sendGetUserList", sendGoSweep = "sendGoSweep",
                      sendGetBang = "sendGetBang", sendBuyFBTime = "sendBuyFBTime",
                      sendShare = "sendShare";
}  // namespace ConstMap

namespace ConstRole {
inline constexpr Text cmdRole = "cmdRole", proxyRole = "proxyRole";
// cmdTypeSkillLvUp and cmdTypeUpSkillLevel read alike but are separate texts, so a handler for one
// does not catch the other.
inline constexpr Text cmdTypeSkillLvUp = "cmdTypeSkillLvUp", cmdTypeBuyCloth = "cmdTypeBuyCloth",
                      closeRole = "closeRole", cmdTypeForgeCloth = "cmdTypeForgeCloth",
                      cmdTypeClothEquip = "cmdTypeClothEquip",
                      cmdTypeGetFixProperty = "cmdTypeGetFixProperty",
                      cmdTypeUpSkillLevel = "cmdTypeUpSkillLevel",
                      cmdTypeJumpSkillOpen = "cmdTypeJumpSkillOpen",
                      cmdTypeWushuangOpen = "cmdTypeWushuangOpen";
// They begin like proxyRole but belong in Listen or AddEventListener, not in retrieveProxy.
inline constexpr Text proxyRoleEquipFailed = "proxyRoleEquipFailed",
                      proxyRoleEquipImprove = "proxyRoleEquipImprove";  // notices
}  // namespace ConstRole

namespace ConstGrow {
inline constexpr Text cmdGrow = "cmdGrow", proxyGrow = "proxyGrow";
inline constexpr Text cmdTypeClose = "cmdTypeClose", cmdTypeAwake = "cmdTypeAwake",
                      cmdTypeUnlock = "cmdTypeUnlock";
}  // namespace ConstGrow

namespace ConstBag {
// The state of this module's screen is written STAGE_BAG in kScreenRows, where the other rows use
// STATE_ names.
inline constexpr Text cmdBag = "cmdBag", proxyBag = "proxyBag";
// The text is "cmdClose" here and in ConstDayMission, not "cmdTypeClose" or "close", so a handler
// shared between modules cannot test for a single closing text.
inline constexpr Text cmdClose = "cmdClose", openBagCell = "openBagCell",
                      sellBagProp = "sellBagProp", throwBagProp = "throwBagProp",
                      useBagProp = "useBagProp";
}  // namespace ConstBag

namespace ConstShop {
inline constexpr Text cmdShop = "cmdShop", proxyShop = "proxyShop";
// The three Get types have notices of similar name below, but those also contain Shop:
// cmdTypeGetNormalProps goes with getShopNormalProps. Stripping the prefix from one does not give
// the other.
inline constexpr Text cmdTypeBuy = "cmdTypeBuy", cmdTypeSell = "cmdTypeSell",
                      cmdTypeGetNormalProps = "cmdTypeGetNormalProps",
                      cmdTypeGetJifenProps = "cmdTypeGetJifenProps",
                      cmdTypeGetChongzhiProps = "cmdTypeGetChongzhiProps",
                      cmdTypeClose = "cmdTypeClose";
// Notices.
inline constexpr Text getShopNormalProps = "getShopNormalProps",
                      getShopJifenProps = "getShopJifenProps",
                      getShopChongzhiProps = "getShopChongzhiProps",
                      buyNormalPropResult = "buyNormalPropResult";
}  // namespace ConstShop

namespace ConstDayMission {
inline constexpr Text cmdDayMission = "cmdDayMission", proxyDayMission = "proxyDayMission";
// getGameReward and the notice getReward are different texts, and neither stands in for the other.
inline constexpr Text cmdClose = "cmdClose", missionComplete = "missionComplete",
                      openModule = "openModule", openActive = "openActive",
                      getSecondBoy = "getSecondBoy", getGameReward = "getGameReward";
// The text is the whole key, so anything else dispatched as plain "getReward" would reach the same
// listeners.
inline constexpr Text getReward = "getReward";  // notice without a module in front
}  // namespace ConstDayMission

namespace ConstGang {
// Among the notices at the end, gangDetailDataChange follows the module's name in its key, but
// gangTGData and gangPWZData are whole keys. Listening for those two under a joined key would miss
// them.
inline constexpr Text cmdGang = "cmdGang", proxyGang = "proxyGang";
// gangTG and gangPWZ differ from the notices gangTGData and gangPWZData only in the ending, so
// compare them whole.
inline constexpr Text cmdTypeCreateGang = "cmdTypeCreateGang",
                      cmdTypeRequestGang = "cmdTypeRequestGang",
                      cmdTypeAppointElders = "cmdTypeAppointElders",
                      cmdTypeProcessingApplication = "cmdTypeProcessingApplication",
                      cmdTypeTMember = "cmdTypeTMember", cmdTypeExitGang = "cmdTypeExitGang",
                      cmdTypeDissolveGang = "cmdTypeDissolveGang",
                      cmdTypeEditGangInfo = "cmdTypeEditGangInfo",
                      cmdTypeGangCuanWei = "cmdTypeGangCuanWei",
                      cmdTypeGangWelfare = "cmdTypeGangWelfare",
                      cmdTypeSendGangEmail = "cmdTypeSendGangEmail",
                      cmdTypeGangDetailInfoRefresh = "cmdTypeGangDetailInfoRefresh",
                      cmdTypeOpenWarActive = "cmdTypeOpenWarActive", closeGang = "closeGang",
                      gangLvlUp = "gangLvlUp", gangPWZGift = "gangPWZGift", gangXY = "gangXY",
                      gangPWZ = "gangPWZ", gangTG = "gangTG";
// Notices; the last two without a module in front.
inline constexpr Text gangDetailDataChange = "gangDetailDataChange", gangTGData = "gangTGData",
                      gangPWZData = "gangPWZData";
}  // namespace ConstGang

namespace ConstChatRoom {
inline constexpr Text cmdChatroom = "cmdChatroom", proxyChatroom = "proxyChatroom";
// The cancelling texts begin with the texts they cancel. A test by prefix would take
// "eventType_attention_cancel" for "eventType_attention", so match the full text.
inline constexpr Text cmdTypeClose = "close", eventType_attention = "eventType_attention",
                      eventType_black = "eventType_black",
                      eventType_attention_cancel = "eventType_attention_cancel",
                      eventType_black_cancel = "eventType_black_cancel";
}  // namespace ConstChatRoom

namespace ConstMail {
inline constexpr Text cmdMail = "cmdMail", proxyMail = "proxyMail";
// Names of notices below do not follow these by one rule: proxyGetMsg has getMsgType beside it,
// but proxyGetMsgProp has getMsgProp, without Type. Use the constants rather than building one
// text from another.
inline constexpr Text cmdTypeClose = "close", proxyGetMsg = "proxyGetMsg",
                      proxyGetChatMsg = "proxyGetChatMsg",
                      proxyGetChatWithOtherMsg = "proxyGetChatWithOtherMsg",
                      proxySendMsg = "proxySendMsg", proxyGetMsgProp = "proxyGetMsgProp",
                      proxyDeleteMsg = "proxyDeleteMsg";
// Notices.
inline constexpr Text getMsgType = "getMsgType", getChatMsgType = "getChatMsgType",
                      getChatWithOtherMsgType = "getChatWithOtherMsgType",
                      getMsgProp = "getMsgProp";
}  // namespace ConstMail

}  // namespace core
