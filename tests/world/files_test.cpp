// Models and scenes as they come from files: whole, in archives, and broken.
#include <gtest/gtest.h>

#include "base/codec/zip.h"
#include "platform/draw3d/material/material.h"
#include "platform/draw3d/model/ad3.h"
#include "platform/draw3d/shape/terrain.h"
#include "tests/platform/draw3d/figure.h"
#include "tests/platform/draw3d/foreign_files.h"
#include "tests/support/errors.h"
#include "tests/support/fight/world.h"

namespace {

using base::MakeRef;
using base::Ref;
using world::DisplayObject;
using world::WorldEvent;

// Figures of particles need no model file.
constexpr char kDust[] = R"({"ver":"2.00","mesh":"dust//dust.awp","baseAct":{
    "readySide":{"show":[{"fight":{"none_area":[{"x":-5,"y":0,"z":-5,"width":10,"height":9,"depth":10}]}}]},
    "hit":{"show":[{"fight":{"breakoff_enmy":0}}]}}})";

// A test world whose storage already holds the role "dust", which needs no model file. Tests can
// ask for it at once, or use it as the good neighbour of a broken role.
struct Shelf : TestWorld {
  Shelf() { Write("res/world/role/dust/data", kDust); }

  void Write(const std::string& path, std::string_view text) { files.storage().Write(path, text); }
  // Gives back an object whose role is still to come: the files are read while Comes ticks. The
  // object is not put into the scene, so the caller holds it for as long as it is needed, and adds
  // it himself if it shall act.
  Ref<DisplayObject> Ask(const std::string& role, const std::string& id = "somebody") {
    auto object = MakeRef<DisplayObject>(world);
    object->id = id;
    object->SetURL("res/world/role/" + role);
    return object;
  }
  // Ticks until `done`, while other threads read.
  template <class Done>
  bool Comes(Done done) {
    // At most 200 rounds, so that something which fails to come ends in a failed test and not in a
    // hanging one. The condition is asked before each round, so nothing ticks if it is met
    // already. With a condition that is always false this passes exactly 200 ticks, which some
    // tests use to give a late file its chance.
    for (int i = 0; i < 200 && !done(); ++i) {
      // The workers come first, so that what they have read can be taken up by the tick of the
      // same round.
      time.workers.Settle();
      Tick();
    }
    // Asked once more, as the last round may have been the one that brought it.
    return done();
  }
};

TEST(Models, WhoCannotBeReadIsToldOnceAndTheNextOneComes) {
  Shelf shelf;
  const ReportedErrors errors;
  // One role for each way to fail: no data at all (nullptr, so nothing is written), JSON that
  // breaks off, a version too new, a mesh of a format that is not read, and good data whose mesh
  // file does not exist.
  const std::pair<const char*, const char*> broken[] = {
      {"missing", nullptr},
      {"noJson", R"({"ver":)"},
      {"ofTomorrow", R"({"ver":"3.00","mesh":"a.ad3"})"},
      {"otherFormat", R"({"ver":"2.00","mesh":"a.3ds"})"},
      {"bodiless", R"({"ver":"2.00","mesh":"a.ad3"})"}};
  // Holds the objects until their loads have failed, as the listeners hang on them.
  std::vector<Ref<DisplayObject>> objects;
  std::vector<std::string> failed;
  for (const auto& [name, data] : broken) {
    if (data) shelf.Write(std::string("res/world/role/") + name + "/data", data);
    objects.push_back(shelf.Ask(name, name));
    // The name is copied into the listener, because it is called long after this round of the
    // loop.
    objects.back()->Listen(WorldEvent::LOAD_ERROR,
                           [&failed, name = name](base::Event&) { failed.push_back(name); });
  }
  // Asked for last, behind the five broken ones: if one of them stopped the loading, this role
  // would not come. The wait looks at nothing else, so the counts below also demand that all five
  // failures were told by then, each of them once.
  const auto dust = shelf.Ask("dust");
  ASSERT_TRUE(shelf.Comes([&] { return dust->role() != nullptr; }));
  EXPECT_EQ(failed.size(), std::size(broken));
  EXPECT_EQ(errors.texts.size(), std::size(broken));
  ASSERT_TRUE(dust->bound());
  // The 9 is the height of none_area in kDust, so the bounds come from the data and not from a
  // mesh.
  EXPECT_EQ(dust->bound()->size.y, 9);
  // The 0 in the data has to arrive as false, and not count as set because the key is there.
  EXPECT_FALSE(dust->role()->Find("hit")->frames[0].breakoff_enmy);
}

