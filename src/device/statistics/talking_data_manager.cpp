/*
 * Passes the player's account and charges to the statistics extension, and pauses or restarts its
 * session as the application leaves and returns.
 */
#include "device/statistics/talking_data_manager.h"

namespace device {

using platform::native::TryCall;

namespace {

constexpr int kAnonymous = 0;

}  // namespace

void TalkingDataManager::start() {
  StartSdk();
  life_.AddFun({this, &TalkingDataManager::OnLife});
}

// Set paramObj before start(): while it is empty the channel is "channel", and once it is set
// without a "VersionsID" the channel is "". It is read again at each activation.
void TalkingDataManager::StartSdk() {
  TryCall(sdk_, "start",
          {appId_, paramObj.isNothing() ? "channel" : paramObj["VersionsID"].textOr("")});
}

void TalkingDataManager::OnLife(base::Event& event) {
  if (event.type == "deactivate") TryCall(sdk_, "pause");
  if (event.type == "activate") StartSdk();
}

void TalkingDataManager::OnChargeRequest(std::string_view orderId, std::string_view itemId,
                                         double currencyAmount, std::string_view currencyType,
                                         double virtualCurrencyAmount,
                                         std::string_view paymentType) {
  TryCall(sdk_, "onChargeRequest",
          {orderId, itemId, currencyAmount, currencyType, virtualCurrencyAmount, paymentType});
}

void TalkingDataManager::OnChargeSuccess(std::string_view orderId) {
  TryCall(sdk_, "onChargeSuccess", {orderId});
}

// The account is kept before the extension is told, so account() answers even when the calls fail.
void TalkingDataManager::setAccount(std::string_view accountId) {
  account_ = accountId;
  TryCall(sdk_, "setAccount", {accountId});
  TryCall(sdk_, "setAccountType", {kAnonymous});
}

}  // namespace device
