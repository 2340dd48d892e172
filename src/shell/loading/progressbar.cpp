/*
 * Builds the loading screen from one atlas and moves it by two clocks: a timer that fills the bar
 * step by step, and a frame listener that fades the whole. ShowPct notes the target and enters
 * SHOW or SHOWOK; the bar sets out from there once SHOWOK is reached. When the last step is done
 * and hide_ is set, the screen goes on to HIDE and HIDEOK. Callers gather in calls_, hear of both
 * resting states and are let go at HIDEOK. Init must have finished before ShowPct, which throws
 * otherwise.
 */
#include "shell/loading/progressbar.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/events/guarded.h"
#include "content/sheets.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "platform/app/application.h"
#include "platform/storage/files.h"

namespace shell {

using platform::draw2d::HAlign, platform::draw2d::Texture, platform::draw2d::Glow;

namespace {

// Where things stand, in units of the game, from the lower edge.
constexpr double kBarBottom = 47, kTipBottom = 16, kPctBottom = 69, kIdBottom = 38, kEdge = 12;
constexpr std::uint32_t kCream = 0xFFF3DC, kSteel = 0x9DB1D6, kInk = 0x141B2D;

}  // namespace

void Progressbar::Init(const base::Callback<>& done) {
  if (ready_) return done();
  // Set before Open, so it is in place however soon the panel stands.
  panel_.onBuilt = {this, [this, done] {
                      Build();
                      done();
                    }};
  panel_.Open();
}

// ---- Building

void Progressbar::Build() {
  const double width = maker_.stagew(), height = maker_.stageh();
  // The smaller ratio makes the background cover the stage. On 1600 by 800 it is min(0.8, 1) =
  // 0.8, and the picture of 1280 by 800 is drawn at 1600 by 1000.
  scaleText_ = std::min(BACKCONSTW / width, BACKCONSTH / height);
  parentCon_ = maker_.GetModuleParent(UIMODULENAME);
  maker_.HideSLModuleUI(UIMODULENAME);
  const auto& files = maker_.game.ground.files;
  atlas_ = base::MakeRef<platform::draw2d::Atlas>(
      Texture::Load(maker_.game.ground.app.time.workers, files.Read(uiAtf), {}, {.file = uiAtf}),
      content::progressbarXml);

  // Black lies under the rest and is what shows until the background has been read, or if it can't
  // be.
  const auto black = base::MakeRef<platform::draw2d::Quad>(width, height, 0);
  parentCon_->Add(black);
  backSp_ = base::MakeRef<ui::Container>();
  parentCon_->Add(backSp_);
  back_ = base::MakeRef<Image>();
  backSp_->Add(back_);

  AddPicture("mei");
  const auto logo = AddPicture("logo");
  logo->SetX(width - logo->width());
  const auto maker = AddPicture("oru");
  maker->SetY(height - maker->height());

  // The art's own ground for the lines of text is cut off on long screens.
  const auto ground = base::MakeRef<platform::draw2d::Quad>(width, 2 * kTipBottom, kInk);
  ground->SetY(height - 2 * kTipBottom);
  // Put in at the mark's own index: over the pictures added so far, but under the mark.
  parentCon_->AddAt(ground, parentCon_->indexOf(maker.get()));

  // The bar comes before the lines, because the percentage takes its width from tiao1_.
  AddBar(maker->width());
  infoTxt_ = AddLine(kTipBottom, 20, kCream);
  pctTxt_ = AddLine(kPctBottom, 28, kCream);
  pctTxt_->SetBold(true);
  pctTxt_->SetEffects({Glow{.colour = kInk, .blurX = 3, .blurY = 3, .strength = 10}});
  idTxt_ = AddLine(kIdBottom, 16, kSteel);
  addTxt_ = AddLine(kTipBottom, 16, kSteel);
  ready_ = true;
}

// Between the maker's mark and as much room on the other side.
void Progressbar::AddBar(double besides) {
  const double width = maker_.stagew(), height = maker_.stageh();
  tiao1_ = AddPicture("tiao1");
  // The mark's width and the edge are kept free on both sides. With a stage of 1280 and a mark of
  // 200 the room is 1280 - 2 * 212 = 856, so a bar of 1070 is narrowed by 0.8. A bar that fits
  // keeps its size.
  const double room = width - 2 * (besides + kEdge);
  const double narrow = std::min(1.0, room / tiao1_->width());
  tiao1_->SetScaleX(tiao1_->scaleX() * narrow);
  tiao1_->SetPosition((width - tiao1_->width()) / 2, height - kBarBottom - tiao1_->height() / 2);
  fill_ = base::MakeRef<ui::Container>();
  fill_->SetPosition(tiao1_->x(), tiao1_->y());
  const auto full = base::MakeRef<Image>(atlas_->Get("tiao2"));
  // Scaled like the frame, while fill_ itself stays unscaled: SetPacent can then clip it in the
  // units of tiao1_->width().
  full->SetScale(1 / scaleText_);
  full->SetScaleX(full->scaleX() * narrow);
  fill_->Add(full);
  parentCon_->Add(fill_);
  guang_ = AddPicture("guang");
  guang_->SetY(tiao1_->y() + (tiao1_->height() - guang_->height()) / 2);
}

// Adds on top of what is there, so the order of the calls is the order of the layers.
ui::Ref<Progressbar::Image> Progressbar::AddPicture(const char* name) {
  const auto picture = base::MakeRef<Image>(atlas_->Get(name));
  picture->name = name;
  picture->SetScale(1 / scaleText_);
  parentCon_->Add(picture);
  return picture;
}

// Over the whole width, around a line above the lower edge; the percentage ends with the bar.
ui::Ref<Progressbar::TextField> Progressbar::AddLine(double bottom, double size,
                                                     std::uint32_t colour) {
  const double height = size * 1.8;
  const auto line =
      base::MakeRef<TextField>(maker_.stagew() - 2 * kEdge, height, " ", "", size, colour);
  line->SetWordWrap(false);
  // `bottom` is where the middle of the line lies, not its lower edge: at size 20 and bottom 16
  // the box is 36 high and starts 34 above the stage's edge.
  line->SetPosition(kEdge, maker_.stageh() - bottom - height / 2);
  if (colour == kSteel) line->SetAlign(HAlign::Right);
  if (bottom == kPctBottom) {
    line->SetAlign(HAlign::Right);
    // The line starts at kEdge, so taking kEdge off the width puts its right end on that of the
    // bar.
    line->SetWidth(tiao1_->x() + tiao1_->width() - kEdge);
  }
  parentCon_->Add(line);
  return line;
}

void Progressbar::ShowBack(int picture) {
  constexpr int kPictures = std::size(urlArr);
  auto& ground = maker_.game.ground;
  // A number outside the list, such as -1, asks for a random picture. The min keeps the index in
  // range even if the product should reach kPictures.
  if (picture < 0 || picture >= kPictures) {
    picture = std::min(int(ground.random.next() * kPictures), kPictures - 1);
  }
  const auto shown = base::Weak(back_.get());
  const auto read = [this, shown, picture](const base::Ref<base::Bytes>& bytes) {
    // The read ends later: by then the picture may be gone or the screen on its way out, and the
    // bytes are dropped.
    if (!bytes || !shown || !used_) return;
    back_->SetTexture(
        Texture::Load(maker_.game.ground.app.time.workers, bytes, {}, {.file = urlArr[picture]}));
    back_->SetWidth(BACKCONSTW / scaleText_);
    back_->SetHeight(BACKCONSTH / scaleText_);
    // Centred, so what overhangs is cut off evenly: a height of 1000 on a stage of 800 gives y =
    // -100.
    back_->SetPosition((maker_.stagew() - back_->width()) / 2,
                       (maker_.stageh() - back_->height()) / 2);
    back_->Snap();
  };
  scope_.Own(ground.files.ReadAsync(urlArr[picture], {this, read}));
}

// ---- Showing and hiding

std::string Progressbar::Tip(const std::string& info) {
  const base::Value& texts = maker_.game.configuration.lanCon()["progress"];
  const int tips = texts["tipNum"].toInt();
  // Without tips, or when the chosen one has no text, the caller's own info stands in.
  if (tips <= 0) return info;
  const int tip = std::min(int(maker_.game.ground.random.next() * tips), tips - 1);
  return texts["tip" + std::to_string(tip)].textOr(info);
}

void Progressbar::ShowPct(core::Loading loading) {
  if (!ready_) throw std::logic_error("没有初始化过素材");
  const std::string &info = loading.info, &added = loading.added;
  target_ = loading.percent <= 0 ? 1 : std::min(loading.percent, 100.0);
  seconds_ = std::max(loading.seconds, 0.0);
  // Before any change of state, so that this caller hears the "showok" that may follow within this
  // call.
  Await(std::move(loading.callBack));
  hide_ = loading.hide;
  tween_ = loading.tween;
  // used_ is false from the moment the bar has run out to hide, so a call during the fade-out
  // starts a new showing. While the screen still fades in, neither branch runs: the new target is
  // taken up when SHOWOK calls Run.
  if (!used_) {
    used_ = true;
    parentCon_->SetAlpha(tween_ == 0 ? 0 : 1);
    backSp_->SetScale(1);
    backSp_->SetPosition(0, 0);
    maker_.ShowSLModuleUI(UIMODULENAME);
    SetPacent(0);
    infoTxt_->SetText(Tip(info));
    addTxt_->SetText(info.empty() ? " " : info);
    ShowBack(loading.picture);
    // A tween of -1 skips the fade; Enter then tells the callers and starts the bar at once.
    Enter(tween_ == -1 ? State::SHOWOK : State::SHOW);
  } else if (state_ == State::SHOWOK) {
    if (!info.empty()) addTxt_->SetText(info);
    Tell("showok");
    Run();
  }
  const std::string& uid = maker_.game.session.uid;
  if (!uid.empty()) idTxt_->SetText("ID:" + uid);
  if (!added.empty() && added != " ") addTxt_->SetText(added);
}

void Progressbar::HidePct(double seconds, core::PctCall callBack, int tween) {
  Await(std::move(callBack));
  // Already hidden: the answer comes from a timer, not from within this call. If the screen is
  // shown again before that, the caller stays in calls_ until the next hiding.
  if (state_ == State::HIDEOK) {
    const auto answer = [this] {
      if (state_ == State::HIDEOK) Tell("hideok");
    };
    scope_.Own(maker_.game.ground.app.time.timers.After(0, {this, answer}));
    return;
  }
  target_ = 100;
  seconds_ = std::max(seconds, 0.0);
  hide_ = true;
  tween_ = tween;
  Run();
}

void Progressbar::Close() {
  if (!ready_) return;
  // Emptied before Enter, whose Tell would otherwise reach those who wait.
  calls_.clear();
  used_ = false;
  Enter(State::HIDEOK);
}

// ---- The bar

void Progressbar::Run() {
  running_.Cancel();
  // Steps of 20 ms: 8 seconds make 400, and from 0 to 50 each adds 0.125. Less than one step jumps
  // straight to the target. A new run starts from curPct_, so the bar doesn't leap back.
  steps_ = int(seconds_ * 1000 / delayTime);
  if (steps_ > 0) {
    speed_ = (target_ - curPct_) / steps_;
    running_ = scope_.Own(maker_.game.ground.app.time.timers.Every(
        delayTime, {this, &Progressbar::Step}, {.times = steps_}));
  } else {
    steps_ = 1;
    Step();
  }
}

void Progressbar::Step() {
  const bool last = --steps_ <= 0;
  // The last step sets the target itself, so rounding in the sum of speed_ can't leave the bar
  // short of it.
  SetPacent(last ? target_ : curPct_ + speed_);
  if (!last || !hide_) return;
  // Cleared before Enter, since whoever hears "hideok" may call ShowPct and must find the screen
  // unused.
  used_ = false;
  Enter(tween_ == -1 ? State::HIDEOK : State::HIDE);
}

void Progressbar::SetPacent(double percent) {
  // The text changes only with the whole number: 49.9 still reads 49%. Zero is always written,
  // because curPct_ may be 0 already at the start.
  if (int(percent) != int(curPct_) || percent == 0) {
    pctTxt_->SetText(std::to_string(int(percent)) + "%");
  }
  curPct_ = percent;
  const double filled = tiao1_->width() * percent / 100;
  fill_->SetClip(ui::Rect{0, 0, filled, tiao1_->height()});
  guang_->SetX(fill_->x() + filled - guang_->width() / 2);
}

// ---- States

void Progressbar::Enter(State state) {
  state_ = state;
  switch (state) {
    case State::SHOW:
    case State::HIDE:
      // One listener serves both directions, as Fade reads state_ in each frame.
      if (!fading_.active()) {
        fading_ = scope_.Own(parentCon_->Listen(platform::draw2d::event::kFrame,
                                                {this, [this](base::Event&) { Fade(); }}));
      }
      return;
    case State::SHOWOK:
      StopFade();
      Tell("showok");
      return Run();
    case State::HIDEOK:
      StopFade();
      running_.Cancel();
      maker_.HideSLModuleUI(UIMODULENAME);
      // The texture is let go while hidden; ShowBack reads one for the next showing.
      back_->SetTexture({});
      Tell("hideok");
  }
}

void Progressbar::StopFade() {
  fading_.Cancel();
  frame_ = 0;
}

void Progressbar::Await(core::PctCall call) {
  if (call.onState || call.onHidden) calls_.push_back(std::move(call));
}

void Progressbar::Tell(const std::string& state) {
  const bool hidden = state_ == State::HIDEOK;
  // Who is told may show it again.
  for (const core::PctCall& call : hidden ? std::exchange(calls_, {}) : std::vector(calls_)) {
    base::Guarded("loading screen", [&] {
      call.onState(state);
      if (hidden) call.onHidden();
    });
  }
}

void Progressbar::Fade() {
  // Frames 1 to 15 draw, the 16th ends the fade. At 15 the angle is a right angle, so the alpha
  // has come to 1, or to 0 when hiding.
  if (++frame_ > frameTotle) {
    return Enter(state_ == State::HIDE ? State::HIDEOK : State::SHOWOK);
  }
  const double angle = std::numbers::pi * frame_ / (2 * frameTotle);
  const double way = double(frame_) / frameTotle * std::sin(angle);  // of the picture
  const bool hides = state_ == State::HIDE;
  parentCon_->SetAlpha(hides ? std::cos(angle) : std::sin(angle));
  // Showing shrinks the background from about 1.1 to 1, hiding enlarges it again. Moving it back
  // by half the excess keeps its middle in place: at 1.1 on a stage 1280 wide that is 64.
  const double larger = (SCALEBIG - 1) * (hides ? way : 1 - way);
  backSp_->SetScale(1 + larger);
  backSp_->SetPosition(-larger / 2 * maker_.stagew(), -larger / 2 * maker_.stageh());
}

}  // namespace shell
