// umeng_manager.h
// Usage statistics: the start of play, pauses and named events. Off on platforms without a key,
// such as the desktop. A failure here never disturbs the game.
#pragma once

#include "device/statistics/um_mob_manager.h"
#include "device/system/native_application_manager.h"

namespace device {

class UmengManager : public base::Counted {
 public:
  struct Keys {  // of this build
    std::string ios = "9c01be7d24f6a3905b8e17d2";
    std::string android = "7e24c0b8163fd2a9e05c4b71";
  };
  static constexpr double TIME = 10;  // seconds between two reports

  UmengManager(const platform::app::DeviceFacts& facts,
               const platform::native::Extensions& extensions, NativeApplicationManager& life)
      : UmengManager(facts, extensions, life, Keys()) {}
  UmengManager(const platform::app::DeviceFacts& facts,
               const platform::native::Extensions& extensions, NativeApplicationManager& life,
               Keys keys);

  // Until then, and without a key, all else does nothing.
  void start();
  void pause();
  void resume();
  void eventWithLabel(std::string_view id, std::string_view label = "1");
  void beginEvent(std::string_view id);
  void endEvent(std::string_view id);

 private:
  template <class Call>
  void Report(Call&& call);
  void OnLife(base::Event& event);

  std::string key_;
  UMMobManager mob_;
  NativeApplicationManager& life_;
  bool supported_ = false;
};

}  // namespace device
