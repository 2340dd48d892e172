// What players change of themselves, and how they choose a server.
#include "core/mvc/facade.h"
#include "core/states/state_records.h"
#include "shell/account/sl_select_server.h"
#include "showroom/shell/shell_page.h"

namespace showroom {
namespace {

// Two pages share this class, because both enter STATE_GAMESET and differ only in the type that
// they leave in its record. The subclasses fix the type, so that each can be made from the
// application alone.
class Settings : public ShellPage {
 public:
  Settings(platform::app::Application& app, int type) : ShellPage(app), type_(type) {}

 private:
  void Enter() override {
    // The type is written before the state changes, so that whatever the change sets off already
    // finds it.
    game.facade.GetStateItem<core::StateSet>().type = type_;
    game.SetState(core::STATE_GAMESET);
  }
  const int type_;
};

class SettingsPage : public Settings {
 public:
  explicit SettingsPage(platform::app::Application& app) : Settings(app, 0) {}
};
class CardPage : public Settings {
 public:
  explicit CardPage(platform::app::Application& app) : Settings(app, 1) {}
};

// Enters no other state: the shell's own form is started directly once the guest is in.
class NicknamePage : public ShellPage {
 public:
  using ShellPage::ShellPage;

 private:
  void Enter() override { shell.setUserName->init(); }
};

class ServersPage : public ShellPage {
 public:
  explicit ServersPage(platform::app::Application& app)
      : ShellPage(app), chooser_(base::MakeRef<shell::SLSelectServer>(maker)) {}

 private:
  void Enter() override {
    constexpr const char* kNames[] = {"1.梧桐街", "2.老码头", "3.钟楼巷", "4.天台路"};
    shell::SLSelectServer::Servers servers;
    for (int i = 0; i < 4; ++i) {
      const auto server = base::MakeRef<net::ServerItem>();
      server->name = kNames[i];
      // Gives the rows different values: 2, -1, 1 and 2 from the first to the last. The second is
      // set apart by hand, as the formula yields only 0 to 2.
      server->cutinto = i == 1 ? -1 : (i + 2) % 3;
      servers.push_back(server);
    }
    // The first server's name is passed for both names, so it has to be one of those in the list.
    chooser_->Init(servers, kNames[0], kNames[0]);
  }
  const base::Ref<shell::SLSelectServer> chooser_;
};

// No argument reveals T, so each page names it. The lambda captures nothing, so it can be kept for
// the whole run.
template <class T>
Page::Open Opener() {
  return [](platform::app::Application& app) { return OpenGamePage<T>(app); };
}

const Page settings("settings", "The settings page: drag a row, or tap it and choose",
                    Opener<SettingsPage>());
const Page card("card", "The player's card: head, name, server and account", Opener<CardPage>());
const Page nickname("nickname", "How a new player is asked for his name", Opener<NicknamePage>());
const Page servers("servers", "The choice among four servers", Opener<ServersPage>());

}  // namespace
}  // namespace showroom
