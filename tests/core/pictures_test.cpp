// Players' heads, pictures of items, and pictures made in memory.
#include <gtest/gtest.h>

#include "common/encoding.h"
#include "core/pictures/canvas.h"
#include "core/pictures/shade.h"
#include "core/player/player_lookup.h"
#include "core/player/prop_pictures.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/draw2d/tree/quad.h"
#include "tests/support/game.h"

namespace core {
namespace {

using base::Value;
using Log = std::vector<std::string>;
using platform::draw2d::MakeRef;

// Tests look-ups of players, item pictures, drawing into bitmaps and fades, with server and
// picture loads answered by hand. Look-ups first ask the server, which test.Answer serves, and may
// then load pictures, which LoadPictures serves or fails. Callbacks write a name and result code
// into log, so its order shows which request was served first. The canvas tests need no game and
// work on bitmaps directly.
struct PicturesTest : testing::Test {
  TestGame test;
  GameManager& game = test.game;
  Log log;
  std::string picture{platform::draw2d::EncodeJpeg(Bitmap(4, 4))->view()};

  // Keeps only the latest players in answer, while the log keeps one entry for each call.
  PlayerLookup::CallBack Note(std::string name) {
    return [this, name](int code, const Value& players) {
      log.push_back(name + std::to_string(code));
      answer = players;
    };
  }
  // Answers the loads of pictures that are under way; those named fail.
  void LoadPictures(std::string_view failing = "") {
    // Goes over a copy, because an answer can start another load and so change the list during the
    // loop. Loads started that way wait for the next call.
    for (const auto& asked : std::vector(test.http->asked)) {
      if (!asked->active() || asked->request.address.find("res/") == std::string::npos) continue;
      const bool fails =
          !failing.empty() && asked->request.address.find(failing) != std::string::npos;
      fails ? asked->Fail("missing") : asked->Reply(picture);
    }
    // Lets the background work finish, so that its results are there when the test goes on.
    test.driver.time.workers.Settle();
  }
  Value answer;
};

TEST_F(PicturesTest, LookUpsGoTheNewestFirst) {
  PlayerLookup& players = game.players;
  // An empty list is turned down with 1, and its callback is never called: "x" is missing from the
  // log.
  EXPECT_EQ(players.GetUsrHeadOrNickName({}, Note("x")), 1);
  // "a" is already under way when the others arrive; of those waiting, the newest goes first,
  // giving a, c, b.
  for (const char* name : {"a", "b", "c"}) players.GetUsrHeadOrNickName({"7"}, Note(name));
  // Names arrive as Base64: "SGk=" reads "Hi".
  test.Answer(R"({"returndata":{"reArr":{"7":{"nickName":"SGk="},"8":{"nickName":""}}}})");
  EXPECT_EQ(answer["7"]["nickName"].text(), "Hi");
  EXPECT_FALSE(answer["8"]["nickName"].toBool());
  test.Answer(R"({"returndata":{"reArr":{}}})");
  test.calls().at(0)->Fail("gone");
  EXPECT_EQ(log, (Log{"a0", "c0", "b1"}));
  EXPECT_TRUE(answer.isNull());

  for (const char* name : {"left", "left too"}) players.GetUsrHeadOrNickName({"7"}, Note(name));
  // Signing out drops both the look-up under way and the waiting one. Of the two replies below,
  // one belongs to the dropped look-up and changes nothing.
  game.signedIn.Clear();
  players.GetUsrHeadOrNickName({"7"}, Note("next player"));
  for (int i = 0; i < 2; ++i) test.Answer(R"({"returndata":{"reArr":{}}})");
  EXPECT_EQ(log.size(), 4u);
  EXPECT_EQ(log.back(), "next player0");
}

TEST_F(PicturesTest, HeadsOfTheGameFallBackToTheFirst) {
  game.players.GetUsrHeadOrNickName({"7"}, Note("heads"), 1);
  test.Answer(R"({"returndata":{"reArr":{"7":{"headPic":7},"8":{"headPic":2}}}})");
  // Fails the picture for player 7 only. The callback must still wait, since picture 0 is now
  // being loaded in its place.
  LoadPictures("headIcon/7");
  EXPECT_TRUE(log.empty());
  LoadPictures();
  EXPECT_EQ(log, Log{"heads0"});
  EXPECT_EQ(answer["7"]["url"].text(), "res/nomalRes/headIcon/0.png");
  EXPECT_TRUE(answer["7"]["headBmd"].hostAs<Bitmap>());
  EXPECT_TRUE(answer["8"]["headBmd"].hostAs<Bitmap>());
}

TEST_F(PicturesTest, PlayersOwnHeadsAreKeptUnderSafeNames) {
  const std::string data = common::Base64Encode(picture);
  // A player's own head is stored under id and time together: 9 and 5 become 95.jpg. An id with a
  // path in it gets no url and is left out of the request for data.
  const char* reply = R"({"returndata":{"reArr":{"9":{"headType":1,"headTime":5},
                          "../x":{"headType":1,"headTime":5}}}})";
  game.players.GetUsrHeadOrNickName({"9"}, Note("asked"), 1, true);
  test.Answer(reply);
  EXPECT_EQ(base::WriteJson(test.payload()), R"({"uidArr":["9"],"type":3})");
  test.Answer(R"({"returndata":{"reArr":{"9":{"headData":")" + data + R"("}}}})");
  test.driver.time.workers.Settle();
  EXPECT_EQ(answer["9"]["url"].text(), "res/customHead/95.jpg");
  EXPECT_TRUE(answer["../x"]["url"].isNone());
  EXPECT_EQ(test.ground.files.Read("res/customHead/95.jpg")->view(), picture);
  game.players.GetUsrHeadOrNickName({"9"}, Note("kept"), 1, true);
  // Nothing more has to be answered: with the same headTime the stored file is used, so "kept" is
  // told at once.
  test.Answer(reply);
  EXPECT_EQ(log, (Log{"asked0", "kept0"}));
  test.ground.files.storage().Remove("res/customHead");
}

