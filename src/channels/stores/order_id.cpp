#include "channels/stores/order_id.h"

#include "base/text/text.h"
#include "net/safe_address.h"

namespace channels {

std::string SafeAddress(std::string_view address, std::string_view line) {
  if (address.empty()) return "";
  std::string whole(address);
  if (address.find("://") == address.npos) whole.insert(0, line);
  return net::MayHearPasswords(whole) ? whole : "";
}

std::vector<std::pair<std::string, std::string>> OrderFields(const base::Value& payObject) {
  const auto text = [&](const char* name) { return payObject[name].textOr(""); };
  return {{"propsid", text("propsid")},
          {"num", text("num")},
          {"uid", text("uid")},
          {"downServerUrl", base::EscapeUri(text("domainURL") + "sendmoney.php")},
          {"serverID", text("serverID")},
          {"serverName", base::EscapeUri(text("serverName"))},
          {"orusource", text("orusource")}};
}

std::string QueryOf(const std::vector<std::pair<std::string, std::string>>& fields) {
  std::string query;
  for (const auto& [name, value] : fields) {
    query += (query.empty() ? "" : "&") + name + '=' + base::EscapeForm(value);
  }
  return query;
}

void OrderId::Fetch(const std::string& address, const base::Value& payObject,
                    base::Callback<const std::string&> answer) {
  constexpr int kPatienceMs = 10'000, kLongest = 256;
  const auto take = [answer](const platform::net::Response& response) {
    const std::string id(response.ok ? response.bytes->view() : "");
    const bool page = id.find('<') != id.npos;
    answer(page || id.size() > kLongest ? std::string() : id);
  };
  Cancel();
  fetching_ = http_.Fetch(
      {.address = address, .form = OrderFields(payObject), .totalMs = kPatienceMs}, {this, take});
}

}  // namespace channels
