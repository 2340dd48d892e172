// player.h
// A player without a screen, who reaches a game server the way the program does: list, line,
// account, signed calls, pictures and packs. Each call waits for its end.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "net/packs/web_res_loader.h"
#include "net/server_list.h"
#include "platform/draw2d/texture/bitmap.h"
#include "protocol/request.h"

namespace journey {

class Player {
 public:
  // Lets time pass until `done`; false when that never comes.
  using Wait = std::function<bool(const std::function<bool()>& done)>;

  Player(base::Time& time, Wait wait, platform::storage::Files::Places places);

  // From the first mirror that has the list to the first line that answers.
  bool FindServer(std::vector<std::string> mirrors);

  // The replies of the server; null when there is none that can be read, and then `trouble` tells
  // why. Without an account the player is a guest.
  base::Value Register(const std::string& account, const std::string& password);
  base::Value SignIn(const std::string& account = "", const std::string& password = "");
  base::Value Call(protocol::Request request, const base::Value& payload);
  // A configuration table by name; none when the server has none.
  base::Value Table(const std::string& name);

  // None when the address holds no picture.
  base::Ref<platform::draw2d::Bitmap> LoadPicture(const std::string& address);
  // Makes the files present; false when a pack could not be had.
  bool LoadFiles(const std::vector<std::string>& names);

  const std::string& trouble() const { return trouble_; }  // of the last call
  int requests() const { return requests_; }               // begun so far
  const net::ServerItem& server() const { return *servers.sltServer(); }

  platform::storage::Files files;

 private:
  using Form = std::vector<std::pair<std::string, std::string>>;
  base::Value Post(const std::string& address, Form form, unsigned style);

  Wait wait_;
  platform::storage::RecordStore store_;
  platform::storage::SecretStore secrets_;
  std::unique_ptr<platform::net::Http> http_;
  net::PackResLoad packLoad_;
  std::string uid_, mark_, trouble_;
  int requests_ = 0;
  base::Random random_{1};

 public:
  net::CNet net;
  net::Cookie cookie;
  net::ServerList servers;
  net::WebResLoader packs;
};

}  // namespace journey
