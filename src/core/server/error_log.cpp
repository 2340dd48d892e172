#include "core/server/error_log.h"

#include "base/text/text.h"
#include "common/encoding.h"
#include "core/server/fresh_address.h"
#include "device/system/equipment.h"
#include "protocol/constants.h"

namespace core {

ErrorLog::ErrorLog(net::CNet& net, const net::ServerList& servers, device::Equipment& equipment,
                   const Session& session, const Configuration& configuration, base::Random& random)
    : net_(net),
      servers_(servers),
      equipment_(equipment),
      session_(session),
      configuration_(configuration),
      random_(random) {}

void ErrorLog::PushErrMsg(const std::string& text) {
  if (text.empty() || host.empty()) return;
  if (!reported_.insert(common::MD5Encode(text, protocol::MD5_CHARS_Encode)).second) return;
  net_.LoadURL(
      {.address = FreshAddress(host + "edlog/l.php", random_),
       .method = platform::net::Method::Post,
       .form = {{"msg", LineOf(text)},
                {"orusource", configuration_.source()},
                {"version", std::string(protocol::ver)}}},
      net::TYPE_BINARY, [](const base::Value&, const net::Request&) {},
      [](const std::string&, const net::Request&) {}, {.style = 0});
}

std::string ErrorLog::LineOf(const std::string& text) {
  if (phoneStatus_.isNothing()) phoneStatus_ = equipment_.GetPhoneStatus();
  const auto& server = servers_.sltServer();
  const std::string phoneNumber;  // the place stays, the number is nobody's business
  return base::Join({session_.uid, server ? server->id() : "", std::string(protocol::ver),
                     configuration_.source(), phoneStatus_["MODEL"].textOr("null"), phoneNumber,
                     std::to_string(equipment_.GetAvailMemory()), text},
                    "|");
}

}  // namespace core
