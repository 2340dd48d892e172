// Glows, shadows and colours of texts, and fonts of pictures.
#include "platform/draw2d/text/font.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/storage/files.h"
#include "showroom/sheet.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

// Each sample stands on a dark, a light and a red ground, since a glow or shadow may vanish on one
// and show on another. Eight rows of 76 end at y = 614, and three columns end at x = 940, which
// leaves the right edge to the picture fonts and the moving texts.
void AddEffects(Sheet& sheet) {
  const Glow coffee{.colour = 0x3C2300, .blurX = 3.5, .blurY = 3.5, .strength = 4.97};
  const DropShadow below{
      .distance = 1.8, .angle = 90, .colour = 0x3C2300, .blurX = 1.2, .blurY = 1.2};
  const Glow outline{.colour = 0x336600, .blurX = 3.5, .blurY = 3.5, .strength = 500};
  const DropShadow foot{.distance = 1.8,
                        .angle = 90,
                        .colour = 0x336600,
                        .blurX = 1.2,
                        .blurY = 1.2,
                        .strength = 100};
  const struct {
    const char* text;
    double size;
    TextEffects effects;
  } samples[] = {
      {"没有效果 Plain", 30, {}},
      {"默认光晕 Glow", 30, {Glow{}}},
      {"默认阴影 Shadow", 30, {DropShadow{}}},
      {"背包 VIP 5000", 30, {coffee, below}},
      {"输入文本 Title", 44, {outline, foot}},
      {"黄色 Yellow", 30, {Glow{.colour = 0xFF6600, .blurX = 2, .blurY = 2}}},
      {"柔和 Soft", 30, {Glow{.colour = 0x4FD1C5, .blurX = 12, .blurY = 12, .quality = 3}}},
      {"灰色 Grey", 30, {outline, ColourMatrix::Grey()}},
  };
  double y = 16;
  for (const auto& [text, size, effects] : samples) {
    double x = 20;
    for (const std::uint32_t paper : {0x243559u, 0xF5EBD7u, 0xD6453Du}) {
      sheet.Panel({x, y, 300, 66}, paper);
      auto field = MakeRef<TextField>(300, 66, text, "", size, 0xFFFFFF);
      // Set anew for each field: the three fields of a row share the description, not the field.
      field->SetEffects(effects);
      sheet.Add(field, x, y);
      x += 310;
    }
    y += 76;
  }
}

// Fonts of pictures, under the names of their files.
constexpr const char* kFonts[] = {"white", "yellow", "large", "bmfont"};

// Makes the fonts known by name, so it must run before fields ask for them.
void RegisterFonts(platform::app::Application& app) {
  const platform::storage::Files files(app.time);
  for (const std::string name : kFonts) {
    const auto description = files.Read("res/font/" + name + ".fnt");
    auto picture = files.Read("res/font/" + name + ".png");
    // The picture may carry a page number: for "bmfont", "bmfont.png" is tried first, then
    // "bmfont_0.png".
    if (!picture) picture = files.Read("res/font/" + name + "_0.png");
    // A font that lacks its description or picture is left out, and the page still opens.
    if (!description || !picture) continue;
    RegisterBitmapFont(name, Texture::Decode(picture), description->view());
  }
}

void AddPictureFonts(Sheet& sheet) {
  const struct {
    const char *text, *font;
    double size, height;
  } samples[] = {
      {"+1280", "white", 30, 40}, {"-95 x3", "yellow", 30, 40},       {"7 连击", "white", 20, 30},
      {"01:45", "large", 48, 64}, {"Lv 12 安全屋", "bmfont", 16, 26},
  };
  // The five samples with their gaps end at y = 228, above the first moving text, whose upper edge
  // is at 290.
  double y = 12;
  for (const auto& [text, font, size, height] : samples) {
    auto field = MakeRef<TextField>(176, height, text, font, size, 0xFFFFFF);
    field->SetAlign(HAlign::Left);
    sheet.Add(field, 956, y);
    y += height + 4;
  }
}

// What moves glides, what is turned or grows stays smooth.
class Dance : public base::Counted {
 public:
  explicit Dance(Sheet& sheet) {
    for (int i = 0; i < 4; ++i) {
      auto field = MakeRef<TextField>(160, 40, "连击 18 Combo", "", 22, 0xFFFFFF, true);
      field->SetEffects({Glow{.colour = 0x1B2440, .blurX = 4, .blurY = 4, .strength = 500}});
      // The middle of the 160 x 40 field, so it turns and grows around its centre, and the
      // positions below are those of centres.
      field->SetPivot(80, 20);
      sheet.Add(field, 1040, 310 + 85 * i);
      fields_.push_back(field);
    }
    // One listener on the first field moves all four, so they share one count of frames.
    fields_[0]->Listen(event::kFrame, {this, [this](base::Event&) { Step(); }});
  }

 private:
  void Step() {
    // A full swing of the sine takes about 188 frames, whatever time they need.
    const double t = ++frame_ / 30.0;
    fields_[1]->SetRotation(0.3 * std::sin(t));
    // Between 0.5 and 1.1 of the full size.
    fields_[2]->SetScale(0.8 + 0.3 * std::sin(t));
    // Glides between 580 and 610, so the first frame already takes the field away from its
    // starting place at 565.
    fields_[3]->SetY(595 + 15 * std::sin(t));
    // A new text in each frame shows how a field copes with constant change.
    fields_[0]->SetText("连击 " + std::to_string(frame_) + " Combo");
  }
  int frame_ = 0;
  std::vector<Ref<TextField>> fields_;
};

struct Effects : Sheet {
  using Sheet::Sheet;
  ~Effects() override {
    // Fonts are registered by name outside the page, so they are taken back when it closes. The
    // list is that of `RegisterFonts`, so a font added to `kFonts` is covered in both places.
    for (const char* name : kFonts) RemoveBitmapFont(name);
  }
  // Holds the dance for as long as the page lives; the function that makes it keeps no reference
  // of its own.
  Ref<Dance> dance;
};

const Page page("text-effects", "Glows, shadows, fonts of pictures, texts in motion",
                [](platform::app::Application& app) {
                  auto sheet = base::MakeRef<Effects>(app);
                  AddEffects(*sheet);
                  // Stands before `AddPictureFonts`, whose fields name these fonts when they are
                  // made.
                  RegisterFonts(app);
                  AddPictureFonts(*sheet);
                  sheet->dance = base::MakeRef<Dance>(*sheet);
                  return sheet;
                });

}  // namespace
}  // namespace showroom
