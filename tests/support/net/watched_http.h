// watched_http.h
// The true net for tests that play against a true server: it knows whether something is on its way.
#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

#include "localserver/local_server.h"
#include "platform/app/driver.h"
#include "platform/net/http.h"
#include "platform/storage/files.h"
#include "tests/support/wake_up.h"

class WatchedHttp final : public platform::net::Http {
 public:
  WatchedHttp(base::Time& time, platform::storage::Files::Places places)
      : files_(time, std::move(places)), http_(platform::net::OpenHttp(time, files_)) {}

  base::Handle<> Fetch(platform::net::Request request, Answer answer, Progress progress) override {
    addresses.push_back(request.address);
    if (onFetch) onFetch(request);
    if (onReply) {
      answer = [this, request, answer](const platform::net::Response& came) {
        platform::net::Response response = came;
        onReply(request, response);
        answer(response);
      };
    }
    std::erase_if(running_, [](const auto& each) { return !each.active(); });
    std::erase_if(distant_, [](const auto& each) { return !each.active(); });
    const bool isDistant = request.address.starts_with("http");
    rounds += isDistant && distant_.empty();
    running_.push_back(http_->Fetch(std::move(request), std::move(answer), std::move(progress)));
    if (isDistant) distant_.push_back(running_.back());
    return running_.back();
  }
  bool busy() const {
    return std::any_of(running_.begin(), running_.end(),
                       [](const auto& each) { return each.active(); });
  }

  void AwaitAnswers(platform::app::Driver& driver, WakeUp& wake,
                    const localserver::LocalServer& server) {
    AwaitServer(driver, wake, server, [this] { return !busy(); });
  }
  // The game's time stands still until `done`, so a busy machine changes nothing.
  static void AwaitServer(platform::app::Driver& driver, WakeUp& wake,
                          const localserver::LocalServer& server,
                          const std::function<bool()>& done) {
    constexpr double kNap = 150;  // real ms
    constexpr int kHopeless = 60;
    for (int naps = 0; !done();) {
      // Only who waits for nothing loses patience: a busy server will answer.
      const bool told = wake.Sleep(kNap);
      if (!told && (server.isSilent() || ++naps > kHopeless)) driver.Advance(1000);
      driver.clock.RunDue();
    }
  }

  std::vector<std::string> addresses;  // all that were ever asked
  int rounds = 0;  // answers of servers for which somebody waited, one after another
  std::function<void(const platform::net::Request&)> onFetch;
  // What a test makes of a reply, before the game hears it.
  std::function<void(const platform::net::Request&, platform::net::Response&)> onReply;

 private:
  platform::storage::Files files_;
  std::unique_ptr<Http> http_;
  std::vector<base::Handle<>> running_, distant_;  // all, and those that leave this device
};
