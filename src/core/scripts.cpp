#include "core/scripts.h"

#include "base/numbers/random.h"
#include "core/debug/trace_debug.h"
#include "net/loads/load_group.h"
#include "platform/app/application.h"
#include "platform/storage/files.h"
#include "script/library/builtins.h"

namespace core {
namespace {

// Loads texts one after another; the answer holds those that came, by address.
script::ScriptManager::Loader Loader(net::CNet& net, base::Workers& workers) {
  return [&net, &workers, group = base::Ref<net::LoadGroup>()](const auto& urls,
                                                               const auto& answer) mutable {
    group = base::MakeRef<net::LoadGroup>(net, workers);
    for (const std::string& url : urls) group->LoadText(url, url);
    group->Listen(net::LoadGroup::ALL_COMPLETE,
                  [answer](base::Event& event) { answer(event.data); });
    group->Listen(net::LoadGroup::ERROR, [answer](base::Event&) { answer({}); });
    group->Start();
  };
}

}  // namespace

Scripts::Scripts(platform::app::Application& app, const platform::storage::Files& files,
                 net::CNet& net, base::Random& random, TraceDebug& trace)
    : signatures(signing_, Loader(net, app.time.workers)) {
  for (script::Script* each : {&stages, &panels, &signing_}) {
    each->Allow(
        script::MathClass([chance = random.Branch("scripts")]() mutable { return chance.next(); }));
    each->readFile = [&files](const std::string& name) -> std::optional<std::string> {
      const auto text = files.application().Read("script/" + name + ".as");
      return text ? std::optional(std::string(text->view())) : std::nullopt;
    };
    each->output = [&trace](const std::string& line) { trace.Print(line); };
  }
}

}  // namespace core
