// stream_event.h
// What the chat's server says, as `Stream` tells it.
#pragma once

#include "base/events/event.h"

namespace social {

struct StreamEvent : base::Event {
  // The types; what `data` holds stands in stream_words.cpp.
  static constexpr std::string_view LOGINRESPONSE = "loginresponse", WORLDCHANNEL = "worldchannel",
                                    GROUPCHANNEL = "groupchannel", PERSONCHANNEL = "personchannel",
                                    WORLDRESPONSE = "worldresponse",
                                    GROUPRESPONSE = "groupresponse",
                                    PERSONRESPONSE = "personresponse",
                                    WORLDCHANNELCMD = "worldchannelcmd",
                                    GROUPCHANNELCMD = "groupchannelcmd",
                                    PERSONCHANNELCMD = "personchannelcmd",
                                    ENTER_GROUP = "entergroup", LEAVE_GROUP = "leavegroup",
                                    MAP_MOVE = "move", MAP_BODYCHANGE = "bodychange",
                                    MAP_ADDPLAER = "addplayer", MAP_DELPLAYER = "delplayer",
                                    MAP_LEVELCHANGE = "levelchange", MAP_PLAYACTION = "playaction",
                                    MAP_SPEEDCHANGE = "speedchange", VIPCHANGE = "vipchange",
                                    URL_RESPOND = "urlrespond", URL_DATA = "urldata",
                                    RELOGIN = "relogin", CONNECTCLOSE = "connectclose";

  StreamEvent(std::string_view type, double timestamp = 0, std::int32_t packageID = 0, int code = 0,
              base::Value data = nullptr)
      : Event(type, std::move(data)), timestamp(timestamp), packageID(packageID), code(code) {}

  const double timestamp;  // ms since 1970
  const std::int32_t packageID;
  const int code;
};

}  // namespace social
