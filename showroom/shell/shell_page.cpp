/*
 * Brings the game to the point where a guest is signed in and hands over to the page's Enter. Open
 * first gives the game its configuration from the start files, then hangs up a room, signs the
 * guest in and waits for his record. The constructor ties the back key to the game's exit.
 */
#include "showroom/shell/shell_page.h"

#include "core/actions/back_key.h"
#include "core/names.h"
#include "device/device.h"
#include "device/system/native_application_manager.h"
#include "platform/draw2d/tree/image.h"
#include "shell/start/start_files.h"
#include "showroom/sheet.h"

namespace showroom {

using base::Value;

ShellPage::ShellPage(platform::app::Application& app)
    : GamePage(app),
      shell(game, maker),
      guest(game, folder.path("server")),
      words_(app.device.facts.arguments) {
  ground.device.life.AddFun({this, [this](base::Event& event) {
                               if (event.type == "Keyboard_Back") game.backKey.Exit();
                             }});
}

void ShellPage::Open() {
  Value files = Value::Record();
  for (const std::string& path : shell::FilesToRead()) {
    files.Set(path, Value::Record({{"value", ground.files.Read(path)}}));
  }
  shell::TakeConfiguration(game, files);
  const auto room = OpenAtlas(ground.files, "res/ui/more")->Get("house_bg");
  ground.device.layers.stelvoLayer0->Add(base::MakeRef<platform::draw2d::Image>(room));
  guest.SignIn();
  bool known = false;
  game.GetUsrData({"4"}, [&known](const Value&, const Value&) { known = true; });
  // The request's callback writes to the local variable known, so Open must not go on before the
  // answer is there. Enter can then count on the record.
  guest.Await([&known] { return known; });
  game.session.isLogin = true;
  Enter();
}

}  // namespace showroom
