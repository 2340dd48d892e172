// read_from.h
// While one stands, reading and copying of pixels take them from a texture; what is drawn into
// stays bound.
#pragma once

namespace platform::draw2d::gpu {

class ReadFrom {
 public:
  // A plain texture, or one layer of an array.
  explicit ReadFrom(unsigned texture, int layer = -1);
  ~ReadFrom();
  ReadFrom(const ReadFrom&) = delete;
  ReadFrom& operator=(const ReadFrom&) = delete;

 private:
  int before_ = 0;
};

}  // namespace platform::draw2d::gpu
