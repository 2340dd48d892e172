// A full log with five faces a line: one more line, another tab, a finger that drags it. The chat,
// the letter box and a conversation, drawn to their last pixel. Sixty comments and three captions
// on their way over a fight.
#include "base/codec/json.h"
#include "bench/support/allocations.h"
#include "core/module_parts.h"
#include "core/names.h"
#include "core/patterns/base_ui.h"
#include "device/device.h"
#include "protocol/chat.h"
#include "social/social.h"
#include "stage/main_world_fun.h"
#include "tests/support/whole_game.h"

namespace {

using base::Value;
using social::ChatRoomRecord;

// Opens the social screens of a complete game and times work on them: new lines, tabs, drags and
// whole pictures of chat and mail, and finally comments that run across a fight. Say writes
// straight into the chat record, and OpenChat fills that record before it enters the room, so the
// screen starts with a full log. The mail benchmarks enter the screen first and then hand it
// letters or messages as events, the way OpenMail does. Draw is shared by the picture benchmarks
// and expects the screen to be open already.
struct Meeting : WholeGame {
  struct Hub : core::BaseUi {
    using BaseUi::BaseUi;
  };
  // Social is built from this, so it has to stay declared first.
  stage::MainWorldFun fights{game, maker};
  social::Social social{shell, fights};

