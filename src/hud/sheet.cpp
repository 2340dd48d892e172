#include "hud/sheet.h"

#include "core/game_manager.h"
#include "core/ground.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "device/system/equipment.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/place/sl_window_manager.h"

namespace hud {

Sheet::Sheet(ui::SLUIMaker& maker)
    : maker(maker),
      gameWidth(static_cast<int>(maker.game.ground.device.equipment.gameSize().width)),
      gameHeight(static_cast<int>(maker.game.ground.device.equipment.gameSize().height)) {
  maker.windows->AddMiddleView(Ref<Node>(this));
  Listen(platform::draw2d::event::kTouch, [](base::Event& event) { event.Stop(); });
}

core::Ground& Sheet::ground() const { return maker.game.ground; }

Ref<Texture> Sheet::picture(std::string_view name) const { return maker.atlas.GetTexture(name); }

Ref<Image> Sheet::AddBack(const Ref<Texture>& texture) {
  const auto back = MakeRef<Image>(texture);
  back->SetWidth(gameWidth);
  back->SetHeight(gameHeight);
  Add(back);
  return back;
}

std::string Sheet::PlaySound(const std::string& sound) const {
  return ground().device.sounds.PlaySound(sound);
}

void Sheet::StopSound(std::string& key) const {
  if (!key.empty()) ground().device.sounds.StopSound(key);
  key.clear();
}

base::Handle<> Sheet::EveryFrame(base::Callback<> call) const {
  return ground().app.time.frames.EveryFrame(std::move(call));
}

base::Handle<> Sheet::WhileSeen(base::Callback<> call) const {
  return EveryFrame([&life = ground().app.lifecycle, call = std::move(call)] {
    if (life.active()) call();
  });
}

Ref<TextField> Line(double width, double height, double size, std::string_view text,
                    std::string_view font) {
  const auto line = MakeRef<TextField>(width, height, text, font, size, kCream);
  line->SetWordWrap(false);
  line->touchable = false;
  return line;
}

void Wrap(TextField& text, double largest) {
  constexpr double kSmallest = 12;
  text.SetWordWrap(true);
  text.SetFontSize(largest);
  while (text.textHeight() > text.height() && text.fontSize() > kSmallest) {
    text.SetFontSize(text.fontSize() - 1);
  }
}

Ref<platform::draw2d::Atlas> ReadAtlas(const ui::SLUIMaker& maker, const std::string& path) {
  const core::Ground& ground = maker.game.ground;
  const auto picture = ground.files.Read(path + ".atf"), sheet = ground.files.Read(path + ".xml");
  if (!picture || !sheet) return MakeRef<platform::draw2d::Atlas>(Ref<Texture>(), "");
  return MakeRef<platform::draw2d::Atlas>(
      Texture::Load(ground.app.time.workers, picture, {}, {.file = path + ".atf"}), sheet->view());
}

}  // namespace hud
