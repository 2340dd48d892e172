// load_cache.h
// What the loader pool keeps of things that may be asked for again. Beyond 64 MB the longest unused
// go first. Pictures that somebody still shows stay: letting go of them would free nothing.
#pragma once

#include <list>
#include <map>
#include <string>
#include <utility>

#include "base/value/value.h"

namespace net {

class LoadCache {
 public:
  static constexpr std::size_t kMostBytes = 64 << 20;
  using Key = std::pair<std::string, int>;  // address and type

  // None when it is not there.
  base::Value Find(const Key& key);
  void Keep(const Key& key, const base::Value& value);

 private:
  using Entries = std::list<std::pair<Key, base::Value>>;

  Entries entries_;  // the latest used first
  std::map<Key, Entries::iterator> places_;
};

}  // namespace net
