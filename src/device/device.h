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
         net::Cookie& cookie, base::Random& random);

  // Where the sounds of both players lie: the file of a library sound, the copy of a path.
  void SetAddressOfSounds(const std::function<std::string(std::string_view)>& addressOf);

  // The system: its services, the life of the application, raw touches.
  orupubfun services;
  DeviceInformation information;
  NativeApplicationManager life;
  ClickManager clicks;

  // Music and effects; the sounds of buttons and cut-scenes.
  base::Ref<SoundBase> engine;
  SoundManager sounds;
  SoundMG taggedSounds;

  // The picture's layers, and the screen and device that they are made for.
  DeviceManager layers;
  DeviceId id;
  Equipment equipment;

  // Reminders, sharing, statistics.
  OruNotification notifications;
  PushNotifications reminders;
  WeChatShare share;
  UmengManager usage;
  TalkingDataManager talkingData;
};

}  // namespace device
