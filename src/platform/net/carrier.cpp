#include "platform/net/carrier.h"

#include <curl/curl.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include <csignal>

#include "base/text/text.h"

namespace platform::net {
namespace {

constexpr long kMostRedirects = 5;
constexpr int kLongestNapMs = 60'000;  // orders and bytes wake the thread earlier

std::string FormText(const Request& request) {
  std::string text;
  for (const auto& [name, value] : request.form) {
    if (!text.empty()) text += '&';
    text += base::EscapeForm(name) + '=' + base::EscapeForm(value);
  }
  return text;
}

// Names of files may have blanks and Chinese signs; what is escaped already stays as it is.
std::string AddressOf(const Request& request) {
  std::string address;
  for (const char sign : request.address) {
    const bool plain = sign > ' ' && sign < 0x7f;
    address += plain ? std::string(1, sign) : base::EscapeForm({&sign, 1});
  }
  if (request.method == Method::Post || request.form.empty()) return address;
  const char mark = address.find('?') == std::string::npos ? '?' : '&';
  return address + mark + FormText(request);
}

bool IsThisDevice(const std::string& address) {
  const std::string host = address.substr(address.find("://") + 3);
  return host.starts_with("127.") || host.starts_with("localhost");
}

std::string PartOf(const char* address, CURLUPart part) {
  CURLU* url = curl_url();
  char* text = nullptr;
  curl_url_set(url, CURLUPART_URL, address, 0);
  curl_url_get(url, part, &text, CURLU_DEFAULT_PORT);
  const std::string result = text ? text : "";
  curl_free(text);
  curl_url_cleanup(url);
  return base::ToLower(result);
}

bool IsSafe(const char* address) { return PartOf(address, CURLUPART_SCHEME) == "https"; }

// On this device another port is another program.
bool AreOneServer(const char* one, const char* other) {
  constexpr CURLUPart kParts[] = {CURLUPART_SCHEME, CURLUPART_HOST, CURLUPART_PORT};
  return std::all_of(std::begin(kParts), std::end(kParts),
                     [&](CURLUPart part) { return PartOf(one, part) == PartOf(other, part); });
}

}  // namespace

// One transfer in the library's hands.
class Carrier::Load {
 public:
  Load(void* multi, std::shared_ptr<Wire> wire, const Reports& reports)
      : wire_(std::move(wire)), reports_(reports), multi_(multi), easy_(curl_easy_init()) {
    Set(CURLOPT_PRIVATE, this);
    const std::string address = AddressOf(wire_->request);
    Set(CURLOPT_URL, address.c_str());
    Set(CURLOPT_PROTOCOLS_STR, "http,https");
    // Whoever asks by https is not sent on to where anybody on the way could answer.
    Set(CURLOPT_REDIR_PROTOCOLS_STR, IsSafe(address.c_str()) ? "https" : "http,https");
    Set(CURLOPT_FOLLOWLOCATION, posts_ ? 0L : 1L);  // see `Follow`
    Set(CURLOPT_MAXREDIRS, kMostRedirects);
    Set(CURLOPT_NOSIGNAL, 1L);
    Set(CURLOPT_QUICK_EXIT, 1L);  // a dropped name look-up ends by itself and holds up nobody
    Set(CURLOPT_ERRORBUFFER, trouble_);
    Set(CURLOPT_ACCEPT_ENCODING, "identity");  // what comes packed all the same is unpacked
    Set(CURLOPT_WRITEFUNCTION, &Load::OnBytes);
    Set(CURLOPT_WRITEDATA, this);
    Set(CURLOPT_CLOSESOCKETFUNCTION, &Load::Close);
    if (IsThisDevice(wire_->request.address)) Set(CURLOPT_PROXY, "");
    if (posts_) PreparePost();
    curl_multi_add_handle(multi_, easy_);
  }
  ~Load() {
    curl_multi_remove_handle(multi_, easy_);
    curl_easy_cleanup(easy_);
    curl_slist_free_all(headers_);
  }
  Load(const Load&) = delete;
  Load& operator=(const Load&) = delete;

