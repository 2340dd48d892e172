// The ring of cards: where cards stand, and the hand that turns them.
#include "platform/draw2d/tree/quad.h"
#include "tests/ui/widgets/fixture.h"
#include "ui/widgets/ring/sl_scroll_card_area.h"
#include "ui/widgets/ring/sl_transform_calu.h"

namespace ui {
namespace {

using platform::app::Size;
using platform::draw2d::Quad;

// ---- Cards that are bent

TEST(Bending, LeadsPointsWithTheirEdges) {
  const SLTransformCalu::Quadrilateral square{{{0, 0}, {100, 0}, {100, 100}, {0, 100}}};
  const SLTransformCalu::Quadrilateral bent{{{0, 0}, {100, 20}, {100, 80}, {0, 100}}};
  const std::pair<Point, Point> cases[] = {{{50, 0}, {50, 10}},
                                           {{50, 100}, {50, 90}},
                                           {{50, 50}, {50, 50}},
                                           {{25, 25}, {25, 27.5}},
                                           {{100, 0}, {100, 20}}};
  for (const auto& [point, expected] : cases) {
    const Point to = SLTransformCalu::GetTransformPoint(square, bent, point);
    EXPECT_NEAR(to.x, expected.x, 1e-9);
    EXPECT_NEAR(to.y, expected.y, 1e-9);
  }
}

TEST(Bending, BendsPicturesAsAWhole) {
  const auto card = base::MakeRef<SLTransformSprite>();
  const auto plate = base::MakeRef<Quad>(50, 100), badge = base::MakeRef<Quad>(20, 20);
  plate->SetScaleX(2);
  card->Add(plate);
  card->Add(badge);
  card->SetNoTransformDisplay(badge);
  const auto rest = plate->corners();
  card->SetChildrenTransform();
  EXPECT_EQ(plate->corners(), rest) << "no corner was moved";

  for (int i = 0; i < 2; ++i) {  // again and again, from its own shape
    card->SetPosition(2, 10, 70);
    card->SetChildrenTransform();
    EXPECT_EQ(plate->corners()[2], (Point{5, 70}))
        << "the bottom left one, in the plate's own space";
    EXPECT_EQ(plate->corners()[3], rest[3]);
  }
  EXPECT_EQ(badge->corners()[2], (Point{0, 20}));
  card->removeChild(plate);
  EXPECT_EQ(plate->corners(), rest);
  card->removeChild(badge);
  card->SetChildrenTransform();  // nothing there
}

// ---- Where they stand

struct Rings : WidgetTest {
  Ref<SLScrollCardArea> ring = base::MakeRef<SLScrollCardArea>(maker);
  std::string heard;

