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

class GuideSoundPlayModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    curType_ = entry["curType"].toInt();
    beginTime_ = entry["beginTime"].numberOr(0) * 1000;
    endTime_ = entry["endTime"].numberOr(0) * 1000;
    volume_ = NumberOr(entry["volume"], 1);
    delayTime_ = entry["delayTime"].numberOr(0);
    const GuideLoadSourceModel* source = film.sources.getSource(entry["soundID"].textOr(""));
    if (source) sound_ = source->sourceObj.bytes();
  }
  // For good: whoever waits for its end waits in vain.
  void Silence() {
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
    if (!(delayTime_ > 0)) return Play();
    wait_ = film.time->addDelay(delayTime_, {this, &GuideSoundPlayModel::Play});
  }
  void Play() {
    const base::Callback<> answer = Answer();
    const auto wait = [this, answer] {
      wait_ = film.time->addDelay(std::abs(endTime_ - beginTime_) / 1000, answer);
    };
    if (curType_ < TIME || curType_ > NOMAL_ALL) return wait();
    const bool isPart = curType_ == TIME;
    const base::Callback<bool> ended{this, [answer, wait](bool isPlayed) {
                                       isPlayed ? answer() : wait();
                                     }};
    sounds().playSoundNew(sound_, {.volume = volume_,
                                   .tag = tag(),
                                   .loops = isPart ? 0 : 1,
                                   .start = isPart ? beginTime_ : curType_ == SCENE ? nextStart_ : 0,
                                   .end = isPart ? endTime_ : 0,
                                   .callBack = [ended](std::string_view result, const std::string&) {
                                     ended(result == SoundMG::PLAY_COMPLETE);
                                   }});
  }
  void stop() override {
    film.time->removeGap(wait_);
    nextStart_ = sounds().stopOneSound(tag());
  }

  int curType_ = TIME;
  double beginTime_ = 0, endTime_ = 0, nextStart_ = 0;  // ms
  double volume_ = 1, delayTime_ = 0;                   // seconds
  Ref<base::Bytes> sound_;
  int wait_ = 0;
};

class GuideStopSoundModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    const Value& whose = entry["soundPlayIndexId"];
    soundPlayIndexId_ = whose.isNothing() ? "none" : whose.toText();
  }

 private:
  void Start() override {
    if (soundPlayIndexId_.empty()) {
      isRun = false;
      return Await(kEnd, false);
    }
    for (const auto& node : film.graph->guideActionListVec()) {
      const auto sound = node.as<GuideSoundPlayModel>();
      if (!sound || std::to_string(sound->id) != soundPlayIndexId_) continue;
      sound->Silence();
      break;
    }
    Complete();
  }
  std::string soundPlayIndexId_;
};

// Nothing waits for it, and it plays to its end; but who skips the film has heard enough.
class FreeSoundPlayModel : public GuideBaseActionModel {
 public:
  using GuideBaseActionModel::GuideBaseActionModel;
  void parse(const Value& entry) override {
    GuideBaseActionModel::parse(entry);
    soundID_ = entry["soundID"].textOr("");
  }
  void dispose() override {
    if (film.graph->isSkipped && !playing_.empty()) sounds().StopSound(playing_);
    playing_.clear();
  }

 private:
  device::SoundManager& sounds() const { return film.theatre.game.ground.device.sounds; }
  void Start() override {
    for (const GuideLoadSourceModel& source : film.sources.sources()) {
      const bool isMeant = source.type == GuideLoadSourceModel::Type_Sound && source.name == soundID_;
      if (isMeant) playing_ = sounds().PlaySound(source.url);
    }
    Await(kEnd, false);
  }
  std::string soundID_, playing_;
};

constexpr ActionRow kSoundActions[] = {
    {"soundPlay", Make<GuideSoundPlayModel>},
    {"soundStop", Make<GuideStopSoundModel>},
    {"freeSoundPlay", Make<FreeSoundPlayModel>},
};

}  // namespace

ActionTable SoundActions() { return kSoundActions; }

}  // namespace cutscene
