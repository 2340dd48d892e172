// stream.h
// The one connection to the chat's server. It signs the player in, again after each loss, and tells
// what it hears as `StreamEvent`s. Nothing waits in it: what cannot be sent now is refused.
//
//   stream.Listen(StreamEvent::WORLDCHANNEL, {this, &Adapter::OnRecieve});
//   stream.Init({.uid = "1024", .name = "糖葫芦", .configURL = server->socketURL});
//   if (!stream.SocketMessage(text, protocol::PACKAGECODE_WORLD)) …  // not connected
#pragma once

#include <optional>

#include "base/numbers/random.h"
#include "base/time/time.h"
#include "platform/net/http.h"
#include "protocol/chat.h"
#include "protocol/frames.h"
#include "shell/slots.h"
#include "social/chat/stream_event.h"

namespace social {

class Stream : public base::Dispatcher {
 public:
  static constexpr double SOCKETHEARTTIME = 180'000;  // ms between two heartbeats

  Stream(base::Time& time, platform::net::Http& http, base::Random random);
  ~Stream() override;

  // Anew: drops the connection and asks `configURL` where the server is.
  void Init(const shell::ChatPlayer& player);
  // True when that is known. Asks again when no answer came, as does whoever wants to send.
  bool Find();
  // From now on another name or guild; `login`: the server is told at once.
  bool ResetAccount(const std::string& uid, const std::string& name,
                    const std::string& groupID = "", bool login = true,
                    const std::string& session = "");
  void Release();  // tells nobody
  void Close();    // the connection alone; it is made again at the next heartbeat
  bool IsActive() const;

  // True when it was handed to the connection. While there is none, it is made again.
  // `code`: PACKAGECODE_WORLD, _GROUP, or _PERSON with the other player's uid.
  bool SocketMessage(const std::string& text, protocol::ChatCode code,
                     const std::string& target = "");
  bool SetUserVip(int level);
  bool EnterGroup(const std::string& groupID = "");
  bool LeaveGroup();
  bool LoadURL(const std::string& url, const std::string& data = "");

  // Players who see each other walk.
  struct Way {
    float posX, posY, posZ, targetX, targetY, targetZ;
  };
  bool MapSendMove(const Way& way);
  bool MapSendAddPlayer(const std::string& text, const Way& way);
  bool MapSendDelPlayer();
  bool MapSendBodyChange(const std::string& bodyID);
  bool MapSendLevelChange(int level);
  bool MapSendPlayAction(const std::string& actionID, float angle);
  bool MapSendSpeedChange(float speed);

 private:
  class Link;
  struct Reconnecting {
    double delay;      // ms before each attempt
    int attempts = 0;  // so far, those made at once not counted
    base::TimerHandle next = {};
  };

  void OnConfig(const platform::net::Response& response);
  void OnConnected();
  void OnData();
  void OnClosed();
  void OnError();
  void Reconnect(bool atOnce);
  void Wait();
  void Connect();
  void Receive(const protocol::Frame& frame);

  // Writes a payload and sends it with this code.
  template <class Write>
  bool SendWith(protocol::ChatCode code, Write write);
  bool SendCounted(protocol::ChatCode code, const base::Ref<base::Bytes>& payload = {});
  bool SocketLogin();
  bool SocketSend(const protocol::Frame& frame, bool atOnce = false);

  base::Time& time_;
  platform::net::Http& http_;
  base::Random random_;
  std::string userID_, userName_, userGroupID_, userSession_, userProof_;
  std::string configURL_;  // "": nobody is signed in
  bool isFirst_ = false;  // no login yet since `Init`
  base::Handle<> config_;
  base::Ref<Link> link_;  // to the server, connected or not; missing until it is known where it is
  base::TimerHandle heart_;
  base::Handle<> rest_;  // of what has come, in the next frame
  std::optional<Reconnecting> reconnecting_;
  bool socketNoReconnect_ = false;  // signed in elsewhere
};

}  // namespace social
