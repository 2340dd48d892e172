/*
 * Makes the rooms of the ground in one struct, where they are handed rooms made before them, and
 * then joins what the constructors leave open. `Ground` seeds its random source, builds `Services`
 * from the options and binds its public references to them; after that it loads the symbol
 * catalogue and sets the callbacks for choosing files, making symbols and finding sounds. A frame
 * callback runs the scripts' `Rest` for as long as the services live.
 */
#include "core/ground_options.h"

#include "base/codec/json.h"
#include "common/time/stopwatch.h"
#include "core/debug/trace_debug.h"
#include "core/scripts.h"
#include "device/device.h"
#include "device/media/media.h"
#include "device/system/equipment.h"
#include "net/files/file_manager.h"
#include "net/loads/cnet.h"
#include "net/loads/load_class.h"
#include "net/loads/texture_restore.h"
#include "net/packs/res_loader.h"
#include "net/server_list.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "protocol/constants.h"

namespace core {
namespace {

using base::Value;

constexpr char kLibrary[] = "res/library/symbols.json";

}  // namespace

// They are made from the first to the last, and end the other way round.
struct Ground::Services {
  // `options` comes by value since its parts are moved out into the rooms that need them; with no
  // `http` given, the platform's own is opened.
  Services(platform::app::Application& app, base::Random& random, Options options)
      : files(app.time, std::move(options.places)),
        fileManager(files),
        records(app.time, files.storage(), "oru"),
        secrets(files.storage()),
        cookie(records, secrets),
        http(options.http ? std::move(options.http) : platform::net::OpenHttp(app.time, files)),
        net(app.time, *http, files, protocol::threadCount),
        loads(app.time, *http),
        servers(net, files, cookie, random.Branch("servers")),
        packs(app.time, *http, files, app.device.facts.platform, random.Branch("packs")),
        webResources(packs, files),
        resources(webResources),
        textures(net, app.lifecycle, app.graphics),
        library([this](std::string_view file) { return files.Read(file); }),
        extensions(std::move(options.extensions)),
        mixer(app.time, *http, options.sound),
        device(app, extensions, mixer, secrets, cookie, random),
        media(app, mixer, files, device.information, std::move(options.microphone),
              std::move(options.cameras),
              [this](std::string_view name) { return library.Make(name); }),
        trace(base::MakeRef<TraceDebug>(app.time)),
        scripts(files, loads, random, *trace),
        stopwatch(app.time.clock) {
    frames.Own(app.time.frames.EveryFrame([this] { scripts.Rest(); }));
  }

  // Files, this device's memory, the net.
  platform::storage::Files files;
  net::FileManager fileManager;
  platform::storage::RecordStore records;
  platform::storage::SecretStore secrets;
  net::Cookie cookie;
  // Stands above `net`, `loads`, `packs` and `mixer`, which are handed `*http`, so that it ends
  // after them.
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
  device::Media media;  // videos, microphone, camera

  // Lines for who follows the game live; scripts; calls by id.
  const base::Ref<TraceDebug> trace;
  Scripts scripts;
  common::Stopwatch stopwatch;
  // As the last member it ends first, so no frame can call `scripts` once they are gone.
  base::Scope frames;
};

Ground::Ground(platform::app::Application& app) : Ground(app, Options()) {}

// The seed is the clock's time, so two grounds made at the same millisecond start from the same
// seed. `random` must stay declared before `services_`, as the services take branches from it
// while they are made.
Ground::Ground(platform::app::Application& app, Options options)
    : app(app),
      random(static_cast<std::uint64_t>(app.time.clock.epochMs())),
      services_(std::make_unique<Services>(app, random, std::move(options))),
      files(services_->files),
      fileManager(services_->fileManager),
      records(services_->records),
      secrets(services_->secrets),
      cookie(services_->cookie),
      http(services_->http.get()),
      net(services_->net),
      loads(services_->loads),
      servers(services_->servers),
      packs(services_->packs),
      webResources(services_->webResources),
      resources(services_->resources),
      textures(services_->textures),
      library(services_->library),
      extensions(services_->extensions),
      mixer(services_->mixer),
      device(services_->device),
      media(&services_->media),
      trace(*services_->trace),
      scripts(services_->scripts),
      stopwatch(services_->stopwatch) {
  const auto catalogue = [](const base::Ref<base::Bytes>& file) {
    return file ? base::ParseJson(file->view()) : base::Value();
  };
  // A catalogue among the game's files goes first; if it is missing, which gives an empty value,
  // or is not a record, the application's own copy is used.
  const base::Value newest = catalogue(files.Read(kLibrary));
  library.Add(newest.isRecord() ? newest : catalogue(files.application().Read(kLibrary)));
  fileManager.ChooseFile = [&app](auto answer) { app.device.ChooseFile(std::move(answer)); };
  device.equipment.makeSymbol = [this](std::string_view name) { return library.Make(name); };
  device.SetAddressOfSounds([this](std::string_view source) {
    // A source for which the library has no sound is taken as the file's name itself.
    const std::string sound = library.soundOf(source);
    return files.Address(sound.empty() ? source : sound);
  });
}

// Stands here because `unique_ptr` needs the whole of `Services` to destroy it, and the header
// only declares it.
Ground::~Ground() = default;

}  // namespace core
