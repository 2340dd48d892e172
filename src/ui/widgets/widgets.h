// widgets.h
// All widgets by the class paths that descriptions and the maker name them by, and the editor that
// screens ask the game for. The program's start calls this once, before anything is built.
#pragma once

namespace ui {

class SLUIMaker;

void RegisterWidgets(SLUIMaker& maker);

}  // namespace ui
