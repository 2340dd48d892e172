#include "hud/result/fight_result.h"

#include <fmt/format.h>

#include <filesystem>
#include <numbers>

#include "core/actions/back_key.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "hud/result/fight_effect.h"
#include "hud/result/fight_level.h"
#include "hud/result/fight_prize.h"
#include "hud/result/fight_time_out.h"
#include "hud/result/wish_card.h"
#include "net/loads/cnet.h"
#include "platform/app/application.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/widgets/pictures/grid_image.h"

namespace hud {

using platform::draw2d::Bitmap;
using Part = FightResult::Part;

namespace {

constexpr int kWide = 650, kTall = 320, kHead = 128;
constexpr double kLight = 430;
constexpr int kOpening = 10, kBeforeLevel = 8;  // frames
constexpr int kDeaf = 15;  // from its first part on: thumbs still strike at the last opponent

// What each kind of result shows, in order.
std::vector<Part> PartsOf(int fightType) {
  using enum Part;
  switch (fightType) {
    case 1:
      return {Prize};
    case 2:
      return {Effect, Prize};
    case 3:
      return {TimeOut, Detail, Prize};
    case 4:
      return {TimeOut, Tip};
    case 5:
      return {TimeOut, Detail, Effect, Prize};
    case 6:
      return {TimeOut, Effect, Prize};
    case 7:
      return {Detail, Prize};
    case 8:
      return {Detail};
    default:
      return {Detail, Effect, Prize};
  }
}

int FightTypeOf(const Value& data, const world::Ending& ending) {
  const int usual = ending.kind.value_or(data["timeOut"].toInt() == 1 ? 5 : 0);
  return data["pauseQuit"].toBool() ? ending.kindAfterQuit.value_or(usual) : usual;
}

constexpr struct {
  const char *label, *key;
} kScores[] = {{"通关", "score"},    {"用时", "ctime"},      {"连击", "combo"},
               {"消耗", "hitTimes"}, {"生存", "deathTimes"}, {"大招", "yhSkill"}};

std::string DetailOf(const Value& data, const core::Configuration& texts) {
  const auto line = [&](const auto& score, const std::string& number) {
    return fmt::format("{}{}{}\n", texts.text("fightScore", score.key, score.label),
                       FightDetail::kToNumber, number);
  };
  std::string lines;
  for (const auto& score : kScores) {
    if (data[score.key].toNumber() > 0) lines += line(score, data[score.key].toText());
  }
  return lines.empty() ? line(kScores[0], "0") : lines;
}

std::string TitleOf(const Value& data) {
  const Value& total = data["totalScore"];
  return "最终分数" + (FightDetail::kToNumber + (total.toNumber() > 0 ? total.toText() : "0"));
}

// Who leaves on purpose needs none. Some stages have a picture of their own for it.
FightLost::Advice AdviceOf(const Value& data, const Sheet& sheet) {
  if (data["pauseQuit"].toBool()) return {};
  const std::string picture = "tip_" + data["level"].textOr("");
  const bool isPainted = sheet.maker.atlas.IsTextureExist(picture);
  return {data["msg"].textOr(""), isPainted ? sheet.picture(picture) : Ref<Texture>()};
}

}  // namespace

FightResult::FightResult(ui::SLUIMaker& maker, const Value& data, const world::Ending& ending,
                         base::Callback<> callBack)
    : data_(data),
      timeOutText_(ending.timeOut.empty() ? "时间到啦~~~" : ending.timeOut),
      callBack_(std::move(callBack)) {
  if (!data.isRecord()) return;
  const int type = FightTypeOf(data, ending);
  win_ = data["win"].toInt();
  isLost_ = data["win"].isNumber() && win_ == 0;  // a sweep tells nothing of it
  if ((type == 2 || type == 6) && win_ != 0) win_ = 5;
  parts_ = PartsOf(type);
  if (data["prop"].size() == 0) std::erase(parts_, Part::Prize);
  const bool isStamped = std::ranges::find(parts_, Part::Effect) != parts_.end();
  if (isLost_ && isStamped) std::erase(parts_, Part::Detail);  // what he lacks, and not what he has
  std::reverse(parts_.begin(), parts_.end());
  sheet_ = MakeRef<Sheet>(maker);
  // Who has lost reads it in place of a grade, if there is one; who left on purpose, nowhere.
  const bool isToldElsewhere = isLost_ && (isStamped || data["pauseQuit"].toBool());
  Build(isToldElsewhere ? "" : data["msg"].textOr(""));
  msgText_->SetVisible(!isStamped);  // what the next grade wants comes after this one
  scope_.Own(sheet_->ground().app.pointers.Listen(
      platform::app::PointerStep::First, {this, [this](platform::app::PointerEvent& event) {
                                            if (event.phase == platform::app::PointerPhase::Ended)
                                              Hurry();
                                          }}));
  scope_.Own(maker.game.backKey.Over({this, [this](base::Event& key) {
                                        key.Stop();
                                        Hurry();
                                      }}));
  const bool startsWithClock = !parts_.empty() && parts_.back() == Part::TimeOut;
  startsWithClock ? Next() : LoadHead();
}

FightResult::~FightResult() {
  if (sheet_) sheet_->Dispose();
}

void FightResult::Build(const std::string& text) {
  sheet_->AddBack(sheet_->picture("common_back"));
  const auto add = [&](const Ref<Node>& node, double x, double y) {
    node->SetPosition(x, y);
    node->SetAlpha(0);
    node->touchable = false;
    sheet_->Add(node);
  };
  const double x = sheet_->CentreX(kWide), y = sheet_->CentreY(kTall);
  const auto panel = MakeRef<ui::GridImage>(
      sheet_->picture("back_warning_all"),
      sheet_->maker.grids.GetScaleGrid("back_warning_all").value_or(platform::draw2d::Rect()));
  panel->Resize(kWide, kTall);
  add(panel_ = panel, x, y);
  light_ = MakeRef<Container>();
  const auto rays = MakeRef<Image>(sheet_->picture("lightYY"));
  rays->SetWidth(kLight);
  rays->SetHeight(kLight);
  rays->SetPosition(-kLight / 2, -kLight / 2);
  light_->Add(rays);
  add(light_, x + 150, sheet_->gameHeight / 2);
  fightStar_ = MakeRef<FightStar>(*sheet_, 10, 20);
  add(fightStar_, light_->x() - 25, light_->y() - 25);
  for (const Ref<Node>& shining : {Ref<Node>(light_), Ref<Node>(fightStar_)}) {
    shining->SetVisible(!isLost_);
  }
  msgText_ = text.empty() ? MakeRef<Container>() : WishCard(*sheet_, text, x + 659, y + 312);
  add(msgText_, msgText_->x(), msgText_->y());
}

void FightResult::LoadHead() {
  sheet_->ground().net.LoadPhoto(
      data_["headPic"].textOr(""),
      {this, [this](const Value& head,
                    const net::Request&) { OnHead(Texture::Make(head.hostAs<Bitmap>())); }},
      {this, [this](const std::string&, const net::Request&) { OnHead({}); }});
}

void FightResult::OnHead(const Ref<Texture>& head) {
  if (scope_.cancelled() || frame_ > 0) return;
  // One who has lost doesn't smile.
  const std::string number = std::filesystem::path(data_["headPic"].textOr("")).stem().string();
  const Ref<Texture> sad = isLost_ ? sheet_->picture("fail" + number) : Ref<Texture>();
  headTexture_ = sad ? sad : head;
  scope_.Own(sheet_->WhileSeen({this, &FightResult::OnFrame}));
}

void FightResult::OnFrame() {
  ++frame_;
  light_->SetDegrees(2.5 * frame_);
  for (const Ref<Node>& node :
       {panel_, Ref<Node>(light_), Ref<Node>(fightStar_), Ref<Node>(msgText_)}) {
    node->SetAlpha(node->alpha() + 0.1);
  }
  if (frame_ == kOpening) Next();
}

// ---- One after another

void FightResult::Hurry() {
  if (now_ && isListening_) now_->stopFunFrame();
}

void FightResult::Next() {
  if (scope_.cancelled()) return;
  now_ = {};
  if (parts_.empty()) return Close();
  const Part part = parts_.back();
  // The head comes with the board, unless a clock has the screen for itself.
  if (part != Part::TimeOut && part != Part::Tip && frame_ == 0) return LoadHead();
  parts_.pop_back();
  if (part == Part::Prize && fightDetail_) fightDetail_->HideToRelease();
  if (part == Part::Prize && fightLost_) fightLost_->HideToRelease();
  now_ = Make(part);
  if (isListening_ || listening_.active()) return;
  listening_ = scope_.Own(
      sheet_->ground().app.time.frames.AfterFrames(kDeaf, {this, [this] { isListening_ = true; }}));
}

Ref<ResultPanel> FightResult::Make(Part part) {
  const base::Callback<> done{this, &FightResult::Next};
  if (part != Part::TimeOut) panel_->SetAlpha(1);
  switch (part) {
    case Part::TimeOut:
      return MakeRef<FightTimeOut>(*sheet_, done);
    case Part::Tip:
      msgText_->SetAlpha(1);
      return MakeRef<FightTip>(*sheet_, timeOutText_, done);
    case Part::Detail: {
      constexpr int kSecond = 30;
      const bool stampFollows = !parts_.empty() && parts_.back() == Part::Effect;
      return fightDetail_ = MakeRef<FightDetail>(
                 *sheet_, headTexture_, TitleOf(data_),
                 DetailOf(data_, sheet_->maker.game.configuration), win_,
                 stampFollows ? std::optional(kSecond) : std::nullopt, done);
    }
    case Part::Effect:
      if (isLost_) {
        return fightEffect_ = fightLost_ =
                   MakeRef<FightLost>(*sheet_, headTexture_, AdviceOf(data_, *sheet_), done);
      }
      if (!fightDetail_) ShowHead();
      msgText_->SetVisible(true);
      return fightEffect_ = MakeRef<FightEffect>(*sheet_, win_, data_["percent"].toText(), done);
    case Part::Prize:
      if (!fightDetail_ && !fightLost_) ShowHead();
      return MakeRef<FightPrize>(*sheet_, data_["prop"], done);
  }
  return {};
}

void FightResult::ShowHead() {
  if (headImage_ || !headTexture_) return;
  headImage_ = MakeRef<Image>(headTexture_);
  headImage_->SetWidth(kHead);
  headImage_->SetHeight(kHead);
  headImage_->SetPosition(panel_->x() + 90, sheet_->CentreY(kHead));
  sheet_->Add(headImage_);
}

// ---- The end

void FightResult::Close() {
  if (fightDetail_) fightDetail_->Release();
  if (fightEffect_) fightEffect_->Release();
  scope_.Own(sheet_->WhileSeen({this, [this, closing = true]() mutable {
                                  if (!closing) return;
                                  sheet_->SetAlpha(sheet_->alpha() - 0.2);
                                  if (sheet_->alpha() > 0) return;
                                  closing = false;
                                  OnClosed();
                                }}));
}

void FightResult::OnClosed() {
  const Value& levelUp = data_["levelUp"];
  if (levelUp["curLevel"].isNothing()) return Release();
  scope_.Own(sheet_->ground().app.time.frames.AfterFrames(
      kBeforeLevel, {this, [this, levelUp] {
                       sheet_->SetAlpha(1);
                       msgText_->SetVisible(false);  // it went with the grade
                       ShowHead();
                       now_ = MakeRef<FightLevel>(*sheet_, levelUp,
                                                  base::Callback<>{this, &FightResult::Release});
                     }}));
}

void FightResult::Release() {
  if (!sheet_ || scope_.cancelled()) return;
  const Ref<FightResult> keep(this);
  scope_.Cancel();
  now_ = {};
  sheet_->Dispose();
  callBack_();
}

}  // namespace hud
