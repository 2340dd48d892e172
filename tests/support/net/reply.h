// reply.h
// What a server says as JSON, deflated or not, changed on its way to the game.
#pragma once

#include <functional>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "platform/net/http.h"

inline void ChangeReply(platform::net::Response& response,
                        const std::function<void(base::Value&)>& change) {
  base::Bytes body(response.bytes->view());
  const bool deflated = base::Inflate(body);
  base::Value reply = base::ParseJson(body.view());
  if (!reply.isContainer()) return;
  change(reply);
  response.bytes = base::MakeRef<base::Bytes>(base::WriteJson(reply).value());
  if (deflated) base::Deflate(*response.bytes);
}
