/*
 * Offers the download of a list of files, runs it and tells how it ended. onClickBtn leads from
 * Ready to Loading and loadComFun to Done; confirming, closing, a failure and release lead back to
 * Ready. The web loader reports through totalProFun, loadComFun and loadErrFun, and each of them
 * does nothing when the panel is not built.
 */
#include "map/loading_ui.h"

#include <algorithm>

#include "base/text/text.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "core/server/configuration.h"
#include "net/packs/web_res_loader.h"

namespace map {

using base::ReplaceFirst;

namespace {

// "12.5": the average size of one pack, in MB.
std::string SizeOf(const net::PackTable& tables, const std::vector<std::string>& packs) {
  constexpr double kLeast = 0.01, kMega = 1024 * 1024;
  double sum = 0;
  for (const std::string& pack : packs) sum += double(tables.PackSize(tables.packList[pack]));
  // Packs of 10 and 15 MB give 12.5. Without packs nothing is divided, and the 0 is raised to
  // kLeast below.
  const double size = packs.empty() ? 0 : sum / (kMega * double(packs.size()));
  return base::NumberToText(std::max(kLeast, size)).substr(0, 4);
}

}  // namespace

loadingUI::loadingUI(ui::SLUIMaker& maker, std::string uiKey)
    : baseMap(maker, std::move(uiKey), "res/nomalRes/uicfg/loadPage.cfg") {}

void loadingUI::Open(std::vector<std::string> resList) {
  resList_ = std::move(resList);
  if (!initFlag()) return init();
  reset();
  show();
}

void loadingUI::release() {
  // Only a running download is stopped, so this has to look at the state before it is reset.
  if (initFlag() && state_ == Loading) maker_.game.ground.webResources.stopLoad();
  state_ = Ready;
  baseMap::release();
}

// ---- What it shows

void loadingUI::reset() {
  state_ = Ready;
  auto& ground = maker_.game.ground;
  // When the loader cannot name a queue, it counts as empty here.
  const auto packs = ground.webResources.getLoadQue(resList_).value_or(std::vector<std::string>());
  const auto& texts = maker_.game.configuration;
  const std::string label =
      ReplaceFirst(texts.text("map", "resNotExist0"), "@num@", std::to_string(packs.size()));
  Set("label", {{"text", ReplaceFirst(label, "@size@", SizeOf(ground.packs.tables(), packs))}});
  Set("loadTx", {{"text", texts.text("map", "loadTip")}});
  ShowBar(0);
  SetShown({"downText", "btn_Down"}, true);
  SetShown({"btn_OK", "sureText"}, false);
}

void loadingUI::ShowBar(double share) {
  const auto bar = ItemOf("proBar");
  if (!bar) return;
  // Measured without the present clip, or each step would take its share of an already shortened
  // bar. Of a bar 400 wide a share of 0.25 shows 100.
  const Rect whole = bar->UnclippedBounds(bar.get());
  bar->SetClip(Rect{whole.x, whole.y, whole.width * std::clamp(share, 0.0, 1.0), whole.height});
}

void loadingUI::onTouch(const ui::ItemTouch& touch) {
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == "btn_Down") return onClickBtn();
  // Going back to Ready makes a second tap on the button tell nothing.
  if (touch.key == "btn_OK" && state_ == Done) {
    state_ = Ready;
    return Tell(SURE);
  }
  if (touch.key != "close") return;
  if (state_ == Loading) maker_.game.ground.webResources.stopLoad();
  state_ = Ready;
  Tell(CLOSE);
}

// ---- The download

void loadingUI::onClickBtn() {
  if (state_ != Ready || !initFlag()) return;
  // Set before load, since its callbacks may change the state again.
  state_ = Loading;
  const bool here = maker_.game.ground.webResources.load(
      resList_, {.loadEndCall = {this, &loadingUI::loadComFun},
                 .errorCall = {this, &loadingUI::loadErrFun},
                 .totalProgressCall = {this, &loadingUI::totalProFun}});
  if (here) return loadComFun();
  // If loadErrFun has already run, the state is Ready again and the buttons that reset showed must
  // stay.
  if (state_ == Loading) SetShown({"downText", "btn_Down", "btn_OK"}, false);
}

void loadingUI::totalProFun(std::int64_t loaded, std::int64_t total) {
  if (!initFlag() || total <= 0) return;
  const double share = double(loaded) / double(total);
  const std::string text = maker_.game.configuration.text("map", "loadTip2");
  // Cut off, not rounded: 799 of 800 bytes still read as 99.
  Set("loadTx", {{"text", ReplaceFirst(text.empty() ? "@num@%" : text, "@num@",
                                       std::to_string(int(share * 100)))}});
  ShowBar(share);
}

void loadingUI::loadComFun() {
  if (!initFlag()) return;
  state_ = Done;
  Set("loadTx", {{"text", maker_.game.configuration.text("map", "loadTip1")}});
  ShowBar(1);
  SetShown({"downText"}, false);
  SetShown({"btn_Down", "btn_OK", "sureText"}, true);
  TellTweenComplete();
}

void loadingUI::loadErrFun(const net::PackError& error) {
  if (!initFlag()) return;
  // Map closes this panel when it hears MSG, so the panel is put in order before anything is told.
  reset();  // what was saved before counts
  Tell(std::string(MSG) + "@" + error.msg);
  Tell(std::string(ERR) + "@" + std::to_string(error.id));
}

}  // namespace map
