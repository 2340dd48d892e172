// proxy_usr_data.h
// Brings the records of players as the server has them: the own one for `core::Player`, of others
// what somebody asks for. It also answers data, which asks by paths, and sends the heartbeat.
//
//   game.player.Fetch({"5"}, opening.Guard([this](const auto& parts) { … }));
#pragma once

#include <vector>

#include "core/patterns/base_proxy.h"
#include "core/player/player.h"

namespace shell {

class ProxyUsrData : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::shell,
                                         core::ConstShell::proxyUsrData};
  static constexpr int HeartbeatTime = 60'000;  // ms

  // The whole record; true when there is one now.
  void RefreshUsrData(base::Callback<bool> done);

  // Parts by path, "all" for everything; a missing one is null. Inside the call when they are here
  // and nothing is being loaded. The newest ask is served first.
  using PartsCall = core::Player::Answer;
  void GetUsrDataByPathArr(const std::string& uid, std::vector<std::string> paths,
                           PartsCall callBack);

  // Fetches a part anew, in place of what is here.
  void WriteData(const std::string& path);
  // Forgets what stands there. A whole part, or the record without a path, is fetched anew instead,
  // and can be read until then.
  void DeleteData(const std::string& path = "");
  // Fetches anew all parts of the own record that are here; true when they have come.
  void Renew(base::Callback<bool> done);

  // Asks for news, now or every minute; not while the game lies in the background.
  void Heartbeat(bool first = false);
  void StartHeartbeat();
  base::Callback<> onHeartbeat;  // the server is there

  // A copy of this device's settings, for the next device.
  void SaveCookie();

  // Somebody else signs in: nothing is known any more, and what is on its way changes nothing.
  void Reset();

 private:
  enum class LoadType { Set, Refresh, Rewrite, Callback };
  struct Load : base::Task {
    std::string uid;
    base::Value paths;  // as the server writes them
    LoadType type = LoadType::Set;
    std::function<void(const base::Value& data)> done;  // null: there was none
  };
  struct Ask : base::Counted {
    std::string uid;
    std::vector<std::string> paths;
    PartsCall callBack;
    bool isCheck = false;  // what was missing has been asked for
  };

  void Add(const base::Ref<Load>& load);
  void LoadNext();
  void OnLoaded(const base::Ref<Load>& load, const base::Value& reply);
  void Apply(const Load& load, const base::Value& data);
  void ServeAsks();
  void Serve(const base::Ref<Ask>& ask);
  void Answer(const Ask& ask, const base::Value& record);
  base::Value MissingCategories(const Ask& ask) const;

  void Rewrite(const base::Value& paths, base::Callback<bool> done = {});
  void OnHeartbeat(const base::Value& reply);
  void TakeNews(const base::Value& reply);

  std::vector<base::Ref<Load>> loads_;
  base::Handle<Load> loading_;  // for this sign-in
  std::vector<base::Ref<Ask>> asks_;
  bool answering_ = false;
  base::Handle<> heartbeat_;
};

}  // namespace shell
