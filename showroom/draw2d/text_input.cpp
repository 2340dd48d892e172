// Fields that take text. Without a window the page types by itself.
#include "platform/draw2d/text/input_field.h"
#include "showroom/sheet.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

constexpr std::uint32_t kInk = 0x1B2440;

// The title goes 32 units above the field: an area at y 60 has its title at 28. The field is
// already on the sheet when it is returned, so callers only change what sets theirs apart and may
// ignore the result.
Ref<InputField> AddField(Sheet& sheet, platform::app::Application& app, const char* title,
                         const Rect& area, const char* text) {
  sheet.Title(area.x, area.y - 32, title);
  auto field = MakeRef<InputField>(app, area.width, area.height);
  field->SetDefaultFormat({.size = 24, .colour = kInk});
  field->backColour = 0xFFF5EBD7;
  field->border = true;
  field->borderColour = 0xFFB545;
  field->SetText(text);
  sheet.Add(field, area.x, area.y);
  return field;
}

const Page page(
    "text-input", "Input fields: composition, selection, passwords, many lines",
    [](platform::app::Application& app) {
      using platform::app::PointerStep;
      auto sheet = base::MakeRef<Sheet>(app, PointerStep::ClassicNodes);
      auto name = AddField(*sheet, app, "Composed at the caret", {40, 60, 460, 38}, "今晚第三关");
      AddField(*sheet, app, "Longer than the field", {40, 150, 460, 38},
               "一个比输入框长得多的句子，光标总是看得见 the end");
      AddField(*sheet, app, "Password", {40, 240, 460, 38}, "secret")->SetDisplayAsPassword(true);
      auto amount = AddField(*sheet, app, "Two digits only", {40, 330, 120, 38}, "42");
      // The starting "42" already keeps both rules: digits alone, and no more than two of them.
      amount->SetRestriction("0-9");
      amount->SetMaxChars(2);
      auto letter = AddField(*sheet, app, "A letter", {560, 60, 520, 308},
                             "阿七：\n\n今晚第三关，谁来？我在安全屋等到九点，"
                             "然后就出发。 Bring your gloves.\n\n    小橘");
      letter->SetMultiline(true);
      letter->SetWordWrap(true);
      // Start and end are both 2, so nothing is selected and the caret stands inside the text.
      name->Select(2, 2);
      name->Focus();
      // Must follow Focus, as the composition is meant for the field that has it. The 6 is the
      // length of "di san", so it points to the end of the composed text.
      if (!app.graphics.ready()) app.textEntry.Compose({"di san", 6, 0});
      return sheet;
    });

}  // namespace
}  // namespace showroom
