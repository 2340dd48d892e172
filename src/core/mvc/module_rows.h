// module_rows.h
// All about a module's screen in one row: its place among the others, and what it does to the
// house. Whoever wants a set of screens works it out from here:
//
//   if (curState() & StatesWith(HidesTop)) …
#pragma once

#include "core/names.h"
#include "core/screen_state.h"

namespace core {

enum ScreenTrait : int {
  OverHub = 1 << 0,     // the hub stays built under it, and the back key leads there
  BackToHub = 1 << 1,   // the key does, though the hub is built anew
  HidesView = 1 << 2,   // it covers the whole window: nobody sees the hub's hero behind it
  HidesTop = 1 << 3,    // nor the head and the money above him
  HidesCards = 1 << 4,  // it would lie over the hub's cards
  ShowsHero = 1 << 5,   // the hub's hero, or who still sleeps, and nothing beside him
  ForScripts = 1 << 6,  // scripts may open it
  Unseen = 1 << 7,      // no state shows or closes it
};

struct ScreenRow {
  Text name;
  int pow, state, traits = 0;  // see `ModuleRow`
};
inline constexpr ScreenRow kScreenRows[] = {
    {ModuleConfige::shell, 0, STATE_IDLE, Unseen},
    {ModuleConfige::msgbox, 1000, STATE_SHOWMSG},
    {ModuleConfige::openShow, 0, STATE_OPENSHOW},
    {ModuleConfige::userAccount, 1, STATE_LOGIN},
    {ModuleConfige::map, 10, STATE_MAP, OverHub | HidesView | HidesTop | ForScripts},
    {ModuleConfige::shop, 10, STATE_SHOP, OverHub | HidesView | ForScripts},
    {ModuleConfige::chatroom, 10, STATE_CHARROOM, OverHub | HidesView | HidesTop | ForScripts},
    {ModuleConfige::role, 10, STATE_ROLE, OverHub | HidesView | HidesTop | ShowsHero | ForScripts},
    {ModuleConfige::safehouse, 10, STATE_HOUSE, ForScripts},
    {ModuleConfige::game, 10, STATE_GAME},
    {ModuleConfige::gameSet, 20, STATE_GAMESET, OverHub | HidesView | ForScripts},
    {ModuleConfige::bag, 10, STAGE_BAG, OverHub | HidesView | ForScripts},
    {ModuleConfige::mail, 10, STATE_MAIL, OverHub | HidesView | HidesTop | ForScripts},
    {ModuleConfige::gang, 10, STATE_GANG, OverHub | HidesView | HidesTop | ForScripts},
    {ModuleConfige::tester, 10, 0},
    {ModuleConfige::grow, 10, STATE_GROW, OverHub | ShowsHero | ForScripts},
    {ModuleConfige::web, 10, STATE_WEB, BackToHub},
    {ModuleConfige::dayMission, 10, STATE_DAYMISSION, OverHub | HidesCards | ForScripts},
    // Without a module: only the hub, behind a panel.
    {"", 0, STATE_ACTIVITY | STATE_MOVIE | STATE_ROLEATLAS, OverHub},
};

// The screens that have one of these traits.
constexpr int StatesWith(int traits) {
  int states = 0;
  for (const ScreenRow& row : kScreenRows) states |= row.traits & traits ? row.state : 0;
  return states;
}

// The screens that the back key leaves for the hub.
inline constexpr int BACK_TO_HOUSE_STATE = StatesWith(OverHub | BackToHub);

}  // namespace core
