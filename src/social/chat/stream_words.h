// stream_words.h
// Reads what the chat's server says. Private to `Stream`.
#pragma once

#include <memory>

#include "protocol/frames.h"
#include "social/chat/stream_event.h"

namespace social {

// Null for what nobody wants to hear, and for a payload that ends within a number.
std::unique_ptr<StreamEvent> ReadEvent(const protocol::Frame& frame);

}  // namespace social
