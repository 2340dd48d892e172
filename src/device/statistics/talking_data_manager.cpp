#include "device/statistics/talking_data_manager.h"

#include "base/events/guarded.h"

namespace device {
namespace {

constexpr int kAnonymous = 0;

}  // namespace

void TalkingDataManager::Call(const char* function, std::initializer_list<base::Value> arguments) {
  if (sdk_) base::Guarded("statistics", [&] { sdk_->Call(function, arguments); });
}

void TalkingDataManager::start() {
  StartSdk();
  life_.AddFun({this, &TalkingDataManager::OnLife});
}

void TalkingDataManager::StartSdk() {
  Call("start", {appId_, paramObj.isNothing() ? "channel" : paramObj["VersionsID"].textOr("")});
}

void TalkingDataManager::OnLife(base::Event& event) {
  if (event.type == "deactivate") Call("pause");
  if (event.type == "activate") StartSdk();
}

void TalkingDataManager::OnChargeRequest(std::string_view orderId, std::string_view itemId,
                                         double currencyAmount, std::string_view currencyType,
                                         double virtualCurrencyAmount,
                                         std::string_view paymentType) {
  Call("onChargeRequest",
       {orderId, itemId, currencyAmount, currencyType, virtualCurrencyAmount, paymentType});
}

void TalkingDataManager::OnChargeSuccess(std::string_view orderId) {
  Call("onChargeSuccess", {orderId});
}

void TalkingDataManager::setAccount(std::string_view accountId) {
  account_ = accountId;
  Call("setAccount", {accountId});
  Call("setAccountType", {kAnonymous});
}

}  // namespace device
