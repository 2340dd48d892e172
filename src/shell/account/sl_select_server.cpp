#include "shell/account/sl_select_server.h"

namespace shell {

using base::Value;

namespace {

constexpr std::string_view PREFIX = "serverIcon_";
constexpr int kFirstX = 60, kStepX = 90;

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
  serverConfig_ = servers;
  lastSelect_ = last;
  currentServer_ = current;
  currentSelect_ = 0;
  Open();
}

void SLSelectServer::OnBuilt() {
  for (const auto& icon : std::exchange(serverIocnArr_, {})) icon->Dispose();
  for (int i = 0; i < int(serverConfig_.size()); ++i) {
    const net::ServerItem& server = *serverConfig_[i];
    const auto icon = base::MakeRef<SLServerIcon>(maker_, server.name, server.cutinto,
                                                  server.name == lastSelect_);
    icon->name = std::string(PREFIX) + std::to_string(i);
    serverIocnArr_.push_back(icon);
    const Value area = Value::Record({{"w", 208}, {"h", 70}, {"rotation", SLServerIcon::ROTATION}});
    maker_.AddItemToModule(moduleName(), icon,
                           Value::Record({{"key", icon->name},
                                          {"x", kFirstX + kStepX * i},
                                          {"y", 0},
                                          {"event", 1},
                                          {"eventArea", area}}),
                           "serverContain");
    if (server.name == currentServer_) Select(i);
  }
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
