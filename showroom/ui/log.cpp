// A log of markup with live pictures: type any line and press Enter. A tap on a link or a picture
// says what was hit.
#include "platform/draw2d/text/input_field.h"
#include "platform/draw2d/text/layout/markup.h"
#include "platform/draw2d/text/paragraphs/text_flow.h"
#include "platform/draw2d/tree/quad.h"
#include "showroom/ui/game_page.h"
#include "ui/widgets/scroll/ios_scroll_area.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

constexpr std::uint32_t kInk = 0x141B2D, kCream = 0xFFF3DC;
// The first lines are chosen as cases for the markup: a link around a name, a link around a
// picture, a link that wraps onto the next line, a picture with a size of its own, an unusual
// picture name, an unknown tag, and a "<" that opens no tag beside one written as an entity.
constexpr const char* kFirst[] = {
    R"(<font color="#2F4F8F">[世界]V2</font> <a href="event:7"><font color="#B4480F">灯塔看守</font></a>: 今晚谁去天台夜跑？风不大，月亮圆<img src="class_face_cool"></img>)",
    R"(<font color="#2F4F8F">[世界]</font> <a href="event:8"><font color="#B4480F">屋顶猫</font></a>: <a href="event:voice"><img src="class_soundPlayMv"></img></a>2.84秒<br>)",
    R"(一句很长很长的话，长到一行放不下，<a href="event:long"><font color="#1F7A54">而这个链接正好从这一行的末尾一直伸到下一行，两边都点得到</font></a>，表情也一样：<img src="class_face_fist"></img><img src="class_face_love" width="80" height="80"></img><img src="class_nobody"></img>)",
    "<b>1 &lt; 2</b>, a < b, <i>unbekannte <x>Zeichen</x></i> &amp; <u>line</u><br>second line",
};

// Text comes in from three sides, the samples, the input line and taps, and goes through Write,
// which also keeps the newest paragraph in view.
class Log : public GamePage {
 public:
  explicit Log(platform::app::Application& app) : GamePage(app) {}

 private:
  // The log above and the input line below, in page coordinates. Sizes further down are derived
  // from these, so the layout is changed here.
  static constexpr Rect kLog{28, 28, 1080, 500}, kLine{28, 560, 1080, 44};

  void Open() override {
    // Places a node and adds it to the page. What is added later lies on top, so the backgrounds
    // go first.
    const auto add = [this](const Ref<Node>& node, const Rect& at) {
      node->SetPosition(at.x, at.y);
      page_->Add(node);
    };
    add(MakeRef<Quad>(1136, 640, 0x243559), {});
    add(MakeRef<Quad>(kLog.width, kLog.height, kCream), kLog);
    // Made here and not with the other members, because it draws on the library, which has its
    // pictures by the time Open runs. The text is 1040 wide in an area of 1060, so it stays clear
    // of the right edge.
    flow_ = MakeRef<TextFlow>(ground.library, kLog.width - 40,
                              TextFormat{.size = 24, .colour = kInk, .leading = 6});
    flow_->tapped = {this, &Log::OnTap};
    window_->Add(flow_);
    window_->Add(area_);
    area_->SetWidth(kLog.width - 20);
    area_->SetHeight(kLog.height - 20);
    // The flow is what the area scrolls. Write relies on this and on the sizes set just above.
    area_->SetItem(flow_);
    add(window_, {kLog.x + 10, kLog.y + 10});

    line_ = MakeRef<InputField>(ground.app, kLine.width, kLine.height);
    line_->SetDefaultFormat({.size = 24, .colour = kInk});
    line_->backColour = Opaque(kCream);
    line_->Listen(event::kKeyUp, {this, &Log::OnKey});
    add(line_, kLine);
    game.layers.uiCtn->Add(page_);
    // Comes last, since Write needs both the flow and the area with its final height.
    for (const char* line : kFirst) Write(line);
  }

  // Appends a paragraph and scrolls to the end. The area is 480 high: with 700 of text the offset
  // becomes 480 - 700 = -220, which shows the last lines.
  void Write(std::string_view markup) {
    flow_->Append(flow_->Make(markup));
    // A text shorter than the area counts as just as high, so the offset is 0 and the text stays
    // at the top. With 300 of text the bare height would give +180 and push it down.
    const double height = std::max(flow_->textHeight(), area_->height());
    area_->setItemSize(0, 0, area_->width(), height);
    area_->SetItemScrolY(area_->height() - height);
  }

  void OnKey(base::Event& event) {
    // The cast holds because the listener is set for key-up events alone. Keys other than Enter
    // need nothing here, as the field takes the typing itself.
    if (static_cast<platform::app::KeyEvent&>(event).code != platform::app::key::kEnter) return;
    // The typed text is used as markup, without escaping, since trying out tags is what the line
    // is for. It must be read before the field is emptied.
    Write(line_->text());
    line_->SetText("");
  }

  // Answers a tap with a new line that names the link and the picture that were hit. Both are
  // escaped, so characters such as "<" in them show up as text and aren't read as tags. A tap on
  // plain link text has no picture, hence the test for null.
  void OnTap(const Paragraph::Hit& hit) {
    Write("<font color=\"#8A6F3C\">→ " + EscapeMarkup(hit.link) + " " +
          (hit.picture ? EscapeMarkup(hit.picture->name) : "") + "</font>");
  }

  const Ref<Container> page_ = MakeRef<Container>(), window_ = MakeRef<Container>();
  // Can use the ground already here, because the base class is complete before the members of this
  // one are built.
  const Ref<ui::IOSScrollArea> area_ = MakeRef<ui::IOSScrollArea>(ground.app);
  Ref<TextFlow> flow_;
  Ref<InputField> line_;
};

const Page page("log", "Texts with moving pictures and links; type any markup",
                [](platform::app::Application& app) { return OpenGamePage<Log>(app); });

}  // namespace
}  // namespace showroom
