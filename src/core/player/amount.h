// amount.h
// One row of what something costs or brings: {type, num, id}.
#pragma once

#include <cstdint>
#include <string>

#include "base/value/value.h"
#include "protocol/goods.h"

namespace core {

struct Amount {
  protocol::Goods kind = protocol::Goods::Gold;
  std::int64_t count = 0;
  std::string item;  // its id, when it is one

  static Amount Of(const base::Value& row) {
    return {protocol::Goods(row["type"].toInt()), row["num"].toInt64(), row["id"].toText()};
  }
};

}  // namespace core
