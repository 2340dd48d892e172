#include "control/special/net_light.h"

namespace control {

void NetLight::Show(world::DisplayObject* net) {
  const auto before = net_.Lock();
  if (before.get() == net) return;
  if (before) before->Wear("skin");
  if (glow_) glow_->Release();
  glow_ = {};
  net_ = net;
  if (!net) return;
  net->Wear("lit");
  static const base::Value kGlow = base::Value::Record({{"id", "particle"}, {"className", "netglow"}});
  const auto middle = net->bodyList().front()->WorldBounds().center();
  glow_ = net->world.effects().Start({.record = kGlow, .place = {middle.x, 0, middle.z}});
}

}  // namespace control
