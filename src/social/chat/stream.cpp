#include "social/chat/stream.h"

#include "base/codec/xml.h"
#include "base/text/text.h"
#include "platform/net/tcp.h"
#include "social/chat/stream_words.h"

namespace social {

using namespace protocol;
using base::Bytes;

// The server's place, and the connection that is made to it again and again.
class Stream::Link : public base::Counted {
 public:
  Link(base::Time& time, const base::XmlNode& config) : tcp(time) {
    const auto text = [&](const char* name) {
      const base::XmlNode* child = config.child(name);
      return child ? child->text : "";
    };
    domain = base::Trim(text("domain"));
    port = base::Value(text("port")).toInt();
    head = base::ReplaceAll(text("tgwhead"), "\\r\\n", "\r\n");
  }

  platform::net::TcpClient tcp;
  std::string domain;
  int port;
  std::string head;  // said before anything else
  FrameCutter received;
  Bytes frame;              // that is being sent
  std::uint32_t count = 0;  // of frames sent
};

Stream::Stream(base::Time& time, platform::net::Http& http, base::Random random)
    : time_(time), http_(http), random_(random) {}

Stream::~Stream() { Release(); }

// ---- The connection

void Stream::Init(const shell::ChatPlayer& player) {
  Release();
  isFirst_ = true;
  userProof_ = player.proof;
  ResetAccount(player.uid, player.name, player.groupID, false, "0");
  configURL_ = player.configURL;
  Find();
}

bool Stream::Find() {
  constexpr std::int64_t kLongestConfig = 64 << 10;
  if (!link_ && !config_.active() && !configURL_.empty()) {
    config_ = http_.Fetch({.address = configURL_ + "?" + base::NumberToText(random_.next()),
                           .maxBytes = kLongestConfig},
                          {this, &Stream::OnConfig});
  }
  return bool(link_);
}

void Stream::OnConfig(const platform::net::Response& response) {
  const auto config = response.ok ? base::ParseXml(response.bytes->view()) : std::nullopt;
  if (!config) return;
  link_ = base::MakeRef<Link>(time_, *config);
  link_->tcp.onConnected = {this, &Stream::OnConnected};
  link_->tcp.onData = {this, &Stream::OnData};
  link_->tcp.onClosed = {this, &Stream::OnClosed};
  link_->tcp.onError = {this, [this](const std::string&) { OnError(); }};
  socketNoReconnect_ = false;
  heart_ = time_.timers.Every(SOCKETHEARTTIME, {this, [this] { SendCounted(PACKAGECODE_HEART); }});
  Connect();
}

void Stream::Release() {
  if (reconnecting_) reconnecting_->next.Cancel();
  reconnecting_.reset();
  config_.Cancel();
  configURL_.clear();
  rest_.Cancel();
  heart_.Cancel();
  Close();
  link_.reset();
}

void Stream::Close() {
  if (link_) link_->tcp.Close();
}

bool Stream::IsActive() const { return link_ && link_->tcp.connected(); }

void Stream::OnConnected() {
  if (reconnecting_) reconnecting_->next.Cancel();
  reconnecting_.reset();
  link_->received.Clear();
  link_->tcp.Write(Bytes(link_->head).span());
  SocketLogin();
  link_->tcp.Flush();  // the head alone, when nobody can be signed in
}

void Stream::OnClosed() {
  StreamEvent closed(StreamEvent::CONNECTCLOSE);
  Dispatch(closed);
  Reconnect(false);
}

// A few attempts, and then no more until something is to be sent.
void Stream::OnError() {
  constexpr int kMostAttempts = 4;
  if (socketNoReconnect_) return;
  if (!reconnecting_) return Reconnect(false);
  if (reconnecting_->attempts < kMostAttempts) return Wait();
  reconnecting_.reset();
}

void Stream::Reconnect(bool atOnce) {
  constexpr int kLeastDelay = 10'000, kSpread = 10'000;  // ms
  if (socketNoReconnect_ || !link_) return;
  const bool begins = !reconnecting_;
  if (begins) reconnecting_ = {.delay = double(kLeastDelay + random_.below(kSpread))};
  if (atOnce) {
    Connect();
  } else if (begins) {
    Wait();
  }
}

void Stream::Wait() {
  if (reconnecting_->next.active()) return;
  reconnecting_->next = time_.timers.After(reconnecting_->delay, {this, [this] {
                                                                    ++reconnecting_->attempts;
                                                                    Connect();
                                                                  }});
}

void Stream::Connect() {
  if (reconnecting_) reconnecting_->next.Cancel();
  if (!socketNoReconnect_) link_->tcp.Connect(link_->domain, link_->port);
}

// ---- Hearing

// Who listens may start or release the stream meanwhile. A flood has its share of each frame; what
// is not heard by then waits for the next one, and its speaker has to wait, too.
void Stream::OnData() {
  constexpr double kShare = 5;  // ms
  if (rest_.active()) return;
  const base::Ref<Link> link = link_;
  const double until = time_.clock.now() + kShare;
  bool hasRead = false;
  while (link == link_) {
    if (time_.clock.now() > until) {
      rest_ = time_.frames.AfterFrames(0, {this, [this] {
                                             rest_ = {};
                                             OnData();
                                           }});
      return;
    }
    if (const auto frame = link->received.Next()) {
      Receive(*frame);
    } else if (std::exchange(hasRead, true)) {
      break;
    } else {
      link->tcp.ReadAll(link->received.Room());
    }
  }
  if (link != link_ || !link->received.tooLong()) return;
  Close();
  OnClosed();
}

void Stream::Receive(const Frame& frame) {
  const auto event = ReadEvent(frame);
  if (!event) return;
  if (frame.code == PACKAGECODE_RELOGIN) socketNoReconnect_ = true;
  Dispatch(*event);
}

// ---- Speaking

bool Stream::ResetAccount(const std::string& uid, const std::string& name,
                          const std::string& groupID, bool login, const std::string& session) {
  userID_ = uid;
  userName_ = name;
  userGroupID_ = groupID;
  userSession_ = session;
  return !login || SocketLogin();
}

bool Stream::SocketLogin() {
  if (!Find() || userID_.empty() || userName_.empty()) return false;
  const auto payload = base::MakeRef<Bytes>();
  for (const auto* text : {&userGroupID_, &userID_, &userName_, &userSession_}) {
    WriteText(*payload, *text);
  }
  payload->Write(LoginCheck(userID_, userName_, userProof_));
  payload->WriteU8(0);
  const std::uint32_t number = ++link_->count;
  ++link_->count;
  const std::uint32_t again = std::exchange(isFirst_, false) ? 0 : kAgain;
  return SocketSend({.packageID = number | again, .code = PACKAGECODE_LOGIN, .payload = payload},
                    true);
}

bool Stream::SendCounted(ChatCode code, const base::Ref<Bytes>& payload) {
  if (!Find()) return false;
  return SocketSend({.packageID = link_->count++, .code = code, .payload = payload});
}

bool Stream::SocketSend(const Frame& frame, bool atOnce) {
  if (!Find()) return false;
  Frame stamped = frame;
  stamped.seconds = static_cast<std::int32_t>(time_.clock.epochMs() / 1000);
  if (!BuildFrame(link_->frame, stamped)) return false;
  if (!IsActive()) {
    Reconnect(atOnce);
    return false;
  }
  link_->tcp.Write(link_->frame.span());
  link_->tcp.Flush();
  return true;
}

template <class Write>
bool Stream::SendWith(ChatCode code, Write write) {
  const auto payload = base::MakeRef<Bytes>();
  write(*payload);
  return SocketSend({.code = code, .payload = payload});
}

bool Stream::SocketMessage(const std::string& text, ChatCode code, const std::string& target) {
  const bool isPrivate = code == PACKAGECODE_PERSON;
  if (text.empty() || (isPrivate && target.empty())) return false;
  const auto payload = base::MakeRef<Bytes>();
  if (isPrivate) WriteText(*payload, target);
  WriteText(*payload, text);
  return SendCounted(code, payload);
}

bool Stream::SetUserVip(int level) {
  const auto payload = base::MakeRef<Bytes>();
  payload->WriteU8(static_cast<std::uint8_t>(level));
  return SendCounted(PACKAGECODE_SETVIPS, payload);
}

bool Stream::EnterGroup(const std::string& groupID) {
  return SendWith(PACKAGECODE_ENTERGROUP, [&](Bytes& to) { WriteText(to, groupID); });
}

bool Stream::LeaveGroup() {
  return SendWith(PACKAGECODE_LEAVEGROUP, [](Bytes&) {});
}

bool Stream::LoadURL(const std::string& url, const std::string& data) {
  if (url.empty()) return false;
  return SendWith(PACKAGECODE_URL, [&](Bytes& to) {
    WriteText(to, url);
    WriteText(to, data);
  });
}

namespace {

void WriteWay(Bytes& to, const Stream::Way& way) {
  for (const float part : {way.posX, way.posY, way.posZ, way.targetX, way.targetY, way.targetZ}) {
    to.WriteF32(part);
  }
}

}  // namespace

bool Stream::MapSendMove(const Way& way) {
  return SendWith(PACKAGECODE_MOVE, [&](Bytes& to) { WriteWay(to, way); });
}

bool Stream::MapSendAddPlayer(const std::string& text, const Way& way) {
  return SendWith(PACKAGECODE_ADDPLAYER, [&](Bytes& to) {
    WriteText(to, text);
    WriteWay(to, way);
  });
}

bool Stream::MapSendDelPlayer() {
  return SendWith(PACKAGECODE_DELPLAYER, [](Bytes&) {});
}

bool Stream::MapSendBodyChange(const std::string& bodyID) {
  return SendWith(PACKAGECODE_BODYCHANGE, [&](Bytes& to) { WriteText(to, bodyID); });
}

bool Stream::MapSendLevelChange(int level) {
  return SendWith(PACKAGECODE_LEVELCHANGE,
                  [&](Bytes& to) { to.WriteU8(static_cast<std::uint8_t>(level)); });
}

bool Stream::MapSendPlayAction(const std::string& actionID, float angle) {
  return SendWith(PACKAGECODE_PLAYACTION, [&](Bytes& to) {
    WriteText(to, actionID);
    to.WriteF32(angle);
  });
}

bool Stream::MapSendSpeedChange(float speed) {
  return SendWith(PACKAGECODE_SPEEDCHANGE, [&](Bytes& to) { to.WriteF32(speed); });
}

}  // namespace social
