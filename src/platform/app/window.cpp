#include "platform/app/window.h"

#include <SDL2/SDL.h>

#include <algorithm>
#include <clocale>
#include <stdexcept>
#include <string_view>

#include "base/events/guarded.h"
#include "base/text/text.h"
#include "platform/app/input/key_codes.h"

namespace platform::app {
namespace {

constexpr Uint32 kSystems = SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER;
constexpr double kUnseenPictureMs = 1000.0 / 60;  // where no display sets the pace
constexpr double kStickFull = 32767;
constexpr std::int64_t kMouse = -1;  // its place among the fingers

[[noreturn]] void Fail(const char* what) {
  throw std::runtime_error(std::string(what) + ": " + SDL_GetError());
}

// Without a display SDL may draw into memory.
bool IsSeen() { return std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen"; }

struct PadButton {
  int button, control;
};
constexpr PadButton kPadButtons[] = {
    {SDL_CONTROLLER_BUTTON_A, 4},
    {SDL_CONTROLLER_BUTTON_B, 5},
    {SDL_CONTROLLER_BUTTON_X, 6},
    {SDL_CONTROLLER_BUTTON_Y, 7},
    {SDL_CONTROLLER_BUTTON_LEFTSHOULDER, 8},
    {SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, 9},
    {SDL_CONTROLLER_BUTTON_BACK, 12},
    {SDL_CONTROLLER_BUTTON_START, 13},
    {SDL_CONTROLLER_BUTTON_LEFTSTICK, 14},
    {SDL_CONTROLLER_BUTTON_RIGHTSTICK, 15},
    {SDL_CONTROLLER_BUTTON_DPAD_UP, 16},
    {SDL_CONTROLLER_BUTTON_DPAD_DOWN, 17},
    {SDL_CONTROLLER_BUTTON_DPAD_LEFT, 18},
    {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, 19},
};
constexpr int kLeftTrigger = 10, kRightTrigger = 11;

// Keys and typed text, the mouse and fingers. Game pads steer fights alone, and their sticks never
// quite rest.
bool IsInput(Uint32 type) {
  return (type >= SDL_KEYDOWN && type < SDL_JOYAXISMOTION) ||
         (type >= SDL_FINGERDOWN && type <= SDL_FINGERMOTION);
}

}  // namespace

Window::Window(Application& app, const Options& options, Show show) : app_(app) {
  SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");  // a finger is one pointer, not two
  SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
  SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
  // Ctrl+C in the terminal closes an open window like its button does.
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, show == Show::Open ? "0" : "1");
  std::setlocale(LC_CTYPE, "");  // without it the window's title knows no Chinese
  if (SDL_InitSubSystem(kSystems) != 0) Fail("no display");
  const bool asked = SDL_GetHint(SDL_HINT_VIDEODRIVER) != nullptr;
  if (!IsSeen() && !asked) {
    throw std::runtime_error("no display answers (SDL_VIDEODRIVER=offscreen runs it unseen)");
  }

  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
  SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
  Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
  if (show == Show::Hidden) flags |= SDL_WINDOW_HIDDEN;
  if (options.fullScreen) flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
  window_ = SDL_CreateWindow(options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                             static_cast<int>(options.size.width),
                             static_cast<int>(options.size.height), flags);
  if (!window_) Fail("no window");
  SDL_SetWindowMinimumSize(window_, static_cast<int>(options.smallest.width),
                           static_cast<int>(options.smallest.height));
  MakeContext();
  SDL_StopTextInput();
  if (show == Show::Hidden) return;

