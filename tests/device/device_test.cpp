// From the start of the program to the layers on which everything stands.
#include "device/device.h"

#include <gtest/gtest.h>

#include "base/codec/json.h"
#include "device/system/equipment.h"
#include "platform/app/driver.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/media/mixer.h"
#include "platform/native/scripted_extension.h"
#include "platform/net/http.h"

namespace device {
namespace {

using platform::draw2d::Node;
using platform::draw2d::Quad;
using Log = std::vector<std::string>;

// Runs the start of the program on a Driver, whose clock moves when a test says so, and checks how
// the screen is measured, the logo, the layers and what is known of the device. The Device is made
// at the first call of device(), so a test can change the driver's facts or add extensions before
// that. Start keeps the order that the parts need: Equipment measures first, then the layers take
// its scale. Callbacks write into one log, so most tests compare order and number together.
struct DeviceTest : testing::Test {
  platform::app::Driver driver;
  platform::native::Extensions extensions;
  platform::storage::Files files{driver.time};
  std::unique_ptr<platform::net::Http> http = platform::net::OpenHttp(driver.time, files);
  platform::media::Mixer mixer{driver.time, *http, platform::media::Mixer::Output::Clock};
  platform::storage::RecordStore records{driver.time, files.storage(), "oru"};
  platform::storage::SecretStore secrets{files.storage()};
  net::Cookie cookie{records, secrets};
  base::Random random{3};
  // Declared after everything it refers to, so it is destroyed before them. Resetting it makes the
  // next device() build another from the facts as they are then.
  std::optional<Device> made;
  Log log;

