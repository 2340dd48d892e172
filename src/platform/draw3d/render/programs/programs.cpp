/*
 * Lists the programs of the 3D room with their switches and ties them to their uniform blocks and
 * picture units. The constructor fixes the order in which they stand, and surface and shape work
 * out an index from it, so both sides must change together. Build does its work once there is a
 * graphics context, and again when that is replaced.
 */
#include "platform/draw3d/render/programs/programs.h"

#include "platform/draw3d/render/programs/shaders.h"

namespace platform::draw3d {
namespace {

using draw2d::gpu::Program;

// By finish; each can do what those before it can.
constexpr std::array<const char*, kFinishes> kSwitches = {"PLAIN", "LIT",     "SHADOWED",
                                                          "SHINY", "CHANGED", "FULL"};

constexpr std::array<std::pair<const char*, int>, 7> kPictures = {{
    {"picture", Programs::kPicture},
    {"shadows", Programs::kShadows},
    {"bumps", Programs::kBumps},
    {"surroundings0", Programs::kSurroundings},
    {"surroundings1", Programs::kSurroundings + 1},
    {"mask0", Programs::kMasks},
    {"mask1", Programs::kMasks + 1},
}};

// OpenGL sets a sampler's unit in the program that is in use, and the program keeps it.
void Prepare(Program& program) {
  program.Use();
  for (const auto& [name, unit] : kPictures) program.SetUnit(program.Uniform(name), unit);
}

}  // namespace

Programs::Programs() : overlay_("3D overlay", shaders::kOverlayCorners, shaders::kOverlay) {
  for (int finish = 0; finish < kFinishes; ++finish) {
    // Finish 2 gets PLAIN, LIT and SHADOWED, and BY_VERTEX as well, since it is below Shiny.
    std::vector<std::string> switches(kSwitches.begin(), kSwitches.begin() + finish + 1);
    if (static_cast<Finish>(finish) < Finish::Shiny) switches.emplace_back("BY_VERTEX");
    Add("surface", shaders::kSurface, switches);
  }
  // In the order of Programs::Shape, which shape() counts on.
  Add("outline", shaders::kOutline, {"OUTLINE"});
  Add("x-ray", shaders::kXRay, {"BEHIND"});
  Add("x-ray edge", shaders::kXRay, {"BEHIND", "OUTLINE"});
  Add("shadow", shaders::kShadow, {"SHADOW"});
  const std::string blocks = shaders::kBlocks;
  for (const bool scrolls : {false, true}) {
    Program& program = particles_.emplace_back(
        "particles", blocks + shaders::kParticles, blocks + shaders::kParticle,
        scrolls ? std::vector<std::string>{"SCROLLS"} : std::vector<std::string>());
    program.Block("Picture", PictureBlock::kBinding);
    program.Block("Piece", PieceBlock::kBinding);
  }
}

void Programs::Add(const char* name, const char* fragment, std::vector<std::string> switches) {
  const std::string blocks = shaders::kBlocks;
  for (const bool skinned : {false, true}) {
    // The rigid program has been made by then, so the switch reaches just the second.
    if (skinned) switches.emplace_back("SKINNED");
    Program& program =
        pieces_.emplace_back(name, blocks + shaders::kPiece, blocks + fragment, switches);
    program.Block("Picture", PictureBlock::kBinding);
    program.Block("Piece", PieceBlock::kBinding);
    program.Block("Changes", ChangesBlock::kBinding);
    program.Block("Skin", SkinBlock::kBinding);
  }
}

bool Programs::Build() {
  if (context_ == draw2d::gpu::context()) return false;
  for (Program& program : pieces_) Prepare(program);
  for (Program& program : particles_) Prepare(program);
  Prepare(overlay_);
  // Remembered last: if a program throws while it is built, the next call tries again.
  context_ = draw2d::gpu::context();
  return true;
}

Program& Programs::surface(Finish finish, bool skinned) {
  return pieces_[static_cast<std::size_t>(finish) * 2 + skinned];
}

Program& Programs::shape(Shape shape, bool skinned) {
  // Shape 1, skinned, is (6 + 1) * 2 + 1 = 15, as the finishes take the first twelve.
  return pieces_[(kFinishes + static_cast<std::size_t>(shape)) * 2 + skinned];
}

}  // namespace platform::draw3d
