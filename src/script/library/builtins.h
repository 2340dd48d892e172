// builtins.h
// What scripts know of the program from the start: the built-in classes and functions of every
// class, and the class Math.
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "script/host_class.h"

namespace script {

// Number, int, String, parseInt and parseFloat.
std::vector<std::pair<std::string, base::Value>> Builtins();

// `random` answers in [0, 1); without it scripts have no chance.
base::Ref<HostClass> MathClass(std::function<double()> random = {});

}  // namespace script
