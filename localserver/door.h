// door.h
// The port at which the game server is called. Pages of the web run in the player's browser and may
// call this device, too: they are turned away before anything else happens.
#pragma once

#include <httplib.h>

#include <regex>
#include <string>
#include <utility>
#include <vector>

namespace localserver {

class Door {
 public:
  // `port`: 0 takes any free one. Throws when there is none.
  Door(httplib::Server& http, int port);
  Door(const Door&) = delete;
  Door& operator=(const Door&) = delete;

  int port() const { return port_; }
  // Notes that these paths are served, as the library matches them, and gives them back. All of
  // them are known before anybody calls.
  std::string Serve(const std::string& paths);

  // Refuses, and hears no more of this caller: the library would take what stands in the body of
  // his request for more requests.
  static void HangUp(httplib::Response& response, int status);
  // Browsers keep their connections open, and others may drip bytes into them for ever.
  void CutConnections() const;

 private:
  bool isServed(const std::string& path) const;

  int port_ = 0;
  std::vector<std::regex> served_;
};

}  // namespace localserver
