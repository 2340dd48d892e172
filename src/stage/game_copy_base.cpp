#include "stage/game_copy_base.h"

#include "camera/effects/camera_over_look.h"
#include "control/devices.h"
#include "core/ground.h"
#include "core/player/prop_pictures.h"
#include "device/device.h"
#include "protocol/fight_names.h"
#include "script/dy.h"
#include "world/objects/monster.h"
#include "writing/level/check.h"

namespace stage {

using base::MakeRef;
using base::Ref;
using base::Value;
using world::SceneObject;
using world::WorldEvent;

namespace {

// The server's own data over the level: placements are replaced by their ids, other lists whole.
void CombineFightObject(Value target, const Value& source) {
  for (const auto& [name, value] : source.entries()) {
    const std::string key(name);
    const Value& known = target[key];
    if (known.isRecord() && value.isRecord()) {
      CombineFightObject(known, value);
    } else if (key == "monster" && known.isList() && value.isList()) {
      Value list = known;
      const std::size_t count = list.size();
      for (const Value& item : value.items()) {
        std::size_t i = 0;
        while (i < count && !base::LooseEqual(list[i]["id"], item["id"])) ++i;
        if (i < count) {
          list.Set(i, item);
        } else {
          list.Push(item);
        }
      }
    } else {
      target.Set(key, value);
    }
  }
}

}  // namespace

GameCopyBase::GameCopyBase(StageDesk& desk, const Ref<world::Config>& level,
                           const world::FightOrder& order)
    : RunningStage(Removed::CalledOnceMore),
      world(desk.world),
      desk(desk),
      order(order),
      contain(MakeRef<Container>()),
      events(*this),
      placements(*this),
      configInfo_(level),
      config_(level->data) {
  const world::StageBrief& brief = order.brief;
  world.fight.SetFightConfig(brief.rules.fight);
  world.fight.SetBufferConfig(brief.rules.buffers);
  world.fight.SetSkillConfig(brief.rules.skills);
  if (level->format == world::Config::FORMAT_SCRIPT) {
    mainClass_ = level->data.hostAs<script::DY>();
    config_ = mainClass_->call("GetGameInfo");
    mainClass_->call("Init", {Ref<base::Host>(this)});
  }
  if (brief.changes.isRecord()) CombineFightObject(config_, brief.changes);
  TellSlips();
  skillAckFactor = brief.factors.skill;
  yuanZhuAckFactor = brief.factors.assist;
  wuShuangAckFactor = brief.factors.special;
  returnData_ = ReturnData(config_["returnData"], brief.asked);
  desk.game.ground.device.layers.stelvoContain->AddAt(contain, 0);
  std::string text = brief.title;
  if (text.empty() && world.text) text = world.text("LOADING");
  titleCard_.Show(desk.game, desk.picture, text, brief.stamina);
  TongJi(100);
  TongJi(101);
  Load();
}

GameCopyBase::~GameCopyBase() = default;

// A level of another server is played as far as it goes: who wrote it finds the rest in the log.
void GameCopyBase::TellSlips() const {
  constexpr int kMost = 100;
  int told = 0;
  writing::CheckLevel(config_, {}, [&](const base::Spot& spot, const std::string& slip) {
    if (++told <= kMost) world.Trace("level " + order.level + ": " + spot.text() + ": " + slip);
  });
}

std::string GameCopyBase::heroID() const { return hero_ ? hero_->id : "hero"; }

std::string GameCopyBase::ResourceOf(const Value& attri) const {
  const std::string url = attri["url"].textOr("");
  if (attri["input"].text() == "GameUserAiInput" && url.find('/') == url.npos) {
    return world::SceneManager::GetResourcePath(world::SceneManager::OBJECTTYPE_ROLE, url);
  }
  return configInfo_->GetResourceURL(url);
}

std::optional<world::Vector> GameCopyBase::WayOn() const {
  if (!hero_ || !initOk() || isOver_ || isInScript() || isOpposed()) return {};
  return hero_->NextArea();
}

// What the AI doesn't look at, such as a barrel that rolls past, holds nobody up.
bool GameCopyBase::isOpposed() const {
  bool opposed = false;
  world.scene.Each([&](world::DisplayObject& object) {
    const SceneObject* other = object.AsSceneObject();
    opposed = other && other->aiValid && control::IsEnemy(*hero_, *other);
    return !opposed;
  });
  return opposed;
}

// ---- The end

void GameCopyBase::GameOver(bool won, const Value& record) {
  if (isOver_ || released_) return;
  if (!initOk() || isInScript()) {
    if (!earlyOutcome_) earlyOutcome_.emplace(won, record);
    return;
  }
  isOver_ = true;
  win = won;
  if (record.isRecord()) overType = record["overType"].toInt();
  const Ref<GameCopyBase> keep(this);
  events.Fire(won ? protocol::kEventWin : protocol::kEventFailed, "");
  returnData_.Fill(ReturnData::kEnd, *this);
  if (hero_) hero_->SetHongxue(0);  // nothing threatens him any more
  OnGameOver(record);
  Dispatch(won ? WorldEvent::GAME_WIN : WorldEvent::GAME_FAILED, record);
}

void GameCopyBase::TellEarlyOutcome() {
  if (const auto outcome = std::exchange(earlyOutcome_, {})) {
    GameOver(outcome->first, outcome->second);
  }
}

void GameCopyBase::OnGameOver(const Value&) {
  desk.game.PlaySound(win ? "world_sound_win" : "world_sound_failed");
}

Value GameCopyBase::GetFightResult() {
  const auto count = [](const std::map<std::string, int>& counts) {
    Value record = Value::Record();
    for (const auto& [id, times] : counts) record.Set(id, times);
    return record;
  };
  Value result = Value::Record({{"win", win ? 1 : 0},
                                {"time", std::floor(world.scene.GetTimer() - startTime_)},
                                {"maxComboHit", maxComboHit_}});
  result.Set("monsterCensusObj", Value::Record({{"monster", count(tallies.monsters)},
                                                {"prop", count(tallies.props)}}));
  if (returnData_.data().isRecord()) result.Set("returnData", returnData_.data());
  if (!hero_) return result;
  const auto died = tallies.dieTimes.find(hero_->id);
  const std::pair<const char*, Value> heros[] = {
      {"hitedTimes", hero_->hitedTimes},
      {"dieTime", died == tallies.dieTimes.end() ? 0 : died->second},
      {"skillTimes", hero_->skillTimes()},
      {"yuanZhuTimes", hero_->yuanZhuTimes()},
      {"wuShuangTimes", hero_->wuShuangTimes()},
      {"masterLife", hero_->life()},
      {"masterMaxLife", hero_->maxLife()},
      {"score", std::floor(hero_->score())},
      {"headPic", hero_->headPic}};
  for (const auto& [key, value] : heros) result.Set(key, value);
  return result;
}

void GameCopyBase::Release() {
  if (std::exchange(released_, true)) return;
  const Ref<GameCopyBase> keep(this);
  loading_.Leave();
  world.watchdog.Stop();
  if (isScreened_) desk.game.HidePct();
  if (isInScript() && desk.StopScript) desk.StopScript();
  scriptID_.reset();
  scriptsToCome_.clear();
  titleCard_.Remove();
  scope_.Cancel();
  swing_ = {};
  desk.mind.Stop();
  if (desk.closeComments) desk.closeComments();
  placements.Release();
  for (const auto& object : monsterCache_) object->Release(0);
  monsterCache_.clear();
  ReleaseUI();
  if (hero_ && hero_->valid()) {
    if (world.scene.GetObject(hero_->id) == hero_.get()) {
      world.scene.RemoveObject(std::string(hero_->id));
    } else {
      hero_->Release(0);
    }
  }
  hero_ = {};
  events.Clear();
  world.map.Release();
  world.view->surfaceColor = 0;
  contain->Dispose();
  actions_.clear();
  if (const auto script = std::exchange(mainClass_, {})) script->callIfThere("Release");
  configInfo_->data = {};  // a script holds its stage
  UnlistenAll();
}

// ---- Controls and cut-scenes

Ref<control::InputBase> GameCopyBase::GetInput(const std::string& name) {
  core::Ground& ground = desk.game.ground;
  control::Desk hand{.app = ground.app,
                     .layers = ground.device.layers,
                     .equipment = ground.device.equipment,
                     .extensions = ground.extensions,
                     .picture = desk.picture,
                     .hud = contain,
                     .order = order,
                     .level = config_,
                     .caption = desk.caption,
                     .text = world.text,
                     .countDown = desk.countDown};
  hand.GivePhpAsk = [this](int type) {
    if (desk.ask) desk.ask(type, Value::Record(), {});
  };
  hand.GetPropTexture = [&props = desk.game.props](const std::string& prop, auto answer) {
    props.GetPropTexture(prop, [answer](const core::PropPicture& picture) {
      answer(picture.texture);
    });
  };
  const auto mode =
      order.brief.look.floatingStick ? control::Joystick::MODE_FLOAT : control::Joystick::MODE_FIX;
  const auto controls = control::MakeDevice(name, std::move(hand), mode);
  controls->SetVisible(contain->visible());  // they come with the rest of the screen
  return controls;
}

void GameCopyBase::ShowUI() {
  if (hero_) {
    if (const auto device = hero_->input().as<control::InputBase>()) device->SetVisible(true);
  }
  desk.game.ground.device.layers.stelvoLayer0->SetVisible(true);
  contain->SetVisible(true);
}

void GameCopyBase::HideUI() {
  if (hero_) {
    if (const auto device = hero_->input().as<control::InputBase>()) device->SetVisible(false);
  }
  desk.game.ground.device.layers.stelvoLayer0->SetVisible(false);
  contain->SetVisible(false);
}

void GameCopyBase::HideGameObj(bool hide) {
  hidesObjects_ = hide;
  for (const auto& data : placements.all()) {
    if (data->displayObj) data->displayObj->SetVisible(!hide);
  }
  if (hero_) hero_->SetVisible(!hide);
}

bool GameCopyBase::PlayScript(const std::string& url, const std::string& id) {
  if (isInScript()) {
    scriptsToCome_.emplace_back(url, id);
    return true;
  }
  const auto over = [self = base::Weak<GameCopyBase>(this)] {
    if (const auto stage = self.Lock()) stage->OnScriptOver();
  };
  const bool canSkip = !order.brief.isFirstFight;
  const bool plays = desk.PlayScript && desk.PlayScript(url, canSkip, over);
  scriptID_ = id;
  if (plays) {
    desk.mind.Stop();
    HideUI();
    if (world.StopMusic) world.StopMusic();
  } else {  // the level goes on as after a film
    world.delay.DelayCall(1, over);
  }
  world.scene.Dispatch(WorldEvent::SCRIPT_START, Value::Record({{"id", id}}));
  Happen(WorldEvent::SCRIPT_START, protocol::kEventPlayScript, "", {{"scriptID", id}});
  return plays;
}

void GameCopyBase::OnScriptOver() {
  if (released_) return;
  const std::string id = std::exchange(scriptID_, {}).value_or("");
  world.scene.Dispatch(WorldEvent::SCRIPT_OVER, Value::Record({{"id", id}}));
  Happen(WorldEvent::SCRIPT_OVER, protocol::kEventPlayScriptOver, "", {{"scriptID", id}});
  while (!isInScript() && !scriptsToCome_.empty()) {
    const auto [url, next] = scriptsToCome_.front();
    scriptsToCome_.erase(scriptsToCome_.begin());
    PlayScript(url, next);
  }
  if (isInScript()) return;
  if (world.PlayMusic) world.PlayMusic("");  // goes on where it was stopped
  if (const auto& camera = world.scene.camera()) {
    world.view->SetCamera(Ref<platform::draw3d::Camera>(&camera->camera3D()));
  }
  if (initOk()) {
    desk.mind.Continue();
    ShowUI();
  }
  if (std::exchange(gameReadyWaitStory_, false)) Dispatch(WorldEvent::GAME_READY);
  TellEarlyOutcome();
}

}  // namespace stage
