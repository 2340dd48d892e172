// pictures.h
// The pictures and fonts of all screens: sheets, which of them are stretched, letters. The start
// calls this once, and so do tests and pages that show screens of their own.
#pragma once

#include "ui/sl_ui_maker.h"

namespace shell {

// The pictures are decoded beside the frames; `done` is called when all of them are there.
void LoadPictures(ui::SLUIMaker& maker, base::Callback<> done = {});

}  // namespace shell