TEST_F(PicturesTest, ItemsWaitForTheirTable) {
  const PropPictures::CallBack note = [&](const PropPicture& picture) {
    log.push_back(picture.propId + std::to_string(picture.code) + (picture.texture ? "!" : ""));
  };
  EXPECT_EQ(game.props.GetPropTexture("", note), 1);
  game.props.GetPropTexture("a", note);
  // Before the table is there, "a" ends with code 3; the same id asked again afterwards gets its
  // picture.
  game.tables.Set("propsCon", base::ParseJson(R"({"a":{"picID":1},"b":{"picID":2}})"));
  for (const char* id : {"a", "none", "b"}) game.props.GetPropTexture(id, note);
  LoadPictures();
  // The picture for "b" is asked for only once "a" is done, so the first call could not answer it
  // and this one can fail it. "none" is missing from the table and still waits its turn behind
  // "a".
  LoadPictures("props/2");
  EXPECT_EQ(log, (Log{"a3", "a0!", "none4", "b5"}));
}

TEST(CanvasTest, TextsBecomePictures) {
  const auto blank = createStrCacheBmd(""), text = createStrCacheBmd("<b>Coins</b>");
  EXPECT_GT(text->width(), blank->width() + 20);
  const CanvasText large{.attributes = Value::List({Value::List({"fontSize", 40})})};
  EXPECT_GT(createStrCacheBmd("Coins", large)->height(), text->height() + 15);
}

