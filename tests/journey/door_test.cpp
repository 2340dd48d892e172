// What data may order by name: commands of modules, updates and acts of a reply, call descriptors,
// actions of panels. Each is sent as data sends it, and leads to a request, a screen or a word.
#include <gtest/gtest.h>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "core/states/state_records.h"
#include "protocol/constants.h"
#include "tests/journey/players/road_player.h"
#include "ui/panels/sl_control_module.h"

namespace {

using base::Value;

class Doors : public RoadPlayer {
 public:
  Doors() : RoadPlayer(R"({"0":{"guideRemember":{"first":1}},"4":{"nickName":"5aSc"}})") {
    http->onFetch = [this](const platform::net::Request& request) { Note(request); };
    EXPECT_TRUE(Begin());
  }

  // What comes of it at home: "446 {…}" is a request with what it tells, "=32" another screen;
  // else it is what the player reads.
  std::string After(const std::function<void()>& order) {
    Rest();
    calls_.clear();
    order();
    if (game.facade.curState() != core::STATE_HOUSE) {
      return "=" + std::to_string(game.facade.curState());
    }
    Await([&] { return !calls_.empty() || !message().empty(); }, 5);
    return calls_.empty() ? message() : calls_.front();
  }

  core::GameManager& game = program.game;

 private:
  void Note(const platform::net::Request& request) {
    if (request.address.find(protocol::phpLogic) == std::string::npos) return;
    std::map<std::string, std::string> form(request.form.begin(), request.form.end());
    constexpr int kSignature = 32;
    calls_.push_back(
        form["type"] + " " +
        base::DecodeBase64(form["info"].substr(kSignature), protocol::BASE64_CHARS_Encode));
  }
  std::string message() {
    const auto item = program.game.facade.GetStateItem<core::StateMsgBox>().msgItem;
    return item ? item->info : "";
  }
  // Nothing on its way, no word on show, at home.
  void Rest() {
    for (int i = 0; i < 3; ++i) {
      Pause(3);
      game.facade.DispatchEvent("msgbox", "cmdMsg", Value::Record({{"type", "reset"}}));
      game.slots.panels.ReleaseLastModule();
    }
    game.SetState(core::STATE_HOUSE);
    Pause(3);
  }

