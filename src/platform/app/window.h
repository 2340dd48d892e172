// window.h
// The system's window with its graphics context: turns what the system reports into calls on the
// parts of the application. Only the application uses it.
#pragma once

#include <map>
#include <vector>

#include "platform/app/application.h"

struct SDL_Window;
union SDL_Event;

namespace platform::app {

class Window {
 public:
  // Hidden: only a graphics context, for pictures.
  enum class Show { Open, Hidden };
  Window(Application& app, const Options& options, Show show);
  ~Window();
  Window(const Window&) = delete;
  Window& operator=(const Window&) = delete;

  // Hands on all events since the last call, in order; moves of one pointer are merged into the
  // last one, never across anything else that it did.
  void ReadEvents();
  // When a finger, the mouse or a key last did something, in ms of the clock.
  double lastInput() const { return lastInput_; }

  bool visible() const { return visible_; }
  void Hide();
  void Present();
  // Between two pictures of the display.
  double pictureMs() const;
  // `Present` lasts until the display takes the picture.
  bool waitsForDisplay() const { return waits_; }

  void RenewGraphics();

 private:
  void MakeContext();
  void Read(const SDL_Event& event);
  void ReadWindow(int what);
  void ReadKey(const SDL_Event& event);
  void ReadMouse(const SDL_Event& event);
  void ReadFinger(const SDL_Event& event);
  void ReadComposition(const char* text, int caret, int selected);
  void ReadPad(const SDL_Event& event);

  int FreeId() const;
  void Press(std::int64_t finger, SurfacePoint at);
  void Release(std::int64_t finger, SurfacePoint at);
  void MoveLater(int id, SurfacePoint at);
  void SendMoves();
  void MeasureWindow();
  void MeasureDisplay() const;
  SurfacePoint FromPoints(double x, double y) const;
  void SetCaret(SurfaceRect caret) const;

  Application& app_;
  SDL_Window* window_ = nullptr;
  void* context_ = nullptr;
  bool visible_ = true;
  bool waits_ = false;
  double pixelsPerPoint_ = 1;
  double lastInput_ = 0;
  std::vector<std::pair<int, SurfacePoint>> moves_;  // not sent yet
  std::map<std::int64_t, int> fingers_;              // that are down: the system's numbers and ours
};

}  // namespace platform::app
