// Panels that the server describes and the client builds.
#include <cmath>

#include "base/codec/json.h"
#include "base/text/text.h"
#include "common/rules/activity_rules.h"
#include "localserver/calls/call.h"

namespace localserver {
namespace {

// The text of "vip_1" tells what members of this level have more of than others, by the lists of
// "pubinfo": "+@relife@".
void TellOfRights(const World& world, base::Value item) {
  constexpr std::string_view kLevel = "vip_";
  const std::string key = item["key"].textOr("");
  if (!key.starts_with(kLevel)) return;
  const int level = base::Value(key.substr(kLevel.size())).toInt();
  std::string text = item["text"].textOr("");
  for (const auto& [right, list] : world.tables.Get("pubinfo")["vip"].entries()) {
    const double more = std::abs(common::EntryByLevel(list, level).toNumber() - list[0].toNumber());
    text = base::ReplaceAll(text, "@" + std::string(right) + "@", base::Value(more).toText());
  }
  item.Set("text", text);
}

}  // namespace

// One description for all topics: most are a text for its bubble, and some have items of their own
// with what their buttons do. Who asks for an unknown one reads the general text.
void HelpPanel(Call& call) {
  const auto file = call.world.content.Read("res/cfg/help.cfg");
  base::Value panel = file ? base::ParseJson(file->view()) : base::Value();
  if (!panel.isRecord()) throw Refusal("帮助正在修改，请稍后再看。");
  const base::Value topic = panel["topics"][call.payload["ct"].toText()];
  const bool hasItems = topic.isRecord();
  base::Value items = panel["childConfig"];
  for (base::Value item : (hasItems ? topic["childConfig"] : panel["textConfig"]).items()) {
    if (item["key"].text() == "info" && !topic.isNothing()) item.Set("text", topic);
    TellOfRights(call.world, item);
    items.Push(item);
  }
  if (hasItems) panel.Set("doAction", topic["doAction"]);
  for (const char* key : {"topics", "textConfig"}) panel.Remove(key);
  panel.Set("moduleName", call.payload["moduleName"].textOr("help"));
  call.Act("crateUI|" + base::WriteJson(panel).value());
}

// Activities bring theirs along.
void ActivityPanel(Call& call) {
  const std::string_view type = call.payload["atype"].text();
  if (type == "gangGift") return GuildGift(call);
  if (type == "vip") return DiamondPanel(call);
  call.Act("msg|这里还在装修，过些日子再来看看。");
}

}  // namespace localserver
