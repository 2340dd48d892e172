// options.h
// What the player may say on the command line.
#pragma once

#include <span>
#include <string>

#include "platform/app/application.h"

struct Options {
  std::string server;  // its address; "": the one inside the program
  // On a smaller screen the game refuses to start.
  platform::app::Options window{.title = "Safehouse", .smallest = {800, 480}};

  // Ends the program when it was asked for help, or when a word makes no sense.
  static Options Read(std::span<char*> words);
};
