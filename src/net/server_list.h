// server_list.h
// The game servers, the one selected for this run, and the line (base address) on which it answers.
//
//   servers.refreshList([&](bool ok) {
//     if (ok) servers.SetSltServer(servers.GetDefaultServer());
//   });
//   servers.SltLine(signIn);
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "base/events/callback.h"
#include "base/life/ref.h"
#include "base/numbers/random.h"
#include "net/files/cookie.h"
#include "net/loads/cnet.h"

namespace net {

struct ServerItem : base::Counted {
  std::string name;
  std::string code;
  int cutinto = 0;                        // badge: 0 recommended, 1 new, 2 hot
  std::vector<std::string> idArr;         // the first is sent with every sign-in
  std::array<std::string, 3> domainList;  // its lines, best first; each ends in "/"
  std::string getSessionUrl;              // the sign-in service
  std::string socketURL;                  // where the chat server's address stands
  std::string msgbox;
  std::string sltLine;  // the line that answered; "" until `SltLine` has found one

  const std::string& id() const;  // the first id, or ""
};

class ServerList : public base::Counted {
 public:
  using Server = base::Ref<ServerItem>;
  using Done = base::Callback<bool>;

  ServerList(CNet& net, platform::storage::Files& files, const Cookie& cookie, base::Random random);

  // The addresses that serve the list, tried in order. An empty list is ignored.
  void SetUrlArr(std::vector<std::string> mirrors);

  // Fetches the list, else takes the kept one; false when there is none. The selected server stays
  // selected when the new list has its id, and its line is to be found again.
  void refreshList(Done callback);
  const std::vector<Server>& list() const { return list_; }
  Server GetServerById(std::string_view id) const;
  // That of the last sign-in, else one of those with the best badge; none when the list is empty.
  Server GetDefaultServer();
  // Ask this of every address in the list before a password goes there.
  bool MayHearPasswords(std::string_view address) const;

  void SetSltServer(Server server, bool usrSlt = true);
  const Server& sltServer() const { return sltServer_; }
  bool usrSlt() const { return usrSlt_; }  // the player picked it

  // Finds the first line of the selected server that answers; game-server calls go there from then
  // on. False when none does or no server is selected.
  void SltLine(Done callback);

 private:
  void TryMirror(std::size_t mirror);
  bool refresh(const base::Value& data, const std::string& source);
  void TryLine(std::size_t line);
  std::string FreshUrl(const std::string& url);

  CNet& net_;
  platform::storage::Files& files_;
  const Cookie& cookie_;
  base::Random random_;
  std::vector<std::string> urlArr_;
  static constexpr char kLocalUrl[] = "res/cfg/serverList.cfg";
  std::vector<Server> list_;
  std::string source_;  // of the list
  Server sltServer_;
  bool usrSlt_ = false;
  std::vector<Done> refreshing_;  // who waits for the list
  std::vector<Done> probing_;     // who waits for a line
  Server probed_;                 // whose lines are being tried
};

}  // namespace net
