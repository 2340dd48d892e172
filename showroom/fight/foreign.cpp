/*
 * Writes a second version of the first level whose pictures and one opponent come in foreign
 * formats, so that the readers of those formats can be seen at work. Ordinary files of the game
 * are read and decoded, then encoded again and written to the storage behind the same `Files`.
 * `WriteForeignLevel` first makes the opponent, then the level that refers to his folder, and last
 * repacks some pictures under their own paths. The cube and the mask for the hero are computed
 * here, the cube from directions alone and the mask from his skin.
 */
#include "showroom/fight/foreign.h"

#include "base/codec/json.h"
#include "platform/draw2d/texture/picture.h"
#include "tests/platform/draw3d/foreign_files.h"
#include "tests/support/media/packed_picture.h"
#include "world/resources/config.h"

namespace showroom {
namespace {

using base::MakeRef;
using base::Ref;
using base::Value;
using platform::draw2d::Bitmap;
using platform::draw3d::Vec3;

// These keep their paths: `Pack` reads each one and writes the result under the same name.
constexpr const char* kPacked[] = {"res/ui/fight.atf", "res/world/role/hero0/skin.atf",
                                   "res/world/scene/arena1/ground/skin.atf",
                                   "res/world/scene/arena1/town/skin.atf"};

// ---- What the hero mirrors: a street at night

Vec3 LightFrom(Vec3 way) {
  const Vec3 sky(0.45f, 0.4f, 0.7f), haze(1, 0.75f, 0.55f), street(0.5f, 0.3f, 0.35f);
  const Vec3 lamp = glm::normalize(Vec3(-1, 0.7f, -0.6f)),
             sign = glm::normalize(Vec3(1, 0.3f, -0.5f));
  // The lamp and the sign are found by the cosine between unit vectors. A direction through the
  // corner of a cube is about 1.73 long and would pass the limits far too early.
  way = glm::normalize(way);
  // Haze at the horizon turns to sky or street with height: at y = 0.2 the share is 0.5, and from
  // 0.4 on it is held at 1.
  Vec3 light = glm::mix(haze, way.y > 0 ? sky : street, std::min(std::abs(way.y) * 2.5f, 1.0f));
  if (glm::dot(way, lamp) > 0.93f) light = Vec3(1, 0.9f, 0.65f);
  if (glm::dot(way, sign) > 0.95f) light = Vec3(0.35f, 0.95f, 1);
  return light;
}

std::vector<Ref<Bitmap>> Street() {
  constexpr int kSide = 128;
  // To the middle of each side, and along its rows and columns.
  const Vec3 sides[][3] = {
      {{1, 0, 0}, {0, 0, -1}, {0, -1, 0}}, {{-1, 0, 0}, {0, 0, 1}, {0, -1, 0}},
      {{0, 1, 0}, {1, 0, 0}, {0, 0, 1}},   {{0, -1, 0}, {1, 0, 0}, {0, 0, -1}},
      {{0, 0, 1}, {1, 0, 0}, {0, -1, 0}},  {{0, 0, -1}, {-1, 0, 0}, {0, -1, 0}}};
  std::vector<Ref<Bitmap>> faces;
  for (const auto& [middle, right, down] : sides) {
    faces.push_back(MakeRef<Bitmap>(kSide, kSide));
    for (int i = 0; i < kSide * kSide; ++i) {
      // Through the middle of the pixel, not its edge: column 0 gives 1/128 - 1 = -0.992 and
      // column 127 gives 0.992, so neighbouring sides meet without sharing a row.
      const float x = float(2 * (i % kSide) + 1) / kSide - 1,
                  y = float(2 * (i / kSide) + 1) / kSide - 1;
      // No part of the light exceeds 1, so the product fits into a byte; the cast below drops the
      // fraction, 0.65 becoming 165.
      const Vec3 light = LightFrom(middle + right * x + down * y) * 255.0f;
      faces.back()->Set(
          i % kSide, i / kSide,
          0xFF000000 | unsigned(light.r) << 16 | unsigned(light.g) << 8 | unsigned(light.b));
    }
  }
  return faces;
}

// Only his yellow gloves are polished.
Ref<Bitmap> Polish(const Bitmap& skin) {
  auto mask = MakeRef<Bitmap>(skin.width(), skin.height(), 0xFF000000);
  for (int i = 0; i < skin.width() * skin.height(); ++i) {
    // Four bytes to a pixel, rows without gaps. Yellow is much of the first two and little of the
    // third; what fails the test keeps the black the mask began with.
    const std::uint8_t* pixel = skin.pixels() + 4 * i;
    const bool isYellow = pixel[0] > 200 && pixel[1] > 130 && pixel[2] < 110;
    if (isYellow) mask->Set(i % skin.width(), i / skin.width(), 0xFFFFFFFF);
  }
  return mask;
}

class Writer {
 public:
  explicit Writer(platform::storage::Files& files) : files_(files) {}

