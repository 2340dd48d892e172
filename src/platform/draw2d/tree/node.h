// node.h
// Everything that can be seen on a stage: a place, a look, and an event source. Setters take effect
// at once; the picture blends between the last two frames by itself.
//
//   auto star = MakeRef<Image>(texture);
//   star->SetPosition(100, 50);
//   star->SetWidth(80);
//   panel->Add(star);
#pragma once

#include <memory>
#include <optional>

#include "base/events/event.h"
#include "platform/draw2d/colour.h"
#include "platform/draw2d/geometry.h"
#include "platform/draw2d/paint/painter.h"

namespace platform::draw2d {

using base::MakeRef;
using base::Ref;
using base::Weak;

class Container;
class Stage2D;

// Events that every node may tell, besides those of pointers (touch.h). None of them bubbles.
namespace event {
inline const base::Name kAdded = "added";  // stands on a stage now: the parent first, then children
inline const base::Name kRemoved = "removed";  // stands on no stage any more
inline const base::Name kFrame = "frame";      // each frame, while it stands on a stage
inline const base::Name kEnd = "end";          // an animation is over; not while it loops
}  // namespace event

class Node : public base::Dispatcher {
 public:
  Node();
  ~Node() override;

  std::string name;

  // Place, in the parent's space. The pivot is the own point that stands at (x, y) and about which
  // the node turns and scales. The rotation is in radians, clockwise, brought into -pi..pi.
  double x() const { return now_.x; }
  double y() const { return now_.y; }
  double scaleX() const { return now_.scaleX; }
  double scaleY() const { return now_.scaleY; }
  double rotation() const { return now_.rotation; }
  double pivotX() const { return now_.pivotX; }
  double pivotY() const { return now_.pivotY; }
  void SetX(double x) { Set(&Place::x, x); }
  void SetY(double y) { Set(&Place::y, y); }
  void SetPosition(double x, double y);
  void SetScaleX(double scale) { Set(&Place::scaleX, scale); }  // negative mirrors
  void SetScaleY(double scale) { Set(&Place::scaleY, scale); }
  void SetScale(double scale);
  void SetRotation(double radians);
  void SetDegrees(double degrees);
  void SetPivotX(double x) { Set(&Place::pivotX, x); }
  void SetPivotY(double y) { Set(&Place::pivotY, y); }
  void SetPivot(double x, double y);
  // The node was placed anew: it jumps there, with everything below it, and does not glide from its
  // old place. So do cameras after a cut, blinking things, and labels that are centred again.
  void Snap();

  // Size: the extent in the parent's space, after scale and rotation. Setting it changes the scale;
  // a node of size 0 keeps scale 1.
  virtual double width() const;
  virtual double height() const;
  virtual void SetWidth(double width);
  virtual void SetHeight(double height);

  // Look. Alpha is held between 0 and 1 and multiplies down the tree.
  double alpha() const { return now_.alpha; }
  void SetAlpha(double alpha);
  bool visible() const { return visible_; }
  void SetVisible(bool visible);
  Blend blend() const { return blend_; }
  void SetBlend(Blend blend) { blend_ = blend; }
  void SetFilter(const std::optional<ColourMatrix>& colours);
  std::optional<ColourMatrix> filter() const;
  // Only what lies in this rectangle of the own space shows and is hit; one without area shows
  // nothing. Clips of parents intersect.
  void SetClip(const std::optional<Rect>& clip);
  std::optional<Rect> clip() const;
  // Shows this part of the content where its beginning would stand; none: all of it.
  void SetScroll(const std::optional<Rect>& part);
  // An image, quad or shape that stands on no stage, in this node's space. Its alpha multiplies.
  void SetMask(Ref<Node> mask);
  Ref<Node> mask() const;

  // Touches. Off: neither the node nor anything below it is hit.
  bool touchable = true;
  bool selfTouchable = true;      // off: only its children are hit
  bool childrenTouchable = true;  // off: it is hit as a whole, its children are not

