// check.h
// What is wrong in a level: fields that nobody reads or that are missing, names that nobody has,
// and what could never be won.
#pragma once

#include "base/fields/field_check.h"
#include "writing/names.h"

namespace writing {

// Whether a name outside of the level is known: a role, a scene, a sound. Without an answer all
// are.
using Knows = std::function<bool(const Meaning& meaning, const std::string& name)>;
using Tell = std::function<void(const base::Spot& spot, const std::string& slip)>;

void CheckLevel(const Value& level, const Knows& outside, const Tell& tell);

// "totalData.life": a property that conditions may read.
bool IsAttribute(std::string_view name);

}  // namespace writing
