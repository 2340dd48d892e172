// heroes.h
// The player's heroes, by value: what they are, wear, can do and are worth at this moment. For a
// "before" and "after" keep the first answer and ask again.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "core/tables.h"

namespace core {

struct Clothing {
  std::string id;     // in the tables; "": the place has none
  std::string key;    // where the player keeps it; "": it is not his
  bool worn = false;  // by the hero that was asked for; else it hangs in the wardrobe
  int level = 0;      // from 0
  int exp = 0, souls = 0;
  bool fixed = false;  // gives something for good that was not fetched yet

  bool owned() const { return !key.empty(); }
};

struct Skills {
  bool burns = false, jumps = false;  // he has learnt the special mode, and to jump
  int special = 0, charged = 0;       // the levels of special mode and charged skill
};

struct Hero {
  std::string key;   // in the record, where the server looks for him; "": he is not the player's
  std::string type;  // his key in the table of heroes
  int id = -1;
  int state = 0;  // 0 asleep, 1 awake
  int level = 0;  // from 0
  int exp = 0;
  double grown = 0;  // until he wakes up
  Skills skills;
  Clothing worn;

  explicit operator bool() const { return id >= 0; }
  bool isAwake() const { return state == 1; }
};

// What a hero is worth: by himself, and what his clothes add.
struct Worth {
  struct Part {
    double own = 0, clothes = 0;
    double total() const { return own + clothes; }
  };
  Part life, atk, def, crit;

  // By the names of tables; nothing for another one.
  Part operator[](std::string_view name) const;
  static bool has(std::string_view name);
};

class Heroes {
 public:
  Heroes(const base::Value& record, const Tables& tables) : record_(record), tables_(tables) {}

  Hero Find(std::string_view key) const;     // nobody when there is none
  Hero OfType(std::string_view type) const;  // by his key in the table
  std::vector<Hero> all() const;

  // Every place of his wardrobe, in the table's order.
  std::vector<Clothing> ClothesOf(const Hero& hero) const;
  Worth WorthOf(const Hero& hero) const;

 private:
  const base::Value& heroes() const;
  const base::Value& DataOf(const Hero& hero) const { return heroes()[hero.key]; }

  const base::Value& record_;
  const Tables& tables_;
};

}  // namespace core
