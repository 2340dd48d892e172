// sf_config.h
// The hub's buttons: by what keys they are known, what they show and where they stand. Which of
// them are open is said by the table "localPubinfo".
#pragma once

#include <array>
#include <string_view>

#include "core/mvc/module_rows.h"

namespace hub::SfConfig {

// The cards of the ring and the buttons of the two tables below. Keys are also part of the names of
// their pictures and stand in tables.
inline constexpr std::string_view ROLE_BTN = "ROLE_BTN", FIGHT_BTN = "FIGHT_BTN",
                                  FUBEN_BTN = "FUBEN_BTN", LIANMENG_BTN = "LIANMENG_BTN",
                                  ACTIVITY = "ACTIVITY";
inline constexpr std::string_view MORE_BTN = "MORE_BTN", BAG_BTN = "BAG_BTN",
                                  BAOXIANG_BTN = "BAOXIANG_BTN";
inline constexpr std::string_view EMAIL_BTN = "EMAIL_BTN", CHAT_ROOM = "CHAT_ROOM",
                                  SET_BTN = "SET_BTN", MOVIE_BTN = "MOVIE_BTN",
                                  COLLECT_BTN = "COLLECT_BTN", USERACCOUNT_BTN = "USERACCOUNT_BTN";

// Everything else that can be touched.
inline constexpr std::string_view HEAD = "HEAD", VIP = "VIP", GAME_MONEY = "GAME_MONEY",
                                  USER_MONEY = "USER_MONEY", LIFE = "LIFE",
                                  CLICK_AREA = "CLICK_AREA", CHANGE_ARROW = "CHANGE_ARROW",
                                  HERO_LEFT = "HERO_LEFT", HERO_RIGHT = "HERO_RIGHT",
                                  XSC_Btn = "XSC_Btn", TIME_ACTIVITY = "TIME_ACTIVITY",
                                  TASK_BTN = "TASK_BTN", LIFE_WIN = "LIFE_WIN",
                                  IMPROVE_LIFE = "IMPROVE_LIFE", FILL_LIFE = "FILL_LIFE";
// Known to the router, without a button of their own.
inline constexpr std::string_view COMMUNITY_BTN = "COMMUNITY_BTN", CLOTHES_BTN = "CLOTHES_BTN",
                                  XIANGZI = "XIANGZI";

// A card of the ring: its ground, what is drawn on it, and its name.
struct Card {
  std::string_view key;
  std::array<std::string_view, 3> className;
};
// In the order of the ring; the second one starts in front.
inline constexpr Card scrollBtnConfig[] = {
    {ROLE_BTN, {"card_ROLE_BTN", "card_ROLE_BTN_back", "card_ROLE_BTN_name"}},
    {FIGHT_BTN, {"card_FIGHT_BTN", "card_FIGHT_BTN_back", "card_FIGHT_BTN_name"}},
    {FUBEN_BTN, {"card_FUBEN_BTN", "card_FUBEN_BTN_back", "card_FUBEN_BTN_name"}},
    {LIANMENG_BTN, {"card_LIANMENG_BTN", "card_LIANMENG_BTN_back", "card_LIANMENG_BTN_name"}},
    {ACTIVITY, {"card_ACTIVITY", "card_ACTIVITY_back", "card_ACTIVITY_name"}},
};

enum class Badge { None = -1, News = 0, Count = 1 };

struct Button {
  std::string_view key, className;
  int spacex, spacey;  // from the screen's right and bottom edge, in design pixels
  Badge cornerIcon;
};

// At the lower right.
inline constexpr Button atfUIBtnConfig[] = {
    {MORE_BTN, "btn_MORE_BTN", 20, 20, Badge::None},
    {BAG_BTN, "btn_BAG_BTN", 130, 20, Badge::News},
    {BAOXIANG_BTN, "btn_BAOXIANG_BTN", 240, 20, Badge::News},
};

// Fly out of the more button.
inline constexpr Button moreBtnConfig[] = {
    {EMAIL_BTN, "btn_EMAIL_BTN", 20, 126, Badge::Count},
    {CHAT_ROOM, "btn_CHAT_ROOM", 130, 126, Badge::None},
    {SET_BTN, "btn_SET_BTN", 20, 230, Badge::None},
    {USERACCOUNT_BTN, "btn_USERACCOUNT_BTN", 130, 230, Badge::None},
    {MOVIE_BTN, "btn_MOVIE_BTN", 240, 126, Badge::None},
    {COLLECT_BTN, "btn_COLLECT_BTN", 240, 230, Badge::None},
};
// Seconds. The more button waits for flights of exactly this time.
inline constexpr double kMoreBtnTime = 0.25;

// Screens that cover the whole window. The hero screen covers the hero until it has placed him
// itself.
inline constexpr int allWinModule = core::StatesWith(core::HidesView);

}  // namespace hub::SfConfig
