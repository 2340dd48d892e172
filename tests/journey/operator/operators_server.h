// operators_server.h
// The example server of docs/operators.md, run as its operator would: by python3, in a program of
// its own. It ends with its owner, also when that is killed.
//
//   OperatorsServer server(content);
//   RoadPlayer player("{}", {1136, 640}, {.at = server.address()});
#pragma once

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <chrono>
#include <stdexcept>
#include <string>
#include <thread>

#include "platform/storage/folder.h"
#include "tests/support/temporary.h"

class OperatorsServer {
 public:
  // `content` has the folders "tables" and "packs".
  explicit OperatorsServer(const std::string& content) : content_(content) { Start("0"); }
  ~OperatorsServer() { End(); }
  OperatorsServer(const OperatorsServer&) = delete;
  OperatorsServer& operator=(const OperatorsServer&) = delete;

  const std::string& address() const { return address_; }
  // Ends in the middle of whatever it does, and comes back at the same address.
  void Restart() {
    End();
    Start(address_.substr(address_.rfind(':') + 1, address_.size() - address_.rfind(':') - 2));
  }
  // All that it was asked since its start, one request a line.
  std::string log() const {
    const auto text = platform::storage::ReadPlace(folder_.path("log"));
    return std::string(text ? text->view() : "");
  }

 private:
  void Start(const std::string& port) {
    const std::string log = folder_.path("log"), players = folder_.path("players.json");
    const char* const words[] = {"python3",   "tests/journey/operator/server.py",
                                 "--content", content_.c_str(),
                                 "--players", players.c_str(),
                                 "--port",    port.c_str(),
                                 "--chat",    "0",
                                 "--tell",    nullptr};
    platform::storage::Folder(folder_.path("")).Remove("log");
    program_ = fork();
    if (program_ == 0) Run(log.c_str(), words);
    AwaitAddress();
  }
  // Only this thread has come along, and none of the handles stays.
  [[noreturn]] static void Run(const char* log, const char* const* words) {
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    const int out = open(log, O_WRONLY | O_CREAT | O_APPEND, 0600);
    dup2(out, STDOUT_FILENO);
    dup2(out, STDERR_FILENO);
    syscall(SYS_close_range, 3, ~0u, 0);
    execvp(words[0], const_cast<char* const*>(words));
    _exit(1);
  }
  void AwaitAddress() {
    constexpr int kMost = 3000;
    for (int i = 0; i < kMost && log().find('\n') == std::string::npos; ++i) {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    const std::string said = log();
    address_ = said.substr(0, said.find('\n'));
    if (address_.starts_with("http://")) return;
    End();
    throw std::runtime_error("the example server doesn't start: " + said);
  }
  void End() {
    kill(program_, SIGKILL);
    waitpid(program_, nullptr, 0);
  }

  Temporary folder_;
  const std::string content_;
  pid_t program_ = -1;
  std::string address_;
};
