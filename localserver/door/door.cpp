#include "localserver/door/door.h"

#include <algorithm>
#include <future>

#include "base/events/guarded.h"

namespace localserver {

using namespace std::chrono_literals;

namespace {

constexpr std::size_t kLargestForm = 2 << 20;  // bytes

// Whom the system lets in first, and serves first.
enum Rank { kOwn, kPlayer, kStranger };
Rank RankOf(const Caller& caller) {
  return caller.isOwn ? kOwn : caller.isPlayer ? kPlayer : kStranger;
}

// How many connections of a rank may be open, without those whose answer comes in a moment, and
// with them.
constexpr struct {
  Rank rank;
  std::ptrdiff_t most;
  bool evenServed;
} kPlaces[] = {{kStranger, 250, false}, {kStranger, 350, true}, {kPlayer, 150, false}};

// What all of them may send at once, or leave unread.
constexpr std::size_t kMostBytes = 64 << 20;

// The browser tells whose page it is that calls, and by which name it calls.
bool IsFromHere(const Request& request) {
  const std::string host = request.Head("host"), origin = request.Head("origin");
  const std::string name = host.substr(0, host.find(':'));
  if (name != "127.0.0.1" && name != "localhost") return false;
  if (request.heads.contains("origin") && origin != "http://" + host) return false;
  const std::string site = request.Head("sec-fetch-site");
  return site.empty() || site == "none" || site == "same-origin";
}

}  // namespace

Door::Door(int port)
    : listener_(context_, port,
                [this](auto socket, bool isOwn) { Welcome(std::move(socket), isOwn); }) {}

void Door::Serve(std::string method, std::string path, Answerer answer) {
  pages_.push_back({std::move(method), std::move(path), std::move(answer)});
}

const Door::Page* Door::Find(const Request& request) const {
  const auto isOf = [&](const Page& page) {
    const bool isFolder = page.path.ends_with('/');
    return page.method == request.method &&
           (isFolder ? request.path.starts_with(page.path) : request.path == page.path);
  };
  const auto page = std::ranges::find_if(pages_, isOf);
  return page == pages_.end() ? nullptr : &*page;
}

void Door::Open() {
  constexpr int kThreads[kLines] = {4, 1, 1};
  for (int line = 0; line < kLines; ++line) lines_[line].emplace(kThreads[line]);
  thread_ = std::thread([this] { RunGuarded(context_, "local server"); });
}

void Door::Close() {
  context_.stop();
  if (thread_.joinable()) thread_.join();
  for (auto& line : lines_) line.reset();
}

// ---- Who is in

void Door::Welcome(asio::ip::tcp::socket socket, bool isOwn) {
  const auto caller = std::make_shared<Caller>(std::move(socket), isOwn);
  caller->onHead = [this](const Request& request) {
    if (!IsFromHere(request)) return 403;
    if (!Find(request)) return 404;
    // Only files come in parts, and nobody packs what he sends within this device.
    if (request.Head("content-type").starts_with("multipart/")) return 415;
    if (request.heads.contains("content-encoding")) return 415;
    if (request.heads.contains("transfer-encoding")) return 411;
    if (request.size > kLargestForm) return 413;
    if (request.size > 0) asio::post(context_, [this] { SaveMemory(); });
    return 0;
  };
  caller->onRequest = [this](Caller& from, Request request) { Queue(from, std::move(request)); };
  caller->onGone = [this](Caller& gone) { Drop(gone); };
  callers_.push_back(caller);
  caller->Start();
  asio::post(context_, [this] { MakeRoom(); });  // who has spoken already is heard before
}

// Who has been silent for the longest time goes.
void Door::MakeRoom() {
  for (const auto& [rank, most, evenServed] : kPlaces) {
    const auto mayGo = [&](const auto& caller) {
      return RankOf(*caller) == rank && (evenServed || !caller->isServed);
    };
    for (auto left = std::ranges::count_if(callers_, mayGo); left > most; --left) {
      Drop(**std::ranges::find_if(callers_, mayGo));
    }
  }
}

// The game needs it. Who takes up most goes, and somebody who has signed in goes last.
void Door::SaveMemory() {
  const auto bytesOf = [](const auto& caller) { return caller->isOwn ? 0 : caller->bytes(); };
  const auto weight = [&](const auto& caller) {
    return std::tuple(bytesOf(caller) > 0, !caller->isPlayer, bytesOf(caller));
  };
  std::size_t bytes = 0;
  for (const auto& caller : callers_) bytes += bytesOf(caller);
  while (bytes > kMostBytes) {
    const auto largest = *std::ranges::max_element(callers_, {}, weight);
    bytes -= largest->bytes();
    Drop(*largest);
  }
}

void Door::Drop(Caller& caller) {
  caller.Close();
  if (std::exchange(caller.isSilent, false)) --silent_;
  std::erase_if(callers_, [&](const auto& each) { return each.get() == &caller; });
}

// ---- What they ask

// Nothing is done for who has gone meanwhile, nor kept.
void Door::Queue(Caller& caller, Request request) {
  const auto here = std::ranges::find(callers_, &caller, &std::shared_ptr<Caller>::get);
  callers_.splice(callers_.end(), callers_, here);
  caller.isServed = true;
  const auto job = std::make_shared<Visit>(Visit{caller.weak_from_this(), std::move(request)});
  caller.visit = job;
  lines_[kQuick]->Add(RankOf(caller), [this, wait = std::weak_ptr(job), rank = RankOf(caller)] {
    const auto job = wait.lock();
    const Line line = job ? lineOf(job->request) : kQuick;
    if (line == kQuick) return job ? Work(*job) : void();
    Tell(*job, [](Caller& caller) { caller.isServed = false; });
    lines_[line]->Add(rank, [this, wait] {
      if (const auto job = wait.lock()) Work(*job);
    });
  });
}

void Door::Work(Visit& visit) {
  Response response{.status = 500, .end = Response::End::HangUp};
  base::Guarded("local server", [&] { response = Find(visit.request)->answer(visit.request); });
  Tell(visit, [this, response = std::move(response)](Caller& caller) mutable {
    caller.isServed = false;
    caller.isSilent = response.end == Response::End::Silence;
    silent_ += caller.isSilent;
    caller.visit.reset();
    caller.Answer(std::move(response));
    SaveMemory();
  });
  // The next answer is made when this one is on its way: those of a crowd would fill the memory.
  const std::future<void> taken = asio::post(context_, asio::use_future);
  while (!context_.stopped() && taken.wait_for(50ms) != std::future_status::ready) continue;
}

// On the door's own thread, while he is there.
void Door::Tell(const Visit& visit, std::function<void(Caller&)> news) {
  asio::post(context_, [who = visit.caller, news = std::move(news)] {
    const auto caller = who.lock();
    if (caller && caller->isHere()) news(*caller);
  });
}

}  // namespace localserver
