#include "core/ground.h"

#include "base/codec/json.h"
#include "common/encoding.h"
#include "device/media/media.h"
#include "protocol/constants.h"
#include "script/library/builtins.h"

namespace core {
namespace {

using base::Value;

constexpr char kLibrary[] = "res/library/symbols.json";

}  // namespace

Ground::Ground(platform::app::Application& app, Options options)
    : app(app),
      random(static_cast<std::uint64_t>(app.time.clock.epochMs())),
      files(app.time, std::move(options.places)),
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
      media(std::make_unique<device::Media>(
          app, mixer, files, device.information, std::move(options.microphone),
          std::move(options.cameras),
          [this](std::string_view name) { return library.Make(name); })),
      scripts(script,
              [this](const auto& urls, auto answer) { LoadScripts(urls, std::move(answer)); }),
      delayCall(app.time),
      stopwatch(app.time.clock) {
  if (const auto catalogue = files.Read(kLibrary)) {
    library.Add(base::ParseJson(catalogue->view()));
  }
  fileManager.ChooseFile = [&app](auto answer) { app.device.ChooseFile(std::move(answer)); };
  device.equipment.makeSymbol = [this](std::string_view name) { return library.Make(name); };
  device.SetAddressOfSounds([this](std::string_view source) {
    const std::string sound = library.soundOf(source);
    return files.Address(sound.empty() ? source : sound);
  });
  script.Allow(
      script::MathClass([chance = random.Branch("scripts")]() mutable { return chance.next(); }));
  script.readFile = [this](const std::string& name) -> std::optional<std::string> {
    const auto text = files.application().Read("script/" + name + ".as");
    return text ? std::optional(std::string(text->view())) : std::nullopt;
  };
  common::SetScriptCall([scripts = base::Weak(&scripts)](
                            const std::string& name, const std::function<std::string()>& source,
                            const std::string& method, std::span<const Value> arguments) {
    return scripts->CallDelivered(name, source, method, arguments);
  });
}

Ground::~Ground() = default;

void Ground::LoadScripts(const std::vector<std::string>& urls,
                         std::function<void(const Value& texts)> answer) {
  scriptTexts = base::MakeRef<net::LoadGroup>(net, app.time.workers);
  for (const std::string& url : urls) scriptTexts->LoadText(url, url);
  scriptTexts->Listen(net::LoadGroup::ALL_COMPLETE,
                      [answer](base::Event& event) { answer(event.data); });
  scriptTexts->Listen(net::LoadGroup::ERROR, [answer](base::Event&) { answer({}); });
  scriptTexts->Start();
}

}  // namespace core
