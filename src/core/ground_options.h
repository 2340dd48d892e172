// ground_options.h
// What a ground may stand on in place of the device's own; tests and pages of the showroom say so.
//
//   core::Ground ground(app, {.sound = platform::media::Mixer::Output::Clock});
#pragma once

#include "core/ground.h"
#include "platform/media/mixer.h"
#include "platform/native/extension.h"
#include "platform/net/http.h"
#include "platform/storage/files.h"

namespace platform::media {
class Cameras;
class Microphone;
}  // namespace platform::media

namespace core {

struct Ground::Options {
  platform::storage::Files::Places places = platform::storage::Files::UsualPlaces();
  std::unique_ptr<platform::net::Http> http = {};  // none: the real one
  platform::native::Extensions extensions = {};
  platform::media::Mixer::Output sound = platform::media::Mixer::Output::Device;
  // None: those of the device.
  std::shared_ptr<platform::media::Microphone> microphone = {};
  std::shared_ptr<const platform::media::Cameras> cameras = {};
};

}  // namespace core
