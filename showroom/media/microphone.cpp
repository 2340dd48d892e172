// Hold the button and speak: what was heard is played back from the file that would be sent.
// Without a microphone, or behind the word "pretend", a tone stands in for it.
#include <fmt/format.h>

#include "core/ground.h"
#include "core/ground_options.h"
#include "device/media/media.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/shape.h"
#include "platform/draw2d/tree/touch.h"
#include "showroom/sheet.h"
#include "tests/support/media/pretended_media.h"

namespace {

using platform::draw2d::Shape, platform::draw2d::TextField;
namespace event = platform::draw2d::event;

// The device's microphone is used only if it is present and no word was given. The pretended one
// gets the application's clock, so its time runs with that of the page.
std::shared_ptr<platform::media::Microphone> Choose(const platform::app::Application& app) {
  auto own = platform::media::MicrophoneOfDevice();
  if (own->present() && app.device.facts.arguments.empty()) return own;
  return std::make_shared<PretendedMicrophone>(app.time.clock);
}

class Microphone : public showroom::Sheet {
 public:
  // ClassicNodes is asked for in place of the sheet's default because the button listens for a
  // press, which the classic layer tells its nodes of.
  explicit Microphone(platform::app::Application& app)
      : Sheet(app, platform::app::PointerStep::ClassicNodes),
        ground_(app, {.microphone = Choose(app)}) {
    const auto button = base::MakeRef<platform::draw2d::Container>();
    const auto back = base::MakeRef<Shape>();
    back->BeginFill(0xF2545B).RoundRect({0, 0, 400, 120}, 40);
    button->Add(back);
    button->Add(base::MakeRef<TextField>(400, 120, "按住说话", "", 40, 0xFFFFFF, true));
    Add(button, 368, 260);
    Add(line_, 168, 420);
    button->Listen(event::kPress, {this, [this](base::Event&) { Start(); }});
    // The release is heard at the root and not at the button, so a finger that has slid off the
    // button still ends the recording. Every release comes here, also one that follows no
    // recording.
    scope.Own(stage->root->Listen(
        event::kRelease, {this, [this](base::Event&) { ground_.media->recorder.stopRecord(); }}));
    ground_.media->recorder.tooShort = {this, [this] { line_->SetText("说话时间太短"); }};
  }

 private:
  void Start() {
    // What is still being played stops first, or the microphone could pick it up along with the
    // new words.
    channel_.Cancel();
    const bool hears = ground_.media->recorder.startRecording(60, {this, &Microphone::OnRecorded});
    // The line changes at once in either case. If the recording did not start, it says so, and
    // OnRecorded is not to be waited for.
    line_->SetText(hears ? "…" : "No microphone");
  }
  void OnRecorded(int ms) {
    // The encoder answers through a callback, so the length is carried along in it for the text:
    // 1500 ms is shown as "1.50 s".
    ground_.media->recorder.startMp3Encoder(
        {this, [this, ms](const device::AudioRecord::Bytes& mp3) {
           // Without bytes there is nothing to open, so the page stops at the message and sound_
           // keeps what it held.
           if (!mp3) return line_->SetText("It cannot be encoded");
           line_->SetText(fmt::format("{:.2f} s, {} bytes", ms / 1000.0, mp3->size()));
           // Playing waits for the mixer's callback. That callback reads sound_, so it has to come
           // after Open has returned and the member is set.
           sound_ =
               ground_.mixer.Open(mp3, {this, [this] { channel_ = ground_.mixer.Play(sound_); }});
         }});
  }

  core::Ground ground_;
  const base::Ref<TextField> line_ = base::MakeRef<TextField>(800, 60, "", "", 30, 0xFFFFFF);
  base::Ref<platform::media::Sound> sound_;
  // Kept so that the next press can cut the playback short.
  base::Handle<platform::media::Channel> channel_;
};

const showroom::Page page("microphone", "Hold the button and speak: it is played back",
                          [](platform::app::Application& app) {
                            return base::MakeRef<Microphone>(app);
                          });

}  // namespace
