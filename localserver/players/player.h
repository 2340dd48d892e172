// player.h
// One player's record as the server keeps it. Every change goes through a setter, which notes the
// path: the notes become the updates of the reply, so nobody writes those by hand.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/value/value.h"

namespace localserver {

// Where the player's record lies in the folder of the server's data.
std::string RecordFileOf(const std::string& uid);
// The record that such a file holds. Older programs could write two things into one place of the
// bag or the wardrobe, of which a reader of JSON keeps the last: here each has a place of its own.
base::Value ReadRecord(std::string_view text);

class Player {
 public:
  Player(std::string uid, base::Value record) : uid_(std::move(uid)), record_(std::move(record)) {}

  const std::string& uid() const { return uid_; }
  // Read only: a change made here would reach no client.
  const base::Value& record() const { return record_; }
  // By dotted path: "2.props.p7". Null when missing.
  base::Value Get(std::string_view path) const;

  // A record merges into what is there, everything else replaces it: the client does the same. A
  // truth value would arrive there as text, so it becomes 1 or 0.
  void Set(std::string_view path, base::Value value);
  void Add(std::string_view path, double amount);
  void Delete(std::string_view path);
  // Stores what the client has sent and need not hear.
  void Keep(std::string_view path, base::Value value);
  // Tells it once more: the client asks again when it has missed an answer.
  void Repeat(std::string_view path);

  // With a record of its own.
  Player Copy() const;

  // What has changed so far comes back by itself when it is lost: it may wait for the next save.
  void MaySaveLater() { unsaved_ = false; }
  bool unsaved() const { return unsaved_; }

  // What has changed since the last call, as the client wants it: updates "2|props.p7|{…}", and
  // acts "delobj|2.props.p7" or, where something new has taken the place, "refobj|2.props.p7".
  struct Changes {
    std::vector<std::string> updates, acts;
  };
  Changes TakeChanges();

 private:
  void Note(const std::string& path);

  std::string uid_;
  base::Value record_;
  std::vector<std::string> changed_, deleted_;
  bool unsaved_ = false;
};

// The record of a new player, with every hero of the table.
base::Value NewRecord(const base::Value& heroes, std::string_view now);
// One of them. He sleeps when the table says what wakes him, and may still have to learn to jump.
base::Value NewHero(const base::Value& entry);

}  // namespace localserver
