#include "platform/net/http.h"

#include "platform/net/carrier.h"
#include "platform/net/transfer.h"

namespace platform::net {
namespace {

bool IsOnTheNet(const std::string& address) {
  return address.starts_with("http://") || address.starts_with("https://");
}

class RealHttp final : public Http {
 public:
  RealHttp(base::Time& time, storage::Files& files)
      : time_(time),
        files_(files),
        carrier_({.news = [this](const auto& wire) { Post(wire, &Transfer::OnNews); },
                  .end = [this](const auto& wire) { Post(wire, &Transfer::OnEnd); }}) {}

  ~RealHttp() override {
    while (!running_.empty()) (*running_.begin())->Cancel();
  }

  base::Handle<> Fetch(Request request, Answer answer, Progress progress) override {
    const bool net = IsOnTheNet(request.address);
    const auto wire = std::make_shared<Wire>(std::move(request));
    const auto job = std::make_shared<base::Handle<>>();  // of reading a file
    const auto drop = [this, net, job, wire = std::weak_ptr(wire)] {
      if (net) carrier_.Drop(wire.lock());
      job->Cancel();
    };
    const auto transfer = base::MakeRef<Transfer>(time_, running_, wire, std::move(answer),
                                                  std::move(progress), drop);
    running_.insert(transfer);
    if (net) {
      carrier_.Start(wire);
    } else {
      *job = ReadFile(*transfer, wire);
    }
    return base::Ref<base::Task>(transfer);
  }

 private:
  // Hands a report of the network thread to the transfer, if somebody still waits.
  void Post(std::shared_ptr<Wire> wire, void (Transfer::*report)()) {
    time_.workers.Post([wire, report] {
      if (wire->transfer) (wire->transfer->*report)();
    });
  }

  // A relative path names a shipped file.
  base::Handle<> ReadFile(Transfer& transfer, const std::shared_ptr<Wire>& wire) {
    const std::string& path = wire->request.address;
    const std::string address = path.starts_with("file:") ? path : files_.application().Url(path);
    const bool fits = files_.Size(address) <= static_cast<std::uint64_t>(wire->request.maxBytes);
    const char* trouble = fits ? "the file cannot be read" : "the file is too large";
    return files_.ReadAsync(fits ? address : "",
                            {&transfer, [=, &transfer](auto bytes) {
                               if (!bytes) return transfer.End({.error = trouble});
                               wire->received = wire->total =
                                   static_cast<std::int64_t>(bytes->size());
                               transfer.End({.ok = true, .bytes = std::move(bytes)});
                             }});
  }

  base::Time& time_;
  storage::Files& files_;
  Transfer::Set running_;
  Carrier carrier_;
};

}  // namespace

std::unique_ptr<Http> OpenHttp(base::Time& time, storage::Files& files) {
  return std::make_unique<RealHttp>(time, files);
}

}  // namespace platform::net
