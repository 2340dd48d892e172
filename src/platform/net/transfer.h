// transfer.h
// One fetch on the main thread: watches the time and gives the one answer.
#pragma once

#include <functional>
#include <memory>
#include <unordered_set>

#include "platform/net/http.h"
#include "platform/net/wire.h"

namespace platform::net {

class Transfer : public base::Task {
 public:
  using Set = std::unordered_set<base::Ref<Transfer>>;

  // Stays in `running` until it ends; `drop` then stops the work behind it.
  Transfer(base::Time& time, Set& running, std::shared_ptr<Wire> wire, Http::Answer answer,
           Http::Progress progress, std::function<void()> drop);

  // More bytes have come.
  void OnNews();
  // The network thread is done with the wire.
  void OnEnd();
  void End(Response response);

 private:
  void OnCancel() override { Leave(); }
  void Wait(base::TimerHandle& timer, double ms, void (Transfer::*then)());
  void WatchSpeed();
  void OnSilence();
  void OnTimeOut();
  void Hear();
  void Leave();

  base::Time& time_;
  Set& running_;
  const std::shared_ptr<Wire> wire_;
  Http::Answer answer_;
  Http::Progress progress_;
  std::function<void()> drop_;

  base::Scope waits_;
  base::TimerHandle silence_, total_;
  std::int64_t heard_ = 0;    // bytes of which the listener knows
  std::int64_t newsIn_ = -1;  // frame of the last news
};

}  // namespace platform::net
