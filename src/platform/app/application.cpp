#include "platform/app/application.h"

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <mutex>

#include "platform/app/picture/pace.h"
#include "platform/app/window.h"

namespace platform::app {
namespace {

// Sleeps until a time has passed or another thread calls.
class Sleeper {
 public:
  void Sleep(double ms) {
    std::unique_lock hold(lock_);
    wake_.wait_for(hold, std::chrono::duration<double, std::milli>(ms), [&] { return called_; });
    called_ = false;
  }
  void Call() {
    const std::lock_guard hold(lock_);
    called_ = true;
    wake_.notify_one();
  }

 private:
  std::mutex lock_;
  std::condition_variable wake_;
  bool called_ = false;
};

}  // namespace

Application::Application(base::Time& time, Options options)
    : time(time),
      surface(options.size),
      graphics(surface),
      loop(time, graphics),
      lifecycle(time.timers),
      keys(textEntry, lifecycle),
      device(time.workers, options.arguments),
      pointers(time.clock, surface, device.facts),
      options_(std::move(options)) {
  loop.input = [this] {
    if (window_) window_->ReadEvents();
  };
  if (options_.window) window_ = std::make_unique<Window>(*this, options_, Window::Show::Open);
}

// Whatever was released since the last frame may still hold parts of the application.
Application::~Application() { base::Graveyard::Drain(); }

void Application::Run() {
  if (!window_) window_ = std::make_unique<Window>(*this, options_, Window::Show::Open);
  Sleeper sleeper;
  Pace pace;
  time.workers.onWaiting = [&] { sleeper.Call(); };
  while (!lifecycle.exiting()) {
    time.clock.RunDue();
    const double now = time.clock.now();
    pace.Adapt(window_->pictureMs(), loop.isWatched() ? 0 : now - window_->lastInput());
    if (window_->visible() && now >= pace.next()) {
      const bool drawn = loop.Draw(pace.MomentAt(now));
      if (drawn) window_->Present();
      pace.Presented(time.clock.now(), drawn && window_->waitsForDisplay());
    }
    const double next = window_->visible() ? pace.next() : base::kNever;
    sleeper.Sleep(std::min(next, time.clock.nextDue()) - time.clock.now());
  }
  time.workers.onWaiting = nullptr;
  window_->Hide();  // the rest may still save and wait
}

Pixels Application::TakePicture() {
  if (!window_) window_ = std::make_unique<Window>(*this, options_, Window::Show::Hidden);
  return graphics.TakePicture([this] { loop.DrawNewest(); });
}

void Application::RenewGraphics() {
  if (window_) window_->RenewGraphics();
}

}  // namespace platform::app
