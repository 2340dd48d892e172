// other_program.h
// Another program on this device, which opens a connection for each of its words and keeps them all
// open. What it hears it does not read.
#pragma once

#include <arpa/inet.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <string>
#include <vector>

class OtherProgram {
 public:
  // Returns when all of them have connected and spoken. `from`: the port from which each of them
  // calls, by an address of its own; 0: any.
  OtherProgram(int port, const std::vector<std::string>& words, int from = 0) {
    int ready[2];
    if (pipe(ready) != 0) return;
    program_ = fork();
    if (program_ == 0) Run(ready[1], port, words, from);
    close(ready[1]);
    char byte;
    (void)!read(ready[0], &byte, 1);
    close(ready[0]);
  }
  ~OtherProgram() {
    kill(program_, SIGKILL);
    waitpid(program_, nullptr, 0);
  }
  OtherProgram(const OtherProgram&) = delete;
  OtherProgram& operator=(const OtherProgram&) = delete;

 private:
  // Only this thread has come along, and none of the handles stays.
  [[noreturn]] static void Run(int ready, int port, const std::vector<std::string>& words,
                               int from) {
    dup2(ready, 0);
    syscall(SYS_close_range, 1, ~0u, 0);
    rlimit handles;
    getrlimit(RLIMIT_NOFILE, &handles);
    handles.rlim_cur = handles.rlim_max;
    setrlimit(RLIMIT_NOFILE, &handles);
    const auto place = [](std::uint32_t address, int port) {
      return sockaddr_in{.sin_family = AF_INET,
                         .sin_port = htons(static_cast<std::uint16_t>(port)),
                         .sin_addr = {.s_addr = htonl(address)}};
    };
    const sockaddr_in there = place(INADDR_LOOPBACK, port);
    std::uint32_t address = INADDR_LOOPBACK;
    for (const std::string& each : words) {
      const int one = socket(AF_INET, SOCK_STREAM, 0);
      const sockaddr_in here = place(++address, from);
      if (from) bind(one, reinterpret_cast<const sockaddr*>(&here), sizeof here);
      connect(one, reinterpret_cast<const sockaddr*>(&there), sizeof there);
      send(one, each.data(), each.size(), MSG_NOSIGNAL);
    }
    (void)!write(0, "!", 1);
    while (true) pause();
  }

  pid_t program_ = -1;
};

// The handles by which this program holds the connections to a port of its own.
inline std::vector<int> ConnectionsAt(int port) {
  std::vector<int> open;
  for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
    const int handle = std::stoi(entry.path().filename());
    sockaddr_in own{}, other{};
    socklen_t size = sizeof own;
    const bool isOurs = getsockname(handle, reinterpret_cast<sockaddr*>(&own), &size) == 0 &&
                        own.sin_port == htons(static_cast<std::uint16_t>(port));
    if (isOurs && getpeername(handle, reinterpret_cast<sockaddr*>(&other), &size) == 0) {
      open.push_back(handle);
    }
  }
  return open;
}
