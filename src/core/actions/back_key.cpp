#include "core/actions/back_key.h"

#include "core/names.h"

namespace core {

void BackKey::Exit(bool hard) {
  if (CloseWhatIsOnTop()) return;
  if (facade_.curState() & BACK_TO_HOUSE_STATE) return facade_.SetState(STATE_HOUSE);
  if (hard && !session_.isExiting) slots_.channel.exit();
}

// True also where the key must do nothing.
bool BackKey::CloseWhatIsOnTop() {
  if (slots_.setUserName.hasInit()) {
    slots_.setUserName.closeMe();
    return true;
  }
  if (loadingTip_.isShow() || slots_.guide.isGuide()) return true;
  if (facade_.curState() == STATE_GAME) return true;
  if (slots_.panels.IsModuleRun()) {
    slots_.panels.ReleaseLastModule();
    return true;
  }
  const ViewItem* box = facade_.retrieveUi(ModuleConfige::msgbox);
  if (!box || box->state() != ViewItem::STATE_WORK) return false;
  facade_.DispatchEvent(ModuleConfige::msgbox, ConstMsgBox::closeCurMsg);
  return true;
}

}  // namespace core
