/*
 * Chooses the platform's key and forwards events to the statistics extension. Every report passes
 * through Report, which drops it until start() has found a key and guards the rest against
 * failures.
 */
#include "device/statistics/umeng_manager.h"

#include "base/events/guarded.h"

namespace device {
namespace {

std::string KeyFor(const platform::app::DeviceFacts& facts, const UmengManager::Keys& keys) {
  if (facts.ios()) return keys.ios;
  return facts.android() ? keys.android : "";
}

}  // namespace

UmengManager::UmengManager(const platform::app::DeviceFacts& facts,
                           const platform::native::Extensions& extensions,
                           NativeApplicationManager& life, Keys keys)
    : key_(KeyFor(facts, keys)), mob_(extensions), life_(life) {}

template <class Call>
void UmengManager::Report(Call&& call) {
  if (supported_) base::Guarded("usage statistics", call);
}

// The flag is set first, since Report would otherwise drop the start itself. The listener is added
// last: without a key, or when an earlier call throws, pauses and returns of the application are
// not followed.
void UmengManager::start() {
  supported_ = !key_.empty();
  Report([this] {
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
  Report([this] { mob_.pause(); });
}

void UmengManager::resume() {
  Report([this] { mob_.resume(); });
}

void UmengManager::eventWithLabel(std::string_view id, std::string_view label) {
  Report([&] { mob_.eventWithLabel(id, label); });
}

void UmengManager::beginEvent(std::string_view id) {
  Report([&] { mob_.beginEvent(id); });
}

void UmengManager::endEvent(std::string_view id) {
  Report([&] { mob_.endEvent(id); });
}

}  // namespace device