  std::vector<std::string> calls_;
};

struct Door {
  const char *body, *leadsTo;
};
const struct {
  const char *module, *name;
  std::vector<Door> doors;
} kCommands[] = {
    {"shop",
     "cmdShop",
     {
         {R"({"type":"cmdTypeBuy","id":"prop1","num":2})", R"(1314 {"id":"prop1","num":2})"},
         {R"({"type":"cmdTypeSell","id":"prop1","num":2})", R"(1312 {"id":"prop1","num":2})"},
         {R"({"type":"cmdTypeGetNormalProps"})", "1313 {}"},
         {R"({"type":"cmdTypeGetJifenProps"})", "1315 {}"},
         {R"({"type":"cmdTypeGetChongzhiProps"})", "1316 {}"},
     }},
    {"bag",
     "cmdBag",
     {
         {R"({"type":"openBagCell","tabIndex":1})", R"(1311 {"optype":1})"},
         {R"({"type":"sellBagProp","id":"p1"})", R"(1312 {"id":"p1","num":1})"},
         {R"({"type":"throwBagProp","id":"p1","num":3})", R"(213 {"id":"p1","num":3})"},
         {R"({"type":"useBagProp","id":"p1"})", R"(214 {"id":"p1","num":1})"},
     }},
    {"role",
     "cmdRole",
     {
         {R"({"type":"cmdTypeSkillLvUp","roleId":"role0","skillType":"wushuang"})",
          R"(1301 {"roleid":"role0","type":"wushuang","dress":"dress0"})"},
         {R"({"type":"cmdTypeBuyCloth","dressId":"dress1"})", R"(1302 {"id":"dress1","num":1})"},
         {R"({"type":"cmdTypeClothEquip","propId":"f1","roleId":"role0","equipId":"f0"})",
          R"(1303 {"propsid":"f1","roleid":"role0","equiid":"f0"})"},
         {R"({"type":"cmdTypeForgeCloth","roleId":"role0","propId":"f1","propsid":"dress1"})",
          R"(1304 {"roleid":"role0","propsid":"dress1"})"},
         {R"({"type":"cmdTypeGetFixProperty","roleId":"role0","dressId":"f1"})",
          R"(1305 {"roleid":"role0","dress":"f1"})"},
         {R"({"type":"cmdTypeJumpSkillOpen","roleId":"role1"})", R"(336 {"roleid":"role1"})"},
         {R"({"type":"cmdTypeUpSkillLevel","roleId":"role0","skillId":"skill1"})",
          R"(244 {"roleid":"role0","ski":"skill1"})"},
         {R"({"type":"cmdTypeWushuangOpen"})",
          R"(5422 {"atype":"s2","cfg":"cfg","moduleName":"activity"})"},
     }},
    {"grow",
     "cmdGrow",
     {
         {R"({"type":"cmdTypeAwake","roleId":"role1","id":"prop2"})", R"(333 {"roleid":"role1"})"},
         {R"({"type":"cmdTypeUnlock","roleId":"role1"})", R"(334 {"roleid":"role1"})"},
     }},
    {"dayMission",
     "cmdDayMission",
     {
         {R"({"type":"openModule","state":32,"param":{"clearStyle":1,"param":{"type":1}}})", "=32"},
         {R"({"type":"openActive","cbType":5422,"param":{"param":{"atype":"vip"}}})",
          R"(5422 {"atype":"vip","moduleName":"activity"})"},
         {R"({"type":"missionComplete","index":2})", R"(4000 {"index":2,"doType":1})"},
         {R"({"type":"getSecondBoy"})", R"(4000 {"doType":2})"},
         {R"({"type":"getGameReward"})", R"(4000 {"doType":3})"},
     }},
    {"mail",
     "cmdMail",
     {
         {R"({"type":"proxyGetMsg"})", R"(1203 {"pageNum":0,"pageIndex":70,"delID":-1})"},
         {R"({"type":"proxyGetChatMsg"})", R"(1204 {"num":10})"},
         {R"({"type":"proxyGetChatWithOtherMsg","uid":"7","num":20})",
          R"(1205 {"num":20,"uid":"7"})"},
         {R"({"type":"proxySendMsg","uid":"7","msg":"m","title":"t"})",
          R"(1206 {"toUid":"7","msg":"m","title":"t"})"},
         {R"({"type":"proxyGetMsgProp","eid":5000000000})", R"(1207 {"eid":5000000000})"},
         {R"({"type":"proxyDeleteMsg","eid":5})", R"(1203 {"pageNum":0,"pageIndex":70,"delID":5})"},
     }},
    {"chatroom",
     "cmdChatroom",
     {
         {R"({"type":"eventType_attention","uid":"7"})", R"(1201 {"uid":"7","act":0})"},
         {R"({"type":"eventType_attention_cancel","uid":"7"})", R"(1201 {"uid":"7","act":1})"},
         {R"({"type":"eventType_black","uid":"7","name":"n"})",
          "真的要屏蔽n吗？以后就听不到他说话了。"},
         {R"({"type":"eventType_black_cancel","uid":"7"})", R"(1202 {"uid":"7","act":1})"},
     }},
    {"gang",
     "cmdGang",
     {
         {R"({"type":"cmdTypeCreateGang","name":"n","pic":"p"})", R"(472 {"name":"n","pic":"p"})"},
         {R"({"type":"cmdTypeRequestGang","gang_id":"g1","joinText":"t"})",
          R"(474 {"gang_id":"g1","apMsg":"t"})"},
         {R"({"type":"cmdTypeAppointElders","uid":"7","job":1})", R"(473 {"uid":"7","job":1})"},
         {R"({"type":"cmdTypeProcessingApplication","auid":"7","dt":1})",
          R"(475 {"auid":"7","dt":1})"},
         {R"({"type":"cmdTypeTMember","auid":"7"})", R"(479 {"auid":"7"})"},
         {R"({"type":"cmdTypeExitGang"})", "476 {}"},
         {R"({"type":"cmdTypeDissolveGang"})", "478 {}"},
         {R"({"type":"cmdTypeEditGangInfo","gangNode":"a","gangChildNode":"b","value":"v"})",
          R"(480 {"ekey":"a","kt":"b","info":"v"})"},
         {R"({"type":"cmdTypeGangCuanWei"})", "488 {}"},
         {R"({"type":"cmdTypeGangWelfare","welfareLevel":2})", R"(489 {"ft":2})"},
         {R"({"type":"cmdTypeSendGangEmail","title":"t","msg":"m"})",
          R"(1414 {"ht":0,"title":"t","msg":"m"})"},
         {R"({"type":"gangLvlUp","Channel":3})", R"(1414 {"ht":3})"},
         {R"({"type":"gangPWZGift"})", R"(1414 {"ht":7})"},
         {R"({"type":"gangXY","publicCheck":1})", R"(1414 {"ht":5,"publicCheck":1})"},
         {R"({"type":"cmdTypeOpenWarActive","id":"instance3"})", "=16"},
     }},
    {"map",
     "cmdMap",
     {
         {R"({"type":"sendGetBestJudgeReword","groupid":"0"})", R"(446 {"gr_id":"0"})"},
         {R"({"type":"sendGetBestJudgeReword","groupid":"0","mapType":1})",
          R"(4461 {"actid":"0"})"},
         {R"({"type":"sendGetAllPasssReword","groupid":"0"})", R"(451 {"gr_id":"0"})"},
         {R"({"type":"sendGetUserList","groupid":"0"})", R"(43210 {"groupid":"0","page":"0"})"},
         {R"({"type":"sendGetUserList","groupid":"instance0","mapType":1})",
          R"(43211 {"groupid":"instance0","page":"0","actid":"instance0"})"},
         {R"({"type":"sendGoSweep","roleid":"role0","gr_id":"0","in_id":"1"})",
          R"(447 {"roleid":"role0","gr_id":"0","in_id":"1"})"},
         {R"({"type":"sendGetBang","gang_id":"g1"})", R"(471 {"gang_id":"g1"})"},
         {R"({"type":"sendBuyFBTime"})", "449 {}"},
         {R"({"type":"sendShare","gr_id":"0"})", R"(450 {"gr_id":"0"})"},
         {R"({"type":"sendCloseMsg","backState":64})", "=64"},
         {R"({"type":"sendWarMsg","request":{"upload":{"roleid":"role0","gameType":0,"gr_id":"0","in_id":"0","propAddArr":[]},"local":{"gameId":"level1","gameType":0}}})",
          R"(1109 {"level":"level1","num":20})"},
     }},
    {"game",
     "cmdGame",
     {
         {R"({"type":"cmdStartGame","request":{"upload":{"roleid":"role0","gameType":0,"gr_id":"0","in_id":"0","propAddArr":[]},"local":{"gameId":"level1","gameType":0}}})",
          R"(1109 {"level":"level1","num":20})"},
     }},
    {"safehouse",
     "cmdSafeHouse",
     {
         {R"({"type":"cmdTypeStartGame"})", "=16"},
         {R"({"type":"cmdTypeFuben"})", "=16"},
         {R"({"type":"cmdTypeOpenShop"})", "=32"},
         {R"({"type":"cmdTypeOpenRole","roleId":"role0","state":1})", "=128"},
         {R"({"type":"cmdTypeOpenRole","roleId":"role1","state":0})", "=4096"},
         {R"({"type":"cmdTypeGrow","roleId":"role1"})", "=4096"},
         {R"({"type":"cmdTypeClothes","roleId":"role0"})", "=128"},
         {R"({"type":"cmdTypeBag"})", "=512"},
         {R"({"type":"cmdTypeOpenChatRoom"})", "=64"},
         {R"({"type":"cmdTypeSetting"})", "=256"},
         {R"({"type":"cmdTypeUserAccount"})", "=256"},
         {R"({"type":"cmdTypeLianmeng"})", "=2048"},
         {R"({"type":"cmdTypeLianmeng","gangOutSide":1})",
          R"(5422 {"atype":"gang","cfg":"cfg","moduleName":"activity"})"},
         {R"({"type":"cmdTypeOpenEmail","num":2})", "=1024"},
         {R"({"type":"cmdTypeTask"})", "=524288"},
         {R"({"type":"cmdTypeCollect"})",
          R"(5422 {"atype":"RoleAtlas","cfg":"cfg","moduleName":"activity"})"},
         {R"({"type":"cmdTypeMovie"})",
          R"(5422 {"atype":"movie","cfg":"cfg","moduleName":"activity"})"},
         {R"({"type":"cmdTypeVip"})", R"(5422 {"atype":"vip","moduleName":"vip"})"},
         {R"({"type":"cmdTypeUserMoney"})",
          R"(5422 {"atype":"vip","moduleName":"activity","tagAct":1,"tmp":"ok"})"},
         {R"({"type":"cmdTypeActivity"})", R"(5422 {"atype":"act","moduleName":"activity"})"},
         {R"({"type":"cmdTypeTimeActivity"})", R"(5422 {"atype":"reco","moduleName":"activity"})"},
         {R"({"type":"cmdTypeGameMoney"})", "金币可以在关卡里赚，也能用礼物换。"},
         {R"({"type":"cmdTypeLife"})", "出门要花体力，它会自己慢慢回来。"},
         {R"({"type":"cmdTypeBaoxiang"})", "离线奖励功能，暂未开放。"},
         {R"({"type":"cmdTypeFillLife"})", "11 {}"},
         {R"({"type":"cmdTypeOfflineAward"})", "7 {}"},
         {R"({"type":"cmdTypeFightData","roleId":"role0"})", R"(337 {"roleid":"role0"})"},
         {R"({"type":"cmdTypeDanmuData","gameId":"level1"})",
          R"(1109 {"level":"level1","num":20})"},
         {R"({"type":"cmdTypeReportWartime","times":9})", R"(44445 {"gameType":10,"fwartime":9})"},
     }},
    {"gameSet",
     "cmdGameSet",
     {
         {R"({"type":"cmdTypeCopyId"})", "编号抄好了，发给朋友吧。"},
         {R"({"type":"cmdTypeBoundEmail","Account":"a@b.cc","passWord":"p"})",
          R"(110 {"account":"a@b.cc","password":"p","serverid":"10001"})"},
         {R"({"type":"cmdTypeChangeHeadSystem","headId":3})", R"(101 {"headPic":3})"},
         {R"({"type":"cmdTypeNickName","nickName":"n"})", R"(100 {"nickName":"bg=="})"},
         {R"({"type":"cmdTypeNickName","nickName":"n","setName":1})", R"(100 {"nickName":"bg=="})"},
         {R"({"type":"getRandomUserName","sex":1})", R"(102 {"sex":1})"},
     }},
};

TEST(Doors, EachCommandDoesWhatItsTypeSays) {
  Doors doors;
  for (const auto& command : kCommands) {
    for (const Door& door : command.doors) {
      const auto order = [&] {
        doors.game.facade.DispatchEvent(command.module, command.name, base::ParseJson(door.body));
      };
      EXPECT_EQ(doors.After(order), door.leadsTo) << command.name << " " << door.body;
    }
  }
}

TEST(Doors, RepliesChangeTheRecordAndGiveOrders) {
  Doors doors;
  const auto take = [&](const char* list) {
    return doors.After(
        [&] { doors.game.facade.DispatchEvent("shell", "returnAct", base::ParseJson(list)); });
  };
  const auto update = [&](const char* list) {
    doors.game.facade.DispatchEvent("shell", "cmdData",
                                    Value::Record({{"type", "updata"},
                                                   {"uid", doors.game.session.uid},
                                                   {"updataArr", base::ParseJson(list)}}));
  };
  update(
      R"(["0|gameMoney|77", "2|props.p9|{\"id\":\"prop1\",\"num\":3}", "0|", "4|nickName|bg=="])");
  EXPECT_EQ(doors.Own("0.gameMoney").toInt(), 77);
  EXPECT_EQ(doors.Own("2.props.p9.num").toInt(), 3);
  EXPECT_EQ(doors.Own("4.nickName").toText(), "bg==");
  take(R"(["delobj|2.props.p9"])");
  EXPECT_TRUE(doors.Own("2.props.p9").isNothing());
  EXPECT_EQ(take(R"(["refobj|0"])"), R"(1 {"p":["0|"],"uid":")" + doors.game.session.uid + "\"}");
  EXPECT_EQ(take(R"(["msg|天亮了"])"), "天亮了");
  EXPECT_EQ(take(R"(["msgex|{\"info\":\"再来\",\"btns\":[{\"name\":\"好\"}]}"])"), "再来");
}

TEST(Doors, CallsAndPanelsReachScreensAndModules) {
  Doors doors;
  const auto call = [&](const char* descriptor) {
    return doors.After([&] { doors.game.CallFun(base::ParseJson(descriptor)); });
  };
  EXPECT_EQ(call(R"({"fun":"SetState","param":[2048,{"gangModuleIndex":3}]})"), "=2048");
  EXPECT_EQ(doors.game.facade.GetStateItem<core::StateGang>().gangModuleIndex, 3);
  EXPECT_EQ(
      call(R"({"fun":"ShowCallCbUI","param":["vip",{"cbType":5422,"param":{"atype":"vip"}}]})"),
      R"(5422 {"atype":"vip","moduleName":"vip"})");
  EXPECT_EQ(call(R"({"fun":"RestartGameNow"})"), "") << "no such call is given to data";
  const auto panel = [&](const char* actions) {
    return doors.After(
        [&] { doors.program.maker.control.DoAction("panel", base::ParseJson(actions)); });
  };
  EXPECT_EQ(
      panel(R"([{"type":"notice","param":["shop","cmdShop",{"type":"cmdTypeGetNormalProps"}]}])"),
      "1313 {}");
  EXPECT_EQ(panel(R"([{"type":"openModule","moduleName":"bag","param":{"tebType":1}}])"), "=512");
  EXPECT_EQ(panel(R"([{"type":"cb","cbType":11,"param":{}}])"), "11 {}");
}

}  // namespace
