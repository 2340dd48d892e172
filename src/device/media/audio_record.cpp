/*
 * Takes samples from the microphone between a start and a stop, which comes by call or by timer,
 * and reports either the length or that it was too short. The samples stay for the encoder until
 * the next stop replaces them.
 */
#include "device/media/audio_record.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "base/numbers/rounding.h"
#include "platform/media/microphone/mp3.h"
#include "platform/media/pcm.h"

namespace device {

using platform::media::Microphone, platform::media::MsOf;

bool AudioRecord::startRecording(double seconds, base::Callback<int> recorded) {
  // The caller hears true, but its callback is dropped: the first one stays.
  if (recording_) return true;
  if (!microphone_.Start()) return false;
  recording_ = true;
  startedAt_ = time_.clock.now();
  recorded_ = std::move(recorded);
  end_ = scope_.Own(time_.timers.After(std::clamp(seconds * 1000, 0.0, Microphone::kLongestMs),
                                       {this, [this] { stopRecord(); }}));
  return true;
}

void AudioRecord::stopRecord(bool cancel) {
  // A device brings its sound a little later. What is missing beyond that was never heard: the
  // microphone has been taken away.
  constexpr double kLate = 300;
  if (!std::exchange(recording_, false)) return;
  end_.Cancel();
  samples_ = microphone_.Stop();
  const double passed = time_.clock.now() - startedAt_;
  const double heard = MsOf(static_cast<std::int64_t>(samples_.size()));
  // After 5000 ms, 4800 heard count as the full 5000, but 3000 heard count as 3000.
  const double length = heard + kLate < passed ? heard : passed;
  const auto recorded = std::exchange(recorded_, {});
  if (cancel || length < kShortestMs) {
    base::Guarded("recording", tooShort);
  } else {
    base::Guarded("recording", [&] { recorded(base::RoundInt(length)); });
  }
}

void AudioRecord::startMp3Encoder(base::Callback<const Bytes&> done) {
  const auto bytes = std::make_shared<Bytes>();
  // The worker gets its own copy of the samples, so a new recording may begin meanwhile.
  scope_.Own(time_.workers.Run(
      [bytes, samples = samples_] { *bytes = platform::media::EncodeMp3(samples); },
      [bytes, done = std::move(done)] { done(*bytes); }));
}

}  // namespace device
