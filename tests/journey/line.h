// line.h
// The line between a game and its server, as a train has it: an answer is lost though the server
// has done what was asked, or nothing comes through for ten seconds.
//
//   Line* line = nullptr;
//   RoadPlayer player(record, {1136, 640}, {.between = Line::Make(line)});
//   line->Lose(Request::CLOTH_BUY);
#pragma once

#include <memory>
#include <string>
#include <utility>

#include "base/time/time.h"
#include "platform/net/http.h"
#include "protocol/constants.h"
#include "protocol/request.h"

class Line final : public platform::net::Http {
 public:
  using Net = std::unique_ptr<platform::net::Http>;
  static auto Make(Line*& line) {
    return [&line](base::Time& time, Net net) {
      auto made = std::make_unique<Line>(time, std::move(net));
      line = made.get();
      return Net(std::move(made));
    };
  }
  Line(base::Time& time, Net net) : time_(time), net_(std::move(net)) {}

  enum Trouble { HangsUp, Damaged, Cut };
  // So the next answer to this call ends. `lost` says when it has come to that: the server has done
  // what was asked.
  void Lose(protocol::Request type, Trouble trouble = HangsUp) {
    type_ = std::to_string(int(type));
    trouble_ = trouble;
  }
  bool lost() const { return type_.empty(); }

  base::Handle<> Fetch(platform::net::Request request, Answer answer, Progress progress) override {
    const bool isFar = request.address.starts_with("http");
    if (isFar && time_.clock.now() < cutUntil_) return Silence(std::move(answer));
    const bool isCall = request.address.find(protocol::phpLogic) != std::string::npos;
    if (!isCall || lost() || request.form.at(0).second != type_) {
      return net_->Fetch(std::move(request), std::move(answer), std::move(progress));
    }
    return net_->Fetch(
        std::move(request),
        [this, answer, trouble = trouble_](const platform::net::Response&) {
          type_.clear();
          const auto bytes = base::MakeRef<base::Bytes>("x");
          if (trouble == Damaged) return answer({.ok = true, .status = 200, .bytes = bytes});
          if (trouble == HangsUp) return answer({.bytes = bytes, .error = "the line is dead"});
          cutUntil_ = time_.clock.now() + kCutMs;
          Silence(answer);
        },
        std::move(progress));
  }

 private:
  static constexpr double kCutMs = 10'000;

  base::Handle<> Silence(Answer answer) {
    const auto end = [answer = std::move(answer)] {
      answer({.bytes = base::MakeRef<base::Bytes>(), .error = platform::net::kTimeOut});
    };
    return silent_.Own(time_.timers.After(kCutMs, end));
  }

  base::Time& time_;
  const Net net_;
  base::Scope silent_;
  std::string type_;
  Trouble trouble_ = HangsUp;
  double cutUntil_ = 0;
};
