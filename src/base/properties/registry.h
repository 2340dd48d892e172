// registry.h
// Makes things by the name that data gives: one registry for each purpose (screens, widgets,
// cameras, drivers, readers by extension). Upper rooms register at start, so each room builds and
// is tested without the others.
//
//   Registry<Ref<Camera>, const CameraSetup&> cameras;
//   cameras.Add<FightCamera>("CameraFight", MakeRef<FightCamera, const CameraSetup&>);
//   const Ref<Camera> camera = cameras.Make(data["type"].textOr("CameraFight"), setup);
#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "base/properties/properties.h"

namespace base {

// `Product` is something that may be empty (a Ref, an optional, a Value).
template <class Product, class... Args>
class Registry {
 public:
  using Factory = std::function<Product(Args...)>;

  // The same name twice is a mistake of the program and throws.
  void Add(std::string_view name, Factory factory, Reach reach = kData) {
    if (!entries_.emplace(std::string(name), Entry{std::move(factory), reach}).second) {
      throw std::logic_error("registered twice: " + std::string(name));
    }
    order_.emplace_back(name);
  }
  // As above, and remembers which class the name stands for.
  template <class T>
  void Add(std::string_view name, Factory factory, Reach reach = kData) {
    Add(name, std::move(factory), reach);
    classes_.emplace(typeid(T), std::string(name));
  }

  // An empty product when the name is unknown or out of reach.
  template <class... Given>
  Product Make(std::string_view name, Given&&... args) const {
    return MakeFor(kData, name, std::forward<Given>(args)...);
  }
  // The same for a script, which reaches only what is marked for it.
  template <class... Given>
  Product MakeFor(Reach who, std::string_view name, Given&&... args) const {
    const auto found = entries_.find(std::string(name));
    if (found == entries_.end() || !(found->second.reach & who)) return Product();
    return found->second.factory(std::forward<Given>(args)...);
  }

  bool has(std::string_view name) const { return entries_.contains(std::string(name)); }
  // The registered name of an object's class, or "".
  template <class T>
  std::string className(const T& object) const {
    const auto found = classes_.find(typeid(object));
    return found == classes_.end() ? std::string() : found->second;
  }
  // In order of registration.
  const std::vector<std::string>& names() const { return order_; }

 private:
  struct Entry {
    Factory factory;
    Reach reach;
  };
  std::unordered_map<std::string, Entry> entries_;
  std::unordered_map<std::type_index, std::string> classes_;
  std::vector<std::string> order_;
};

}  // namespace base
