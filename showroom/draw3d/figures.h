// figures.h
// The models among the program's files, dressed and ready to stand in a scene.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/draw3d/scene/light.h"
#include "platform/draw3d/scene/mesh.h"
#include "platform/draw3d/view/view.h"
#include "platform/storage/files.h"

namespace platform::app {
class Application;
}
namespace platform::draw2d {
class Texture;
}

namespace showroom {

// Draws a view over the whole surface.
void Open(const base::Ref<platform::draw3d::View>& view, platform::app::Application& app);

class Figures {
 public:
  static constexpr std::uint32_t kInk = 0x141B2D;  // of outlines

  explicit Figures(base::Time& time);

  // Where each model file lies, sorted.
  const std::vector<std::string>& files() const { return files_; }
  // The first file whose path holds this text; throws when there is none.
  std::string Find(std::string_view text) const;

  // With its own material and animator; its further parts hang on the first. Figures are drawn as in
  // a comic, scenery has its lines in the model. Throws for a file that is missing or broken.
  base::Ref<platform::draw3d::Mesh> Make(const std::string& file) const;

  // From the top left, as the stages have it.
  const base::Ref<platform::draw3d::Light>& light() const { return light_; }
  const base::Ref<platform::draw3d::LightPicker>& lights() const { return lights_; }

 private:
  base::Ref<platform::draw2d::Texture> TextureOf(const std::string& file) const;

  platform::storage::Files storage_;
  std::vector<std::string> files_;
  base::Ref<platform::draw3d::Light> light_;
  base::Ref<platform::draw3d::LightPicker> lights_;
};

}  // namespace showroom
