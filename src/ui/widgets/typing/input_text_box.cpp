/*
 * Builds the dialog editor: pictures, title, prompt, field and buttons go into one container in
 * the order in which they cover each other, and this is then placed on the stage. The field comes
 * from the base class and is only sized and placed here. Enter, the "sure" button, a tap beside
 * the dialog and the closing of the soft keyboard all confirm; the "cancel" button does not.
 */
#include "ui/widgets/typing/input_text_box.h"

#include "base/numbers/rounding.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/widgets/typing/sl_flash_button.h"

namespace ui {

using platform::draw2d::TextField;
namespace event = platform::draw2d::event;

namespace {

struct Symbol {
  const char* name;
  double x, y;
};
constexpr Symbol kBehind[] = {
    {"CwarningBack", 0, 215}, {"CtipPic2", -190, -28}, {"Cbubble", 278, 143}};

// Taken from the height of the field and its back, and added to their top, when there is a prompt.
constexpr double kPromptTall = 40;  // of the line above the field

struct Button {
  const char *name, *up, *down, *caption;
  double x, y, size, captionX, captionY;
};
constexpr Button kButtons[] = {
    {"cancel", "Cbtn_y_149", "Cbtn_y_p_149", "CWord_cancel", 297, 430, 120, 19, 39},
    {"sure", "Cbtn_r_149", "Cbtn_r_p_149", "CWord_sure", 462, 415, 149, 26, 49}};

// In the body of the bubble. Numbers have words of their own.
Ref<Node> Title(const core::Configuration& texts, bool isNumber) {
  const std::string text = texts.text("base", isNumber ? "inputNumber" : "inputText", "输入文本");
  const auto title = base::MakeRef<TextField>(260, 50, text, "", 30, 0x141B2D, true);
  title->SetPosition(278, 146);
  return title;
}

// The prompt is read as markup, so a caller can colour parts of it, but has to mind characters
// such as "<".
Ref<Node> Prompt(const std::string& markup) {
  const auto prompt = base::MakeRef<TextField>(TextField::Classic{520, 35});
  prompt->SetDefaultFormat({.size = 22, .colour = 0xFFFFFF});
  prompt->SetWordWrap(true);
  prompt->SetHtml(markup);
  prompt->SetPosition(80, 250);
  return prompt;
}

}  // namespace

InputTextBox::InputTextBox(SLUIMaker& maker, const core::InputBox& box)
    : InputOverlay(maker, box, 500, 140), dialog_(base::MakeRef<Container>()) {
  auto& library = maker.game.ground.library;
  const auto add = [&](const Symbol& symbol) {
    const auto node = library.Make(symbol.name);
    if (node) node->SetPosition(symbol.x, symbol.y);
    dialog_->Add(node);
  };
  if (const auto back = library.Make("common_back")) {
    back->SetWidth(maker.stagew());
    back->SetHeight(maker.stageh());
    // It covers the stage above the shade, so it has to let taps through to the shade's click
    // listener.
    back->touchable = false;
    Add(back);
  }
  for (const Symbol& symbol : kBehind) add(symbol);
  // Only exactly "0-9" counts as a number; a wider set such as "0-9a" gets the words for text.
  dialog_->Add(Title(maker.game.configuration, box.restrict == "0-9"));
  dialog_->Add(Prompt(box.prompt));
  AddField(library.Make("CinputTextBack"), box.prompt.empty() ? 0 : kPromptTall);
  for (const Button& each : kButtons) {
    const auto button = base::MakeRef<SLFlashButton>(library);
    button->name = each.name;
    button->Init(each.up, each.down);
    button->SetUpSize(each.size, each.size);
    button->SetDownSize(each.size, each.size);
    button->AddDisplay(each.caption, each.captionX, each.captionY);
    button->SetPosition(each.x, each.y);
    // Told by its place in `kButtons`: the second entry confirms, so the order of the table
    // matters.
    const bool sure = &each == &kButtons[1];
    button->Listen(event::kClick, {this, [this, sure](base::Event&) { Close(sure); }});
    dialog_->Add(button);
  }
  // Placed once all parts are in, as their extent counts. The additions are halved too: a stage of
  // 1000 and a dialog of 800 give (1000 - 800 + 190) / 2 = 195.
  dialog_->SetPosition(base::Half(maker.stagew() - dialog_->width() + 190),
                       base::Half(maker.stageh() - dialog_->height() + 28));
  Add(dialog_);

  shade_->SetAlpha(0);  // `common_back` is what is seen
  shade_->Listen(event::kClick, {this, &InputTextBox::OnBeside});
  field_->Listen(event::kSoftKeyboard, {this, [this](base::Event& keyboard) {
                                          if (keyboard.data.text() == "deactivate") Close(true);
                                        }});
}

// Above the buttons.
void InputTextBox::AddField(const Ref<Node>& back, double prompt) {
  // The lower edge stays where it is with or without a prompt: the field runs from 260 to 400, or
  // with a prompt of 40 from 300 to 400, so it ends above the buttons, which begin at 415.
  constexpr double kLeft = 55, kTop = 245, kBorder = 15;
  if (back) {
    back->SetHeight(back->height() - prompt);
    back->SetPosition(kLeft, kTop + prompt);
    dialog_->Add(back);
  }
  field_->SetHeight(field_->height() - prompt);
  field_->SetPosition(kLeft + kBorder, kTop + prompt + kBorder);
  dialog_->Add(field_);
}

void InputTextBox::OnBeside(base::Event& click) {
  // The shade spans the whole screen, so its clicks can also lie within the dialog. The point is
  // brought into the dialog's own coordinates to tell these apart, and they close nothing.
  const Point at = dialog_->ToLocal(platform::draw2d::PressEvent::Of(click).onStage);
  const Rect dialog{0, 0, dialog_->width(), dialog_->height()};
  if (!dialog.Contains(at)) Close(true);
}

}  // namespace ui
