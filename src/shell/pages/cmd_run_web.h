// cmd_run_web.h
// Opens pages of the web, in the system's browser or inside the game; see `GameManager::ShowWeb`.
// Where the device has no view for pages, all of them go to the browser.
#pragma once

#include "core/patterns/base_command.h"

namespace shell {

class CmdRunWeb : public core::BaseCommand {
 public:
  using BaseCommand::BaseCommand;
  void execute(core::NoticeEvent& event) override;

 private:
  void Show(const std::string& url, bool inside);
  void OpenOutside(const std::string& url);
};

}  // namespace shell
