#include "platform/net/tcp.h"

#include <netinet/tcp.h>

#include <asio.hpp>
#include <mutex>
#include <thread>

namespace platform::net {
namespace {

constexpr std::size_t kMostUnread = 1 << 20;
constexpr std::size_t kPiece = 16 << 10;

}  // namespace

// One attempt to connect and the connection it makes, on a thread of its own: a name look-up that
// hangs then holds up neither the next attempt nor the end of the program.
class TcpClient::Link : public std::enable_shared_from_this<Link> {
 public:
  Link(TcpClient& client, std::string host, int port)
      : client_(&client), workers_(&client.time_.workers), host_(std::move(host)), port_(port) {}

  void Start() {
    std::thread([self = shared_from_this()] { self->Run(); }).detach();
  }

  // From here on nothing is told any more.
  void Cut() {
    client_ = nullptr;
    limit.Cancel();
    {
      const std::lock_guard lock(mutex_);
      workers_ = nullptr;
    }
    context_.stop();
  }

  void Send(std::string bytes) {
    asio::post(context_, [this, bytes = std::move(bytes)] {
      waiting_ += bytes;
      SendNext();
    });
  }

  void Take(base::Bytes& into) {
    const std::lock_guard lock(mutex_);
    into.Write(std::span(unread_));
    unread_.clear();
    if (std::exchange(paused_, false)) {
      asio::post(context_, [this] { Receive(); });
    }
  }

  // The main thread's.
  bool connected = false;
  std::string gathered;
  base::TimerHandle limit;

 private:
  void Run() {
    const auto open = asio::make_work_guard(context_);  // until it is cut
    asio::error_code error;
    asio::ip::tcp::resolver resolver(context_);
    const auto places = resolver.resolve(host_, std::to_string(port_), error);
    if (error) return Fail(error);
    asio::async_connect(socket_, places, [this](asio::error_code error, const auto&) {
      if (error) return Fail(error);
      socket_.set_option(asio::ip::tcp::no_delay(true), error);
      NoticeSilence();
      Tell([](TcpClient& client) {
        client.link_->connected = true;
        client.link_->limit.Cancel();
        client.onConnected();
      });
      Receive();
    });
    context_.run();
  }

  // A line that has died without a word counts as lost after half a minute, not after a quarter of
  // an hour.
  void NoticeSilence() {
    constexpr std::pair<int, int> kOptions[] = {
        {TCP_KEEPIDLE, 15}, {TCP_KEEPINTVL, 5}, {TCP_USER_TIMEOUT, 30'000}};  // s, s, ms
    asio::error_code ignored;
    socket_.set_option(asio::socket_base::keep_alive(true), ignored);
    for (const auto& [option, value] : kOptions) {
      setsockopt(socket_.native_handle(), IPPROTO_TCP, option, &value, sizeof value);
    }
  }

  void Receive() {
    socket_.async_read_some(asio::buffer(piece_), [this](asio::error_code error, std::size_t size) {
      if (error == asio::error::eof) return TellClosed();
      if (error) return Fail(error);
      if (Keep(size)) Receive();
    });
  }

  // False when enough waits and reading has to pause.
  bool Keep(std::size_t size) {
    std::unique_lock lock(mutex_);
    const bool first = unread_.empty();
    unread_.insert(unread_.end(), piece_.begin(), piece_.begin() + size);
    const bool goOn = unread_.size() < kMostUnread;
    paused_ = !goOn;
    lock.unlock();
    if (first) Tell([](TcpClient& client) { client.onData(); });
    return goOn;
  }

  void SendNext() {
    if (!sending_.empty() || waiting_.empty()) return;
    sending_.swap(waiting_);
    asio::async_write(socket_, asio::buffer(sending_), [this](asio::error_code error, std::size_t) {
      sending_.clear();
      if (!error) SendNext();  // a broken connection is told by the reading side
    });
  }

  // The other side waits for this end, too.
  void TellClosed() {
    asio::error_code ignored;
    socket_.close(ignored);
    Tell([](TcpClient& client) {
      client.link_->connected = false;
      client.onClosed();
    });
  }

  void Fail(const asio::error_code& error) {
    Tell([text = error.message()](TcpClient& client) { client.Fail(text); });
  }

  // Hands an event to the main thread, where the client may have moved on.
  void Tell(std::function<void(TcpClient&)> event) {
    const std::lock_guard lock(mutex_);
    if (!workers_) return;
    workers_->Post([self = shared_from_this(), event = std::move(event)] {
      if (self->client_) event(*self->client_);
    });
  }

  TcpClient* client_;  // the main thread's; null once cut

  std::mutex mutex_;  // for the next three
  base::Workers* workers_;
  std::vector<std::uint8_t> unread_;
  bool paused_ = false;

  // The link's own thread's.
  const std::string host_;
  const int port_;
  asio::io_context context_{1};
  asio::ip::tcp::socket socket_{context_};
  std::array<std::uint8_t, kPiece> piece_;
  std::string waiting_, sending_;
};

TcpClient::TcpClient(base::Time& time) : time_(time) {}

TcpClient::~TcpClient() { Close(); }

void TcpClient::Connect(std::string host, int port) {
  Close();
  link_ = std::make_shared<Link>(*this, std::move(host), port);
  link_->limit = time_.timers.After(kConnectMs, [this] { Fail("Time out"); });
  link_->Start();
}

void TcpClient::Close() {
  if (link_) link_->Cut();
  link_.reset();
}

void TcpClient::Fail(const std::string& text) {
  Close();
  onError(text);
}

bool TcpClient::connected() const { return link_ && link_->connected; }

bool TcpClient::Write(std::span<const std::uint8_t> bytes) {
  if (!connected()) return false;
  link_->gathered.append(bytes.begin(), bytes.end());
  return true;
}

void TcpClient::Flush() {
  if (connected() && !link_->gathered.empty()) link_->Send(std::exchange(link_->gathered, {}));
}

void TcpClient::ReadAll(base::Bytes& into) {
  if (link_) link_->Take(into);
}

}  // namespace platform::net
