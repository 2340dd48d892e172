// Buttons, and the combinations that they complete. Whatever another button does breaks one that is
// under way; at most one is completed at a time, and then all begin anew.
#include <algorithm>

#include "control/handle_input_base.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace control {

HandleInputBase::HandleButton* HandleInputBase::Find(std::string_view name) {
  const auto found = std::find_if(buttons_.begin(), buttons_.end(),
                                  [&](const HandleButton& button) { return button.id == name; });
  return found == buttons_.end() ? nullptr : &*found;
}

bool HandleInputBase::HasButton(std::string_view name) const {
  return const_cast<HandleInputBase*>(this)->Find(name) != nullptr;
}

bool HandleInputBase::IsButtonDown(std::string_view name) const {
  const HandleButton* button = const_cast<HandleInputBase*>(this)->Find(name);
  return button && button->down;
}

void HandleInputBase::AddButton(const std::string& name, int period) {
  if (!HasButton(name)) buttons_.push_back({.id = name, .period = period});
}

void HandleInputBase::AddKeyButton(const std::string& name, int period) {
  AddButton(name, period);
  AddKeyTable(name, {{name, KeyStep::Press}});
}

void HandleInputBase::ChangeButtonPeriod(const std::string& name, int period) {
  if (HandleButton* button = Find(name)) button->period = period;
}

void HandleInputBase::EnableButton(const std::string& name, std::optional<double> ticks) {
  HandleButton* button = Find(name);
  if (!button) return;
  button->enable = true;
  EndAfter(*button, ticks);
}

void HandleInputBase::DisableButton(const std::string& name) {
  HandleButton* button = Find(name);
  if (!button) return;
  button->enable = false;
  EndAfter(*button, {});
}

void HandleInputBase::EndAfter(HandleButton& button, std::optional<double> ticks) {
  if (!target()) return;
  world::DelayExec& delay = target()->world.delay;
  delay.DeleteDelayAction(std::exchange(button.ending, 0));
  if (!ticks) return;
  const base::Weak<HandleInputBase> self(this);
  button.ending = delay.DelayCall(*ticks, [self, name = button.id] {
    if (const auto driver = self.Lock()) driver->DisableButton(name);
  });
}

void HandleInputBase::ClearButtonDown() {
  for (HandleButton& button : buttons_) button.down = false;
}

void HandleInputBase::UpdateButton(std::string_view name, bool down) {
  HandleButton* button = Find(name);
  if (!button || !button->enable) return;
  button->down = down;
  if (down) {
    button->tick = target() ? target()->world.scene.currentFrame : 0;
    button->repeatFrame = 0;
  }
  Match(std::string(button->id), down ? KeyStep::Press : KeyStep::Up);
}

// Once in each frame of the fighter.
void HandleInputBase::HoldButtons() {
  if (!target()) return;
  const world::World& world = target()->world;         // in ticks: in a hit stop no time passes
  for (std::size_t i = 0; i < buttons_.size(); ++i) {  // who hears of one may change them
    if (!buttons_[i].down) continue;
    const std::string id = buttons_[i].id;
    Match(id, KeyStep::Hold,
          (world.scene.currentFrame - buttons_[i].tick) * world.constants.framePeriod);
    HandleButton* button = Find(id);
    if (!button || !button->down || button->period <= 0) continue;
    if (++button->repeatFrame % button->period == 0) UpdateButton(id, true);
  }
}

void HandleInputBase::AddKeyTable(const std::string& id, std::vector<KeyStep> keys) {
  if (keys.empty()) throw std::logic_error("AddKeyTable() param error");
  // Who holds a key has pressed it.
  for (std::size_t i = 0; i < keys.size(); ++i) {
    if (keys[i].event != KeyStep::Hold) continue;
    const bool isPressed =
        i > 0 && keys[i - 1].event == KeyStep::Press && keys[i - 1].key == keys[i].key;
    if (!isPressed) keys.insert(keys.begin() + i++, {keys[i].key, KeyStep::Press});
  }
  const auto known = std::find_if(tables_.begin(), tables_.end(),
                                  [&](const CombineKey& table) { return table.id == id; });
  if (known == tables_.end()) {
    tables_.push_back({id, std::move(keys)});
  } else {
    *known = {id, std::move(keys)};
  }
}

void HandleInputBase::DelKeyTable(const std::string& id) {
  std::erase_if(tables_, [&](const CombineKey& table) { return table.id == id; });
}

void HandleInputBase::Match(const std::string& key, KeyStep::Event event, double held) {
  ResetReadyActionTime();
  for (CombineKey& table : tables_) {
    if (event != KeyStep::Press && table.index == 0) continue;
    const KeyStep& step = table.keys[table.index];
    if (step.key != key) {
      table.index = 0;
    } else if (step.event != event) {
      if (event != KeyStep::Hold) table.index = 0;
    } else if (step.event != KeyStep::Hold || held >= step.time) {
      if (++table.index < table.keys.size()) continue;
      const std::string id = table.id;
      for (CombineKey& other : tables_) other.index = 0;
      const base::Ref<HandleInputBase> keep(this);
      OnKey(id);  // may change all this
      Dispatch(world::WorldEvent::COMBINE_KEY, id);
      return;
    }
  }
}

}  // namespace control
