// roll.h
// A list that may change while somebody goes through it: he goes on in the list as it was. Going
// through it takes no memory.
//
//   const auto list = roll.now();
//   for (const auto& entry : *list) entry->Call();
#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace ui {

template <class T>
class Roll {
 public:
  using List = std::vector<T>;

  std::shared_ptr<const List> now() const { return list_; }

  void Set(List list) { list_ = std::make_shared<const List>(std::move(list)); }
  void Add(T entry) {
    List list = *list_;
    list.push_back(std::move(entry));
    Set(std::move(list));
  }
  template <class Where>
  void RemoveIf(Where where) {
    if (std::ranges::none_of(*list_, where)) return;
    List list = *list_;
    std::erase_if(list, where);
    Set(std::move(list));
  }

 private:
  std::shared_ptr<const List> list_ = std::make_shared<const List>();
};

}  // namespace ui
