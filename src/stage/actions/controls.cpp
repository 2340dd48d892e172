// Actions on the hero's controls, and what is seen and heard.
#include "control/special/game_user_input_device_parkour.h"
#include "protocol/fight_names.h"
#include "stage/actions/actions.h"

namespace stage {

using base::Value;

namespace {

base::Ref<control::GameUserInputDevice> Device(GameCopyBase& stage) {
  return stage.hero() ? stage.hero()->input().as<control::GameUserInputDevice>()
                      : base::Ref<control::GameUserInputDevice>();
}

bool IsKnown(const GameCopyBase& stage) { return !stage.order.brief.needsHints(); }

void PlayOn(GameCopyBase& stage, const char* effect, const Value& action,
            const EventContext& context) {
  world::DisplayObject* object = Actions::Object(stage, action, context);
  if (!object) return;
  Value record = action.Clone();
  record.Set("id", effect);
  for (const char* place : {"point", "normal"}) {
    for (const char* axis : {"x", "y", "z"}) {
      const bool isUp = std::string_view(place) == "normal" && std::string_view(axis) == "y";
      std::string key = place;
      key += char(std::toupper(axis[0]));
      record.Set(key, action[place][axis].numberOr(isUp && action[place].isNothing() ? 1 : 0));
    }
  }
  stage.world.effects().Play(Value::List({record}), {}, object);
}

constexpr std::pair<std::string_view, Actions::Function> kControlActions[] = {
    {"setUserInput",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       if (stage.hero()) stage.hero()->SetInput(stage.GetInput(action["input"].textOr("")));
     }},
    {"joystickTip",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       const auto device = Device(stage);
       if (device && !IsKnown(stage)) device->ShowJoystickTip(action["autoRemove"].boolOr(true));
     }},
    {"removeJoystickTip",
     [](GameCopyBase& stage, const Value&, const EventContext&) {
       const auto device = Device(stage);
       if (device && !IsKnown(stage)) device->HideJoystickTip();
     }},
    {"buttonTip",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       const auto device = Device(stage);
       if (device && !IsKnown(stage)) {
         device->ShowButtonTip(action["buttonID"].toText(), action["autoRemove"].boolOr(true),
                               action["typeTip"].toInt(), action["buttonOkShow"].toBool());
       }
     }},
    {"removeButtonTip",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       const auto device = Device(stage);
       const bool isIt = device && device->buttonTipID() == action["buttonID"].text();
       if (isIt && !IsKnown(stage)) device->HideButtonTip();
     }},
    {"enablebutton",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       if (action["guide"].toBool() && IsKnown(stage)) return;
       if (stage.hero()) stage.hero()->input()->EnableButton(action["buttonID"].toText(), {});
     }},
    {"disablebutton",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       if (action["guide"].toBool() && IsKnown(stage)) return;
       if (const auto device = Device(stage)) device->DisableButton(action["buttonID"].toText());
     }},
    {"setbuttonok",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       const auto hero = stage.hero();
       if (hero && action["buttonID"].text() == "wushuang") hero->AddWuShuangValue(hero->wushuangMax);
     }},
    {"setMasterSlide",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       const auto device = Device(stage);
       if (device && !action["slide"].isNothing()) device->SetSlide(action["slide"].toBool());
     }},
    {"setparkourparam",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       const auto runner = stage.hero() ? stage.hero()->input().as<control::GameUserInputDeviceParkour>()
                                        : base::Ref<control::GameUserInputDeviceParkour>();
       if (runner) runner->SetParam(action);
     }},
    {"addTitles",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       if (action["addType"].toInt() == 1) {
         if (stage.hero()) stage.hero()->AddDanMuPlay(action);
         const std::string lines = stage.order.brief.comments["getsubtitle"].textOr("");
         if (stage.desk.addPlayerTitles) stage.desk.addPlayerTitles(lines, action["dir"].toInt());
       } else if (stage.desk.addTitles) {
         stage.desk.addTitles(action["curNum"].toNumber());
       }
     }},
    {"playparticle",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       const Value record = Value::Record({{"id", "particle"},
                                           {"className", action["className"]},
                                           {"angle", action["angle"].isNumber() ? action["angle"] : 0},
                                           {"isShowAll", action["isShowAll"].intOr(-1)}});
       const world::Vector at{double(action["x"].toInt()), double(action["y"].toInt()),
                              double(action["z"].toInt())};
       stage.world.effects().Play(Value::List({record}), {.effectPos = at}, nullptr);
     }},
    {"playsound",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       if (action["className"].isNothing()) return;
       Value record = action.Clone();
       record.Set("id", "sound");
       stage.world.effects().Play(Value::List({record}), {}, nullptr);
     }},
    {"changeObjectScale",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       PlayOn(stage, "objectScale", action, context);
     }},
    {"changeRotation",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       PlayOn(stage, "objectRotation", action, context);
     }},
    {"changeObjectAttri",
     [](GameCopyBase& stage, const Value& action, const EventContext& context) {
       const base::Ref<world::DisplayObject> object(Actions::Object(stage, action, context));
       if (!object) return;
       stage.world.effects().ChangeAttri(object, action, {&stage, [&stage, id = action["eventID"]] {
         stage.Happen(world::WorldEvent::OBJECT_ATTRI, protocol::kEventChangeObjectAttriOver, "",
                      {{"eventID", id}});
       }});
     }},
    {"addFilter3d",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       stage.world.effects().Play(action["filters"], {}, nullptr);
     }},
    {"delFilter3d",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       for (const Value& id : action["filters"].items()) {
         stage.world.effects().DeleteFilter(id.toText());
       }
     }},
    {"changeMusic",
     [](GameCopyBase& stage, const Value& action, const EventContext&) {
       stage.world.map.PlayMusic(action["url"].textOr(""));
     }},
};

}  // namespace

Actions::Table Actions::OfControls() { return kControlActions; }

}  // namespace stage
