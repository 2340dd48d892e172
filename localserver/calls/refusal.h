// refusal.h
// Thrown by a call that is not granted; the text is for the player. The record stays as it was.
#pragma once

#include <stdexcept>

#include "platform/storage/folder.h"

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

// What cannot be written in that folder has not happened.
inline Refusal NotKept(const platform::storage::Folder& folder) {
  return Refusal(folder.mayWrite() ? "保存不了，请看看设备还有没有空间。"
                                   : "保存不了：存档的文件夹写不进去，它可能属于另一个用户。");
}

}  // namespace localserver
