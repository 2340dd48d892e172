// films.h
// Can the cut-scenes be played to their end?
#pragma once

#include "content/tool/check/findings.h"
#include "content/tool/check/world/names.h"

namespace content {

// Those of the levels and those without a stage: their files, and every step.
void CheckFilms(const platform::storage::Folder& target, const Names& names, Findings& findings);

}  // namespace content
