// door.h
// The port at which the game server is called. Pages of the web run in the player's browser and may
// call this device, too: they are turned away before anything else happens.
//
// Callers cost a place and no thread, so whoever is slow holds up nobody. When there are too many,
// those go first who have not signed in; the program that runs the server always gets in.
#pragma once

#include <array>
#include <atomic>
#include <list>

#include "localserver/door/caller.h"
#include "localserver/door/listener.h"
#include "localserver/door/threads.h"

namespace localserver {

class Door {
 public:
  // Runs on several threads at once.
  using Answerer = std::function<Response(Request&)>;

  // `port`: 0 takes any free one. Throws when there is none.
  explicit Door(int port);
  ~Door() { Close(); }

  int port() const { return listener_.port(); }
  // All of these are known before it opens. Below a path that ends with "/" everything is served.
  void Get(std::string path, Answerer answer) { Serve("GET", std::move(path), std::move(answer)); }
  void Post(std::string path, Answerer answer) {
    Serve("POST", std::move(path), std::move(answer));
  }
  // A password's digest takes 64 MB and all of a core for a while, and who signs in has files
  // written: the answers of each of these lines wait for each other, and nobody else does.
  enum Line { kQuick, kSignIn, kPassword, kLines };
  std::function<Line(Request&)> lineOf = [](Request&) { return kQuick; };

  void Open();
  // When it returns, nobody is heard any more and no answer is under way.
  void Close();

  // Somebody waits for an answer that will not come.
  bool isSilent() const { return silent_ > 0; }

 private:
  struct Page {
    std::string method, path;
    Answerer answer;
  };
  struct Visit {
    std::weak_ptr<Caller> caller;
    Request request;
  };

  void Serve(std::string method, std::string path, Answerer answer);
  const Page* Find(const Request& request) const;
  void Welcome(asio::ip::tcp::socket socket, bool isOwn);
  void MakeRoom();
  void SaveMemory();
  void Drop(Caller& caller);
  void Queue(Caller& caller, Request request);
  void Work(Visit& visit);
  void Tell(const Visit& visit, std::function<void(Caller&)> news);

  std::vector<Page> pages_;
  std::atomic<int> silent_ = 0;
  asio::io_context context_{1};
  Listener listener_;
  std::list<std::shared_ptr<Caller>> callers_;  // who has asked last stands last
  std::array<std::optional<Threads>, kLines> lines_;
  std::thread thread_;
};

}  // namespace localserver
