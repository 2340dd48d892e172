/*
 * Turns a description into a bar whose block sets a value between minValue and maxValue. Control
 * runs two ways: SetNowValue takes a value and works out the block's place, while a drag in
 * OnStage takes the place and works out the value. Both end in Tell, so the listener hears of
 * either. The places start_, room_, length_ and at_ are lengths along one axis of the bar, and
 * across() picks that axis. Init has to read the track, build the module, size the block and place
 * it in this order, since each step uses the one before.
 */
#include "ui/widgets/scroll/sl_scroll_bar.h"

#include <algorithm>

#include "base/events/error.h"
#include "base/properties/properties_builder.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"
#include "ui/widgets/base/own_name.h"

namespace ui {

namespace {

// Small beside a track in pixels: on one of 300 it gives a block of about 0.1, so minPageSize
// decides the length.
constexpr double kPageSize = 0.1;

// From back to front.
struct Part {
  const char *name, *key;
  int evtPow;
};
constexpr Part kParts[] = {{"scrollBack", SLScrollBar::BLOCK_BACK, 0},
                           {"upBlock", SLScrollBar::BLOCK_UP, 1},
                           {"downBlock", SLScrollBar::BLOCK_DOWN, 1},
                           {"scrollBlock", SLScrollBar::BLOCK_BLOCK, 1}};

Value ItemOf(const Part& part, const Value& config) {
  Value item = Value::Record({{"type", "add"},
                              {"key", part.key},
                              {"event", true},
                              {"evtPow", part.evtPow},
                              {"stopEvent", true}});
  // Only values that count as true are copied; the rest are left to the maker's own defaults.
  for (const char* key : {"className", "x", "y", "width", "height"}) {
    if (config[key].toBool()) item.Set(key, config[key]);
  }
  if (!item.has("className")) item.Set("pureColor", config["pureColor"]);
  return item;
}

}  // namespace

// The checks stand before InitBase, so a description that throws leaves nothing built or
// registered.
void SLScrollBar::Init(Arguments arguments) {
  const Value& config = arguments[0];
  if (running() || !config.isRecord()) return;
  const auto given = [&](const char* part) { return config[part].isRecord(); };
  if (!given("scrollBlock")) throw base::DataError("must have property : scrollBlock!!!");
  if (!given("scrollBack") && !(given("upBlock") && given("downBlock"))) {
    throw base::DataError("must have property : scrollBack or upBlock && downBlock!!!");
  }
  InitBase();
  // across() reads it, and with that ReadTrack and all later placing.
  direction = config["direction"].toInt();
  ReadTrack(config);
  Build(config, arguments[1].toInt());

  enabled_ = true;
  // SetPageSize reads autoSize_ and minPageSize, so both are set before it.
  autoSize_ = !config["noAutoSize"].toBool();
  minPageSize = config["minPageSize"].numberOr(SIZE_MIN_BLOCK);
  // Before the value: a new block length changes travel(), from which SetNowValue works out the
  // place.
  SetPageSize(config["pageSize"].numberOr(kPageSize));
  minValue = config["min"].numberOr(0);
  maxValue = config["max"].numberOr(1);
  SetNowValue(config["value"].numberOr(minValue));
  // With a track of 300 and a block of 30 the way is 270, and the steps are 54 and 27. They count
  // in units of the value: in a range of 0 to 1000 a tap on an arrow adds 27.
  largeChange = config["largeChange"].numberOr(MOVEBLOCK_LARGE * travel());
  smallChange = config["smallChange"].numberOr(MOVEBLOCK_SMALL * travel());
  // Set last, so that the Tell inside the first SetNowValue does not reach the listener.
  scrollCall_ = SLUIMakerBaseFun::GetSenderCallback(arguments[2].host(), config["scrollCall"]);
}

// The block moves between the arrows, or along the whole track where there are none.
void SLScrollBar::ReadTrack(const Value& config) {
  const char* place = across() ? "x" : "y";
  const char* length = across() ? "width" : "height";
  const auto start = [&](const char* part) { return config[part][place].toInt(); };
  const auto end = [&](const char* part) { return start(part) + config[part][length].toInt(); };
  // Each end is chosen by itself. An upBlock at 0 with length 20 and a downBlock at 280 give
  // start_ 20 and room_ 260; a scrollBack from 0 to 300 without arrows gives 0 and 300.
  start_ = config["upBlock"].isRecord() ? end("upBlock") : start("scrollBack");
  room_ = (config["downBlock"].isRecord() ? start("downBlock") : end("scrollBack")) - start_;
  length_ = config["scrollBlock"][length].toInt();
}

void SLScrollBar::Build(const Value& config, int evtPow) {
  moduleName_ = OwnName("scrollBar_");
  Value items = Value::List();
  for (const Part& part : kParts) {
    if (config[part.name].isRecord()) items.Push(ItemOf(part, config[part.name]));
  }
  maker_.MakeSLUIByConfig(moduleName_, items, Ref<Container>(this),
                          Value::Record({{"evtPow", evtPow}, {"stopEvent", true}}),
                          {this, &SLScrollBar::OnItem});
  // The items report touches on themselves through OnItem. Moves and releases are registered
  // separately, or a drag would stop once the finger left the block.
  maker_.RegistEvent(moduleName_, {this, &SLScrollBar::OnStage}, evtPow,
                     {SLMouseEvent::TYPE_MOVE, SLMouseEvent::TYPE_UP});
  // Heard from the application's pointers, and OnWheel checks no position: the wheel turns the bar
  // wherever the mouse is.
  wheel_ = maker_.game.ground.app.pointers.Listen("wheel", {this, &SLScrollBar::OnWheel});
}

// ---- Value and block

double SLScrollBar::fraction() const { return travel() > 0 ? (at_ - start_) / travel() : 0; }

// Changes neither value_ nor the listener's knowledge of it; callers see to both.
void SLScrollBar::PlaceBlock(double at) {
  at_ = at;
  maker_.ResetItemShow(moduleName_,
                       Value::Record({{"key", BLOCK_BLOCK}, {across() ? "x" : "y", at}}));
}

void SLScrollBar::SetNowValue(double value) {
  // In this order an empty or reversed range yields minValue, where std::clamp would be undefined.
  value_ = std::max(minValue, std::min(value, maxValue));
  const double range = maxValue - minValue;
  // For a value of 2.5 in 0 to 10, with start_ 20 and a way of 200, the block goes to 70.
  PlaceBlock(start_ + travel() * (range > 0 ? (value_ - minValue) / range : 0));
  Tell();
}

void SLScrollBar::SetPageSize(double size) {
  pageSize_ = size;
  if (!autoSize_) return;
  // The same as room * size / (room + size): a room of 300 and a size of 100 give 75, and however
  // large the size, the quotient stays below the room. A size of 0 or less leaves minPageSize.
  length_ = std::max(size > 0 ? room_ / (room_ / size + 1) : 0, minPageSize);
  maker_.ResetItemShow(
      moduleName_, Value::Record({{"key", BLOCK_BLOCK}, {across() ? "width" : "height", length_}}));
}

// fraction() is read from at_, so the block has to be placed before this is called.
void SLScrollBar::Tell() { scrollCall_({value_, fraction()}); }

// ---- Fingers and the wheel

double SLScrollBar::AlongOf(double x, double y) const {
  const auto own = ToOwn(x, y);
  return across() ? own.x : own.y;
}

void SLScrollBar::SetEnabled(bool on) {
  enabled_ = on;
  // OnStage does not ask for enabled_; without this a drag under way would go on.
  if (!on) grabbed_.reset();
}

void SLScrollBar::OnItem(const ItemTouch& touch) {
  if (!enabled_) return;
  // Keeps the block from jumping under the finger: caught at 75 with the block at 70 it holds 5,
  // and a move to 95 puts the block at 90.
  if (touch.type == SLMouseEvent::TYPE_DOWN) grabbed_ = AlongOf(touch.x, touch.y) - at_;
  if (touch.type == SLMouseEvent::TYPE_CLICK) OnTap(touch);
}

void SLScrollBar::OnTap(const ItemTouch& touch) {
  if (touch.key == BLOCK_UP) SetNowValue(value_ - smallChange);
  if (touch.key == BLOCK_DOWN) SetNowValue(value_ + smallChange);
  if (touch.key != BLOCK_BACK) return;
  // at_ is the near edge of the block; a tap beyond it steps forward, one before it back.
  // SetNowValue keeps the result in range.
  SetNowValue(AlongOf(touch.x, touch.y) > at_ ? value_ + largeChange : value_ - largeChange);
}

// The finger that holds the block may be anywhere.
void SLScrollBar::OnStage(const ItemTouch& touch) {
  if (touch.type == SLMouseEvent::TYPE_UP) return grabbed_.reset();
  if (!grabbed_) return;
  const double at = AlongOf(touch.x, touch.y) - *grabbed_;
  // A block longer than its track makes travel() negative. The inner max keeps the upper bound
  // from falling below the lower, which std::clamp requires.
  PlaceBlock(std::clamp(at, start_, start_ + std::max(travel(), 0.0)));
  // The inverse of SetNowValue: place 70 with start_ 20 and a way of 200 is a quarter, so 2.5 in 0
  // to 10.
  value_ = minValue + (maxValue - minValue) * fraction();
  Tell();
}

void SLScrollBar::OnWheel(base::Event& event) {
  if (!enabled_) return;
  SetNowValue(event.data.toNumber() > 0 ? value_ - smallChange : value_ + smallChange);
}

void SLScrollBar::Dispose() {
  // The wheel, the registration and the module come from Build, so there is something to release
  // only after a completed start.
  if (running()) {
    wheel_.Cancel();
    maker_.RemoveRegistEvent(moduleName_);
    maker_.ReleaseSLModuleUI(moduleName_);
  }
  SLUIBase::Dispose();
  enabled_ = false;
  grabbed_.reset();
  scrollCall_ = Value();
}

const base::PropertyTable& SLScrollBar::Properties() {
  // Going through SetNowValue, "nowValue" is clamped and told when set by name. The plain fields
  // take effect at the next change of value, page or place that reads them.
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLScrollBar>("SLScrollBar", &SLUIBase::Properties())
          .Text<&SLScrollBar::moduleName>("moduleName")
          .Number<&SLScrollBar::nowValue, &SLScrollBar::SetNowValue>("nowValue")
          .Number<&SLScrollBar::pageSize, &SLScrollBar::SetPageSize>("pageSize")
          .Whole<&SLScrollBar::direction>("direction")
          .Number<&SLScrollBar::minValue>("minValue")
          .Number<&SLScrollBar::maxValue>("maxValue")
          .Number<&SLScrollBar::minPageSize>("minPageSize")
          .Number<&SLScrollBar::largeChange>("largeChange")
          .Number<&SLScrollBar::smallChange>("smallChange")
          .Bool<&SLScrollBar::enabled, &SLScrollBar::SetEnabled>("enabled");
  return table;
}

}  // namespace ui
