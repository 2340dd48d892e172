#include "ui/panels/panel_packs.h"

#include "base/events/guarded.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "net/packs/pack_res_load.h"
#include "ui/descriptions/sl_ui_maker_const_info.h"
#include "ui/panels/sl_control_module.h"
#include "ui/panels/sl_control_pub.h"
#include "ui/pictures/sl_file_manager.h"
#include "ui/sl_ui_maker.h"

namespace ui {

void PanelPacks::Load(const Value& lists, bool showPct, const Done& done) {
  steps_.push_back({lists, showPct, done});
  if (steps_.size() == 1) LoadNextPack();
}

void PanelPacks::LoadNextPack() {
  const Step& step = steps_.front();
  Value packs = step.lists[step.list].Clone();  // the description stays as it was written
  for (Value pack : packs.items()) {
    pack.Set("url", maker_.constInfo.GetFullNetURL(pack["url"].textOr("")));
  }
  packs = maker_.files.RemoveLoaded(packs);
  if (!packs.size()) return NextList();

  std::vector<net::PackResLoad::Source> sources;
  for (const Value& pack : packs.items()) {
    sources.push_back(
        {pack["url"].textOr(""), pack["size"].toInt64(), pack["dsavepath"].textOr("")});
  }
  const auto progress = [this, show = step.showPct](std::int64_t loaded, std::int64_t total) {
    if (!show || total <= 0) return;
    ShowPct({100.0 * loaded / total, SLControlModule::LOADING_SRCTIP});
  };
  if (step.showPct && step.list == 0) ShowPct({10});
  maker_.game.ground.packs.LoadPackStart(
      std::move(sources), {.loadEndCall = {this, [this, packs] { LoadPackOK(packs); }},
                           .errorCall = {this, [this](const net::PackError&) { LoadError(); }},
                           .totalProgressCall = {this, progress}});
}

void PanelPacks::LoadPackOK(const Value& packs) {
  for (std::size_t i = 0; i < packs.size(); ++i) {
    const Value& pack = packs[i];
    maker_.files.AddLoadedUrl(pack["key"].textOr(pack["url"].text()), pack["ver"].toInt(),
                              i + 1 == packs.size());
  }
  NextList();
}

void PanelPacks::LoadError() {
  Step& step = steps_.front();
  step.missed = true;
  if (step.list + 1 == step.lists.size()) return Finish(false);
  NextList();
}

void PanelPacks::NextList() {
  Step& step = steps_.front();
  if (++step.list == step.lists.size()) return Finish(true);
  LoadNextPack();
}

void PanelPacks::Finish(bool loaded) {
  HidePct();
  const Step& step = steps_.front();
  if (loaded) {
    base::Guarded("panel", [&] { step.done(!step.missed); });
  } else {
    maker_.host.CallFunction("ShowMsg", {SLControlModule::LOADERROR_SOURCE, ""});
    maker_.host.CallFunction("CloseWebUI");
  }
  steps_.pop_front();
  if (!steps_.empty() && !released()) LoadNextPack();  // a panel may sign the player out
}

void PanelPacks::ShowPct(std::initializer_list<Value> arguments) {
  if (maker_.game.pctShown() != shown_) return;
  maker_.host.CallFunction("ShowPct", arguments);
  shown_ = maker_.game.pctShown();
}

void PanelPacks::HidePct() {
  const int shown = std::exchange(shown_, 0);
  if (shown && maker_.game.pctShown() == shown) {
    maker_.host.CallFunction("HidePct", {0, nullptr, -1});
  }
}

}  // namespace ui
