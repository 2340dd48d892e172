// sl_select_server.h
// The choice of the game server: one tile for each, side by side. Many stand in a row that is
// flicked and begins at the present one. It keeps the tile that the player touched last until it is
// closed, also when he cancels.
#pragma once

#include <string>
#include <vector>

#include "net/server_list.h"
#include "shell/account/sl_server_icon.h"
#include "shell/dialog.h"
#include "shell/reading_bar.h"

namespace shell {

class SLSelectServer : public Dialog {
 public:
  using Servers = std::vector<net::ServerList::Server>;

  explicit SLSelectServer(ui::SLUIMaker& maker);
  ~SLSelectServer() override;

  // Shows it, built anew when the list is another one. `last` and `current` are the names of the
  // server that was played on last and of the present one.
  void Init(const Servers& servers, const std::string& last, const std::string& current);
  // Confirmed, and the index in the list. The owner hides or closes it.
  base::Callback<bool, int> clickCallback;

 private:
  void OnBuilt() override;
  void OnClick(std::string_view key) override;
  void AddTile(int index);
  void ShowRow();
  void Select(int index);
  bool areMany() const;

  Servers serverConfig_;
  std::string lastSelect_, currentServer_;
  int currentSelect_ = 0;
  std::vector<base::Ref<SLServerIcon>> serverIocnArr_;
  base::Ref<ReadingBar> bar_;
};

}  // namespace shell
