#include "localserver/local_server.h"

#include <httplib.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"
#include "localserver/calls/call.h"
#include "localserver/chat/chat_server.h"
#include "localserver/door.h"
#include "localserver/forms.h"
#include "localserver/pay_page.h"
#include "localserver/threads.h"
#include "localserver/world.h"
#include "protocol/constants.h"

namespace localserver {
namespace {

std::int64_t DeviceTime() {
  using namespace std::chrono;
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

std::string Deflated(std::string_view text) {
  base::Bytes bytes(text);
  base::Deflate(bytes);
  return std::string(bytes.view());
}

// What the player has is lost, by no fault of his: he may begin anew, when he says so.
constexpr char kLostDevice[] =
    "这台设备认不出原来的你了。有账号就从「我的账号」进来。要重新开始吗？原来的你会留在名单里。";
constexpr char kLostRecord[] = "你的存档坏了，也没有能用的备份。要重新开始吗？坏掉的存档会留着。";

base::Value AskAnew(const char* why) {
  return base::Value::Record({{"login", "err"}, {"errmsg", why}, {"anew", 1}});
}

// Those who are in the chat too, copied for its own thread.
std::vector<ChatServer::Neighbour> NeighboursOf(World& world) {
  const auto texts = [](const base::Value& list) {
    std::vector<std::string> texts;
    for (const base::Value& text : list.items()) texts.push_back(text.toText());
    return texts;
  };
  std::vector<ChatServer::Neighbour> neighbours;
  for (const auto& [uid, record] : world.neighbours.entries()) {
    neighbours.push_back({.uid = std::string(uid),
                          .name = world.NameOf(std::string(uid)),
                          .vipLevel = record["0"]["vipLevel"].toInt(),
                          .says = texts(record["says"]),
                          .answers = texts(record["answers"])});
  }
  return neighbours;
}

ChatServer::Player LookUp(World& world, const std::string& uid) {
  return {.name = world.NameOf(uid),
          .guild = GuildOf(world.guilds.data(), uid)["id"].textOr(""),
          .proof = world.accounts.ProofOf(uid),
          .vipLevel = world.PartOf(uid, "0.vipLevel").toInt()};
}

}  // namespace

struct LocalServer::Inside {
  using Request = httplib::Request;
  using Response = httplib::Response;
  using Answerer = base::Value (Inside::*)(Form& form);

  explicit Inside(const Options& options);
  ~Inside();
  void OpenChat();
  void ServeFiles();

  base::Value ServerList() const;
  base::Value Register(Form& form);
  base::Value Login(Form& form);
  base::Value Logic(Form& form);

  void KeepVoice(const Request& request, Response& response, const httplib::ContentReader& read);
  // Diamonds: their page, an order's number for a store, the payment itself.
  void ShowOrder(Form& query, Response& response);
  void NumberOrder(Form& query, Response& response);
  void PayOrder(Form& form, Response& response);
  void SendPage(Response& response, std::function<std::string()> make);
  // Hands the query of each visit there to `take`, under the lock.
  void Get(const std::string& path, void (Inside::*take)(Form& query, Response& response));
  // Hands each form that is posted there to `take`, one at a time, under the lock.
  void Post(const std::string& path, std::function<void(Form&, Response&)> take);
  // Answers forms with the JSON of what `make` gives, deflated.
  void Answer(const std::string& path, Answerer make);
  // Lets others have the lock for as long as `work` takes.
  template <class Work>
  auto WithoutLock(Work work);
  void Send(Response& response, const base::Value& reply, const std::string& what);
  std::optional<Failure> TakeFailure(const std::string& what);
  // Is this visit to go wrong? Then it has done so.
  bool FailsAsTold(const std::string& path, Response& response);
  void Fail(Response& response, Failure kind);