  void Pack(const std::string& path) { Write(path, PackedPicture({PictureIn(path)})); }
  // The grunt, who has gone through another program.
  void WriteStranger();
  void WriteLevel();

 private:
  static constexpr const char* kHeroSkin = "res/world/role/hero0/skin.atf";

  // The view leads into `read_` and holds until the next `Read` replaces it. Use it up within the
  // same statement, as the callers here do.
  std::string_view Read(const std::string& path) {
    read_ = files_.Read(path);
    return read_->view();
  }
  Ref<Bitmap> PictureIn(const std::string& path) {
    return platform::draw2d::DecodePicture(files_.Read(path)->span()).bitmap;
  }
  void Write(const std::string& path, std::string_view text) { files_.storage().Write(path, text); }

  platform::storage::Files& files_;
  Ref<base::Bytes> read_;
};

void Writer::WriteStranger() {
  using namespace platform::draw3d;
  const std::string from = "res/world/role/grunt/", to = "res/world/role/stranger/";
  Model body = DecodeModel(files_.Read(from + "body.ad3")->span());
  auto& clips = body.parts[0].clips;
  const auto run =
      std::ranges::find(clips, "fastRun", [](const Ref<Clip>& clip) { return clip->name; });
  // Before the erase, which makes `run` invalid. The clip must then leave the body, so that it is
  // found in its own file only.
  Write(to + "run.awd", AwdFile(AwdClip(**run, 1)));
  clips.erase(run);
  Write(to + "body.awd", WriteAwd(body));
  Write(to + "skin.atf", PackedPicture({PictureIn(from + "skin.atf")}));
  Value role = base::ParseJson(Read(from + "data")), running = role["baseAct"]["fastRun"];
  role.Set("mesh", "body.awd");
  running.Set("url", "run.awd");
  Write(to + "data", base::WriteJson(role).value());
}

void Writer::WriteLevel() {
  const std::string from = "res/world/gamelevel/level1/", to = "res/world/gamelevel/foreign/";
  Write(to + "danmu", Read(from + "danmu"));
  Write(to + "street.atf", PackedPicture(Street()));
  Write(to + "polish.atf", PackedPicture({Polish(*PictureIn(kHeroSkin))}));
  Value level = base::ParseJson(Read(from + "data")), grunt = level["monsters"]["grunt"],
        hero = level["gameLevel"]["scene"]["strong"]["master"];
  // The folder that `WriteStranger` fills. The level still calls him "grunt"; only where he is
  // loaded from changes.
  grunt.Set("url", "res/world/role/stranger");
  hero.Set("diffuseTexture", "street.atf");
  hero.Set("diffuseTextureMask", "polish.atf");
  hero.Set("diffuseTextureMethod", "EnvMapMethod");
  hero.Set("diffuseTextureAlpha", 0.5);
  Write(to + "data", base::WriteJson(level).value());
}

}  // namespace

void WriteForeignLevel(platform::storage::Files& files) {
  Writer writer(files);
  writer.WriteStranger();
  writer.WriteLevel();
  // After `WriteLevel`, which takes the mask from the hero's skin: that path is among those
  // written here.
  for (const char* path : kPacked) writer.Pack(path);
}

}  // namespace showroom