  // Place in the tree.
  Container* parent() const { return parent_; }
  Stage2D* stage() const { return stage_; }
  void RemoveFromParent();
  // The end: leaves the tree, forgets its listeners and disposes what is below it. May be called
  // twice and from inside its own callbacks. Textures are not freed.
  virtual void Dispose();

  // Spaces. None: the one in which the topmost parent stands, which on a stage is that of the
  // stage.
  Rect Bounds(const Node* space = nullptr) const;           // of what the clip lets through
  Rect UnclippedBounds(const Node* space = nullptr) const;  // of a scrolled node's whole content
  Point ToStage(Point own) const { return MatrixTo() * own; }
  // Where a touch is in this node. A layer may be larger or smaller than the game: never multiply
  // by its scale.
  Point ToLocal(Point onStage) const { return MatrixTo().Inverse() * onStage; }
  Matrix MatrixTo(const Node* space = nullptr) const;

  const base::PropertyTable& properties() const override;
  static const base::PropertyTable& Properties();

  // ---- For those who walk the tree.

  // Draws the node and everything below it at its place.
  void Draw(Painter& painter, const Look& above) const;
  // The same where `look` has it, whatever its own place, alpha and visibility.
  void DrawContent(Painter& painter, const Look& look) const;
  // The topmost node that a touch at this own point reaches; null when there is none.
  Node* HitAt(Point own);
  // Extent of all that the node shows, in its own space, before its clip.
  const Rect& content() const;
  // What a test reads on it.
  virtual std::string shownText() const { return {}; }

  // What a node gives when it is the mask of another one: a picture on an area of its own space,
  // or, without a texture, the area alone.
  struct MaskPicture {
    TextureStore* store = nullptr;
    Rect source;  // pixels of the store
    Rect area;
  };
  virtual MaskPicture AsMask(const Matrix& /*toPixels*/) const { return {{}, {}, content()}; }

 protected:
  // For classes that show something. `Measure` is the extent of what they show, in the own space;
  // after any change of it call `Resized`.
  virtual Rect Measure() const { return {}; }
  virtual void Paint(Painter& /*painter*/, const Look& /*look*/) const {}
  void Resized();

  // The number of the present frame, for classes that blend more than a place between two frames;
  // nothing of what changed in a frame is blended when the node snapped in it.
  int frame() const;
  bool Blends(const Look& look, int changed) const;

  // The node came to a stage or left it; its listeners hear it right after.
  virtual void OnAdded() {}
  virtual void OnRemoved() {}

  void OnListened(base::Name type) override;

 private:
  friend class Container;
  friend class Stage2D;

  struct Place {
    double x = 0, y = 0, scaleX = 1, scaleY = 1, rotation = 0, pivotX = 0, pivotY = 0, alpha = 1;
    Matrix matrix() const;
    Place Between(const Place& former, double share) const;
    bool operator==(const Place&) const = default;
  };
  struct Extras;  // filter, clip and mask: few nodes have them

  void Set(double Place::*member, double value);
  void KeepFormer();
  Extras& extras();
  // What containers do for their children.
  virtual Rect ExtentIn(const Matrix& space) const;
  virtual Node* HitContent(Point own);
  Rect VisibleExtentIn(const Matrix& space) const;
  void DrawWithExtras(Painter& painter, Look look) const;

  std::string blendName() const;
  void SetBlendName(const std::string& name);
  base::Value clipValue() const;
  void SetClipValue(const base::Value& value);
  void SetFilterValue(const base::Value& value);

  Place now_, former_;
  int changed_ = -1, snapped_ = -1;  // frames of the stage
  mutable Rect content_;
  mutable bool measured_ = false;
  bool visible_ = true;
  Blend blend_ = Blend::Normal;
  bool hearsFrames_ = false;
  int resized_ = -1;  // frame
  Container* parent_ = nullptr;
  const Container* left_ = nullptr;  // the last parent; only compared
  Stage2D* stage_ = nullptr;
  Stage2D* told_ = nullptr;  // the stage that its listeners know of
  std::unique_ptr<Extras> extras_;
};

}  // namespace platform::draw2d
