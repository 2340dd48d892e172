#include "core/server/statistics.h"

#include "core/server/fresh_address.h"
#include "device/system/equipment.h"
#include "protocol/constants.h"
#include "protocol/request.h"

namespace core {
namespace {

void Heard(const base::Value&, const net::Request&) {}
void Missed(const std::string&, const net::Request&) {}

}  // namespace

Statistics::Statistics(GameServer& server, net::CNet& net, net::Cookie& cookie,
                       device::Equipment& equipment, const Session& session,
                       const Configuration& configuration, base::Random& random)
    : server_(server),
      net_(net),
      cookie_(cookie),
      equipment_(equipment),
      session_(session),
      configuration_(configuration),
      random_(random) {}

void Statistics::Count(int id) {
  server_.CallCB(Request::STATISTIC,
                 base::Value::Record({{"tjid", id}, {"availMemory", equipment_.GetAvailMemory()}}),
                 Heard, Missed, false);
}

void Statistics::CountPreLogin(int id) {
  if (host.empty()) return;
  net_.LoadURL({.address = FreshAddress(host + "kestro1/wbtj.php", random_),
                .method = platform::net::Method::Post,
                .form = {{"uid", session_.uid.empty() ? "null" : session_.uid},
                         {"tjid", std::to_string(id)},
                         {"orusource", configuration_.source()},
                         {"availMemory", std::to_string(equipment_.GetAvailMemory())},
                         {"version", std::string(protocol::ver)},
                         {"newcompress", "1"}}},
               net::TYPE_BINARY, Heard, Missed, {.style = net::STYLE_LOADER});
}

bool Statistics::FindFirstRun() {
  base::Value store = cookie_.baseCookie();
  if (countType_ < 0 && store.isRecord()) {
    countType_ = store["countType"].toInt();
    if (countType_ == 0) {
      store.Set("countType", 1);
      store.Set("countCfg", base::Value::Record());
      cookie_.FlushCookie();
    }
  }
  return countType_ == 0;
}

void Statistics::AddNewPlayerCount(int id) {
  if (!FindFirstRun()) return;
  base::Value counted = cookie_.baseCookie()["countCfg"];
  const std::string key = std::to_string(id);
  if (counted.has(key)) return;
  counted.Set(key, 1);
  cookie_.FlushCookie();
  CountPreLogin(id);
}

}  // namespace core
