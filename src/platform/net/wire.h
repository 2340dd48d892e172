// wire.h
// What the network thread and the main thread share of one HTTP transfer.
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/net/http.h"

namespace platform::net {

class Transfer;

struct Wire {
  const Request request;

  // Written by the network thread, read by both.
  std::atomic<std::int64_t> received = 0;
  std::atomic<std::int64_t> total = 0;  // 0 while unknown
  std::atomic<bool> told = false;       // news of more bytes are on their way to the main thread

  // The network thread's until it has told the end.
  std::vector<std::uint8_t> body;
  int status = 0;
  std::string error;

  // The main thread's; null when nobody waits any more.
  Transfer* transfer = nullptr;
};

}  // namespace platform::net
