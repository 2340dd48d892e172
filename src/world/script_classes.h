// script_classes.h
// What every script may name of a fight: the events by their constants, and the world's clock and
// registry, through which it reaches the stage, the camera and all who stand there.
#pragma once

#include "script/script.h"

namespace world {

class SceneManager;

void AllowClasses(script::Script& scripts, SceneManager& scene);

}  // namespace world
