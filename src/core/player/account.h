// account.h
// What the player owns and may do, from his record's first part.
#pragma once

#include <string>

#include "base/value/value.h"
#include "protocol/record.h"

namespace core {

class Account {
 public:
  explicit Account(const base::Value& record) : record_(record) {}

  int vip() const { return data()["vipLevel"].toInt(); }
  std::string guild() const { return data()["gang"]["id"].textOr(""); }  // "": none
  // He has been led through this part of the game, or needs no leading.
  bool knowsGuide(std::string_view name) const {
    return data()["guideRemember"][name].toInt() != 0;
  }

  // The whole part, for rules that read it by name.
  const base::Value& data() const { return record_[protocol::record::kAccount]; }

 private:
  const base::Value& record_;
};

}  // namespace core
