// sl_sound_manager.h
// The sounds of the user interface, by what they are for.
#pragma once

#include <map>
#include <string>

namespace device {
struct Device;
}

namespace ui {

inline constexpr std::string_view SOUND_TYPE_BUTTON = "sound_type_button";
inline constexpr std::string_view SOUND_TYPE_SELECTTAB = "sound_type_selectTab";
inline constexpr std::string_view SOUND_TYPE_MAX = "sound_type_max";  // a module is shown
inline constexpr std::string_view SOUND_TYPE_MIN = "sound_type_min";  // or hidden

class SLSoundManager {
 public:
  explicit SLSoundManager(device::Device& device) : device_(device) {}

  void RegistSoundType(std::string_view type, std::string_view file) {
    files_.insert_or_assign(std::string(type), std::string(file));
  }
  void DeleteSoundType(std::string_view type) { files_.erase(std::string(type)); }
  // A type, or else a file or a sound of the library; at the volume that the player has set.
  void PlaySound(std::string_view typeOrFile);

 private:
  device::Device& device_;
  std::map<std::string, std::string, std::less<>> files_;
};

}  // namespace ui
