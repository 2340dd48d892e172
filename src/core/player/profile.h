// profile.h
// Who the player is for others, and what he does every day.
#pragma once

#include <string>

#include "common/rules/mission_rules.h"
#include "core/tables.h"

namespace core {

class Profile {
 public:
  struct Head {
    int picture = 0;      // the number of a given one
    bool isOwn = false;   // a photo of his own
    std::string changed;  // when it was taken, as the server writes it

    bool operator==(const Head&) const = default;
  };

  Profile(const base::Value& record, const Tables& tables) : record_(record), tables_(tables) {}

  std::string name() const;  // "" until he has given himself one
  Head head() const;
  // `today` as "2026-12-24".
  common::Missions missions(const std::string& today) const;

 private:
  const base::Value& data() const;

  const base::Value& record_;
  const Tables& tables_;
};

}  // namespace core
