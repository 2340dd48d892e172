// panels.h
// Do the panels name pictures that are there?
#pragma once

#include "content/tool/check/findings.h"

namespace content {

// All descriptions of panels: their pictures, and the keys by which their items are addressed.
void CheckPanels(const platform::storage::Folder& target, Findings& findings);

}  // namespace content
