// What a node can be made to look like: every property, clip, mask, blend and filter.
#include "platform/draw2d/paint/draw_into.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/tree/frame_clip.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/storage/files.h"
#include "showroom/sheet.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

// The 41 samples fill five rows of eight and one cell of a sixth, 1136 by 764 units in all with
// the 2 on top. Seven more fit before a new row starts.
constexpr int kColumns = 8;
constexpr double kWidth = 142, kHeight = 127;

// The pictures that the samples are made of.
struct Art {
  // Reads and decodes each picture once for all samples.
  explicit Art(platform::app::Application& app) {
    const platform::storage::Files files(app.time);
    const auto read = [&](const char* file) { return Texture::Decode(files.Read(file)); };
    const auto sheet = files.Read("res/ui/hub.xml");
    const Atlas hub(read("res/ui/hub.atf"), sheet ? sheet->view() : "");
    button = hub.Get("btn_BAG_BTN");
    card = hub.Get("card_ROLE_BTN");
    head = read("res/nomalRes/atlas/9.png");
    const auto strip = read("res/library/CProgress_Zhuang.png");
    const double width = strip->width() / 8;
    // The frames lie side by side: frame 3 starts at three eighths of the strip and takes its full
    // height.
    for (int i = 0; i < 8; ++i) busy.push_back(strip->Sub({i * width, 0, width, strip->height()}));
  }
  Ref<Texture> button, card, head;
  std::vector<Ref<Texture>> busy;
};

// A picture of 96 units in the middle of its cell.
Ref<Image> Button(const Art& art) {
  auto image = MakeRef<Image>(art.button);
  // Half of 96, so that turning, scaling and mirroring leave the picture in the middle of its
  // cell.
  image->SetPivot(48, 48);
  return image;
}

// Centred on 48, 48 to match an unshifted button, whose units it shares as a mask. Radius 38
// leaves 10 units free at each side.
Ref<Shape> Disc(double radius) {
  auto shape = MakeRef<Shape>();
  shape->BeginFill(0).Circle({48, 48}, radius).EndFill();
  return shape;
}

// Colours side by side, for what changes colours.
Ref<Container> Rainbow() {
  auto box = MakeRef<Container>();
  constexpr std::uint32_t kColours[] = {0xFF0000, 0xFFB000, 0xFFFF00, 0x00C000, 0x00FFFF,
                                        0x2040FF, 0xFF00FF, 0xFFFFFF, 0x808080, 0x000000};
  double x = 0;
  for (const std::uint32_t colour : kColours) {
    auto stripe = MakeRef<Quad>(10, 40, colour);
    stripe->SetPosition(x, 0);
    box->Add(stripe);
    x += 10;
  }
  // Half of ten stripes of 10 by 40. Another colour in the list needs another pivot.
  box->SetPivot(50, 20);
  return box;
}

// Lays the head over the button with the given blend. It covers 30 to 100 in both directions, so
// it reaches 4 units past the button, and the blend also meets what lies behind. As a layer, the
// box is put together on its own first, so Erase takes from the button and not from the panel.
Ref<Node> Blended(const Art& art, Blend blend, bool asLayer = false) {
  auto box = MakeRef<Container>();
  box->asLayer = asLayer;
  box->Add(MakeRef<Image>(art.button));
  auto over = MakeRef<Image>(art.head);
  over->SetWidth(70);
  over->SetHeight(70);
  over->SetPosition(30, 30);
  over->SetBlend(blend);
  box->Add(over);
  box->SetPivot(48, 48);
  return box;
}

struct Sample {
  const char* caption;
  // A plain function pointer: samples can capture nothing and get their pictures from art. The
  // return type must be exactly Ref<Node>, which is why lambdas that return an Image or a Shape
  // spell it out. The art lives only while the page is built, so no node may keep a reference to
  // it.
  Ref<Node> (*make)(const Art& art);
};

