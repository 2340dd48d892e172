#include "guild/gang.h"

namespace guild {

using core::ModuleConfige::gang, core::ModuleConfige::shell;
using core::ConstShell::cmdDataTypeChange, core::ConstShell::cmdDataTypeDelete;

Gang::Gang(core::GameManager& game, shell::Shell& shell, const WriteLetter& writeLetter)
    : BaseUi(game),
      desk_(shell, writeLetter),
      list_(MakeRef<GangList>(desk_)),
      detail_(MakeRef<GangDetail>(desk_)) {
  list_->closed = {this, &Gang::OnListClosed};
  detail_->closed = {this, &Gang::Leave};
  detail_->wantsAllGuilds = {this, [this] {
                               detail_->sleep();
                               list_->init();
                             }};
}

void Gang::init() {
  if (std::exchange(open_, true)) return;
  AddEventListener(shell, cmdDataTypeChange, {this, &Gang::OnRecord});
  AddEventListener(shell, cmdDataTypeDelete, {this, &Gang::OnRecord});
  AddEventListener(gang, ConstGang::gangDetailDataChange, {this, &Gang::OnChange});
  GetUsrData({"0", "4.nickName"}, {this, &Gang::OnData});
  GetConData({"gang"}, {this, &Gang::OnData});
}

void Gang::release() {
  if (!std::exchange(open_, false)) return;
  RemoveEventListener(shell, cmdDataTypeChange, {this, &Gang::OnRecord});
  RemoveEventListener(shell, cmdDataTypeDelete, {this, &Gang::OnRecord});
  RemoveEventListener(gang, ConstGang::gangDetailDataChange, {this, &Gang::OnChange});
  HideLoadTip();
  list_->release();
  detail_->release();
  desk_.userData0 = desk_.gangCfgObj = Value();
  shownFor_.clear();
  GetStateItem<core::StateGang>().clearStyle();
}

void Gang::OnData(const Value& names, const Value& values) {
  if (!open_) return;
  for (std::size_t i = 0; i < names.size(); ++i) {
    const std::string name = names[i].toText();
    if (name == "0") desk_.userData0 = values[i];
    if (name == "gang") desk_.gangCfgObj = values[i];
    if (name == "4.nickName") desk_.nickNameSet = !values[i].textOr("").empty();
  }
  const bool misses = names[0].toText() == "gang" ? !desk_.gangCfgObj.isRecord()
                                                  : !desk_.userData0.isRecord();
  if (misses) {
    AddMsg(desk_.text("loadDataError"));
    return Leave();
  }
  if (desk_.userData0.isRecord() && desk_.gangCfgObj.isRecord()) Choose();
}

void Gang::Choose() {
  if (!open_ || !desk_.userData0.isRecord() || !desk_.gangCfgObj.isRecord()) return;
  const std::string id = desk_.gangId();
  if (id != shownFor_ || id.empty()) {
    detail_->release();
    if (!id.empty()) list_->release();
  }
  shownFor_ = id;
  if (id.empty()) return list_->init();
  auto& state = GetStateItem<core::StateGang>();
  detail_->init(std::exchange(state.gangModuleIndex, 0));
}

void Gang::OnListClosed() {
  list_->release();
  detail_->isOpen() ? detail_->awake() : Leave();
}

// Paths of the player's record that have changed, or gone.
void Gang::OnRecord(core::NoticeEvent& event) {
  bool isNamed = false, asked = false, moved = false;
  for (const Value& path : event.body.items()) {
    const std::string_view text = path.text();
    isNamed |= text.find("4.nickName") != text.npos;
    asked |= text.find("0.gang.apply") != text.npos;
    moved |= text.find("0.gang.id") != text.npos;
  }
  if (isNamed) desk_.nickNameSet = true;
  if (asked) list_->releaseLittleUi();
  if (isNamed || asked || moved) Choose();
}

// The record that an answer brought, and the part of the own guild that shows it.
void Gang::OnChange(core::NoticeEvent& event) {
  Value record = event.body;
  const std::string view = record["moduleKey"].textOr("");
  record.Remove("moduleKey");
  desk_.own->resetGangData(record);
  detail_->refreshViewByKey(view);
}

}  // namespace guild
