// ref.h
// Counted objects. Ref<T> keeps one alive; Weak<T> watches it and is empty from the moment the last
// Ref goes. The object itself is destroyed at the end of the frame, so releasing anything from
// inside its own callback is always safe.
//
// A counted object belongs to one thread at a time, so its counts are not atomic. It may also stand
// on the stack or inside another object; then only Weak handles make sense.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>
#include <utility>

namespace base {

// Thrown when an empty Ref or Weak is used; the nearest guard reports it.
class EmptyRef : public std::logic_error {
 public:
  EmptyRef() : std::logic_error("use of an object that is not there") {}
};

class Counted {
 public:
  // For small helpers that nothing watches while they work: destroyed with their last Ref, not at
  // the end of the frame.
  struct AtOnce {};

  Counted(const Counted&) = delete;
  Counted& operator=(const Counted&) = delete;

  // True once the last Ref has gone and the object only waits for the end of the frame.
  bool released() const { return released_; }

 protected:
  Counted() = default;
  explicit Counted(AtOnce) : atOnce_(true) {}
  virtual ~Counted();

  // Called when the last Ref goes, while the object is still whole and Weak handles are empty.
  virtual void OnReleased() {}

 private:
  template <class T>
  friend class Ref;
  template <class T>
  friend class Weak;
  friend class Graveyard;

  // Tells Weak handles whether the object is still there; made for the first of them.
  struct Watch {
    bool alive = true;
    std::uint32_t users = 1;
  };

  static Counted* Of(const Counted* object) { return const_cast<Counted*>(object); }
  void Keep() { ++refs_; }
  void Drop() {
    if (--refs_ == 0) Release();
  }
  void Release();
  Watch* watch();
  static void DropWatch(Watch* watch);

  std::uint32_t refs_ = 1;  // the maker's; MakeRef takes it over
  bool released_ = false;
  bool atOnce_ = false;
  Watch* watch_ = nullptr;
};

// The released objects of this thread, destroyed in the order of their release. While no Keeper
// stands on the thread, released objects are destroyed at once.
class Graveyard {
 public:
  // Stands as long as the thread has frames; `Frames` holds one.
  class Keeper {
   public:
    Keeper();
    ~Keeper();
    Keeper(const Keeper&) = delete;
    Keeper& operator=(const Keeper&) = delete;
  };

  // Destroys everything released so far, and what is released meanwhile. A destructor may call it
  // for those who speak to its members to their end.
  static void Drain();
};

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  explicit Ref(T* object) : object_(object) {
    if (object_) Counted::Of(object_)->Keep();
  }
  Ref(const Ref& other) : Ref(other.object_) {}
  Ref(Ref&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.get())) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Ref(Ref<U>&& other) noexcept : object_(std::exchange(other.object_, nullptr)) {}
  ~Ref() { reset(); }

  Ref& operator=(Ref other) noexcept {
    std::swap(object_, other.object_);
    return *this;
  }

  void reset() {
    if (T* old = std::exchange(object_, nullptr)) Counted::Of(old)->Drop();
  }
  // Takes over the count that the object was made with.
  static Ref Adopt(T* object) {
    Ref ref;
    ref.object_ = object;
    return ref;
  }

  T* get() const { return object_; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    if (!object_) throw EmptyRef();
    return *object_;
  }
  explicit operator bool() const { return object_ != nullptr; }

  template <class U>
  Ref<U> as() const {
    return Ref<U>(dynamic_cast<U*>(object_));
  }

  template <class U>
  bool operator==(const Ref<U>& other) const {
    return object_ == other.get();
  }
  bool operator==(std::nullptr_t) const { return !object_; }

 private:
  template <class U>
  friend class Ref;

  T* object_ = nullptr;
};

template <class T, class... Args>
Ref<T> MakeRef(Args&&... args) {
  return Ref<T>::Adopt(new T(std::forward<Args>(args)...));
}

template <class T>
class Weak {
 public:
  Weak() = default;
  Weak(std::nullptr_t) {}
  Weak(T* object) : object_(object) {
    if (!object_) return;
    watch_ = Counted::Of(object_)->watch();
    ++watch_->users;
  }
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Weak(const Ref<U>& ref) : Weak(static_cast<T*>(ref.get())) {}
  template <class U>
    requires std::is_convertible_v<U*, T*>
  Weak(const Weak<U>& other) : Weak(static_cast<T*>(other.get())) {}
  Weak(const Weak& other) : object_(other.object_), watch_(other.watch_) {
    if (watch_) ++watch_->users;
  }
  Weak(Weak&& other) noexcept
      : object_(std::exchange(other.object_, nullptr)),
        watch_(std::exchange(other.watch_, nullptr)) {}
  ~Weak() { Counted::DropWatch(watch_); }

  Weak& operator=(Weak other) noexcept {
    std::swap(object_, other.object_);
    std::swap(watch_, other.watch_);
    return *this;
  }

  // The object, or nullptr when it is gone.
  T* get() const { return watch_ && watch_->alive ? object_ : nullptr; }
  T* operator->() const {
    if (T* object = get()) return object;
    throw EmptyRef();
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return get() != nullptr; }
  // A Ref that keeps the object for as long as it is needed; empty when it is gone.
  Ref<T> Lock() const { return Ref<T>(get()); }

  bool operator==(const Weak& other) const {
    return object_ == other.object_ && watch_ == other.watch_;
  }

 private:
  T* object_ = nullptr;
  Counted::Watch* watch_ = nullptr;
};

}  // namespace base

template <class T>
struct std::hash<base::Ref<T>> {
  std::size_t operator()(const base::Ref<T>& ref) const { return std::hash<T*>()(ref.get()); }
};
