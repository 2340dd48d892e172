// fault_server.h
// A small HTTP server on this device that misbehaves as it is told.
//
//   FaultServer server;
//   server.Serve("/list", "[1,2]", {Fault::CutOff, Fault::None});  // the second try succeeds
//   http->Fetch({.address = server.Url("/list")}, …);
//
// It can also stand before another server and spoil what comes from there.
#pragma once

#include <condition_variable>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

enum class Fault {
  None,
  Silent,       // takes the request and says nothing
  Stall,        // sends half of the answer, then nothing
  CutOff,       // sends half of the answer and hangs up
  HangUp,       // takes the request and hangs up
  Garbage,      // answers with something that is no HTTP
  Twice,        // answers the same request two times
  ServerError,  // status 500
};

class FaultServer {
 public:
  FaultServer();
  ~FaultServer();  // hangs up on everybody

  int port() const { return port_; }
  std::string Url(std::string_view path = "/") const;
  // An address on which nobody listens.
  static std::string DeadUrl();

  // What a path answers; each fault is for one request, the last for all that follow. Any other
  // path answers 404.
  void Serve(const std::string& path, std::string body, std::vector<Fault> faults = {Fault::None},
             const std::string& status = "200 OK");
  // A path that sends on to another address.
  void Redirect(const std::string& path, const std::string& address,
                const std::string& status = "302 Found");

  // Whatever is not served here comes from the server at this port; faults for it as above.
  void StandBefore(int port) { behind_ = port; }
  void Spoil(const std::string& path, std::vector<Fault> faults);
  // Called, on another thread, when an answer stands still.
  std::function<void()> onSilence;

  struct Request {
    std::string path;   // without its query
    std::string query;  // "k=0.5"
    std::string body;
  };
  std::vector<Request> requests() const;
  // Waits until so many requests have come; false when they do not.
  bool WaitForRequests(std::size_t count);

 private:
  // What a path answers, and what goes wrong in the next answers.
  struct Page {
    std::string answer;
    std::vector<Fault> faults;
  };

  void Accept();
  void Talk(int socket);
  bool Answer(int socket, const std::string& message);
  Page Next(const std::string& path);

  int port_ = 0;
  int listener_;
  int behind_ = 0;
  mutable std::mutex mutex_;
  std::condition_variable asked_;
  std::map<std::string, Page> pages_;
  std::vector<Request> requests_;
  std::vector<int> sockets_;
  std::list<std::thread> talks_;
  std::thread accept_;
};
