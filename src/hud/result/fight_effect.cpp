/*
 * Stamps the result of a won fight onto the board. Without a grade, only the word drops, in frames
 * 1 to 5. With one, the medal flies in during frames 1 to 3, random numbers roll from frame 5 to
 * 19, the real percentage stands at frame 20, and the letter drops in frames 21 to 25. Complete
 * jumps to the end of either course.
 */
#include "hud/result/fight_effect.h"

#include <array>

#include "core/ground.h"

namespace hud {

using platform::draw2d::HAlign;

namespace {

constexpr double kScale = 1.5;  // at rest
constexpr int kDrop = 5;        // frames

struct Word {
  const char* picture;
  double x, y;  // from the medal's place
};
constexpr std::array<Word, 5> kWords = {{{"word_s", -25, -25},
                                         {"word_a", -25, -25},
                                         {"word_b", -25, -25},
                                         {"word_c", -25, -25},
                                         {"word_victory", 205, -45}}};
constexpr char kDigits[] = "青铃兄弟金黄";

}  // namespace

FightEffect::FightEffect(Sheet& sheet, int win, const std::string& percent, base::Callback<> done)
    : ResultPanel(sheet, Afterwards::Stays, std::move(done)),
      isGrade_(win >= 1 && win <= 4),
      percent_(percent),
      random_(sheet.ground().random.Branch("result")) {
  // Wins 1 to 4 pick the letters in order, 5 and above the word for victory.
  const Word& word = kWords[std::clamp(win, 1, 5) - 1];
  medal_ = Piece(MakeRef<Image>(sheet.picture("huizhang")), 0, 0, false);
  place_ = {sheet.CentreX(medal_->width() * kScale) - 150.0,
            double(sheet.CentreY(medal_->height() * kScale))};
  // Both texts stay null without a grade, so ShowPercent may be called only when isGrade_ holds.
  if (isGrade_) {
    percentText_ = Piece(Line(270, 90, 82, "", kDigits), place_.x - 90, place_.y + 184, false);
    percentText_->SetAlign(HAlign::Right);
    sign_ = Piece(Line(100, 90, 82, "%", kDigits), place_.x + 185, place_.y + 184, false);
    sign_->SetAlign(HAlign::Left);
  }
  stamp_ = Piece(MakeRef<Image>(sheet.picture(word.picture)), 0, 0, false);
  // Taken at the resting scale, so that the stamp shrinks towards the spot where it ends.
  corner_ = {place_.x + word.x + stamp_->width() * kScale,
             place_.y + word.y + stamp_->height() * kScale};
  Play();
}

bool FightEffect::Step(int frame) {
  if (isGrade_) return StepGrade(frame);
  if (frame > kDrop) return false;
  // From 5.5 in frame 1 down to 1.5 in frame 5.
  ShowStamp(kScale + kDrop - frame);
  if (frame == 3) sheet_.PlaySound("res/sound/fight_effect.mp3");
  return true;
}

// The medal flies in, the percentage rolls, the letter drops onto both.
bool FightEffect::StepGrade(int frame) {
  constexpr int kMedal = 3, kRoll = 5, kRolled = 20;
  if (frame == 1) sheet_.PlaySound("res/sound/fight_head.mp3");
  if (frame <= kMedal) ShowMedal(kMedal - frame);
  if (frame == kMedal) rolling_ = sheet_.PlaySound("res/sound/fight_percent.mp3");
  if (frame >= kRoll && frame < kRolled) ShowPercent(std::to_string(10 + random_.below(90)));
  if (frame == kRolled) ShowPercent(percent_);
  const int drop = frame - kRolled;
  if (drop >= 1 && drop <= kDrop) ShowStamp(kScale + kDrop - drop);
  // The rolling sound lasts into the drop and gives way to the blow on its second frame, 22.
  if (drop == 2) {
    sheet_.StopSound(rolling_);
    sheet_.PlaySound("res/sound/fight_effect.mp3");
  }
  return drop <= kDrop;
}

void FightEffect::Complete() {
  sheet_.StopSound(rolling_);
  if (isGrade_) {
    ShowMedal(0);
    ShowPercent(percent_);
  }
  ShowStamp(kScale);
}

// So many frames before it is there.
void FightEffect::ShowMedal(int left) {
  // The medal comes from the upper left: with 2 frames left it is at scale 3.5 and two picture
  // widths and 250 away, with 1 left at 2.5 and one width and 150 away.
  const double width = medal_->texture()->width(), height = medal_->texture()->height();
  const double away = left == 0 ? 0 : 50 + 100.0 * left;
  // Must be read before SetVisible, or the first showing could not be told from later ones.
  const bool appears = !medal_->visible();
  medal_->SetVisible(true);
  medal_->SetScale(kScale + left);
  medal_->SetPosition(place_.x - left * width - away, place_.y - left * height - away);
  if (appears) medal_->Snap();
}

void FightEffect::ShowPercent(const std::string& text) {
  percentText_->SetVisible(true);
  sign_->SetVisible(true);
  percentText_->SetText(text);
}

void FightEffect::ShowStamp(double scale) { Stamp(*stamp_, scale, corner_); }

}  // namespace hud