// The order here is the order on the page, left to right and then down.
const Sample kSamples[] = {
    {"natural", [](const Art& art) -> Ref<Node> { return Button(art); }},
    {"scale 1.25",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       node->SetScale(1.25);
       return node;
     }},
    {"width 40",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       node->SetWidth(40);
       return node;
     }},
    {"mirrored",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       node->SetScaleX(-1);
       return node;
     }},
    {"rotation 30",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       node->SetDegrees(30);
       return node;
     }},
    {"alpha 0.5",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       node->SetAlpha(0.5);
       return node;
     }},
    {"quad, turned",
     [](const Art&) -> Ref<Node> {
       auto node = MakeRef<Quad>(80, 50, 0xFFB545);
       node->SetPivot(40, 25);
       node->SetDegrees(12);
       return node;
     }},
    {"corners moved",
     [](const Art& art) -> Ref<Node> {
       auto node = MakeRef<Image>(art.card);
       // Top left, top right, bottom left, bottom right. The left edge is 105 long and the right
       // one 60, so the card seems to turn away. The corners already lie around the origin, so no
       // pivot is needed.
       node->SetCorners({{{-45, -50}, {40, -30}, {-45, 55}, {40, 30}}});
       return node;
     }},
    {"smoothing off",
     [](const Art& art) -> Ref<Node> {
       // A piece of 24 units at four times its size fills the usual 96, large enough to tell its
       // single pixels apart.
       auto node = MakeRef<Image>(art.button->Sub({30, 30, 24, 24}));
       node->SetPivot(12, 12);
       node->SetScale(4);
       node->smoothing = false;
       return node;
     }},
    {"clip",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       // In the node's own units, before the pivot is taken off: 20 to 76 across is centred on 48,
       // while 20 to 60 down lies 8 above the middle.
       node->SetClip(Rect{20, 20, 56, 40});
       return node;
     }},
    {"clip, turned",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       node->SetClip(Rect{20, 20, 56, 56});
       node->SetDegrees(25);
       return node;
     }},
    {"clips intersect",
     [](const Art& art) -> Ref<Node> {
       auto box = MakeRef<Container>();
       auto node = Button(art);
       node->SetDegrees(45);
       // This clip turns with its node, while the one of the box stays upright. The square of 64
       // becomes a diamond that reaches 45 from the middle, and the box cuts it at 40 to the sides
       // and at 30 above and below.
       node->SetClip(Rect{16, 16, 64, 64});
       box->SetClip(Rect{-40, -30, 80, 60});
       box->Add(node);
       return box;
     }},
    {"mask: picture",
     [](const Art& art) -> Ref<Node> {
       auto node = MakeRef<Image>(art.head);
       node->SetPivot(64, 64);
       node->SetWidth(96);
       node->SetHeight(96);
       auto mask = MakeRef<Image>(art.button);
       // The mask is placed in the units of the head, before that is resized: 16 plus half of 96
       // is 64, the head's pivot, so both share one middle.
       mask->SetPosition(16, 16);
       node->SetMask(mask);
       return node;
     }},
    {"mask: shape",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       node->SetMask(Disc(38));
       return node;
     }},
    {"mask in a mask",
     [](const Art& art) -> Ref<Node> {
       auto node = MakeRef<Image>(art.button);
       // The inner mask belongs to the picture and the outer to the box, and only what both cover
       // is seen. The band's corners are 32 and 18 from the middle, about 37 away and so within
       // the disc's 38: the band alone gives the outline.
       node->SetMask(Disc(38));
       auto box = MakeRef<Container>();
       box->Add(node);
       auto mask = MakeRef<Shape>();
       mask->BeginFill(0).RoundRect({16, 30, 64, 36}, 20).EndFill();
       box->SetMask(mask);
       box->SetPivot(48, 48);
       return box;
     }},
    {"blend normal", [](const Art& art) { return Blended(art, Blend::Normal); }},
    {"blend none", [](const Art& art) { return Blended(art, Blend::None); }},
    {"blend screen", [](const Art& art) { return Blended(art, Blend::Screen); }},
    {"blend add", [](const Art& art) { return Blended(art, Blend::Add); }},
    {"erase in a layer", [](const Art& art) { return Blended(art, Blend::Erase, true); }},
    {"colours", [](const Art&) -> Ref<Node> { return Rainbow(); }},
    {"grey",
     [](const Art&) -> Ref<Node> {
       auto node = Rainbow();
       // Set on the container, the filter works on all ten stripes together.
       node->SetFilter(ColourMatrix::Grey());
       return node;
     }},
    {"brightness 0.3",
     [](const Art&) -> Ref<Node> {
       auto node = Rainbow();
       node->SetFilter(ColourMatrix().Brightness(0.3));
       return node;
     }},
    {"contrast 0.5",
     [](const Art&) -> Ref<Node> {
       auto node = Rainbow();
       node->SetFilter(ColourMatrix().Contrast(0.5));
       return node;
     }},
    {"hue 0.5",
     [](const Art&) -> Ref<Node> {
       auto node = Rainbow();
       node->SetFilter(ColourMatrix().Hue(0.5));
       return node;
     }},
    {"saturation 1",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       node->SetFilter(ColourMatrix().Saturation(1));
       return node;
     }},
    {"grey picture",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       node->SetFilter(ColourMatrix::Grey());
       return node;
     }},
    {"red, added",
     [](const Art& art) -> Ref<Node> {
       auto node = Button(art);
       // Factors come first and then what is added, for red, green, blue and alpha: a red of 100
       // becomes 190, a green of 100 becomes 60.
       node->SetFilter(ColourMatrix::Transform({1, 0.6f, 0.6f, 1}, {90, 0, 0, 0}));
       return node;
     }},
    {"shapes unite",
     [](const Art&) -> Ref<Node> {
       auto node = MakeRef<Shape>();
       // Both circles belong to one fill, so their overlap from -15 to 15 is as transparent as the
       // rest. In two fills it would be denser.
       node->BeginFill(0x4FD1C5, 0.6).Circle({-15, 0}, 30).Circle({15, 0}, 30).EndFill();
       return node;
     }},
    {"round corners",
     [](const Art&) -> Ref<Node> {
       auto node = MakeRef<Shape>();
       node->BeginFill(0xF5EBD7).RoundRect({-50, -25, 100, 50}, 15).EndFill();
       // The corners are as high as the rectangle itself, 38, so no straight piece is left at the
       // short sides.
       node->BeginFill(0xD6453D).RoundRect({-44, -19, 88, 38}, 30, 38).EndFill();
       return node;
     }},
    {"path, scale 8",
     [](const Art&) -> Ref<Node> {
       auto node = MakeRef<Shape>();
       // Four curves drawn towards the middle make a star with hollow sides. The first passes 1.5,
       // -1.5 halfway, which is 12, -12 after scaling; at this size a curve made of too few pieces
       // would show its angles.
       node->BeginFill(0xFFB545).MoveTo({0, -6}).CurveTo({0, 0}, {6, 0}).CurveTo({0, 0}, {0, 6});
       node->CurveTo({0, 0}, {-6, 0}).CurveTo({0, 0}, {0, -6}).EndFill();
       node->SetScale(8);
       return node;
     }},
    {"shape, turned",
     [](const Art&) -> Ref<Node> {
       auto node = MakeRef<Shape>();
       node->BeginFill(0xF5EBD7).RoundRect({-45, -20, 90, 40}, 20).EndFill();
       node->SetDegrees(-20);
       return node;
     }},
    {"drawn in memory",
     [](const Art& art) -> Ref<Node> {
       auto bitmap = MakeRef<Bitmap>(96, 96);
       // The group never joins the page. It is painted once into the bitmap, and the page shows
       // only the resulting texture.
       DrawInto(*bitmap, *Blended(art, Blend::Normal));
       auto node = MakeRef<Image>(Texture::Make(bitmap));
       node->SetPivot(48, 48);
       return node;
     }},
    {"with effects",
     [](const Art& art) -> Ref<Node> {
       auto bitmap = MakeRef<Bitmap>(112, 112);
       // Moved by 8 to leave a margin for the glow: 8 + 96 + 8 = 112. Without it the glow would be
       // cut off at the edges of the button.
       DrawInto(*bitmap, *MakeRef<Image>(art.button), {.matrix = Matrix::Move(8, 8)});
       const Glow glow{.colour = 0xFFFFFF, .blurX = 6, .blurY = 6, .strength = 3};
       auto node = MakeRef<Image>(Texture::Make(WithEffects(*bitmap, {glow})));
       node->SetPivot(56, 56);
       return node;
     }},
    {"pixel lines",
     [](const Art&) -> Ref<Node> {
       auto box = MakeRef<Container>();
       for (int i = 0; i < 12; ++i) {
         auto line = MakeRef<Quad>(1, 60, 0xFFFFFF);
         // Steps of 7.1 give each line another fraction of a unit: -40, -32.9, -25.8 and so on.
         // This shows whether thin lines stay equally strong wherever they fall.
         line->SetPosition(-40 + i * 7.1, -30);
         box->Add(line);
       }
       return box;
     }},
    {"fade",
     [](const Art&) -> Ref<Node> {
       auto bitmap = MakeRef<Bitmap>(1, 2, 0xFF000000);
       // The upper pixel stays opaque black and the lower becomes clear; smoothing makes the fade
       // between them when the two are stretched to 100 units.
       bitmap->Set(0, 1, 0);
       auto node = MakeRef<Image>(Texture::Make(bitmap));
       node->SetPosition(-50, -50);
       node->SetWidth(100);
       node->SetHeight(100);
       return node;
     }},
    {"scrolled",
     [](const Art& art) -> Ref<Node> {
       auto node = MakeRef<Image>(art.card);
       node->SetPosition(-50, -40);
       // Shows the 100 by 80 units of the card that start at 90, 160. Their corner, not the
       // card's, lands on the position, so -50, -40 centres them.
       node->SetScroll(Rect{90, 160, 100, 80});
       return node;
     }},
    {"frame clip",
     [](const Art& art) -> Ref<Node> {
       auto node = MakeRef<FrameClip>(art.busy, 10);
       // Taken from the node, as the size of a frame depends on the file.
       node->SetPivot(node->width() / 2, node->height() / 2);
       return node;
     }},
    {"layer, alpha 0.5",
     [](const Art& art) {  // one picture: nothing shines through another
       const Ref<Node> node = Blended(art, Blend::Normal, true);
       node->SetAlpha(0.5);
       return node;
     }},
    {"the same without",
     [](const Art& art) {
       const Ref<Node> node = Blended(art, Blend::Normal);
       // Here each picture is faded by itself. Where both are opaque, the head gives half of the
       // colour, the button a quarter and the panel the last quarter; in a layer the head would
       // hide the button.
       node->SetAlpha(0.5);
       return node;
     }},
    {"nine of one",
     [](const Art& art) -> Ref<Node> {  // no seams between neighbours
       auto box = MakeRef<Container>();
       for (int i = 0; i < 9; ++i) {
         // Whole division gives the row and the remainder the column. Part 5 is column 2 of row 1:
         // cut at 64, 32 and placed at 16, -16.
         auto part = MakeRef<Image>(art.button->Sub({i % 3 * 32.0, i / 3 * 32.0, 32, 32}));
         part->SetPosition(i % 3 * 32 - 48, i / 3 * 32 - 48);
         box->Add(part);
       }
       // Makes the parts 34.24 wide, so that their borders fall between whole units, where seams
       // would show.
       box->SetScale(1.07);
       return box;
     }},
};