// The player may leave while a worker reads.
TEST(Models, AreReadToTheEndWhenTheProgramEnds) {
  const Temporary folder;
  HandTime time;
  using platform::storage::Files;
  auto files =
      std::make_unique<Files>(time, Files::Places{folder.path("game"), folder.path("own")});
  files->storage().Write("res/world/role/dust/data", kDust);
  // Made while the files exist, but Init is called only after they are destroyed. The config must
  // therefore hold on to whatever it reads with, and not to the Files object itself.
  world::Config dust(*files);
  files.reset();
  dust.Init("res/world/role/dust");
  EXPECT_EQ(dust.data["ver"].text(), "2.00");
}

// Beside the model or in its archive.
TEST(Models, AnActionWithAFileOfItsOwnIsShownAsSoonAsItHasCome) {
  namespace draw3d = platform::draw3d;
  // Five actions, each with another source: "bend" has no url and is in the body's file, "wave"
  // has a file of its own, "lost" names a file that is not there, and "bow" and "mute" share
  // bow.awd, which holds a clip for "bow" alone.
  constexpr char kDancer[] = R"({"ver":"2.00","mesh":"body.ad3",
      "texture":{"skin":{"url":"skin.png"}},"mesh_texture":{"body":["skin"],"hat":["skin"]},"baseAct":{
      "bend":{"show":[{},{},{},{}]},"lost":{"url":"lost.ad3anim","show":[{},{}]},
      "bow":{"url":"bow.awd","show":[{},{}]},"mute":{"url":"bow.awd","show":[{},{}]},
      "wave":{"url":"wave.ad3anim","show":[{},{},{},{},{},{},{},{},{},{},{},{}]}}})";
  // The bow is copied from the body before the hat is added, so bow.awd has one part fewer than
  // the model it is played on. The wave has clips and no parts.
  draw3d::Model body = draw3d::MakeFigure(), wave, bow = body;
  body.parts.push_back({"hat", MakeRef<draw3d::Geometry>(draw3d::Box(4, 4, 4)), {}, {}});
  wave.clips.push_back(draw3d::MakeClip("wave", {}, true));
  // Replaces the clips the figure came with, so that "bow" is the only one in this file.
  bow.parts[0].clips = {draw3d::MakeClip("bow", {}, true)};  // the whole figure comes with it
  const base::ZipEntry files[] = {{"data", MakeRef<base::Bytes>(kDancer)},
                                  {"body.ad3", MakeRef<base::Bytes>(draw3d::WriteAd3(body))},
                                  {"skin.png", platform::draw2d::EncodePng({1, 1})},
                                  {"wave.ad3anim", MakeRef<base::Bytes>(draw3d::WriteAd3(wave))},
                                  {"bow.awd", MakeRef<base::Bytes>(draw3d::WriteAwd(bow))}};
  Shelf shelf;
  // The same five files are stored twice: loose in the folder of "beside", and as one archive that
  // takes the place of the data file of "packed". Urls in the data must lead to the same bytes
  // either way.
  for (const auto& [name, bytes] : files) {
    shelf.Write("res/world/role/beside/" + name, bytes->view());
  }
  shelf.Write("res/world/role/packed/data", base::WriteZip(files)->view());
  for (const char* role : {"beside", "packed"}) {
    const ReportedErrors errors;
    // Two objects share one role, so a clip that arrives for the role meets one who still wants it
    // and one who does not.
    const auto dancer = shelf.Ask(role), other = shelf.Ask(role, "other");
    for (const auto& object : {dancer, other}) shelf.world.scene.AddObject(object);
    ASSERT_TRUE(shelf.Comes([&] { return dancer->role() && other->role(); })) << role;
    // Gives the name of the clip that the first mesh plays, or an empty text while there is none.
    const auto shown = [](const Ref<DisplayObject>& object) {
      const auto& clip = object->bodyList()[0]->animator->clip();
      return clip ? clip->name : "";
    };
    dancer->PlayAction("wave");
    other->PlayAction("wave");
    // He asks for the wave and changes his mind before its file can have come.
    other->PlayAction("bend");
    shelf.Tick(2);
    ASSERT_TRUE(shelf.Comes([&] { return shown(dancer) == "wave"; })) << role;
    EXPECT_GT(dancer->currentFrame(), 0);
    // The action went on counting frames while its file was being read. The late clip has to join
    // at the current frame: at frame 5 its time is 5 * kFrameMs, and not 0.
    EXPECT_NEAR(dancer->bodyList()[0]->animator->time(),
                dancer->currentFrame() * draw3d::Clip::kFrameMs, 0.01);
    // Runs all 200 rounds, so that the wave has surely arrived for him as well before it is
    // checked that it did not push out "bend".
    shelf.Comes([] { return false; });
    EXPECT_EQ(shown(other), "bend");  // he does something else by now
    // Each silent action is played twice, as the second try must not be told again. What was shown
    // before stays, so the figure does not freeze or vanish.
    for (const char* silent : {"lost", "mute", "lost", "mute"}) {
      dancer->PlayAction(silent, {.force = true});
      shelf.Comes([] { return false; });
      EXPECT_EQ(shown(dancer), "wave");
    }
    // One for the file that is missing and one for the clip that bow.awd lacks, though there were
    // four attempts.
    EXPECT_EQ(errors.texts.size(), 2u);
    // No tick lies between this and the check: bow.awd was read for "mute" already, and its clip
    // is there at once.
    dancer->PlayAction("bow");
    EXPECT_EQ(shown(dancer), "bow");
  }
}

