// callback.h
// A function that can be compared, so that a listener can be found again. Two callbacks are equal
// when they name the same object and method; a plain function is equal only to its own copies,
// unless it says by a `key()` what it stands for. The object is held weakly: when it is gone, the
// callback does nothing.
#pragma once

#include <type_traits>
#include <typeinfo>
#include <utility>

#include "base/life/ref.h"

namespace base {

template <class... Args>
class Callback {
 public:
  Callback() = default;
  Callback(std::nullptr_t) {}

  // A plain function. What it captures must outlive it or be held by Ref or Weak.
  template <class F>
    requires(!std::is_same_v<std::remove_cvref_t<F>, Callback> && std::is_invocable_v<F&, Args...>)
  Callback(F function) : body_(MakeRef<Plain<F>>(std::move(function))) {}

  // A method of a counted object.
  template <class T, class U>
    requires std::is_base_of_v<U, T>
  Callback(T* object, void (U::*method)(Args...))
      : body_(MakeRef<Method<U>>(object, object, method)) {}

  // A function that is called only while `owner` is there.
  template <class T, class F>
    requires(std::is_base_of_v<Counted, T> && std::is_invocable_v<F&, Args...>)
  Callback(T* owner, F function) : body_(MakeRef<Owned<F>>(owner, std::move(function))) {}

  // Calls it; an empty callback or one whose object is gone does nothing.
  void operator()(Args... args) const {
    const Ref<Body> body = body_;  // may be replaced or dropped by the call
    if (body) body->Call(std::forward<Args>(args)...);
  }

  // False when empty or when the object is gone.
  explicit operator bool() const { return body_ && body_->alive(); }

  bool operator==(const Callback& other) const {
    if (body_ == other.body_) return true;
    return body_ && other.body_ && typeid(*body_.get()) == typeid(*other.body_.get()) &&
           body_->Same(*other.body_);
  }
  // Equal callbacks have equal keys.
  const void* key() const { return body_ ? body_->key() : nullptr; }

 private:
  struct Body : Counted {
    Body() : Counted(AtOnce()) {}
    virtual void Call(Args... args) = 0;
    virtual bool alive() const { return true; }
    virtual bool Same(const Body&) const { return false; }
    virtual const void* key() const { return this; }
  };
  template <class F>
  struct Plain final : Body {
    explicit Plain(F f) : function(std::move(f)) {}
    void Call(Args... args) override { function(std::forward<Args>(args)...); }
    bool Same(const Body& other) const override { return key() == other.key(); }
    const void* key() const override {
      if constexpr (requires { function.key(); }) {
        return function.key();
      } else {
        return this;
      }
    }
    F function;
  };
  template <class F>
  struct Owned final : Body {
    Owned(Counted* o, F f) : owner(o), function(std::move(f)) {}
    void Call(Args... args) override {
      if (const Ref<Counted> keep = owner.Lock()) function(std::forward<Args>(args)...);
    }
    bool alive() const override { return bool(owner); }
    Weak<Counted> owner;
    F function;
  };
  // U is the class that declares the method, whatever class the object is named by.
  template <class U>
  struct Method final : Body {
    Method(Counted* owner, U* object, void (U::*method)(Args...))
        : owner(owner), object(object), method(method) {}
    void Call(Args... args) override {
      if (const Ref<Counted> keep = owner.Lock()) (object->*method)(std::forward<Args>(args)...);
    }
    bool alive() const override { return bool(owner); }
    bool Same(const Body& other) const override {
      const auto& same = static_cast<const Method&>(other);
      return owner == same.owner && method == same.method;
    }
    const void* key() const override { return object; }
    Weak<Counted> owner;
    U* object;
    void (U::*method)(Args...);
  };

  Ref<Body> body_;
};

}  // namespace base
