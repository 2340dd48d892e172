// order_id.h
// A purchase through a store begins at the trade server, which gives it a number.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "base/value/value.h"
#include "platform/net/http.h"

namespace channels {

// The whole address of a row in the platform table: one without a scheme stands behind the player's
// server line. Empty when it is neither encrypted nor on this device: what goes there is worth
// money.
std::string SafeAddress(std::string_view address, std::string_view line);

// What the trade server and the payment page are told of a purchase. Two texts are encoded here,
// and once more with the others.
std::vector<std::pair<std::string, std::string>> OrderFields(const base::Value& payObject);

// The same behind the "?" of an address.
std::string QueryOf(const std::vector<std::pair<std::string, std::string>>& fields);

class OrderId : public base::Counted {
 public:
  explicit OrderId(platform::net::Http& http) : http_(http) {}
  ~OrderId() override { Cancel(); }

  // One at a time: a new purchase ends the one before it without an answer. The answer is empty
  // when there is no number after 10 s, or what came cannot be one.
  void Fetch(const std::string& address, const base::Value& payObject,
             base::Callback<const std::string&> answer);
  void Cancel() { fetching_.Cancel(); }

 private:
  platform::net::Http& http_;
  base::Handle<> fetching_;
};

}  // namespace channels
