/*
 * Turns what players say into the markup of the chat and fills text templates. These are free
 * functions without shared state: the checks tell whether a name or id has only permitted
 * characters, EscapeSaid makes brackets and quotes plain text, and the others build pictures,
 * voice links and tags.
 */
#include "social/chat/chat_markup.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/text/text.h"

namespace social {
namespace {

constexpr char kVoicePicture[] = "soundPlayMv";

bool IsMadeOf(std::string_view text, std::string_view more) {
  const auto fits = [&](unsigned char c) {
    // Bytes from 128 up are refused before `isalnum`, whose answer for them depends on the locale.
    return (c < 128 && std::isalnum(c)) || more.find(char(c)) != more.npos;
  };
  return !text.empty() && std::all_of(text.begin(), text.end(), fits);
}

std::string PictureMarkup(std::string_view name) {
  return fmt::format("<img src=\"class_{}\"></img>", name);
}

}  // namespace

bool IsPictureName(std::string_view name) { return IsMadeOf(name, "_"); }
bool IsVoiceId(std::string_view id) { return IsMadeOf(id, ".-_"); }

std::string EscapeSaid(std::string_view text) {
  std::string escaped;
  for (const char c : text) {
    if (c == '<')
      escaped += "&lt;";
    else if (c == '>')
      escaped += "&gt;";
    else if (c == '"')
      escaped += "&quot;";
    else
      escaped += c;
  }
  return escaped;
}

// The first code that fits counts. What turns out to be none is simply left as it is.
std::string WithFaces(std::string_view text, const ChatroomConfig& config) {
  constexpr std::size_t ICONNAME_MAX = 8;
  if (text.find('/') == text.npos) return std::string(text);
  // Positions count UTF-16 units, so the limit of eight applies to these and not to bytes.
  const base::Utf16 said(text);
  std::string markup;
  std::size_t written = 0, slash = std::u16string::npos;
  int faces = 0;
  for (std::size_t i = 0; i < said.size(); ++i) {
    if (said[i] == u'/' && faces < config.iconLimit) {
      // A new slash drops the code begun before it. Once `iconLimit` faces are in, a slash is an
      // ordinary character.
      slash = i;
      continue;
    }
    if (slash == std::u16string::npos) continue;
    const std::string id = said.sub(slash + 1, i - slash);
    // The code grows by one character a round, so a short one hides a longer one: with faces "1"
    // and "12", "/12" becomes face "1" followed by "2".
    const auto face = std::find_if(config.iconFace.begin(), config.iconFace.end(),
                                   [&](const auto& one) { return one.id == id; });
    if (face != config.iconFace.end()) {
      markup += said.sub(written, slash - written) + PictureMarkup(face->className);
      written = i + 1;
      ++faces;
    }
    if (face != config.iconFace.end() || i - slash == ICONNAME_MAX) slash = std::u16string::npos;
  }
  return markup + said.sub(written);
}

std::string VoiceMarkup(const std::string& id, double ms) {
  // 2500 ms gives "2.50秒"; a length of 0 is left out.
  const std::string length = ms != 0 ? base::FixedText(ms / 1000, 2) + "秒" : "";
  return fmt::format("<a href=\"event:chatsoundPlay&{}\">{}</a>{}", id,
                     PictureMarkup(kVoicePicture), length);
}

std::string VipTag(int level) {
  constexpr int kVip = 99;
  if (level == 0) return "";
  return level == kVip ? "VIP" : "V" + std::to_string(level);
}

std::string FillTemplate(std::string_view form, const std::vector<Filling>& fillings) {
  std::string text;
  // A filling serves once, so two of the same name fill two places in turn: "[a] met [a]" with X
  // and Y gives "X met Y".
  std::vector<bool> used(fillings.size());
  for (std::size_t at = 0; at < form.size();) {
    const std::size_t end = form[at] == '[' ? form.find(']', at) : form.npos;
    const std::string_view name = end == form.npos ? "" : form.substr(at + 1, end - at - 1);
    std::size_t i = 0;
    while (i < fillings.size() && (used[i] || fillings[i].name != name)) ++i;
    if (i == fillings.size()) {
      // Only one character is copied, so a known name inside an unknown bracket is still found: in
      // "[x[a]" the "[a]" is filled. Text that was put in is not searched again.
      text += form[at++];
      continue;
    }
    used[i] = true;
    text += fillings[i].text;
    at = end + 1;
  }
  return text;
}

}  // namespace social
