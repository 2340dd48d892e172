// ground.h
// The ground floor of the game: the rooms below, each made once and joined. The program, a page of
// the showroom and every test of a screen stand on one of their own.
//
//   platform::app::Application app(time, {.title = "Safehouse"});
//   core::Ground ground(app);
//   core::GameManager game(ground);
#pragma once

#include <memory>

#include "base/numbers/random.h"
#include "common/time/delay_call.h"
#include "common/time/stopwatch.h"
#include "device/device.h"
#include "net/files/file_manager.h"
#include "net/loads/cnet.h"
#include "net/loads/load_class.h"
#include "net/loads/load_group.h"
#include "net/loads/texture_restore.h"
#include "net/packs/res_loader.h"
#include "net/server_list.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "script/script_manager.h"

namespace device {
struct Media;
}
namespace platform::media {
class Cameras;
class Microphone;
}  // namespace platform::media

namespace core {

struct Ground {
  struct Options {
    platform::storage::Files::Places places = platform::storage::Files::UsualPlaces();
    std::unique_ptr<platform::net::Http> http = {};  // none: the real one
    platform::native::Extensions extensions = {};
    platform::media::Mixer::Output sound = platform::media::Mixer::Output::Device;
    // None: those of the device.
    std::shared_ptr<platform::media::Microphone> microphone = {};
    std::shared_ptr<const platform::media::Cameras> cameras = {};
  };
  explicit Ground(platform::app::Application& app) : Ground(app, Options()) {}
  Ground(platform::app::Application& app, Options options);
  ~Ground();

  platform::app::Application& app;
  base::Random random;

  // Files, this device's memory, the net.
  platform::storage::Files files;
  net::FileManager fileManager;
  platform::storage::RecordStore records;
  platform::storage::SecretStore secrets;
  net::Cookie cookie;
  std::unique_ptr<platform::net::Http> http;
  net::CNet net;
  net::LoadClass loads;
  net::ServerList servers;
  net::PackResLoad packs;
  net::WebResLoader webResources;
  net::ResLoader resources;
  net::TextureRestore textures;

  // Pictures, sounds and the device.
  platform::draw2d::SymbolLibrary library;
  platform::native::Extensions extensions;
  platform::media::Mixer mixer;
  device::Device device;
  const std::unique_ptr<device::Media> media;  // videos, microphone, camera

  // Scripts and calls by id.
  script::Script script;
  script::ScriptManager scripts;
  base::Ref<net::LoadGroup> scriptTexts;  // the texts that `scripts` is waiting for
  common::DelayCall delayCall;
  common::Stopwatch stopwatch;

 private:
  void LoadScripts(const std::vector<std::string>& urls,
                   std::function<void(const base::Value& texts)> answer);
};

}  // namespace core
