// A line of text at the lower edge, for as long as it takes to read it.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"

namespace cutscene {
namespace {

class GuideMessageModel : public StepOf<writing::Message> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    if (!(delayTime > 0)) return Show();
    wait_ = film.time->addDelay(delayTime, {this, &GuideMessageModel::Show});
  }
  void Show() {
    film.screen.Speak(msg);
    wait_ = film.time->addDelay(LengthOf(*this), {this, [this, answer = Answer()] {
                                                    film.screen.Hush();
                                                    answer();
                                                  }});
  }
  void stop() override {
    film.time->removeGap(wait_);
    film.screen.Hush();
  }

  int wait_ = 0;
};

constexpr ActionRow kMessageActions[] = {{"message", Make<GuideMessageModel>}};

}  // namespace

ActionTable MessageActions() { return kMessageActions; }

}  // namespace cutscene
