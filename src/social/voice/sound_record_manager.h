// sound_record_manager.h
// Voices in the chat: recording what the player says, and playing what others have said. The music
// is silent meanwhile.
#pragma once

#include "base/time/timers.h"
#include "core/game_manager.h"
#include "platform/draw2d/tree/frame_clip.h"
#include "platform/media/mixer.h"

namespace social {

class SoundRecordManager : public base::Counted {
 public:
  using Clip = base::Ref<platform::draw2d::FrameClip>;
  using Mp3 = base::Ref<base::Bytes>;

  explicit SoundRecordManager(core::GameManager& game);

  // ---- Recording
  bool isSupported() const;
  base::Callback<> cancelSoundShortFun;  // it was shorter than a second, or cancelled
  // `recorded` hears how many ms it was. The microphone opens a moment later; when it cannot, the
  // player is told and `failed` is called.
  void startRecordSound(double seconds, base::Callback<int> recorded, base::Callback<> failed = {});
  void stopRecordSound(bool cancel = false);

  // The last recording as a file. When that fails the player is told, and nothing follows.
  void startMP3Encoder(base::Callback<const Mp3&> encoded);
  // Asks the server for the fee of one voice; `paid` is called when it was taken.
  void takeOffGold(base::Callback<> paid);

  // ---- Playing
  // The one that plays ends. `icon` moves as long as the voice is heard; it may be missing.
  void playSound(const std::string& id, const Clip& icon);
  void stopSound();

 private:
  void Begin(double seconds, base::Callback<int> recorded, base::Callback<> failed);
  void TellError();
  void OnLoaded();
  void Hush();

  core::GameManager& game_;
  bool recording_ = false;
  double fee_ = 0;  // the number of one that was asked for, until its answer comes
  base::TimerHandle begin_;
  base::Ref<platform::media::Sound> voice_;  // that is loaded or plays
  base::Handle<platform::media::Channel> channel_;
  Clip curFrameClip_;
  base::Scope scope_;
};

}  // namespace social