  void Make(int cards, bool autoFit = false) {
    ring->Init(100, 200, 5, autoFit);
    for (int i = 0; i < cards; ++i) ring->AddCard(std::to_string(i));
    ring->startMoveCall = [this] { heard += "start "; };
    ring->moveEndCall = [this](const std::string& card) { heard += "end" + card + " "; };
    ring->clickCardcall = [this](const std::string& card) { heard += "click" + card + " "; };
    ring->noDirectionCall = [this](int sign) { heard += sign < 0 ? "up " : "down "; };
    ground.device.layers.houseTopLayer->Add(ring);
  }
  // The ring of the hub.
  void MakeHub() {
    Make(5, true);
    ring->circle = true;
    ring->resetFirstIndex = 1;
    ring->careDirection = SLScrollCardArea::HORIZONTAL;
    ring->moveOnceOneCard = true;
    ring->SetCardsData({{130, 200, 0.6, 0.6, 2},
                        {300, 250, 0.8, 1, 3},
                        {470, 200, 0.6, 0.6, 2},
                        {380, 130, 0.5, 0.4, 1},
                        {220, 130, 0.5, 0.4, 1}});
    ring->RefreshShowCards();
  }
  void Show(double front) {
    ring->SetFirstCardIndex(front);
    ring->RefreshShowCards();
  }
  // From back to front.
  SLScrollCardItem& Shown(int index) const { return *ring->at(index).as<SLScrollCardItem>().get(); }
  SLScrollCardItem* CardNamed(std::string_view name) const {
    for (int i = 0; i < ring->count(); ++i) {
      if (Shown(i).nowShowCardData()->name == name) return &Shown(i);
    }
    return nullptr;
  }
  static double MiddleOf(const SLScrollCardItem& card) { return card.x() + card.width() / 2; }
  std::string Heard() {
    std::string all = std::exchange(heard, {});
    if (!all.empty()) all.pop_back();
    return all;
  }
};

TEST_F(Rings, StandOnAPathThatClosesUp) {
  Make(8);
  ring->startX = 400, ring->endX = 100;
  ring->RefreshShowCards();
  const double xs[] = {400, 291.25, 205, 141.25, 100};
  const double scales[] = {1, 27 / 32.0, 17 / 24.0, 19 / 32.0, 0.5};
  ASSERT_EQ(ring->count(), 5);
  for (int slot = 0; slot < 5; ++slot) {
    const SLScrollCardItem& card = Shown(4 - slot);
    EXPECT_EQ(card.nowShowCardData()->name, std::to_string(slot)) << "the first is on top";
    EXPECT_NEAR(MiddleOf(card), xs[slot], 1e-9);
    EXPECT_NEAR(card.scaleX(), scales[slot], 1e-9);
    EXPECT_NEAR(card.alpha(), scales[slot], 1e-9);
  }
  Show(0.5);
  EXPECT_NEAR(CardNamed("0")->scaleX(), 1.1, 1e-9) << "half way out";
  EXPECT_NEAR(CardNamed("0")->alpha(), 0.5, 1e-9);
  EXPECT_NEAR(MiddleOf(*CardNamed("0")), 425, 1e-9);
  Show(-0.5);
  EXPECT_EQ(ring->count(), 4);
  EXPECT_NEAR(MiddleOf(*CardNamed("0")), (400 + 291.25) / 2, 1e-9);
}

TEST_F(Rings, EndHalfACardBeyondTheirEnds) {
  Make(8);
  const auto bounded = [this](double index) {
    ring->SetFirstCardIndex(index);
    return ring->firstCardIndex();
  };
  EXPECT_EQ(bounded(-3), -0.5);
  EXPECT_EQ(bounded(9), 7.5);
  ring->resetFirstIndex = 2;
  EXPECT_EQ(bounded(-3), -2.5);
  EXPECT_EQ(bounded(9), 5.5);
  EXPECT_EQ(bounded(1.234), 1.23);
}

TEST_F(Rings, GoRound) {
  MakeHub();
  EXPECT_EQ(Shown(4).nowShowCardData()->name, "1");
  const SLScrollCardItem* display = CardNamed("0");
  Show(5.3);
  EXPECT_EQ(ring->firstCardIndex(), 0.3);
  Show(-0.4);
  EXPECT_EQ(ring->firstCardIndex(), 4.6);
  Show(0.5);
  EXPECT_NEAR(MiddleOf(*CardNamed("0")), (130 + 220) / 2, 1e-9)
      << "from the first slot to the last";
  EXPECT_EQ(CardNamed("0"), display) << "it glides: no card takes another one's place";
}

TEST_F(Rings, ShowPicturesWhenTheyMay) {
  Paint({{"art", 40, 60}});
  const auto art = maker.atlas.GetTexture("art");
  Make(0);
  ring->AddCard("near", {.texture = art, .x = 5, .width = 90}, 2);
  ring->AddCard("far", {.url = "far.png"}, 1);
  const auto light = base::MakeRef<Quad>(10, 10);
  ring->AddCardDisplay("near", light, 3, 4, -1);
  ring->RefreshShowCards();
  const std::size_t asked = http->asked.size();
  EXPECT_EQ(Shown(1).nowShowCardData()->name, "far") << "in the order of their numbers";
  SLScrollCardItem& near = *CardNamed("near");
  EXPECT_EQ(near.at(0), light) << "below the plate and the picture";
  ring->SetCardPicShow();
  const auto picture = near.at(2).as<platform::draw2d::Image>();
  EXPECT_EQ(picture->texture(), art);
  EXPECT_EQ(picture->width(), 90);
  EXPECT_EQ(picture->alpha(), 0);
  driver.Advance(600);
  EXPECT_EQ(picture->alpha(), 1);
  for (int i = 0; i < 5; ++i) ring->RefreshShowCards();
  EXPECT_EQ(http->asked.size(), asked + 1) << "asked for once, and not before";

  ring->DelCard("far");
  ring->RefreshShowCards();
  ReadFiles();  // comes too late
  ring->RemoveCardDisplay("near", light);
  EXPECT_FALSE(light->parent());
  const std::vector<std::string> names{"nobody", "near"};
  ring->DelCards(names);
  ring->RefreshShowCards();
  EXPECT_EQ(ring->count(), 0);
  ring->Dispose();
  EXPECT_TRUE(art->hasData()) << "it belongs to the atlas";
}

TEST_F(Rings, BendTheirCards) {
  Paint({{"art", 100, 200}});
  Make(5);
  for (int i = 0; i < 5; ++i)
    ring->ResetCard(std::to_string(i), {.texture = maker.atlas.GetTexture("art")});
  ring->endX = 400;
  ring->AddCardTransform(1, "width", 60, 0, 20);
  ring->AddCardTransform(3, "width", -40, "height", -20);
  ring->RefreshShowCards();
  ring->SetCardPicShow();
  const auto corners = [&](const char* card) {
    return CardNamed(card)->at(1).as<platform::draw2d::Image>()->corners();
  };
  EXPECT_EQ(corners("0")[1], (Point{100, 0}));
  EXPECT_EQ(corners("4")[1], (Point{60, 20}));
  EXPECT_EQ(corners("4")[3], (Point{60, 180}));
}

// ---- The hand

struct Turning : Rings, testing::WithParamInterface<Size> {
  double scale = 1;

