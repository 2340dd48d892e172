// cmd_game_set.h
// What players change of themselves, as dialogs and settings ask for it; see `kTypes` for who does
// what:
//
//   {type: cmdTypeClose}             to where the settings were opened from
//   {type: cmdTypeCopyId}            the player's id, for other programs
//   {type: cmdTypeBoundEmail, Account, passWord, oldpassWord}      null: a guest binds himself
//   {type: cmdTypeChangeHeadSystem, headId}
//   {type: cmdTypeChangeHeadCustom, headBmd}                       a Bitmap
//   {type: cmdTypeNickName, nickName, setName}                     setName: it is the first one
//   {type: getRandomUserName, sex}
#pragma once

#include "core/patterns/base_command.h"

namespace shell {

class ProxyGameSet;

class CmdGameSet : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;

 private:
  struct Type {
    core::Text name;
    void (CmdGameSet::*run)(const base::Value& body);
  };
  static const Type kTypes[];

  base::Ref<ProxyGameSet> proxy();
  void Close(const base::Value& body);
  void CopyId(const base::Value& body);
  void BindEmail(const base::Value& body);
  void ChangeHeadSystem(const base::Value& body);
  void ChangeHeadCustom(const base::Value& body);
  void ChangeName(const base::Value& body);
  void ProposeName(const base::Value& body);
};

}  // namespace shell
