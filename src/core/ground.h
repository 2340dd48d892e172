// ground.h
// The ground floor of the game: the rooms below, each made once and joined. The program, a page of
// the showroom and every test of a screen stand on one of their own.
//
//   platform::app::Application app(time, {.title = "Safehouse"});
//   core::Ground ground(app);
//   core::GameManager game(ground);
//
// Who uses `ground.cookie` includes the header of `net::Cookie`; here the rooms are only declared.
#pragma once

#include <memory>

#include "base/numbers/random.h"

namespace common {
class Stopwatch;
}  // namespace common
namespace device {
struct Device;
struct Media;
}  // namespace device
namespace net {
class CNet;
class Cookie;
class FileManager;
class LoadClass;
class PackResLoad;
class ResLoader;
class ServerList;
class TextureRestore;
class WebResLoader;
}  // namespace net
namespace platform::app {
class Application;
}
namespace platform::draw2d {
class SymbolLibrary;
}
namespace platform::media {
class Mixer;
}
namespace platform::native {
class Extensions;
}
namespace platform::net {
class Http;
}
namespace platform::storage {
class Files;
class RecordStore;
class SecretStore;
}  // namespace platform::storage

namespace core {

class Scripts;
class TraceDebug;

struct Ground {
  struct Options;  // see ground_options.h
  explicit Ground(platform::app::Application& app);
  Ground(platform::app::Application& app, Options options);
  ~Ground();

  platform::app::Application& app;
  base::Random random;

 private:
  struct Services;
  const std::unique_ptr<Services> services_;

 public:
  // Files, this device's memory, the net.
  platform::storage::Files& files;
  net::FileManager& fileManager;
  platform::storage::RecordStore& records;
  platform::storage::SecretStore& secrets;
  net::Cookie& cookie;
  platform::net::Http* const http;
  net::CNet& net;
  net::LoadClass& loads;
  net::ServerList& servers;
  net::PackResLoad& packs;
  net::WebResLoader& webResources;
  net::ResLoader& resources;
  net::TextureRestore& textures;

  // Pictures, sounds and the device.
  platform::draw2d::SymbolLibrary& library;
  platform::native::Extensions& extensions;
  platform::media::Mixer& mixer;
  device::Device& device;
  device::Media* const media;  // videos, microphone, camera

  // Lines for who follows the game live; scripts; calls by id.
  TraceDebug& trace;
  Scripts& scripts;
  common::Stopwatch& stopwatch;
};

}  // namespace core
