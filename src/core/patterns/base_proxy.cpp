#include "core/patterns/base_proxy.h"

namespace core {

void BaseProxy::AskQuietly(Request request, const base::Value& form,
                           base::Callback<const base::Value&> answer) const {
  const auto take = [answer = std::move(answer)](const Reply& reply) {
    if (reply.done()) answer(reply.data);
  };
  game.Ask(request, form, take, {.lost = "", .speaks = Manner::Nothing});
}

}  // namespace core
