#include "shell/start/pictures.h"

#include "content/sheets.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "platform/app/application.h"
#include "platform/draw2d/text/font.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace shell {

using platform::draw2d::Atlas, platform::draw2d::Texture;

namespace {

// Several names may mean one face.
void LoadFonts(core::Ground& ground) {
  std::map<std::string, std::pair<base::Ref<Texture>, base::Ref<base::Bytes>>> faces;
  for (const auto& [name, file] : content::FontRes) {
    auto& [glyphs, description] = faces[file];
    if (!description) {
      description = ground.files.Read(std::string(file) + ".fnt");
      const std::string name = std::string(file) + ".png";
      const auto picture = ground.files.Read(name);
      if (picture) glyphs = Texture::Load(ground.app.time.workers, picture, {}, {.file = name});
    }
    if (glyphs && description) {
      platform::draw2d::RegisterBitmapFont(name, glyphs, description->view());
    }
  }
}

}  // namespace

void LoadPictures(ui::SLUIMaker& maker, base::Callback<> done) {
  core::Ground& ground = maker.game.ground;
  for (const auto& [name, x, y, width, height] : content::ScaleGridCfg) {
    maker.grids.RegistScaleGrid(name, {double(x), double(y), double(width), double(height)});
  }
  LoadFonts(ground);
  const auto left = std::make_shared<std::size_t>(std::size(content::TextureRes));
  for (const auto& [url, name, xml] : content::TextureRes) {
    const auto loaded = [left, done](const std::string&) {
      if (--*left == 0) done();
    };
    const auto sheet =
        Texture::Load(ground.app.time.workers, ground.files.Read(url), loaded, {.file = url});
    maker.atlas.SetTextureAtlas(base::MakeRef<Atlas>(sheet, xml), name);
  }
}

}  // namespace shell
