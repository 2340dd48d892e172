// chat_markup.h
// What players say, as markup: nothing that comes from them counts as markup itself.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "social/chat/chatroom_config.h"

namespace social {

// Letters, digits and "_": the hub's ticker finds no other pictures.
bool IsPictureName(std::string_view name);
// Letters, digits, "-" and "_": becomes part of an address.
bool IsVoiceId(std::string_view id);

// "<", ">" and the double quote as entities. "&" stays: a message comes with entities of its own.
std::string EscapeSaid(std::string_view text);

// "/wx" becomes a picture; `text` is markup already.
std::string WithFaces(std::string_view text, const ChatroomConfig& config);
std::string VoiceMarkup(const std::string& id, double ms);
// "VIP", "V5", or nothing.
std::string VipTag(int level);

// Puts each text in the place of the first "[name]", all in one pass: what a text says is not
// looked at again.
struct Filling {
  std::string_view name;
  std::string text;
};
std::string FillTemplate(std::string_view form, const std::vector<Filling>& fillings);

}  // namespace social
