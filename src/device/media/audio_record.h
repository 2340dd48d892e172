// audio_record.h
// Records what a player says, and turns it into an MP3 file.
#pragma once

#include "base/text/bytes.h"
#include "base/time/time.h"
#include "platform/media/microphone/microphone.h"

namespace device {

class AudioRecord : public base::Counted {
 public:
  static constexpr double kShortestMs = 1000;
  using Bytes = base::Ref<base::Bytes>;

  AudioRecord(base::Time& time, platform::media::Microphone& microphone)
      : time_(time), microphone_(microphone) {}

  bool isSupported() const { return microphone_.present(); }

  // Told inside of `stopRecord` when a recording was shorter than a second, or cancelled.
  base::Callback<> tooShort;

  // Ends by itself after so many seconds, at most 60; tells how many ms were recorded. False when
  // the microphone cannot be opened. While it records, a further call does nothing.
  bool startRecording(double seconds, base::Callback<int> recorded);
  void stopRecord(bool cancel = false);
  bool recording() const { return recording_; }

  // The last recording, encoded beside the frames; null when that fails.
  void startMp3Encoder(base::Callback<const Bytes&> done);

 private:
  base::Time& time_;
  platform::media::Microphone& microphone_;
  bool recording_ = false;
  double startedAt_ = 0;  // ms of the clock
  base::Callback<int> recorded_;
  std::vector<std::int16_t> samples_;  // of the last recording
  base::TimerHandle end_;
  base::Scope scope_;
};

}  // namespace device
