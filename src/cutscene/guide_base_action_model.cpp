#include "cutscene/guide_base_action_model.h"

#include <memory>

#include "cutscene/guide_action_use_manager.h"

namespace cutscene {

void GuideBaseActionModel::parse(const Value& entry) {
  base::ReadInto<writing::FilmStep>(*this, entry);
}

void GuideBaseActionModel::run() {
  if (isAlreadRun) return;
  const Ref<GuideBaseActionModel> keep(this);
  isRun = isAlreadRun = true;
  ++runs_;
  Await(kEnd);
  Start();
}

void GuideBaseActionModel::Halt() {
  ++runs_;
  Await(kEnd, false);
  Await(kBranches, false);
  isRun = false;
  stop();
}

void GuideBaseActionModel::Complete() {
  const Ref<GuideBaseActionModel> keep(this);
  ++runs_;
  isRun = false;
  Await(kEnd, false);
  film.graph->OnComplete(*this);
}

void GuideBaseActionModel::CompleteSoon() { film.time->addDelayCall(Answer()); }

base::Callback<> GuideBaseActionModel::Answer() {
  const int run = runs_;
  // Goes with the last copy of the answer.
  const std::shared_ptr<void> dropped(nullptr, [self = base::Weak(this), run](void*) {
    const Ref<GuideBaseActionModel> node = self.Lock();
    if (node && node->runs_ == run) node->Await(kEnd, false);
  });
  return {this, [this, run, dropped] {
            if (run == runs_) Complete();
          }};
}

void GuideBaseActionModel::Miss(const std::string& what) {
  film.Report(action + " " + std::to_string(id) + ": " + what);
  CompleteSoon();
}

void GuideBaseActionModel::Await(Awaited what, bool on) {
  const int former = awaited_;
  awaited_ = on ? awaited_ | what : awaited_ & ~what;
  film.graph->awaited += (awaited_ != 0) - (former != 0);
}

}  // namespace cutscene
