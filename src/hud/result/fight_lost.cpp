/*
 * Builds the board of a lost fight with the hero's head, a line of comfort and perhaps a card of
 * advice, and lets the word drop onto it. The constructor adds the pieces in order, leaves first
 * and word last, and then starts the play. In five frames the board fades in while the word
 * shrinks to its resting size; Complete sets both to that end.
 */
#include "hud/result/fight_lost.h"

#include "base/events/guarded.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/particles/particle_system.h"
#include "platform/storage/files.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace hud {

using platform::draw2d::HAlign, platform::draw2d::VAlign;

namespace {

constexpr double kScale = 1.5;  // of the word, at rest
constexpr int kDrop = 5;        // frames
constexpr std::uint32_t kInk = 0x141B2D;
constexpr char kComma[] = "，";

}  // namespace

FightLost::FightLost(Sheet& sheet, const Ref<Texture>& head, const Advice& advice,
                     base::Callback<> done)
    : ResultPanel(sheet, Afterwards::Stays, std::move(done)),
      random_(sheet.ground().random.Branch("result")) {
  AddLeaves();
  board_ = Piece(MakeRef<Container>(), sheet.CentreX(650), sheet.CentreY(320));
  board_->SetAlpha(0);
  if (head) {
    constexpr double kHead = 210;
    const auto face = MakeRef<Image>(head);
    face->SetPosition(45, 48);
    face->SetWidth(kHead);
    face->SetHeight(kHead);
    board_->Add(face);
  }
  AddWords(advice);
  word_ = Piece(MakeRef<Image>(sheet.picture("word_fail")), 0, 0, false);
  Play();
}

// They fall behind the word. Without their description there are none.
void FightLost::AddLeaves() {
  using platform::draw2d::ParticleRules, platform::draw2d::ParticleSystem;
  const auto written = sheet_.ground().files.Read("res/nomalRes/fight/leaf.pex");
  if (!written) return;
  base::Guarded("leaves of a lost fight", [&] {
    const auto leaves = MakeRef<ParticleSystem>(ParticleRules::Read(written->view()),
                                                sheet_.picture("leafFail"), random_);
    leaves->emitter = {180, 75};
    leaves->SetClip(platform::draw2d::Rect{80, 80, 500, 500});
    leaves->Start();
    Piece(leaves, 0, 0);
  });
}

void FightLost::AddWords(const Advice& advice) {
  words_ = MakeRef<Container>();
  words_->SetPosition(285, 70);
  board_->Add(words_);
  const auto add = [&](const Ref<Node>& node, double x, double y) {
    node->SetPosition(x, y);
    words_->Add(node);
  };
  const auto comfort = Line(332, 60, 44, sheet_.maker.game.configuration.text("fight", "LOST"));
  comfort->SetFormat({.bold = true, .italic = true});
  comfort->SetEffects(sheet_.maker.filters.GetFilters(Value::List({"GlowFilters_Ink"})));
  add(comfort, 0, 0);
  // Without a text there is no card, even if there is a picture.
  if (advice.text.empty()) return;
  constexpr double kWide = 332, kTop = 80, kTall = 104, kPicture = 84, kMargin = 10;
  add(PanelOf(sheet_.maker, "back_light_all", kWide, kTall), 0, kTop);
  // A picture takes 84 + 2 * 10 = 104 of the card's width, which leaves 332 - 104 - 20 = 208 as
  // room for the words, against 312 without one.
  const double beside = advice.picture ? kPicture + 2 * kMargin : 0;
  if (advice.picture) add(MakeRef<Image>(advice.picture), kMargin, kTop + kMargin);
  const auto lineOf = [&](std::string_view text, double size) {
    const auto line = Line(kWide - beside, size + 10, size, text);
    if (advice.picture) line->SetAlign(HAlign::Left, VAlign::Centre);
    line->SetColour(kInk);
    return line;
  };
  // Only the first comma parts the text; later ones stay in the second line. The comma is wider
  // than one byte, so its length comes from sizeof, less the closing zero.
  const std::size_t comma = advice.text.find(kComma);
  const bool hasTwo = comma != advice.text.npos;
  const auto first = lineOf(advice.text.substr(0, comma), 27);
  const auto second = lineOf(hasTwo ? advice.text.substr(comma + sizeof kComma - 1) : "", 22);
  first->SetBold(true);
  const double room = kWide - beside - 2 * kMargin;
  // Both lines are made first to measure them. If either is too wide, neither is added, and the
  // whole text goes into one wrapped field, comma included.
  if (std::max(first->textWidth(), second->textWidth()) <= room) {
    // A single line is 37 high, so at 114 its middle is near that of the card, 80 + 52 = 132.
    add(first, beside, hasTwo ? 96 : 114);
    add(second, beside, 134);
    return;
  }
  // Others say more: all of it, as large as the card has room for.
  const auto all = MakeRef<TextField>(room, kTall - 2 * kMargin, advice.text);
  all->SetColour(kInk);
  Wrap(*all, 24);
  add(all, beside + kMargin, kTop + kMargin);
}

void FightLost::HideToRelease() {
  // The callback holds its own reference to the words and does not touch the panel, so it does not
  // need the panel to be alive when the fade ends.
  platform::draw2d::Tween::To(words_, 0.1, {{"alpha", 0}}, {},
                              [words = words_] { words->SetVisible(false); });
}

bool FightLost::Step(int frame) {
  board_->SetAlpha(board_->alpha() + 1.0 / kDrop);
  if (frame > kDrop) return false;
  // The scale falls from 5.5 in frame 1 to 1.5 in frame 5.
  ShowWord(kScale + kDrop - frame);
  if (frame == 3) sheet_.PlaySound("res/sound/fight_effect.mp3");
  return true;
}

void FightLost::Complete() {
  board_->SetAlpha(1);
  ShowWord(kScale);
}

void FightLost::ShowWord(double scale) {
  // The size at rest, not the current one, gives the lower right corner, so it stays put while the
  // scale falls. A picture 200 wide rests at 300, centred across the screen, with its top 48 above
  // the board's.
  const double wide = word_->texture()->width() * kScale,
               tall = word_->texture()->height() * kScale;
  Stamp(*word_, scale, {sheet_.CentreX(wide) + wide, sheet_.CentreY(320) - 48 + tall});
}

}  // namespace hud
