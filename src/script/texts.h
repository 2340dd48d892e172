// texts.h
// How class texts come from their addresses.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "base/value/value.h"

namespace script {

struct Texts {
  base::Value byAddress;  // those that came
  std::string error;      // why the last of the others did not
};
// One after another; one answer.
using TextLoader = std::function<void(const std::vector<std::string>& addresses,
                                      std::function<void(const Texts&)> answer)>;

}  // namespace script
