#include "control/arcade_input.h"

#include <algorithm>

#include "world/objects/scene_object.h"
#include "world/world_event.h"

namespace control {

AiInput::AiInput(Blows blows) : blows_(blows) {
  clickTimes_ = 0;
  for (const auto& [button, action] : blows) AddKeyButton(std::string(button));
}

void AiInput::OnKey(std::string_view id) {
  const auto blow =
      std::find_if(blows_.begin(), blows_.end(), [&](const auto& row) { return row.first == id; });
  if (blow == blows_.end() || !IsAcceptInput()) return;
  ++*clickTimes_;
  if (!blow->second.empty()) Attack(blow->second);
}

void AiInput::Attack(std::string_view action) {
  SceneObject* fighter = target();
  if (!fighter || !fighter->isBreakOff()) return;  // the press waits
  clickTimes_ = 0;
  fighter->PlayAction(action, {.times = 0});
  if (!fighter->playerControlMove()) fighter->Stop(false);
}

namespace {

constexpr std::pair<std::string_view, std::string_view> kArcade[] = {
    {"a", "attack0"}, {"b", "K0"}, {"c", "K1"}, {"d", "K2"}, {"e", "K3"}, {"f", "K4"}, {"g", "K5"}};
constexpr std::pair<std::string_view, std::string_view> kUser[] = {
    {"a", "attack0"}, {"attack", "attack0"}, {"attackK0", "K1"}, {"help", "K0"}, {"wushuang", ""}};

}  // namespace

ArcadeInput::ArcadeInput() : AiInput(kArcade) {}

void ArcadeInput::ActiveOneAiCtrl(const KeyBoardCtrl& record) {
  AiInput::ActiveOneAiCtrl(record);
  for (const KeyBoardCtrl::Button& button : record.buttons) {
    SceneObject* fighter = target();
    if (HasButton(button.name) || !button.key.isPressed || !fighter) continue;
    if (!fighter->isBreakOff()) continue;
    Dispatch(world::WorldEvent::COMBINE_KEY, button.name);
    if (target() && !target()->playerControlMove()) target()->Stop(false);
  }
}

GameUserAiInput::GameUserAiInput() : AiInput(kUser) {}

}  // namespace control
