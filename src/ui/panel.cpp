#include "ui/panel.h"

#include "base/value/value_path.h"
#include "platform/draw2d/text/measure.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/modules/modules.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

// Servers may send descriptions that call their closing tween by an older name.
constexpr const char* kClosingTweens[] = {"hideTweenConfig", "hideTween", "hideCfg",
                                          "hideConfig.hideTween", "data.hideTweenConfig"};

Value ClosingTweenOf(const Value& description) {
  for (const char* path : kClosingTweens) {
    if (const Value tween = base::path::Get(description, path); tween.isRecord()) return tween;
  }
  return {};
}

std::string NewName() {
  static int opened = 0;
  return "panel" + std::to_string(++opened);
}

}  // namespace

Panel::Panel(SLUIMaker& maker, base::Host& owner, std::string file, std::string module)
    : maker_(maker),
      makerStands_(&maker),
      owner_(&owner),
      file_(std::move(file)),
      isNamed_(!module.empty()),
      module_(std::move(module)) {}

Panel::~Panel() { Close(); }

void Panel::Open() {
  if (std::exchange(isOpen_, true) && maker_.modules.Find(module_)) return;
  if (!isNamed_) module_ = NewName();
  maker_.MakeUIByLoadConfig(module_, file_, {}, onTouch, owner_, {this, &Panel::Built}, false,
                            {this, &Panel::Passed});
}

void Panel::Built() {
  if (!isOpen_) return;
  isBuilt_ = true;
  onBuilt();
}

void Panel::Passed(bool shown) {
  if (isOpen_) shown ? onShown() : onHidden();
}

void Panel::Show(const Value& tween) {
  if (!isOpen_) return;
  maker_.ShowSLModuleUI(module_,
                        tween.isRecord() ? tween : description()["mainConfig"]["tweenCfg"]);
}

void Panel::Hide(const Value& tween) {
  if (!isOpen_) return;
  maker_.HideSLModuleUI(module_, tween.isRecord() ? tween : ClosingTweenOf(description()));
}

void Panel::Close() {
  opening.Clear();
  isBuilt_ = false;
  if (!std::exchange(isOpen_, false) || !makerStands_) return;
  maker_.ReleaseSLModuleUI(module_);
  if (!isNamed_) maker_.descriptions.ReleaseModuleCfg(module_);
}

const Value& Panel::description() const {
  const auto* entry = isOpen_ ? maker_.GetModuleConfig(module_) : nullptr;
  return entry ? entry->data : Value::None();
}

void Panel::Set(Text key, Changes changes) {
  if (!isOpen_) return;
  Value change = Value::Record(changes);
  change.Set("key", key);
  maker_.ResetItemShow(module_, change);
}

void Panel::SetLine(Text key, const std::string& text, const Line& line) {
  const platform::draw2d::TextFormat format{.size = line.letters, .bold = true};
  const auto item = maker_.GetItemByKey(module_, key);
  const bool isPlain = item && !item->GetProperty("markup").boolOr(true);  // as players typed it
  const double size = isPlain ? platform::draw2d::FittingSize(text, format, line.width)
                              : platform::draw2d::FittingHtmlSize(text, format, line.width);
  const double height = platform::draw2d::Measure(text, format).height;
  Set(key, {{"text", text},
            {"fontSize", size},
            {"y", line.top + height * (1 - size / line.letters) / 2}});
}

}  // namespace ui
