// proxy_usr_data.h
// The records of players as the server has them: asked for once, kept here, and changed by what the
// server sends along with its replies. Whoever asks gets the living parts of the own record; "shell"
// + "change" and "delete" tell of each path that is another one since.
//
//   game.GetUsrData({"2.props", "0.money"}, {this, &Bag::OnRecord});
#pragma once

#include <map>
#include <vector>

#include "core/patterns/base_proxy.h"

namespace shell {

class ProxyUsrData : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr int HeartbeatTime = 60'000;  // ms

  // The whole record; true when there is one now.
  void RefreshUsrData(base::Callback<bool> done);

  // Parts by path, "all" for everything; a missing one is null. Inside the call when they are here
  // and nothing is being loaded. The newest ask is served first. `callBack` hears the list of paths
  // and that of the values.
  void GetUsrDataByPathArr(const std::string& uid, const base::Value& pathArr,
                           const base::Value& callBack);

  // "2|props.p1.num|7": the server's changes of a record.
  void UpdataArr(const std::string& uid, const base::Value& updates);
  // Fetches a part anew, in place of what is here.
  void WriteData(const std::string& path);
  // Forgets a part, or the whole record.
  void DeleteData(const std::string& path = "");

  // Asks for news, now or every minute; not while the game lies in the background.
  void Heartbeat(bool first = false);
  void StartHeartbeat();

  // A copy of this device's settings, for the next device.
  void SaveCookie();

  // Somebody else signs in: nothing is known any more, and what is on its way changes nothing.
  void Reset();

 private:
  enum class LoadType { Set, Refresh, Rewrite, Callback };
  struct Load : base::Counted {
    std::string uid;
    base::Value paths;  // as the server writes them
    LoadType type = LoadType::Set;
    std::function<void(const base::Value& data)> done;  // null: there was none
    int signIn = 0;
  };
  struct Ask : base::Counted {
    std::string uid;
    base::Value paths, callBack;
    bool isCheck = false;  // what was missing has been asked for
  };

  void Add(const base::Ref<Load>& load);
  void LoadNext();
  void OnLoaded(const base::Ref<Load>& load, const base::Value& reply);
  void Apply(const Load& load, const base::Value& data);
  void ServeAsks();
  void Serve(const base::Ref<Ask>& ask);
  void Answer(const Ask& ask, const base::Value& record);
  const base::Value& record(const std::string& uid) const;  // none when nothing is known
  base::Value MissingCategories(const Ask& ask) const;

  // The listeners hear of it, and the bag's badge.
  void Tell(std::string_view notice, const base::Value& paths);
  void CountItems(bool quietly);
  void OnHeartbeat(const base::Value& reply);

  struct Count {
    double now = 0, before = 0;
  };
  std::map<std::string, base::Value> records_;  // by uid
  std::vector<base::Ref<Load>> loads_;
  base::Ref<Load> loading_;
  std::vector<base::Ref<Ask>> asks_;
  bool answering_ = false;
  int signIn_ = 0;  // counts them
  std::string heartbeat_;
  std::map<std::string, Count> items_;  // of the bag, by id
};

}  // namespace shell
