// guide_base_action_model.h
// A step of a cut-scene: something appears, walks, speaks or waits. It names the one step after
// which it begins, and says when it is over; then begin those that wait for it.
#pragma once

#include <string>

#include "base/events/callback.h"
#include "base/value/value.h"
#include "writing/film.h"

namespace cutscene {

using base::MakeRef;
using base::Ref;
using base::Value;

class GuideActionUseManager;

class GuideBaseActionModel : public base::Counted, public writing::FilmStep {
 public:
  explicit GuideBaseActionModel(GuideActionUseManager& film) : film(film) {}

  virtual void parse(const Value& entry);
  void run();   // not a second time
  void Halt();  // the application goes; `run` may begin anew
  virtual void dispose() {}

  bool isEnd = false;      // where a skip leads to
  bool isReStart = false;  // from where it all goes on after a break

  bool isAlreadRun = false, isRun = false, isComplete = false;
  int completeTime = 0;  // how often
  int completedIn = -1;  // the last pass in which it did

 protected:
  virtual void Start() = 0;
  virtual void stop() {}

  void Complete();
  void CompleteSoon();  // at the end of the pass
  // For whoever tells the end of this run. Dropped without a word, it will never come; an answer
  // to an earlier run counts for nothing.
  base::Callback<> Answer();
  // It found nothing to act on: that is told, and the film goes on.
  void Miss(const std::string& what);

  // A film in which nobody awaits anything any more is over.
  enum Awaited { kEnd = 1, kBranches = 2 };
  void Await(Awaited what, bool on = true);

  GuideActionUseManager& film;

 private:
  int runs_ = 0, awaited_ = 0;
};

// One whose fields are those of `Written`, a kind of step in writing/film.h.
template <class Written>
class StepOf : public GuideBaseActionModel, protected Written {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    base::ReadInto<Written>(*this, entry);
  }
};

}  // namespace cutscene
