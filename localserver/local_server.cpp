#include "localserver/local_server.h"

#include <httplib.h>

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <optional>
#include <thread>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"
#include "localserver/call.h"
#include "localserver/world.h"
#include "protocol/constants.h"

namespace localserver {
namespace {

constexpr std::size_t kLargestForm = 2 << 20;

std::int64_t DeviceTime() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

// The payload of a signed form; nothing when the signature does not fit.
std::optional<base::Value> PayloadOf(const std::string& info) {
  constexpr std::size_t kDigest = 32;
  const std::string text = info.substr(std::min(info.size(), kDigest));
  if (info.substr(0, kDigest) != base::Md5(text + std::string(protocol::MD5_CHARS_Encode))) {
    return std::nullopt;
  }
  const base::Value payload =
      base::ParseJson(base::DecodeBase64(text, protocol::BASE64_CHARS_Encode));
  if (!payload.isRecord()) return std::nullopt;
  return payload;
}

std::string Deflated(std::string_view text) {
  base::Bytes bytes(text);
  base::Deflate(bytes);
  return std::string(bytes.view());
}

}  // namespace

struct LocalServer::Inside {
  using Request = httplib::Request;
  using Response = httplib::Response;

  explicit Inside(const Options& options);
  ~Inside();

  base::Value ServerList() const;
  base::Value Register(const Request& request);
  base::Value Login(const Request& request);
  base::Value Logic(const Request& request);

  // Answers with the JSON of what `make` gives, deflated; one request at a time.
  void Post(const std::string& path, base::Value (Inside::*make)(const Request&));
  void Send(Response& response, const base::Value& reply, const std::string& what);
  std::optional<Failure> TakeFailure(const std::string& what);
  void Fail(Response& response, Failure kind);

  Options options;
  std::string address;
  httplib::Server http;
  std::mutex lock;  // of all that follows
  std::unique_ptr<World> world;
  std::vector<std::pair<std::string, Failure>> failures;
  std::mutex endLock;
  std::condition_variable ends;
  bool ended = false;
  std::thread thread;
};

LocalServer::Inside::Inside(const Options& given) : options(given) {
  http.set_payload_max_length(kLargestForm);
  http.set_keep_alive_max_count(1000);
  http.set_tcp_nodelay(true);  // else each answer waits 40 ms for the client to confirm its head
  const int port = options.port ? (http.bind_to_port("127.0.0.1", options.port) ? options.port : -1)
                                : http.bind_to_any_port("127.0.0.1");
  if (port <= 0) throw std::runtime_error("the local server finds no free port");
  address = "http://127.0.0.1:" + std::to_string(port) + "/";
  world = std::make_unique<World>(
      World::Options{.data = options.data,
                     .content = options.content,
                     .epochMs = options.epochMs ? options.epochMs : DeviceTime,
                     .seed = options.seed,
                     .firstFight = options.firstFight},
      address);

  http.Get("/servers.json", [this](const Request&, Response& response) {
    response.set_content(base::WriteJson(ServerList()).value(), "application/json");
  });
  http.Get("/ok.txt",
           [](const Request&, Response& response) { response.set_content("ok", "text/plain"); });
  // Packs and shipped files; the folder gives nothing that lies outside it.
  http.Get(R"(/((?:packs|res)/.+))", [this](const Request& request, Response& response) {
    const auto bytes = world->content.Read(request.matches[1].str());
    response.status = bytes ? 200 : 404;
    if (bytes) response.set_content(std::string(bytes->view()), "application/octet-stream");
  });
  // Errors and statistics of the client: counted as heard.
  const auto heard = [](const Request&, Response& response) { response.status = 200; };
  http.Post("/edlog/l.php", heard);
  http.Post("/kestro1/wbtj.php", heard);
  Post("/reg.php", &Inside::Register);
  Post("/getsession.php", &Inside::Login);
  Post("/" + std::string(protocol::phpLogic), &Inside::Logic);

  thread = std::thread([this] { http.listen_after_bind(); });
}

LocalServer::Inside::~Inside() {
  {
    const std::lock_guard hold(endLock);
    ended = true;
  }
  ends.notify_all();
  http.stop();
  thread.join();
}

void LocalServer::Inside::Post(const std::string& path,
                               base::Value (Inside::*make)(const Request&)) {
  http.Post(path, [this, path, make](const Request& request, Response& response) {
    const std::lock_guard hold(lock);
    base::Value reply;
    try {
      reply = (this->*make)(request);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "local server, %s: %s\n", path.c_str(), error.what());
      reply = Call::Error("服务器出错了，请稍后再试。");
    }
    const bool logic = path.ends_with(protocol::phpLogic);
    Send(response, reply, logic ? request.get_param_value("type") : path);
  });
}

