// titles_effect.h
// One line on a dark bar over the button for auto-fight: it slides in from the right, rests for three
// seconds in the middle and leaves to the left, or at once when the next one comes. It keeps clear of
// stick and buttons, and stands still while the fight pauses.
#pragma once

#include "platform/draw2d/tree/container.h"

namespace core {
struct Ground;
}
namespace world {
class World;
}

namespace social {

class TitlesEffect : public platform::draw2d::Container {
 public:
  TitlesEffect(std::string_view text, double screenWidth, double screenHeight);
  bool Move();                           // a tick of the world; false when it is gone
  void SendOut() { isSentOut_ = true; }  // there is something new to read

 private:
  double Way(double whole);  // of this slide so far

  double start_ = 0, center_ = 0, last_ = 0;  // where it comes in, rests, and is gone
  int playRate_ = 0, stopPlayRate_ = 0;
  bool isSentOut_ = false;
};

// All that are under way.
class Captions : public base::Counted {
 public:
  Captions(core::Ground& ground, world::World& world);
  ~Captions() override { ReleaseTextEffect(); }

  // Sends the others out; an empty text does nothing else.
  void CreateTextEffect(const base::Ref<platform::draw2d::Container>& container,
                        std::string_view text);
  void ReleaseTextEffect();

 private:
  void OnTick();

  core::Ground& ground_;
  base::Scope scope_;
  std::vector<base::Ref<TitlesEffect>> titlesEffectArr_;
};

}  // namespace social