  const std::shared_ptr<Wire>& wire() const { return wire_; }

  // Sends what was posted on its way again when the server says so: the form itself only to the
  // same server, for there may be a password in it. Elsewhere there can only be a page to get.
  bool Follow() {
    const char *here = nullptr, *next = nullptr;
    curl_easy_getinfo(easy_, CURLINFO_EFFECTIVE_URL, &here);
    curl_easy_getinfo(easy_, CURLINFO_REDIRECT_URL, &next);
    if (!posts_ || !next || ++redirects_ > kMostRedirects) return false;
    if (IsSafe(here) && !IsSafe(next)) return false;
    posts_ = status() == 307 || status() == 308;
    if (posts_ && !AreOneServer(here, next)) return false;
    const std::string address = next;  // it goes with the old transfer
    curl_multi_remove_handle(multi_, easy_);
    Set(CURLOPT_URL, address.c_str());
    if (!posts_) {
      Set(CURLOPT_HTTPGET, 1L);
      Set(CURLOPT_HTTPHEADER, nullptr);
      Set(CURLOPT_FOLLOWLOCATION, 1L);
    }
    sent_ = 0;
    curl_multi_add_handle(multi_, easy_);
    return true;
  }

  void End(CURLcode result) {
    const long status = this->status();
    wire_->status = static_cast<int>(status);
    if (result != CURLE_OK) {
      wire_->error = tooLarge_   ? "the answer is too large"
                     : *trouble_ ? trouble_
                                 : curl_easy_strerror(result);
    } else if (status < 200 || status > 299) {
      wire_->error = "status " + std::to_string(status);
    }
    reports_.end(wire_);
  }

 private:
  long status() const {
    long status = 0;
    curl_easy_getinfo(easy_, CURLINFO_RESPONSE_CODE, &status);
    return status;
  }
  template <class T>
  void Set(CURLoption option, T value) {
    curl_easy_setopt(easy_, option, value);
  }

  void PreparePost() {
    const Request& request = wire_->request;
    const bool form = !request.form.empty();
    post_ = form ? FormText(request) : request.body;
    const std::string type = form ? "application/x-www-form-urlencoded" : request.contentType;
    headers_ = curl_slist_append(headers_, ("Content-Type: " + type).c_str());
    headers_ = curl_slist_append(headers_, "Expect:");  // no second of waiting before a long body
    Set(CURLOPT_HTTPHEADER, headers_);
    // One that carries several calls at once would stay open when this one is given up: see
    // `Close`.
    Set(CURLOPT_HTTP_VERSION, CURL_HTTP_VERSION_1_1);
    Set(CURLOPT_POST, 1L);
    Set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(post_.size()));
    Set(CURLOPT_READFUNCTION, &Load::OnSend);
    Set(CURLOPT_READDATA, this);
    Set(CURLOPT_SEEKFUNCTION, &Load::OnSendAgain);
  }

  static std::size_t OnBytes(char* data, std::size_t, std::size_t count, void* load) {
    return static_cast<Load*>(load)->Take({data, count});
  }

  std::size_t Take(std::string_view bytes) {
    if (status() / 100 == 3) return bytes.size();  // nobody reads why something has moved
    Wire& wire = *wire_;
    curl_off_t total = 0;
    curl_easy_getinfo(easy_, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &total);
    const std::int64_t received = wire.body.size() + bytes.size();
    tooLarge_ = std::max<std::int64_t>(received, total) > wire.request.maxBytes;
    if (tooLarge_) return 0;  // ends the transfer

    if (wire.body.empty() && total > 0) wire.body.reserve(static_cast<std::size_t>(total));
    wire.body.insert(wire.body.end(), bytes.begin(), bytes.end());
    wire.total = received > total ? 0 : total;  // of a packed answer only the packed size is known
    wire.received = received;
    if (!wire.told.exchange(true)) reports_.news(wire_);
    return bytes.size();
  }

