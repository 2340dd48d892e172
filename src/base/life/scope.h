// scope.h
// What is under way (a subscription, a timer, a tween, a load, a server call, a sound) is a Task,
// held through a Handle. A Scope owns tasks and ends them, newest first, when it goes.
//
//   scope_.Own(timers.After(500, {this, &Panel::Close}));
#pragma once

#include <type_traits>

#include "base/life/ref.h"

namespace base {

class Scope;

// One thing under way. It ends once: by itself (`Finish`) or from outside (`Cancel`, silently).
class Task : public Counted {
 public:
  void Cancel();
  bool active() const { return active_; }

 protected:
  ~Task() override;
  // The work is over by itself; the scope forgets it.
  void Finish();
  // Stop the work: no callback may follow. Called once, by the first Cancel before the end.
  virtual void OnCancel() {}

 private:
  friend class Scope;
  void Leave();

  bool active_ = true;
  Scope* scope_ = nullptr;
  Ref<Task> held_;         // itself, while a scope owns it
  Task* older_ = nullptr;  // its neighbours in the scope
  Task* newer_ = nullptr;
};

// A handle may be empty or stale; cancelling it then does nothing. Dropping it cancels nothing:
// that is what scopes are for.
template <class T = Task>
class Handle {
 public:
  Handle() = default;
  Handle(Ref<T> task) : task_(std::move(task)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Handle(const Handle<U>& other) : task_(other.task()) {}

  void Cancel() {
    if (task_) task_->Cancel();
    task_.reset();
  }
  bool active() const { return task_ && task_->active(); }
  const Ref<T>& task() const { return task_; }
  // The task's own calls (such as Pause); throws when the handle is empty.
  T* operator->() const { return task_.operator->(); }

 private:
  Ref<T> task_;
};

class Scope {
 public:
  Scope() = default;
  ~Scope() { Cancel(); }
  Scope(const Scope&) = delete;
  Scope& operator=(const Scope&) = delete;

  // Takes care of a task and gives the handle back. In a cancelled scope the task ends at once.
  template <class T>
  Handle<T> Own(Handle<T> handle) {
    if (handle.task()) Take(*handle.task());
    return handle;
  }
  // A scope inside this one ends with it.
  void Own(Scope& inner);

  // The function, heard until the scope is cleared or ends: for answers that must not come to a
  // screen that has closed meanwhile.
  //
  //   game.Ask(Request::SHARE_REWARD, form, opening_.Guard([this](const Reply& reply) { … }));
  template <class F>
  auto Guard(F function) {
    return [mark = Mark(), function = std::move(function)]<class... Args>(Args&&... args)
             requires std::is_invocable_v<const F&, Args...>
    {
      const Ref<Task> open = mark.Lock();
      if (open && open->active()) function(std::forward<Args>(args)...);
    };
  }

  // A task that only says whether it is active: something runs here, until it is cancelled or the
  // scope ends.
  Handle<> Begin();

  // Ends everything, newest first; whatever is opened here later ends at once. May be called
  // twice, and from inside a callback of its own tasks.
  void Cancel();
  // As Cancel, but the scope can be used again: a panel that is filled anew.
  void Clear();

  bool cancelled() const { return cancelled_; }

 private:
  friend class Task;
  void Take(Task& task);
  void LeaveOuter();
  Weak<Task> Mark();

  bool cancelled_ = false;
  Task* newest_ = nullptr;
  Handle<> place_;  // in the outer scope
  Handle<> mark_;   // lives until the scope is cleared
};

}  // namespace base
