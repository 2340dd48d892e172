#include "core/actions/call_registry.h"

#include "base/events/guarded.h"
#include "base/value/value.h"

namespace core {

void CallRegistry::Allow(const std::string& handlerClass, const std::string& getFun, Get get) {
  handlers_.insert_or_assign({handlerClass, getFun}, std::move(get));
}

base::Ref<base::Host> CallRegistry::Find(const base::Value& descriptor) const {
  const auto found = handlers_.find(
      {descriptor["handlerClass"].textOr(""), descriptor["handlerGetFun"].textOr("")});
  return found == handlers_.end() ? nullptr : found->second();
}

bool CallRegistry::NamesCaller(const base::Value& descriptor) {
  const std::string handler = descriptor["handlerClass"].textOr("");
  return handler.empty() || handler == "this";
}

void CallRegistry::Call(base::Host& handler, const base::Value& descriptor) {
  const std::string fun = descriptor["fun"].textOr("");
  base::Guarded("call " + fun,
                [&] { handler.CallMethod(fun, descriptor["param"].items(), base::kData); });
}

}  // namespace core
