// panels.h
// Do the panels name pictures that are there?
#pragma once

#include "content/tool/check/findings.h"
#include "content/tool/check/vocabulary.h"

namespace content {

// All descriptions of panels: their pictures, and the keys by which their items are addressed.
void CheckPanels(const Folder& target, const Vocabulary& vocabulary, Findings& findings);

}  // namespace content
