// loading_ui.h
// Offers to download what a stage or a group of files still lacks: how much it is, how far it has
// come, and once more when it breaks off.
#pragma once

#include <vector>

#include "map/parts/base_map.h"
#include "net/packs/pack_res_load.h"

namespace map {

class loadingUI : public baseMap {
 public:
  // What it tells; see map_event.h. A failure is told twice: its text for the player, its code.
  static constexpr const char *CLOSE = "close", *SURE = "Sure", *MSG = "addMsg", *ERR = "error";

  loadingUI(ui::SLUIMaker& maker, std::string uiKey);

  // These files must be here.
  void Open(std::vector<std::string> resList);
  void onClickBtn();  // the download, as if tapped
  void release() override;

 private:
  enum State { Ready, Loading, Done };

  void uiCallBack() override { reset(); }
  void onTouch(const ui::ItemTouch& touch) override;

  void reset();
  void ShowBar(double share);
  void loadComFun();
  void loadErrFun(const net::PackError& error);
  void totalProFun(std::int64_t loaded, std::int64_t total);

  std::vector<std::string> resList_;
  State state_ = Ready;
};

}  // namespace map
