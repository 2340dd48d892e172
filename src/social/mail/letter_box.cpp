#include "social/mail/letter_box.h"

#include "platform/draw2d/text/layout/markup.h"

namespace social {

using platform::draw2d::CloseMarkup, platform::draw2d::EscapeMarkup;

namespace {

std::string MarkupOf(const MailRow& row) {
  std::string text = row.isMarkup ? CloseMarkup(row.text) : EscapeMarkup(row.text);
  const auto add = [&](const std::string& line, const char* look) {
    if (line.empty()) return;
    if (!text.empty()) text += "<br>";
    text += "<font " + std::string(look) + ">" + EscapeMarkup(line) + "</font>";
  };
  add(row.gifts == "()" ? "" : row.gifts, "color=\"#B4480F\"");
  add(row.endTime.empty() ? "" : "有效期至:" + row.endTime, "color=\"#6E6A66\" size=\"20\"");
  return text;
}

}  // namespace

LetterBox::LetterBox(ui::SLUIMaker& maker, const MailRow& row, base::Callback<Answer> answer)
    : Dialog(maker, "res/cfg/configLetter.cfg"), row_(row), answer_(std::move(answer)) {
  tapBeside = {this, [this] { answer_(kClose); }};
}

void LetterBox::OnBuilt() {
  // Without a picture the words have the whole sheet.
  const bool hasPicture = !row_.headPic.empty();
  Set(hasPicture ? "title" : "titleAlone", "text", EscapeMarkup(row_.title));
  Set(hasPicture ? "info" : "infoAlone", "text", MarkupOf(row_));
  for (const char* key : {"rays", "frame", "picture"}) Set(key, "visible", hasPicture);
  if (hasPicture) Set("picture", "url", row_.headPic);
  Set("takeText", "visible", row_.hasGifts());
  Set("sureText", "visible", !row_.hasGifts());
  Set("delete", "visible", row_.canDelete);
  Set("deleteText", "visible", row_.canDelete);
}

void LetterBox::OnClick(std::string_view key) {
  if (key == "take") answer_(row_.hasGifts() ? kTake : kClose);
  if (key == "delete") answer_(kDelete);
  if (key == "close") answer_(kClose);
}

}  // namespace social
