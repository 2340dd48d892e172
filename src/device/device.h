// device.h
// The whole room: made once, by the program's start, and handed to those who need its parts.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/life/ref.h"

namespace base {
class Random;
}
namespace net {
class Cookie;
}
namespace platform::app {
class Application;
}
namespace platform::media {
class Mixer;
}
namespace platform::native {
class Extensions;
}
namespace platform::storage {
class SecretStore;
}

namespace device {

class ClickManager;
class DeviceId;
class DeviceInformation;
class DeviceManager;
class Equipment;
class NativeApplicationManager;
class OruNotification;
class PushNotifications;
class SoundBase;
class SoundMG;
class SoundManager;
class TalkingDataManager;
class UmengManager;
class WeChatShare;
class orupubfun;

struct Device {
  Device(platform::app::Application& app, const platform::native::Extensions& extensions,
         platform::media::Mixer& mixer, platform::storage::SecretStore& secrets,
         net::Cookie& cookie, base::Random& random);
  ~Device();

  // Where the sounds of both players lie: the file of a library sound, the copy of a path.
  void SetAddressOfSounds(const std::function<std::string(std::string_view)>& addressOf);

 private:
  struct Services;
  const std::unique_ptr<Services> services_;

 public:
  // The system: its services, the life of the application, raw touches.
  orupubfun& services;
  DeviceInformation& information;
  NativeApplicationManager& life;
  ClickManager& clicks;

  // Music and effects; the sounds of buttons and cut-scenes.
  base::Ref<SoundBase>& engine;
  SoundManager& sounds;
  SoundMG& taggedSounds;

  // The picture's layers, and the screen and device that they are made for.
  DeviceManager& layers;
  DeviceId& id;
  Equipment& equipment;

  // Reminders, sharing, statistics.
  OruNotification& notifications;
  PushNotifications& reminders;
  WeChatShare& share;
  UmengManager& usage;
  TalkingDataManager& talkingData;
};

}  // namespace device
