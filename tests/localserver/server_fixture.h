// server_fixture.h
// A server on content of the test's own, and a client that signs in and calls it.
#pragma once

#include <gtest/gtest.h>
#include <httplib.h>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "common/encoding.h"
#include "localserver/local_server.h"
#include "platform/storage/folder.h"
#include "tests/support/temporary.h"

namespace localserver {

using base::Value;

// Runs a LocalServer on temporary folders and speaks to it over HTTP. Post() sends a form, then
// inflates and parses the answer; Login() keeps uid and mark, which Call() sends with each
// request, so a login comes before the calls of a player. A derived test writes its own tables and
// calls Start() again, which makes a new server on the same data, so that accounts outlive it.
class ServerTest : public testing::Test {
 protected:
  ServerTest() {
    content.Write("tables/language.json", R"({"base":{"btn_ok":"好"}})");
    content.Write("tables/pubinfo.json",
                  R"({"intavalTime":360,"recoverTlCost":[20,40],"maxRecoverTlTimes":2})");
    content.Write("tables/roleCon.json",
                  R"({"role0":{"id":"0","defaultDress":"fas0"},"role1":{"id":"1"}})");
    content.Write("res/a.txt", "a");
    Start();
  }
  void Start() {
    // The old server closes before the new one opens the same data; the assignment alone would
    // build the new one first.
    server.reset();
    server = std::make_unique<LocalServer>(LocalServer::Options{.data = data.place(),
                                                                .content = content.place(),
                                                                .epochMs = [this] { return now; },
                                                                .firstFight = firstFight});
  }
  Value Post(const std::string& path, const httplib::Params& form) {
    httplib::Client client(server->address().substr(0, server->address().size() - 1));
    client.set_read_timeout(20);  // a busy machine takes its time over a password
    const auto result = client.Post(path, form);
    // A failure becomes a text, so the test's expectation fails on it.
    if (!result) return "no answer";
    base::Bytes bytes(std::string_view(result->body));
    return base::Inflate(bytes) ? base::ParseJson(bytes.view()) : Value("not deflated");
  }
  Value Login(httplib::Params form) {
    const Value reply = Post("/getsession.php", form);
    uid = reply["uid"][0].textOr("");
    mark = reply["session"][0].textOr("");
    return reply;
  }
  Value Call(int request, const char* payload) { return Call(std::to_string(request), payload); }
  Value Call(const std::string& request, const char* payload) {
    return Post("/logic.php", {{"type", request},
                               {"uid", uid},
                               {"mark", mark},
                               {"info", *common::PhpStringify(base::ParseJson(payload))}});
  }

  // Declared first: the folders below are made from its path, and it is destroyed after the
  // server.
  Temporary folder;
  platform::storage::Folder data{folder.path("data")}, content{folder.path("content")};
  bool firstFight = false;  // from the next start on
  // 20454 whole days in milliseconds, so a test begins at midnight UTC.
  std::int64_t now = 1'767'225'600'000;
  std::unique_ptr<LocalServer> server;
  std::string uid, mark;
};

}  // namespace localserver
