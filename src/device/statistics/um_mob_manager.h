// um_mob_manager.h
// What the usage statistics can be told, each by the number that their extension knows it by.
#pragma once

#include <cstdint>

#include "device/statistics/um_mob_click_ane.h"

namespace device {

// Gives each call of the extension's single function a name and typed arguments. The numbers are
// the contract with the extension: changing one here would ask for something else there. Arguments
// that a method leaves out arrive as null.
class UMMobManager {
 public:
  explicit UMMobManager(const platform::native::Extensions& extensions) : ane_(extensions) {}

  using Text = std::string_view;
  void startWithAppkey(Text key) { ane_.UMMobClick_CallFun(1, key); }
  void updateOnlineConfig() { ane_.UMMobClick_CallFun(2); }
  // UmengManager passes its own TIME, so this default serves only callers that name no interval.
  void setLogSendInterval(double seconds = 10) { ane_.UMMobClick_CallFun(3, seconds); }
  void beginEvent(Text id) { ane_.UMMobClick_CallFun(4, id); }
  void endEvent(Text id) { ane_.UMMobClick_CallFun(5, id); }
  void startWithAppkeyAndChannelId(Text key, Text channel) {
    ane_.UMMobClick_CallFun(6, key, channel);
  }
  void beginLogPageView(Text page) { ane_.UMMobClick_CallFun(7, page); }
  void endLogPageView(Text page) { ane_.UMMobClick_CallFun(8, page); }
  void startSession() { ane_.UMMobClick_CallFun(9); }
  void event(Text id) { ane_.UMMobClick_CallFun(10, id); }
  void startWithAppkeyForDebugger(Text key) { ane_.UMMobClick_CallFun(11, key); }
  void eventWithLabel(Text id, Text label) { ane_.UMMobClick_CallFun(12, id, label); }
  // The count travels as the second argument here, but as the third in
  // eventWithLabelAndAccumulation, where the label comes before it.
  void eventWithAccumulation(Text id, std::uint32_t count) {
    ane_.UMMobClick_CallFun(13, id, count);
  }
  void eventWithLabelAndAccumulation(Text id, Text label, std::uint32_t count) {
    ane_.UMMobClick_CallFun(14, id, label, count);
  }
  // The numbering goes on at 16; 15 has no method in this class.
  void resume() { ane_.UMMobClick_CallFun(16); }
  void pause() { ane_.UMMobClick_CallFun(17); }

 private:
  UMMobClickAne ane_;
};

}  // namespace device
