#include "platform/net/transfer.h"

#include "base/events/guarded.h"

namespace platform::net {
namespace {

constexpr double kStandstillMs = 1000;  // longer than any frame
constexpr int kSpeedSeconds = 30;       // a train passes most tunnels in that time

}  // namespace

Transfer::Transfer(base::Time& time, Set& running, std::shared_ptr<Wire> wire, Http::Answer answer,
                   Http::Progress progress, std::function<void()> drop)
    : time_(time),
      running_(running),
      wire_(std::move(wire)),
      answer_(std::move(answer)),
      progress_(std::move(progress)),
      drop_(std::move(drop)) {
  wire_->transfer = this;
  const Request& request = wire_->request;
  Wait(silence_, request.firstByteMs, &Transfer::OnSilence);
  Wait(total_, request.totalMs, &Transfer::OnTimeOut);
  if (request.leastSpeed > 0) WatchSpeed();
}

// When the program itself stood still, as phones do to it in the background, what has come
// meanwhile lies there unread: it gets a last moment.
void Transfer::Wait(base::TimerHandle& timer, double ms, void (Transfer::*then)()) {
  timer.Cancel();
  if (ms <= 0) return;
  const double end = time_.clock.now() + ms;
  timer = waits_.Own(
      time_.timers.After(ms, {this, [this, &timer, end, then] {
                                const bool late = time_.clock.now() > end + kStandstillMs;
                                late ? Wait(timer, kStandstillMs, then) : (this->*then)();
                              }}));
}

void Transfer::WatchSpeed() {
  const double end = time_.clock.now() + 1000.0 * kSpeedSeconds;
  const std::int64_t least =
      wire_->received + std::int64_t{wire_->request.leastSpeed} * kSpeedSeconds;
  waits_.Own(time_.timers.After(1000.0 * kSpeedSeconds,
                                {this, [this, end, least] {
                                   const bool late = time_.clock.now() > end + kStandstillMs;
                                   late || wire_->received >= least ? WatchSpeed() : OnTimeOut();
                                 }}));
}

void Transfer::OnSilence() {
  if (wire_->received > heard_) return OnNews();  // it came just in time
  OnTimeOut();
}

void Transfer::OnTimeOut() { End({.error = kTimeOut}); }

void Transfer::OnNews() {
  if (newsIn_ == time_.clock.frame()) {  // once a frame is enough
    waits_.Own(time_.frames.AfterFrames(1, {this, &Transfer::OnNews}));
    return;
  }
  newsIn_ = time_.clock.frame();
  wire_->told = false;  // from here on the network thread tells again
  Hear();
  Wait(silence_, wire_->request.idleMs, &Transfer::OnSilence);
}

void Transfer::Hear() {
  if (wire_->received <= heard_) return;
  heard_ = wire_->received;
  base::Guarded("progress of a transfer", [&] { progress_(heard_, wire_->total); });
}

void Transfer::OnEnd() {
  End({.ok = wire_->error.empty(),
       .status = wire_->status,
       .bytes = base::MakeRef<base::Bytes>(std::move(wire_->body)),
       .error = wire_->error});
}

void Transfer::End(Response response) {
  const base::Ref<Transfer> keep(this);
  if (!response.bytes) response.bytes = base::MakeRef<base::Bytes>();
  Hear();
  if (!active()) return;  // cancelled by the listener
  Finish();
  const Http::Answer answer = answer_;
  Leave();
  base::Guarded("answer of a transfer", [&] { answer(response); });
}

// Lets go of the callbacks too: whoever they keep alive may hold the handle.
void Transfer::Leave() {
  wire_->transfer = nullptr;
  waits_.Cancel();
  std::exchange(drop_, {})();
  answer_ = {};
  progress_ = {};
  running_.erase(base::Ref<Transfer>(this));
}

}  // namespace platform::net
