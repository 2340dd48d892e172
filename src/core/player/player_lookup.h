// player_lookup.h
// Names, VIP levels and head pictures of players, by their ids. Pictures that players made
// themselves are kept on this device.
#pragma once

#include <string>
#include <vector>

#include "core/server/game_server.h"
#include "platform/storage/files.h"

namespace core {

class PlayerLookup : public base::Counted {
 public:
  static constexpr int CODE_SUCCESS = 0;
  static constexpr int CODE_GETINFOERR = 1;
  // Answers the code and a record: id -> {nickName, vipLevel, headPic, url, headBmd, …}, null on
  // failure. `nickName` is false when there is none; `headBmd` is a Bitmap.
  using CallBack = base::Callback<int, const base::Value&>;

  PlayerLookup(GameServer& server, net::CNet& net, platform::storage::Files& files,
               const Session& session, base::Scope& signedIn, const Player& player);
  ~PlayerLookup() override;

  // Kinds 1 and 2 bring head pictures, 0 and 4 none. With `isUrl` only the pictures' paths are
  // found out. The newest request is served first. 1, and no answer, without ids or a callback.
  // Whoever still waits when the player signs out hears nothing.
  int GetUsrHeadOrNickName(std::vector<std::string> uids, CallBack callBack, int type = 0,
                           bool isUrl = false);

 private:
  struct UsrInfoAskItem;
  struct UsrHeadLoader;
  using Ask = base::Ref<UsrInfoAskItem>;
  using Head = base::Ref<UsrHeadLoader>;

  void Next();
  void OnReply(const Ask& ask, const base::Value& reply);
  void End(const Ask& ask, int code);

  void LoadHead(const Head& head);
  void LoadCustomHead(const Head& head);
  void SaveHead(const Head& head, const std::string& path, const base::Value& data);
  void LoadPicture(const Head& head, const std::string& path);
  void EndHead(const Head& head);

  GameServer& server_;
  net::CNet& net_;
  platform::storage::Files& files_;
  const Session& session_;
  base::Scope& signedIn_;
  const Player& player_;
  std::vector<Ask> waiting_;
  base::Handle<UsrInfoAskItem> running_;
};

}  // namespace core
