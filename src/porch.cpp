#include "porch.h"

#include "common/rules/story_rules.h"
#include "content/sheets.h"
#include "core/ground.h"
#include "core/names.h"
#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/touch.h"

using base::Value;
using namespace platform::draw2d;

void Porch::init() {
  const auto sheet = [this](const char* url, const char* xml) {
    return MakeRef<Atlas>(Texture::Decode(game.ground.files.Read(url)), xml);
  };
  Add(MakeRef<Image>(sheet("res/ui/more.atf", content::moreXml)->Get("house_bg")));
  const auto button =
      MakeRef<Image>(sheet("res/ui/common.atf", content::commonXml)->Get("CPublic_btn_red"));
  button->SetScale(1.6);
  button->SetPosition((STAGEW() - button->width()) / 2, STAGEH() - 1.4 * button->height());
  button->Listen(event::kClick, {this, [this](base::Event&) { Start(); }});
  Add(button);
  const auto label = MakeRef<TextField>(button->width(), button->height(), "出发", "", 34, 0xFFF3DC,
                                        true);
  label->SetPosition(button->x(), button->y());
  label->touchable = false;
  Add(label);
}

void Porch::Start() {
  GetConData({"instance"}, {this, [this](const Value&, const Value& tables) {
    GetUsrData({"7.war"}, {this, [this, chapters = tables[0]](const Value&, const Value& parts) {
      const common::StagePlace next = common::getNextLevel(chapters, parts[0]);
      const Value stage = common::StageOf(chapters, next);
      const Value upload = Value::Record({{"roleid", "role0"},
                                          {"propAddArr", Value::List()},
                                          {"gameType", 0},
                                          {"gr_id", std::to_string(next.group)},
                                          {"in_id", std::to_string(next.instance)}});
      const Value local = Value::Record({{"gameId", stage["id"]},
                                         {"gameType", 0},
                                         {"everIn", 1},
                                         {"relife", stage["relife"]},
                                         {"relifeCost", stage["relifeCost"]},
                                         {"msg", stage["id"]}});
      DispatchEvent(core::ModuleConfige::game, core::ConstGame::cmdGame,
                    Value::Record({{"type", core::ConstGame::cmdStartGame},
                                   {"request", Value::Record({{"upload", upload},
                                                              {"local", local}})}}));
    }});
  }});
}
