/*
 * Stacks lines of text from top to bottom and clips the widget to the height of the tallest, while
 * a repeating timer slides the shown line out and the next one in. Next picks the two lines and
 * Slide moves each with a tween, whose callback counts `sliding_` down. The places that LayOut
 * records in `rest` are what the slides and the return to the first line start from. A new text
 * with a new layout therefore stops everything, lays out, goes back to the first line and starts
 * again only if the turns were running.
 */
#include "ui/widgets/texts/sl_text_change_show.h"

#include <algorithm>

#include "base/numbers/rounding.h"
#include "base/properties/properties_builder.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace ui {

namespace {

constexpr double kGap = 10;  // between two lines that slide

// What is missing, no number, or not above 0 becomes the usual.
double Above0(const Value& value, double usual) {
  const double number = value.numberOr(0);
  return number > 0 ? number : usual;
}

}  // namespace

void SLTextChangeShow::Init(Arguments arguments) {
  // A second call is ignored until Dispose has emptied the lines.
  if (!lines_.empty()) return;
  // Seconds become milliseconds: 1.5 gives 1500.
  period_ = base::Cut(Above0(arguments[0], 1) * 1000);
  slide_ = Above0(arguments[2], 0.3);
  layout_ = arguments[3].toInt();
  margin_ = Above0(arguments[4], 0);
  for (const Value& line : arguments[1].items()) AddLine(line);
  LayOut();
  Start();
}

// One without a format looks like the line before it.
void SLTextChangeShow::AddLine(const Value& cfg) {
  const auto text = maker_.fun.GetItemFromPool<SLTextfield>(CLASSPATH_TEXTFIELD);
  text->Init({"", cfg["useDevFont"]});
  // The previous format is copied first, so [property, value] pairs change only what they name,
  // and a missing format changes nothing.
  if (!lines_.empty()) text->SetTextformat(lines_.back().text->textformat());
  text->TakeFormat(cfg["format"]);
  text->SetText(cfg["text"].textOr(""));
  Add(text);
  lines_.push_back({text, {}});
}

// ---- Places

void SLTextChangeShow::LayOut() {
  // Three lines, each 20 high, stand at 0, 30 and 60.
  double y = 0;
  for (const Line& line : lines_) {
    line.text->SetY(y);
    y += line.text->height() + kGap;
  }
  // Comes before `rest` is recorded, since it sets and snaps x.
  LayOutAcross();
  for (Line& line : lines_) {
    line.rest = {line.text->x(), line.text->y(), line.text->width(), line.text->height()};
  }
}

// Only the place of one line shows.
void SLTextChangeShow::LayOutAcross() {
  double width = 0, height = 0;
  for (const Line& line : lines_) {
    width = std::max(width, line.text->width());
    height = std::max(height, line.text->height());
  }
  for (const Line& line : lines_) {
    const double room = width - line.text->width();
    if (layout_ == -1) line.text->SetX(margin_);
    if (layout_ == 0) line.text->SetX(base::Half(room));
    if (layout_ == 1) line.text->SetX(room - margin_);
    line.text->Snap();
  }
  SetClip(Rect{0, 0, width, height});
}

void SLTextChangeShow::Rest() {
  shown_ = 0;
  for (const Line& line : lines_) {
    line.text->SetPosition(line.rest.x, line.rest.y);
    line.text->Snap();
  }
}

// ---- Taking turns

void SLTextChangeShow::Start() {
  stopped_ = false;
  // Cancelled first, so that a repeated Start begins a new period. Fewer than two lines get no
  // timer, which is why Next may rely on `lines_[1]`.
  steps_.Cancel();
  if (lines_.size() < 2) return;
  steps_ = maker_.game.ground.app.time.timers.Every(period_, {this, &SLTextChangeShow::Next},
                                                    {.catchUp = base::CatchUp::None});
}

void SLTextChangeShow::Stop() {
  stopped_ = true;
  steps_.Cancel();
  // Each name is emptied as it is used, so a later Stop doesn't ask for the same tween again.
  for (std::string& slide : slides_) maker_.StopTween(std::exchange(slide, ""));
  sliding_ = 0;
}

void SLTextChangeShow::Reset(bool toStart) {
  Stop();
  if (toStart) Rest();
}

void SLTextChangeShow::Next() {
  const Line& leaves = lines_[shown_];
  shown_ = (shown_ + 1) % lines_.size();
  sliding_ = 2;
  slides_[0] = Slide(leaves, 0, -leaves.rest.height);
  slides_[1] = Slide(lines_[shown_], lines_[1].rest.y, 0);
}

std::string SLTextChangeShow::Slide(const Line& line, double from, double to) {
  // Holds the widget weakly, because the tween may end after the widget is gone.
  const auto ended = [self = base::Weak<SLTextChangeShow>(this)](std::span<const Value>) {
    if (self) --self->sliding_;
    return Value();
  };
  return maker_.MoveTargetItemTween(
      line.text, Value::Record({{"time", slide_},
                                {"config", Value::List({Value::List({"y", from, to})})},
                                {"transition", "linear"},
                                {"callback", Value::FunctionOf(ended)}}));
}

// ---- Other texts

void SLTextChangeShow::SetText(int line, const std::string& text, bool layOut) {
  if (line < 0 || line >= int(lines_.size())) return;
  // Read before Stop, which sets the flag; otherwise Renew would never start the turns again.
  const bool stopped = stopped_;
  if (layOut) Stop();
  lines_[std::size_t(line)].text->SetText(text);
  // Without a new layout only x and the clip are renewed, and the turns go on undisturbed.
  layOut ? Renew(stopped) : LayOutAcross();
}

void SLTextChangeShow::ResetText(const Value& texts) {
  // A call during a slide is dropped, not kept for later.
  if (sliding_ > 0) return;
  const bool stopped = stopped_;
  Stop();
  for (std::size_t i = 0; i < lines_.size(); ++i) lines_[i].text->SetText(texts[i].textOr(""));
  Renew(stopped);
}

void SLTextChangeShow::Renew(bool stopped) {
  LayOut();
  Rest();
  if (!stopped) Start();
}

void SLTextChangeShow::Dispose() {
  // The timer and the tweens must end before the lines they move go back to the pool.
  Stop();
  for (const Line& line : lines_) {
    line.text->Dispose();
    maker_.fun.BackItemToPool(line.text);
  }
  lines_.clear();
  SetClip({});
  Widget::Dispose();
}

const base::PropertyTable& SLTextChangeShow::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLTextChangeShow>("SLTextChangeShow", &Widget::Properties())
          .Value<nullptr, &SLTextChangeShow::ResetText>("textArr")
          .Method<&SLTextChangeShow::Stop>("Stop")
          .Method<&SLTextChangeShow::Start>("Start");
  return table;
}

}  // namespace ui
