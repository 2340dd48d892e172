/*
 * Links the tasks of a scope into a two-way list, where each linked task holds a Ref to itself and
 * so lives while it is owned. Cancel, Finish and a move to another scope all unlink through Leave,
 * which drops that Ref. An inner scope hangs in the outer one as a task whose cancelling cancels
 * it.
 */
#include "base/life/scope.h"

#include "base/events/guarded.h"

namespace base {

Task::~Task() { Leave(); }

void Task::Cancel() {
  if (!active_) return;
  // Leave may drop the last other Ref, and OnCancel still has to run on a whole object.
  const Ref<Task> keep(this);
  active_ = false;
  Leave();
  Guarded("cancel", [this] { OnCancel(); });
}

void Task::Finish() {
  active_ = false;
  Leave();
}

void Task::Leave() {
  if (!scope_) return;
  (newer_ ? newer_->older_ : scope_->newest_) = older_;
  if (older_) older_->newer_ = newer_;
  scope_ = nullptr;
  older_ = newer_ = nullptr;
  held_.reset();
}

void Scope::Take(Task& task) {
  if (cancelled_) {
    task.Cancel();
    return;
  }
  if (!task.active()) return;
  Ref<Task> keep(&task);
  task.Leave();  // a task belongs to its last owner
  task.held_ = std::move(keep);
  task.scope_ = this;
  task.older_ = newest_;
  if (newest_) newest_->newer_ = &task;
  newest_ = &task;
}

void Scope::Own(Scope& inner) {
  struct Inner : Task {
    explicit Inner(Scope& scope) : scope(scope) {}
    void OnCancel() override { scope.Cancel(); }
    Scope& scope;
  };
  inner.LeaveOuter();
  inner.place_ = Own(Handle<Inner>(MakeRef<Inner>(inner)));
}

void Scope::LeaveOuter() {
  if (place_.active()) place_->Finish();
  place_ = {};
}

Handle<> Scope::Begin() {
  struct Plain : Task {};
  return Own(Handle<>(MakeRef<Plain>()));
}

Weak<Task> Scope::Mark() {
  if (!mark_.active()) mark_ = Begin();
  return mark_.task();
}

void Scope::Clear() {
  // The mark goes first, so that guarded functions are silent before the OnCancel of the other
  // tasks runs.
  mark_.Cancel();
  while (newest_) newest_->Cancel();
}

void Scope::Cancel() {
  // Set before Clear, so that a task taken during an OnCancel ends at once instead of joining the
  // list.
  cancelled_ = true;
  Clear();
  LeaveOuter();
}

}  // namespace base
