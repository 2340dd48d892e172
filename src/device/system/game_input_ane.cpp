#include "device/system/game_input_ane.h"

namespace device {

void GameInputAne::Init() {
  extension_ = extensions_.Find("com.oru.gameInputIos");
  if (!extension_) return;
  listener_ = extension_->Listen("status", {this, &GameInputAne::OnStatus});
  supported_ = extension_->Call("IsSupport").toBool();
}

double GameInputAne::getValueByKey(int key) {
  return extension_ ? extension_->Call("getValueByKey", {key}).numberOr(0) : 0;
}

void GameInputAne::Release() {
  listener_.Cancel();
  extension_.reset();
}

void GameInputAne::OnStatus(base::Event& event) {
  const auto& status = static_cast<platform::native::StatusEvent&>(event);
  if (status.level != "connect" || status.code.empty()) return;
  platform::native::StatusEvent connection(status.code, CONNECTSTATUS);
  Dispatch(connection);
}

}  // namespace device
