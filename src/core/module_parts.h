// module_parts.h
// The parts of a module, told by the room that owns it. Each class is made with the game and what
// else it asks for, which must outlive the game's modules.
//
//   game.Module(ModuleConfige::map)
//       .Ui<Map>(maker).Command<CmdMap>(ConstMap::cmdMap).Proxy<ProxyMap>(ConstMap::proxyMap);
#pragma once

#include "core/game_manager.h"
#include "core/mvc/module_table.h"

namespace core {

class GameManager::ModuleParts {
 public:
  ModuleParts(GameManager& game, ModuleRow& row) : game_(game), row_(row) {}

  template <class T, class... More>
  ModuleParts& Ui(More&... more) {
    row_.ui = Maker<T>(more...);
    return *this;
  }
  template <class T, class... More>
  ModuleParts& Command(std::string_view name, More&... more) {
    row_.command.push_back({std::string(name), Maker<T>(more...)});
    return *this;
  }
  template <class T, class... More>
  ModuleParts& Proxy(std::string_view name, More&... more) {
    row_.proxy.push_back({std::string(name), Maker<T>(more...)});
    return *this;
  }

 private:
  template <class T, class... More>
  auto Maker(More&... more) {
    return [&game = game_, &... more = more] { return base::MakeRef<T>(game, more...); };
  }
  GameManager& game_;
  ModuleRow& row_;
};

}  // namespace core
