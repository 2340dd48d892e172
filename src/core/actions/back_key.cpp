#include "core/actions/back_key.h"

#include "core/mvc/module_rows.h"

namespace core {

namespace {

const base::Name kPressed = "back";

}  // namespace

base::Handle<> BackKey::Over(base::Dispatcher::Listener listener) {
  return over_.Listen(kPressed, std::move(listener), ++count_);
}

void BackKey::Exit(bool hard) {
  if (CloseWhatIsOnTop(hard)) return;
  if (facade_.curState() & BACK_TO_HOUSE_STATE) return facade_.SetState(STATE_HOUSE);
  if (hard && !session_.isExiting) slots_.channel.exit();
}

bool BackKey::isSpokenTo() {
  const ViewItem* box = facade_.retrieveUi(ModuleConfige::msgbox);
  return box && box->state() == ViewItem::STATE_WORK;
}

// True also where the key must do nothing.
bool BackKey::CloseWhatIsOnTop(bool hard) {
  if (slots_.setUserName.hasInit() && !isSpokenTo()) {
    slots_.setUserName.closeMe();
    return true;
  }
  if (loadingTip_.isShow() || slots_.guide.isShown()) return true;
  const bool fights = facade_.curState() == STATE_GAME;
  if (fights && !hard) return true;  // two thumbs on stick and buttons are no pinch
  if (isSpokenTo()) {
    facade_.DispatchEvent(ModuleConfige::msgbox, ConstMsgBox::closeCurMsg);
    return true;
  }
  if (slots_.panels.IsModuleRun()) {
    slots_.panels.ReleaseLastModule();
    return true;
  }
  return !over_.Dispatch(kPressed) || fights;
}

}  // namespace core
