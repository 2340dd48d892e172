/*
 * Moves numbers of a host's properties or of a record towards end values, step by step on a clock.
 * `Start` puts the tween on the clock, which calls `OnClock` to rewind it; `Advance` then waits
 * out the delay, reads the start values in `Begin`, applies the eased share and ends in
 * `Complete`. Each way off the clock passes through `OnClock(nullptr)`, which reports a stop
 * unless `complete_` is set already. The list in `running` lets tweens of one thread find each
 * other, to take properties over or to be stopped by target.
 */
#include "platform/draw2d/motion/tween.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace platform::draw2d {
namespace {

constexpr double kTolerance = 1e-9;  // sums of frame times are never exact

// Every tween that stands on a clock, in the order in which they came.
std::vector<Tween*>& running() {
  thread_local std::vector<Tween*> running;
  return running;
}

}  // namespace

// One run of a tween, for the scope of its owner.
class Tween::Run : public base::Task {
 public:
  explicit Run(Tween& tween) : tween_(&tween) {}
  using Task::Finish;

 private:
  void OnCancel() override {
    if (tween_) tween_->Stop();
  }
  base::Weak<Tween> tween_;
};

Tween::Tween(const base::Value& target, double seconds, Transition transition) {
  Reset(target, seconds, transition);
}

Tween::~Tween() { std::erase(running(), this); }

void Tween::Reset(const base::Value& target, double seconds, Transition transition) {
  // Comes first, so that a run that is cut short still reaches its own `onEnd` before the
  // callbacks are emptied.
  Stop();
  host_ = target.host().get();
  record_ = target.isRecord() ? target : base::Value();
  seconds_ = std::max(0.0, seconds);
  transition_ = transition;
  delay = passed_ = 0;
  started_ = complete_ = false;
  tracks_.clear();
  onStart = onUpdate = onComplete = {};
  onEnd = {};
}

Tween& Tween::Lead(base::Name name, double end) {
  const auto host = host_.Lock();
  if (!host) return Lead(name, nullptr, end);
  const base::Property* property = host->properties().Find(name);
  return property ? Lead(*property, end) : *this;
}

Tween& Tween::Lead(const base::Property& property, double end) {
  if (!property.setNumber) return *this;
  // Ends are given in degrees but set in radians: 180 becomes pi.
  if (property.kind == base::PropertyKind::Degrees) end *= std::numbers::pi / 180;
  return Lead(property.name, &property, end);
}

Tween& Tween::Lead(base::Name name, const base::Property* property, double end) {
  std::erase_if(tracks_, [&](const Track& track) { return track.name == name; });
  // An end that is NaN only takes the earlier track of that name away.
  if (!std::isnan(end)) tracks_.push_back({name, property, 0, end, false});
  return *this;
}

base::Handle<> Tween::Start(AnimationClock& clock) {
  Stop();
  clock.Add(base::Ref<Tween>(this));
  // Made after `Stop`, which finishes whatever run stands in `run_`.
  run_ = base::MakeRef<Run>(*this);
  return run_;
}

void Tween::Stop() {
  if (clock_) clock_->Remove(this);
}

void Tween::OnClock(AnimationClock* clock) {
  if (clock) {
    // Leaving the old clock comes back here with null and ends that run before the new one is set
    // up.
    if (clock_) clock_->Remove(this);
    clock_ = clock;
    running().push_back(this);
    // The delay is counted up to zero: with 0.1 and steps of 0.04 the third step reaches 0.02 and
    // begins, and those 0.02 count towards the motion.
    passed_ = -delay;
    started_ = complete_ = false;
    return;
  }
  clock_ = nullptr;
  std::erase(running(), this);
  if (complete_) return;
  FinishRun();
  onEnd(false);
}

bool Tween::Leads(const base::Value& target) const {
  const auto host = target.host();
  return host ? host_.get() == host.get() : record_.isRecord() && record_.same(target);
}

void Tween::Advance(double seconds) {
  if (!targetThere()) return Stop();
  passed_ += seconds;
  if (passed_ < kTolerance && delay > 0) return;
  if (!started_) Begin();
  if (!clock_) return;  // stopped in `onStart`
  // Also catches a length of 0, which the division below could not take.
  if (passed_ >= seconds_ - kTolerance) return Complete();
  Apply(Ease(transition_, passed_ / seconds_));
  onUpdate();
}

void Tween::Begin() {
  started_ = true;
  onStart();
  const auto host = host_.Lock();
  for (Track& track : tracks_) {
    if (track.property) {
      track.start = host ? track.property->getNumber(*host) : NAN;
    } else {
      track.start = record_[track.name.text()].toNumber();
    }
    // Without a number to start from, the track stays idle in this run.
    track.leads = !std::isnan(track.start);
  }
  // What it leads from now on, nobody else does.
  for (Tween* other : running()) {
    // A tween still in its delay is passed over; it takes its properties when it begins itself.
    if (other == this || !other->started_ || other->host_.get() != host_.get()) continue;
    if (!host && !other->record_.same(record_)) continue;
    for (Track& theirs : other->tracks_) {
      const auto takes = [&](const Track& own) { return own.leads && own.name == theirs.name; };
      if (std::any_of(tracks_.begin(), tracks_.end(), takes)) theirs.leads = false;
    }
  }
}

void Tween::Apply(double share) {
  const auto host = host_.Lock();
  for (std::size_t i = 0; i < tracks_.size(); ++i) {  // a setter may change the tween
    const Track track = tracks_[i];
    if (!track.leads) continue;
    // The end itself at the last step, as the sum may be rounded. From 20 to 100, a share of 0.25
    // gives 40.
    const double value = share == 1 ? track.end : track.start + (track.end - track.start) * share;
    if (!track.property) {
      record_.Set(track.name.text(), value);
    } else if (host) {
      track.property->setNumber(*host, value);
    }
  }
}

void Tween::Complete() {
  // The clock's reference may be the last, and leaving the clock would then destroy the tween in
  // the middle of this method.
  const base::Ref<Tween> keep(this);
  passed_ = seconds_;
  // Set before the clock is left, so that `OnClock` does not report a stop.
  complete_ = true;
  Apply(1);
  if (clock_) clock_->Remove(this);
  FinishRun();
  // Each of them may reset the tween and start it again.
  const auto update = onUpdate, complete = onComplete;
  const auto end = onEnd;
  update();
  complete();
  end(true);
}

void Tween::FinishRun() {
  // `run_` is emptied first, so a call that comes back here finds nothing to finish twice.
  if (const auto run = std::exchange(run_, {}); run.active()) run->Finish();
}

base::Handle<> Tween::To(const base::Value& target, double seconds, std::initializer_list<End> ends,
                         base::Callback<> onUpdate, base::Callback<> onComplete) {
  auto tween = base::MakeRef<Tween>(target, seconds);
  for (const auto& [property, value] : ends) tween->Lead(property, value);
  tween->onUpdate = std::move(onUpdate);
  tween->onComplete = std::move(onComplete);
  return tween->Start(AnimationClock::OfApplication());
}

void Tween::KillTweensOf(const base::Value& target) {
  // Collected before stopping, because `Stop` takes tweens out of `running()` and `onEnd` may add
  // or release others.
  std::vector<base::Ref<Tween>> ended;
  for (Tween* tween : running()) {
    if (tween->Leads(target)) ended.emplace_back(tween);
  }
  for (const auto& tween : ended) tween->Stop();
}

}  // namespace platform::draw2d