TEST(CanvasTest, AttributesAreSetAndSetBack) {
  const auto quad = MakeRef<platform::draw2d::Quad>(4, 4);
  // The result is itself a list of path and old value, so passing it back in undoes the change.
  // For nested records the path has several steps, as in ["a","b",1] below.
  const Value undo = setAttributeValue(quad, Value::List({"x", 9}));
  EXPECT_EQ(quad->x(), 9);
  setAttributeValue(quad, undo);
  EXPECT_EQ(quad->x(), 0);
  const Value tree = base::ParseJson(R"({"a":{"b":1}})");
  EXPECT_EQ(base::WriteJson(setAttributeValue(tree, Value::List({"a", "b", 2}))), R"(["a","b",1])");
  EXPECT_EQ(tree["a"]["b"].toInt(), 2);
  EXPECT_ANY_THROW(setAttributeValue(quad, Value::List({"nonsense", 1})));
}

TEST(CanvasTest, DrawsCutsAndUndoes) {
  const auto picture = MakeRef<Bitmap>(100, 60, 0xFF0000FF);
  Canvas canvas(picture);
  const Bitmap red(10, 10, 0xFFFF0000);
  // Doubling the width makes the 10 by 10 square cover 20 to 40 across, so the pixel at 38, 15 is
  // red only because of the scale. The snapshot holds what was there before and is drawn back
  // next.
  const Drawn drawn = canvas.DrawToCanvas(red, {.x = 20, .y = 10, .scaleX = 2}, {.snapshot = true});
  EXPECT_EQ(drawn.area, (Rect{20, 10, 20, 10}));
  EXPECT_EQ(picture->Get(38, 15), 0xFFFF0000u);
  canvas.DrawToCanvas(*drawn.before, {.x = 20, .y = 10});
  EXPECT_EQ(picture->Get(38, 15), 0xFF0000FFu);
  // The clip takes the right half of the square and leaves it in place: 55 to 60 turns red, while
  // 50 to 55 keeps the old colour.
  canvas.DrawToCanvasByClipRect(red, {50, 10}, {5, 0, 5, 10});
  EXPECT_EQ(picture->Get(52, 12), 0xFF0000FFu);
  EXPECT_EQ(picture->Get(57, 12), 0xFFFF0000u);

  using platform::draw2d::HAlign;
  const Rect left = canvas.DrawStrToCanvas("ab", {.width = 80}).area;
  const Rect right = canvas.DrawStrToCanvas("ab", {.width = 80, .across = HAlign::Right}).area;
  // The text is moved right by whatever its own width leaves of the 80.
  EXPECT_EQ(right.x, 80 - left.width);
  EXPECT_EQ(canvas.DrawStrToCanvas("abcdef", {.width = 20}).area.width, 20);

  // The circle has radius 30 around 50, 30. The point 50, 2 is 28 away and stays opaque; 15, 30 is
  // 35 away and becomes transparent.
  canvas.BmdRectToCircle();
  EXPECT_EQ(picture->Get(50, 30) >> 24, 0xFFu);
  EXPECT_EQ(picture->Get(50, 2) >> 24, 0xFFu);
  EXPECT_EQ(picture->Get(15, 30) >> 24, 0u);
}

TEST_F(PicturesTest, OneThingFadesAtATime) {
  const auto quad = MakeRef<platform::draw2d::Quad>(4, 4);
  Shade shade;
  EXPECT_TRUE(shade.ShadeShow(quad, Shade::Out, 300, [&] { log.push_back("gone"); }));
  // Refused because the fade-out is still running; once it has ended, the last call is accepted.
  EXPECT_FALSE(shade.ShadeShow(quad, Shade::In, 300));
  test.driver.Advance(150);
  // Half of the 300 ms have passed; the tolerance allows for the steps in which time advances.
  EXPECT_NEAR(quad->alpha(), 0.5, 0.15);
  test.driver.Advance(200);
  EXPECT_EQ(quad->alpha(), 0);
  EXPECT_EQ(log, Log{"gone"});
  EXPECT_TRUE(shade.ShadeShow(quad, Shade::In, 100));
}

}  // namespace
}  // namespace core
