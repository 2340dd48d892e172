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

#include "base/properties/properties.h"

namespace core {

class CallRegistry {
 public:
  using Get = std::function<base::Ref<base::Host>()>;

  // `getFun` is the accessor that data must name; empty: a new object is made for each call.
  void Allow(const std::string& handlerClass, const std::string& getFun, Get get);

  // The object that a description names: none when it is not entered here.
  base::Ref<base::Host> Find(const base::Value& descriptor) const;
  // Does it name whoever runs it ("this", or nobody)?
  static bool NamesCaller(const base::Value& descriptor);
  // Calls `fun` with the elements of `param`. Errors are reported.
  static void Call(base::Host& handler, const base::Value& descriptor);

 private:
  std::map<std::pair<std::string, std::string>, Get> handlers_;
};

}  // namespace core
