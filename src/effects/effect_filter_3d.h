// effect_filter_3d.h
// Post filters that effect records lay over the scene for a while, one of each kind.
//
//   {"className": "RadialBlurFilter3D", "blurWidth": -0.12, "blurWidth_dest": 0,
//    "blurWidth_speed": 0.015}
//
// Each number may be led to another one, with "…_repeat" back and forth.
#pragma once

#include <string>
#include <vector>

#include "base/life/scope.h"
#include "platform/draw3d/view/filter.h"

namespace world {
class World;
}

namespace effects {

class EffectFilter3D {
 public:
  explicit EffectFilter3D(world::World& world) : world_(world) {}
  ~EffectFilter3D() { Clear(); }

  // For so many ticks; 0 and less: until `Delete` names it or the stage ends. Several may have one
  // id.
  void Add(const base::Value& record, double ticks, const std::string& id);
  void Delete(const std::string& id);
  void Clear();

 private:
  struct Running {
    std::string id, className;
    base::Ref<platform::draw3d::Filter> filter;
    int end = 0;  // the delayed call
    std::vector<base::Handle<>> changes;
  };
  template <class Test>
  void EndIf(Test test);
  void End(std::size_t index);
  bool Shows(const Running& running) const;

  world::World& world_;
  std::vector<Running> running_;
  int made_ = 0;
};

}  // namespace effects
