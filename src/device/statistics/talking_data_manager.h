// talking_data_manager.h
// The game's statistics: play time, the player's account and charges. A failure here never disturbs
// the game.
#pragma once

#include "device/system/native_application_manager.h"
#include "platform/native/extension.h"

namespace device {

class TalkingDataManager : public base::Counted {
 public:
  TalkingDataManager(const platform::native::Extensions& extensions, NativeApplicationManager& life,
                     std::string appId = "6E1F98D2B07A5C43E9D1082FA6B47C0E")
      : sdk_(extensions.Find("TalkingDataGA")), life_(life), appId_(std::move(appId)) {}

  // The version configuration; its "VersionsID" is the channel.
  base::Value paramObj;

  void start();
  void OnChargeRequest(std::string_view orderId, std::string_view itemId, double currencyAmount,
                       std::string_view currencyType, double virtualCurrencyAmount,
                       std::string_view paymentType);
  void OnChargeSuccess(std::string_view orderId);
  // As an anonymous account.
  void setAccount(std::string_view accountId);
  const std::string& account() const { return account_; }

 private:
  void StartSdk();
  void OnLife(base::Event& event);

  base::Ref<platform::native::Extension> sdk_;
  NativeApplicationManager& life_;
  std::string appId_, account_;
};

}  // namespace device
