// spoil.h
// What a broken or malicious server sends: data that was right once, with something wrong in it.
// The same source of chance spoils in the same way.
#pragma once

#include "base/numbers/random.h"
#include "base/text/bytes.h"
#include "base/value/value.h"

namespace storm {

// One of a list that is not empty.
template <class List>
const auto& OneOf(const List& list, base::Random& chance) {
  return *(std::begin(list) + chance.below(static_cast<int>(std::size(list))));
}

// A value that nobody expects there: of any kind, huge, endless, or from elsewhere in the tree.
base::Value Odd(const base::Value& tree, base::Random& chance);
// A copy in which a few places hold something odd.
base::Value Spoiled(const base::Value& tree, base::Random& chance);
// The same for what travels: JSON, deflated or not, stays readable; of all else some bits flip.
base::Ref<base::Bytes> Spoiled(const base::Bytes& body, base::Random& chance);

}  // namespace storm
