// bad_weather.h
// The net in a storm: answers are late, cut, wrong, older ones, or never there; in fair weather,
// too, each takes its time. What happens to a call follows from the seed, the call's name and how
// often it was made, whatever the order of the answers, so a seed repeats its game.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "base/numbers/random.h"
#include "base/time/time.h"
#include "base/value/value.h"
#include "platform/net/http.h"

namespace storm {

class BadWeather final : public platform::net::Http {
 public:
  BadWeather(base::Time& time, std::unique_ptr<Http> net, std::uint64_t seed);
  ~BadWeather() override;

  // The share of answers that go wrong; 0: fair weather.
  double strength = 0;
  // What a server might order beside its answer; the storm's own choice.
  std::function<void(base::Value& reply, base::Random& chance)> addOrders;
  // Told of every answer that goes wrong.
  std::function<void(const std::string&)> tell = [](const std::string&) {};

  base::Handle<> Fetch(platform::net::Request request, Answer answer, Progress progress) override;
  // Hands out what has come, in the order in which it was asked for. False when there was nothing.
  bool Deliver();

 private:
  class Call;
  using Response = platform::net::Response;
  enum class Fate { Fair, Spoiled, Late, Never, Cut, Error, Older };
  struct Known {
    int calls = 0;
    base::Ref<base::Bytes> last;  // the answer to the one before
  };

  Fate FateOf(const std::string& name, base::Random& chance) const;
  void Change(Response& response, Fate fate, const std::string& name, base::Random& chance);

  base::Time& time_;
  const std::unique_ptr<Http> net_;
  const base::Random random_;
  std::map<std::string, Known> known_;
  std::map<int, base::Ref<Call>> running_;  // by their order
  int count_ = 0;
};

}  // namespace storm