// As md5mesh files have them.
TEST(Models, MeshesOnOneSkeletonMoveTogether) {
  using namespace platform::draw3d;
  Shelf shelf;
  shelf.Write("res/world/role/twofold/data", R"({"ver":"2.00","mesh":"body.md5mesh",
      "texture":{"skin":{"url":"skin.png"}},"mesh_texture":{"body":["skin"],"head":["skin"]},
      "baseAct":{"readySide":{"show":[{},{}]}}})");
  Model figure = MakeFigure();
  // The head is a copy of the body, bones and clips included, so the file describes two meshes on
  // the same skeleton.
  figure.parts.push_back(figure.parts[0]);
  figure.parts[1].name = "head";
  shelf.Write("res/world/role/twofold/body.md5mesh", WriteMd5(figure));
  shelf.Write("res/world/role/twofold/skin.png", platform::draw2d::EncodePng({1, 1})->view());
  const auto twofold = shelf.Ask("twofold");
  ASSERT_TRUE(shelf.Comes([&] { return twofold->role() != nullptr; }));
  twofold->PlayAction("readySide", {.angle = 90, .force = true});
  const auto& meshes = twofold->bodyList();
  ASSERT_EQ(meshes.size(), 2u);
  // The very same animator, and not an equal one: a single clock moves both meshes, so they cannot
  // drift apart.
  EXPECT_EQ(meshes[1]->animator, meshes[0]->animator);
  // The angle must reach each mesh and not just the first.
  EXPECT_EQ(meshes[1]->rotationY, 90);
}

TEST(Models, MayComeFromOtherPrograms) {
  using namespace platform::draw3d;
  Shelf shelf;
  shelf.Write("res/world/role/guest/data", R"({"ver":"2.00","mesh":"guest.awd",
      "texture":{"skin":{"url":"skin.png"}},"mesh_texture":{"body":["skin"]}})");
  shelf.Write("res/world/role/guest/skin.png", platform::draw2d::EncodePng({1, 1})->view());
  shelf.Write("res/world/role/guest/guest.awd", WriteAwd(MakeFigure()));
  const auto guest = shelf.Ask("guest");
  ASSERT_TRUE(shelf.Comes([&] { return guest->role() != nullptr; }));
  // The model is found under the folder of its role. Its data names no actions, so "bend" can only
  // have come out of the awd file.
  const auto model = shelf.world.resources.Get("res/world/role/guest");
  ASSERT_EQ(model->mesh.size(), 1u);
  EXPECT_EQ(model->mesh[0].name, "body");
  EXPECT_TRUE(model->mesh[0].clips->Has("bend"));
}

