// chat_server.h
// Where players talk: everybody hears the world, a guild its own, and two each other. It lives on a
// thread of its own and keeps nothing. Who somebody is, the game server's books say. The invented
// neighbours are in too: they answer those who speak to them, and in a lively house one says
// something now and then.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace localserver {

class ChatServer {
 public:
  struct Neighbour {
    std::string uid, name;
    int vipLevel = 0;
    std::vector<std::string> says, answers;
  };
  struct Player {
    std::string name;
    std::string guild;  // its id; "": none
    std::string proof;  // see protocol/chat.h; "": he has not signed in
    int vipLevel = 0;
  };
  struct Options {
    std::vector<Neighbour> neighbours;
    std::function<std::int64_t()> epochMs;
    // What the game server knows of a player; called on the chat's thread.
    std::function<Player(const std::string& uid)> lookUp;
    std::uint64_t seed = 1;
    bool lively = false;
  };
  // Throws when no port is free.
  explicit ChatServer(Options options);
  ~ChatServer();

  int port() const;

  // For tests; each is done when it returns.
  void Speak(const std::string& text);  // the first neighbour says this to the world
  void HangUp();                        // on everybody; they may come again
  void Leave();                         // nobody can connect until it comes back
  void ComeBack();
  // What is sent from now on leaves in pieces of so many bytes; 0: as usual.
  void SplitInto(std::size_t bytes);
  // What is sent waits, and leaves in one piece when it is held no more.
  void Hold(bool on);

 private:
  class Room;
  std::unique_ptr<Room> room_;
};

}  // namespace localserver
