#include "shell/account/login_titles.h"

#include <cmath>
#include <limits>

#include "content/sheets.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/touch.h"

namespace shell {

using platform::draw2d::Image, platform::draw2d::Texture, platform::draw2d::TouchPhase;

namespace {

// Counted from the near edge of the frame, or from the far one when it is negative; what would lie
// outside of the screen is moved in.
constexpr double kCentre = std::numeric_limits<double>::infinity();
// Of the art: the moon, below which the middle stands, and the feet of who comes home.
constexpr double kMoon = 698, kFeet = 655;
// Of the middle: its first and its last part, where that ends, and what stays free above it.
constexpr double kTop = 180.45, kLast = 600.9, kEnd = 731, kMargin = 10;

}  // namespace

struct LoginTitles::Element {
  const char *up, *down;  // without the second it is a picture
  double x, y;
  bool edges = false;  // keeps its distance from the edges of the screen
  double scale = 1;
  Button meaning = Button::QuickStart;
};

const LoginTitles::Element LoginTitles::uiCfg[] = {
    {"logo", nullptr, 30, 20, true},
    {"logo2", nullptr, kCentre, kTop, false, 0.95},
    {"快速开始1", "快速开始2", kCentre, 431.45, false, 1, Button::QuickStart},
    {"我的账号1", "我的账号2", kCentre, kLast, false, 1, Button::MyAccount},
    {"oru", nullptr, -47, 726.65, true},
};

LoginTitles::LoginTitles(ui::SLUIMaker& maker, base::Callback<Button> pressed,
                         base::Callback<> ready, bool showAccount)
    : maker_(maker), pressed_(std::move(pressed)), showAccount_(showAccount) {
  Load(ready);
}

void LoginTitles::Load(const base::Callback<>& ready) {
  constexpr char kArt[] = "res/nomalRes/loginTitles/tu.atf";
  auto& ground = maker_.game.ground;
  const auto texture = std::make_shared<ui::Ref<Texture>>();
  const auto stand = [this, texture, ready] {
    if (*texture) {
      atlas_ = base::MakeRef<platform::draw2d::Atlas>(*texture, content::LoginTitleXml);
    }
    maker_.game.ground.device.equipment.ReleaseLogo();
    Lay();
    ready();
  };
  const auto decode = [this, texture, stand](const base::Ref<base::Bytes>& bytes) {
    if (!bytes) return stand();
    *texture = Texture::Load(maker_.game.ground.app.time.workers, bytes,
                             [texture, shown = base::Weak(this), stand](const std::string& error) {
                               if (!error.empty()) texture->reset();
                               if (shown) stand();
                             });
  };
  scope_.Own(ground.files.ReadAsync(kArt, {this, decode}));
}

// In the frame of the art; the owner scales it to the screen.
void LoginTitles::Lay() {
  const double scale =
      std::max(maker_.stagew() / resouceWidth, maker_.stageh() / resouceHeight);
  const Point screen{maker_.stagew() / scale, maker_.stageh() / scale};
  middle_ = screen.x / 2;
  if (atlas_) AddBack(screen, std::max(1.0, 1 / scale));
  for (const Element& element : uiCfg) {
    const bool isButton = element.down;
    if (isButton && element.meaning == Button::MyAccount && !showAccount_) continue;
    const auto node = Make(element);
    if (!node) continue;
    node->name = element.up;
    node->SetScale(element.scale);
    Place(element, *node, screen);
    Add(node);
    if (isButton) buttons_.push_back({node.as<ui::SLButton>(), element.meaning});
  }
  scope_.Own(Listen(platform::draw2d::event::kTouch, {this, &LoginTitles::OnTouch}));
}

// It covers the screen, and is never smaller than it was painted. The moon stands in the middle as
// far as there is enough of the picture on both sides.
void LoginTitles::AddBack(Point screen, double scale) {
  const auto back = base::MakeRef<Image>(atlas_->Get("jiazai"));
  back->name = "jiazai";
  const Point rest{screen.x - resouceWidth * scale, screen.y - resouceHeight * scale};
  const double x = std::clamp(middle_ - kMoon * scale, rest.x, 0.0);
  const double y = std::clamp(screen.y - kFeet * scale, rest.y, rest.y * 0.1);
  back->SetScale(scale);
  back->SetPosition(x, y);
  middle_ = x + kMoon * scale;
  Add(back);
}

ui::Ref<ui::Node> LoginTitles::Make(const Element& element) {
  const auto picture = atlas_ ? atlas_->Get(element.up) : nullptr;
  if (!element.down) return picture ? ui::Ref<ui::Node>(base::MakeRef<Image>(picture)) : nullptr;
  const auto button = base::MakeRef<ui::SLButton>(maker_);
  if (picture) {
    button->Init({picture, "", false, atlas_->Get(element.down), "", {}, {}, 1});
  } else {
    const std::string name = element.up;
    button->Init({ui::SLButton::COLOR_BLUE, name.substr(0, name.size() - 1)});
  }
  button->SetSelfTouchFun();
  return button;
}

void LoginTitles::Place(const Element& element, ui::Node& node, Point screen) {
  double x = element.x, y = element.y;
  if (x == kCentre) x = std::floor(middle_ - node.width() / 2);
  if (x < 0) x += resouceWidth - node.width();
  // The middle of a lower screen moves up, as far as all of it stays inside, then closer together.
  const double cut = std::max(0.0, resouceHeight - screen.y);
  if (!element.edges) {
    const double up = std::clamp(cut - kMargin, 0.0, kTop - kMargin);
    const double over = std::max(0.0, kEnd - up - screen.y);
    y -= up + over * (element.y - kTop) / (kLast - kTop);
  }
  if (element.edges && element.x < 0) {
    x -= std::max(0.0, resouceWidth - screen.x);
    y -= cut;
  }
  node.SetPosition(x, y);
}

void LoginTitles::OnTouch(base::Event& event) {
  const auto& touch = platform::draw2d::TouchEvent::Of(event).touches.front();
  if (touch.phase != TouchPhase::Ended) return;
  for (const auto& [button, meaning] : buttons_) {
    if (button->Bounds(this).Contains(ToLocal(touch.position))) return pressed_(meaning);
  }
}

void LoginTitles::hideButton() { ShowButtons(false); }
void LoginTitles::showButton() { ShowButtons(true); }

void LoginTitles::ShowButtons(bool show) {
  touchable = thisVisible_ = show;
  for (const auto& [button, meaning] : buttons_) button->SetVisible(show);
}

void LoginTitles::setTouchEvent(bool blocked) {
  if (thisVisible_) touchable = !blocked;
}

}  // namespace shell
