// object_codec.h
// The binary object form of cached tables, server lists and resource packs (AMF3).
#pragma once

#include <cstddef>

#include "base/text/bytes.h"
#include "base/value/value.h"

namespace base {

// None for broken data and for a tree that contains itself.
Value ReadObject(const Bytes& bytes, std::size_t at = 0);
// Functions and hosts are written as null; key order is kept. Null for a tree of more than 256
// levels or one that contains itself.
Ref<Bytes> WriteObject(const Value& value);

// A configuration table from a file: the object form, else JSON text; none when it is neither.
Value DecodeTable(const Bytes& bytes);

}  // namespace base
