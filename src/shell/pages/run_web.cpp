#include "shell/pages/run_web.h"

#include "core/ground.h"
#include "core/states/state_records.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/touch.h"

namespace shell {

namespace {

constexpr double kBarHeight = 82, kClose = 75, kButtonY = 15;
constexpr double kFirstX = 70, kGap = 60, kBeforeClose = 80;

}  // namespace

void RunWeb::refresh() {
  if (!webView_) Build();
  platform::native::TryCall(webView_, "load", {GetStateItem<core::StateWeb>().url});
}

void RunWeb::Build() {
  const double width = STAGEW(), height = STAGEH();
  Add(base::MakeRef<platform::draw2d::Quad>(width, height, 0x141B2D));
  if (const auto line = game.ground.library.Make("Cline_web")) {
    line->SetWidth(width);
    line->SetY(kBarHeight - 2);
    line->touchable = false;
    Add(line);
  }
  const double back = AddButton("Cbtn_arrow_web", "prev", kFirstX, kButtonY);
  if (const auto arrow = Find("prev")) {  // the same picture, looking the other way
    arrow->SetScaleX(-1);
    arrow->SetX(kFirstX + back);
  }
  AddButton("Cbtn_arrow_web", "next", kFirstX + back + kGap, kButtonY);
  AddButton("Cbtn_close_web", "close", width - kClose, 0);
  const double reload = AddButton("Cbtn_refresh_web", "refresh", 0, kButtonY);
  if (const auto button = Find("refresh")) button->SetX(width - kClose - reload - kBeforeClose);
  webView_ = game.ground.extensions.Find(kWebView);
  platform::native::TryCall(webView_, "show", {0, kBarHeight, width, height - kBarHeight});
}

double RunWeb::AddButton(const char* symbol, const char* name, double x, double y) {
  const auto button = game.ground.library.Make(symbol);
  if (!button) return 0;
  button->name = name;
  button->SetPosition(x, y);
  button->Listen(platform::draw2d::event::kClick,
                 {this, [this, name = std::string(name)](base::Event&) { OnButton(name); }});
  Add(button);
  return button->width();
}

void RunWeb::OnButton(const std::string& name) {
  if (name == "close") return SetState(core::STATE_HOUSE);
  platform::native::TryCall(webView_, name);
}

void RunWeb::release() {
  platform::native::TryCall(webView_, "close");
  webView_ = {};
  DisposeAll();
}

}  // namespace shell
