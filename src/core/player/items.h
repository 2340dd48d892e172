// items.h
// What lies in the player's bag.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/value/value.h"

namespace core {

struct Item {
  std::string key;  // of this pile, by which the server knows it
  std::string id;   // in the tables: "prop4"
  int count = 0;
};

class Items {
 public:
  explicit Items(const base::Value& record) : record_(record) {}

  int Count(std::string_view id) const;  // in all piles
  std::vector<Item> all() const;         // piles in which there is something
  int cells(int tab) const;              // that he has opened beside those that everybody has

 private:
  const base::Value& record_;
};

}  // namespace core
