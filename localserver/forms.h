// forms.h
// What clients post, checked before anybody reads it.
#pragma once

#include <httplib.h>

#include <optional>
#include <string>
#include <string_view>

#include "base/value/value.h"
#include "localserver/players/orders.h"

namespace localserver {

constexpr std::size_t kLargestForm = 2 << 20;  // bytes

// False when it is larger, or takes too long. The library's own limits do not hold for bodies that
// are compressed or do not tell their length.
bool ReadBody(const httplib::ContentReader& read, std::string& body);
Form ReadForm(std::string_view body);

// The payload of a signed form; nothing when the signature does not fit.
std::optional<base::Value> PayloadOf(const std::string& info);
// A request's number is written with digits alone.
std::optional<int> NumberOf(std::string_view text);

}  // namespace localserver
