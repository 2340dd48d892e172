/*
 * Plays one full-screen picture effect at a time from an atlas that Init decodes. Play builds a
 * fresh layer of images, then a frame listener steps them and counts left_ down until the layer is
 * torn down. Both Play and Clear go through End first, so images of two plays never mix. The
 * callback in ends_ is moved out before it is called, which lets it start the next play.
 */
#include "effects/screen/image_effects.h"

#include <numbers>

#include "platform/draw2d/motion/tween.h"
#include "platform/draw2d/tree/image.h"
#include "world/world.h"

namespace effects {

using base::MakeRef;
using base::Ref;
using platform::draw2d::Atlas;
using platform::draw2d::Container;
using platform::draw2d::Texture;
using platform::draw2d::Tween;

void ImageEffects_vyr::Init(base::Callback<> done) {
  // A call during loading is answered at once, so its answer does not mean that the pictures are
  // there.
  if (atlas_ || loading_.active()) return done();
  constexpr char kFile[] = "res/world/effect/imageEffect/tex";
  const auto sheet = around_.world.files.Read(std::string(kFile) + ".xml");
  const auto picture = around_.world.files.Read(std::string(kFile) + ".atf");
  if (!sheet || !picture || !around_.screen) return done();
  loading_ = platform::draw2d::DecodePicture(around_.world.time.workers, picture,
                           [this, sheet, done = std::move(done)](const auto& decoded) {
                             // A picture that fails to decode leaves atlas_ null and is still
                             // answered; each later Play then ends at once.
                             if (decoded.bitmap) {
                               atlas_ = MakeRef<Atlas>(Texture::Make(decoded.bitmap), sheet->view());
                             }
                             done();
                           });
}

void ImageEffects_vyr::Play(int type, int variant, double seconds, std::function<void()> begins,
                            std::function<void()> ends) {
  ends_ = nullptr;  // of the one that runs: nobody hears of it
  End();
  // The fraction is cut off: less than one whole frame gives 0, and the play ends without having
  // begun.
  const int frames = static_cast<int>(seconds * base::Frames::kRate);
  if (!atlas_ || frames <= 0) return ends();
  type_ = type;
  variant_ = variant;
  left_ = frames;
  ends_ = std::move(ends);
  layer_ = MakeRef<Container>();
  layer_->touchable = false;
  around_.screen().behind->Add(layer_);
  constexpr double kLarger = 1.3;
  switch (type) {
    case kFlicker:
      Add("h2");
      Add("h1");
      break;
    case kJump:
      Add("s1");
      Add("s1", kLarger);
      break;
    case kTurn:
      Add("x1");
      break;
    case kPulse:
      for (int i = 0; i < 3; ++i) Add("g1");
      // images_[0] stays still below and lends the other two its scale; only these take turns.
      waiting_ = {images_[1], images_[2]};
      break;
    default:
      break;
  }
  // Step flips both images of the pair, so they alternate only if they start out opposite.
  if (type == kFlicker || type == kJump) images_[1]->SetVisible(false);
  frames_ = around_.world.time.frames.EveryFrame([this] { OnFrame(); });
  begins();
}

// Over the whole surface, from its middle.
void ImageEffects_vyr::Add(const char* name, double ratio) {
  // With the pivot in the middle, a larger ratio spills evenly over all edges. A picture 400 wide
  // on a surface of 1200 is scaled by 3, with a ratio of 1.3 by 3.9.
  const auto image = MakeRef<platform::draw2d::Image>(atlas_->Get(name));
  const auto screen = around_.screen();
  image->SetPivot(image->width() / 2, image->height() / 2);
  image->SetScaleX(screen.realWidth / image->width() * ratio);
  image->SetScaleY(screen.realHeight / image->height() * ratio);
  image->SetPosition(screen.realWidth / 2, screen.realHeight / 2);
  image->Snap();
  layer_->Add(image);
  images_.push_back(image);
}

void ImageEffects_vyr::OnFrame() {
  Step();
  if (--left_ > 0) return;
  // Taken out before End, so that a Play from within the callback can set its own ends_ and layer_
  // without losing them here.
  const auto ends = std::exchange(ends_, nullptr);
  End();
  if (ends) ends();
}

void ImageEffects_vyr::Step() {
  constexpr double kTurnDegrees = 5;
  switch (type_) {
    case kFlicker:
    case kJump:
      for (const auto& image : images_) image->SetVisible(!image->visible());
      return;
    case kTurn: {
      const double degrees = variant_ == kClockwise ? kTurnDegrees : -kTurnDegrees;
      // Rotation is in radians: 5 degrees add about 0.087 in each frame.
      images_[0]->SetRotation(images_[0]->rotation() + degrees * std::numbers::pi / 180);
      return;
    }
    case kPulse:
      return Pulse();
    default:
      return;
  }
}

// The two upper pictures take turns: each grows, or shrinks, and fades over the still one.
void ImageEffects_vyr::Pulse() {
  // Empty while both upper pictures are still moving; this frame then starts nothing.
  if (waiting_.empty()) return;
  const Picture image = waiting_.front();
  waiting_.erase(waiting_.begin());
  const bool shrinks = variant_ == kShrinks;
  const double width = images_[0]->scaleX(), height = images_[0]->scaleY();
  constexpr double kEach = 0.025;  // seconds
  const auto lead = [=](double size, double alpha, base::Callback<> then) {
    Tween::To(image, kEach, {{"scaleX", width * size}, {"scaleY", height * size}, {"alpha", alpha}},
              {}, std::move(then));
  };
  layer_->Add(image);
  // Runs after Pulse has returned, hence the copies. The layer is compared so that a picture of an
  // earlier play does not get into the list of the present one.
  const auto back = [this, image, width, height, layer = layer_] {
    image->SetAlpha(1);
    image->SetScaleX(width);
    image->SetScaleY(height);
    image->Snap();
    if (layer == layer_) waiting_.push_back(image);
  };
  // Two moves of 0.025 seconds. Growing from a scale of 2 it goes to 2.3 and 2.5, while alpha
  // falls to 0.6 and 0.01; then back restores 2 and 1.
  lead(shrinks ? 0.75 : 1.15, shrinks ? 0.35 : 0.6, {image.get(), [=] {
         lead(shrinks ? 0.45 : 1.25, 0.01, {image.get(), back});
       }});
}

// Leaves ends_ alone: each caller first decides whether it is dropped or called. Works also when
// nothing runs.
void ImageEffects_vyr::End() {
  frames_.Cancel();
  for (const auto& image : images_) Tween::KillTweensOf(image);
  images_.clear();
  waiting_.clear();
  if (layer_) layer_->Dispose();
  layer_ = {};
}

// Unlike a play that is replaced, one that is cleared still has its ends called, also from the
// destructor. Afterwards the pictures must be loaded again by Init.
void ImageEffects_vyr::Clear() {
  loading_.Cancel();
  const auto ends = std::exchange(ends_, nullptr);
  End();
  if (ends) ends();
  atlas_ = {};
}

}  // namespace effects
