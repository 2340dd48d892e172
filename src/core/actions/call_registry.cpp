/*
 * Turns a descriptor from data into a method call: `Run` reads the names, `Find` looks them up
 * among the getters that `Allow` has stored, and a name that leads nowhere ends without a call.
 */
#include "core/actions/call_registry.h"

#include "base/events/guarded.h"

namespace core {

void CallRegistry::Allow(const std::string& handlerClass, const std::string& getFun, Get get) {
  // Entering a pair again replaces its getter.
  handlers_.insert_or_assign({handlerClass, getFun}, std::move(get));
}

void CallRegistry::Run(base::Host& caller, const base::Value& descriptor, bool screens) const {
  const std::string fun = descriptor["fun"].textOr("");
  if (fun.empty()) return;
  base::Guarded("call " + fun, [&] {
    const std::string name = descriptor["handlerClass"].textOr("");
    const auto arguments = descriptor["param"].items();
    if (name.empty() || name == "this") {
      caller.CallMethod(fun, arguments);
    } else if (const auto handler = Find(name, descriptor["handlerGetFun"].textOr(""), screens)) {
      handler->CallMethod(fun, arguments);
    }
  });
}

base::Ref<base::Host> CallRegistry::Find(const std::string& handlerClass, const std::string& getFun,
                                         bool screens) const {
  // With `screens` this accessor never reaches `handlers_`, so an entry allowed under the same
  // name is found only without it.
  if (screens && getFun == "shellGetUi") {
    const ViewItem* item = facade_.retrieveUi(handlerClass);
    return item ? item->ui : nullptr;
  }
  const auto found = handlers_.find({handlerClass, getFun});
  return found == handlers_.end() ? nullptr : found->second();
}

}  // namespace core
