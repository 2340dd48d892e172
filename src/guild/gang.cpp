#include "guild/gang.h"

#include "core/server/doubt.h"
#include "guild/cmd_gang.h"

namespace guild {

Gang::Gang(core::GameManager& game, shell::Shell& shell, const WriteLetter& writeLetter)
    : BaseUi(game),
      desk_(shell, writeLetter),
      list_(MakeRef<GangList>(desk_)),
      detail_(MakeRef<GangDetail>(desk_)) {
  const base::Callback<> leave{this, [this] { Leave(this->game); }};
  desk_.all->missed = desk_.own->missed = detail_->closed = leave;
  list_->closed = {this, &Gang::OnListClosed};
  detail_->wantsAllGuilds = {this, [this] {
                               detail_->sleep();
                               list_->init();
                             }};
}

void Gang::init() {
  using core::Player;
  opening.Own(game.player.Listen(Player::kAccount | Player::kProfile, {this, &Gang::OnRecord}));
  opening.Own(AddEventListener(core::ModuleConfige::gang, ConstGang::gangDetailDataChange,
                               {this, &Gang::OnChange}));
  opening.Own(AddEventListener(core::ModuleConfige::shell, core::kCaughtUp,
                               {this, [this](core::NoticeEvent&) { AskAgain(); }}));
  Choose();
}

void Gang::release() {
  HideLoadTip();
  list_->release();
  detail_->release();
  shownFor_ = {};
  GetStateItem<core::StateGang>().clearStyle();
}

Gang::Visitor Gang::visitor() const {
  return {desk_.gangId(), desk_.gang()["apply"].textOr(""), game.player.profile.name()};
}

void Gang::Choose() {
  const std::string former = std::exchange(shownFor_, visitor()).guild;
  const std::string& id = shownFor_.guild;
  if (id != former || id.empty()) detail_->release();
  if (id.empty()) return list_->init();
  if (id != former) list_->release();
  detail_->init(std::exchange(GetStateItem<core::StateGang>().gangModuleIndex, 0));
}

void Gang::OnListClosed() {
  list_->release();
  detail_->isOpen() ? detail_->awake() : Leave(game);
}

// Most of what changes says nothing here, such as his money.
void Gang::OnRecord() {
  if (visitor() == shownFor_) return;
  list_->CloseCard();
  Choose();
}

// The record that an answer brought, and the part of the own guild that shows it.
void Gang::OnChange(core::NoticeEvent& event) {
  Value record = event.body;
  const std::string view = record["moduleKey"].textOr("");
  record.Remove("moduleKey");
  desk_.own->resetGangData(record);
  detail_->refreshViewByKey(view);
}

// Somebody's answer was lost: the guilds may be others now.
void Gang::AskAgain() {
  if (detail_->isOpen()) detail_->Renew();
  if (list_->isOpen()) list_->Renew();
}

}  // namespace guild
