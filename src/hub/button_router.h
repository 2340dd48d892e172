// button_router.h
// What each button of the hub leads to. Nothing while another screen is in front.
#pragma once

#include "hub/hero_show.h"
#include "hub/parts.h"

namespace hub {

class ButtonRouter : public base::Counted, private core::GameCalls {
 public:
  ButtonRouter(core::GameManager& game, const HouseData& data, base::Ref<Overlay> overlay,
               base::Ref<Scene> scene, base::Ref<HeroShow> heroes, const Parts& parts)
      : GameCalls(game),
        doors_(game),
        data_(data),
        overlay_(std::move(overlay)),
        scene_(std::move(scene)),
        heroes_(std::move(heroes)),
        parts_(parts) {}

  void dispatchEventFun(const Order& order);
  // From any screen. Who has no name yet is asked for one first.
  void OpenChat();

 private:
  struct Row {
    std::string_view key;
    void (ButtonRouter::*act)(const Order& order);
  };
  static const Row kRows[];

  // When the door opens, its news count as seen.
  void Visit(core::Text module, core::Text news, void (Doors::*open)());

  void OpenMail(const Order&);
  void OpenShop(const Order&);
  void OpenBag(const Order&);
  void OpenHero(const Order&);
  void OpenClothes(const Order&);
  void OpenGuild(const Order&);
  void OpenTask(const Order& order);
  void OpenBook(const Order&);
  void ShowStamina(const Order&) { overlay_->refreshLifeWin(); }
  void ChatRoom(const Order&) { OpenChat(); }
  void TouchHero(const Order& order);

  Doors doors_;
  const HouseData& data_;
  const base::Ref<Overlay> overlay_;
  const base::Ref<Scene> scene_;
  const base::Ref<HeroShow> heroes_;
  const Parts& parts_;
};

}  // namespace hub
