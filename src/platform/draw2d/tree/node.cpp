/*
 * Holds the place, look and tree links of a node, and draws it between two frames of its stage.
 * The first change in a frame saves the former place; Draw then mixes former and present by
 * `between`, unless the node was snapped in that frame. Setters tell the parent, whose cached
 * measure, with those above it, is cleared and taken again when next asked for. Draw hands a
 * combined Look to DrawContent, which goes to Paint directly or by way of clip, filter and mask.
 * Measuring and touches use the present place, not the mixed one.
 */
#include "platform/draw2d/tree/node.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "base/properties/properties_builder.h"
#include "platform/draw2d/text/text_effect.h"
#include "platform/draw2d/texture/texture_store.h"
#include "platform/draw2d/tree/stage.h"

namespace platform::draw2d {
namespace {

constexpr double kWholeTurn = 2 * std::numbers::pi;

double Mix(double from, double to, double share) { return from + (to - from) * share; }

Rect Mix(const Rect& from, const Rect& to, double share) {
  return {Mix(from.x, to.x, share), Mix(from.y, to.y, share), Mix(from.width, to.width, share),
          Mix(from.height, to.height, share)};
}

}  // namespace

// Made only once a node gets a clip, filter or mask, so plain nodes don't carry these.
struct Node::Extras {
  std::optional<ColourMatrix> filter;
  std::optional<Rect> clip, formerClip;
  int clipChanged = -1;
  Ref<Node> mask;
};

Node::Node() = default;
Node::~Node() = default;

// ---- Place

Matrix Node::Place::matrix() const {
  // The translation puts the pivot at (x, y): with x 100, pivotX 10 and scaleX 2 it is 80, and 2 *
  // 10 + 80 is 100 again. Without rotation the sine and cosine are spared.
  if (rotation == 0) return {scaleX, 0, 0, scaleY, x - pivotX * scaleX, y - pivotY * scaleY};
  const double sine = std::sin(rotation), cosine = std::cos(rotation);
  const double a = cosine * scaleX, b = sine * scaleX, c = -sine * scaleY, d = cosine * scaleY;
  return {a, b, c, d, x - pivotX * a - pivotY * c, y - pivotX * b - pivotY * d};
}

Node::Place Node::Place::Between(const Place& former, double share) const {
  // The shorter way round: from 170 to -170 degrees it turns by 20, not by -340, and is at 180
  // halfway.
  const double turn = std::remainder(rotation - former.rotation, kWholeTurn);
  return {Mix(former.x, x, share),           Mix(former.y, y, share),
          Mix(former.scaleX, scaleX, share), Mix(former.scaleY, scaleY, share),
          former.rotation + turn * share,    Mix(former.pivotX, pivotX, share),
          Mix(former.pivotY, pivotY, share), Mix(former.alpha, alpha, share)};
}

// A node that is taken out only for a moment, in a `QuietTree`, stays in its stage's time.
int Node::frame() const {
  const Stage2D* stage = stage_ ? stage_ : told_;
  return stage ? stage->frame_ : -1;
}

bool Node::Blends(const Look& look, int changed) const {
  // Only a change of the present frame glides. Frame numbers are compared, so nothing has to be
  // reset when the next frame begins.
  return look.between < 1 && stage_ && changed == stage_->frame_ && snapped_ != changed;
}

void Node::KeepFormer() {
  const int now = frame();
  // Only the first change in a frame saves the former place: when x goes from 0 to 10 and on to
  // 20, the glide still starts at 0. Without a stage there is no frame to glide in.
  if (now < 0 || changed_ == now) return;
  former_ = now_;
  changed_ = now;
}

// A place that is none would take all that shares the container out of sight and reach.
void Node::Set(double Place::*member, double value) {
  if (now_.*member == value || !std::isfinite(value)) return;
  KeepFormer();
  now_.*member = value;
  // The node's own content is measured in its own coordinates and stays valid; only the parent's
  // changes.
  if (parent_) parent_->Resized();
}

void Node::SetPosition(double x, double y) {
  SetX(x);
  SetY(y);
}

void Node::SetScale(double scale) {
  SetScaleX(scale);
  SetScaleY(scale);
}

void Node::SetPivot(double x, double y) {
  SetPivotX(x);
  SetPivotY(y);
}

void Node::SetRotation(double radians) {
  // Brings other angles into half a turn either way, so 270 degrees become -90. An infinite angle
  // becomes NaN here, which Set turns down.
  const bool inside = std::abs(radians) <= std::numbers::pi;
  Set(&Place::rotation, inside ? radians : std::remainder(radians, kWholeTurn));
}

void Node::SetDegrees(double degrees) { SetRotation(degrees * std::numbers::pi / 180); }

// Holds for the present frame only. Draw passes it down, so everything below stands still with the
// node.
void Node::Snap() { snapped_ = frame(); }

// ---- Size

double Node::width() const { return VisibleExtentIn(now_.matrix()).width; }
double Node::height() const { return VisibleExtentIn(now_.matrix()).height; }

void Node::SetWidth(double width) {
  Place natural = now_;
  // Measured as if unscaled, so the present scale doesn't matter, not even 0: a natural width of
  // 50 set to 100 gives scale 2. Without any extent the scale becomes 1 instead of dividing by 0.
  natural.scaleX = 1;
  const double measured = VisibleExtentIn(natural.matrix()).width;
  SetScaleX(measured == 0 ? 1 : width / measured);
}

void Node::SetHeight(double height) {
  Place natural = now_;
  natural.scaleY = 1;
  const double measured = VisibleExtentIn(natural.matrix()).height;
  SetScaleY(measured == 0 ? 1 : height / measured);
}

// Measured at the first request after a change. The reference leads to the cache, which a later
// measurement overwrites.
const Rect& Node::content() const {
  if (!measured_) {
    content_ = Measure();
    measured_ = true;
  }
  return content_;
}

// Clears the measures of everything above, too. Whoever is not measured has no measured parent.
void Node::Resized() {
  for (Node* node = this; node; node = node->parent_) {
    // Stopping needs both: a node measured again within the frame must be cleared once more, and
    // one left unmeasured since an earlier frame still needs the new number, which
    // Container::Paint looks at.
    if (!node->measured_ && node->resized_ == frame()) return;
    node->measured_ = false;
    node->resized_ = frame();
  }
}

Rect Node::ExtentIn(const Matrix& space) const { return space.Extent(content()); }

Rect Node::VisibleExtentIn(const Matrix& space) const {
  const Rect* clip = extras_ && extras_->clip ? &*extras_->clip : nullptr;
  if (!clip) return ExtentIn(space);
  // An empty clip still gives a place, with no size.
  return space.Extent(clip->empty() ? Rect{clip->x, clip->y, 0, 0} : content().Intersect(*clip));
}

Rect Node::Bounds(const Node* space) const { return VisibleExtentIn(MatrixTo(space)); }
Rect Node::UnclippedBounds(const Node* space) const { return ExtentIn(MatrixTo(space)); }

Matrix Node::MatrixTo(const Node* space) const {
  Matrix matrix;
  for (const Node* node = this; node; node = node->parent_) {
    // An ancestor is met on the way up, and its own place is left out. Any other space is reached
    // through the root, by the inverse of its matrix; null stands for the root's surroundings.
    if (node == space) return matrix;
    matrix = node->now_.matrix() * matrix;
  }
  return space ? space->MatrixTo().Inverse() * matrix : matrix;
}

// ---- Look

void Node::SetAlpha(double alpha) { Set(&Place::alpha, alpha > 0 ? std::min(alpha, 1.0) : 0.0); }

void Node::SetVisible(bool visible) {
  // What was hidden appears where it stands now and doesn't glide in from an old place.
  if (visible && !visible_) Snap();
  visible_ = visible;
}

Node::Extras& Node::extras() {
  if (!extras_) extras_ = std::make_unique<Extras>();
  return *extras_;
}

void Node::SetFilter(const std::optional<ColourMatrix>& colours) {
  // Taking away a filter that was never set makes no Extras.
  if (colours || extras_) extras().filter = colours;
}

std::optional<ColourMatrix> Node::filter() const {
  return extras_ ? extras_->filter : std::nullopt;
}

void Node::SetClip(const std::optional<Rect>& clip) {
  if (clip == this->clip()) return;
  Extras& own = extras();
  // As with places, only the first change in a frame keeps the former clip.
  if (own.clipChanged != frame()) own.formerClip = own.clip;
  own.clipChanged = frame();
  own.clip = clip;
  if (parent_) parent_->Resized();
}

void Node::SetScroll(const std::optional<Rect>& part) {
  SetClip(part);
  // With the pivot at the corner of the part, that corner stays at the node's position while the
  // content scrolls.
  SetPivot(part ? part->x : 0, part ? part->y : 0);
}

std::optional<Rect> Node::clip() const { return extras_ ? extras_->clip : std::nullopt; }

void Node::SetMask(Ref<Node> mask) {
  if (mask || extras_) extras().mask = std::move(mask);
}

Ref<Node> Node::mask() const { return extras_ ? extras_->mask : nullptr; }

// ---- Drawing

void Node::Draw(Painter& painter, const Look& above) const {
  if (!visible_) return;
  Look look = above;
  // Set before Blends is asked, which then says no for this node and, through the look, for those
  // below.
  if (snapped_ >= 0 && snapped_ == frame()) look.between = 1;
  if (Blends(look, changed_)) {
    const Place shown = now_.Between(former_, look.between);
    look.matrix = above.matrix * shown.matrix();
    look.alpha *= shown.alpha;
    look.moving = true;
  } else {
    look.matrix = above.matrix * now_.matrix();
    look.alpha *= now_.alpha;
  }
  if (look.alpha <= 0) return;
  // A normal node keeps the blend that comes from above.
  if (blend_ != Blend::Normal) look.blend = blend_;
  DrawContent(painter, look);
}

void Node::DrawContent(Painter& painter, const Look& look) const {
  if (extras_) {
    DrawWithExtras(painter, look);
  } else {
    Paint(painter, look);
  }
}

void Node::DrawWithExtras(Painter& painter, Look look) const {
  std::optional<ClipArea> clip;
  if (extras_->clip) {
    // A clip that is new has no former one to glide from and holds at once.
    const bool moves = extras_->formerClip && Blends(look, extras_->clipChanged);
    // The look points at `clip`, and later at `colours`, `area` and `mask`; these locals must
    // outlive the painting.
    clip.emplace(look.clip,
                 moves ? Mix(*extras_->formerClip, *extras_->clip, look.between) : *extras_->clip,
                 look.matrix);
    // Leaves before any layer is begun, so none stays open.
    if (clip->empty()) return;
    look.clip = &*clip;
  }
  ColourMatrix colours;
  if (extras_->filter) {
    colours = look.colours ? *look.colours * *extras_->filter : *extras_->filter;
    look.colours = &colours;
  }
  if (!extras_->mask) return Paint(painter, look);

  // A mask inside of a mask: the inner one is applied to a picture of its own.
  const bool layered = look.mask != nullptr;
  if (layered) look = painter.BeginLayer(look);
  const Node& shape = *extras_->mask;
  // The mask is placed as if it were a child of this node; its own parent isn't asked.
  const Matrix toPixels = look.matrix * shape.now_.matrix();
  const MaskPicture picture = shape.AsMask(toPixels);
  const ClipArea area(look.clip, picture.area, toPixels);
  look.clip = &area;
  look.alpha *= shape.alpha();
  Mask mask;
  if (picture.store) {
    const Rect &from = picture.area, &to = picture.source;
    const double x = to.width / from.width, y = to.height / from.height;
    mask.store = picture.store;
    // Leads from pixels back into the mask's coordinates and on to its store. With an area from
    // 10, 100 wide, and a source from 0, 50 wide, the factor is 0.5 and the shift -5: 10 goes to
    // 0, and 110 to 50.
    mask.toStore = Matrix{x, 0, 0, y, to.x - from.x * x, to.y - from.y * y} * toPixels.Inverse();
    look.mask = &mask;
  }
  // Even with nothing to paint, a layer that was begun has to be ended.
  if (!area.empty()) Paint(painter, look);
  if (layered) painter.EndLayer();
}

// ---- Touches

Node* Node::HitAt(Point own) {
  if (!visible_ || !touchable) return nullptr;
  // The point is in the node's own coordinates, as the clip is.
  if (extras_ && extras_->clip && !extras_->clip->Contains(own)) return nullptr;
  return HitContent(own);
}

Node* Node::HitContent(Point own) {
  return selfTouchable && content().Contains(own) ? this : nullptr;
}

// ---- Tree

void Node::RemoveFromParent() {
  if (parent_) parent_->Remove(Ref<Node>(this));
}

void Node::Dispose() {
  // The parent may hold the last reference.
  const Ref<Node> keep(this);
  RemoveFromParent();
  // Comes after the removal, so that listeners can still hear of it.
  UnlistenAll();
}

void Node::OnListened(base::Name type) {
  if (type != event::kFrame) return;
  // Remembered for later stages too: Tell reports the node to each one it is added to.
  hearsFrames_ = true;
  if (stage_) stage_->HearFrames(*this);
}

// ---- What data may name

namespace {

// blendName uses the blend as an index, so the order here must follow the values of the enum.
constexpr std::array<std::pair<Blend, const char*>, 5> kBlends = {{{Blend::Normal, "normal"},
                                                                   {Blend::None, "none"},
                                                                   {Blend::Screen, "screen"},
                                                                   {Blend::Add, "add"},
                                                                   {Blend::Erase, "erase"}}};

}  // namespace

std::string Node::blendName() const { return kBlends[static_cast<std::size_t>(blend_)].second; }

void Node::SetBlendName(const std::string& name) {
  // Stays so for an unknown name.
  blend_ = Blend::Normal;
  for (const auto& [blend, text] : kBlends) {
    if (name == text) blend_ = blend;
  }
}

base::Value Node::clipValue() const {
  const auto rect = clip();
  if (!rect) return nullptr;
  return base::Value::Record(
      {{"x", rect->x}, {"y", rect->y}, {"width", rect->width}, {"height", rect->height}});
}

void Node::SetClipValue(const base::Value& value) {
  // Whatever isn't a record takes the clip away. In a record, a missing number counts as 0, so one
  // without a width gives an empty clip, not none.
  if (!value.isRecord()) return SetClip(std::nullopt);
  const auto number = [&](const char* key) { return value[key].numberOr(0); };
  SetClip(Rect{number("x"), number("y"), number("width"), number("height")});
}

void Node::SetFilterValue(const base::Value& value) {
  const auto filter = value.hostAs<SharedFilter>();
  // A value that holds no filter clears the present one.
  SetFilter(filter ? filter->colours() : std::nullopt);
}

const base::PropertyTable& Node::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<Node>("node")
          .Number<&Node::x, &Node::SetX>("x")
          .Number<&Node::y, &Node::SetY>("y")
          .Number<&Node::width, &Node::SetWidth>("width")
          .Number<&Node::height, &Node::SetHeight>("height")
          .Number<&Node::scaleX, &Node::SetScaleX>("scaleX")
          .Number<&Node::scaleY, &Node::SetScaleY>("scaleY")
          .Number<&Node::alpha, &Node::SetAlpha>("alpha")
          .Number<&Node::rotation, &Node::SetRotation>("rotation")
          .Number<&Node::pivotX, &Node::SetPivotX>("pivotX")
          .Number<&Node::pivotY, &Node::SetPivotY>("pivotY")
          .Bool<&Node::visible, &Node::SetVisible>("visible")
          .Bool<&Node::touchable>("touchable")
          .Text<&Node::name>("name")
          .Text<&Node::blendName, &Node::SetBlendName>("blendMode")
          .Value<&Node::clipValue, &Node::SetClipValue>("clipRect")
          .Value<nullptr, &Node::SetFilterValue>("filter");
  return table;
}

const base::PropertyTable& Node::properties() const { return Properties(); }

}  // namespace platform::draw2d
