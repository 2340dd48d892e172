// A line of text at the lower edge, for as long as it takes to read it.
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"

namespace cutscene {
namespace {

class GuideMessageModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    msg_ = entry["msg"].textOr("");
    length_ = LengthOf(entry);
    delayTime_ = entry["delayTime"].numberOr(0);
  }

 private:
  void Start() override {
    if (!(delayTime_ > 0)) return Show();
    wait_ = film.time->addDelay(delayTime_, {this, &GuideMessageModel::Show});
  }
  void Show() {
    film.screen.Speak(msg_);
    wait_ = film.time->addDelay(length_, {this, [this, answer = Answer()] {
                                            film.screen.Hush();
                                            answer();
                                          }});
  }
  void stop() override {
    film.time->removeGap(wait_);
    film.screen.Hush();
  }

  std::string msg_;
  double length_ = 0, delayTime_ = 0;  // seconds
  int wait_ = 0;
};

constexpr ActionRow kMessageActions[] = {{"message", Make<GuideMessageModel>}};

}  // namespace

ActionTable MessageActions() { return kMessageActions; }

}  // namespace cutscene
