#include "hub/site.h"

#include "device/device.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/widgets/pictures/sl_scroll_grid_item.h"

namespace hub {

using platform::draw2d::Transition;
using platform::draw2d::Tween;

core::Ground& Site::ground() const { return maker.game.ground; }

Container& Site::back() const { return *ground().device.layers.houseStelvoContain; }

Container& Site::top() const { return *ground().device.layers.houseTopLayer; }

Ref<Texture> Site::picture(std::string_view name) const { return maker.atlas.GetTexture(name); }

Ref<Image> Site::NewImage(std::string_view name, double x, double y) const {
  const auto image = MakeRef<Image>(picture(name));
  image->SetPosition(x, y);
  return image;
}

Ref<Container> Site::NewBack(const char* name, double width, double height) const {
  return ui::PanelOf(maker, name, width, height);
}

base::Handle<> Site::Move(const Ref<Node>& node, double seconds,
                          std::initializer_list<Tween::End> ends, base::Callback<> done) const {
  const auto tween = MakeRef<Tween>(node, seconds, Transition::Linear);
  for (const Tween::End& end : ends) tween->Lead(end.property, end.value);
  tween->onComplete = std::move(done);
  return tween->Start(ground().device.layers.houseStelvo->clock);
}

base::TimerHandle Site::After(double ms, base::Callback<> call) const {
  return ground().app.time.timers.After(ms, std::move(call));
}

std::string Site::text(std::string_view key) const {
  return maker.game.configuration.text("house", key);
}

Ref<TextField> NewLine(double width, double height, double size, const char* font,
                       std::uint32_t colour) {
  const auto line = MakeRef<TextField>(width, height, "", font, size, colour);
  line->SetWordWrap(false);
  line->SetAlign(HAlign::Left);
  line->touchable = false;
  return line;
}

}  // namespace hub
