#include "social/mail/letter_box.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/game_manager.h"
#include "core/player/prop_pictures.h"
#include "core/tables.h"
#include "platform/draw2d/text/layout/markup.h"
#include "platform/draw2d/text/measure.h"

namespace social {

using platform::draw2d::CloseMarkup, platform::draw2d::EscapeMarkup;

namespace {

// Of bold letters in one line: smaller ones when there are many.
double SizeFor(const std::string& text, double usual, double room) {
  const double width =
      platform::draw2d::Measure(text, {.font = "Microsoft YaHei", .size = usual, .bold = true})
          .width;
  return width > room ? std::floor(usual * room / width) : usual;
}

}  // namespace

LetterBox::LetterBox(ui::SLUIMaker& maker, const MailRow& row, base::Callback<Answer> answer)
    : Dialog(maker, "res/cfg/configLetter.cfg"), row_(row), answer_(std::move(answer)) {
  tapBeside = {this, [this] { answer_(kClose); }};
}

void LetterBox::OnBuilt() {
  // Without a picture the words have the whole sheet.
  const bool hasPicture = !row_.headPic.empty();
  const std::string form = hasPicture ? "" : "Alone", other = hasPicture ? "Alone" : "";
  for (const char* key : {"rays", "frame", "picture"}) Set(key, "visible", hasPicture);
  if (hasPicture) Set("picture", "url", row_.headPic);
  Set("takeText", "visible", row_.hasGifts());
  Set("sureText", "visible", !row_.hasGifts());
  Set("delete", "visible", row_.canDelete);
  Set("deleteText", "visible", row_.canDelete);
  for (const char* key : {"line", "fade"}) Set(key + other, "visible", false);

  const std::string words = "info" + form, scroll = "scroll_info" + form;
  Set(words, "text", row_.isMarkup ? CloseMarkup(row_.text) : EscapeMarkup(row_.text));
  const auto item = [this](const std::string& key) {
    return maker_.GetItemByKey(moduleName(), key);
  };
  ShowTitle("title" + form, item("line" + form)->width());
  const auto list = maker_.GetItemByKey<ui::SLScrollArea>(moduleName(), scroll);
  const Value below =
      Value::Record({{"key", "gifts"}, {"y", item(words)->height()}, {"noResetBase", true}});
  maker_.AddItemToModule(moduleName(), Gifts(list->width()), below, scroll);
  bar_ = MakeRef<shell::ReadingBar>(list, item("track"));
  bar_->SetMore(item("fade" + form));
}

void LetterBox::ShowTitle(const std::string& key, double room) {
  constexpr double kUsual = 40;
  const double size = SizeFor(row_.title, kUsual, room);
  Set(key, "text", fmt::format("<font size=\"{}\">{}</font>", size, EscapeMarkup(row_.title)));
  const auto title = maker_.GetItemByKey(moduleName(), key);
  title->SetY(title->y() + kUsual - size);  // on the line all the same
}

// And until when they can be taken.
Ref<Container> LetterBox::Gifts(double width) {
  constexpr double kStep = 194, kTall = 68, kAbove = 4;
  const auto gifts = MakeRef<Container>();
  double x = 0, y = kAbove;
  for (const Value& prop : row_.props.items()) {
    if (prop["type"].text() != "prop" || !maker_.game.tables.item(prop["id"].toText()).isRecord()) {
      continue;
    }
    if (x + kStep > width) {
      x = 0;
      y += kTall;
    }
    AddGift(*gifts, prop, x, y);
    x += kStep;
  }
  if (x > 0) y += kTall;
  if (row_.endTime.empty()) return gifts;
  const auto end = LineOf("有效期至:" + row_.endTime, 20, 0x6E6A66);
  end->SetPosition(0, y);
  gifts->Add(end);
  return gifts;
}

void LetterBox::AddGift(Container& gifts, const Value& prop, double x, double y) {
  constexpr double kFrame = 62, kPicture = 50, kName = 72, kNameWidth = 116;
  const auto add = [&](const Ref<Node>& node, double left, double top) {
    node->SetPosition(x + left, y + top);
    gifts.Add(node);
  };
  const std::string id = prop["id"].toText();
  add(PanelOf(maker_, "kuang_dan_all", kFrame, kFrame), 0, 0);
  const auto picture = MakeRef<Image>();
  const auto show = [picture](const core::PropPicture& found) {
    if (!found.texture) return;
    picture->SetTexture(found.texture);
    picture->SetWidth(kPicture);
    picture->SetHeight(kPicture);
  };
  maker_.game.props.GetPropTexture(id, {this, show});
  add(picture, (kFrame - kPicture) / 2, (kFrame - kPicture) / 2);
  const std::string name =
      maker_.game.tables.item(id)["name"].textOr("") + "×" + prop["num"].toText();
  const auto text = LineOf(name, SizeFor(name, 24, kNameWidth), 0xB4480F, true);
  add(text, kName, (kFrame - text->height()) / 2);
}

void LetterBox::OnClick(std::string_view key) {
  if (key == "take") answer_(row_.hasGifts() ? kTake : kClose);
  if (key == "delete") answer_(kDelete);
  if (key == "close") answer_(kClose);
}

}  // namespace social
