// steps.h
// Work that is done in steps: each begins as soon as all that it waits for are done, and ends when
// somebody says so, the step itself or who carries it out. One table tells what waits for what.
//
//   steps.Begin({{"scene", {}, [this] { LoadScene(); }},
//                {"hero", {"scene"}, [this] { LoadHero(); }}});
//   …
//   hero->Load(url, steps.Ending("hero"));
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/events/guarded.h"
#include "base/life/scope.h"

namespace common {

class Steps {
 public:
  struct Step {
    std::string_view name;
    std::vector<std::string_view> after;  // what must be done before
    std::function<void()> begin;
    std::function<void()> ended = {};  // before the next ones begin
    enum State { Waits, Runs, Done } state = Waits;
  };

  // `what` is done, for reports of errors; `failed`: after one, whose step will not end by itself.
  explicit Steps(
      std::string what, std::function<void()> failed = [] {})
      : what_(std::move(what)), failed_(std::move(failed)) {}

  // In place of others, whose answers are not heard any more.
  void Begin(std::vector<Step> steps);
  void Leave();  // nothing more is heard or begun
  // Unknown names are ignored. A step that has not begun will not run.
  void Finish(std::string_view name);
  // True also for what is no step; nothing is done before the first has begun.
  bool isDone(std::string_view name) const;

  // What a step waits for: heard until others begin. An error in it is one of the step.
  template <class F>
  auto Await(F answer) {
    return heard_.Guard([this, answer](auto&&... what) -> void {
      this->Try([&] { answer(std::forward<decltype(what)>(what)...); });
    });
  }
  // An answer that ends the step, whatever it tells.
  auto Ending(std::string_view name) {
    return Await([this, name](auto&&...) { Finish(name); });
  }

 private:
  template <class Call>
  void Try(Call&& call) {
    if (!base::Guarded(what_, std::forward<Call>(call))) failed_();
  }
  void Pass();

  const std::string what_;
  const std::function<void()> failed_;
  std::shared_ptr<std::vector<Step>> steps_ = std::make_shared<std::vector<Step>>();
  base::Scope heard_;
};

}  // namespace common
