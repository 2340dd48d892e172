/*
 * Checks how the meshes of a view become lists of pieces to draw, and how the shadow map is laid
 * over them. A View first fills a Sight with what its camera sees; the DrawList then sorts that
 * into layers, and FrameShadows() reads both. The tests compare the names in each layer, or follow
 * a fixed point through the shadow map while its caster moves. The last test stands apart and
 * checks the directions in which a shape is blown up.
 */
#include "platform/draw3d/render/pieces/draw_list.h"

#include "platform/draw3d/render/shadow_frame.h"
#include "platform/draw3d/render/shape/outward.h"
#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"
#include "platform/draw3d/shape/primitives.h"
#include "platform/draw3d/view/view.h"

namespace platform::draw3d {
namespace {

using base::MakeRef;

class DrawListTest : public ::testing::Test {
 protected:
  // The camera stays at the origin and looks along z, so the z given to Add() is the distance.
  DrawListTest() { view.SetCamera(MakeRef<Camera>()); }

  Ref<Mesh> Add(const std::string& name, float depth) {
    const auto mesh = MakeRef<Mesh>(box, MakeRef<Material>(0xFFFFFF));
    mesh->name = name;
    mesh->z = depth;
    view.scene->Add(mesh);
    return mesh;
  }
  // Show() must run first: Build() sorts what it left in the sight.
  void Build() {
    view.Show(sight, 1);
    list.Build(sight);
  }
  static std::string NamesOf(const std::vector<Piece>& pieces) {
    std::string names;
    for (const Piece& piece : pieces) names += piece.mesh->mesh->name + " ";
    return names;
  }

  const Ref<Geometry> box = MakeRef<Geometry>(Box(10, 10, 10));
  View view;
  Sight sight;
  DrawList list;
};

TEST_F(DrawListTest, SortsWhatIsSeenIntoLayers) {
  Add("wall", 200);
  // Fully clear, so it appears in no layer, and not among the casters either, though it is told to
  // cast shadows.
  const auto clear = Add("clear", 100);
  clear->alpha = 0;
  clear->castsShadows = true;
  Add("bare", 100)->material = MakeRef<Material>();
  Add("hero", 300)->material->Add(MakeRef<XRay>());
  Add("friend", 300)->layer = Mesh::Layer::Avatar;
  Add("near", 100)->alpha = 0.5f;
  Add("far", 400)->material->blendMode = BlendMode::Add;
  Add("middle", 500)->material->alphaBlending = true;
  Add("spark", 100)->style = "particle";
  // Index 7 follows from the order of the Add() calls above. Blended pieces go from far to near:
  // 400 for "far", 500 - 300 = 200 for "middle", 100 for "near". Without the offset "middle" would
  // come first.
  view.scene->children()[7]->zOffset = 300;  // "middle" comes nearer by it
  Build();
  EXPECT_EQ(NamesOf(list.opaque), "wall ");
  EXPECT_EQ(NamesOf(list.avatars), "hero friend ");
  EXPECT_EQ(NamesOf(list.blended), "far middle near ");
  EXPECT_EQ(NamesOf(list.topmost), "spark ");
  EXPECT_EQ(NamesOf(list.casters), "");
}

TEST_F(DrawListTest, ShadowsKeepStillWhileTheirOwnerMoves) {
  const auto light = MakeRef<Light>(Light::Kind::Direct);
  light->castsShadows = true;
  light->direction = {0.5f, -1, 0.3f};
  light->shadowCoverage = 1;
  const auto caster = Add("caster", 300);
  caster->castsShadows = true;
  Build();
  EXPECT_FALSE(FrameShadows(sight, list)) << "nobody asks for shadows";

  caster->material->shadow.light = light;
  // Gives the place of a scene point in texels of the shadow map, after a fresh build for the
  // caster's present position.
  const auto texelOf = [&](Vec3 point) {
    Build();
    return TransformPoint(FrameShadows(sight, list)->toMap, point) * float(ShadowFrame::kMapSize);
  };
  const Vec3 before = texelOf({0, 0, 300});
  for (const float moved : {0.1f, 0.37f, 2.2f}) {
    caster->x = moved;
    // The point itself stands still, so its shift is that of the map. It must be a whole number of
    // texels; a fraction would sample the edges of shadows anew in each frame and make them
    // flicker.
    const Vec3 shift = texelOf({0, 0, 300}) - before;
    EXPECT_NEAR(shift.x, std::round(shift.x), 0.01) << moved;
    EXPECT_NEAR(shift.y, std::round(shift.y), 0.01) << moved;
  }
}

TEST(Outward, LeavesEveryFaceByTheSameWayAndDoesNotTear) {
  const Shape shape = Box(2, 2, 2);
  const std::vector<Vec3> outward = OutwardOf(shape);
  for (std::size_t i = 0; i < outward.size(); ++i) {
    // The box's corners lie at 1 or -1 on each axis, so moving every face out by 1 asks for just
    // the corner's own position. A normal of length 1 would give about 0.58 on each axis and too
    // thin a rim, and separate directions for each face would tear the corner open.
    EXPECT_NEAR(glm::distance(outward[i], shape.vertices[i].position), 0, 1e-3) << i;
  }
}

}  // namespace
}  // namespace platform::draw3d
