// scripts.h
// The interpreters of the game, one for each kind of data that brings scripts: a script does what
// the data beside it may do, and no more. The rooms enter what theirs may name:
//
//   ground.scripts.stages.Allow(sceneManager);
#pragma once

#include "script/script_manager.h"

namespace base {
class Random;
}
namespace net {
class LoadClass;
}
namespace platform::storage {
class Files;
}

namespace core {

class TraceDebug;

class Scripts {
 public:
  Scripts(const platform::storage::Files& files, net::LoadClass& loads, base::Random& random,
          TraceDebug& trace);

  void Rest();  // once in each frame

  script::Script stages;  // levels, characters and cameras
  script::Script panels;
  script::Script tickets;  // of fights: their classes sign the results

  const script::TextLoader load;  // from files and from the net
  script::ScriptManager signers;  // the classes of tickets

  // The proof of a fight's result: the class that came with the fight's ticket signs the text. It
  // keeps its first source for the whole run. Whatever is wrong with it, the text stays as it is.
  std::string Encrypt(const std::string& text, const base::Value& ticket);
};

}  // namespace core