  // Empties the store after each test, so that no record outlives the test that wrote it.
  void TearDown() override { records.Clear(); }
  Device& device() {
    if (!made) made.emplace(driver.app, extensions, mixer, secrets, cookie, random);
    return *made;
  }
  // Makes a callback that notes its text when it is called. The text is captured by value, since
  // the callback runs long after the argument is gone.
  auto Write(std::string text) {
    return [this, text] { log.push_back(text); };
  }
  // The steps of the program's start.
  void Start() {
    device().equipment.Init(Write("measured"), {1136, 640}, {1136, 640});
    // The measuring ends a second after the last change of the screen. Until then gameScale is not
    // settled, and the layers below are built with it.
    driver.Advance(1000);
    device().layers.Init(Write("layers"), device().equipment.gameScale());
    driver.Step();
  }
};

TEST_F(DeviceTest, MeasuresTheScreenASecondAfterItsLastChange) {
  Equipment& equipment = device().equipment;
  const auto logo = base::MakeRef<Quad>(100, 40);
  // One logo serves for every symbol, so its place can be read after each layout. The name is
  // logged to prove that it was asked for.
  equipment.makeSymbol = [&](std::string_view name) -> base::Ref<Node> {
    log.emplace_back(name);
    return logo;
  };
  // Six letters of the sound's name are enough to recognise it in the log.
  equipment.playSound = [&](std::string_view name) { log.emplace_back(name.substr(0, 6)); };
  equipment.Init(Write("measured"), {1136, 640}, {1136, 640});
  EXPECT_EQ(log, (Log{"CBmd_logo", "CSou_s"}));
  // The logo stands in the middle of the game's width: (1136 - 100) / 2 = 518.
  EXPECT_EQ(logo->x(), 518);

  // Each change of size starts the second anew. The waits of 600 and 600 are too short on their
  // own, and after the last change 990 ms are still too few. Only the 20 after them make it 1010.
  driver.Advance(600);
  driver.Resize({1500, 900});
  driver.Advance(600);
  driver.Resize({2048, 1536});
  driver.Advance(990);
  EXPECT_EQ(log.size(), 2u);
  EXPECT_EQ(logo->x(), 518);  // laid out already as it will be: it never jumps
  driver.Advance(20);
  EXPECT_EQ(log.back(), "measured");
  // 2048 / 1136 is the scale, and 1536 divided by it gives 852. The size of 1500 by 900 in between
  // leaves no trace.
  EXPECT_EQ(equipment.gameSize(), (Size{1136, 852}));
  EXPECT_TRUE(driver.app.surface.showsAll());
  EXPECT_EQ(logo->x(), 518);

  // Once measured, the screen is not measured again: the real size stays that of the last change
  // before, and the callback is not called a second time.
  driver.Resize({1136, 640});
  driver.Advance(2000);
  EXPECT_EQ(equipment.realSize(), (Size{2048, 1536}));
  EXPECT_EQ(log.size(), 3u);
}

TEST_F(DeviceTest, TheLogoFadesOutAndIsGone) {
  Equipment& equipment = device().equipment;
  // Without a logo there is nothing to fade, so the callback is called at once. It is therefore
  // the first entry in the log, before the program has started.
  equipment.ReleaseLogo(Write("no logo"));
  const auto logo = base::MakeRef<Quad>(100, 40);
  // Has to be set before Start, because Init asks for the logo there.
  equipment.makeSymbol = [&](std::string_view) -> base::Ref<Node> { return logo; };
  Start();
  EXPECT_TRUE(equipment.hasLogo());
  equipment.ReleaseLogo(Write("faded"), 300);
  // Half of the 300 ms are over, so the logo must be about half gone. The bounds are wide enough
  // for the frame in which the fade begins.
  driver.Advance(150);
  EXPECT_GT(logo->alpha(), 0.4);
  EXPECT_LT(logo->alpha(), 0.8);
  // With 350 ms the fade is over. The logo then has to leave its container, not just be invisible.
  driver.Advance(200);
  EXPECT_FALSE(equipment.hasLogo());
  EXPECT_EQ(device().layers.ctn->count(), 0);
  EXPECT_EQ(log, (Log{"no logo", "measured", "layers", "faded"}));
}

TEST_F(DeviceTest, LayersStandInTheirOrderAndScale) {
  // Exactly one and a half times 1136 by 640. A mark 100 wide is thus 150 wide on the screen in a
  // layer that scales and 100 in one that does not. It must come before Start, which measures the
  // screen.
  driver.Resize({1704, 960});
  Start();
  DeviceManager& layers = device().layers;
  layers.Listen("frame", [&](base::Event&) { log.push_back("frame"); });

  // The order of this table is the order in which the layers stand in the tree, and it is checked
  // together with the widths. A new layer needs its line at the right place.
  const std::pair<base::Ref<Container>, double> places[] = {{layers.houseStelvoContain, 100},
                                                            {layers.houseScaleCtn, 150},
                                                            {layers.baseStelvoContain, 100},
                                                            {layers.stelvoLayer0, 100},
                                                            {layers.houseTopLayer, 100},
                                                            {layers.stelvoContain, 150},
                                                            {layers.stelvoParticleContain, 150},
                                                            {layers.ctn, 150},
                                                            {layers.topCtn, 150}};
  for (const auto& [layer, width] : places) {
    const auto mark = base::MakeRef<Quad>(100, 10);
    mark->name = "mark";
    layer->Add(mark);
  }
  // All marks have the same name, so only the index ties a find to its layer. The count is checked
  // first, since the loop uses the index in both lists.
  const auto found = driver.Find("mark");
  ASSERT_EQ(found.size(), std::size(places));
  for (std::size_t i = 0; i < found.size(); ++i) {
    EXPECT_EQ(found[i].area.width, places[i].second) << i;
  }
  // The listener came after Start, so this one step must give exactly one frame event.
  driver.Step();
  EXPECT_EQ(log, (Log{"measured", "layers", "frame"}));

  EXPECT_ANY_THROW(layers.AddRender({}));
  // Four stages hold the places 0 to 3, with stelvo last, so a new one gets 4. Place 5 is then
  // past the end and gives null, while adding an empty stage throws.
  EXPECT_EQ(layers.AddRender(base::MakeRef<Stage2D>(Size{1, 1})), 4);
  EXPECT_EQ(layers.GetRenderIndex(layers.stelvo), 3);
  EXPECT_EQ(layers.GetRenderAt(5), nullptr);
}

TEST_F(DeviceTest, TouchesAreSwitchedOnMainAndHouseTogether) {
  EXPECT_TRUE(device().layers.touchable());
  device().layers.SetTouchable(false);  // too early: nothing happens
  Start();
  DeviceManager& layers = device().layers;
  EXPECT_TRUE(layers.touchable());
  layers.SetTouchable(false);
  // Switching off twice is undone by switching on once: the calls are not counted.
  layers.SetTouchable(false);
  EXPECT_FALSE(layers.touchable());
  EXPECT_FALSE(layers.houseStelvo->touchable());
  // The base stage is left out of the switch and goes on feeling touches.
  EXPECT_TRUE(layers.baseStelvo->touchable());
  layers.SetTouchable(true);
  EXPECT_TRUE(layers.stelvo->touchable());
}

TEST_F(DeviceTest, KnowsTheDevice) {
  Equipment& desktop = device().equipment;
  EXPECT_EQ(desktop.GetDevicePerformance(), DEVICE_HIGH);
  EXPECT_EQ(desktop.toleranceDots(), 18);
  EXPECT_TRUE(desktop.GetPhoneStatus().isNothing());
  EXPECT_TRUE(desktop.IsSupport({"any"}));
  desktop.SetPerformance(DEVICE_LOW);
  // Without an argument a tier that was set by hand is kept, although this desktop would be judged
  // high.
  desktop.SetPerformance();
  EXPECT_EQ(desktop.performance(), DEVICE_LOW);
  EXPECT_EQ(desktop.GetPngFormat(), "bgraPacked4444");

  // The extension answers like a phone with 1000 of memory, which is a low tier, and 100 of it
  // free, which is too little for IsMemoryOk.
  const auto services = base::MakeRef<platform::native::ScriptedExtension>(
      driver.time.timers, base::ParseJson(R"({"functions": {
      "oruGetSystemMemory": {"answer": "{\"totalMemory\":1000,\"availMemory\":100}"},
      "getPhoneStatus": {"answer": "{\"MODEL\":\"M1\",\"Line1Number\":\"555\"}"}}})"));
  extensions.Add("com.oru.ane.orupubfun", services);
  driver.app.device.facts.platform = "android";
  driver.app.device.facts.dpi = 326;
  // The device has to be made again, because the facts were changed after the first was built. The
  // reference called desktop is dead from here on.
  made.reset();
  Equipment& phone = device().equipment;
  EXPECT_EQ(phone.GetDevicePerformance(), DEVICE_LOW);
  EXPECT_FALSE(phone.IsMemoryOk());
  EXPECT_EQ(phone.toleranceDots(), 64);
  // The status had two entries, and the phone's own number is not passed on.
  EXPECT_EQ(phone.GetPhoneStatus().keys(), Log{"MODEL"});
  // The list names models that are refused; this phone is M1.
  EXPECT_FALSE(phone.IsSupport({"M0", "M1"}));
  // The same two numbers are refused one way round and accepted the other, so it matters which of
  // them is the height.
  driver.Resize({480, 320});
  EXPECT_FALSE(phone.IsSupport());
  driver.Resize({320, 480});
  EXPECT_TRUE(phone.IsSupport());

  // Changes the script that the extension is using, so its next answer has no memory in it. An
  // unknown memory gives the lowest verdict for the tier but does not count as too little.
  base::Value(services->script["functions"]["oruGetSystemMemory"]).Set("answer", "{}");
  EXPECT_EQ(phone.GetDevicePerformance(), DEVICE_NONSUPPORT);
  EXPECT_TRUE(phone.IsMemoryOk());  // nobody is refused for what is not known
}

}  // namespace
}  // namespace device
