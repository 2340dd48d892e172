// context.h
// The graphics context that all objects of this folder live in. They may be made at any time, also
// without one: each is brought to the card at its first use and again in every later context.
#pragma once

namespace platform::app {
class Graphics;
}

namespace platform::draw2d::gpu {

// From now on this is the context; renderers call it when they are made.
void Attach(app::Graphics& graphics);
// The number of the context that is there now, never the same twice in a run; 0 = none.
int context();

// Whether there is no card: the processor draws, and feels each vertex and pixel.
bool DrawsOnProcessor();
// Such a renderer takes memory at every draw and gives it back. It stays at hand from now on: the
// system would clear it anew each time, which can take longer than the drawing.
void KeepMemoryAtHand();
// What was drawn so far need not wait for the rest of the picture: other cores begin with it.
void BeginWithWhatIsThere();

// The texture unit for work aside from drawing, such as uploads: what is bound to the others stays.
inline constexpr int kScratchUnit = 31;

// Whether pictures must be kept to survive the loss of the context: on phones. A test may say so.
bool contextCanBeLost();
void SetContextCanBeLost(bool can);

// Something on the card: its OpenGL name and the context it was made in.
class Object {
 public:
  enum class Kind { Texture, Buffer, VertexArray, FrameBuffer, RenderBuffer, Sampler, Program };

  explicit Object(Kind kind) : kind_(kind) {}
  ~Object() { Delete(); }
  Object(const Object&) = delete;
  Object& operator=(const Object&) = delete;

  // It is there and its context too.
  bool alive() const;
  // Makes it when it is not there; true when it was made just now and is empty.
  bool Make();
  void Delete();
  void Swap(Object& other);  // of the same kind
  unsigned id() const { return id_; }

 private:
  Kind kind_;
  unsigned id_ = 0;
  int context_ = 0;
};

}  // namespace platform::draw2d::gpu
