// tables.h
// The game's tables, as the server has them: texts, prices, heroes, stages. The start brings all of
// them; only lists of files are fetched when somebody needs them.
//
//   game.tables.item("prop4")["name"]
//   game.tables["gang"]["tginstance"]
//
// What is missing is none: reading never fails. Read where you need it; a table may be another one
// after the next sign-in.
#pragma once

#include <functional>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/events/callback.h"
#include "base/value/value.h"

namespace core {

class Tables : public base::Counted {
 public:
  // Those that rooms read. A server may hold one back until somebody asks, or leave it out of its
  // list: the start asks for these.
  static std::span<const std::string_view> needed();

  const base::Value& operator[](std::string_view name) const;

  const base::Value& pubinfo() const { return (*this)["pubinfo"]; }  // prices, limits, rights
  const base::Value& item(std::string_view id) const { return (*this)["propsCon"][id]; }
  const base::Value& dress(std::string_view id) const { return (*this)["propsConFas"][id]; }
  // What a piece of clothing gives at its level, from 0.
  const base::Value& DressAt(std::string_view id, int level) const;
  const base::Value& hero(std::string_view key) const { return (*this)["roleCon"][key]; }
  const base::Value& HeroById(int id) const;
  // What a VIP level grants; beyond the list's end its last entry counts.
  const base::Value& ByVip(std::string_view right, int level) const;

  // Lists of files and whatever else is not here yet, in the order in which they were asked for;
  // what cannot be had leaves its place empty. May answer inside the call.
  using Answer = base::Callback<const std::vector<base::Value>&>;
  void Fetch(std::vector<std::string> names, Answer answer) const;
  // The same for what may well be missing: the player reads of no trouble.
  void FetchIfThere(std::vector<std::string> names, Answer answer) const;

  // For the shell, which brings them.
  void Set(const std::string& name, const base::Value& table) { tables_[name] = table; }
  std::function<void(std::vector<std::string>, Answer, bool quietly)> fetch;

 private:
  std::map<std::string, base::Value, std::less<>> tables_;
};

}  // namespace core
