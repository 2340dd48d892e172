// proxy_con_data.h
// The tables of the game: texts, prices, heroes, stages. The server knows the newest version of
// each; what has not changed since the last start comes from this device.
//
//   game.tables.Fetch({"level3_res"}, opening.Guard([this](const auto& lists) { … }));
#pragma once

#include <map>
#include <string>
#include <vector>

#include "common/rules/game_table.h"
#include "core/patterns/base_proxy.h"
#include "core/tables.h"
#include "shell/data/table_store.h"
#include "shell/slots.h"

namespace shell {

class ProxyConData : public core::BaseProxy {
 public:
  static constexpr core::ProxyName kName{core::ModuleConfige::shell,
                                         core::ConstShell::proxyConData};
  // Tables of this version and below are only fetched when somebody asks, and never stored.
  static constexpr int KeepCfgVer = common::kNeverKept;

  ProxyConData(core::GameManager& game, const Slots& slots);

  // Brings all tables up to date and finishes the start's step "loadConData". When that fails the
  // player is told, and starts again. `asked` comes when the server has been asked for their
  // versions: other calls wait behind that one.
  void RefreshCfgLib(base::Callback<> asked = {});

  // The tables in the order of their names; one that cannot be had leaves its place empty. Inside
  // the call when all are there. The newest ask is answered first. The player is told what cannot
  // be had, unless it may be missing.
  using TablesCall = core::Tables::Answer;
  void GetConDataByName(std::vector<std::string> names, TablesCall callBack, bool quietly = false);

 private:
  struct ConDataItem {
    int ver = -1;
    bool refresh = false;  // the copy on this device is old or broken
    bool listed = false;   // the server has it
    base::Value data;
  };
  struct Ask {
    std::vector<std::string> names;
    TablesCall callBack;
    bool quietly = false;
    bool isCheck = false;  // what was missing has been asked for
  };
  void OnVersions(const base::Value& reply);
  void LoadNext();
  void LoadUnlisted(std::size_t from);  // a place in the list of needed tables
  void ReadCopy(const std::string& name);
  void EndRefresh();
  void FailRefresh(const std::string& text);

  void Request(const std::string& name, base::Callback<const base::Value&> answer);
  void Take(const std::string& name, base::Value table);
  void Keep(const std::string& name, const base::Value& table);  // on this device, too
  std::string TroubleWith(const std::string& name) const;

  void Answer();
  void Fetch(bool quietly);
  std::vector<std::string> Missing(const Ask& ask) const;
  const base::Value& table(const std::string& name) const;

  const Slots& slots_;
  TableStore store_;
  std::map<std::string, ConDataItem, std::less<>> cfgMap_;
  base::Handle<> refresh_;    // while one runs
  std::vector<Ask> askList_;  // the last one is the next
  std::vector<std::string> loadList_;
  bool answering_ = false, fetching_ = false;
};

}  // namespace shell
