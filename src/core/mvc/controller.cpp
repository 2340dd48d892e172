#include "core/mvc/controller.h"

namespace core {

Notice::Listener Controller::ListenerOf(const base::Ref<CCommand>& command) {
  return {command.get(), &CCommand::execute};
}

bool Controller::registerCommand(std::string_view key, const base::Ref<CCommand>& command) {
  if (!command || key.empty()) return false;
  if (commandMap_.try_emplace(std::string(key), command).second) {
    notice_.addEventListener(key, ListenerOf(command));
  }
  return true;
}

void Controller::removeCommand(std::string_view key) {
  const auto found = commandMap_.find(key);
  if (found == commandMap_.end()) return;
  notice_.removeEventListener(key, ListenerOf(found->second));
  commandMap_.erase(found);
}

}  // namespace core