// An opponent whom nobody sees would be worse than none.
TEST(Models, EachMeshHasATexture) {
  Shelf shelf;
  // In the first case the names differ in a capital letter alone, so they are compared exactly and
  // the mesh counts as having no texture. In the second the mesh is named rightly, but "fur" is
  // not among the textures, which are empty.
  const std::pair<std::string, std::string> cases[] = {
      {R"({"Body":["skin"]})", "no texture for mesh 'body'"},
      {R"({"body":["fur"]})", "no texture 'fur'"}};
  for (const auto& [textures, error] : cases) {
    const ReportedErrors errors;
    shelf.Write("res/world/role/bare/body.ad3",
                base::Bytes(WriteAd3(platform::draw3d::MakeFigure())).view());
    // The second round writes other data to the same place and expects another message. A role
    // that failed must be read anew when it is asked for again.
    shelf.Write("res/world/role/bare/data",
                R"({"ver":"2.00","mesh":"body.ad3","texture":{},"mesh_texture":)" + textures + "}");
    const auto bare = shelf.Ask("bare");
    ASSERT_TRUE(shelf.Comes([&] { return !errors.texts.empty(); }));
    EXPECT_EQ(errors.texts[0], "model: res/world/role/bare: " + error);
  }
}

// Keeps what bodies of particles are made from.
struct Bodies : world::Effects {
  // No effect is started, and the empty reference says so. The record is kept for the test to look
  // into.
  Ref<world::ParticleEffect> Start(const Particle& particle) override {
    records.push_back(particle.record);
    return {};
  }
  std::vector<base::Value> records;
};

TEST(Models, OfParticlesMayBeShownBeforeAllOthers) {
  Shelf shelf;
  Bodies bodies;
  shelf.world.SetEffects(&bodies);
  for (const bool isShowAll : {false, true}) {
    const auto dust = shelf.Ask("dust");
    // Set after the url but before anything has ticked. The body is made when the role comes, so
    // the flag must still find its way into the record.
    dust->isShowAll = isShowAll;
    ASSERT_TRUE(shelf.Comes([&] { return dust->role() != nullptr; }));
    // The last record belongs to the object of this round, as the first round has left its own
    // behind. A flag that is not set shows as -1, not as 0.
    EXPECT_EQ(bodies.records.back()["isShowAll"].toInt(), isShowAll ? 1 : -1);
  }
  // The bodies are declared after the shelf and so are destroyed before it. The world must let go
  // of them first.
  shelf.world.SetEffects(nullptr);
}

// Three blocks, 1000 apart, with the written places in the middle one: block i lies at (i - 1) *
// 1000. The url "lamp" is looked for inside the archive, while the ground's full path leads to a
// role outside of it.
constexpr char kEndless[] = R"({"terrian":{"mainId":"ground","repeat":{"offsetX":1000,"objNum":3}},
    "camera":{"class":"none"},"weight":2,"music":"march.mp3",
    "object":[{"id":"lamp","url":"lamp","x":40,"cross":1},
              {"id":"ground","url":"res/world/role/dust","x":0,"scale":2,"scaleY":3}]})";

TEST(Scenes, AnArchiveHoldsBlocksThatStandSideBySide) {
  Shelf shelf;
  const base::ZipEntry entries[] = {{"data", MakeRef<base::Bytes>(kEndless)},
                                    {"lamp/data", MakeRef<base::Bytes>(kDust)},
                                    {"march.mp3", MakeRef<base::Bytes>("tata")}};
  std::string music;
  shelf.world.PlayMusic = [&](const std::string& file) { music = file; };
  shelf.files.storage().Write("res/world/scene/endless/data", base::WriteZip(entries)->span());
  // A count and not a flag, so that a second call during the three further ticks would be noticed.
  int ready = 0;
  shelf.world.map.Init("res/world/scene/endless", [&] { ++ready; });
  ASSERT_TRUE(shelf.Comes([&] { return ready > 0; }));
  shelf.Tick(3);
  EXPECT_EQ(ready, 1);
  const auto& scene = shelf.world.scene;
  // Two objects in each of three blocks.
  EXPECT_EQ(scene.count(), 6u);
  // The first block keeps the plain ids, the others get "_repeat_1" and "_repeat_2". The lamp's x
  // of 40 becomes 40 - 1000 = -960, then 40, then 1040.
  const std::pair<const char*, double> places[] = {
      {"lamp", -960}, {"lamp_repeat_1", 40}, {"lamp_repeat_2", 1040}, {"ground_repeat_2", 1000}};
  for (const auto& [id, x] : places) {
    const DisplayObject* object = scene.GetObject(id);
    ASSERT_TRUE(object && object->role()) << id;
    EXPECT_EQ(object->place(), (common::Vector{x, 0, 0})) << id;
  }
  const auto& halves = scene.GetObject("lamp")->pointer->children();
  EXPECT_TRUE(std::any_of(halves.begin(), halves.end(), [](const auto& node) {
    return node->name == "lamp_CrossTexutre_2";  // it has its model, too
  }));
  // The name handed to PlayMusic must be one that Files can read, though the music lies within the
  // archive.
  const auto march = shelf.files.Read(music);
  ASSERT_TRUE(march) << music;
  EXPECT_EQ(march->view(), "tata");
  // "scale" sets both directions, and "scaleY" then has the last word on its own: 2 across, 3
  // upwards.
  EXPECT_EQ(scene.GetObject("ground")->scaleX(), 2);
  EXPECT_EQ(scene.GetObject("ground")->scaleY(), 3);
}

