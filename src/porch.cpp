/*
 * Shows a house picture and one button that sets the state to STATE_MAP. The method init builds
 * both and listens for changes of state; release undoes this and needs init before it, since it
 * uses house_.
 */
#include "porch.h"

#include "content/sheets.h"
#include "core/ground.h"
#include "core/names.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/touch.h"

using namespace platform::draw2d;

void Porch::init() {
  const auto sheet = [this](const char* url, const char* xml) {
    return MakeRef<Atlas>(Texture::Decode(game.ground.files.Read(url)), xml);
  };
  house_ = MakeRef<Image>(sheet("res/ui/more.atf", content::moreXml)->Get("house_bg"));
  // The house goes into a layer of the device and not into this screen, so release disposes it
  // separately.
  game.ground.device.layers.houseScaleCtn->Add(house_);
  const auto button =
      MakeRef<Image>(sheet("res/ui/common.atf", content::commonXml)->Get("CPublic_btn_red"));
  button->SetScale(1.6);
  // With a height of 100, the button starts 140 above the lower edge, which leaves 40 free.
  button->SetPosition((STAGEW() - button->width()) / 2, STAGEH() - 1.4 * button->height());
  button->Listen(event::kClick, {this, [this](base::Event&) { SetState(core::STATE_MAP); }});
  Add(button);
  const auto label = MakeRef<TextField>(button->width(), button->height(), "出发", "", 34, 0xFFF3DC,
                                        true);
  label->SetPosition(button->x(), button->y());
  // The label covers the button and would otherwise take its clicks.
  label->touchable = false;
  Add(label);
  AddEventListener(core::ModuleConfige::shell, core::ConstShell::changeState,
                   {this, &Porch::OnState});
}

void Porch::release() {
  RemoveEventListener(core::ModuleConfige::shell, core::ConstShell::changeState,
                      {this, &Porch::OnState});
  house_->Dispose();
  DisposeAll();
}
