#include "device/device.h"

namespace device {

Device::Device(platform::app::Application& app, const platform::native::Extensions& extensions,
               platform::media::Mixer& mixer, platform::storage::SecretStore& secrets,
               net::Cookie& cookie, base::Random& random)
    : services(app.device.facts, extensions),
      information(app.device.facts, extensions),
      life(app.lifecycle, app.device),
      clicks(app.pointers),
      engine(base::MakeRef<SoundBase>(app.time.timers, mixer)),
      sounds(engine, cookie, information),
      taggedSounds(app.time, mixer),
      layers(app),
      id(secrets),
      equipment(app, layers, extensions, services, information, id, cookie, random),
      notifications(app.device.facts, extensions),
      reminders(app.device.facts, app.time.clock, random, notifications, services),
      share(app.device.facts, extensions),
      usage(app.device.facts, extensions, life),
      talkingData(extensions, life) {
  equipment.playSound = [this](std::string_view name) { sounds.PlaySound(std::string(name)); };
}

void Device::SetAddressOfSounds(const std::function<std::string(std::string_view)>& addressOf) {
  engine->addressOf = taggedSounds.addressOf = addressOf;
}

}  // namespace device
