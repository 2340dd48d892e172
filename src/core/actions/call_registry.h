// call_registry.h
// Calls that data names: what happens when a chat or a fight closes, or when a message's button is
// pressed.
//
//   {handlerClass: "Shop", handlerGetFun: "getInstance", fun: "Open", param: [1, 2]}
//
// Only handlers that rooms have entered here can be reached, and of those only what their property
// tables give to data. Anything else does nothing.
#pragma once

#include <functional>
#include <map>
#include <string>

#include "core/mvc/facade.h"

namespace core {

class CallRegistry {
 public:
  using Get = std::function<base::Ref<base::Host>()>;

  explicit CallRegistry(Facade& facade) : facade_(facade) {}

  // `getFun` is the accessor that data must name; empty: a new object is made for each call.
  void Allow(const std::string& handlerClass, const std::string& getFun, Get get);

  // Calls `fun` with the elements of `param`; errors are reported. "this" and nobody mean `caller`.
  // With `screens`, "shellGetUi" reaches the screen of the module that is named.
  void Run(base::Host& caller, const base::Value& descriptor, bool screens = false) const;

 private:
  base::Ref<base::Host> Find(const std::string& handlerClass, const std::string& getFun,
                             bool screens) const;

  Facade& facade_;
  std::map<std::pair<std::string, std::string>, Get> handlers_;
};

}  // namespace core
