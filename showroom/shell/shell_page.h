// shell_page.h
// A page on the whole game with its shell, where a guest has signed in: screens find tables, his
// record and their texts.
#pragma once

#include "showroom/game/guest.h"
#include "showroom/ui/game_page.h"
#include "shell/shell.h"

namespace showroom {

class ShellPage : public GamePage {
 public:
  explicit ShellPage(platform::app::Application& app);

 protected:
  // He is in.
  virtual void Enter() = 0;
  // What stands behind the page's name.
  const std::vector<std::string>& words() const { return words_; }

  const Temporary folder;
  shell::Shell shell;
  Guest guest;

 private:
  void Open() override;

  const std::vector<std::string> words_;
};

}  // namespace showroom
