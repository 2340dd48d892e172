// local_server.h
// A small game server inside the program: what `./play` talks to when no other server is set. It
// listens on this device only. A change is on the disk before its answer goes out, so a program
// that is killed loses nothing it was told.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

namespace localserver {

class ChatServer;

class LocalServer {
 public:
  struct Options {
    int port = 0;                           // 0 = that of the first time, or one beside it
    std::string data;                       // the folder of accounts and players
    std::string content;                    // the built content
    std::function<std::int64_t()> epochMs;  // the device's calendar unless a test brings its own
    std::uint64_t seed = 1;
    bool firstFight = false;  // new players fight before they see anything else
    std::string newcomer;     // JSON: what new players have beside the usual, as in their record
    bool lively = false;      // the invented neighbours do something of themselves
    std::string signer;       // the text of a class "Sign" that tickets bring in place of the usual
    int listed = 1;           // servers in the list, all of them this one: for tests of the chooser
  };
  // Throws when the data cannot be read or no port is free.
  explicit LocalServer(const Options& options);
  ~LocalServer();

  // "http://127.0.0.1:PORT/"
  const std::string& address() const;

  // The next answer to a game call (its number as text) or an address ("/reg.php") goes wrong; of a
  // pack only silent or cut off.
  enum class Failure { Refuse, Silent, CutOff, NotZlib, NotJson, Error };
  void FailNext(const std::string& what, Failure kind);
  // Somebody waits for an answer that will not come: `FailNext` wants it so.
  bool isSilent() const;

  // Where players talk; see chat/chat_server.h.
  ChatServer& chat();

 private:
  struct Inside;
  std::unique_ptr<Inside> inside_;
};

}  // namespace localserver
