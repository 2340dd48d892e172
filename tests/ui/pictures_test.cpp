// Files, pictures and filters of the user interface, and where they come from.
#include "base/codec/codec.h"
#include "net/loads/texture_restore.h"
#include "platform/draw2d/texture/picture.h"
#include "tests/ui/fixture.h"
#include "ui/pictures/sl_bmd_manager.h"
#include "ui/pictures/sl_file_manager.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/pictures/sl_load_manager.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace {

using ui::Bitmap;
using ui::Ref;
using ui::Texture;

// An 8 by 4 picture. Tests know it by its width, the 8 in "one:8".
const Ref<base::Bytes> kPng = platform::draw2d::EncodePng(*base::MakeRef<Bitmap>(8, 4, 0xFF112233));

struct Pictures : MakerTest {
  Pictures() { ground.net.SetDomainUrl("https://game.example:8443/s1/"); }

  void Write(const std::string& path, const std::string& text) {
    ASSERT_TRUE(ground.files.storage().Write(path, text));
  }
  // Answers the newest request alone, then lets the workers finish and the driver take a step, so
  // that the listeners have been told on return. Older requests are answered by hand through
  // http->asked.
  void Reply(std::string_view body) {
    http->last().Reply(body);
    driver.time.workers.Settle();
    driver.Step();
  }
  // How often the server was asked.
  std::size_t asked() const {
    return std::size_t(std::ranges::count_if(http->asked, [](const auto& asked) {
      return asked->request.address.starts_with("https");
    }));
  }
  // What a picture's user hears.
  ui::SLLoadManager::Answer Note(const char* who) {
    return {[this, who](const Ref<Texture>& texture, const std::string& error) {
      // The width is read only when there is no error, so a failure may come without a texture.
      heard += std::string(who) +
               (error.empty() ? ":" + std::to_string(int(texture->width())) : ":no") + " ";
    }};
  }
  std::string heard;
};

TEST_F(Pictures, AreLoadedOnceForAll) {
  maker.pictures.LoadPic("res/ui/a.png", Note("one"));
  // The first request is still under way, so this one joins it: one question to the server, two
  // answers.
  maker.pictures.LoadPic("res/ui/a.png", Note("two"));
  EXPECT_EQ(http->last().request.address, "https://game.example:8443/s1/res/ui/a.png");
  EXPECT_EQ(asked(), 1u);
  Reply(kPng->view());
  EXPECT_EQ(heard, "one:8 two:8 ");
  maker.pictures.LoadPic("res/ui/a.png", Note("three"));
  // An empty address is no error. It is answered at once with a texture 1 wide.
  maker.pictures.LoadPic("", Note("none"));
  EXPECT_EQ(heard, "one:8 two:8 three:8 none:1 ") << "inside the call";

  // Given back, it stays for a while; then the copy on the device serves.
  const int sources = ground.textures.count();
  // Three loads took the picture, and four calls give it back. The one too many must do no harm:
  // the count falls by one, not more.
  for (int i = 0; i < 4; ++i) maker.pictures.BackPic("res/ui/a.png");
  driver.Step(2600);
  EXPECT_EQ(ground.textures.count(), sources);
  // The picture must outlast Step(2600) and be gone after 200 more, so the limit lies between 2600
  // and 2800 in Step's measure.
  driver.Step(200);
  EXPECT_EQ(ground.textures.count(), sources - 1);
  heard.clear();
  // The short and the full address lead to the same copy on the device. If either went to the
  // server, the newest request would be an https one.
  for (const char* address : {"res/ui/a.png", "https://game.example:8443/s1/res/ui/a.png"}) {
    maker.pictures.LoadPic(address, Note("later"));
    EXPECT_TRUE(http->last().request.address.starts_with("file://")) << address;
    ReadFiles();
  }
  EXPECT_EQ(heard, "later:8 later:8 ");
}

