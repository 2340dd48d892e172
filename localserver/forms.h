// forms.h
// What clients post, checked before anybody reads it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "base/value/value.h"
#include "localserver/players/orders.h"

namespace localserver {

// Its first hundred fields: nobody here writes more.
Form ReadForm(std::string_view body);

// The payload of a signed form; nothing when the signature does not fit.
std::optional<base::Value> PayloadOf(const std::string& info);
// A request's number is written with digits alone.
std::optional<int> NumberOf(std::string_view text);

}  // namespace localserver
