// cmd_act.h
// The start: thirteen steps, each of which begins when those that it needs are done. Signing out
// begins again with the steps that belong to a player.
//
//   {type: "gameStart", startType}     1: the program starts, 2: somebody else signs in
//   {type: "finishStep", stepName}     what a step has waited for is there
#pragma once

#include "core/patterns/base_command.h"
#include "shell/shell.h"

namespace shell {

class CmdAct : public core::BaseCommand {
 public:
  CmdAct(core::GameManager& game, ui::SLUIMaker& maker, Shell& shell);
  void execute(core::NoticeEvent& event) override;

 private:
  static constexpr int kProgram = 1, kPlayer = 2;
  enum class State { Pending, Running, Done };
  struct Step {
    std::string_view name;
    void (CmdAct::*fun)();
    bool again;  // also for another player
    std::vector<std::string_view> premise;
  };
  static const std::vector<Step> kSteps;

  void GameStart(int startType);
  void FinishStep(std::string_view name);
  void RunReady();
  bool isDone(std::string_view name) const;
  void Relogin();
  void Release();
  // What a step threw, or what it cannot do without: told, and then everything begins again.
  void Fail(const std::string& text);

  void InitBase();
  void LoadSource();
  void InitCfg();
  void Support();
  void InitDevice();
  void OnLayers();
  void InitServer();
  void InitSource();
  void Login();
  void NewPlayer();
  void LoadConData();
  void LoadUsrData();
  void OnUsrData(bool found);
  void EnterChat();
  void PreLoadRes();
  void EnterGame();

  void OnLife(base::Event& event);
  void OnPinch(const device::Click& click);
  void OnChange(core::NoticeEvent& event);
  void AskToLeave();
  base::Value Own(const char* path);  // of the own record, which is here

  ui::SLUIMaker& maker_;
  Shell& shell_;
  std::map<std::string_view, State> states_;
  int start_ = 0;  // counts them: answers to an older one finish nothing
  base::Value sources_;  // what the device had to read before anything could be shown
  double lastDistance_ = 0;
  bool isUmeng_ = false;
  base::Scope scope_;
};

}  // namespace shell
