// cameras.h
// The cameras of a device. A test and the showroom bring their own, which show pictures.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace platform::media {

// One camera, read by a thread of its own.
class CameraPictures {
 public:
  struct Picture {
    int width = 0, height = 0;
    std::vector<std::uint8_t> rgba;  // rows from the top
  };
  enum class Got { Picture, Nothing, Gone };

  virtual ~CameraPictures() = default;
  // Waits a moment for the next picture. Once the camera is unplugged it may never come back.
  virtual Got Read(Picture& picture) = 0;
};

class Cameras {
 public:
  virtual ~Cameras() = default;
  virtual std::vector<std::string> names() const = 0;  // the usual one first
  // On the thread that reads it; null when it cannot be opened.
  virtual std::unique_ptr<CameraPictures> Open(const std::string& name) const = 0;
};

std::shared_ptr<const Cameras> CamerasOfDevice();

}  // namespace platform::media
