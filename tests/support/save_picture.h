// save_picture.h
// What a player sees, for whoever looks into it: a test that fails is often understood by its
// pictures.
#pragma once

#include <cstdlib>
#include <fstream>
#include <string>

#include "platform/app/driver.h"
#include "platform/draw2d/texture/picture.h"

// Into the folder that this variable of the environment names; without one nothing is saved.
inline void SavePicture(platform::app::Driver& driver, const char* variable,
                        const std::string& name) {
  const char* folder = std::getenv(variable);
  if (!folder) return;
  platform::app::Pixels pixels = driver.Picture();
  const platform::draw2d::Bitmap bitmap(pixels.width, pixels.height, std::move(pixels.rgba));
  std::ofstream(std::string(folder) + "/" + name + ".png", std::ios::binary)
      << platform::draw2d::EncodePng(bitmap)->view();
}
