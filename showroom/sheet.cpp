/*
 * Gives a page a sheet of fixed units that is scaled to the surface. The constructor puts the
 * stage among the loop's renderers and the destructor takes it out, so a page derived from it only
 * has to place its nodes. Title and Panel both go through Add, which sets a node's position in the
 * paper's units.
 */
#include "showroom/sheet.h"

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"

namespace showroom {

using namespace platform::draw2d;

Ref<Atlas> OpenAtlas(const platform::storage::Files& files, const std::string& sheet) {
  const auto picture = files.Read(sheet + ".atf"), xml = files.Read(sheet + ".xml");
  // Both halves are checked before anything is decoded, so a missing one is reported by the
  // sheet's name.
  if (!picture || !xml) throw std::runtime_error("there is no sheet " + sheet);
  return MakeRef<Atlas>(Texture::Decode(picture), xml->view());
}

Sheet::Sheet(platform::app::Application& app, platform::app::PointerStep step)
    : stage(base::MakeRef<Stage2D>("sheet", app, step)),
      paper(base::MakeRef<Container>()),
      app_(app) {
  const double width = 1136, height = 640;
  paper->Add(base::MakeRef<Quad>(width, height, 0x243559));
  // The smaller ratio wins, so that nothing is cut off: a stage of 1704 x 1280 gives 1.5 and 2,
  // and the paper is scaled by 1.5.
  paper->SetScale(std::min(stage->width() / width, stage->height() / height));
  stage->root->Add(paper);
  app.surface.Fix();  // a window that is resized shows the same sheet, larger or smaller
  app.loop.renderers.Insert(stage);
}

Sheet::~Sheet() { app_.loop.renderers.Remove(stage.get()); }

void Sheet::Title(double x, double y, std::string_view text) {
  auto title = base::MakeRef<TextField>(0, 30, text, "", 20, 0xFFB545, true);
  title->SetWordWrap(false);
  title->SetAlign(HAlign::Left);
  Add(title, x, y);
}

void Sheet::Panel(const Rect& area, std::uint32_t rgb) {
  Add(base::MakeRef<Quad>(area.width, area.height, rgb), area.x, area.y);
}

void Sheet::Add(const base::Ref<Node>& node, double x, double y) {
  node->SetPosition(x, y);
  paper->Add(node);
}

}  // namespace showroom
