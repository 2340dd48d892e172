// sheet.h
// A page of 2D things, laid out on 1136 x 640 units and scaled to the window.
#pragma once

#include <string_view>

#include "platform/app/application.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/tree/stage.h"
#include "platform/storage/files.h"
#include "showroom/page.h"

namespace showroom {

// "res/ui/hub" for the pair of hub.atf and hub.xml.
base::Ref<platform::draw2d::Atlas> OpenAtlas(const platform::storage::Files& files,
                                             const std::string& sheet);

class Sheet : public base::Counted {
 public:
  // The classic layer also tells its nodes of presses: for fields that take text.
  explicit Sheet(platform::app::Application& app,
                 platform::app::PointerStep step = platform::app::PointerStep::MainStage);
  ~Sheet() override;

  void Title(double x, double y, std::string_view text);
  void Panel(const platform::draw2d::Rect& area, std::uint32_t rgb = 0x1B2440);
  void Add(const base::Ref<platform::draw2d::Node>& node, double x, double y);

  const base::Ref<platform::draw2d::Stage2D> stage;
  const base::Ref<platform::draw2d::Container> paper;
  base::Scope scope;

 private:
  platform::app::Application& app_;
};

}  // namespace showroom
