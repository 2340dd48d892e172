// super_effect.h
// Small animated models that show once at a place: the crescent of a kick. There is one of each
// name; played again before its end, it begins anew at the other place.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "effects/surroundings.h"
#include "world/neighbours.h"

namespace effects {

class SuperEffect {
 public:
  explicit SuperEffect(const Surroundings& around) : around_(around) {}
  ~SuperEffect() { Clear(); }

  // `record`: {className, x, y, z}, from where `angle` points.
  void Play(const base::Value& record, const world::Vector& at, double angle);
  // Loads them, out of sight; one call is answered after the other, also when a model is broken.
  void Prepare(const std::vector<std::string>& names, base::Callback<> done);
  void Clear();

 private:
  struct Model {
    base::Ref<world::DisplayObject> object;
    bool isReady = false;  // it stands in the scene
    bool shows = false;    // as soon as it is ready
  };
  struct Waiting {
    std::vector<std::string> names;
    base::Callback<> done;
  };
  void Load(const std::string& name);
  void OnLoaded(const std::string& name, bool isThere);
  void Begin(Model& model);

  const Surroundings& around_;
  std::map<std::string, Model, std::less<>> models_;
  std::vector<Waiting> waiting_;
};

}  // namespace effects
