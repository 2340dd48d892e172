// card_programs.h
// The programs that the 2D painter draws with, and what they share with it.
#pragma once

#include "platform/draw2d/gpu/program.h"

namespace platform::draw2d {

struct CardProgram {
  CardProgram(std::initializer_list<std::string> defines);
  void Use();  // with its texture units

  gpu::Program program;
  int target, effects, picture, pages;
};

// An effect is a colour matrix and a mask: seven vectors of four numbers. Their number is bounded
// by what every graphics card offers.
inline constexpr int kEffectNumbers = 28;
inline constexpr int kMostEffects = 32;

inline constexpr int kPictureUnit = 0;
inline constexpr int kPagesUnit = 1;  // for masks

CardProgram& ProgramFor(bool pages, bool effects);

}  // namespace platform::draw2d
