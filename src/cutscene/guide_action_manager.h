// guide_action_manager.h
// The steps of a cut-scene and what leads from one to the next: whoever is over starts those that
// name him, in the order of their ids, inside the same call.
//
// When the application goes, what runs is stopped; when it comes back, that begins anew, or all
// from a "restart" step on.
#pragma once

#include <map>
#include <vector>

#include "base/events/event.h"
#include "cutscene/guide_base_action_model.h"

namespace cutscene {

class GuideActionManager : public base::Dispatcher {
 public:
  static constexpr char GUIDE_ACTION_UPDATE[] = "guide_action_update";  // a step is over

  explicit GuideActionManager(GuideActionUseManager& film) : film_(film) {}

  void parse(const Value& entries);
  void run();  // from the lowest id on; while the application is away, as soon as it is back
  void runBranchWithID(int id);  // as if this step were over
  GuideBaseActionModel* getGuideActionWithId(int id) const;
  void onDeactivate();
  void onActivate();
  void dispose();

  const std::vector<Ref<GuideBaseActionModel>>& guideActionListVec() const { return nodes_; }
  int endID = -1;  // of the step to which a skip leads

  // ---- For the steps.
  void OnComplete(GuideBaseActionModel& node);
  int awaited = 0;  // steps of which something is still to come
  bool addSkipDrama = false;  // taps are heard
  bool canSkip() const;       // and lead somewhere: what they begin has not begun by itself
  bool isSkipped = false;     // the player has tapped it away

 private:
  bool stands() const { return !nodes_.empty(); }
  void Begin();
  void StartAfter(int id);
  void StartNextPass(const Ref<GuideBaseActionModel>& node);
  void EndIfNothingComes(double);

  GuideActionUseManager& film_;
  std::vector<Ref<GuideBaseActionModel>> nodes_;
  std::map<int, std::vector<GuideBaseActionModel*>> successors_;
  bool active_ = true, wantsToBegin_ = false, restarts_ = false;
  int breaks_ = 0;              // how often the application went
  std::vector<int> resume_;     // what begins anew when it comes back
  std::vector<int> missed_;     // what has ended meanwhile
  bool beginsAnew_ = false;     // from a restart step
  int circling_ = 0;            // steps that wait for the next round
  int rounds_ = 0;              // passes in which nothing else was awaited
};

}  // namespace cutscene