  Options options;
  httplib::Server http;
  Door door;
  const std::string address;
  std::mutex lock;  // of all that follows
  std::unique_ptr<World> world;
  std::vector<std::pair<std::string, Failure>> failures;
  std::mutex endLock;
  std::condition_variable ends;
  bool ended = false;
  std::unique_ptr<ChatServer> chat;
  std::atomic<int> waiting = 0;  // clients who will get no answer
  std::atomic<bool> hasEnded = false;
  std::thread thread;
};

LocalServer::Inside::Inside(const Options& given)
    : options(given),
      door(http, options.port),
      address("http://127.0.0.1:" + std::to_string(door.port()) + "/") {
  http.new_task_queue = [] { return new Threads; };
  http.set_payload_max_length(kLargestForm);
  http.set_keep_alive_max_count(1000);
  world = std::make_unique<World>(
      World::Options{.data = options.data,
                     .content = options.content,
                     .epochMs = options.epochMs ? options.epochMs : DeviceTime,
                     .seed = options.seed,
                     .firstFight = options.firstFight,
                     .newcomer = options.newcomer,
                     .lively = options.lively,
                     .signer = options.signer},
      address);

  OpenChat();
  ServeFiles();
  Post("/edlog/l.php", [this](Form& form, Response&) { world->Log("error " + form["msg"]); });
  Post("/kestro1/wbtj.php",
       [this](Form& form, Response&) { world->Log("statistic " + form["tjid"]); });
  Get("/pay", &Inside::ShowOrder);
  Get("/order", &Inside::NumberOrder);
  Post("/pay", [this](Form& form, Response& response) { PayOrder(form, response); });
  Answer("/reg.php", &Inside::Register);
  Answer("/getsession.php", &Inside::Login);
  Answer("/" + std::string(protocol::phpLogic), &Inside::Logic);

  thread = std::thread([this] {
    http.listen_after_bind();
    hasEnded = true;
  });
  // Stopping reaches only a server that listens: one that ends at once would wait for ever.
  while (!http.is_running()) std::this_thread::yield();
}

void LocalServer::Inside::OpenChat() {
  const auto lookUp = [this](const std::string& uid) {
    const std::lock_guard hold(lock);
    return LookUp(*world, uid);
  };
  chat =
      std::make_unique<ChatServer>(ChatServer::Options{.neighbours = NeighboursOf(*world),
                                                       .epochMs = [this] { return world->now(); },
                                                       .lookUp = lookUp,
                                                       .seed = options.seed,
                                                       .lively = options.lively});
  http.Get(door.Serve("/socket.xml"), [this](const Request& request, Response& response) {
    if (FailsAsTold(request.path, response)) return;
    response.set_content("<socket><domain>127.0.0.1</domain><port>" + std::to_string(chat->port()) +
                             "</port><tgwhead></tgwhead></socket>",
                         "text/xml");
  });
  http.Post(door.Serve("/chat/save.php"),
            [this](const Request& request, Response& response, const httplib::ContentReader& read) {
              KeepVoice(request, response, read);
            });
  http.Get(door.Serve(R"(/tmp/chats/sounds/(\w+)\.mp3)"),
           [this](const Request& request, Response& response) {
             const std::lock_guard hold(lock);
             if (const auto failure = TakeFailure(request.path)) return Fail(response, *failure);
             const auto voice = world->voices.Read(request.matches[1].str());
             response.status = voice ? 200 : 404;
             if (voice) response.set_content(std::string(voice->view()), "audio/mpeg");
           });
}

void LocalServer::Inside::ServeFiles() {
  http.Get(door.Serve("/servers.json"), [this](const Request&, Response& response) {
    response.set_content(base::WriteJson(ServerList()).value(), "application/json");
  });
  http.Get(door.Serve("/ok.txt"),
           [](const Request&, Response& response) { response.set_content("ok", "text/plain"); });
  // Packs and shipped files; the folder gives nothing that lies outside it.
  http.Get(door.Serve(R"(/((?:packs|res)/.+))"),
           [this](const Request& request, Response& response) {
             if (FailsAsTold(request.path, response)) return;
             const auto bytes = world->content.Read(request.matches[1].str());
             response.status = bytes ? 200 : 404;
             if (!bytes) return;
             response.set_content(std::string(bytes->view()), "application/octet-stream");
           });
}

LocalServer::Inside::~Inside() {
  {
    const std::lock_guard hold(endLock);
    ended = true;
  }
  ends.notify_all();
  http.stop();
  while (!hasEnded) {
    door.CutConnections();
    std::this_thread::sleep_for(std::chrono::milliseconds(2));
  }
  thread.join();
}

// Bytes as they are, and an answer that is not compressed.
void LocalServer::Inside::KeepVoice(const Request& request, Response& response,
                                    const httplib::ContentReader& read) {
  std::string voice;
  const bool whole = ReadBody(read, voice);
  const std::lock_guard hold(lock);
  if (const auto failure = TakeFailure(request.path)) return Fail(response, *failure);
  const auto id = whole ? world->voices.Add(voice, world->now()) : std::nullopt;
  base::Value reply = Call::Error("这段语音没有存下来。");
  if (id) reply = base::Value::Record({{"returndata", base::Value::Record({{"sid", *id}})}});
  response.set_content(base::WriteJson(reply).value(), "application/json");
}

// The library would read forms itself, but none of more than 8 KB.
void LocalServer::Inside::Post(const std::string& path,
                               std::function<void(Form&, Response&)> take) {
  http.Post(door.Serve(path),
            [this, take = std::move(take)](const Request& request, Response& response,
                                           const httplib::ContentReader& read) {
              // Only files come in parts.
              if (request.is_multipart_form_data()) return Door::HangUp(response, 415);
              std::string body;
              if (!ReadBody(read, body)) return Door::HangUp(response, 413);
              Form form = ReadForm(body);
              const std::lock_guard hold(lock);
              take(form, response);
            });
}

void LocalServer::Inside::Get(const std::string& path,
                              void (Inside::*take)(Form& query, Response& response)) {
  http.Get(door.Serve(path), [this, path, take](const Request& request, Response& response) {
    Form query(request.params.begin(), request.params.end());
    const std::lock_guard hold(lock);
    if (const auto failure = TakeFailure(path)) return Fail(response, *failure);
    (this->*take)(query, response);
  });
}

void LocalServer::Inside::Answer(const std::string& path, Answerer make) {
  Post(path, [this, path, make](Form& form, Response& response) {
    base::Value reply;
    const auto refuse = [&](const char* text) {
      reply = Call::Error(text);
      reply.Set("errmsg", text);  // so the account calls name it
    };
    try {
      reply = (this->*make)(form);
    } catch (const Refusal& refusal) {
      refuse(refusal.what());
    } catch (const std::exception& error) {
      std::fprintf(stderr, "local server, %s: %s\n", path.c_str(), error.what());
      refuse("服务器出错了，请稍后再试。");
    }
    const bool logic = path.ends_with(protocol::phpLogic);
    Send(response, reply, logic ? form["type"] : path);
  });
}

template <class Work>
auto LocalServer::Inside::WithoutLock(Work work) {
  struct Pause {
    explicit Pause(std::mutex& lock) : lock(lock) { lock.unlock(); }
    ~Pause() { lock.lock(); }
    std::mutex& lock;
  } pause(lock);
  return work();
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

// Promises more than it sends, or says nothing until the client gives up.
void LocalServer::Inside::Fail(Response& response, Failure kind) {
  constexpr std::size_t kPromised = 1000;
  response.set_content_provider(kPromised, "application/octet-stream",
                                [this, kind](std::size_t, std::size_t, httplib::DataSink& sink) {
                                  if (kind == Failure::CutOff) sink.write("x\x9c", 2);
                                  if (kind == Failure::Silent) {
                                    ++waiting;
                                    std::unique_lock hold(endLock);
                                    while (!ended && sink.is_writable())
                                      ends.wait_for(hold, std::chrono::milliseconds(20));
                                    --waiting;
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

bool LocalServer::Inside::FailsAsTold(const std::string& path, Response& response) {
  const std::lock_guard hold(lock);
  const std::optional<Failure> failure = TakeFailure(path);
  if (failure) Fail(response, *failure);
  return failure.has_value();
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

base::Value LocalServer::Inside::Register(Form& form) {
  const std::string& username = form["username"];
  const std::string& password = form["password"];
  switch (WithoutLock([&] { return world->accounts.Register(username, password); })) {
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

base::Value LocalServer::Inside::Login(Form& form) {
  const Accounts::Login login{.uid = form["uid"],
                              .username = form["username"],
                              .password = form["pwd"],
                              .device = form["maccode"],
                              .anew = form["anew"] == "1"};
  const std::string uid = WithoutLock([&] { return world->accounts.Find(login); });
  if (uid.empty() && login.username.empty() && !login.device.empty()) return AskAnew(kLostDevice);
  if (uid.empty()) return base::Value::Record({{"login", "err"}, {"errmsg", "账号或密码不对。"}});
  if (!world->Find(uid)) {
    const bool isLost = world->hasRecord(uid) || world->accounts.hasPlayed(uid);
    if (isLost && !login.anew) return AskAnew(kLostRecord);
    world->Make(uid);
  }
  world->Welcome(uid);
  const std::string mark = WithoutLock([&] { return world->accounts.Begin(uid); });
  const bool isNew = world->seesFirstFight(*world->Find(uid));
  return base::Value::Record({{"login", "ok"},
                              {"uid", base::Value::List({uid})},
                              {"session", base::Value::List({mark})},
                              {"newuser", base::Value::List({isNew})}});
}

base::Value LocalServer::Inside::Logic(Form& form) {
  const std::optional<base::Value> payload = PayloadOf(form["info"]);
  if (!payload) return Call::Error("请求损坏了。");
  const std::string& uid = form["uid"];
  if (!world->accounts.isIn(uid, form["mark"])) return Call::Error("请重新登录。", "relogin");
  const std::optional<int> number = NumberOf(form["type"]);
  if (!number) return Call::Error("Request " + form["type"] + " is not available.");
  if (*number == int(protocol::Request::BIND_ACCOUNT)) {
    WithoutLock([&] { HashPasswords(world->accounts, *payload); });
  }
  if (!world->Find(uid)) return Call::Error("请重新登录。", "relogin");  // where he reads why
  return localserver::Answer(*world, uid, *number, *payload);
}

void LocalServer::Inside::SendPage(Response& response, std::function<std::string()> make) {
  std::string page;
  try {
    page = make();
  } catch (const Refusal& refusal) {
    response.status = 400;
    page = RefusalPage(refusal.what());
  }
  response.set_header("Content-Security-Policy",
                      "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'; "
                      "frame-ancestors 'none'");
  response.set_content(page, "text/html; charset=utf-8");
}

void LocalServer::Inside::ShowOrder(Form& query, Response& response) {
  SendPage(response, [&] {
    const Order& order = world->orders.Enter(*world, query);
    return OrderPage(*world, order, base::PercentDecode(query["serverName"]));  // encoded twice
  });
}

void LocalServer::Inside::NumberOrder(Form& query, Response& response) {
  try {
    response.set_content(world->orders.Enter(*world, query).id, "text/plain");
  } catch (const Refusal& refusal) {
    response.status = 400;
    response.set_content(refusal.what(), "text/plain; charset=utf-8");
  }
}

void LocalServer::Inside::PayOrder(Form& form, Response& response) {
  SendPage(response, [&] { return PaidPage(*world, world->orders.Pay(*world, form["order"])); });
}

LocalServer::LocalServer(const Options& options) : inside_(std::make_unique<Inside>(options)) {}
LocalServer::~LocalServer() = default;

const std::string& LocalServer::address() const { return inside_->address; }
ChatServer& LocalServer::chat() { return *inside_->chat; }

void LocalServer::FailNext(const std::string& what, Failure kind) {
  const std::lock_guard hold(inside_->lock);
  inside_->failures.emplace_back(what, kind);
}

bool LocalServer::isSilent() const { return inside_->waiting > 0; }

}  // namespace localserver
