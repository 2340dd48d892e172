#include "social/voice/sound_record_manager.h"

#include "core/ground.h"
#include "core/server/game_server.h"
#include "device/device.h"
#include "device/media/media.h"
#include "device/sound/sound_manager.h"
#include "protocol/request.h"
#include "social/chat/chat_markup.h"

namespace social {

using base::Value;

SoundRecordManager::SoundRecordManager(core::GameManager& game) : game_(game) {
  game.ground.media->recorder.tooShort = {this, [this] { cancelSoundShortFun(); }};
}

// Music and sounds come back when the last of both is over.
void SoundRecordManager::Hush() {
  game_.ground.device.sounds.Mute(recording_ || channel_.active());
}

// ---- Recording

bool SoundRecordManager::isSupported() const { return game_.ground.media->recorder.isSupported(); }

void SoundRecordManager::startRecordSound(double seconds, base::Callback<int> recorded,
                                          base::Callback<> failed) {
  constexpr double kDelayMs = 200;  // until the music is out of the room
  stopSound();
  recording_ = true;
  Hush();
  begin_.Cancel();
  begin_ = scope_.Own(game_.ground.app.time.timers.After(
      kDelayMs, {this, [this, seconds, recorded = std::move(recorded), failed = std::move(failed)] {
                   Begin(seconds, recorded, failed);
                 }}));
}

void SoundRecordManager::Begin(double seconds, base::Callback<int> recorded,
                               base::Callback<> failed) {
  if (game_.ground.media->recorder.startRecording(seconds, std::move(recorded))) return;
  stopRecordSound();
  TellError();
  failed();
}

void SoundRecordManager::stopRecordSound(bool cancel) {
  if (!std::exchange(recording_, false)) return;
  begin_.Cancel();
  game_.ground.media->recorder.stopRecord(cancel);
  Hush();
}

void SoundRecordManager::startMP3Encoder(base::Callback<const Mp3&> encoded) {
  game_.ground.media->recorder.startMp3Encoder(
      {this,
       [this, encoded = std::move(encoded)](const Mp3& mp3) { mp3 ? encoded(mp3) : TellError(); }});
}

void SoundRecordManager::TellError() {
  game_.AddMsg(game_.configuration.text("base", "AudioRecordErr"));
}

// Nobody knows whether a fee was taken whose answer got lost: the next one has its number, and the
// server takes each once.
void SoundRecordManager::takeOffGold(base::Callback<> paid) {
  const auto go = game_.signedIn.Guard(std::move(paid));
  if (fee_ == 0) fee_ = game_.ground.random.next();
  const auto answered = [this, go](const Value& reply, const net::Request&) {
    if (reply.isRecord()) fee_ = 0;
    game_.server.CarryOut(reply["update"], reply["act"]);
    if (reply["msg"].text() == "ok") go();
  };
  game_.server.CallCB(core::Request::VOICE_FEE, Value::Record({{"k", fee_}}), {this, answered},
                      {this, [](const std::string&, const net::Request&) {}}, false);
}

// ---- Playing

void SoundRecordManager::playSound(const std::string& id, const Clip& icon) {
  const std::string& line = game_.ground.net.domainUrl();
  if (line.empty() || !IsVoiceId(id)) return;
  stopSound();
  curFrameClip_ = icon;
  if (icon) {
    icon->Stop();
    icon->Play();
  }
  voice_ = game_.ground.mixer.Open(line + "tmp/chats/sounds/" + id + ".mp3",
                                   {this, &SoundRecordManager::OnLoaded});
}

// One that could not be loaded ends like one that was played.
void SoundRecordManager::OnLoaded() {
  // Who taps a message wants to hear it, whatever is switched off.
  channel_ = game_.ground.mixer.Play(voice_, {.group = platform::media::Group::Own,
                                              .completed = {this, &SoundRecordManager::stopSound}});
  channel_.active() ? Hush() : stopSound();
}

void SoundRecordManager::stopSound() {
  channel_.Cancel();
  voice_ = {};
  if (curFrameClip_) std::exchange(curFrameClip_, {})->Stop();
  Hush();
}

}  // namespace social
