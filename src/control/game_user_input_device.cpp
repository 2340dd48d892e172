#include "control/game_user_input_device.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "camera/camera.h"
#include "control/control_device_ios.h"
#include "control/control_key_board.h"
#include "device/system/equipment.h"
#include "protocol/fight_names.h"
#include "world/objects/scene_object.h"
#include "world/world.h"

namespace control {

using base::MakeRef;
using base::Ref;
using namespace protocol;
using world::ButtonEvent;

namespace {

// On a small screen the stick still fills this share of the height.
double ScaleFor(device::Equipment& equipment) {
  constexpr double kUsualDpi = 160, kStick = 70, kShare = 0.1618;
  const double scale = equipment.dpi() / kUsualDpi;
  const bool isSmall = kStick * scale < kShare * equipment.gameSize().height;
  return isSmall ? equipment.realSize().height * kShare / kStick : scale;
}

// The keys of a desktop, by what they stand for.
constexpr std::pair<std::string_view, std::string_view> kKeys[] = {
    {"jump", "key_space"}, {kPadA, "key_U"}, {kPadB, "key_I"}, {kPadX, "key_O"}, {kPadY, "key_7"}};
constexpr struct {
  std::string_view picture;
  double x, y;  // from the stick
} kKeysOfStick[] = {{"key_W", 0, -66}, {"key_A", -51, 0}, {"key_S", 0, 49}, {"key_D", 51, 0}};

constexpr double kLarger = 1.1;  // than the stick

}  // namespace

GameUserInputDevice::GameUserInputDevice(Desk desk, Joystick::Mode mode)
    : joystick(MakeRef<Joystick>(
          TouchGround{desk.app, desk.layers, desk.hud}, desk.picture,
          [this](int ticks, std::function<void()> call) {
            if (!target()) return call();
            target()->world.delay.DelayCall(ticks, std::move(call));
          },
          mode)),
      desk_(std::move(desk)),
      ground_{desk_.app, desk_.layers, desk_.hud},
      scale_(ScaleFor(desk_.equipment)),
      inputAlpha_(desk_.order.brief.look.buttons),
      buttonContain_(MakeRef<Container>()) {
  Container& layer = *desk_.layers.stelvoLayer0;
  joystick->StandInCorner(desk_.equipment.realSize().height, scale_);
  joystick->SetAlpha(inputAlpha_);
  AddKeysOfStick();
  layer.AddAt(joystick->joystickBgLayer, 0);
  layer.Add(joystick);
  layer.Add(buttonContain_);
  joystick->Listen("joystick", {this, &GameUserInputDevice::OnJoystick});
  joystick->Start();
  const base::Weak<GameUserInputDevice> self(this);
  const auto change = [self](std::string_view label, double value) {
    if (const auto device = self.Lock()) device->OnPad(label, value);
  };
  if (desk_.app.device.facts.ios()) {
    gameInput_ = MakeRef<ControlDeviceIos>(desk_.app, desk_.extensions, change);
  } else {
    gameInput_ = MakeRef<ControlKeyBoard>(desk_.app, change);
  }
}

GameUserInputDevice::~GameUserInputDevice() = default;

base::Callback<base::Event&> GameUserInputDevice::Heard(std::function<void()> call) {
  return {this, [call = std::move(call)](base::Event&) { call(); }};
}

void GameUserInputDevice::InitButton(std::span<const ButtonRow> rows) {
  const auto screen = desk_.equipment.realSize();
  for (const ButtonRow& row : rows) {
    const std::string id(row.id), picture(row.picture);
    const auto button = MakeRef<Button>(ground_, desk_.picture(picture + "0"),
                                        desk_.picture(picture + "1"), desk_.picture(picture + "2"));
    button->name = id;
    button->SetScale(kLarger * scale_);
    button->SetAlpha(inputAlpha_);
    button->SetPosition(screen.width - button->width() - (row.x + 20) * scale_,
                        screen.height - button->height() - row.y * scale_);
    if (row.activeRect) {
      const double by = button->scaleX();
      button->activeRect = {row.activeRect->x * by, row.activeRect->y * by,
                            row.activeRect->width * by, row.activeRect->height * by};
    }
    button->Listen(ButtonEvent::MOUSE_DOWN_FULL_BUFFER, Heard([this, id] {
                     UpdateButton(id, true);
                     TryAutoHideButtonTip(id, buttonTipType_);
                   }));
    button->Listen(ButtonEvent::MOUSE_UP, Heard([this, id] { UpdateButton(id, false); }));
    buttonContain_->Add(button);
    if (!row.pad.empty()) buttonMap_.emplace_back(row.pad, id);
    buttons_.push_back({id, button, AddKeyOf(id, *button)});
    AddKeyButton(id);
    if (!row.visible) DisableButton(id);
  }
}

// ---- Keys on the screen

std::vector<std::string_view> GameUserInputDevice::KeysOf(std::string_view id) const {
  std::vector<std::string_view> keys;
  if (desk_.app.device.facts.phone()) return keys;
  if (id == kStick) {
    for (const auto& key : kKeysOfStick) keys.push_back(key.picture);
    return keys;
  }
  for (const auto& [label, picture] : kKeys) {
    const bool leads = std::any_of(buttonMap_.begin(), buttonMap_.end(), [&](const auto& row) {
      return row.first == label && row.second == id;
    });
    if (label == id || leads) return {picture};
  }
  return keys;
}

// A small cap at the button's upper left corner.
base::Ref<platform::draw2d::Image> GameUserInputDevice::AddKeyOf(std::string_view id,
                                                                 const Button& button) {
  const auto key = MakeRef<platform::draw2d::Image>();
  key->name = "key of " + std::string(id);
  key->touchable = false;
  const auto keys = KeysOf(id);
  if (keys.empty()) return key;
  constexpr double kAside = 0.25, kAbove = 0.15;  // of its size
  key->SetTexture(desk_.picture(keys.front()));
  key->FitToTexture();
  key->SetScale(kLarger * scale_);
  key->SetAlpha(inputAlpha_);
  key->SetPosition(button.x() - kAside * key->width(), button.y() - kAbove * key->height());
  buttonContain_->Add(key);
  return key;
}

void GameUserInputDevice::AddKeysOfStick() {
  if (desk_.app.device.facts.phone()) return;
  for (const auto& [picture, x, y] : kKeysOfStick) {
    const auto key = MakeRef<platform::draw2d::Image>(desk_.picture(picture));
    key->touchable = false;
    key->SetScale(kLarger);
    key->SetPosition(x - key->width() / 2, y - key->height() / 2);
    joystick->Add(key);
  }
}

Button* GameUserInputDevice::GetButtonByName(std::string_view id) const {
  const auto found = std::find_if(buttons_.begin(), buttons_.end(),
                                  [&](const Widget& widget) { return widget.id == id; });
  return found == buttons_.end() ? nullptr : found->button.get();
}

void GameUserInputDevice::MoveButton(std::string_view id, double x) {
  for (const Widget& widget : buttons_) {
    if (widget.id != id) continue;
    widget.key->SetX(widget.key->x() + x - widget.button->x());
    widget.button->SetX(x);
  }
}

Point GameUserInputDevice::InOverlay(const Button& button) const {
  return overlay().ToLocal(button.ToStage(button.content().center()));
}

// ---- Life

void GameUserInputDevice::SetTarget(SceneObject* target) {
  HandleInputBase::SetTarget(target);
  if (target) target->world.SetHero(*target);
}

void GameUserInputDevice::Start() {
  isStarted_ = true;
  if (!visible()) return;
  HandleInputBase::Start();
  gameInput_->Start();
  joystick->Start();
  for (const Widget& widget : buttons_) widget.button->Start();
}

void GameUserInputDevice::Stop() {
  const bool hasSteered = isActive();
  isStarted_ = false;
  joystick->Stop();
  for (const Widget& widget : buttons_) widget.button->Stop();
  gameInput_->Stop();
  HandleInputBase::Stop();
  if (!hasSteered) return;  // somebody else may lead him now
  Rest();
  if (runsAhead_ && target() && target()->playerControlMove()) target()->Stop();
}

void GameUserInputDevice::Rest() {
  directions_.clear();
  joystick->autoUpdate = true;
  joystick->SetPower(0);
  if (isDown()) SetIsDown(false);
  UpdateJoystick(angle(), 0);
}

void GameUserInputDevice::EnableJoystick(bool enabled) {
  joystick->SetEnable(enabled);
  isActive() ? Rest() : joystick->Stop();
}

void GameUserInputDevice::SetVisible(bool visible) {
  if (visible == this->visible()) return;
  InputBase::SetVisible(visible);
  if (!isStarted_) return;
  visible ? Start() : Stop();
  isStarted_ = true;
}

void GameUserInputDevice::Update() {
  if (!isActive()) return;
  constexpr int kFrames = 3;
  if (frameCount() % kFrames == 0) {
    ApplyDirections();
    LetFightersShine();
  }
  joystick->Update();
  for (std::size_t i = 0; i < buttons_.size(); ++i) buttons_[i].button->Update();
  HandleInputBase::Update();
}

// Through the buttons behind which they stand, but for the one that a lesson points at.
void GameUserInputDevice::LetFightersShine() {
  if (!target()) return;
  const world::World& world = target()->world;
  bodies_.clear();
  world.scene.Each([&](world::DisplayObject& object) {
    const SceneObject* fighter = object.AsSceneObject();
    const auto body = fighter ? fighter->bound() : std::nullopt;
    if (!body || fighter->groupID().empty() || !fighter->visible()) return true;
    const world::Vector middle = fighter->place() + body->center;
    const world::Vector half = {body->size.x / 2, body->size.y / 2, 0};
    const Point from = world.OnSurface(middle + world::Vector{-half.x, half.y, 0});
    const Point to = world.OnSurface(middle + world::Vector{half.x, -half.y, 0});
    bodies_.push_back({from.x, from.y, to.x - from.x, to.y - from.y});
    return true;
  });
  for (const Widget& widget : buttons_) {
    const auto area = widget.button->Bounds();
    const bool hidesSomebody = std::ranges::any_of(
        bodies_, [&](const auto& body) { return !body.Intersect(area).empty(); });
    widget.button->SetClear(hidesSomebody && widget.id != buttonTipID_);
    widget.key->SetAlpha(inputAlpha_ * widget.button->shade());
  }
}

void GameUserInputDevice::Release() {
  const Ref<GameUserInputDevice> keep(this);
  HandleInputBase::Release();
  joystick->joystickBgLayer->Dispose();
  joystick->Dispose();
  buttonContain_->Dispose();
  buttons_.clear();
  buttonMap_.clear();
}

// ---- The stick and the keys

void GameUserInputDevice::OnJoystick(base::Event& event) {
  const auto& stick = static_cast<StickEvent&>(event);
  if (stick.isDown != isDown()) SetIsDown(stick.isDown);
  UpdateJoystick(std::fmod(stick.angle + 90 + CameraAngle(), 360), stick.power, stick.angle);
}

double GameUserInputDevice::CameraAngle() const {
  constexpr double kUsual = 270;
  const auto camera =
      target() ? target()->world.scene.camera().as<camera::Camera>() : Ref<camera::Camera>();
  return camera ? camera->angle() : kUsual;
}

// Who only touches the middle of the stick has not learnt to walk.
void GameUserInputDevice::UpdateJoystick(double angle, double power, std::optional<double> source) {
  HandleInputBase::UpdateJoystick(angle, power, source);
  if (power > 0 && joystickTipAutoRemove_) HideJoystickTip();
}

void GameUserInputDevice::OnPad(std::string_view label, double value) {
  const bool isDirection =
      label == kPadUp || label == kPadDown || label == kPadLeft || label == kPadRight;
  if (!isDirection) {
    const auto row =
        std::ranges::find(buttonMap_, label, [](const auto& row) { return row.first; });
    const std::string button(row == buttonMap_.end() ? label : row->second);
    if (value > 0 && CanUse(button)) TryAutoHideButtonTip(button, buttonTipType_);
    return UpdateButton(button, value > 0);
  }
  const auto held = std::find(directions_.begin(), directions_.end(), label);
  if (value > 0) {
    joystick->autoUpdate = false;
    if (held == directions_.end()) directions_.push_back(label);
    ApplyDirections();
    SetIsDown(true);
    return;
  }
  if (held == directions_.end()) return;
  directions_.erase(held);
  directions_.empty() ? Rest() : ApplyDirections();
}

void GameUserInputDevice::ApplyDirections() {
  if (directions_.empty()) return;
  int x = 0, y = 0;
  for (const std::string_view label : directions_) {
    x += label == kPadRight ? 1 : label == kPadLeft ? -1 : 0;
    y += label == kPadDown ? 1 : label == kPadUp ? -1 : 0;
  }
  const double power = x != 0 || y != 0 ? 1 : 0;
  const double angle = std::fmod(std::atan2(y, x) * 180 / std::numbers::pi + 360, 360);
  joystick->SetStick(angle, power);
  UpdateJoystick(angle, power, angle);
}

// ---- Buttons on and off

void GameUserInputDevice::SetShown(std::string_view id, bool shown) {
  for (const Widget& widget : buttons_) {
    if (widget.id != id) continue;
    widget.button->SetShown(shown);
    widget.key->SetVisible(shown);
  }
}

void GameUserInputDevice::EnableButton(const std::string& id, std::optional<double> ticks) {
  if (!GetButtonByName(id)) return;
  SetShown(id, true);
  HandleInputBase::EnableButton(id, ticks);
}

void GameUserInputDevice::DisableButton(const std::string& id) {
  if (!GetButtonByName(id)) return;
  if (IsButtonDown(id)) UpdateButton(id, false);
  SetShown(id, false);
  HandleInputBase::DisableButton(id);
}

// ---- Hints

void GameUserInputDevice::Caption(std::string_view key, std::string_view usual) const {
  const std::string own = desk_.text ? desk_.text(key) : "";
  if (desk_.caption) desk_.caption(own.empty() ? std::string(usual) : own);
}

void GameUserInputDevice::ShowJoystickTip(bool autoRemove) {
  joystickTip_ = true;
  joystickTipAutoRemove_ = autoRemove;
  Dispatch(TIP);
}

void GameUserInputDevice::HideJoystickTip() {
  if (!std::exchange(joystickTip_, false)) return;
  Caption("JOYSTICK_TIP", "我是摇杆，角色的上下左右移动都靠我！");
  Dispatch(TIP);
}

bool GameUserInputDevice::CanUse(std::string_view id) const {
  if (id == kStick) return joystick->visible();
  const Button* button = GetButtonByName(id);
  const bool charges = id == "attackK0";  // while it is held
  return button && button->visible() && button->enable() && (charges || button->IsReady());
}

platform::draw2d::Rect GameUserInputDevice::AreaOf(std::string_view id) const {
  const Button* button = GetButtonByName(id);
  return button ? button->Bounds() : joystick->AreaAtHome();
}

void GameUserInputDevice::ShowButtonTip(const std::string& id, bool autoRemove, int type,
                                        bool whenReady) {
  const Button* button = GetButtonByName(id);
  if (!button) return;
  if (whenReady && !button->IsReady()) {
    showTipObj_ = Tip{id, autoRemove, type};
    return;
  }
  buttonTipType_ = type;
  buttonTipID_ = id;
  buttonTipAutoRemove_ = autoRemove;
  if (id == "attackK0") guideSkill_ = true;
  Dispatch(TIP);
}

void GameUserInputDevice::HideButtonTip() {
  if (buttonTipID_.empty()) return;
  if (buttonTipID_ == "attack" && buttonTipType_ == 0) {
    Caption("ATTACK_TIP", "普通攻击：大王我的作用最大啦，时刻准备为你战斗！");
  }
  buttonTipAutoRemove_ = false;
  buttonTipID_.clear();
  Dispatch(TIP);
}

void GameUserInputDevice::TryAutoHideButtonTip(const std::string& id, int type) {
  if (!buttonTipAutoRemove_ || buttonTipID_ != id) return;
  const Button* button = GetButtonByName(id);
  if (type == 0 || type == 2 || (type == 1 && button && button->IsReady())) HideButtonTip();
}

}  // namespace control
