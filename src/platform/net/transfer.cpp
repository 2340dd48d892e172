#include "platform/net/transfer.h"

#include "base/events/guarded.h"

namespace platform::net {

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
  ListenFor(request.firstByteMs);
  if (request.totalMs > 0) {
    waits_.Own(time_.timers.After(request.totalMs, {this, &Transfer::OnTimeOut}));
  }
}

void Transfer::ListenFor(double ms) {
  silence_.Cancel();
  if (ms > 0) silence_ = waits_.Own(time_.timers.After(ms, {this, &Transfer::OnSilence}));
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
  ListenFor(wire_->request.idleMs);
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