  static std::size_t OnSend(char* into, std::size_t, std::size_t room, void* pointer) {
    auto* load = static_cast<Load*>(pointer);
    const std::size_t count = load->post_.copy(into, room, load->sent_);
    load->sent_ += count;
    return count;
  }

  // The library would post again when a kept connection dies before the answer. The server may have
  // acted on it.
  static int OnSendAgain(void*, curl_off_t, int) { return CURL_SEEKFUNC_FAIL; }

  // What was given up in a tunnel stays there. The system would go on sending it after the end of
  // the connection, and the server would act on it when the player has long asked again.
  static int Close(void*, curl_socket_t connection) {
    int underWay = 0;
    const linger atOnce{.l_onoff = 1, .l_linger = 0};
    ioctl(connection, TIOCOUTQ, &underWay);
    if (underWay > 0) setsockopt(connection, SOL_SOCKET, SO_LINGER, &atOnce, sizeof(atOnce));
    return close(connection);
  }

  const std::shared_ptr<Wire> wire_;
  const Reports& reports_;
  void* const multi_;
  CURL* const easy_;
  curl_slist* headers_ = nullptr;
  bool posts_ = wire_->request.method == Method::Post;
  std::string post_;
  std::size_t sent_ = 0;
  int redirects_ = 0;
  bool tooLarge_ = false;
  char trouble_[CURL_ERROR_SIZE] = "";
};

Carrier::Carrier(Reports reports) : reports_(std::move(reports)) {
  static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
  std::signal(SIGPIPE, SIG_IGN);  // who writes to a connection that has ended reads an error
  multi_ = ready == CURLE_OK ? curl_multi_init() : nullptr;
  if (!multi_) throw std::runtime_error("the network library does not start");
  thread_ = std::thread([this] { Run(); });
}

Carrier::~Carrier() {
  {
    const std::lock_guard lock(mutex_);
    leaving_ = true;
  }
  curl_multi_wakeup(multi_);
  thread_.join();
  curl_multi_cleanup(multi_);
}

void Carrier::Start(std::shared_ptr<Wire> wire) { Order(starts_, std::move(wire)); }
void Carrier::Drop(std::shared_ptr<Wire> wire) { Order(drops_, std::move(wire)); }

void Carrier::Order(Wires& orders, std::shared_ptr<Wire> wire) {
  {
    const std::lock_guard lock(mutex_);
    orders.push_back(std::move(wire));
  }
  curl_multi_wakeup(multi_);
}

void Carrier::Run() {
  while (TakeOrders()) {
    int running = 0;
    curl_multi_perform(multi_, &running);
    ReportEnds();
    curl_multi_poll(multi_, nullptr, 0, kLongestNapMs, nullptr);
  }
  loads_.clear();
}

// False when it is time to leave.
bool Carrier::TakeOrders() {
  Wires starts, drops;
  {
    const std::lock_guard lock(mutex_);
    if (leaving_) return false;
    starts.swap(starts_);
    drops.swap(drops_);
  }
  for (auto& wire : starts) {
    loads_.push_back(std::make_unique<Load>(multi_, std::move(wire), reports_));
  }
  std::erase_if(loads_, [&](const auto& load) {
    return std::find(drops.begin(), drops.end(), load->wire()) != drops.end();
  });
  return true;
}

void Carrier::ReportEnds() {
  int left = 0;
  while (const CURLMsg* message = curl_multi_info_read(multi_, &left)) {
    if (message->msg != CURLMSG_DONE) continue;
    const CURLcode result = message->data.result;
    Load* ended = nullptr;
    curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &ended);
    if (result == CURLE_OK && ended->Follow()) continue;
    ended->End(result);
    std::erase_if(loads_, [&](const auto& load) { return load.get() == ended; });
  }
}

}  // namespace platform::net
