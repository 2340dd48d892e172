// Any description of the content, built by the maker, with all that its callbacks hear.
//
//   showroom ui                       one item of every type
//   showroom ui cfgSelectServer       res/cfg/cfgSelectServer.cfg, or a path
//
// A click closes nothing by itself: "o" opens and closes with the description's own tweens, "r"
// reads the file again. A panel that brings actions or scripts does what they say, as in the game.
#include <fmt/format.h>

#include <algorithm>
#include <filesystem>

#include "base/codec/json.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/storage/files.h"
#include "script/as_script_manager.h"
#include "showroom/shell/shell_page.h"
#include "showroom/ui/every_type.h"
#include "ui/descriptions/sl_ui_config_manager.h"
#include "ui/panels/sl_control_module.h"
#include "ui/touches/sl_keyboard_event.h"

namespace showroom {
namespace {

using namespace platform::draw2d;
using base::Value;

// The newest line stands at the bottom. It lies above everything and takes no touches.
class Heard : public Container {
 public:
  Heard() { touchable = false; }
  void Tell(const std::string& text) {
    constexpr int kLines = 12;
    constexpr double kLine = 18;
    const auto line = MakeRef<TextField>(TextField::Classic{380, kLine + 4});
    line->SetDefaultFormat({.size = 14, .colour = 0xFFB545});
    line->SetText(text);
    line->SetEffects({Glow{.colour = 0x141B2D, .blurX = 3, .blurY = 3, .strength = 20}});
    Add(line);
    while (count() > kLines) at(0)->Dispose();
    for (int i = 0; i < count(); ++i) at(i)->SetPosition(8, 8 + i * kLine);
  }
};

// Has every callback that a description may name, and tells what it gets.
class AnyCallback : public base::Host {
 public:
  using Tell = std::function<void(const std::string&)>;
  explicit AnyCallback(Tell tell) : tell_(std::move(tell)) {}

  Value GetMethod(std::string_view name, base::Reach) override {
    return Value::FunctionOf([tell = tell_, name = std::string(name)](auto arguments) {
      std::vector<std::string> texts;
      for (const Value& argument : arguments) {
        texts.push_back(argument.isContainer() ? base::WriteJson(argument).value_or("…")
                                               : argument.toText());
      }
      tell(fmt::format("{}({})", name, fmt::join(texts, ", ")));
      return Value();
    });
  }

 private:
  Tell tell_;
};

// What a screen of its own may enter under "custom".
class Lantern : public ui::Widget {
 public:
  explicit Lantern(ui::SLUIMaker&) {}
  void Init(ui::Arguments arguments) override {
    const auto lamp = MakeRef<Shape>();
    lamp->BeginFill(0x141B2D).Circle({0, 0}, 34).EndFill();
    lamp->BeginFill(base::ColourOf(arguments[0])).Circle({0, 0}, 28).EndFill();
    Add(lamp);
  }
};

// What the words behind the page's name mean; "": no file.
std::string FileOf(const platform::app::Application& app) {
  const auto& words = app.device.facts.arguments;
  if (words.empty()) return "";
  const std::string& word = words.front();
  return word.find('.') == word.npos ? "res/cfg/" + word + ".cfg" : word;
}

// Scripts and actions call a panel by its name, which is that of its file.
std::string ModuleOf(const std::string& file) {
  return file.empty() ? "showroom" : std::filesystem::path(file).stem().string();
}

class UiPage : public GamePage {
 public:
  explicit UiPage(platform::app::Application& app)
      : GamePage(app), file_(FileOf(app)), module_(ModuleOf(file_)) {}

 private:
  void Open() override {
    ground.device.layers.topCtn->Add(heard_);
    maker.widgets.Register<Lantern>("Lantern");
    maker.keys.AddKeyboardEvent(true, {this, [this](const auto&) { OpenOrClose(); }}, {'o', 'O'});
    maker.keys.AddKeyboardEvent(true, {this, [this](const auto&) { Rebuild(); }}, {'r', 'R'});
    Build();
  }

  void Build() {
    const ui::TouchFun touched = {this, [this](const ui::ItemTouch& touch) {
                                    heard_->Tell(fmt::format("{} {} at {:.0f}, {:.0f}", touch.key,
                                                             TextOf(touch.type), touch.x, touch.y));
                                  }};
    if (!file_.empty()) return maker.MakeUIByLoadConfig(module_, file_, {}, touched, sender_);
    const Value description = base::ParseJson(kEveryType);
    maker.MakeSLUIByConfig(module_, description["childConfig"], {}, description["mainConfig"],
                           touched, sender_);
  }
  void Rebuild() {
    maker.ReleaseSLModuleUI(module_);
    maker.descriptions.ReleaseModuleCfg(module_);
    Build();
  }
  void OpenOrClose() {
    const auto fade = [](const char* preset) {
      return Value::Record({{"time", 0.25}, {"config", preset}});
    };
    if (maker.GetModuleState(module_)) {
      maker.HideSLModuleUI(module_, fade("FADE_OUT"));
    } else {
      maker.ShowSLModuleUI(module_, fade("FADE_IN"));
    }
  }

  const std::string file_;  // empty: one item of every type
  const std::string module_;
  const Ref<Heard> heard_ = MakeRef<Heard>();
  const Ref<AnyCallback> sender_ =
      MakeRef<AnyCallback>([this](const std::string& text) { heard_->Tell(text); });
};

// Whether a description says itself what happens on it. All others belong to a screen.
bool IsPanel(const Value& description) {
  constexpr const char* kDeeds[] = {"doAction", "selectAction", "refreshConfig", "aScriptConfig"};
  const auto isScript = [](const Value& item) { return item["type"].text() == "aScript"; };
  return std::ranges::any_of(kDeeds, [&](const char* key) { return description.has(key); }) ||
         std::ranges::any_of(description["childConfig"].items(), isScript);
}

class PanelPage : public ShellPage {
 public:
  explicit PanelPage(platform::app::Application& app) : ShellPage(app), file_(FileOf(app)) {}

 private:
  void Enter() override {
    maker.keys.AddKeyboardEvent(true, {this, [this](const auto&) { Build(); }}, {'r', 'R'});
    Build();
  }
  void Build() {
    maker.control.ReleaseUI();
    maker.scripts.DeleteAll();
    maker.control.CreateUI(ModuleOf(file_), file_);
  }

  const std::string file_;
};

base::Ref<base::Counted> OpenUi(platform::app::Application& app) {
  const auto places = platform::storage::Files::UsualPlaces();
  const auto bytes = platform::storage::Folder(places.application).Read(FileOf(app));
  const bool isPanel = bytes && IsPanel(base::ParseJson(bytes->view()));
  if (isPanel) return OpenGamePage<PanelPage>(app);
  return OpenGamePage<UiPage>(app);
}

const Page page("ui", "A screen from its description, and what its callbacks hear", OpenUi);

}  // namespace
}  // namespace showroom