TEST_F(Pictures, ThatFailAreAskedForAgain) {
  maker.pictures.LoadPic("res/ui/a.png", Note("one"));
  http->last().Fail("gone");
  driver.Step();
  EXPECT_EQ(heard, "one:no ");
  maker.pictures.LoadPic("res/ui/a.png", Note("two"));
  // This answer arrives, but its bytes are no picture. It counts as a failure like the one above,
  // and neither keeps the next load from asking again.
  Reply("no picture");
  maker.pictures.LoadPic("res/ui/a.png", Note("three"));
  Reply(kPng->view());
  EXPECT_EQ(heard, "one:no two:no three:8 ");
}

// A late picture never replaces a newer one, and none is asked for while its module moves.
TEST_F(Pictures, OfItemsAreThoseOfTheLastRequest) {
  Build("shop", R"([{"type": "add", "key": "head", "url": "res/ui/old.png"}])");
  // Kept by hand, because last() moves on to the request for new.png, which is answered first.
  const auto old = http->asked.back();
  maker.ResetItemShow("shop", base::ParseJson(R"({"key": "head", "url": "res/ui/new.png"})"));
  Reply(kPng->view());
  const auto shown = [&] { return maker.GetItemByKey<Plate>("shop", "head")->texture; };
  const Value fresh = shown();
  old->Reply(kPng);
  driver.time.workers.Settle();
  driver.Step();
  EXPECT_TRUE(shown().same(fresh));
  maker.ResetItemShow("shop", base::ParseJson(R"({"key": "head", "url": "res/ui/late.png"})"));
  // A symbol needs no request, so `named` can be read at once and last() is still the request for
  // late.png. Its answer must not replace the symbol.
  maker.ResetItemShow("shop", base::ParseJson(R"({"key": "head", "className": "CBmd_logo"})"));
  const Value named = shown();
  Reply(kPng->view());
  EXPECT_TRUE(shown().same(named));

  maker.ReleaseSLModuleUI("shop");
  const std::size_t before = asked();
  Build("shop", R"([{"type": "add", "key": "head", "url": "res/ui/third.png"}])",
        R"({"tweenCfg": {"time": 0.2, "config": "FADE_IN"}})");
  // The tween takes 0.2 seconds. At 100 ms the module still moves and nothing is asked for; at 400
  // ms it has ended and the one held request has gone out.
  driver.Advance(100);
  EXPECT_EQ(asked(), before);
  driver.Advance(300);
  EXPECT_EQ(asked(), before + 1);
  // What comes later is asked for at once.
  const auto guest = base::MakeRef<Plate>(maker);
  maker.AddItemToModule("shop", guest,
                        base::ParseJson(R"({"key": "a", "url": "res/ui/guest.png"})"));
  maker.MakeSLUIItemByCfg(
      "shop", base::ParseJson(R"({"type": "add", "key": "b", "url": "res/ui/item.png"})"));
  // One request for third.png, one for the guest that was made beforehand and one for the item
  // made from its description. No step lies between, so the last two went out inside their calls.
  EXPECT_EQ(asked(), before + 3);
}

TEST_F(Pictures, HaveAPlaceOnTheDevice) {
  // The name expected on the device: the first two letters of the encoded name, in upper case,
  // become two directories. A name whose code begins with "aB" lies at A/B/name.
  const auto code = [](std::string_view name) {
    std::string code = base::EncodeBase64(name, protocol::BASE64_CHARS_Encode).substr(0, 2);
    for (char& letter : code) letter = char(std::toupper(letter));
    return std::string{code[0], '/', code[1], '/'} + std::string(name);
  };
  const struct {
    const char *address, *name;
  } cases[] = {{"https://host/ui/skill/a.png", "skill/a.png"},
               {"http://host:8080/a.png", "host/a.png"},
               {"a.png", "a.png"}};
  for (const auto& [address, name] : cases) {
    EXPECT_EQ(ui::SLFileManager::EncodeURL(address), code(name)) << address;
  }
  // An address with ".." in it gets an empty name instead of a place on the device.
  EXPECT_EQ(ui::SLFileManager::EncodeURL("https://host/ui/../secret"), "");
}

