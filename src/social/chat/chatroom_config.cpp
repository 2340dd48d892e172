/*
 * Reads the chat's settings from a parsed file over the defaults of the struct, so a key that is
 * missing keeps its default.
 */
#include "social/chat/chatroom_config.h"

#include <algorithm>

#include "social/chat/chat_markup.h"

namespace social {

ChatroomConfig::ChatroomConfig(const base::Value& file) {
  constexpr int kFewest = 25;  // that many stay when a list is cut
  for (const base::Value& face : file["iconFace"].items()) {
    const std::string className = face["className"].textOr(""), id = face["id"].textOr("");
    // A face without an id, or whose className is no picture name, is left out; the rest keep
    // their order.
    if (!id.empty() && IsPictureName(className)) {
      iconFace.push_back({id, className, face["desc"].textOr("")});
    }
  }
  iconLimit = file["iconLimit"].intOr(iconLimit);
  // A file that says 10 gets 25: CheckRefresh steps back 25 lines from the end of a list longer
  // than recordNum, so a smaller number could lead it before the beginning.
  recordNum = std::max(file["recordNum"].intOr(recordNum), kFewest);
  msgFormatWorldTime = file["msgFormatWorldTime"].numberOr(msgFormatWorldTime);
  msgFormatPersonTime = file["msgFormatPersonTime"].numberOr(msgFormatPersonTime);
  const std::pair<const char*, std::string*> texts[] = {{"msgFormatWorld", &msgFormatWorld},
                                                        {"msgFormatGroup", &msgFormatGroup},
                                                        {"msgFormatPerson", &msgFormatPerson},
                                                        {"speakTimeOut", &speakTimeOut},
                                                        {"canotRepeat", &canotRepeat},
                                                        {"notConnected", &notConnected},
                                                        {"targetoffline", &targetoffline},
                                                        {"noTarget", &noTarget},
                                                        {"noGuild", &noGuild}};
  // Each text falls back on itself, so noTarget and noGuild keep their built-in notices.
  for (const auto& [name, text] : texts) *text = file[name].textOr(*text);
}

}  // namespace social
