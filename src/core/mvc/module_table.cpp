#include "core/mvc/module_table.h"

#include "core/names.h"

namespace core {

ModuleTable ModuleConfige::MODULE_MAP() {
  // The hub stays built under every screen that is opened from it.
  constexpr int kOverHub = STATE_HOUSE | STATE_ROLE | STATE_CHARROOM | STATE_SHOP | STATE_MAP |
                           STATE_GAMESET | STAGE_BAG | STATE_MAIL | STATE_GROW | STATE_ACTIVITY |
                           STATE_MOVIE | STATE_ROLEATLAS | STATE_DAYMISSION | STATE_GANG;
  struct Row {
    Text name;
    int pow, defaultState, state;
  };
  constexpr Row kRows[] = {
      {shell, 0, STATE_IDLE, 0},
      {msgbox, 1000, STATE_SHOWMSG, STATE_SHOWMSG},
      {openShow, 0, STATE_OPENSHOW, STATE_OPENSHOW},
      {userAccount, 1, STATE_LOGIN, STATE_LOGIN},
      {map, 10, STATE_MAP, STATE_MAP},
      {shop, 10, STATE_SHOP, STATE_SHOP},
      {chatroom, 10, STATE_CHARROOM, STATE_CHARROOM},
      {role, 10, STATE_ROLE, STATE_ROLE},
      {safehouse, 10, STATE_HOUSE, kOverHub},
      {game, 10, STATE_GAME, STATE_GAME},
      {gameSet, 20, STATE_GAMESET, STATE_GAMESET},
      {bag, 10, STAGE_BAG, STAGE_BAG},
      {mail, 10, STATE_MAIL, STATE_MAIL},
      {gang, 10, STATE_GANG, STATE_GANG},
      {tester, 10, 0, 0},
      {grow, 10, STATE_GROW, STATE_GROW},
      {web, 10, STATE_WEB, STATE_WEB},
      {dayMission, 10, STATE_DAYMISSION, STATE_DAYMISSION},
  };
  ModuleTable table;
  for (const Row& row : kRows) {
    table.push_back({.name = std::string(row.name),
                     .pow = row.pow,
                     .defaultState = row.defaultState,
                     .state = row.state});
  }
  return table;
}

}  // namespace core
