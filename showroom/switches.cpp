/*
 * Shows a column of labelled rows on a stage of its own, each with a key and its present state. A
 * key press and a tap both end in Use, which runs the row's action and then writes all rows anew.
 * A row is known by its index in rows_, so rows may be added but not moved or removed.
 */
#include "showroom/switches.h"

#include <fmt/format.h>

#include "platform/app/application.h"

namespace showroom {
namespace {

using namespace platform;

constexpr double kTop = 14, kRowHeight = 22, kWidth = 330;

}  // namespace

Switches::Switches(app::Application& app, double left)
    : left_(left),
      app_(app),
      stage_(base::MakeRef<draw2d::Stage2D>("switches", app, app::PointerStep::MainStage)) {
  app_.loop.renderers.Insert(stage_);
  scope_.Own(app_.keys.Listen({this, [this](app::KeyEvent& event) {
                                 // A key's release ends the loop at once, as event.down is part of
                                 // its condition. There is no break, so rows that share a key are
                                 // all used.
                                 for (std::size_t i = 0; event.down && i < rows_.size(); ++i) {
                                   if (rows_[i].key == event.code) Use(i);
                                 }
                               }}));
}

void Switches::Add(char key, std::string label, std::function<std::string()> state,
                   std::function<void()> use) {
  auto text = base::MakeRef<draw2d::TextField>(kWidth, kRowHeight, "", "", 15, 0xFFFFFF);
  text->SetAlign(draw2d::HAlign::Left);
  text->SetWordWrap(false);
  // Rows lie 22 apart from 14 downwards: the first three are at 14, 36 and 58.
  text->SetPosition(left_, kTop + kRowHeight * static_cast<double>(rows_.size()));
  // The size is taken before the push_back below, so it is the index that this row is about to
  // get.
  text->Listen(draw2d::event::kTouch, {this, [this, row = rows_.size()](base::Event& event) {
                                         const auto& touch = draw2d::TouchEvent::Of(event).touches;
                                         // Only the beginning of a touch counts, or one tap would
                                         // switch the row again as it moves or ends.
                                         if (touch.front().phase == draw2d::TouchPhase::Began) {
                                           event.Stop();
                                           Use(row);
                                         }
                                       }});
  stage_->root->Add(text);
  rows_.push_back({key, std::move(label), std::move(state), std::move(use), std::move(text)});
  Refresh();
}

// The reference is kept in both lambdas, so the variable must live as long as the row can be used
// or refreshed. It is flipped before changed is called, which may be empty.
void Switches::Add(char key, std::string label, bool& value, std::function<void()> changed) {
  Add(
      key, std::move(label), [&value] { return value ? "on" : "off"; },
      [&value, changed] {
        value = !value;
        if (changed) changed();
      });
}

void Switches::Refresh() {
  // Every row is written, not just the one used, because an action may alter what another row
  // reports.
  for (const Row& row : rows_) {
    row.text->SetText(fmt::format("{}  {}: {}", row.key, row.label, row.state()));
  }
}

void Switches::Use(std::size_t row) {
  rows_[row].use();
  Refresh();
}

}  // namespace showroom