TEST_F(Pictures, OfAtlasesAreFoundByName) {
  const char* sheet =
      R"(<TextureAtlas><SubTexture name="icon" x="2" y="0" width="4" height="4"/></TextureAtlas>)";
  // Each inner list is a pair, the picture first and its sheet second.
  const Value pairs = base::ParseJson(R"([[{"url": "res/ui/a.png"}, {"url": "res/ui/a.xml"}]])");
  const auto load = [&](const Value& list) {
    maker.atlas.LoadSource("shop", list,
                           {[&](const std::string&, bool ok, const std::string& error) {
                             heard += ok ? "ok " : error + " ";
                           }});
  };
  load(pairs);
  load(base::ParseJson(R"([[{"url": "res/ui/b.png"}, {"url": "res/ui/b.xml"}]])"));
  // The two loads run one after the other. Here the newest two requests are a.png and a.xml; those
  // for b go out only when a is done, and are then the newest two in turn.
  http->asked[http->asked.size() - 2]->Reply(kPng);
  Reply(sheet);
  EXPECT_EQ(heard, "ok ");
  http->asked[http->asked.size() - 2]->Reply(kPng);
  http->last().Fail("gone");
  driver.time.workers.Settle();
  driver.Step();
  EXPECT_EQ(heard, "ok 加载文件https://game.example:8443/s1/res/ui/b.xml失败，gone ");
  heard.clear();
  load(pairs);
  EXPECT_EQ(heard, "ok ") << "inside the call";
  // A Wi-Fi that wants a sign-in answers everything with its own page. Nothing of that is kept.
  for (const std::string_view picture : {std::string_view("<html/>"), kPng->view()}) {
    heard.clear();
    load(base::ParseJson(R"([[{"url": "res/ui/d.png"}, {"url": "res/ui/d.xml"}]])"));
    const auto first = http->asked[http->asked.size() - 2];
    EXPECT_TRUE(http->last().request.address.starts_with("https://"));
    first->Reply(base::MakeRef<base::Bytes>(picture));
    Reply(picture == kPng->view() ? sheet : "<html/>");
  }
  EXPECT_EQ(heard, "ok ");

  const Ref<Texture> icon = maker.atlas.GetTexture("icon");
  EXPECT_EQ(icon->width(), 4);
  // Another atlas with the same name: who has got the picture keeps it.
  EXPECT_EQ(maker.atlas.SetSource("c", "c.xml", kPng,
                                  base::MakeRef<base::Bytes>(std::string_view(sheet))),
            1);
  EXPECT_EQ(maker.atlas.GetTexture("icon"), icon);
  // The name came with a.png, and later sheets with the same name did not take it over. When a.png
  // goes, the name goes too, and none of the others steps in.
  maker.atlas.dieposeOne("res/ui/a.png");
  EXPECT_FALSE(maker.atlas.IsTextureExist("icon"));
  EXPECT_FALSE(maker.atlas.GetTexture("icon"));
}

TEST_F(Pictures, OfPacksAreRemembered) {
  maker.files.AddLoadedUrl("ui", 3);
  // An entry is dropped if name and version are both known. The name may stand under "key" or
  // "url", and "3" equals 3. Version 4 is news, and "more" was never loaded, so both are left.
  const Value left = maker.files.RemoveLoaded(
      base::ParseJson(R"([{"key": "ui", "ver": "3"}, {"url": "ui", "ver": 4}, {"url": "more"}])"));
  EXPECT_EQ(base::WriteJson(left), R"([{"url":"ui","ver":4},{"url":"more"}])");

  maker.files.SetLocalFileUpdateCache("never", Value::Record({{"type", 0}}));
  maker.files.SetLocalFileUpdateCache("soon", Value::Record({{"type", 1}, {"time", 500}}));
  maker.files.SetLocalFileUpdateCache("tomorrow", Value::Record({{"type", 2}, {"time", 0}}));
  const auto due = [&] {
    std::string due;
    for (const auto* key : {"never", "soon", "tomorrow", "unknown"}) {
      if (maker.files.GetLocalFileUpdate(key)) due += std::string(key) + " ";
    }
    return due;
  };
  EXPECT_EQ(due(), "unknown ");
  // One millisecond past the 500 of "soon". A key without a record is due from the start, and type
  // 0 is not due even a day later.
  driver.clock.Stall(501);
  EXPECT_EQ(due(), "soon unknown ");
  driver.clock.Stall(86'400'000);
  EXPECT_EQ(due(), "soon tomorrow unknown ");
}

