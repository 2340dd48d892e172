#include "control/control_key_board.h"

#include "protocol/fight_names.h"

namespace control {

using namespace protocol;
namespace key = platform::app::key;

namespace {

constexpr std::pair<int, std::string_view> kKeys[] = {
    {'A', kPadLeft},          {key::kLeft, kPadLeft},   {'D', kPadRight},
    {key::kRight, kPadRight}, {'W', kPadUp},            {key::kUp, kPadUp},
    {'S', kPadDown},          {key::kDown, kPadDown},   {key::kPad0 + 4, kPadA},
    {key::kPad0 + 5, kPadB},  {key::kPad0 + 6, kPadX},  {key::kPad0 + 7, kPadY},
    {key::kPad0 + 1, kPadA},  {key::kPad0 + 2, "d"},     {' ', "jump"},
    {'J', kPadB}};
constexpr std::pair<std::string_view, std::string_view> kControls[] = {
    {"BUTTON_16", kPadUp}, {"BUTTON_17", kPadDown}, {"BUTTON_18", kPadLeft}, {"BUTTON_19", kPadRight},
    {"BUTTON_4", kPadA},   {"BUTTON_5", kPadB},     {"BUTTON_6", kPadX},     {"BUTTON_7", kPadY},
    {"BUTTON_9", "jump"}};

// A letter that has no row of its own stands for a key of the number pad.
std::string_view LabelOf(int code) {
  for (const int known : {code, key::PadOf(code)}) {
    for (const auto& [key, label] : kKeys) {
      if (key == known) return label;
    }
  }
  return {};
}

}  // namespace

ControlKeyBoard::ControlKeyBoard(platform::app::Application& app, Change change)
    : ControlSource(std::move(change)), app_(app) {}

void ControlKeyBoard::Start() {
  if (keys_.active()) return;
  keys_ = app_.keys.Listen({this, &ControlKeyBoard::OnKey});
  pads_ = app_.pads.Listen("change", {this, &ControlKeyBoard::OnPad});
}

void ControlKeyBoard::Stop() {
  keys_.Cancel();
  pads_.Cancel();
  held_.clear();
}

// A key that repeats itself says nothing new; one that is let go always counts.
void ControlKeyBoard::OnKey(platform::app::KeyEvent& event) {
  const std::string_view label = LabelOf(event.code);
  if (label.empty() || (event.down && held_[label])) return;
  Tell(label, event.down ? 1 : 0);
}

void ControlKeyBoard::OnPad(base::Event& event) {
  const auto& change = static_cast<platform::app::PadEvent&>(event);
  for (const auto& [control, label] : kControls) {
    if (control == change.control) return Tell(label, change.value);
  }
}

void ControlKeyBoard::Tell(std::string_view label, double value) {
  held_[label] = value > 0;
  change_(label, value);
}

}  // namespace control
