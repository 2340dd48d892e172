// hash_map.h
// A table that remembers in which order its keys first came.
#pragma once

#include <algorithm>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

namespace hub {

template <class T>
class HashMap {
 public:
  std::vector<std::string> keyList;  // the order, which may be replaced
  std::map<std::string, T, std::less<>> dict;

  // A key that is there keeps its place. Throws without a key.
  void put(std::string_view key, T value) {
    if (key.empty()) {
      throw std::invalid_argument("cannot put a value with undefined or null key!");
    }
    if (!containsKey(key)) keyList.emplace_back(key);
    dict.insert_or_assign(std::string(key), std::move(value));
  }
  // T() when there is none.
  T get(std::string_view key) const {
    const auto found = dict.find(key);
    return found == dict.end() ? T() : found->second;
  }
  void removeAt(std::string_view key) {
    std::erase(keyList, key);
    if (const auto found = dict.find(key); found != dict.end()) dict.erase(found);
  }
  void clear() { *this = {}; }

  bool containsKey(std::string_view key) const {
    return std::find(keyList.begin(), keyList.end(), key) != keyList.end();
  }
  bool containsValue(const T& value) const { return indexOf(value) >= 0; }
  // Its place in the table's own order; -1 when it is not there.
  int indexOf(const T& value) const {
    const auto found = std::find_if(dict.begin(), dict.end(),
                                    [&](const auto& entry) { return entry.second == value; });
    return found == dict.end() ? -1 : static_cast<int>(std::distance(dict.begin(), found));
  }
  int length() const { return static_cast<int>(keyList.size()); }
  bool isEmpty() const { return keyList.empty(); }
  HashMap clone() const { return *this; }

  // For those who look into it; `textOf` tells what a value is called.
  template <class TextOf>
  std::string toString(TextOf textOf) const {
    std::string text = "HashMap Content:\n";
    for (const std::string& key : keyList) text += key + " -> " + textOf(get(key)) + "\n";
    return text;
  }
};

}  // namespace hub