  Meeting() {
    setenv("SDL_VIDEODRIVER", "offscreen", 0);
    game.Module(core::ModuleConfige::safehouse).Ui<Hub>();
    SignIn();
  }
  void Say(int line, int channel = ChatRoomRecord::MSGTYPE_WORLD) {
    const auto& faces = social.chat.record.config().iconFace;
    std::string text = "今晚谁去天台夜跑？" + std::to_string(line);
    for (int i = 0; i < 5; ++i) text += "/" + faces[(line + i) % faces.size()].id;
    social.chat.record.AppendRecord(protocol::ChatPayload{.msg = text}.Write(), channel, "灯塔看守",
                                    "20933", {.time = 1, .mLevel = 2});
  }
  void OpenChat() {
    // Odd lines go to channel 2 and even ones to channel 3, 50 each, so that changing the channel
    // has something to sort out.
    for (int i = 0; i < 100; ++i) Say(i, i % 2 ? 2 : 3);
    game.SetState(core::STATE_CHARROOM);
    Until([this] { return Shows("input"); });
    social.chat.record.SetRecordChannel(ChatRoomRecord::MSGTYPE_WORLD);  // all
    Step(30);
    driver.Picture();
  }
};

void OneMoreLine(benchmark::State& state) {
  Meeting meeting;
  meeting.OpenChat();
  int line = 0;
  for (auto _ : state) {
    meeting.Say(line++);
    state.PauseTiming();
    // Fills and opens the chat afresh after 50 lines, with the clock stopped. With 50 rounds this
    // happens once, after the last line.
    if (line % 50 == 0) meeting.OpenChat();
    state.ResumeTiming();
  }
}
BENCHMARK(OneMoreLine)->Unit(benchmark::kMicrosecond)->Iterations(50);

void AnotherTab(benchmark::State& state) {
  Meeting meeting;
  meeting.OpenChat();
  bool all = false;
  for (auto _ : state) {
    // The first round shows the world channel and the next the group, so each round really changes
    // the tab.
    meeting.social.chat.record.SetRecordChannel((all = !all) ? ChatRoomRecord::MSGTYPE_WORLD
                                                             : ChatRoomRecord::MSGTYPE_GROUP);
  }
}
BENCHMARK(AnotherTab)->Unit(benchmark::kMicrosecond)->Iterations(50);

void Rest(benchmark::State& state) {
  Meeting meeting;
  meeting.OpenChat();
  const Allocations taken;
  for (auto _ : state) meeting.driver.Step();
  Tell(state, taken);
}
BENCHMARK(Rest)->Unit(benchmark::kMicrosecond)->Iterations(60);

void DragTheLog(benchmark::State& state) {
  Meeting meeting;
  meeting.OpenChat();
  meeting.driver.Press({500, 200});
  double y = 200;
  // Brings the finger from 200 to 400 before measuring, so the timed rounds find a drag well under
  // way. They go on by one pixel each, up to 460.
  for (int i = 0; i < 40; ++i) {
    meeting.driver.Move({500, y += 5});
    meeting.driver.Step();
  }
  const Allocations taken;
  for (auto _ : state) {
    meeting.driver.Move({500, y += 1});
    meeting.driver.Step();
  }
  Tell(state, taken);
}
BENCHMARK(DragTheLog)->Unit(benchmark::kMicrosecond)->Iterations(60);

// ---- Pictures

void Draw(benchmark::State& state, Meeting& meeting) {
  meeting.driver.Picture();
  for (auto _ : state) {
    state.PauseTiming();
    // The step between two pictures is left out of the time; only the drawing counts.
    meeting.driver.Step();
    state.ResumeTiming();
    meeting.driver.Picture();
  }
}

void DrawTheChat(benchmark::State& state) {
  Meeting meeting;
  meeting.OpenChat();
  Draw(state, meeting);
}
BENCHMARK(DrawTheChat)->Unit(benchmark::kMillisecond)->Iterations(20);

Value ManyLetters() {
  Value letters = Value::List();
  for (int i = 0; i < 70; ++i) {
    const Value content =
        Value::Record({{"msgType", 0}, {"title", "第" + std::to_string(i) + "封信"}});
    // JSON within JSON: the content becomes a text in the envelope, and the envelope a text in the
    // letter. Opening a letter thus takes two rounds of parsing, and both levels must be written
    // as strings here.
    const Value envelope = Value::Record(
        {{"pushTime", "2026-01-02 03:04:05"}, {"msgStr", base::WriteJson(content).value()}});
    letters.Push(Value::Record({{"id", i}, {"msg", base::WriteJson(envelope).value()}}));
  }
  return letters;
}

void OpenMail(Meeting& meeting) {
  using namespace core::ConstMail;
  meeting.game.SetState(core::STATE_MAIL);
  // Gives the screen time to open before the letters are sent to it.
  meeting.Step(60);
  meeting.game.facade.DispatchEvent(core::ModuleConfige::mail, getMsgType, ManyLetters());
}

void DrawLetters(benchmark::State& state) {
  Meeting meeting;
  OpenMail(meeting);
  Draw(state, meeting);
}
BENCHMARK(DrawLetters)->Unit(benchmark::kMillisecond)->Iterations(20);

void DrawAConversation(benchmark::State& state) {
  Meeting meeting;
  OpenMail(meeting);
  Value talk = Value::List();
  for (int i = 0; i < 20; ++i) {
    const Value message =
        Value::Record({{"who", i % 2 ? "20933" : meeting.game.session.uid},
                       {"ptime", "2026-01-02 03:04:" + std::to_string(10 + i)},
                       {"msg", "周五踢馆你来不来？就差你一个了，打完我请夜宵。"}});
    talk.Push(base::WriteJson(message).value());
  }
  meeting.game.facade.DispatchEvent(core::ModuleConfige::mail,
                                    core::ConstMail::getChatWithOtherMsgType, talk);
  meeting.Step(60);
  Draw(state, meeting);
}
BENCHMARK(DrawAConversation)->Unit(benchmark::kMillisecond)->Iterations(20);

// ---- Over a fight

void CommentsRun(benchmark::State& state) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  WholeGame game;
  stage::MainWorldFun fights{game.game, game.maker};
  // Comments and captions refer to the game and the fight's world, so both are declared after them
  // and go first at the end.
  social::DanMuFun comments{game.ground, fights.world};
  social::Captions captions{game.ground, fights.world};
  game.Start();
  game.Step(150);  // the title begins to play its music
  const auto contain = base::MakeRef<platform::draw2d::Container>();
  game.ground.device.layers.stelvoContain->Add(contain);
  comments.InitDanMu(contain, {.level = "level1"});
  Value programs = Value::List();
  for (int i = 0; i < 1000; ++i) {  // most of them are not due yet
    // The first 60 are due at 1, the others from 1060 on. Progress only climbs from 1 to about 7
    // below, so no further comment joins while the clock runs, yet the long list is still there to
    // be looked through.
    programs.Push(Value::Record({{"num", i < 60 ? 1 : 1000 + i},
                                 {"text", "晚风 : 鱼摊老板：别打翻我的冰！"},
                                 {"speedX", 1}}));
  }
  comments.OpenNativeDanMu(base::WriteJson(Value::Record({{"programs", programs}})).value(), "");
  fights.world.scene.Start();
  comments.addTitles(1);
  for (int i = 0; i < 3; ++i) captions.CreateTextEffect(contain, "攒满了就放");
  // Lets the comments and captions get moving, and draws them once, before anything is measured.
  for (int i = 0; i < 40; ++i) game.driver.Step();
  game.driver.Picture();
  double progress = 1;
  const Allocations taken;
  for (auto _ : state) {
    comments.addTitles(progress += 0.1);  // the hero walks on
    game.driver.Step();
  }
  Tell(state, taken);
  // Tells how many comments were still on their way at the end, without which the time of a round
  // says little.
  state.counters["running"] = double(comments.vector().size());
  comments.CloseDanMu();
  fights.world.Empty();
}
BENCHMARK(CommentsRun)->Unit(benchmark::kMicrosecond)->Iterations(60);

}  // namespace
