// controller.h
// The commands of all modules. Each listens to the notice of its module and name.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "core/mvc/ccommand.h"

namespace core {

class Controller {
 public:
  explicit Controller(Notice& notice) : notice_(notice) {}

  // The first command of a key counts. False when one of the two is missing.
  bool registerCommand(std::string_view key, const base::Ref<CCommand>& command);
  bool hasCommand(std::string_view key) const { return commandMap_.contains(key); }
  void removeCommand(std::string_view key);

 private:
  static Notice::Listener ListenerOf(const base::Ref<CCommand>& command);

  Notice& notice_;
  std::map<std::string, base::Ref<CCommand>, std::less<>> commandMap_;
};

}  // namespace core
