// chat.h
// The words of the chat's connection, and what client and server have to agree on beside its
// frames.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace protocol {

// The codes of frames: what a client says, and what a server says. `R` answers the one who spoke,
// `C` tells the others.
enum ChatCode : std::uint32_t {
  PACKAGECODE_HEART = 0,
  PACKAGECODE_WORLD = 1,
  PACKAGECODE_GROUP = 2,
  PACKAGECODE_PERSON = 3,
  PACKAGECODE_URL = 4,
  PACKAGECODE_LOGIN = 9,
  PACKAGECODE_LOGOUT = 10,
  PACKAGECODE_LOGINR = 11,
  PACKAGECODE_WORLDC = 12,
  PACKAGECODE_GROUPC = 13,
  PACKAGECODE_WORLDR = 14,
  PACKAGECODE_GROUPR = 15,
  PACKAGECODE_PERSONC = 16,
  PACKAGECODE_PERSONR = 17,
  PACKAGECODE_ENTERGROUP = 23,
  PACKAGECODE_ENTERGROUPR = 24,
  PACKAGECODE_ENTERGROUPC = 25,
  PACKAGECODE_MOVE = 26,
  PACKAGECODE_MOVEC = 27,
  PACKAGECODE_BODYCHANGE = 28,
  PACKAGECODE_BODYCHANGEC = 29,
  PACKAGECODE_ADDPLAYERC = 30,
  PACKAGECODE_DELPLAYERC = 31,
  PACKAGECODE_URLR = 32,
  PACKAGECODE_LEVELCHANGE = 48,
  PACKAGECODE_LEVELCHANGEC = 49,
  PACKAGECODE_ADDPLAYER = 50,
  PACKAGECODE_DELPLAYER = 51,
  PACKAGECODE_PLAYACTION = 52,
  PACKAGECODE_PLAYACTIONC = 53,
  PACKAGECODE_SPEEDCHANGE = 54,
  PACKAGECODE_SPEEDCHANGEC = 55,
  PACKAGECODE_SETVIPS = 62,
  PACKAGECODE_SETVIPR = 63,
  PACKAGECODE_SETVIPC = 64,
  PACKAGECODE_LEAVEGROUP = 65,
  PACKAGECODE_LEAVEGROUPR = 66,
  PACKAGECODE_LEAVEGROUPC = 67,
  PACKAGECODE_WORLDCMDS = 68,
  PACKAGECODE_WORLDCMDR = 69,
  PACKAGECODE_WORLDCMDC = 70,
  PACKAGECODE_GROUPCMDS = 71,
  PACKAGECODE_GROUPCMDR = 72,
  PACKAGECODE_GROUPCMDC = 73,
  PACKAGECODE_PERSONCMDS = 74,
  PACKAGECODE_PERSONCMDR = 75,
  PACKAGECODE_PERSONCMDC = 76,
  PACKAGECODE_UDPWORLDCMD = 77,
  PACKAGECODE_UDPGROUPCMD = 78,
  PACKAGECODE_UDPPERSONCMD = 79,
  PACKAGECODE_RELOGIN = 80,
  PACKAGECODE_URLC = 81,
};

// Of a login's package id: not the first one of this run. Of the flags of PACKAGECODE_RELOGIN: the
// player has signed in elsewhere.
inline constexpr std::uint32_t kAgain = 1u << 31;
// The answer to a private line when the other player is not there; 0: all is well; 1: refused.
inline constexpr int kAccepted = 0, kRefused = 1, kOffline = 6;

// Five bytes by which the server knows that this player speaks. `proof` is the digest of his
// session's token, which itself never travels here.
std::string LoginCheck(std::string_view uid, std::string_view name, std::string_view proof);

inline constexpr std::size_t kLongestLine = 200;  // UTF-16 units that a text may have

// What a message says, as it travels in its frame: a text or a voice.
struct ChatPayload {
  std::string msg = {};                   // with "<", ">" and "&" as entities
  std::optional<std::string> voice = {};  // its id, in place of a text
  double time = 0;                        // ms that the voice takes

  std::string Write() const;
  // Anything that is no such payload is a text that says just this.
  static ChatPayload Read(std::string_view message);
};

}  // namespace protocol
