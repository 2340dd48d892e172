// sl_text_change_show.h
// Short lines that take turns in one place: every period the one that shows slides up and out, and
// the next one follows it in.
#pragma once

#include <vector>

#include "base/time/timers.h"
#include "ui/widgets/texts/sl_textfield.h"

namespace ui {

class SLTextChangeShow : public Widget {
 public:
  explicit SLTextChangeShow(SLUIMaker& maker) : maker_(maker) {}

  // seconds a line = 1, [{text, format, useDevFont}, …], seconds of a slide = 0.3, layout (-1 left,
  // 0 centred, 1 right), margin on that side. A line without a format takes that of the last one.
  void Init(Arguments arguments) override;

  // The lines stay where they are; after `Start` a whole period passes.
  void Stop();
  void Start();
  // Stops; the first line shows again, unless `toStart` is off.
  void Reset(bool toStart = true);

  // Starts again from the first line, unless `layOut` is off.
  void SetText(int line, const std::string& text, bool layOut = true);
  // One text for each line; not while a line slides.
  void ResetText(const Value& texts);

  void Dispose() override;

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }

 private:
  struct Line {
    Ref<SLTextfield> text;
    Rect rest;  // where it stood when all lines were laid out
  };
  void AddLine(const Value& cfg);
  void LayOut();
  void LayOutAcross();
  void Rest();
  void Renew(bool stopped);
  void Next();
  std::string Slide(const Line& line, double from, double to);

  SLUIMaker& maker_;
  std::vector<Line> lines_;
  double period_ = 0, slide_ = 0;  // ms, seconds
  int layout_ = 0;
  double margin_ = 0;
  std::size_t shown_ = 0;
  bool stopped_ = false;
  base::TimerHandle steps_;
  int sliding_ = 0;  // lines under way
  std::string slides_[2];
};

}  // namespace ui
