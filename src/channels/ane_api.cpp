#include "channels/ane_api.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "channels/stores/ane91.h"
#include "channels/stores/anzhi_ane.h"
#include "channels/stores/appstore_ane.h"
#include "channels/stores/haima_ane.h"
#include "channels/stores/itools_ane.h"
#include "channels/stores/kuaiyong_ane.h"
#include "channels/stores/pp_ane.h"
#include "channels/stores/qihoo_ane.h"
#include "channels/stores/uc_ane.h"
#include "channels/stores/xyzs_ane.h"
#include "channels/stores/yijie_ane.h"
#include "channels/stores/zfb_ane.h"

namespace channels {

namespace {

// The wrapper does it.
constexpr core::Text kForward = "forward";

template <class Wrapper>
base::Ref<IAne> Make(core::GameManager& game) {
  return base::MakeRef<Wrapper>(game);
}

}  // namespace

struct AneApi::Row {
  core::Text text, aneName;
  base::Ref<IAne> (*make)(core::GameManager&);
  core::Text startLoad, enterForumCenter, enterUserCenter, logout, exit;
};

// clang-format off
const AneApi::Row AneApi::kTable[] = {
    {"xyzs", "XyzsAne", Make<XyzsAne>, kForward, kForward, kForward, kForward, ANE_EXIT_NO},
    {"pp", "PpAne", Make<PpAne>, kForward, kForward, kForward, kForward, ANE_EXIT_NO},
    {"itools", "ItoolsAne", Make<ItoolsAne>, kForward, ANE_FORUMCENTER_NO, kForward, kForward, ANE_EXIT_NO},
    {"kuaiyong", "KuaiyongAne", Make<KuaiyongAne>, kForward, ANE_FORUMCENTER_NO, kForward, kForward, ANE_EXIT_NO},
    {"oruzfb", "ZfbAne", Make<ZfbAne>, ANE_LOGIN_NO, ANE_FORUMCENTER_NO, ANE_USERCENTER_NO, ANE_LOGINOUT, ANE_EXIT_NO},
    {"m91", "Ane91", Make<Ane91>, kForward, kForward, kForward, kForward, ANE_EXIT_NO},
    {"haima", "HaimaAne", Make<HaimaAne>, kForward, ANE_FORUMCENTER_NO, ANE_USERCENTER_NO, kForward, ANE_EXIT_NO},
    {"appstore", "AppstoreAne", Make<AppstoreAne>, ANE_LOGIN_NO, ANE_FORUMCENTER_NO, ANE_USERCENTER_NO, ANE_LOGINOUT, ANE_EXIT_NO},
    {"yijie", "YijieAne", Make<YijieAne>, kForward, ANE_FORUMCENTER_NO, ANE_USERCENTER_NO, kForward, kForward},
    {"uc", "UcAne", Make<UcAne>, kForward, kForward, kForward, kForward, kForward},
    {"anzhi", "AnzhiAne", Make<AnzhiAne>, kForward, ANE_FORUMCENTER_NO, kForward, kForward, kForward},
    {"qihoo", "QihooAne", Make<QihooAne>, kForward, ANE_FORUMCENTER_NO, ANE_USERCENTER_NO, kForward, kForward},
};
// clang-format on

void AneApi::init(const Selection& item) {
  const auto row = std::find_if(std::begin(kTable), std::end(kTable),
                                [&](const Row& row) { return row.text == item.text; });
  Select(row == std::end(kTable) ? nullptr : row);
  if (!store_) return Answer(ANE_INIT_FAIL);
  base::Value config = item.value.isRecord() ? item.value.Clone() : base::Value::Record();
  for (const auto& [key, value] : item.sourceObj.entries()) config.Set(key, value);
  const bool started = base::Guarded(row_->aneName, [&] { store_->initSDK(config); });
  if (!started) Answer(ANE_INIT_FAIL);
}

// Each store's wrapper is made once and hears its store from then on.
void AneApi::Select(const Row* row) {
  if (row == row_) return;
  row_ = row;
  store_ = row && row->make ? row->make(game_) : nullptr;
  if (store_) store_->Listen(ANE_HANDLER, {this, &AneApi::OnOutcome});
}

// The store, when it can be asked anything.
IAne* AneApi::here() const { return store_ && store_->isHere() ? store_.get() : nullptr; }

template <class Wish>
bool AneApi::Ask(Wish wish) {
  return here() && base::Guarded(row_->aneName, [&] { wish(*here()); });
}

void AneApi::startPay(const base::Value& payObject) {
  if (!payObject.isRecord()) return;
  if (!Ask([&](IAne& store) { store.pay(payObject); })) Answer(ANE_PAY_FAIL);
}

void AneApi::startLoad() { Do(&Row::startLoad, &IAne::login, ANE_LOGIN_FAIL); }
void AneApi::enterForumCenter() {
  Do(&Row::enterForumCenter, &IAne::enterForumCenter, ANE_FORUMCENTER_NO);
}
void AneApi::enterUserCenter() {
  Do(&Row::enterUserCenter, &IAne::enterUserCenter, ANE_USERCENTER_NO);
}

// Every way back to the title waits for "logged out", and every way out of the program for a
// question: these two are answered without a store, too.
void AneApi::logout() {
  here() ? Do(&Row::logout, &IAne::logout, ANE_LOGINOUT) : Answer(ANE_LOGINOUT);
}
void AneApi::exit() { here() ? Do(&Row::exit, &IAne::exit, ANE_EXIT_NO) : Answer(ANE_EXIT_NO); }

void AneApi::Do(core::Text Row::*wish, void (IAne::*call)(), core::Text failed) {
  if (!here()) return;
  const core::Text answer = row_->*wish;
  if (answer == kForward) {
    if (!Ask([&](IAne& store) { (store.*call)(); })) Answer(failed);
  } else if (!answer.empty()) {
    Answer(answer);
  }
}

void AneApi::restoreVerification() {
  Ask([](IAne& store) { store.restoreVerification(); });
}
void AneApi::restoreTransactions() {
  Ask([](IAne& store) { store.restoreTransactions(); });
}
void AneApi::weixinShare(std::string_view title, std::string_view text) {
  if (!Ask([&](IAne& store) { store.weixinShare(title, text); })) Answer(ANE_SHARE_FAIL);
}
void AneApi::setRoleData(const base::Value& role) {
  Ask([&](IAne& store) { store.setRoleData(role); });
}
void AneApi::Forget() {
  Ask([](IAne& store) { store.Forget(); });
}

void AneApi::Answer(core::Text outcome) {
  AneEvent event(outcome, row_ ? row_->aneName : "");
  callbackHandler(event);
}

void AneApi::OnOutcome(base::Event& event) { callbackHandler(static_cast<AneEvent&>(event)); }

}  // namespace channels
