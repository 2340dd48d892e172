// script_hands.h
// What the scripts of panels have in hand:
//
//   SLUIMaker.GetInstance()     changes, shows and hides panels, and puts things into them
//   SLControlPub.GetInstance()  asks the game for a message, another screen or the busy sign
//   _root                       holds what stands above all screens; it takes no touch
//
// They reach the panels that data opened and the modules whose own description brings scripts,
// never another screen.
#pragma once

namespace ui {

class SLUIMaker;

// Enters all three. The layers must stand.
void HandToScripts(SLUIMaker& maker);

}  // namespace ui
