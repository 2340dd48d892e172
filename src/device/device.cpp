/*
 * Builds the parts of the device in one private block and hands them out as references, so that
 * users of the header need none of their definitions. The block sets the order in which the parts
 * are made, the constructor binds the references to it and joins the screen's sounds to the player
 * of effects, and one call tells both players where their files lie.
 */
#include "device/device.h"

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

// They are made from the first to the last, and end the other way round.
struct Device::Services {
  // Members are made in the order of their declaration below, whatever the order of this list.
  // Several take others by reference: sounds needs engine and information, equipment needs layers
  // and id, reminders needs notifications, usage needs life. A member that moves above one it uses
  // would be given an object that does not exist yet.
  Services(platform::app::Application& app, const platform::native::Extensions& extensions,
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
        talkingData(extensions, life) {}

  // The system: its services, the life of the application, raw touches.
  orupubfun services;
  DeviceInformation information;
  NativeApplicationManager life;
  ClickManager clicks;

  // Music and effects; the sounds of buttons and cut-scenes.
  base::Ref<SoundBase> engine;
  SoundManager sounds;
  // Independent of engine, though both play through the same mixer.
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

// services_ is declared before the references in the header, so the block exists when they are
// bound to it.
Device::Device(platform::app::Application& app, const platform::native::Extensions& extensions,
               platform::media::Mixer& mixer, platform::storage::SecretStore& secrets,
               net::Cookie& cookie, base::Random& random)
    : services_(std::make_unique<Services>(app, extensions, mixer, secrets, cookie, random)),
      services(services_->services),
      information(services_->information),
      life(services_->life),
      clicks(services_->clicks),
      engine(services_->engine),
      sounds(services_->sounds),
      taggedSounds(services_->taggedSounds),
      layers(services_->layers),
      id(services_->id),
      equipment(services_->equipment),
      notifications(services_->notifications),
      reminders(services_->reminders),
      share(services_->share),
      usage(services_->usage),
      talkingData(services_->talkingData) {
  // This holds the address of the Device, which stays put: its constant unique_ptr lets it be
  // neither copied nor moved.
  equipment.playSound = [this](std::string_view name) { sounds.PlaySound(std::string(name)); };
}

// Defined here, where Services is a complete type, as unique_ptr needs it to be for deleting.
Device::~Device() = default;

void Device::SetAddressOfSounds(const std::function<std::string(std::string_view)>& addressOf) {
  // SoundManager gets no address of its own, because it is built upon engine.
  engine->addressOf = taggedSounds.addressOf = addressOf;
}

}  // namespace device
