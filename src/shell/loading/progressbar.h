// progressbar.h
// The loading screen: a picture, a bar that runs to so many per cent in some seconds, and a tip
// from the house. It fades in and out, while the picture comes a little closer.
//
//   game.ShowPct({.percent = 50, .seconds = 8, .picture = -1});
//   game.HidePct(0.5, {.onHidden = {this, &Start::OnHidden}});
#pragma once

#include "core/slots.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/quad.h"
#include "ui/panel.h"
#include "ui/sl_ui_maker.h"

namespace shell {

class Progressbar : public base::Host {
 public:
  static constexpr char UIMODULENAME[] = "progressbar";
  static constexpr char UICFGLOADURL[] = "res/cfg/uiProgressbar.cfg";
  static constexpr char uiAtf[] = "res/progress/loading.atf";
  static constexpr const char* urlArr[] = {"res/progress/0.atf", "res/progress/1.atf",
                                           "res/progress/2.atf"};

  explicit Progressbar(ui::SLUIMaker& maker)
      : maker_(maker), panel_(maker, *this, UICFGLOADURL, UIMODULENAME) {}

  // Builds it once; the maker stands by then.
  void Init(const base::Callback<>& done);

  // Whoever waits for "hidden" hears it once it is, whoever else shows or hides it meanwhile.
  void ShowPct(core::Loading loading);
  void HidePct(double seconds, core::PctCall callBack, int tween);
  // Gone at once, and nobody is told.
  void Close();

  enum class State { SHOW, SHOWOK, HIDE, HIDEOK };
  State state() const { return state_; }
  double pacent() const { return curPct_; }

 private:
  static constexpr int BACKCONSTW = 1280, BACKCONSTH = 800;
  static constexpr double SCALEBIG = 1.1;
  static constexpr int delayTime = 20;   // ms a step of the bar
  static constexpr int frameTotle = 15;  // of a fade

  using Image = platform::draw2d::Image;
  using TextField = platform::draw2d::TextField;

  void Build();
  void AddBar(double besides);
  ui::Ref<Image> AddPicture(const char* name);
  ui::Ref<TextField> AddLine(double y, double size, std::uint32_t colour);
  void ShowBack(int picture);
  std::string Tip(const std::string& info);
  void Run();
  void Step();
  void SetPacent(double percent);
  void Enter(State state);
  void Await(core::PctCall call);
  void Tell(const std::string& state);
  void Fade();
  void StopFade();

  ui::SLUIMaker& maker_;
  ui::Panel panel_;
  bool ready_ = false, used_ = false, hide_ = false;
  State state_ = State::HIDEOK;
  std::vector<core::PctCall> calls_;  // of all who wait
  double target_ = 0, seconds_ = 0, curPct_ = 0, speed_ = 0;
  int steps_ = 0, tween_ = 0, frame_ = 0;
  base::Scope scope_;
  base::Handle<> running_;  // up to the target
  base::Handle<> fading_;

  double scaleText_ = 1;  // design units for one of the game
  ui::Ref<ui::Container> parentCon_, backSp_, fill_;
  ui::Ref<platform::draw2d::Atlas> atlas_;
  ui::Ref<Image> back_, tiao1_, guang_;
  ui::Ref<TextField> infoTxt_, pctTxt_, idTxt_, addTxt_;
};

}  // namespace shell
