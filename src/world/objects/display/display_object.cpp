/*
 * Loads the model of an object in the world, puts it in its place and takes it down again. SetURL
 * drops the present body and asks the resource manager for another; OnModel hangs the answer under
 * bodyContainer, applies the look and ends in ParseResourcePlayOK, which starts the action that
 * was asked for meanwhile. Loads are filed under id, and an empty id also means that the object is
 * gone, so id must be set before SetURL. Release clears it, after which a model that still arrives
 * is handed back. Changes of place and scale only mark the shadow as dirty.
 */
#include "world/objects/display/display_object.h"

#include <algorithm>
#include <cmath>

#include "base/events/guarded.h"
#include "base/properties/properties_builder.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/view/view.h"
#include "world/world.h"

namespace world {

using base::MakeRef;
using base::Ref;

DisplayObject::DisplayObject(World& world)
    : EventSource(Removed::CalledOnceMore),
      world(world),
      pointer(MakeRef<Node>()),
      bodyContainer(MakeRef<Node>()),
      shadowContain(MakeRef<Node>()) {
  pointer->Add(bodyContainer);
  world.view->scene->Add(pointer);
  // The shadow's node hangs on the scene beside pointer, not under it, so it does not rise or turn
  // with the object; PlaceShadow sets its position.
  world.view->scene->Add(shadowContain);
}

DisplayObject::~DisplayObject() {
  pointer->RemoveFromParent();
  shadowContain->RemoveFromParent();
}

void DisplayObject::OnReleased() {
  if (valid()) Release(0);
}

const base::PropertyTable& DisplayObject::Properties() {
  // Built once, at the first call, on top of the table of EventSource. Place and scale are written
  // through the setters, so that shadow and height area follow; a single scale axis passes the
  // other two on unchanged. The rotations go straight to the node.
  static const base::PropertyTable table =
      base::PropertyTable::Of<DisplayObject>("DisplayObject", &EventSource::Properties())
          .Number<&DisplayObject::x, &DisplayObject::SetX>("x")
          .Number<&DisplayObject::y, &DisplayObject::SetY>("y")
          .Number<&DisplayObject::z, &DisplayObject::SetZ>("z")
          .Number<[](const DisplayObject& o) { return o.pointer->scaleX; },
                  [](DisplayObject& o, double v) { o.SetScale(v, o.scaleY(), o.scaleZ()); }>(
              "scaleX")
          .Number<[](const DisplayObject& o) { return o.pointer->scaleY; },
                  [](DisplayObject& o, double v) { o.SetScale(o.scaleX(), v, o.scaleZ()); }>(
              "scaleY")
          .Number<[](const DisplayObject& o) { return o.pointer->scaleZ; },
                  [](DisplayObject& o, double v) { o.SetScale(o.scaleX(), o.scaleY(), v); }>(
              "scaleZ")
          .Number<[](const DisplayObject& o) { return o.pointer->rotationX; },
                  [](DisplayObject& o, double v) { o.pointer->rotationX = float(v); }>("rotationX")
          .Number<[](const DisplayObject& o) { return o.pointer->rotationY; },
                  [](DisplayObject& o, double v) { o.pointer->rotationY = float(v); }>("rotationY")
          .Number<[](const DisplayObject& o) { return o.pointer->rotationZ; },
                  [](DisplayObject& o, double v) { o.pointer->rotationZ = float(v); }>("rotationZ")
          .Bool<&DisplayObject::visible, &DisplayObject::SetVisible>("visible")
          .Bool<&DisplayObject::pause>("pause")
          .Number<&DisplayObject::alpha, &DisplayObject::SetAlpha>("alpha")
          .Number<&DisplayObject::frameRate>("frameRate")
          .Number<&DisplayObject::boundScale>("boundScale")
          .Number<&DisplayObject::angle>("angle")
          .Number<&DisplayObject::currentFrame>("currentFrame")
          .Text<&DisplayObject::angleMode>("angleMode")
          .Text<&DisplayObject::action>("action")
          .Text<[](const DisplayObject& o) { return o.id; }>("id")
          // All who look alike share it, so no script may have it.
          .Value<&DisplayObject::totalData>("totalData", base::kData);
  return table;
}

base::Scope* DisplayObject::subscriptions() { return world.scene.subscriptions(); }

// ---- The model

const base::Value& DisplayObject::totalData() const {
  // None while there is no model, so fields can be looked up without asking for the role first.
  return role() ? role()->data : base::Value::None();
}

void DisplayObject::SetURL(const std::string& url, const Ref<base::Zip>& zip,
                           const std::string& baseURL) {
  // Thrown before anything is touched, so the present body stays when the address is empty.
  if (url.empty()) throw std::logic_error("val = null");
  constexpr double kKeep = 300;  // seconds
  // Must come before url_ is overwritten: RemoveBody tells by the old address whether a load is
  // still under way under this id.
  RemoveBody(kKeep);
  url_ = url;
  zip_ = zip;
  baseURL_ = baseURL;
  // The load may outlast the object. A weak reference does not keep it alive, and the answer is
  // dropped when it is gone.
  const base::Weak<DisplayObject> self(this);
  world.resources.Load({.id = id,
                        .url = url,
                        .zip = zip,
                        .baseURL = baseURL,
                        .ok =
                            [self](const Ref<ResourceData>& model) {
                              if (const auto object = self.Lock()) object->OnModel(model);
                            },
                        .error =
                            [self](const std::string& text) {
                              if (const auto object = self.Lock()) object->OnLoadError(text);
                            }});
}

void DisplayObject::OnLoadError(const std::string& text) {
  if (valid()) Dispatch(WorldEvent::LOAD_ERROR, text);
}

void DisplayObject::OnModel(const Ref<ResourceData>& model) {
  if (!valid()) {
    // Released while the model was on its way. No RemoveBody will follow for it, so it is given
    // back here.
    world.resources.Put(model->url);
    return;
  }
  // Set before all that follows, since role(), totalData() and animatorType() read from it.
  model_ = model;
  pointer->name = id;
  if (model->type == ANIMATION_PARTICLE) {
    const std::string mesh = totalData()["mesh"].textOr("");
    // A particle body has no meshes, so this flag cannot come from an animator as it does below.
    hasAnimation_ = true;
    particle_ = world.effects().Start(
        {.record = base::Value::Record({{"className", mesh.substr(0, mesh.find("//"))},
                                        {"isShowAll", isShowAll ? 1 : -1}}),
         .container = bodyContainer});
  } else {
    bodyList_ = model->Clone(world.tier.CouldPlay("ResourceHighEffect"), world.resources.shine);
    for (const Ref<Mesh>& mesh : bodyList_) {
      if (role()->playerScale != 1) mesh->SetScale(float(role()->playerScale));
      bodyContainer->Add(mesh);
    }
    hasAnimation_ = !bodyList_.empty() && bodyList_[0]->animator;
  }
  for (const base::Value& record : totalData()["particle"].items()) {
    world.effects().Start({.record = record, .container = pointer});
  }
  // The role's shadow width stands for the body's size: a shadowScale.x of 1.5 at scaleX 2 gives
  // 3.
  boundScale = role()->shadowScale.x * scaleX();
  ApplyLook();
  ParseResourcePlayOK();
}

void DisplayObject::ParseResourcePlayOK() {
  if (hasAnimation_) {
    // The qualified name passes by a subclass's PlayAction: this resumes what was asked for and is
    // no new order. The action's name is copied so that the view handed over does not look into
    // action_ itself.
    DisplayObject::PlayAction(std::string(action_),
                              {.angle = angle_,
                               .beginFrame = range_.begin == -1 ? -2 : range_.begin,
                               .force = true,
                               .times = range_.times,
                               .callback = animationCallback_,
                               .endFrame = range_.end});
  }
  // The values do not change, but the virtual setters run once more now that the model is there,
  // and the shadow is marked dirty. Snap then keeps the object from gliding to its place.
  SetX(x());
  SetY(y());
  SetZ(z());
  Snap();
  // Last, so that listeners find the model, its action and its place ready.
  Dispatch(WorldEvent::COMPLETE);
}

void DisplayObject::RemoveBody(double keepSeconds) {
  // With no model there is at most a load under way, and none of the state below belongs to a body
  // yet.
  if (!model_) {
    if (!url_.empty()) world.resources.DelLoad(id);
    return;
  }
  if (particle_) particle_->Release();
  particle_ = {};
  for (const Ref<Mesh>& mesh : bodyList_) mesh->RemoveFromParent();
  bodyList_.clear();
  // The callbacks of these loads hold a bare this and use bodyList_[0], so the loads are dropped
  // together with the body. Their keys are built from id, as in "m1_run", which therefore must
  // still be set.
  for (const std::string& name : loadAnimations_) world.resources.DelLoad(id + "_" + name);
  loadAnimations_.clear();
  // The next model plays on from here, to the end of its own action.
  range_.end = stopPlay_ ? range_.end - 1 : -1;
  // The record belongs to the model's role and must not be pointed to once the model is handed
  // back.
  record_ = nullptr;
  hasAnimation_ = false;
  // Made after the old role's settings; ApplyCartoon makes it anew for the next one.
  toonLook_.clear();
  // The address is copied out because the reference to the model ends with this line. From here on
  // role() is null.
  const std::string url = std::exchange(model_, {})->url;
  world.resources.Put(url, keepSeconds);
}

void DisplayObject::Release(double keepSeconds) {
  if (!valid()) return;
  // Holds the object until the end, in case a listener or a callback drops the last other
  // reference.
  const Ref<DisplayObject> keep(this);
  if (ring_) ring_->Release(0);
  ring_ = {};
  for (const Attached& attached : attached_) {
    if (attached.particle) attached.particle->Release();
  }
  // The nodes of the joints need not be given back one by one: they hang on pointer, which leaves
  // the scene below.
  attached_.clear();
  joints_.clear();
  SetHeightArea({});
  // Before id is cleared, since the loads are dropped by that key.
  RemoveBody(keepSeconds);
  shadow_ = {};
  shadowContain->RemoveFromParent();
  pointer->RemoveFromParent();
  // From here valid() is false. Listeners of RELEASE already see the object as gone, and a second
  // Release from one of them returns at once.
  id.clear();
  animationCallback_ = nullptr;
  Dispatch(WorldEvent::RELEASE);
}

void DisplayObject::LoadAnimation(const ActionRecord& action) {
  const std::string& name = action.name;
  // Without an address of its own the clip needs no load. A name stays in the list also after a
  // failure, so it is not asked for again until the body changes.
  if (action.url.empty() || std::ranges::count(loadAnimations_, name) > 0) return;
  loadAnimations_.push_back(name);
  const auto fail = [this, name](const std::string&) {
    Dispatch(WorldEvent::LOAD_ANIMATION_ERROE, name);
  };
  world.resources.Load({.id = id + "_" + name,
                        .url = url_,
                        .zip = zip_,
                        .baseURL = baseURL_,
                        .clips = action.url,
                        .resource = model_,
                        .ok = [this, name](const auto&) { OnAnimation(name); },
                        .error = fail});
}

// The action goes on as if its clip had been there from the first frame.
void DisplayObject::OnAnimation(const std::string& name) {
  platform::draw3d::Animator& animator = *bodyList_[0]->animator;
  if (!animator.clips->Has(name)) {
    base::ReportError("model", url_ + ": " + role()->Find(name)->url + " has no clip '" + name + "'");
  } else if (name == action_) {
    animator.Play(name);
    DisplayFrame(static_cast<int>(currentFrame_));
  }
  Dispatch(WorldEvent::LOAD_ANIMATION_OK, name);
}

std::optional<common::Box> DisplayObject::bound() const {
  if (!role()) return std::nullopt;
  if (animatorType() == ANIMATION_PARTICLE) {
    // An effect has no mesh to measure, so its box is the first none_area in the first frame of
    // "readySide", or none if that was not drawn.
    const ActionRecord* rest = role()->Find(ACTION_READYSIDE);
    const bool isDrawn = rest && !rest->frames.empty() && !rest->frames[0].none_area.empty();
    return isDrawn ? std::optional(rest->frames[0].none_area[0].box) : std::nullopt;
  }
  // A box given by the role goes before a measured one. Without either the result is none.
  if (role()->meshBound || bodyList_.empty()) return role()->meshBound;
  const auto bounds = bodyList_[0]->bounds();
  const auto center = bounds.center();
  const auto size = bounds.size();
  return common::Box{{center.x, center.y, center.z}, {size.x, size.y, size.z}};
}

bool DisplayObject::isInFrustum() const {
  // Also false for a particle body, which has no meshes.
  if (bodyList_.empty()) return false;
  const auto planes = world.view->camera()->Planes();
  return std::any_of(bodyList_.begin(), bodyList_.end(), [&](const Ref<Mesh>& mesh) {
    return platform::draw3d::Reaches(planes, mesh->WorldBounds());
  });
}

// ---- Its place; what is none leaves it where it was

void DisplayObject::SetX(double x) {
  if (!std::isfinite(x)) return;
  // place_ keeps the full double; the node gets only a float, so x() reads back exactly what was
  // set.
  place_.x = x;
  pointer->x = float(x);
  shadowDirty_ = true;
  // A valid ID means that heightArea_ is set. It stays relative, so the new place is added each
  // time: an offset of -50 at x 200 gives 150.
  if (heightAreaID_ >= 0) world.map.MoveHeightArea(heightAreaID_, x + heightArea_->x, z() + heightArea_->z);
}

void DisplayObject::SetY(double y) {
  if (!std::isfinite(y)) return;
  place_.y = y;
  pointer->y = float(y);
  shadowDirty_ = true;
}

void DisplayObject::SetZ(double z) {
  if (!std::isfinite(z)) return;
  place_.z = z;
  pointer->z = float(z);
  shadowDirty_ = true;
  if (heightAreaID_ >= 0) world.map.MoveHeightArea(heightAreaID_, x() + heightArea_->x, z + heightArea_->z);
}

void DisplayObject::Snap() {
  pointer->Snap();
  shadowContain->Snap();
}

void DisplayObject::SetScale(double x, double y, double z) {
  pointer->SetScale({float(x), float(y), float(z)});
  shadowDirty_ = true;
}

void DisplayObject::SetVisible(bool visible) {
  visible_ = visible;
  // visible_ keeps what was asked for, the nodes get that and not aside. An object shown while
  // aside stays hidden and appears with SetAside(false).
  pointer->visible = shadowContain->visible = this->visible();
}

void DisplayObject::SetAside(bool aside) {
  if (aside == isAside_) return;
  isAside_ = aside;
  SetVisible(visible_);
  if (aside) Dispatch(WorldEvent::SET_ASIDE);
}

void DisplayObject::SetHeightArea(const std::optional<GroundArea>& area) {
  // The old area goes first, so the object has at most one on the map.
  if (heightAreaID_ >= 0) world.map.DelHeightArea(heightAreaID_);
  heightAreaID_ = -1;
  heightArea_ = area;
  if (!area) return;
  // Only this copy is in world units: an area at 10 on an object at 100 is entered at 110, while
  // heightArea_ keeps the 10 for later moves.
  GroundArea placed = *area;
  placed.x += x();
  placed.z += z();
  heightAreaID_ = world.map.AddHeightArea(placed, Map::INVALID_HEIGHT);
}

void DisplayObject::TakeHeightArea(const base::Value& record) {
  const base::Value& area = record["heightArea"];
  // A record without an area leaves the present one as it is.
  if (!area.isRecord()) return;
  SetHeightArea(GroundArea{area["x"].toNumber(), area["z"].toNumber(), area["width"].toNumber(),
                           area["depth"].toNumber()});
}

}  // namespace world