const Page page(
    "tree", "Nodes with every property, clip, mask, blend and filter",
    [](platform::app::Application& app) {
      auto sheet = base::MakeRef<Sheet>(app);
      const Art art(app);
      int place = 0;
      for (const Sample& sample : kSamples) {
        const double x = place % kColumns * kWidth, y = place / kColumns * kHeight + 2;
        // A chessboard. It needs an even number of columns: only then does the place change parity
        // along with the column alone, and adding the row shifts the pattern by one. With seven
        // columns, whole columns would get one shade.
        const bool dark = (place / kColumns + place) % 2;
        ++place;
        sheet->Panel({x + 1, y + 1, kWidth - 2, kHeight - 2}, dark ? 0x2B4070 : 0x35508A);
        // The sheet places this container and not the sample, so positions that samples set
        // themselves, such as -50, -50, remain offsets from the middle of the cell.
        auto cell = base::MakeRef<Container>();
        const Ref<Node> node = sample.make(art);
        cell->Add(node);
        sheet->Add(cell, x + kWidth / 2, y + 56);
        auto caption = base::MakeRef<TextField>(kWidth, 18, sample.caption, "", 13);
        caption->SetColour(0xF5EBD7);
        sheet->Add(caption, x, y + kHeight - 20);
      }
      return sheet;
    });

}  // namespace
}  // namespace showroom
