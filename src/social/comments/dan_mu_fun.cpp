#include "social/comments/dan_mu_fun.h"

#include <algorithm>
#include <cmath>

#include "base/codec/json.h"
#include "base/text/safe_path.h"
#include "base/text/text.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "platform/draw2d/text/font.h"
#include "world/fight_order.h"
#include "world/objects/master.h"
#include "world/world.h"

namespace social {

using base::MakeRef;
using base::Value;
using platform::draw2d::Texture;

void DanMuFun::InitDanMu(const base::Ref<platform::draw2d::Container>& container,
                         const world::FightOrder& order) {
  CloseDanMu();
  contain_ = container;
  titlesAlpha_ = order.brief.look.comments;
  gameId_ = order.level;
  frames_ = container->Listen(platform::draw2d::event::kFrame,
                              {this, [this](base::Event&) { OnFrame(); }});
}

void DanMuFun::CloseDanMu() {
  frames_.Cancel();
  for (const auto& title : vector_) title->Dispose();
  vector_.clear();
  late_.clear();
  waiting_.clear();
  programs_.clear();
  next_ = 0;
  fol_ = 0;
  contain_ = {};
}

// ---- Those of the level

void DanMuFun::OpenNativeDanMu(std::string_view script, std::string_view fonts) {
  if (!contain_) return;
  programs_.clear();
  const Value level = base::ParseJson(script);
  for (const Value& entry : level["programs"].items()) {
    const double num = entry["num"].numberOr(0);
    if (num > fol_)
      programs_.push_back({num, entry["occurProb"].numberOr(100), TitleLook::Of(entry)});
  }
  std::ranges::stable_sort(programs_, {}, &Entry::num);
  next_ = 0;
  LoadFonts(fonts);
}

// Those that are listed, wanted and not known yet. A text is there before its font is, and changes
// over to it.
void DanMuFun::LoadFonts(std::string_view list) const {
  const Value names = base::ParseJson(list);
  for (const Value& listed : names.items()) {
    const auto name = base::SafeName(listed.textOr(""));
    const auto wants = [&](const Entry& entry) { return entry.look.fontName == *name; };
    if (!name || platform::draw2d::IsBitmapFont(*name) || std::ranges::none_of(programs_, wants)) {
      continue;
    }
    const std::string picture = "res/font/" + *name + ".atf";
    const auto glyphs = ground_.files.Read(picture);
    const auto description = ground_.files.Read("res/font/" + *name + ".fnt");
    if (!glyphs || !description) continue;
    platform::draw2d::RegisterBitmapFont(
        *name, Texture::Load(ground_.app.time.workers, glyphs, {}, {.file = picture}),
        description->view());
  }
}

void DanMuFun::addTitles(double progress) {
  if (!(progress > fol_)) return;
  fol_ = progress;
  for (; next_ < programs_.size() && programs_[next_].num <= fol_; ++next_) {
    const Entry& entry = programs_[next_];
    if (entry.occurProb >= ground_.random.next() * 100) Show(entry.look, titlesAlpha_);
  }
}

// ---- Those of players

void DanMuFun::OpenExternalDanMu(std::string_view lines, int axis) {
  if (!contain_) return;
  constexpr const char* kPlaces[] = {"masterPosX", "masterPosY", "masterPosZ"};
  constexpr double kApart = 100;
  danMuDir_ = std::clamp(axis, 0, 2);
  for (const std::string_view line : base::Split(lines, "\n")) {
    const Value record = base::ParseJson(line);
    const bool isPlaced =
        std::ranges::none_of(kPlaces, [&](const char* place) { return record[place].isNothing(); });
    if (!isPlaced || record["level"].text() != gameId_ || record["text"].text().empty()) continue;
    const double place = record[kPlaces[danMuDir_]].toNumber();
    const bool isFree = std::ranges::all_of(waiting_, [&](const PlayerComment& earlier) {
      return std::abs(earlier.place - place) >= kApart;
    });
    if (isFree) waiting_.push_back({place, TitleLook::OfPlayer(record)});
  }
}

void DanMuFun::ReleasePassed() {
  const auto hero = waiting_.empty() ? nullptr : world_.master.Lock();
  if (!hero) return;
  const double at = danMuDir_ == 0 ? hero->x() : danMuDir_ == 1 ? hero->y() : hero->z();
  std::erase_if(waiting_, [&](const PlayerComment& comment) {
    if (comment.place > at) return false;
    Show(comment.look, 1);
    return true;
  });
}

void DanMuFun::addSingleTitle(const Value& record) { Show(TitleLook::OfPlayer(record), 1); }

// ---- On the screen

void DanMuFun::setTitlesAlpha(double alpha) {
  titlesAlpha_ = alpha;
  for (const auto* titles : {&vector_, &late_}) {
    for (const auto& title : *titles) title->SetAlpha(alpha);
  }
}

void DanMuFun::Show(const TitleLook& look, double alpha) {
  if (!contain_) return;
  const auto title = MakeRef<Titles>(look, ground_.device.equipment.gameSize().width);
  title->SetAlpha(alpha);
  look.positionY != 0 ? Enter(title) : late_.push_back(title);
  EnterLate();
}

// Behind what the player has to read: his combo, bars and buttons.
void DanMuFun::Enter(const base::Ref<Titles>& title) {
  title->Snap();
  vector_.push_back(title);
  contain_->AddAt(title, 0);
}

// Who finds no free row waits for one.
void DanMuFun::EnterLate() {
  std::erase_if(late_, [this](const base::Ref<Titles>& title) {
    const auto row = FreeRow(*title);
    if (!row) return false;
    title->SetMiddle(*row);
    Enter(title);
    return true;
  });
}

// Below the signs of a captain and above the heads.
std::optional<double> DanMuFun::FreeRow(const Titles& title) const {
  constexpr int kRows = 3;
  constexpr double kFirst = 0.28, kApart = 38;  // the first one's middle, of the screen's height
  for (int i = 0; i < kRows; ++i) {
    const double row = kFirst * ground_.device.equipment.gameSize().height + i * kApart;
    const bool isFree = std::ranges::all_of(
        vector_, [&](const auto& ahead) { return title.CanFollow(*ahead, row); });
    if (isFree) return row;
  }
  return std::nullopt;
}

void DanMuFun::OnFrame() {
  ReleasePassed();
  std::erase_if(vector_, [](const base::Ref<Titles>& title) {
    if (title->Move()) return false;
    title->Dispose();
    return true;
  });
  EnterLate();
}

}  // namespace social
