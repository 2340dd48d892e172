#include "effects/effect_filter_3d.h"

#include <fmt/format.h>

#include <algorithm>

#include "effects/changes/object_attri.h"
#include "world/world.h"
#include "writing/filters.h"

namespace effects {

using base::Ref;
using base::Value;
using platform::draw3d::Filter;

namespace {

template <class F>
Ref<Filter> Make() {
  return base::MakeRef<F>();
}

// In the order of their names.
constexpr Ref<Filter> (*kMakers[])() = {
    Make<platform::draw3d::BloomFilter>,       Make<platform::draw3d::HueSaturationFilter>,
    Make<platform::draw3d::RadialBlurFilter>,  Make<platform::draw3d::GodRaysFilter>,
    Make<platform::draw3d::ColorMatrixFilter>, Make<platform::draw3d::TiltShiftFilter>,
};
static_assert(std::size(kMakers) == std::size(writing::kFilters));

// Null for a name that none has.
Ref<Filter> MakeFilter(std::string_view name) {
  const auto found = std::ranges::find(writing::kFilters, name);
  const auto place = found - std::begin(writing::kFilters);
  return found == std::end(writing::kFilters) ? Ref<Filter>() : kMakers[place]();
}

}  // namespace

// Others write the view's list too: one that they took out is over.
bool EffectFilter3D::Shows(const Running& running) const {
  const auto& filters = world_.view->filters;
  return std::find(filters.begin(), filters.end(), running.filter) != filters.end();
}

void EffectFilter3D::Add(const Value& record, double ticks, const std::string& id) {
  const std::string className = record["className"].textOr("");
  EndIf([this](const Running& one) { return !Shows(one); });
  const bool runs = std::any_of(running_.begin(), running_.end(),
                                [&](const Running& one) { return one.className == className; });
  const Ref<Filter> filter = runs ? Ref<Filter>() : MakeFilter(className);
  if (!filter || !world_.tier.FilterCouldPlay(className)) return;

  Running running{.id = id.empty() ? fmt::format("filter3d_uuid{}{}", className, made_++) : id,
                  .className = className,
                  .filter = filter};
  for (const auto& [key, value] : record.entries()) {
    if (!running.filter->SetProperty(key, value)) continue;
    const std::string name(key);
    if (record[name + "_dest"].isNothing()) continue;
    const writing::Change change{.speed = record[name + "_speed"].numberOr(0),
                                 .max = record[name + "_dest"].toNumber(),
                                 .repeat = record[name + "_repeat"].toBool()};
    const std::string_view names[] = {key};
    running.changes.emplace_back(ObjectAttri::Make(world_, running.filter, names, change));
  }
  if (ticks > 0) {
    running.end = world_.delay.DelayCall(ticks, [this, filter = running.filter.get()] {
      EndIf([&](const Running& one) { return one.filter.get() == filter; });
    });
  }
  world_.view->filters.push_back(running.filter);
  running_.push_back(std::move(running));
}

void EffectFilter3D::Delete(const std::string& id) {
  EndIf([&](const Running& one) { return one.id == id; });
}

template <class Test>
void EffectFilter3D::EndIf(Test test) {
  for (std::size_t i = running_.size(); i-- > 0;) {
    if (test(running_[i])) End(i);
  }
}

void EffectFilter3D::End(std::size_t index) {
  Running running = std::move(running_[index]);
  running_.erase(running_.begin() + static_cast<std::ptrdiff_t>(index));
  std::erase(world_.view->filters, running.filter);
  for (base::Handle<>& change : running.changes) change.Cancel();
  world_.delay.DeleteDelayAction(running.end);
}

void EffectFilter3D::Clear() {
  while (!running_.empty()) End(running_.size() - 1);
}

}  // namespace effects
