// carrier.h
// The network thread: it carries all HTTP transfers side by side.
#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <thread>
#include <vector>

#include "platform/net/wire.h"

namespace platform::net {

class Carrier {
 public:
  // Both are called on the network thread.
  struct Reports {
    std::function<void(const std::shared_ptr<Wire>&)> news;  // more bytes have come
    std::function<void(const std::shared_ptr<Wire>&)> end;   // once, with success or failure
  };

  explicit Carrier(Reports reports);
  // Drops what is under way.
  ~Carrier();

  void Start(std::shared_ptr<Wire> wire);
  // Its end may still be reported when it came first.
  void Drop(std::shared_ptr<Wire> wire);

 private:
  class Load;
  using Wires = std::vector<std::shared_ptr<Wire>>;

  void Order(Wires& orders, std::shared_ptr<Wire> wire);
  void Run();
  bool TakeOrders();
  void ReportEnds();

  const Reports reports_;
  void* multi_;                               // the library's handle for all transfers
  std::vector<std::unique_ptr<Load>> loads_;  // the network thread's

  std::mutex mutex_;
  Wires starts_;
  Wires drops_;
  bool leaving_ = false;
  std::thread thread_;
};

}  // namespace platform::net