// Symbols of the library are drawn once for each size, filter and alpha.
TEST_F(Pictures, MayBeDrawn) {
  const Ref<Texture> logo = maker.fun.GetTexture("CBmd_logo");
  ASSERT_TRUE(logo);
  EXPECT_EQ(maker.fun.GetTexture("CBmd_logo"), logo);
  // Only scaleX is given, so the width is halved and the height stays.
  const Ref<Texture> half = maker.fun.GetTexture("CBmd_logo", {.width = 8, .scaleX = 0.5});
  EXPECT_EQ(half->width(), int(logo->width() / 2)) << "the scale wins over the size";
  EXPECT_EQ(half->height(), logo->height());
  const Value grey = Value::List({"ColorMatrixFilter_Grey"});
  EXPECT_NE(maker.fun.GetTexture("CBmd_logo", {.filters = grey}), logo);
  EXPECT_NE(maker.fun.GetTexture("CBmd_logo", {.alpha = 0.5}), logo);
  // The variants are kept beside the plain picture and do not push it out.
  EXPECT_EQ(maker.fun.GetTexture("CBmd_logo"), logo);
  EXPECT_FALSE(maker.fun.GetTexture("house"));

  const auto text = maker.fun.createStrCacheBmd("灯");
  const ui::Point size = maker.fun.GetTextSize("灯");
  EXPECT_EQ(size, (ui::Point{text->width() + 5.0, text->height() + 5.0}));
  // However long the text, the bitmap is no wider than 2048.
  EXPECT_EQ(maker.fun.createStrCacheBmd(std::string(9000, 'm'))->width(), 2048);
}

TEST_F(Pictures, MayBeMadeOfColours) {
  const auto column = maker.bitmaps.GetGradientColor(0x80FFFFFF, 10);
  std::string alphas;
  for (int y = 0; y < 10; ++y) alphas += std::to_string(column->Get(0, y) >> 24) + " ";
  // The full alpha is 0x80, which is 128. Two rows at each end fade, with 0 and then half of it,
  // 64; the six between have all of it.
  EXPECT_EQ(alphas, "0 64 128 128 128 128 128 128 64 0 ");
  const auto clear = maker.bitmaps.GetColorBmd(0);
  EXPECT_EQ(clear, maker.bitmaps.GetSource("color_0"));
  EXPECT_EQ(maker.bitmaps.AddSourceByPrefix("p", column), "p0");
  // The number runs on across prefixes, so the second name is q1 and not q0.
  EXPECT_EQ(maker.bitmaps.AddSourceByPrefix("q", column), "q1");

  const auto filter = maker.filters.GetColorMatrixFilter(0.5, 0, 0, 0);
  // A filter is found again under a name made of its four numbers.
  EXPECT_EQ(filter, maker.filters.GetFilter("ColorMatrixFilter_0.5_0_0_0"));
  Build(
      "shop",
      R"([{"type": "add", "key": "a", "showFilters": {"type": "get", "filterName": "ColorMatrixFilter_Grey"}}])");
  const auto item = maker.GetItemByKey("shop", "a");
  EXPECT_EQ(item->filter(), platform::draw2d::ColourMatrix::Grey());
  // A filter given as null takes away the one that showFilters has set.
  maker.ResetItemShow("shop", Value::Record({{"key", "a"}, {"filter", nullptr}}));
  EXPECT_FALSE(item->filter());
}

}  // namespace
