#include "shell/account/sl_select_server.h"

#include <algorithm>

namespace shell {

using base::Value;

namespace {

constexpr std::string_view PREFIX = "serverIcon_";
constexpr int kFirstX = 60, kStepX = 90;
constexpr std::size_t kMost = 5;          // that the window holds
constexpr double kRowX = 30, kRowY = 36;  // of many

}  // namespace

SLSelectServer::SLSelectServer(ui::SLUIMaker& maker)
    : Dialog(maker, "res/cfg/cfgSelectServer.cfg") {
  cancelItem = "quxiao";
}

SLSelectServer::~SLSelectServer() {
  if (!makerStands()) return;
  Close();
  for (const auto& icon : serverIocnArr_) icon->Dispose();
}

void SLSelectServer::Init(const Servers& servers, const std::string& last,
                          const std::string& current) {
  if (isOpen() && servers == serverConfig_) return Show();
  Close();
  serverConfig_ = servers;
  lastSelect_ = last;
  currentServer_ = current;
  currentSelect_ = 0;
  Open();
}

bool SLSelectServer::areMany() const { return serverConfig_.size() > kMost; }

void SLSelectServer::OnBuilt() {
  for (const auto& icon : std::exchange(serverIocnArr_, {})) icon->Dispose();
  for (int i = 0; i < int(serverConfig_.size()); ++i) {
    AddTile(i);
    if (serverConfig_[i]->name == currentServer_) Select(i);
  }
  bar_ = {};
  Set("track", "visible", areMany());
  if (areMany()) ShowRow();
}

void SLSelectServer::AddTile(int index) {
  const net::ServerItem& server = *serverConfig_[index];
  const auto icon =
      base::MakeRef<SLServerIcon>(maker_, server.name, server.cutinto, server.name == lastSelect_);
  icon->name = std::string(PREFIX) + std::to_string(index);
  serverIocnArr_.push_back(icon);
  const double x = kFirstX + kStepX * index;
  const Value area = Value::Record({{"w", 208}, {"h", 70}, {"rotation", SLServerIcon::ROTATION}});
  maker_.AddItemToModule(moduleName(), icon,
                         Value::Record({{"key", icon->name},
                                        {"x", areMany() ? kRowX + x : x},
                                        {"y", areMany() ? kRowY : 0},
                                        {"event", 1},
                                        {"eventArea", area}}),
                         areMany() ? "serverRow" : "serverContain");
}

// In a wider window, with two before the present one.
void SLSelectServer::ShowRow() {
  constexpr int kBefore = 2;
  maker_.RefreshSLUI(moduleName(), description()["data"]["many"]);
  const auto row = maker_.GetItemByKey<ui::SLScrollArea>(moduleName(), "serverRow");
  const double most = std::max(0.0, row->itemTrueWidth() - row->width());
  row->SetItemX(-std::min(most, double(kStepX * std::max(0, currentSelect_ - kBefore))));
  bar_ = base::MakeRef<ReadingBar>(row, maker_.GetItemByKey(moduleName(), "track"));
}

void SLSelectServer::OnClick(std::string_view key) {
  if (key == "quxiao") return clickCallback(false, currentSelect_);
  if (key == "queding") return clickCallback(true, currentSelect_);
  const auto at = key.find(PREFIX);
  if (at != key.npos) Select(Value(key.substr(at + PREFIX.size())).toInt());
}

// The chosen tile is larger than the others and lies above them.
void SLSelectServer::Select(int index) {
  if (index < 0 || index >= int(serverIocnArr_.size())) return;
  currentSelect_ = index;
  for (int i = 0; i < int(serverIocnArr_.size()); ++i) serverIocnArr_[i]->SetSelected(i == index);
  const auto& chosen = serverIocnArr_[index];
  if (platform::draw2d::Container* row = chosen->parent()) row->SetIndex(chosen, row->count() - 1);
}

}  // namespace shell