TEST(Scenes, AndModelsMayBeScripts) {
  Shelf shelf;
  // The variables of the class stand for the keys of a JSON file. The constructor fills them, so
  // the data is complete only once an instance has been made.
  shelf.Write("res/world/role/clone/data", R"(class Clone {
      var ver = "2.00"; var mesh; var baseAct = {};
      function Clone() { mesh = "dust//dust.awp"; baseAct.hit = {show: [{}, {}]}; }
    })");
  shelf.Write("res/world/scene/written/data", R"(class Written {
      var terrian = {}; var camera = {}; var object = [];
      function Written() {
        camera["class"] = "none";
        for (var i = 0; i < 3; i++) { object.push({id: "c" + i, url: "res/world/role/clone", x: i * 50}); }
      }
    })");
  bool ready = false;
  shelf.world.map.Init("res/world/scene/written", [&] { ready = true; });
  ASSERT_TRUE(shelf.Comes([&] { return ready; }));
  const DisplayObject* last = shelf.world.scene.GetObject("c2");
  ASSERT_TRUE(last && last->role());
  // The loop in the script gives c0, c1 and c2 an x of 0, 50 and 100.
  EXPECT_EQ(last->x(), 100);
  EXPECT_EQ(last->role()->Find("hit")->frames.size(), 2u);
}

TEST(Scenes, MayCallTheirThingsByNumbers) {
  Shelf shelf;
  shelf.Write("res/world/scene/counted/data", R"({"terrian":{},"camera":{"class":"none"},
      "object":[{"id":7,"url":"res/world/role/dust","blendMode":"add"}]})");
  bool ready = false;
  shelf.world.map.Init("res/world/scene/counted", [&] { ready = true; });
  ASSERT_TRUE(shelf.Comes([&] { return ready; }));
  const DisplayObject* lamp = shelf.world.scene.GetObject("7");
  ASSERT_TRUE(lamp);
  // The data has the number 7, the object has the text "7". The config is looked up by the object,
  // so both must count as the same id.
  EXPECT_EQ(shelf.world.map.GetConfig(*lamp)["blendMode"].text(), "add");
}

