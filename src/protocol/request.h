// request.h
// The numbers of the game calls, as client and server know them.
#pragma once

namespace protocol {

enum class Request : int {
  GETINFO_CFG = 0,   // configuration tables
  GETINFO_USER = 1,  // parts of a player's record
  GET_ALLCFGVER = 2,
  PLAYER_LOOKUP = 3,  // names and head pictures of players
  HEARTBEAT = 4,
  OFFLINE_AWARD = 7,
  FILL_STAMINA = 11,

  // The player's profile
  CHANGE_NICKNAME = 100,
  CHANGE_HEAD_SYSTEM = 101,
  RANDOM_NICKNAME = 102,
  BIND_ACCOUNT = 110,
  INFORMATION_TEXT = 111,
  CHANGE_HEAD_CUSTOM = 112,

  // Items and heroes
  THROW_PROP = 213,
  USE_PROP = 214,
  SKILL_LEVEL = 244,
  ROLE_GROW = 333,
  ROLE_UNLOCK = 334,
  OPEN_JUMP_SKILL = 336,
  PRACTICE_FIGHT = 337,

  // Map and stages
  CHAPTER_BEST_REWARD = 446,  // every stage with the best grade
  SWEEP = 447,
  BUY_PLAYS = 449,
  SHARE_REWARD = 450,
  CHAPTER_PASS_REWARD = 451,  // every stage won

  // Guilds
  GUILD_LIST = 470,
  GUILD_INFO = 471,
  GUILD_CREATE = 472,
  GUILD_APPOINT = 473,
  GUILD_APPLY = 474,
  GUILD_ANSWER_APPLICATION = 475,
  GUILD_LEAVE = 476,
  GUILD_LOG = 477,
  GUILD_DISSOLVE = 478,
  GUILD_EXPEL = 479,
  GUILD_EDIT = 480,
  GUILD_SEIZE = 488,
  GUILD_WELFARE = 489,
  GUILD_ACTION = 1414,  // mail, level-up, ranking fight, its reward and pictures, by `ht`

  SAVE_RECORD_VALUE = 1001,
  STATISTIC = 1002,
  VOICE_FEE = 1107,
  SEND_BULLET_COMMENT = 1108,
  GET_BULLET_COMMENTS = 1109,
  FIGHT_ASK = 1110,

  // Other players and mail
  USER_ATTENTION = 1201,
  USER_BLACKLIST = 1202,
  MAIL_GETMSG = 1203,
  MAIL_CHATMSG = 1204,
  MAIL_CHATWITHOTHERMSG = 1205,
  MAIL_SENDCHATMSG = 1206,
  MAIL_GETMSGPROP = 1207,

  // Skills, clothing, bag and shop
  SKILL_LV_UP = 1301,
  CLOTH_BUY = 1302,
  CLOTH_EQUIP = 1303,
  CLOTH_FORGE = 1304,
  CLOTH_GETFIXPROPERTY = 1305,
  OEPN_BAG_CELL = 1311,  // spelt so on the other side, too
  SELL_NORMAL_PROP = 1312,
  GET_NORMAL_PROP_FOR_SELL = 1313,
  BUY_NORMAL_PROP = 1314,
  GET_JIFEN_PROP_FOR_SELL = 1315,
  GET_CHONGZHI_PROP_FOR_SELL = 1316,

  HELP_PANEL = 2345,
  DAILY_MISSION = 4000,
  ACTIVITY_REWARD = 4461,
  ACTIVITY_PANEL = 5422,
  CHAPTER_RANKING = 43210,
  ACTIVITY_RANKING = 43211,
  FIGHT_TICKET = 44444,
  FIGHT_RESULT = 44445,
};

}  // namespace protocol
