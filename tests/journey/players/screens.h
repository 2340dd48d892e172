// screens.h
// The screens that lead from the hub and back, for who walks through all of them.
#pragma once

#include "core/screen_state.h"

struct Screen {
  const char* name;
  int state;
};

inline constexpr Screen kScreens[] = {
    {"hub", core::STATE_HOUSE},       {"map", core::STATE_MAP},
    {"bag", core::STAGE_BAG},         {"shop", core::STATE_SHOP},
    {"hero", core::STATE_ROLE},       {"heroes", core::STATE_GROW},
    {"chat", core::STATE_CHARROOM},   {"guild", core::STATE_GANG},
    {"mail", core::STATE_MAIL},       {"missions", core::STATE_DAYMISSION},
    {"settings", core::STATE_GAMESET}};
