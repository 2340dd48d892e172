/*
 * Stands between the program and its net and spoils what comes from far, while other addresses
 * pass straight through. Each far fetch draws a fate and a delay when it starts; its answer is
 * changed on arrival and then held in a Call until the delay is over. Nothing is handed on by
 * itself: Deliver() must be called again and again to give out what is ready. For each name the
 * storm remembers the number of calls and the last honest body, from which older answers are made.
 */
#include "tests/journey/storm/bad_weather.h"

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "protocol/constants.h"
#include "tests/journey/storm/spoil.h"

namespace storm {

using platform::net::Request;

namespace {

// A draw of 0.5 gives 30 + 0.5 * 870 = 465 ms.
constexpr double kLeastMs = 30, kMostMs = 900;  // of a usual answer

// The address without server and chance; of a game call with its number.
std::string NameOf(const Request& request) {
  const auto server = request.address.find("//");
  const auto path = request.address.find('/', server + 2) + 1;
  // Without a question mark find() gives npos, and the length is then so large that substr() takes
  // all the rest.
  std::string name = request.address.substr(path, request.address.find('?') - path);
  // The number is the value of the first form field, so a game call must have one.
  if (name == protocol::phpLogic) name += " " + request.form.front().second;
  return name;
}

}  // namespace

// One fetch: it holds what came until the storm lets it through.
class BadWeather::Call : public base::Task {
 public:
  Call(BadWeather& weather, int number, Answer answer)
      : weather_(weather), number_(number), answer_(std::move(answer)) {}

  // The delay counts from the arrival, on top of what the net took. The timer only lifts the bar;
  // handing over is left to Deliver().
  void Receive(Response response, double afterMs) {
    response_ = std::move(response);
    if (afterMs <= 0) return;
    waits_ = true;
    timer_ = weather_.time_.timers.After(afterMs, [this] { waits_ = false; });
  }
  bool ready() const { return active() && response_ && !waits_; }
  // Needs a response, so ask ready() first. The list may hold the last reference, hence `keep`.
  // The answer is called at the very end, when the call is finished and off the list, because it
  // may fetch or cancel in turn.
  void End() {
    const base::Ref<Call> keep(this);
    const Answer answer = std::move(answer_);
    const Response response = *std::exchange(response_, std::nullopt);
    Finish();
    weather_.running_.erase(number_);
    answer(response);
  }

  base::Handle<> inner;

 private:
  void OnCancel() override {
    const base::Ref<Call> keep(this);
    inner.Cancel();
    timer_.Cancel();
    answer_ = {};
    weather_.running_.erase(number_);
  }

  BadWeather& weather_;
  const int number_;
  Answer answer_;
  std::optional<Response> response_;
  bool waits_ = false;
  base::TimerHandle timer_;
};

BadWeather::BadWeather(base::Time& time, std::unique_ptr<Http> net, std::uint64_t seed)
    : time_(time), net_(std::move(net)), random_(seed) {}

// Cancelling takes a call off the list, which is what ends this loop; an iterator kept across it
// would be invalid.
BadWeather::~BadWeather() {
  while (!running_.empty()) running_.begin()->second->Cancel();
}

BadWeather::Fate BadWeather::FateOf(const std::string& name, base::Random& chance) const {
  // The chat comes and goes by the real clock, so its frames are the storm's own.
  if (name == "socket.xml") return Fate::Cut;
  // At a strength of 0.2 a draw of 0.5 is fair and one of 0.1 goes on to the table, where repeated
  // entries serve as weights: four of ten spoil, two delay.
  if (chance.next() >= strength) return Fate::Fair;
  constexpr Fate kFates[] = {Fate::Spoiled, Fate::Spoiled, Fate::Spoiled, Fate::Spoiled,
                             Fate::Late,    Fate::Late,    Fate::Never,   Fate::Cut,
                             Fate::Error,   Fate::Older};
  return OneOf(kFates, chance);
}

base::Handle<> BadWeather::Fetch(Request request, Answer answer, Progress progress) {
  const bool isFar = request.address.starts_with("http");
  if (!isFar) return net_->Fetch(std::move(request), std::move(answer), std::move(progress));
  const std::string name = NameOf(request);
  // The key is the name with its own count, so fetches of other names in between don't change it.
  base::Random chance = random_.Branch(name + "#" + std::to_string(++known_[name].calls));
  const Fate fate = FateOf(name, chance);
  // In the order of Fate, whose value is the index.
  constexpr const char* kFates[] = {"fair", "spoiled", "late", "never", "cut", "error", "older"};
  if (fate != Fate::Fair) tell(name + ": " + kFates[static_cast<int>(fate)]);
  const double patience = request.firstByteMs ? request.firstByteMs : 30'000;
  const double delay = fate == Fate::Never  ? patience
                       : fate == Fate::Late ? chance.next() * patience
                                            : kLeastMs + chance.next() * (kMostMs - kLeastMs);
  const auto call = base::MakeRef<Call>(*this, ++count_, std::move(answer));
  running_.emplace(count_, call);
  // The call owns this fetch, so the lambda holds it by plain pointer; a reference would make a
  // ring. OnCancel() stops the fetch before the call can go.
  call->inner = net_->Fetch(
      std::move(request),
      [this, call = call.get(), name, fate, chance, delay](const Response& came) mutable {
        Response response = came;
        Change(response, fate, name, chance);
        call->Receive(std::move(response), delay);
      },
      std::move(progress));
  return base::Ref<base::Task>(call);
}

void BadWeather::Change(Response& response, Fate fate, const std::string& name,
                        base::Random& chance) {
  const auto fail = [&](int status, std::string error) {
    response = {.status = status, .bytes = base::MakeRef<base::Bytes>(), .error = std::move(error)};
  };
  base::Ref<base::Bytes>& last = known_[name].last;
  // Copied before anything is changed and remembered at the end, so an older answer is a genuine
  // one even if the previous was spoiled. On the first call there is none, and the answer stays as
  // it came.
  const auto honest = base::MakeRef<base::Bytes>(response.bytes->view());
  if (fate == Fate::Never) fail(0, platform::net::kTimeOut);
  if (fate == Fate::Error) fail(500, "status 500");
  if (fate == Fate::Older && last) response.bytes = base::MakeRef<base::Bytes>(last->view());
  if (fate == Fate::Cut) {
    const int size = static_cast<int>(honest->size());
    const auto cut = static_cast<std::size_t>(name == "socket.xml" ? 0 : chance.below(size));
    response.bytes = base::MakeRef<base::Bytes>(honest->view().substr(0, cut));
  }
  if (fate == Fate::Spoiled) {
    base::Bytes body(honest->view());
    base::Value reply;
    // A body that can't be inflated leaves `reply` without a record, and its bytes are spoiled
    // instead.
    if (addOrders && base::Inflate(body)) reply = base::ParseJson(body.view());
    if (reply.isRecord() && name.starts_with(protocol::phpLogic) && chance.below(2) == 0) {
      addOrders(reply, chance);
      response.bytes = base::MakeRef<base::Bytes>(base::WriteJson(reply).value());
      base::Deflate(*response.bytes);
    } else {
      response.bytes = Spoiled(*honest, chance);
    }
  }
  last = honest;
}

bool BadWeather::Deliver() {
  // Gathered first, because End() changes the list. Each is asked again before its turn, since an
  // earlier answer may have cancelled it.
  std::vector<base::Ref<Call>> ready;
  for (const auto& [number, call] : running_) {
    if (call->ready()) ready.push_back(call);
  }
  for (const auto& call : ready) {
    if (call->ready()) call->End();
  }
  return !ready.empty();
}

}  // namespace storm
