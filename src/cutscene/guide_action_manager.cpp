#include "cutscene/guide_action_manager.h"

#include <fmt/format.h>

#include <algorithm>

#include "base/fields/field_check.h"
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"

namespace cutscene {

void GuideActionManager::parse(const Value& entries) {
  for (const Value& entry : entries.items()) {
    const std::string action = entry["action"].textOr("");
    const Ref<GuideBaseActionModel> node = MakeAction(action, film_);
    if (!node) {
      film_.Report("unknown action " + action);
      continue;
    }
    node->parse(entry);
    for (const std::string& slip : base::SlipsOf(writing::StepTable(), entry)) {
      film_.world.Trace(fmt::format("film {}, step {}: {}", film_.config->url, node->id, slip));
    }
    if (node->isEnd) endID = node->id;
    nodes_.push_back(node);
  }
}

void GuideActionManager::run() {
  std::stable_sort(nodes_.begin(), nodes_.end(),
                   [](const auto& a, const auto& b) { return a->id < b->id; });
  for (const auto& node : nodes_) successors_[node->idPrevType].push_back(node.get());
  active_ ? Begin() : void(wantsToBegin_ = true);
}

void GuideActionManager::Begin() {
  wantsToBegin_ = false;
  film_.time->addUpdate({this, &GuideActionManager::EndIfNothingComes});
  const Ref<GuideBaseActionModel> first = nodes_.front();
  first->run();
}

bool GuideActionManager::canSkip() const {
  const auto* end = endID > 0 ? getGuideActionWithId(endID) : nullptr;
  return addSkipDrama && !(end && (end->isComplete || end->isRun));
}

void GuideActionManager::EndIfNothingComes(double) {
  constexpr int kMostRounds = base::Frames::kRate;  // of a circle that takes no time
  if (!active_ || canSkip()) return;
  rounds_ = awaited == circling_ ? rounds_ + 1 : 0;
  if (awaited > 0 && rounds_ <= kMostRounds) return;
  film_.pushErrorMessage(awaited > 0 ? "it goes round in a circle" : "it has no end");
}

// ---- From one to the next

void GuideActionManager::OnComplete(GuideBaseActionModel& node) {
  if (!stands()) return;
  restarts_ = restarts_ || node.isReStart;
  if (restarts_) node.isAlreadRun = false;
  node.isComplete = true;
  ++node.completeTime;
  node.completedIn = film_.time->passes();
  if (!active_) {
    missed_.push_back(node.id);
    return;
  }
  Dispatch(GUIDE_ACTION_UPDATE);
  StartAfter(node.id);
}

void GuideActionManager::StartAfter(int id) {
  const auto successors = successors_.find(id);
  if (successors == successors_.end()) return;
  for (std::size_t i = 0; stands() && i < successors->second.size(); ++i) {
    const Ref<GuideBaseActionModel> node(successors->second[i]);
    if (node->isAlreadRun) continue;
    film_.ShowStep(node->id);
    // A circle of steps that take no time goes round once a pass.
    const bool isCircle = restarts_ && node->completedIn == film_.time->passes();
    isCircle ? StartNextPass(node) : node->run();
  }
}

void GuideActionManager::StartNextPass(const Ref<GuideBaseActionModel>& node) {
  ++awaited;
  ++circling_;
  film_.time->addDelay(0, {this, [this, node, breaks = breaks_] {
                             --awaited;
                             --circling_;
                             if (breaks == breaks_ && stands()) node->run();
                           }});
}

void GuideActionManager::runBranchWithID(int id) {
  film_.ShowStep(id);
  const auto successors = successors_.find(id);
  if (successors == successors_.end()) return;
  for (std::size_t i = 0; stands() && i < successors->second.size(); ++i) {
    const Ref<GuideBaseActionModel> node(successors->second[i]);
    node->run();
  }
}

GuideBaseActionModel* GuideActionManager::getGuideActionWithId(int id) const {
  const auto found =
      std::find_if(nodes_.begin(), nodes_.end(), [&](const auto& node) { return node->id == id; });
  return found == nodes_.end() ? nullptr : found->get();
}

// ---- Away and back

void GuideActionManager::onDeactivate() {
  if (!std::exchange(active_, false)) return;
  ++breaks_;
  resume_.clear();
  missed_.clear();
  beginsAnew_ = false;
  if (wantsToBegin_ || successors_.empty()) return;
  const std::vector<Ref<GuideBaseActionModel>> nodes = nodes_;
  for (const auto& node : nodes) {
    if (node->isEnd && (node->isComplete || node->isRun)) resume_ = {node->id};
    if (node->isRun) {
      node->Halt();
      node->isAlreadRun = node->isComplete = false;
      if (node->isInStop && !restarts_) resume_.push_back(node->id);
    }
    if (node->isReStart) {
      resume_ = {node->id};
      beginsAnew_ = true;
    }
    if (restarts_) node->isComplete = false;
  }
}

void GuideActionManager::onActivate() {
  if (std::exchange(active_, true)) return;
  if (wantsToBegin_) return Begin();
  for (const int id : std::vector(resume_)) {
    const Ref<GuideBaseActionModel> node(getGuideActionWithId(id));
    if (node) node->run();
  }
  const std::vector<int> missed = std::exchange(missed_, {});
  for (const int id : missed) {
    if (stands() && !beginsAnew_) StartAfter(id);
  }
}

void GuideActionManager::dispose() {
  std::vector<Ref<GuideBaseActionModel>> nodes = std::exchange(nodes_, {});
  successors_.clear();
  for (; !nodes.empty(); nodes.pop_back()) nodes.back()->dispose();
}

}  // namespace cutscene