void LocalServer::Inside::Send(Response& response, const base::Value& reply,
                               const std::string& what) {
  const std::string text = base::WriteJson(reply).value();
  const std::optional<Failure> failure = TakeFailure(what);
  if (!failure) return response.set_content(Deflated(text), "application/octet-stream");
  switch (*failure) {
    case Failure::NotZlib:
      return response.set_content(text, "application/octet-stream");
    case Failure::NotJson:
      return response.set_content(Deflated("{"), "application/octet-stream");
    case Failure::Error:
      return response.set_content(Deflated(base::WriteJson(Call::Error("test")).value()),
                                  "application/octet-stream");
    default:
      return Fail(response, *failure);
  }
}

// Promises more than it sends, or nothing until the server ends.
void LocalServer::Inside::Fail(Response& response, Failure kind) {
  constexpr std::size_t kPromised = 1000;
  response.set_content_provider(kPromised, "application/octet-stream",
                                [this, kind](std::size_t, std::size_t, httplib::DataSink& sink) {
                                  if (kind == Failure::CutOff) sink.write("x\x9c", 2);
                                  if (kind == Failure::Silent) {
                                    std::unique_lock hold(endLock);
                                    ends.wait(hold, [this] { return ended; });
                                  }
                                  return false;
                                });
}

std::optional<LocalServer::Failure> LocalServer::Inside::TakeFailure(const std::string& what) {
  for (auto known = failures.begin(); known != failures.end(); ++known) {
    if (known->first != what) continue;
    const Failure kind = known->second;
    failures.erase(known);
    return kind;
  }
  return std::nullopt;
}

base::Value LocalServer::Inside::ServerList() const {
  base::Value list = base::Value::Record({{"servernum", options.listed}});
  for (int i = 0; i < options.listed; ++i) {
    const std::string number = std::to_string(i);
    const auto set = [&](const std::string& key, base::Value value) { list.Set(key, value); };
    set("servername" + number, std::to_string(i + 1) + ".本地");
    set("servercode" + number, "local");
    set("cutinto" + number, i);
    // The id stands in saved logins: it stays the same whatever the port.
    set("serverid" + number, base::Value::List({std::to_string(100 + i)}));
    set("msgbox" + number, "");
    set("server" + number, address);
    set("server" + number + "back0", address);
    set("server" + number + "back1", address);
    set("getsession" + number, address + "getsession.php");
    set("socketURL" + number, address + "socket.xml");
  }
  return list;
}

base::Value LocalServer::Inside::Register(const Request& request) {
  const std::string username = request.get_param_value("username");
  const std::string password = request.get_param_value("password");
  switch (world->accounts.Register(username, password)) {
    case Accounts::Registered::Yes:
      return base::Value::Record({{"reg", "ok"}, {"username", username}, {"password", password}});
    case Accounts::Registered::NameTaken:
      return base::Value::Record({{"reg", "err"},
                                  {"errno", 1},
                                  {"errmsg", "这个账号已经有人用了。"},
                                  {"serverID", "100"}});
    default:
      return base::Value::Record(
          {{"reg", "err"}, {"errno", 2}, {"errmsg", "账号要写邮箱，密码要写4到20个字母或数字。"}});
  }
}

base::Value LocalServer::Inside::Login(const Request& request) {
  const auto session = world->accounts.Enter({.uid = request.get_param_value("uid"),
                                              .username = request.get_param_value("username"),
                                              .password = request.get_param_value("pwd"),
                                              .device = request.get_param_value("maccode")});
  if (!session) return base::Value::Record({{"login", "err"}, {"errmsg", "账号或密码不对。"}});
  const Player& player = world->Enter(session->uid);
  return base::Value::Record({{"login", "ok"},
                              {"uid", base::Value::List({session->uid})},
                              {"session", base::Value::List({session->mark})},
                              {"newuser", base::Value::List({world->seesFirstFight(player)})}});
}

base::Value LocalServer::Inside::Logic(const Request& request) {
  const std::optional<base::Value> payload = PayloadOf(request.get_param_value("info"));
  if (!payload) return Call::Error("请求损坏了。");
  const std::string uid = request.get_param_value("uid");
  if (!world->accounts.isIn(uid, request.get_param_value("mark"))) {
    return Call::Error("请重新登录。", "relogin");
  }
  const double number = base::TextToNumber(request.get_param_value("type"));
  return Answer(*world, world->Enter(uid), base::Value(number).toInt(), *payload);
}

LocalServer::LocalServer(const Options& options) : inside_(std::make_unique<Inside>(options)) {}
LocalServer::~LocalServer() = default;

const std::string& LocalServer::address() const { return inside_->address; }

void LocalServer::FailNext(const std::string& what, Failure kind) {
  const std::lock_guard hold(inside_->lock);
  inside_->failures.emplace_back(what, kind);
}

}  // namespace localserver
