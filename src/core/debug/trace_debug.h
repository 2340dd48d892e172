// trace_debug.h
// Sends lines to a developer's machine, so that the steps of a start and of a fight can be followed
// live. A line that cannot be sent is dropped, and nobody is told.
//
//   trace.Print("[Map] 42");   // arrives as "1767225600000 [Map] 42 \n"
#pragma once

#include <functional>
#include <string>

#include "platform/net/tcp.h"

namespace core {

class TraceDebug : public base::Counted {
 public:
  // Of this build; empty: no lines are sent.
  static constexpr const char* kHost = "";
  static constexpr int kPort = 9999;

  explicit TraceDebug(base::Time& time, std::string host = kHost, int port = kPort);

  void Print(const std::string& line);
  // Reads along; the showroom prints on the terminal.
  std::function<void(const std::string& line)> reader;

 private:
  void Send();
  void End();

  base::Time& time_;
  const std::string host_;
  const int port_;
  platform::net::TcpClient socket_;
  enum { kNew, kConnecting, kConnected, kEnded } state_;
  std::string pending_;
};

}  // namespace core
