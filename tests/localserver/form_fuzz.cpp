// What other programs on the device post to the local server: requests and forms of any kind, and
// signed calls with any payload. It answers and goes on.
#include <httplib.h>
#include <signal.h>

#include "base/codec/json.h"
#include "common/encoding.h"
#include "localserver/calls/call.h"
#include "localserver/door/request.h"
#include "localserver/local_server.h"
#include "tests/support/fuzz.h"
#include "tests/support/temporary.h"

class Client {
 public:
  Client() {
    signal(SIGPIPE, SIG_IGN);
    http_.set_keep_alive(true);
    http_.set_tcp_nodelay(true);
  }

  void Post(const std::string& path, const std::string& body) {
    const auto answer = http_.Post(path, body, "application/x-www-form-urlencoded");
    Require(answer && answer->status == 200);
  }
  // Any of the calls that there are.
  void Call(std::size_t which, const base::Value& payload) {
    const int request = requests_[which % requests_.size()];
    if (uid_.empty()) SignIn();
    const httplib::Params form = {{"type", std::to_string(request)},
                                  {"uid", uid_},
                                  {"mark", mark_},
                                  {"info", common::PhpStringify(payload).value_or("")}};
    Require(bool(http_.Post("/logic.php", form)));
  }

 private:
  void SignIn() {
    base::Bytes reply(http_.Post("/getsession.php", httplib::Params{{"maccode", "m"}})->body);
    const base::Value session = common::PhpParse(reply);
    uid_ = session["uid"][0].textOr("");
    mark_ = session["session"][0].textOr("");
  }

  static std::vector<int> Requests() {
    std::vector<int> requests;
    for (int number = 0; number < 10'000; ++number) {
      if (localserver::FindCall(number)) requests.push_back(number);
    }
    return requests;
  }

  const std::vector<int> requests_ = Requests();
  Temporary folder_;
  localserver::LocalServer server_{
      {.data = folder_.path("data"), .content = folder_.path("content")}};
  httplib::Client http_{server_.address().substr(0, server_.address().size() - 1)};
  std::string uid_, mark_;
};

// What the calls look for.
static const std::string kPayload =
    R"({"p":["0|","propsCon|"],"uid":"10001","uidArr":["10001",2],"vi":9,"vk":"cookie","vv":{"a":1},)"
    R"("type":0,"gameType":1,"level":"level1","num":5,"text":"hi","color":"0xFF0000","size":1,)"
    R"("nickName":"YWJj","isWin":1,"ctime":3.5,"actType":0,"now_s_rand_md5":"a","id":"1","sid":1})";

FUZZ(input) {
  static Client client;
  if (input.empty()) return;
  localserver::ReadHead(input);
  client.Post("/logic.php", std::string(input));
  client.Post("/getsession.php", std::string(input));
  for (const std::string& text :
       {std::string(input.substr(1)), Patched(kPayload, input.substr(1))}) {
    const base::Value payload = base::ParseJson(text);
    if (payload.isRecord()) client.Call(static_cast<unsigned char>(input[0]), payload);
  }
}
