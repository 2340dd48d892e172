#include "device/statistics/umeng_manager.h"

#include "base/events/guarded.h"

namespace device {
namespace {

std::string KeyFor(const std::string& platform, const UmengManager::Keys& keys) {
  if (platform == "ios") return keys.ios;
  return platform == "android" ? keys.android : "";
}

}  // namespace

UmengManager::UmengManager(const platform::app::DeviceFacts& facts,
                           const platform::native::Extensions& extensions,
                           NativeApplicationManager& life, Keys keys)
    : key_(KeyFor(facts.platform, keys)), mob_(extensions), life_(life) {}

void UmengManager::start() {
  supported_ = !key_.empty();
  if (!supported_) return;
  base::Guarded("statistics", [this] {
    mob_.startWithAppkey(key_);
    mob_.setLogSendInterval(TIME);
    mob_.startSession();
    life_.AddFun({this, &UmengManager::OnLife});
  });
}

void UmengManager::OnLife(base::Event& event) {
  if (event.type == "deactivate") pause();
  if (event.type == "activate") resume();
}

void UmengManager::pause() {
  if (supported_) mob_.pause();
}

void UmengManager::resume() {
  if (supported_) mob_.resume();
}

void UmengManager::eventWithLabel(std::string_view id, std::string_view label) {
  if (supported_) mob_.eventWithLabel(id, label);
}

void UmengManager::beginEvent(std::string_view id) {
  if (supported_) mob_.beginEvent(id);
}

void UmengManager::endEvent(std::string_view id) {
  if (supported_) mob_.endEvent(id);
}

}  // namespace device
