#include "shell/pages/tester.h"

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/quad.h"
#include "platform/draw2d/tree/touch.h"
#include "ui/pictures/sl_texture_atlas.h"

namespace shell {

using base::MakeRef;
using core::ConstTester::cmdTypeUi;

void Tester::init() {
  const auto label = MakeRef<platform::draw2d::TextField>(100, 40, "uiBtn", "", 30, 0x000000);
  const auto back = MakeRef<platform::draw2d::Quad>(label->width(), label->height());
  for (const auto& node : {base::Ref<Node>(back), base::Ref<Node>(label)}) {
    node->SetPosition(STAGEW() - back->width() - 20, 20);
    Add(node);
  }
  label->touchable = false;
  back->Listen(platform::draw2d::event::kClick, {this, [this](base::Event&) {
                                                   DispatchEvent(core::ModuleConfige::tester,
                                                                 core::ConstTester::cmdTester,
                                                                 base::Value::Record(
                                                                     {{"type", cmdTypeUi}}));
                                                 }});
}

void CmdTester::execute(core::NoticeEvent& event) {
  if (event.body["type"].text() != cmdTypeUi) return;
  if (curState() == core::STATE_TESTER) return SetState(core::STAGE_BAG);
  SetState(core::STATE_IDLE);
  maker_.atlas.dispose();
}

}  // namespace shell
