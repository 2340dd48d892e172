/*
 * Plays one game of the whole program from a seed: perhaps home first, then a storm, then home
 * again and into the bag. Play sets the strength of the weather, and Rage mixes frames with what
 * fingers, keys and chat do by chance. Time passes through Step, which hands out the answers, lets
 * the palm rest, runs a frame and measures it. The way home is a loop of looking and trying,
 * GoHome with TryToGoHome, and it returns a text that says what went wrong, empty for success. An
 * excess of time or memory is kept until the end and outweighs that text.
 */
#include "tests/journey/storm/storm.h"

#include <fmt/format.h>
#include <malloc.h>

#include <ctime>
#include <filesystem>

#include "base/codec/json.h"
#include "core/mvc/facade.h"
#include "core/overlay/loading_tip.h"
#include "core/states/state_records.h"
#include "social/chat/chat.h"
#include "social/chat/stream_words.h"
#include "tests/journey/storm/odd_server.h"
#include "tests/journey/storm/spoil.h"
#include "tests/support/hub_button.h"
#include "ui/panels/sl_control_module.h"
#include "ui/widgets/base/rect_value.h"

namespace storm {

using base::Value;

namespace {

constexpr double kWidth = 1136, kHeight = 640;
// Fingers beside those that tap and drag.
constexpr int kThumbs[] = {2, 3}, kPalm = 4;
constexpr int kScreens[] = {core::STATE_HOUSE,    core::STATE_MAP,      core::STATE_SHOP,
                            core::STATE_CHARROOM, core::STATE_ROLE,     core::STATE_GAMESET,
                            core::STAGE_BAG,      core::STATE_MAIL,     core::STATE_GANG,
                            core::STATE_GROW,     core::STATE_WEB,      core::STATE_DAYMISSION,
                            core::STATE_MOVIE,    core::STATE_ROLEATLAS};
// Every panel and box is closed by one of these.
constexpr const char* kWaysOut[] = {"btn_y",  "btn_close", "stelvo_closeBut", "btn_r", "withdraw",
                                    "quxiao", "close"};

// A key that stands on several panels is listed as often, and so is chosen more often by
// TapSomething.
void GatherKeys(const Value& tree, std::vector<std::string>& keys) {
  if (tree["key"].isText()) keys.push_back(tree["key"].toText());
  for (const Value& part : tree.items()) GatherKeys(part, keys);
}

}  // namespace

Storm::Storm(std::uint64_t seed) : chance_(seed) {
  const auto between = [&](base::Time& time, RoadHouse::Http net) {
    auto weather = std::make_unique<BadWeather>(time, std::move(net), seed);
    // The player's program will own the weather; this pointer is good only as long as player_
    // lives.
    weather_ = weather.get();
    return weather;
  };
  player_ = std::make_unique<RoadPlayer>(R"({"0":{"guideRemember":{"first":1}}})",
                                         platform::app::Size{kWidth, kHeight},
                                         RoadHouse{.between = between});
  if (seed % 2) player_->http->onReply = AnswerOddly;  // the server, whatever the weather
  // Looks up tell at each call, so that one set after the constructor, as main does, is heard too.
  weather_->tell = [this](const std::string& what) { tell(what); };
  weather_->addOrders = [this](Value& reply, base::Random& chance) { AddOrders(reply, chance); };
  const auto folder = std::filesystem::path(player_->content) / "res/cfg";
  std::vector<std::string> files;
  for (const auto& file : std::filesystem::directory_iterator(folder)) files.push_back(file.path());
  // A directory is listed in no certain order. Unsorted, the same seed could choose other panels
  // and names on another machine.
  std::sort(files.begin(), files.end());
  for (const std::string& file : files) {
    std::ifstream stream(file);
    const Value panel = base::ParseJson(std::string(std::istreambuf_iterator<char>(stream), {}));
    if (!panel["childConfig"].isList()) continue;
    panels_.push_back(panel);
    GatherKeys(panel, names_);
  }
}

// All that came is handed out first: only then time passes.
void Storm::Step(int frames) {
  platform::app::Driver& driver = player_->driver;
  for (; frames > 0; --frames) {
    // An answer may lead to another call at once, so this goes on until Deliver has nothing left
    // to hand out.
    do {
      driver.time.workers.Settle();
      player_->http->AwaitAnswers(driver, player_->wake, player_->server);
    } while (weather_->Deliver());
    if (palm_) RestPalm();
    driver.Step();
    Measure();
  }
}

// One frame of a busy machine may take long, but not by its own work.
void Storm::Measure() {
  constexpr double kLongestFrame = 2;         // seconds of the processor
  constexpr std::size_t kMost = 1500u << 20;  // bytes
  // The clock counts the work of this thread alone, so waiting for answers or for a busy machine
  // doesn't count.
  timespec now{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
  const double seconds = double(now.tv_sec) + double(now.tv_nsec) / 1e9;
  // The first frame has nothing before it: seconds_ begins at 1e9, which makes the difference far
  // below zero and keeps it under the limit.
  const double took = seconds - std::exchange(seconds_, seconds);
  // Blocks in use on the heap, and those that malloc has mapped on their own.
  const std::size_t memory = mallinfo2().uordblks + mallinfo2().hblkhd;
  if (took > kLongestFrame) excess_ = fmt::format("a frame took {:.1f} s", took);
  if (memory > kMost) excess_ = fmt::format("it took {} MB", memory >> 20);
}

std::string Storm::Play() {
  constexpr double kStrengths[] = {0.03, 0.1, 0.3, 0.8};
  constexpr int kSecond = 30;
  const double strength = OneOf(kStrengths, chance_);
  // Two games of three come home in fair weather first; the others meet the storm while the
  // program starts.
  if (chance_.below(3) > 0) {
    if (const std::string why = GoHome(); !why.empty()) return "before the storm: " + why;
  }
  tell(fmt::format("a storm of {}", strength));
  weather_->strength = strength;
  if (chance_.below(3) == 0) palm_ = chance_.next() * kHeight;
  // From 10 to 29 times 30, so 300 to 870 rounds.
  Rage((10 + chance_.below(20)) * kSecond);
  tell("the sun comes out");
  weather_->strength = 0;
  // PressKey may have left the window in another size or minimised, and a thumb may still be down.
  // All this is undone before the way home; only the palm stays.
  player_->driver.Resize({kWidth, kHeight});
  player_->driver.app.lifecycle.SetMinimised(false);
  LiftThumbs();
  const std::string why = LookIntoTheBag();
  return excess_.empty() ? why : excess_;
}

// ---- The storm

void Storm::Rage(int frames) {
  // Rounds, not frames: Drag and LookAway take steps of their own, so a storm may last longer than
  // this number.
  for (; frames > 0; --frames) {
    Step();
    if (chance_.below(4) == 0) Act();
    if (chance_.below(10) == 0) Speak();
  }
}

void Storm::Act() {
  struct Kind {
    int share;
    void (Storm::*act)();
  };
  constexpr Kind kKinds[] = {{60, &Storm::TapSomething}, {15, &Storm::Drag},
                             {30, &Storm::UseThumbs},    {2, &Storm::LookAway},
                             {20, &Storm::PressKey},     {20, &Storm::Open}};
  // 147 is the sum of the shares above and must change with them. A draw of 80 passes the taps (20
  // left) and the drags (5 left) and ends at the thumbs.
  int at = chance_.below(147);
  for (const Kind& kind : kKinds) {
    if ((at -= kind.share) < 0) return (this->*kind.act)();
  }
}

void Storm::TapSomething() {
  platform::app::SurfacePoint at = Anywhere();
  const auto found = player_->driver.Find(OneOf(names_, chance_));
  // Even a name that is on the screen is hit only half the time; otherwise the tap goes to the
  // point drawn above.
  if (!found.empty() && chance_.below(2) == 0) {
    const auto& area = OneOf(found, chance_).area;
    at = {area.x + area.width / 2, area.y + area.height / 2};
  }
  player_->driver.Tap(at);
}

platform::app::SurfacePoint Storm::Anywhere() {
  // The range stays 1136 by 640, also while PressKey has given the window another size.
  const double x = chance_.next() * kWidth;
  return {x, chance_.next() * kHeight};
}

void Storm::Drag() {
  platform::app::Driver& driver = player_->driver;
  // Finger 0 or 1, so that a drag doesn't get mixed up with a thumb (2, 3) or the palm (4) that is
  // down at the same time.
  const int finger = chance_.below(2);
  driver.Press(Anywhere(), finger);
  for (int moves = chance_.below(5); moves > 0; --moves) {
    Step();
    driver.Move(Anywhere(), finger);
  }
  driver.Release(Anywhere(), finger);
}

// They come and go, whatever the other fingers do.
void Storm::UseThumbs() {
  platform::app::Driver& driver = player_->driver;
  const int thumb = OneOf(kThumbs, chance_);
  // Whether a thumb is down is asked of the program, not remembered here, because LookAway cancels
  // all pointers at once.
  if (!driver.app.pointers.down(thumb)) return driver.Press(Anywhere(), thumb);
  chance_.below(2) == 0 ? driver.Move(Anywhere(), thumb) : driver.Release(Anywhere(), thumb);
}

// It trembles at the edge; after a call it lies there again.
void Storm::RestPalm() {
  platform::app::Driver& driver = player_->driver;
  const platform::app::SurfacePoint at{chance_.next() * 5, *palm_};
  // Step calls this before each frame, so a palm that was cancelled is pressed again with the next
  // one.
  driver.app.pointers.down(kPalm) ? driver.Move(at, kPalm) : driver.Press(at, kPalm);
}

void Storm::LiftThumbs() {
  // Nothing else lets go of a thumb once the storm is over, and the bag is to be flicked with one
  // finger.
  for (const int thumb : kThumbs) player_->driver.Release(Anywhere(), thumb);
}

// A call, or another window: the fingers are gone with the focus.
void Storm::LookAway() {
  platform::app::Application& app = player_->driver.app;
  app.pointers.CancelAll();
  app.lifecycle.SetFocus(false);
  // Up to 29 frames without the focus, or none at all.
  Step(chance_.below(30));
  app.lifecycle.SetFocus(true);
}

void Storm::PressKey() {
  platform::app::Driver& driver = player_->driver;
  switch (chance_.below(8)) {
    case 0:
      return driver.Type(Odd({}, chance_).toText());
    case 1:
      // Turns it round: an active program is minimised, one that isn't active comes back.
      return driver.app.lifecycle.SetMinimised(driver.app.lifecycle.active());
    case 2:
      return driver.Resize({800 + chance_.next() * 1200, 480 + chance_.next() * 800});
    case 3:
      return driver.Key(platform::app::key::kEnter);
    case 4:
      return driver.Key('A' + chance_.below(26));
    default:
      // The draws 5, 6 and 7 end here, so the back key comes three times in eight.
      return driver.Key(platform::app::key::kEscape);
  }
}

// A screen to which a card, a panel or a message may lead; a fight; or out.
void Storm::Open() {
  core::GameManager& game = player_->program.game;
  if (!game.session.isLogin) return;
  if (chance_.below(20) == 0) return game.RestartGame();
  // The first draw restarts one time in 20. Of the rest, 19 in 20 open a screen, which leaves a
  // fight for fewer than 5 in 100.
  if (chance_.below(20) > 0) return game.SetState(OneOf(kScreens, chance_));
  const std::string level = "level" + std::to_string(1 + chance_.below(6));
  const Value upload = Value::Record({{"roleid", "role0"},
                                      {"propAddArr", Value::List()},
                                      {"gameType", 0},
                                      {"gr_id", "0"},
                                      {"in_id", "0"}});
  const Value local = Value::Record({{"gameId", level}, {"gameType", 0}, {"msg", level}});
  game.facade.DispatchEvent(
      core::ModuleConfige::game, core::ConstGame::cmdGame,
      Value::Record({{"type", core::ConstGame::cmdStartGame},
                     {"request", Value::Record({{"upload", upload}, {"local", local}})}}));
}

void Storm::Speak() {
  // The number is a multiple of four, and at most (2^30 - 1) * 4, which still fits into 32 bits.
  protocol::Frame frame{.packageID = static_cast<std::uint32_t>(chance_.below(1 << 30)) * 4u,
                        .seconds = chance_.below(1 << 30),
                        .code = static_cast<std::uint32_t>(chance_.below(82)),
                        .payload = base::MakeRef<base::Bytes>()};
  for (int fields = chance_.below(16); fields > 0; --fields) {
    const Value field = Odd({}, chance_);
    field.isNumber() ? frame.payload->WriteF32(static_cast<float>(field.toNumber()))
                     : protocol::WriteText(*frame.payload, field.toText());
  }
  // Writing has left the position at the end; the reader must start at the front.
  frame.payload->SetPosition(0);
  // This goes straight to the chat's stream, past the weather. What can't be read as an event is
  // dropped.
  if (const auto event = social::ReadEvent(frame)) {
    player_->program.social.chat.stream.Dispatch(*event);
  }
}

// Messages and panels, as a server may order them, and changes of the player's record.
void Storm::AddOrders(Value& reply, base::Random& chance) {
  const auto json = [](const Value& value) { return base::WriteJson(value).value(); };
  // The draws come from the chance that the weather passes in, not from chance_, so that orders
  // don't shift what the fingers do next. Spoiled works on a clone, which leaves panels_ as it was
  // read.
  const Value panel = Spoiled(OneOf(panels_, chance), chance);
  const Value items = panel["childConfig"];
  Value act = Value::List(), update = Value::List();
  switch (chance.below(6)) {
    case 0:
      act.Push("msg|" + Odd({}, chance).toText());
      break;
    case 1: {
      Value message = Value::Record({{"info", "消息"},
                                     {"btns", Value::List({Value::Record({{"name", "好"}})})},
                                     {"otherDisplay", items}});
      act.Push("msgex|" + json(chance.below(2) == 0 ? message : Spoiled(message, chance)));
      break;
    }
    case 2:
    case 3: {
      // Spoiling may have put something else in place of the whole panel, and only a record can
      // take a name. With just three names, later panels often meet one of the same name.
      if (panel.isRecord())
        Value(panel).Set("moduleName", "storm" + std::to_string(chance.below(3)));
      act.Push("crateUI|" + json(panel));
      break;
    }
    case 4:
      act.Push(chance.below(2) == 0 ? "relogin|" : "reloginNoTip|");
      break;
    default: {
      const Value record = player_->Own("all");
      for (int changes = 1 + chance.below(3); changes > 0 && record.size() > 0; --changes) {
        // Builds the form that OddUpdate splits at its second bar: a key of the record, a bar, the
        // steps below it joined by dots, a bar, the JSON. The keys a, b and c give "a|b.c|" and
        // then the value.
        std::string path = OneOf(record.keys(), chance) + "|";
        Value part = record[path.substr(0, path.size() - 1)];
        for (int steps = 1 + chance.below(3); steps > 0 && part.isRecord() && part.size() > 0;
             --steps) {
          const std::string key = OneOf(part.keys(), chance);
          path += (path.back() == '|' ? "" : ".") + key;
          part = Value(part[key]);
        }
        update.Push(path + "|" + json(Odd(record, chance)));
      }
    }
  }
  // Both are set even when empty, and replace what the reply held under these names.
  reply.Set("act", act);
  reply.Set("update", update);
}

// ---- The way home

bool Storm::isHome() const {
  const Program& program = player_->program;
  // The state alone isn't enough: a panel, a module, the loading tip or the tutorial may still lie
  // over the house.
  return program.game.facade.curState() == core::STATE_HOUSE && !program.game.facade.hasBase() &&
         !program.game.loadingTip.isShow() && !program.maker.control.IsModuleRun() &&
         !program.game.slots.guide.isShown() && player_->Shows("MORE_BTN");
}

std::string Storm::GoHome() {
  constexpr int kMostAttempts = 200, kBetween = 20;
  std::string last;
  for (int attempt = 0; attempt < kMostAttempts; ++attempt) {
    // Frames come before the look, so that the last attempt can take effect. All in all he has 200
    // times 20, or 4000 frames.
    Step(kBetween);
    if (isHome()) return "";
    last = TryToGoHome(attempt);
    tell(last);
  }
  player_->Save("stuck");
  std::string above;
  for (const std::string& name : player_->program.game.facade.curBaseUiList()) above += " " + name;
  return fmt::format("stuck in the state {}, below{}; at last he tried {}",
                     player_->program.game.facade.curState(), above, last);
}

// The middle of what lies on top of others of its name.
bool Storm::TapTop(std::string_view name) {
  const auto at = player_->where.Front(name);
  if (at) player_->driver.Tap(*at);
  return at.has_value();
}

// What was spoiled may have begun the tutorial anew, and under its veil nothing else takes a tap.
bool Storm::FollowTheLight() {
  core::GameManager& game = player_->program.game;
  if (!game.slots.guide.isShown()) return false;
  const Value step = game.facade.GetStateItem(game.facade.curState())->guideCfg;
  // Each target with a readable area is tapped in its middle. The result says only that the
  // tutorial is shown, so TryToGoHome tries nothing else in that turn.
  for (const Value& target : step["list"].items()) {
    const auto area = ui::RectOf(target["rect"]);
    if (area) player_->driver.Tap({area->center().x, area->center().y});
  }
  return true;
}

std::string Storm::LookIntoTheBag() {
  constexpr int kMostAttempts = 5;  // the server may open a panel over it
  for (int attempt = 0; attempt < kMostAttempts; ++attempt) {
    // Each attempt begins at the hub, because the button of the bag is there; this also leads out
    // of a bag that didn't move.
    if (const std::string why = GoHome(); !why.empty()) return why;
    if (FlickTheBag()) return "";
    tell("the list of the bag did not move");
  }
  player_->Save("stuck");
  return "one finger can't flick the list of the bag";
}

bool Storm::FlickTheBag() {
  constexpr int kOpens = 120, kWay = 80;
  platform::app::Driver& driver = player_->driver;
  const auto cell = [this] { return player_->where.Cell(0); };
  const auto button = HubButton(player_->program.game, hub::SfConfig::BAG_BTN);
  if (!button) return false;
  driver.Tap(*button);
  // Waits for the first cell, at most 120 frames. Then 20 more pass and the cell is looked up
  // anew, as it may have moved or gone.
  for (int frames = 0; frames < kOpens && !cell(); ++frames) Step();
  Step(20);
  const auto from = cell();
  if (!from) return false;
  driver.Press(*from);
  // Five moves, at 0, 20, 40, 60 and 80 below the start, each with a frame of its own so that the
  // list can follow.
  for (int way = 0; way <= kWay; way += 20) {
    driver.Move({from->x, from->y + way});
    Step();
  }
  // Measured while the finger is still down, before the list can spring back.
  const auto to = cell();
  driver.Release({from->x, from->y + kWay});
  Step(20);
  return to && to->y > from->y && player_->program.game.facade.curState() == core::STAGE_BAG;
}

std::string Storm::TryToGoHome(int attempt) {
  const int state = player_->program.game.facade.curState();
  if (FollowTheLight()) return fmt::format("the tutorial's light in {}", state);
  // The attempts 2, 5, 8 and so on use the back key, so that a button that is there but leads
  // nowhere can't hold him for good.
  if (attempt % 3 == 2) {
    player_->driver.Key(platform::app::key::kEscape);
    return fmt::format("the back key in {}", state);
  }
  const auto message = player_->program.game.facade.GetStateItem<core::StateMsgBox>().msgItem;
  // The first name that is found wins, so the order of kWaysOut counts. One tap is enough for a
  // turn: GoHome lets frames pass and looks again before the next.
  for (const char* name : kWaysOut) {
    if (TapTop(name)) {
      return fmt::format("{} in {}, message {:.100}", name, state, message ? message->info : "");
    }
  }
  if (TapTop("快速开始1")) return "quick start";
  player_->TapAnywhere();
  return fmt::format("a tap in {}", state);
}

}  // namespace storm
