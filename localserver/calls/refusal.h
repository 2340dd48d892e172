// refusal.h
// Thrown by a call that is not granted; the text is for the player. The record stays as it was.
#pragma once

#include <stdexcept>

namespace localserver {

class Refusal : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// The client offers the way to them.
class LackOfDiamonds : public Refusal {
 public:
  using Refusal::Refusal;
};

// What cannot be written has not happened.
inline constexpr char kNoRoom[] = "保存不了，请看看设备还有没有空间。";

}  // namespace localserver