  MeasureWindow();
  MeasureDisplay();
  app_.textEntry.onFocus = [](bool on) { on ? SDL_StartTextInput() : SDL_StopTextInput(); };
  app_.textEntry.onCaret = [this](SurfaceRect caret) { SetCaret(caret); };
}

Window::~Window() {
  app_.textEntry.onFocus = nullptr;
  app_.textEntry.onCaret = nullptr;
  SDL_GL_DeleteContext(context_);
  SDL_DestroyWindow(window_);
  SDL_QuitSubSystem(kSystems);
}

void Window::MakeContext() {
  context_ = SDL_GL_CreateContext(window_);
  if (!context_) Fail("no OpenGL ES 3");
  waits_ = SDL_GL_SetSwapInterval(1) == 0 && IsSeen();
  app_.graphics.Created();
}

void Window::RenewGraphics() {
  app_.graphics.Lost();
  SDL_GL_DeleteContext(context_);
  MakeContext();
}

void Window::Hide() { SDL_HideWindow(window_); }

void Window::Present() { SDL_GL_SwapWindow(window_); }

double Window::pictureMs() const {
  SDL_DisplayMode mode{};
  const int display = SDL_GetWindowDisplayIndex(window_);
  const bool known = SDL_GetCurrentDisplayMode(display, &mode) == 0 && mode.refresh_rate > 0;
  return known ? 1000.0 / mode.refresh_rate : kUnseenPictureMs;
}

void Window::MeasureWindow() {
  int width = 0, height = 0, points = 0;
  SDL_GL_GetDrawableSize(window_, &width, &height);
  SDL_GetWindowSize(window_, &points, nullptr);
  if (points > 0) pixelsPerPoint_ = static_cast<double>(width) / points;
  app_.surface.Resize({static_cast<double>(width), static_cast<double>(height)});
}

void Window::MeasureDisplay() const {
  DeviceFacts& facts = app_.device.facts;
  float dpi = 0;
  const int display = SDL_GetWindowDisplayIndex(window_);
  if (SDL_GetDisplayDPI(display, nullptr, &dpi, nullptr) == 0 && dpi > 0) facts.dpi = dpi;
  for (int i = 0; i < SDL_GetNumTouchDevices(); ++i) {
    facts.touch |= SDL_GetTouchDeviceType(SDL_GetTouchDevice(i)) == SDL_TOUCH_DEVICE_DIRECT;
  }
}

SurfacePoint Window::FromPoints(double x, double y) const {
  return app_.surface.FromWindow(x * pixelsPerPoint_, y * pixelsPerPoint_);
}

void Window::SetCaret(SurfaceRect caret) const {
  const SurfaceRect view = app_.surface.inWindow();
  const double scale = app_.surface.pixelsPerUnit();
  const auto points = [&](double pixels) { return static_cast<int>(pixels / pixelsPerPoint_); };
  const SDL_Rect area{points(view.x + caret.x * scale), points(view.y + caret.y * scale),
                      points(caret.width * scale), points(caret.height * scale)};
  SDL_SetTextInputRect(&area);
}

void Window::ReadEvents() {
  SDL_Event event;
  while (SDL_PollEvent(&event)) {
    if (IsInput(event.type)) lastInput_ = app_.time.clock.now();
    base::Guarded("input", [&] { Read(event); });
  }
  base::Guarded("input", [&] { SendMoves(); });
}

void Window::Read(const SDL_Event& event) {
  const bool move = event.type == SDL_MOUSEMOTION || event.type == SDL_FINGERMOTION;
  if (!move) SendMoves();
  switch (event.type) {
    case SDL_QUIT:
      return app_.lifecycle.Exit();
    case SDL_WINDOWEVENT:
      return ReadWindow(event.window.event);
    case SDL_KEYDOWN:
    case SDL_KEYUP:
      return ReadKey(event);
    case SDL_TEXTINPUT:
      return app_.textEntry.Commit(event.text.text);
    case SDL_TEXTEDITING:
      return ReadComposition(event.edit.text, event.edit.start, event.edit.length);
    case SDL_TEXTEDITING_EXT:
      ReadComposition(event.editExt.text, event.editExt.start, event.editExt.length);
      return SDL_free(event.editExt.text);
    case SDL_MOUSEMOTION:
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
      return ReadMouse(event);
    case SDL_MOUSEWHEEL:
      return app_.pointers.Wheel(event.wheel.preciseY *
                                 (event.wheel.direction == SDL_MOUSEWHEEL_FLIPPED ? -1 : 1));
    case SDL_FINGERMOTION:
    case SDL_FINGERDOWN:
    case SDL_FINGERUP:
      return ReadFinger(event);
    default:
      return ReadPad(event);
  }
}

void Window::ReadWindow(int what) {
  app_.loop.Renew();  // uncovered, resized, shown again: the system may have lost the picture
  switch (what) {
    case SDL_WINDOWEVENT_SIZE_CHANGED:
      return MeasureWindow();
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN:
      visible_ = false;
      return app_.lifecycle.SetMinimised(true);
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_MAXIMIZED:
    case SDL_WINDOWEVENT_SHOWN:
      visible_ = true;
      return app_.lifecycle.SetMinimised(false);
    case SDL_WINDOWEVENT_FOCUS_LOST:
      fingers_.clear();
      app_.pointers.CancelAll();
      return app_.lifecycle.SetFocus(false);
    case SDL_WINDOWEVENT_FOCUS_GAINED:
      return app_.lifecycle.SetFocus(true);
    case SDL_WINDOWEVENT_LEAVE:
      return app_.pointers.Leave();
    default:
      return;
  }
}

void Window::ReadKey(const SDL_Event& event) {
  const SDL_Keysym& pressed = event.key.keysym;
  KeyEvent key(CodeOf(pressed), event.type == SDL_KEYDOWN);
  key.character = CharacterOf(pressed);
  key.ctrl = pressed.mod & KMOD_CTRL;
  key.shift = pressed.mod & KMOD_SHIFT;
  key.alt = pressed.mod & KMOD_ALT;
  key.repeat = event.key.repeat;
  app_.keys.Send(key);
}

void Window::ReadComposition(const char* text, int caret, int selected) {
  // The system counts characters.
  std::vector<int> units{0};
  for (std::size_t at = 0, length = std::string_view(text).size(); at < length;) {
    units.push_back(units.back() + (base::NextCharacter(text, at) > 0xFFFF ? 2 : 1));
  }
  const auto place = [&](int character) {
    return units[std::clamp(character, 0, static_cast<int>(units.size()) - 1)];
  };
  app_.textEntry.Compose({text, place(caret), place(caret + selected) - place(caret)});
}

void Window::ReadMouse(const SDL_Event& event) {
  if (event.type == SDL_MOUSEMOTION) {
    const auto pressed = fingers_.find(kMouse);
    const int id = pressed == fingers_.end() ? FreeId() : pressed->second;
    return MoveLater(id, FromPoints(event.motion.x, event.motion.y));
  }
  if (event.button.button != SDL_BUTTON_LEFT) return;
  const SurfacePoint at = FromPoints(event.button.x, event.button.y);
  event.type == SDL_MOUSEBUTTONDOWN ? Press(kMouse, at) : Release(kMouse, at);
}

void Window::ReadFinger(const SDL_Event& event) {
  const SDL_TouchFingerEvent& touch = event.tfinger;
  const Size window = app_.surface.window();
  const SurfacePoint at = app_.surface.FromWindow(touch.x * window.width, touch.y * window.height);
  if (event.type == SDL_FINGERDOWN) return Press(touch.fingerId, at);
  if (event.type == SDL_FINGERUP) return Release(touch.fingerId, at);
  const auto finger = fingers_.find(touch.fingerId);
  if (finger != fingers_.end()) MoveLater(finger->second, at);
}

int Window::FreeId() const {
  int id = 0;
  while (app_.pointers.down(id)) ++id;
  return id;
}

void Window::Press(std::int64_t finger, SurfacePoint at) {
  const int id = fingers_[finger] = FreeId();
  app_.pointers.Press(id, at);
}

void Window::Release(std::int64_t finger, SurfacePoint at) {
  const auto known = fingers_.extract(finger);
  if (!known.empty()) app_.pointers.Release(known.mapped(), at);
}

void Window::MoveLater(int id, SurfacePoint at) {
  for (auto& [pointer, place] : moves_) {
    if (pointer == id) {
      place = at;
      return;
    }
  }
  moves_.emplace_back(id, at);
}

void Window::SendMoves() {
  for (const auto& [id, at] : std::exchange(moves_, {})) app_.pointers.Move(id, at);
}

void Window::ReadPad(const SDL_Event& event) {
  GamePads& pads = app_.pads;
  if (event.type == SDL_CONTROLLERDEVICEADDED) {
    SDL_GameControllerOpen(event.cdevice.which);
  } else if (event.type == SDL_CONTROLLERDEVICEREMOVED) {
    SDL_GameControllerClose(SDL_GameControllerFromInstanceID(event.cdevice.which));
    pads.Clear();
  } else if (event.type == SDL_CONTROLLERBUTTONDOWN || event.type == SDL_CONTROLLERBUTTONUP) {
    for (const auto [button, control] : kPadButtons) {
      if (button == event.cbutton.button) pads.SetButton(control, event.cbutton.state);
    }
  } else if (event.type == SDL_CONTROLLERAXISMOTION) {
    SDL_GameController* pad = SDL_GameControllerFromInstanceID(event.caxis.which);
    const auto axis = [&](SDL_GameControllerAxis which) {
      return SDL_GameControllerGetAxis(pad, which) / kStickFull;
    };
    pads.SetStick(axis(SDL_CONTROLLER_AXIS_LEFTX), axis(SDL_CONTROLLER_AXIS_LEFTY));
    pads.SetButton(kLeftTrigger, axis(SDL_CONTROLLER_AXIS_TRIGGERLEFT));
    pads.SetButton(kRightTrigger, axis(SDL_CONTROLLER_AXIS_TRIGGERRIGHT));
  }
}

}  // namespace platform::app
