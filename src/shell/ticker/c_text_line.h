// c_text_line.h
// A strip of one line for news: lines wait in a queue, and each new one pushes the last one out. A
// standing tip comes back whenever nothing else is left to tell.
//
//   const auto news = base::MakeRef<shell::CTextLine>(shell.slots);
//   news->Init(416);
//   news->getTextShow().SetAlign(shell::TextShow::kLeft);
//   news->AppendTipText("阿七：今晚第三关，谁来？");
//   overlay->Add(news);  // it runs while it stands on a stage
#pragma once

#include <deque>
#include <string>

#include "shell/ticker/text_show.h"

namespace shell {

class CTextLine : public platform::draw2d::Container {
 public:
  // Styles of a line, to be combined.
  enum Style : unsigned {
    TEXTSTYLE_LOCK = 1,   // stays until `Unlock`
    TEXTSTYLE_CLEAR = 2,  // at once, in place of everything that shows or waits
    TEXTSTYLE_KEEP = 4,   // stays until another line comes
    TEXTSTYLE_ALIGN = 8,  // begins at the left, else in the middle
  };
  static constexpr int SHOWTIMEDELAY = 5;  // seconds with nothing to tell, before the hint

  // A line's seconds have so many frames, of which the game shows 30 in a second.
  explicit CTextLine(const Slots& slots, int frameRate = 16);

  // Starts it; `width` is that of the strip (0: 650). A second call changes nothing.
  void Init(int width = 0);
  void Release();

  void AppendText(const std::string& text, int seconds = 1, unsigned style = 0, int width = 0);
  void AppendTipText(const std::string& text);
  void Unlock() { textLock_ = false; }
  bool canShowNowTime = false;  // a hint may show while there is nothing to tell

  TextShow& getTextShow() { return *show_; }

 private:
  struct Line {
    std::string text;
    int width = 0;
    unsigned style = 0;
    int time = 0;  // frames
  };
  void QueueTip();
  void OnFrame(base::Event& event);
  void StepQueue();
  void ShowHint();
  void ShowNext();

  const int frameRate_;
  const base::Ref<TextShow> show_;
  std::deque<Line> textArr_;
  std::string needShowTip_;
  bool using_ = false;
  bool hasAppendTipRecord_ = false;  // the tip was the last line to be queued

  // Of the line that shows.
  int textFrameLeft_ = 0;
  unsigned textStyle_ = 0;
  bool textLock_ = false, textKeep_ = false;

  bool showingNowTime_ = false;  // the hint shows
  int showNowTimeCount_ = 0;     // frames since the last line has ended; 0: not counting
};

}  // namespace shell
