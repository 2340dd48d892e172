#include "ui/pictures/sl_sound_manager.h"

#include "device/device.h"
#include "device/sound/sound_mg.h"

namespace ui {

void SLSoundManager::PlaySound(std::string_view typeOrFile) {
  const auto file = files_.find(typeOrFile);
  const std::string sound(file == files_.end() ? typeOrFile : file->second);
  if (!sound.empty()) device_.taggedSounds.playSoundNew(sound);
}

}  // namespace ui
