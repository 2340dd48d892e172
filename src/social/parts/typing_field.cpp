#include "social/parts/typing_field.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/draw2d/tree/touch.h"

namespace social {

TypingField::TypingField(core::GameManager& game, const Options& options)
    : field(MakeRef<platform::draw2d::InputField>(game.ground.app, options.width, options.height)),
      game_(game) {
  field->SetDefaultFormat({.font = "Microsoft YaHei", .size = options.letters, .colour = kInk});
  field->SetMaxChars(options.maxChars);
  field->SetMultiline(options.multiline);
  field->SetWordWrap(options.multiline);
  Add(field);
  if (hasKeys()) return;
  childrenTouchable = false;
  Listen(platform::draw2d::event::kClick, {this, [this](base::Event&) { OpenEditor(); }});
}

void TypingField::SetWidth(double width) { field->SetWidth(width); }

bool TypingField::hasKeys() const { return game_.ground.device.equipment.platForm() == "pc"; }

void TypingField::Begin() {
  if (hasKeys()) field->Focus();
}

void TypingField::OpenEditor() {
  const auto take = [this](const std::string& text, bool confirmed) {
    if (confirmed) field->SetText(text);
  };
  game_.ShowInputTextBox(
      {.callBack = {this, take}, .multiline = field->multiline(), .maxChars = field->maxChars()});
}

}  // namespace social
