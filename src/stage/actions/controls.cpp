// Actions on the hero's controls, and what is seen and heard.
#include "writing/level/controls.h"
#include "control/arcade_input.h"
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

void Do(GameCopyBase& stage, const writing::SetUserInput& action, const EventContext&) {
  const auto hero = stage.hero();
  if (!hero) return;
  const auto isLed = [&] { return bool(hero->input().as<control::GameUserAiInput>()); };
  const bool wasLed = isLed();
  hero->SetInput(stage.GetInput(action.input));
  // The AI takes its hero over, or hands him back; what the player has switched on stays.
  if (isLed() != wasLed) hero->SetAutoFight(isLed());
  if (hero->autoFight()) hero->input()->EnableJoystick(false);
}

// ---- Lessons

void Do(GameCopyBase& stage, const writing::JoystickTip& action, const EventContext&) {
  const auto device = Device(stage);
  if (device && !IsKnown(stage)) device->ShowJoystickTip(action.autoRemove);
}

void Do(GameCopyBase& stage, const writing::RemoveJoystickTip&, const EventContext&) {
  const auto device = Device(stage);
  if (device && !IsKnown(stage)) device->HideJoystickTip();
}

void Do(GameCopyBase& stage, const writing::ButtonTip& action, const EventContext&) {
  const auto device = Device(stage);
  if (!device || IsKnown(stage)) return;
  device->ShowButtonTip(action.buttonID, action.autoRemove, action.typeTip, action.buttonOkShow);
}

void Do(GameCopyBase& stage, const writing::RemoveButtonTip& action, const EventContext&) {
  const auto device = Device(stage);
  const bool isIt = device && device->buttonTipID() == action.buttonID;
  if (isIt && !IsKnown(stage)) device->HideButtonTip();
}

// ---- Buttons

void Do(GameCopyBase& stage, const writing::EnableButton& action, const EventContext&) {
  if (action.guide && IsKnown(stage)) return;
  if (stage.hero()) stage.hero()->input()->EnableButton(action.buttonID, {});
}

void Do(GameCopyBase& stage, const writing::DisableButton& action, const EventContext&) {
  if (action.guide && IsKnown(stage)) return;
  if (stage.hero()) stage.hero()->input()->DisableButton(action.buttonID);
}

void Do(GameCopyBase& stage, const writing::SetButtonOk& action, const EventContext&) {
  const auto hero = stage.hero();
  if (hero && action.buttonID == "wushuang") hero->AddWuShuangValue(hero->wushuangMax);
}

void Do(GameCopyBase& stage, const writing::SetMasterSlide& action, const EventContext&) {
  const auto device = Device(stage);
  if (device && action.slide) device->SetSlide(*action.slide);
}

void Do(GameCopyBase& stage, const writing::SetParkourParam& action, const EventContext&) {
  const auto runner = stage.hero() ? stage.hero()->input().as<control::GameUserInputDeviceParkour>()
                                   : base::Ref<control::GameUserInputDeviceParkour>();
  if (runner) runner->SetParam(action);
}

// ---- Comments, effects, sounds

void Do(GameCopyBase& stage, const writing::AddTitles& action, const EventContext&) {
  if (action.addType != 1) {
    if (stage.desk.addTitles) stage.desk.addTitles(action.curNum);
    return;
  }
  if (stage.hero()) stage.hero()->AddDanMuPlay(action);
  const std::string lines = stage.order.brief.comments["getsubtitle"].textOr("");
  if (stage.desk.addPlayerTitles) stage.desk.addPlayerTitles(lines, action.dir);
}

void Do(GameCopyBase& stage, const writing::PlayParticle& action, const EventContext&) {
  const Value record = Value::Record({{"id", "particle"},
                                      {"className", action.className},
                                      {"angle", action.angle},
                                      {"isShowAll", action.isShowAll}});
  const world::Vector at{double(action.x), double(action.y), double(action.z)};
  stage.world.effects().Play(Value::List({record}), {.effectPos = at}, nullptr);
}

void Do(GameCopyBase& stage, const writing::PlaySound& action, const EventContext&) {
  if (action.className.isNothing()) return;
  const Value record =
      Value::Record({{"id", "sound"}, {"className", action.className}, {"volume", action.volume}});
  stage.world.effects().Play(Value::List({record}), {}, nullptr);
}

void Do(GameCopyBase& stage, const writing::ChangeMusic& action, const EventContext&) {
  stage.world.map.PlayMusic(action.url);
}

void Do(GameCopyBase& stage, const writing::AddFilter3D& action, const EventContext&) {
  stage.world.effects().Play(action.filters, {}, nullptr);
}

void Do(GameCopyBase& stage, const writing::DelFilter3D& action, const EventContext&) {
  for (const std::string& id : action.filters) stage.world.effects().DeleteFilter(id);
}

// ---- Changes of somebody, step by step

Value DataOf(const writing::Change& change) {
  return Value::Record({{"max", change.max ? Value(*change.max) : Value()},
                        {"speed", change.speed},
                        {"repeat", change.repeat},
                        {"repeatNum", change.repeatNum}});
}

void Do(GameCopyBase& stage, const writing::ChangeObjectScale& action,
        const EventContext& context) {
  world::DisplayObject* object = Actions::Object(stage, action.id, context);
  Value record = DataOf(action);
  record.Set("id", "objectScale");
  if (object) stage.world.effects().Play(Value::List({record}), {}, object);
}

void Do(GameCopyBase& stage, const writing::ChangeRotation& action, const EventContext& context) {
  world::DisplayObject* object = Actions::Object(stage, action.id, context);
  if (!object) return;
  const auto point = action.point.value_or(writing::ChangeRotation::Point{});
  const auto normal = action.normal.value_or(writing::ChangeRotation::Point{.y = 1});
  const Value record = Value::Record({{"id", "objectRotation"},
                                      {"pointX", point.x.value_or(0)},
                                      {"pointY", point.y.value_or(0)},
                                      {"pointZ", point.z.value_or(0)},
                                      {"normalX", normal.x.value_or(0)},
                                      {"normalY", normal.y.value_or(0)},
                                      {"normalZ", normal.z.value_or(0)},
                                      {"max", action.max ? Value(*action.max) : Value()},
                                      {"speed", action.speed},
                                      {"repeat", action.repeat}});
  stage.world.effects().Play(Value::List({record}), {}, object);
}

void Do(GameCopyBase& stage, const writing::ChangeObjectAttri& action,
        const EventContext& context) {
  const base::Ref<world::DisplayObject> object(Actions::Object(stage, action.id, context));
  if (!object) return;
  stage.world.effects().ChangeAttri(
      object, action, {&stage, [&stage, id = action.eventID] {
                         stage.Happen(world::WorldEvent::OBJECT_ATTRI,
                                      protocol::kEventChangeObjectAttriOver, "", {{"eventID", id}});
                       }});
}

}  // namespace

Actions::Table Actions::OfControls() {
  static constexpr auto kRows =
      RowsOf(writing::ControlActions(), [](auto&&... with) { Do(with...); });
  return kRows;
}

}  // namespace stage