  Turning() {
    driver.Resize(GetParam());
    scale = GetParam().height / 640;
    ring->SetScale(scale);
    ring->SetPosition(40, 10);
  }
  platform::app::SurfacePoint At(double x, double y) const {
    const Point at = ring->ToStage({x, y});
    return {at.x, at.y};
  }
  void Drag(double fromX, double toX, double y = 250) {
    driver.Press(At(fromX, y));
    for (int i = 1; i <= 4; ++i) {
      driver.Step();
      driver.Move(At(fromX + (toX - fromX) * i / 4, y));
    }
    driver.Step();
  }
  void Swipe(double fromX, double toX) {
    Drag(fromX, toX);
    driver.Release(At(toX, 250));
  }
};

TEST_P(Turning, CardsFollowTheFinger) {
  MakeHub();
  Drag(300, 385);
  EXPECT_NEAR(ring->firstCardIndex(), 4.5, 0.011);
  EXPECT_NEAR(MiddleOf(*CardNamed("1")), 385, 3);
  EXPECT_EQ(Heard(), "start");
  driver.Release(At(385, 250));
  EXPECT_FALSE(ring->GetCardArea()) << "it turns by itself";
  driver.Step(3);
  EXPECT_EQ(ring->firstCardIndex(), 0) << "halves go up";
  EXPECT_EQ(Heard(), "end1");

  Swipe(300, 700);
  EXPECT_EQ(ring->firstCardIndex(), 4) << "by one card, however far";
  EXPECT_EQ(Heard(), "start end0") << "at once";
  Swipe(300, 130);
  EXPECT_EQ(ring->firstCardIndex(), 0);
  EXPECT_EQ(Heard(), "start end1");
}

TEST_P(Turning, TapsChooseAndOpen) {
  MakeHub();
  driver.Tap(At(300, 250));
  EXPECT_EQ(Heard(), "click1");
  const auto area = ring->GetCardArea();
  ASSERT_TRUE(area);
  EXPECT_NEAR(area->width, 80 * scale, 0.01);
  EXPECT_NEAR(area->center().x, At(300, 250).x, 0.01);

  Show(3);
  driver.Tap(At(480, 200));
  driver.Step(4);
  driver.Tap(At(300, 250));  // while it turns
  EXPECT_EQ(Heard(), "start");
  driver.Step();
  EXPECT_EQ(ring->firstCardIndex(), 4);
  EXPECT_EQ(Heard(), "end0");
  driver.Tap(At(480, 200));
  driver.Step(5);
  EXPECT_EQ(ring->firstCardIndex(), 0) << "onward, not back through the whole ring";
}

INSTANTIATE_TEST_SUITE_P(Windows, Turning,
                         testing::Values(Size{1136, 640}, Size{1920, 1080}, Size{1024, 768}));

struct Hands : Turning {};

TEST_P(Hands, LeaveNothingHalfWay) {
  MakeHub();
  ring->eventArea = Rect{40, 10, 600, 600};
  driver.Press({900, 100});
  driver.Move(At(300, 250));
  driver.Release(At(300, 250));
  EXPECT_EQ(Heard(), "") << "it began elsewhere";

  driver.Press(At(300, 200));
  driver.Move(At(300, 260));
  driver.Move(At(200, 260));
  driver.Release(At(200, 260));
  EXPECT_EQ(Heard(), "down") << "across, once";

  // A second finger, and a window that loses the focus.
  Drag(300, 250);
  driver.Press(At(130, 200), 1);
  driver.Release(At(130, 200), 1);
  EXPECT_NEAR(ring->firstCardIndex(), 0.29, 0.02);
  driver.app.pointers.CancelAll();
  driver.Step(5);
  EXPECT_EQ(Heard(), "start end1");

  // Switched off while it is held.
  Drag(300, 200);
  ring->SetEventState(false);
  driver.Step(5);
  EXPECT_EQ(ring->firstCardIndex(), 1);
  driver.Release(At(200, 250));
  driver.Tap(At(300, 250));
  EXPECT_EQ(Heard(), "start end2");
  ring->SetEventState(true);

  // Its screen closes at the tap, and while it turns.
  ring->clickCardcall = [this](const std::string&) { ring->Dispose(); };
  driver.Tap(At(300, 250));
  driver.Step(3);
  driver.Tap(At(300, 250));
}

TEST_P(Hands, LetItCoast) {
  Make(9, true);
  ring->startX = 100, ring->endX = 500;
  ring->RefreshShowCards();
  Drag(480, 440);
  const double held = ring->firstCardIndex();
  driver.Release(At(440, 250));
  driver.Step(4);
  EXPECT_GT(ring->firstCardIndex(), held);
  driver.Step(40);
  EXPECT_EQ(ring->firstCardIndex(), std::round(ring->firstCardIndex()));
  EXPECT_EQ(Heard(), fmt::format("start end{:.0f}", ring->firstCardIndex()));
}

TEST_P(Hands, LetItSnap) {
  Make(5, true);
  ring->endX = 500;
  ring->moveOnceOneCard = true;
  Show(2.3);
  driver.Press(At(300, 300));
  driver.Release(At(300, 300));
  driver.Step();
  EXPECT_EQ(ring->firstCardIndex(), 2.1);
  driver.Step();
  EXPECT_EQ(ring->firstCardIndex(), 2);
  EXPECT_EQ(Heard(), "start end2");
}

TEST_P(Hands, AreNotNeeded) {
  Make(5, true);
  ring->endX = 500;
  ring->MoveNowshowToValue(2);  // before the first placement
  ring->RefreshShowCards();
  driver.Step(15);
  EXPECT_EQ(Heard(), "start end2");
  ring->MoveNowshowToValue(7, false);
  EXPECT_EQ(ring->firstCardIndex(), 4);
  EXPECT_EQ(Heard(), "end4");
  ring->MoveStartSpeed = 1.5;
  ring->MoveNowshowToValue(0);
  driver.Step();
  EXPECT_EQ(ring->firstCardIndex(), 4) << "too fast: it ends where it is";
  EXPECT_EQ(Heard(), "end4");
}

INSTANTIATE_TEST_SUITE_P(One, Hands, testing::Values(Size{1136, 640}));

}  // namespace
}  // namespace ui
