// proxy_con_data.h
// The configuration tables of the server: items, heroes, stages, texts. They stay on this device; a
// start asks for their versions and fetches those that have changed.
//
//   game.GetConData({"roleCon", "instance"}, {this, &Map::OnTables});
#pragma once

#include <map>
#include <vector>

#include "core/patterns/base_proxy.h"

namespace shell {

class ProxyConData : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;

  // Brings all tables up to date, then finishes the start's step "loadConData"; or tells the player
  // what is missing and starts again. `goods` hears the table of items for sale.
  void RefreshCfgLib();
  std::function<void(const base::Value& goods)> onGoods;

  // Tables by name; a missing one leaves its place empty. Inside the call when all are here. The
  // newest ask is served first. `callBack` hears the names and the tables.
  void GetConDataByName(const base::Value& names, const base::Value& callBack);

  // Somebody else signs in: the refresh under way finishes nothing.
  void Reset();

 private:
  static constexpr char LocalCfgPath[] = "res/cfg/";
  static constexpr char LocalVerCfgName[] = "cfgVer";
  static constexpr int KeepCfgVer = -10000;  // and below: never loaded by a refresh

  struct ConDataItem {
    int ver = -1;
    bool refresh = true;  // the copy on this device is old or damaged
    base::Value data;     // none until it is loaded
  };
  struct AskDataItem {
    base::Value names;                 // as the screen wrote them
    std::vector<std::string> wanted;   // as the server knows them
    base::Value callBack;
    bool isCheck = false;  // what was missing has been asked for
  };

  static std::string PathOf(const std::string& name);
  static std::string ServerName(const std::string& name);

  void OnVersions(const base::Value& reply);
  void ReadLocal();
  void LoadNext();
  void EndRefresh();
  void FailRefresh(const std::string& text);

  void ServeAsks();
  void FetchNext();
  // A call for one table, and what it brought; null when there was none.
  void Fetch(const std::string& name, std::function<void(const base::Value& table)> done);
  void Keep(const std::string& name, const base::Value& table);
  void Store(const std::string& name, const base::Value& table);
  std::string MissingText(const std::string& name) const;

  std::map<std::string, ConDataItem> cfgMap_;
  base::Value localVerCfg_ = base::Value::Record();
  bool isRefresh_ = false;
  int refreshes_ = 0;  // counts them
  std::vector<AskDataItem> askList_;
  bool answering_ = false;
  std::vector<std::string> loadList_;
  bool fetching_ = false;
  base::Scope reading_;
};

}  // namespace shell
