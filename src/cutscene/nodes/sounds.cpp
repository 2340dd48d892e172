// Sounds, under the volume that the player has set. With sounds off, each takes the time that its
// entry names.
#include "core/ground.h"
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/sound/sound_mg.h"

namespace cutscene {
namespace {

using device::SoundMG;

// Plays one sound under the step's own id as its tag, and answers when the sound completes, or
// after the entry's length when it does not. The delay before the start and that replacement wait
// follow one another, so the single key in wait_ is enough to call off whichever is pending; a key
// that has already run out is removed without effect.
class GuideSoundPlayModel : public StepOf<writing::SoundPlay> {
 public:
  using StepOf::StepOf;
  void parse(const Value& entry) override {
    StepOf::parse(entry);
    // A soundID without a source leaves sound_ null. Play hands it on all the same, and the result
    // decides between the answer and the wait.
    const GuideLoadSourceModel* source = film.sources.getSource(soundID);
    if (source) sound_ = source->sourceObj.bytes();
  }
  // For good: whoever waits for its end waits in vain.
  void Silence() {
    film.time->removeGap(wait_);
    sounds().stopOneSound(tag());
    isRun = false;
    Await(kEnd, false);
  }
  void dispose() override {
    film.time->removeGap(wait_);
    sounds().clearSound(tag());
  }

 private:
  enum { TIME = 0, SCENE = 1, NOMAL_ALL = 2 };
  SoundMG& sounds() const { return film.theatre.game.ground.device.taggedSounds; }
  std::string tag() const { return std::to_string(id); }

  void Start() override {
    // Put this way round, a delay that is no number plays at once, just as 0 or less does.
    if (!(delayTime > 0)) return Play();
    wait_ = film.time->addDelay(delayTime, {this, &GuideSoundPlayModel::Play});
  }
  void Play() {
    const base::Callback<> answer = Answer();
    const auto wait = [this, answer] { wait_ = film.time->addDelay(LengthOf(*this), answer); };
    // A kind outside 0 to 2 plays nothing and only takes its time: begin 2 and end 5 answer after
    // 3 seconds.
    if (curType < TIME || curType > NOMAL_ALL) return wait();
    const bool isPart = curType == TIME;
    const base::Callback<bool> ended{
        this, [answer, wait](bool isPlayed) { isPlayed ? answer() : wait(); }};
    // The entry counts in seconds, the player in ms: TIME with begin 2 and end 5 asks for 2000 to
    // 5000. SCENE goes on from where stop() broke it off, and NOMAL_ALL starts from 0 each time.
    sounds().playSoundNew(sound_,
                          {.volume = NumberOr(volume, 1),
                           .tag = tag(),
                           .loops = isPart ? 0 : 1,
                           .start = isPart             ? beginTime * 1000
                                    : curType == SCENE ? nextStart_
                                                       : 0,
                           .end = isPart ? endTime * 1000 : 0,
                           .callBack = [ended](std::string_view result, const std::string&) {
                             ended(result == SoundMG::PLAY_COMPLETE);
                           }});
  }
  void stop() override {
    film.time->removeGap(wait_);
    // The place is kept for the next Start, where only SCENE reads it.
    nextStart_ = sounds().stopOneSound(tag());
  }

  double nextStart_ = 0;  // ms
  Ref<base::Bytes> sound_;
  int wait_ = 0;
};

class GuideStopSoundModel : public StepOf<writing::SoundStop> {
 public:
  using StepOf::StepOf;

 private:
  void Start() override {
    // Without an id there is nothing to silence, and the step ends its run without completing.
    if (soundPlayIndexId.empty()) {
      isRun = false;
      return Await(kEnd, false);
    }
    for (const auto& node : film.graph->guideActionListVec()) {
      const auto sound = node.as<GuideSoundPlayModel>();
      // Ids are compared as text, in the same form that tag() gives them. The first match ends the
      // search; when none fits, the step completes all the same.
      if (!sound || std::to_string(sound->id) != soundPlayIndexId) continue;
      sound->Silence();
      break;
    }
    Complete();
  }
};

// Nothing waits for it, and it plays to its end; but who skips the film has heard enough.
class FreeSoundPlayModel : public StepOf<writing::FreeSoundPlay> {
 public:
  using StepOf::StepOf;
  void dispose() override {
    if (film.graph->isSkipped && !playing_.empty()) sounds().StopSound(playing_);
    playing_.clear();
  }

 private:
  device::SoundManager& sounds() const { return film.theatre.game.ground.device.sounds; }
  void Start() override {
    for (const GuideLoadSourceModel& source : film.sources.sources()) {
      const bool isMeant =
          source.type == GuideLoadSourceModel::Type_Sound && source.name == soundID;
      // After a break Start comes here again: from_ takes the sound up where it was stopped, and
      // isOver_ keeps one that had already ended from being heard twice.
      if (isMeant && !isOver_) playing_ = sounds().PlaySound(source.url, 1, 1, from_);
    }
    Await(kEnd, false);
  }
  void stop() override {
    // A place of 0 is taken as the sound having ended: stopped at 2500 it goes on from 2500, but
    // after a 0 the next Start plays nothing.
    from_ = sounds().StopSound(playing_);
    isOver_ = from_ == 0;
  }

  std::string playing_;
  double from_ = 0;  // ms, where a break has stopped it
  bool isOver_ = false;
};

constexpr ActionRow kSoundActions[] = {
    {"soundPlay", Make<GuideSoundPlayModel>},
    {"soundStop", Make<GuideStopSoundModel>},
    {"freeSoundPlay", Make<FreeSoundPlayModel>},
};

}  // namespace

ActionTable SoundActions() { return kSoundActions; }

}  // namespace cutscene