TEST(Scenes, OneThatWasSetAsideComesBackAsItWas) {
  Shelf shelf;
  shelf.Write("res/world/scene/first/data",
              R"({"terrian":{},"camera":{"class":"none"},"weight":2,"music":"march.mp3",
                  "object":[{"id":"hut","url":"res/world/role/dust","x":7}]})");
  shelf.Write("res/world/scene/second/data",
              R"({"terrian":{},"camera":{"class":"none"},"music":"waltz.mp3",
                  "object":[{"id":"hut","url":"res/world/role/dust","x":90}]})");
  std::vector<std::string> music;
  shelf.world.PlayMusic = [&](const std::string& file) {
    // Keeps the bare file name. Without a slash rfind gives npos, and npos + 1 is 0, so the whole
    // text stays.
    music.push_back(file.substr(file.rfind('/') + 1));
  };
  auto& map = shelf.world.map;
  const auto load = [&](const std::string& name) {
    bool ready = false;
    map.Init("res/world/scene/" + name, [&] { ready = true; });
    return shelf.Comes([&] { return ready; });
  };
  ASSERT_TRUE(load("first"));
  // Held here, because the next scene has a "hut" of its own and the two must be told apart.
  const Ref<DisplayObject> hut(shelf.world.scene.GetObject("hut"));
  map.SetAside();
  EXPECT_EQ(shelf.world.scene.count(), 0u);
  EXPECT_FALSE(hut->visible());
  ASSERT_TRUE(load("second"));
  // The second scene names no weight and gets 1, not the 2 of the scene before it.
  EXPECT_EQ(map.weightFactor, 1);
  map.BringBack();
  // The same object as before, not a new one made from the data: whatever happened to it in the
  // fight is kept.
  EXPECT_EQ(shelf.world.scene.GetObject("hut"), hut.get());
  EXPECT_TRUE(hut->visible());
  EXPECT_EQ(map.weightFactor, 2);
  // Coming back starts the first scene's music again, so the march is heard twice.
  EXPECT_EQ(music, (std::vector<std::string>{"march.mp3", "waltz.mp3", "march.mp3"}));
}

TEST(Scenes, AHeightMapIsALandscapeBelowTheSceneryUnlessItIsHidden) {
  using platform::draw2d::Bitmap;
  Shelf shelf;
  const auto land = platform::draw2d::EncodePng(*MakeRef<Bitmap>(4, 4, 0xFF800000));
  // A reference to the living list, so that each later size() counts what stands in the view at
  // that moment.
  const auto& nodes = shelf.world.view->scene->children();
  const std::size_t before = nodes.size();
  const auto load = [&](const char* scene, std::string_view heights, const std::string& visible) {
    const std::string folder = std::string("res/world/scene/") + scene;
    shelf.Write(folder + "/heights.png", heights);
    shelf.Write(folder + "/data",
                R"({"terrian":{"heightmap":"heights.png","width":100,"height":20,"depth":50,
                    "segmentsW":2,"segmentsH":2,"x":40,"mainId":"hut")" +
                    visible + R"(},"camera":{"class":"none"},"methodArr":[{"type":"FogMethod"}],
                    "object":[{"id":"hut","url":"res/world/role/dust","x":7,"z":9}]})");
    bool ready = false;
    shelf.world.map.Init(folder, [&] { ready = true; });
    EXPECT_TRUE(shelf.Comes([&] { return ready; })) << scene;
    // Nodes beyond those of the empty world. The numbers can be compared because each Init clears
    // away the scene before it; otherwise they would add up.
    return nodes.size() - before;
  };
  // The scene without its landscape is the measure for the next two: a broken picture must add
  // nothing, a good one exactly one node.
  const std::size_t scenery = load("hidden", land->view(), R"(,"visible":false)");
  {
    const ReportedErrors errors;
    EXPECT_EQ(load("broken", "no picture", ""), scenery);  // it is told, and the scene goes on
    EXPECT_EQ(errors.texts.size(), 1u);
  }
  ASSERT_EQ(load("hills", land->view(), ""), scenery + 1);
  // Searches anew at each call, since the landscape comes and goes with its scene. Gives null if
  // there is none.
  const auto terrain = [&]() -> const platform::draw3d::Mesh* {
    for (const auto& node : nodes) {
      const auto* mesh = dynamic_cast<const platform::draw3d::Terrain*>(node.get());
      if (mesh) return mesh;
    }
    return nullptr;
  };
  ASSERT_TRUE(terrain());
  // The landscape is placed from the main object: the hut's x of 7 and the terrain's own 40 make
  // 47, and z is the hut's 9.
  EXPECT_EQ(terrain()->x, 47);
  EXPECT_EQ(terrain()->z, 9);
  EXPECT_LT(terrain()->y, 0);
  // The fog of the scene has to cover the ground, too.
  EXPECT_EQ(terrain()->material->colorMethods().size(), 1u);
  // Setting aside takes the landscape out of the view but keeps it, so it can return. Release lets
  // it go for good.
  shelf.world.map.SetAside();
  EXPECT_FALSE(terrain());
  shelf.world.map.BringBack();
  EXPECT_TRUE(terrain());
  shelf.world.map.Release();
  EXPECT_FALSE(terrain());
}

}  // namespace
