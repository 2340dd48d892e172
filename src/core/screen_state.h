// screen_state.h
// The modules by name, and what the player is looking at: one bit for each screen, so that a module
// can name all screens in which it is shown. What a screen is like stands in its row
// (`core/mvc/module_rows.h`).
#pragma once

#include <string_view>

namespace core {

using Text = std::string_view;

namespace ModuleConfige {
inline constexpr Text shell = "shell", msgbox = "msgbox", openShow = "openShow",
                      userAccount = "userAccount", map = "map", shop = "shop",
                      chatroom = "chatroom", role = "role", safehouse = "safehouse", game = "game",
                      gameSet = "gameSet", bag = "bag", mail = "mail", gang = "gang",
                      tester = "tester", grow = "grow", web = "web", dayMission = "dayMission";
}  // namespace ModuleConfige

enum ScreenState : int {
  STATE_SHOWMSG = -1,    // the message box, which stands above every screen
  STATE_OPENSHOW = 1,    // opening video
  STATE_LOGIN = 1 << 1,  // title, accounts, choice of the server
  STATE_GAME = 1 << 2,   // a fight
  STATE_HOUSE = 1 << 3,  // the hub
  STATE_MAP = 1 << 4,    // choice of the stage
  STATE_SHOP = 1 << 5,
  STATE_CHARROOM = 1 << 6,  // chat
  STATE_ROLE = 1 << 7,      // a hero's strength, skills and clothes
  STATE_GAMESET = 1 << 8,   // settings
  STAGE_BAG = 1 << 9,
  STATE_MAIL = 1 << 10,
  STATE_GANG = 1 << 11,      // guild
  STATE_GROW = 1 << 12,      // awaken and unlock heroes
  STATE_ACTIVITY = 1 << 13,  // only the hub, behind a panel; so are the film and the atlas
  STATE_IDLE = 1 << 14,      // nothing
  STATE_WEB = 1 << 15,       // a web page
  STATE_MOVIE = 1 << 16,
  STATE_TESTER = 1 << 17,  // nothing
  STATE_ROLEATLAS = 1 << 18,
  STATE_DAYMISSION = 1 << 19,
};

}  // namespace core
