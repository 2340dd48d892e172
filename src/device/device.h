// device.h
// The whole room: made once, by the program's start, and handed to those who need its parts.
#pragma once

#include "device/reminders/push_notifications.h"
#include "device/screen/click_manager.h"
#include "device/sharing/we_chat_share.h"
#include "device/sound/sound_manager.h"
#include "device/sound/sound_mg.h"
#include "device/statistics/talking_data_manager.h"
#include "device/statistics/umeng_manager.h"
#include "device/system/equipment.h"
#include "device/system/native_application_manager.h"

namespace device {

struct Device {
  Device(platform::app::Application& app, const platform::native::Extensions& extensions,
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
        id(secrets, app.time.clock, random),
        equipment(app, layers, extensions, services, information, id, cookie, random),
        notifications(app.device.facts, extensions),
        reminders(app.device.facts, app.time.clock, random, notifications, services),
        share(app.device.facts, extensions),
        usage(app.device.facts, extensions, life),
        play(extensions, life) {
    equipment.playSound = [this](std::string_view name) { sounds.PlaySound(std::string(name)); };
  }

  // Where the sounds of both players lie: the file of a library sound, the copy of a path.
  void SetAddressOfSounds(const std::function<std::string(std::string_view)>& addressOf) {
    engine->addressOf = taggedSounds.addressOf = addressOf;
  }

  orupubfun services;
  DeviceInformation information;
  NativeApplicationManager life;
  ClickManager clicks;
  base::Ref<SoundBase> engine;
  SoundManager sounds;
  SoundMG taggedSounds;
  DeviceManager layers;
  DeviceId id;
  Equipment equipment;
  OruNotification notifications;
  PushNotifications reminders;
  WeChatShare share;
  UmengManager usage;
  TalkingDataManager play;
};

}  // namespace device
