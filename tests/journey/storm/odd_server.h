// odd_server.h
// The habits of a server that is right, and as odd as it may be: numbers are texts and texts are
// numbers, lists have gaps, a record without anything in it is "[]" and a result without anything
// is left out, a success is not worth a word, and each heartbeat brings a panel.
//
//   player.http->onReply = storm::AnswerOddly;
#pragma once

#include "base/value/value.h"
#include "platform/net/http.h"

namespace storm {

void AnswerOddly(const platform::net::Request& request, platform::net::Response& response);
// The same data, in other words.
base::Value Oddly(const base::Value& tree);

}  // namespace storm
