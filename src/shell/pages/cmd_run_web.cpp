#include "shell/pages/cmd_run_web.h"

#include "core/ground.h"
#include "core/states/state_records.h"
#include "device/device.h"
#include "device/sound/sound_manager.h"
#include "platform/app/application.h"
#include "platform/draw2d/text/layout/markup.h"
#include "shell/pages/run_web.h"

namespace shell {

using namespace core::ConstRunWeb;

void CmdRunWeb::execute(core::NoticeEvent& event) {
  const base::Value body = event.body;
  const std::string_view type = body["type"].text();
  if (type == cmdTypeShowWeb) Show(body["url"].textOr(""), body["webType"].toInt() != 0);
  if (type == cmdTypeClose) SetState(core::STATE_HOUSE);
}

void CmdRunWeb::Show(const std::string& url, bool inside) {
  if (!url.starts_with("http://") && !url.starts_with("https://")) return;
  if (!inside || !game.ground.extensions.Find(RunWeb::kWebView)) return OpenOutside(url);
  GetStateItem<core::StateWeb>().url = url;
  game.ground.device.sounds.StopBgm();
  SetState(core::STATE_WEB);
}

// Without a browser the player takes the address to one himself.
void CmdRunWeb::OpenOutside(const std::string& url) {
  platform::app::Device& device = game.ground.app.device;
  if (device.OpenInBrowser(url)) return;
  device.SetClipboard(url);
  AddMsg(game.configuration.text("base", "noBrowser") + "<br><font size='13'>" +
         platform::draw2d::EscapeMarkup(url) + "</font>");
}

}  // namespace shell
