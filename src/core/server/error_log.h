// error_log.h
// Tells the makers of the game what went wrong: each text once in a run, whatever becomes of it.
#pragma once

#include <set>
#include <string>

#include "base/numbers/random.h"
#include "base/value/value.h"
#include "core/server/configuration.h"
#include "core/server/session.h"
#include "net/loads/cnet.h"
#include "net/server_list.h"

namespace device {
class Equipment;
}

namespace core {

class ErrorLog {
 public:
  ErrorLog(net::CNet& net, const net::ServerList& servers, device::Equipment& equipment,
           const Session& session, const Configuration& configuration, base::Random& random);

  // Where reports go, with "/" at the end; empty: nowhere.
  std::string host;

  void PushErrMsg(const std::string& text);

 private:
  std::string LineOf(const std::string& text);

  net::CNet& net_;
  const net::ServerList& servers_;
  device::Equipment& equipment_;
  const Session& session_;
  const Configuration& configuration_;
  base::Random& random_;
  std::set<std::string> reported_;  // digests
  base::Value phoneStatus_;
};

}  // namespace core
