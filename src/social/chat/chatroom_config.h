// chatroom_config.h
// How the chat looks and what it says: res/cfg/chatroomConfig.cfg.
#pragma once

#include <string>
#include <vector>

#include "base/value/value.h"

namespace social {

struct ChatroomConfig {
  struct Face {
    std::string id;         // "/wx" in a message
    std::string className;  // of the library's moving picture
    std::string desc;       // "[微笑]", where there is no room for it
  };

  ChatroomConfig() = default;
  explicit ChatroomConfig(const base::Value& file);

  std::vector<Face> iconFace;  // in the order of the panel
  int iconLimit = 10;          // faces in one message; more stay text
  int recordNum = 100;         // lines of a channel
  double msgFormatWorldTime = 6000, msgFormatPersonTime = 6000;  // ms between two messages
  std::string msgFormatWorld, msgFormatGroup, msgFormatPerson;   // markup with placeholders
  // Markup that the log itself says.
  std::string speakTimeOut;  // "[time]"
  std::string canotRepeat, notConnected;
  std::string targetoffline;  // "[name]"
  std::string noTarget = "<font size=\"20\" color=\"#ff0000\">私聊对象不存在</font>";
  std::string noGuild = "<font size=\"20\" color=\"#ff0000\">您不在任何帮会中</font>";
};

}  // namespace social
