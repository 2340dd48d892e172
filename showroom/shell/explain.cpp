// Small things: the bubble at a finger, a vine that sways, and the line of news.
#include "base/codec/json.h"
#include "device/device.h"
#include "device/screen/device_manager.h"
#include "platform/draw2d/tree/quad.h"
#include "shell/ticker/c_text_line.h"
#include "showroom/shell/shell_page.h"

namespace showroom {
namespace {

using shell::CTextLine;

// Follows the finger: press and hold anywhere, also at the edges.
class Bubble : public ShellPage {
 public:
  using ShellPage::ShellPage;

 private:
  // The handler is registered before the items are made, so no touch on them can come too early.
  // The first bubble stands at 568, 320, the middle of 1136 x 640, until a touch replaces it.
  void Enter() override {
    maker.RegistEvent("bubble", {this, &Bubble::OnTouch});
    maker.MakeSLUIByConfig("vine", base::ParseJson(R"json([
        {"type": "draw", "className": "back_edit_all", "x": 60, "y": 380, "width": 420, "height": 230},
        {"type": "custom", "className": "TopLeftLeave", "x": 56, "y": 372}])json"));
    game.ShowExplain("按住哪里，哪里就有话说。放手就不说了。", 568, 320);
  }
  void OnTouch(const ui::ItemTouch& touch) {
    // Each touch event first takes the bubble away, whatever its type. Only TYPE_DOWN goes on to
    // show a new one, so a release leaves none.
    game.HideExplain();
    if (touch.type != ui::SLMouseEvent::TYPE_DOWN) return;
    game.ShowExplain("牛肉面：力气加五，困意加十。", int(touch.x), int(touch.y));
  }
};

// One line for each style, above each other.
class Ticker : public ShellPage {
 public:
  using ShellPage::ShellPage;

 private:
  void Enter() override {
    const auto add = [this](const char* text, unsigned style) {
      const auto line = base::MakeRef<CTextLine>(shell.slots);
      // The count of lines so far gives the row: y is 60, 130, 200 and 270. A bar is 44 high,
      // which leaves 26 between two of them.
      const double y = 60 + 70 * double(lines_.size());
      const auto back = base::MakeRef<platform::draw2d::Quad>(500, 44, 0x141B2D);
      back->SetPosition(60, y);
      line->SetPosition(60, y);
      line->Init(500);
      // The bar is added before the line, so that the text lies above it. Both are turned into
      // Ref<ui::Node>, since a braced list needs one type.
      for (const auto& node : {base::Ref<ui::Node>(back), base::Ref<ui::Node>(line)}) {
        ground.device.layers.houseTopLayer->Add(node);
      }
      // The sentences before and after the middle one take over only its alignment bit. A lock or
      // a clear thus belongs to the middle sentence alone, and one can see what it does to its
      // neighbours.
      line->AppendText("先来一句热身的。", 4, style & CTextLine::TEXTSTYLE_ALIGN);
      line->AppendText(text, 4, style);
      line->AppendText("后面还有一句。", 4, style & CTextLine::TEXTSTYLE_ALIGN);
      lines_.push_back(line);
    };
    add("站在中间的一句", 0);
    add("靠左的一句", CTextLine::TEXTSTYLE_ALIGN);
    add("锁住的一句，后面的只好等着", CTextLine::TEXTSTYLE_LOCK | CTextLine::TEXTSTYLE_ALIGN);
    add("插队的一句", CTextLine::TEXTSTYLE_CLEAR | CTextLine::TEXTSTYLE_ALIGN);
    // The index follows the order of the add calls above: 0 is the line with style 0, and 1 is the
    // first with TEXTSTYLE_ALIGN. Another order there would move these extras to other lines.
    lines_[0]->AppendTipText("说完了，就回到<font color='#FFB545'>这一句</font>。");
    lines_[1]->canShowNowTime = true;
  }
  std::vector<base::Ref<CTextLine>> lines_;
};

const Page bubble("bubble", "The bubble that explains what lies under a finger",
                  [](platform::app::Application& app) { return OpenGamePage<Bubble>(app); });
const Page ticker("ticker", "The line of news, in every style",
                  [](platform::app::Application& app) { return OpenGamePage<Ticker>(app); });

}  // namespace
}  // namespace showroom
