// words.h
// Panels, tables and all of the world word by word: is each key and each name known to somebody,
// and does a name stand where all others have one? What players read is left to the eye, and
// what only a server of others can know, to whoever writes it.
#pragma once

#include "content/tool/check/findings.h"
#include "content/tool/check/vocabulary.h"

namespace content {

// Comes last: where something has been told already, it is silent.
void CheckWords(const Folder& target, const Vocabulary& vocabulary, Findings& findings);

}  // namespace content
