#include "content/tool/figures/make_figures.h"

#include <fmt/format.h>

#include "content/tool/figures/motion/animator.h"
#include "content/tool/figures/scene_files.h"
#include "content/tool/figures/shape/mesh_builder.h"
#include "content/tool/figures/shape/round.h"
#include "content/tool/write_file.h"
#include "platform/draw3d/material/method.h"
#include "platform/draw3d/model/ad3.h"

namespace content::figures {
namespace {

namespace fs = std::filesystem;
namespace draw3d = platform::draw3d;

// What one clip file makes of a figure.
struct Use {
  std::string clips, model;
  float degrees;  // hub figures face the viewer, fighters face +x
  float visible;  // units; rounder than that it need not be
};

draw3d::Shape ShapeOf(const Mesh& mesh, bool skinned) {
  draw3d::Shape shape;
  shape.jointsPerVertex = skinned ? 3 : 0;
  shape.indices = mesh.indices;
  for (const SubMesh& part : mesh.parts)
    shape.subMeshes.push_back({part.name, part.first, part.count});
  for (const Vertex& from : mesh.vertices) {
    draw3d::Vertex& to = shape.vertices.emplace_back();
    to.position = from.position;
    to.normal = from.normal;
    to.uv = from.uv;
    std::copy(from.joints.begin(), from.joints.end(), to.joints.begin());
    std::copy(from.weights.begin(), from.weights.end(), to.weights.begin());
  }
  return shape;
}

// One entry is enough for a joint that keeps still.
template <class T>
void Shorten(std::vector<T>& entries) {
  const bool still = std::all_of(entries.begin(), entries.end(),
                                 [&](const T& entry) { return entry == entries.front(); });
  if (still) entries.resize(1);
}

base::Ref<draw3d::Clip> ClipOf(const Clip& clip, std::size_t joints) {
  std::vector<draw3d::Clip::Track> tracks(joints);
  for (std::size_t joint = 0; joint < joints; ++joint) {
    for (const RigPose& frame : clip.frames) {
      tracks[joint].rotations.push_back(frame[joint].rotation);
      tracks[joint].positions.push_back(frame[joint].position);
    }
    Shorten(tracks[joint].rotations);
    Shorten(tracks[joint].positions);
  }
  const int frames = static_cast<int>(clip.frames.size());
  return base::MakeRef<draw3d::Clip>(clip.name, frames, clip.loops, std::move(tracks));
}

void Save(const Model& model, const fs::path& path) {
  draw3d::Model file;
  draw3d::ModelPart& part = file.parts.emplace_back();
  part.name = model.mesh.name;
  part.geometry = base::MakeRef<draw3d::Geometry>(ShapeOf(model.mesh, !model.joints.empty()));
  if (!model.joints.empty()) {
    std::vector<draw3d::Joint> joints;
    for (const Joint& joint : model.joints) {
      const glm::vec3 from = joint.parent < 0 ? glm::vec3(0) : model.joints[joint.parent].place;
      joints.push_back({joint.name, joint.parent, {joint.place - from, glm::quat(1, 0, 0, 0)}});
    }
    part.skeleton = base::MakeRef<draw3d::Skeleton>("rig", std::move(joints));
  }
  for (const Clip& clip : model.clips) part.clips.push_back(ClipOf(clip, model.joints.size()));
  WriteFile(path, draw3d::WriteAd3(file));
  fmt::print("{}: {} triangles, {} clips\n", path.filename().string(),
             model.mesh.indices.size() / 3, model.clips.size());
}

// High enough that the ground does not hide the line round the soles.
const float kSole = 1.35f * draw3d::Outline().size;

void MakeFigure(const fs::path& folder, const std::string& name, const std::vector<Use>& uses) {
  auto figure = ReadFigure((folder / "figures" / (name + ".txt")).string());
  const Canvas texture = PaintTexture(figure.patches);
  texture.Save((folder / "built" / (name + ".png")).string());
  for (const Use& use : uses) {
    Figure round = figure;
    for (Shape& shape : round.shapes) Round(shape, use.visible);
    Model model{BuildMesh(round, {texture.width(), texture.height()}), figure.rig.joints(), {}};
    const Animator animator(figure.rig);
    for (const auto& timeline : ReadTimelines((folder / "clips" / use.clips).string())) {
      model.clips.push_back(animator.Bake(timeline));
    }
    Stand(model, kSole);
    StayAbove(model, kSole);
    Turn(model, use.degrees);
    Save(model, folder / "built" / use.model);
  }
}

// A stage becomes a scene directory with a resource directory for each object; other things become
// NAME.ad3 and NAME.png.
void MakeScenery(const fs::path& folder, const std::string& name) {
  auto scenery = SceneryReader().Read((folder / "scenery" / (name + ".txt")).string());
  const bool isStage = scenery.stage.width > 0;
  const fs::path built = isStage ? folder / "built/scenes" / name : folder / "built";
  for (auto& object : scenery.objects) {
    const fs::path own = isStage ? built / object.name : built;
    Canvas texture(1, 1);
    const Model model{object.solid.Finish(texture), object.timeline.joints(),
                      object.timeline.Bake()};
    Save(model, own / (isStage ? "body.ad3" : object.name + ".ad3"));
    texture.Save((own / (isStage ? "skin.atf" : object.name + ".png")).string());
    if (isStage) WriteObjectData(own);
  }
  if (isStage) WriteScene(scenery, built);
}

}  // namespace

void MakeFigures(const fs::path& folder) {
  constexpr float kFacesRight = -90;
  constexpr float kFromAfar = 0.25f, kFromCloseBy = 0.12f;
  for (const auto& entry : fs::directory_iterator(folder / "figures")) {
    const std::string name = entry.path().stem().string();
    std::vector<Use> uses = {{name + "_fight.txt", name + "_fight.ad3", kFacesRight, kFromAfar}};
    if (fs::exists(folder / "clips" / (name + "_hub.txt"))) {
      uses.push_back({name + "_hub.txt", name + "_hub.ad3", 0, kFromCloseBy});
    }
    MakeFigure(folder, name, uses);
  }
  for (const char* scenery : {"arena1", "arena2", "props"}) MakeScenery(folder, scenery);
}

}  // namespace content::figures
