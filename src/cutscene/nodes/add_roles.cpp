// Figures come, or are placed anew. One of the stage's own fighters plays himself.
#include "base/text/safe_path.h"
#include "cutscene/actions.h"
#include "cutscene/guide_action_use_manager.h"
#include "cutscene/reading.h"

namespace cutscene {
namespace {

using world::SceneObject, world::WorldEvent;

class AddRoleModel : public StepOf<writing::AddRole> {
 public:
  using StepOf::StepOf;
  void parse(const Value& entry) override {
    StepOf::parse(entry);
    pos_ = PlaceOf(pos);
    scale_ = NumbersOf(scale, 1);
  }
  void dispose() override {
    film.time->removeGap(patience_);
    waits_.Clear();
  }

 protected:
  virtual Vector Place() { return pos_; }
  // Where the model lies; "" for a name that can be no folder.
  virtual std::string Model() const {
    const auto name = base::SafeName(sourceName);
    return name ? world::SceneManager::GetResourcePath(world::SceneManager::OBJECTTYPE_ROLE, *name)
                : "";
  }
  Vector pos_;

 private:
  void Start() override {
    isRun = false;
    place_ = Place();
    if (SceneObject* known = film.cast.Find(roleID)) return Put(*known);
    const std::string model = Model();
    if (model.empty()) return Fail("错误" + sourceName);
    patience_ = film.time->addDelay(GuideActionUseManager::ROLE_LOAD_TIME,
                                    {this, [this] { Fail("延时"); }});
    const Ref<SceneObject> role = film.cast.Make(roleID);
    waits_.Own(role->Listen(WorldEvent::COMPLETE, {this, [this, role = role.get()](base::Event&) {
                                                     role->SetLightPicker(true);
                                                     role->SetLightShadows(true);
                                                     Put(*role);
                                                   }}));
    // The world has told why.
    waits_.Own(role->Listen(WorldEvent::LOAD_ERROR,
                            {this, [this](base::Event&) { film.actionUseCompleteFun(); }}));
    role->SetURL(model);
  }
  void Fail(const std::string& why) { film.pushErrorMessage("剧情加载人物" + roleID + why); }

  void Put(SceneObject& role) {
    film.time->removeGap(patience_);
    waits_.Clear();
    if (film.world.tier.CouldPlay("MasterCartoon")) role.SetCartoon(true);
    role.SetUseShadow(useShadow.value_or(SceneObject::kAutomatic));
    role.ignoreMapHeight = true;
    role.SetPosition(place_);
    role.SetVisible(visable);
    role.SetScale(scale_.x, scale_.y, scale_.z);
    role.PlayAction(SceneObject::ACTION_READYSIDE, {.angle = roate, .force = true});
    role.Snap();
    CompleteSoon();
  }

  Vector scale_, place_;
  int patience_ = 0;
  base::Scope waits_;
};

// Beside the hero, where he stood when the list was read.
class GuideGedouAddRoleRelativeGameLeadModel : public AddRoleModel {
 public:
  using AddRoleModel::AddRoleModel;
  void parse(const Value& entry) override {
    AddRoleModel::parse(entry);
    pos_ = pos_ + film.HeroPlace();
  }
};

// Beside the hero as he stands now, or so far from an edge of the screen.
class GuideGedouAddRoleRelativeScreenModel : public AddRoleModel {
 public:
  using AddRoleModel::AddRoleModel;

 private:
  enum { NOMAL = 0, LOCAL_LEFT = 1, LOCAL_RIGHT = 2 };
  Vector Place() override {
    const Vector place = film.HeroPlace() + pos_;
    if (localType == NOMAL) return place;
    const double edge = localType == LOCAL_RIGHT ? film.world.view->area().width : 0;
    return {film.WorldX(edge + pos_.x), place.y, place.z};
  }
};

// A second one of the hero.
class GuideAddHeroFromGameAbsoluteModel : public AddRoleModel {
 public:
  using AddRoleModel::AddRoleModel;

 private:
  std::string Model() const override {
    const auto hero = film.world.master.Lock();
    return hero ? hero->url() : "";
  }
};

constexpr ActionRow kAddRoleActions[] = {
    {"addRoleAbsolute", Make<AddRoleModel>},
    {"addRoleRelativeHero", Make<GuideGedouAddRoleRelativeGameLeadModel>},
    {"addRoleRelativeScreen", Make<GuideGedouAddRoleRelativeScreenModel>},
    {"addHeroFromGameAbsolute", Make<GuideAddHeroFromGameAbsoluteModel>},
};

}  // namespace

ActionTable AddRoleActions() { return kAddRoleActions; }

}  // namespace cutscene
