#include "localserver/local_server.h"

#include <algorithm>
#include <chrono>
#include <cstring>
#include <mutex>
#include <optional>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/text/text.h"
#include "localserver/calls/call.h"
#include "localserver/chat/chat_server.h"
#include "localserver/door/door.h"
#include "localserver/forms.h"
#include "localserver/pay_page.h"
#include "localserver/world.h"
#include "platform/storage/claim.h"
#include "platform/storage/folder.h"
#include "protocol/constants.h"
#include "protocol/inside.h"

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

constexpr char kRegister[] = "/reg.php", kLogin[] = "/getsession.php";
const std::string kLogic = "/" + std::string(protocol::phpLogic);
constexpr char kVoices[] = "/tmp/chats/sounds/";
constexpr char kBytes[] = "application/octet-stream";

Door::Line LineOf(Request& request) {
  if (request.path == kLogin) {
    return request.form()["username"].empty() ? Door::kSignIn : Door::kPassword;
  }
  const std::string bind = std::to_string(int(protocol::Request::BIND_ACCOUNT));
  const bool isBind = request.path == kLogic && request.form()["type"] == bind;
  return isBind || request.path == kRegister ? Door::kPassword : Door::kQuick;
}

void SendFile(Response& response, const base::Ref<base::Bytes>& bytes, const char* type) {
  response.status = bytes ? 200 : 404;
  response.type = type;
  if (bytes) response.body = bytes->view();
}

// Promises more than it sends, or says nothing until the client gives up.
Response Failed(LocalServer::Failure kind) {
  using enum LocalServer::Failure;
  return {.type = kBytes,
          .body = kind == CutOff ? "x\x9c" : "",
          .missing = 1000,
          .end = kind == Silent ? Response::End::Silence : Response::End::HangUp};
}

// Before anything is read there.
struct OnlyOwner : platform::storage::Claim {
  explicit OnlyOwner(const std::string& data) : Claim(data) {
    if (!granted()) throw std::runtime_error("another program plays with " + data);
  }
};

constexpr char kFirstPort[] = "port";  // a file of the data

int FirstPort(const std::string& data) {
  constexpr int kMost = 65535;
  const auto text = platform::storage::Folder(data).Read(kFirstPort);
  const int port = text ? NumberOf(text->view()).value_or(0) : 0;
  return port > 0 && port <= kMost ? port : 0;
}

// Who comes in from another program has a home there for this address. So the first port is kept
// for good: while somebody else has it, the next free one stands in.
Door OpenDoor(const LocalServer::Options& options) {
  if (options.port) return Door(options.port);
  constexpr int kNeighbours = 8;
  const int first = FirstPort(options.data);
  for (int port = first; port > 0 && port <= first + kNeighbours; ++port) {
    try {
      return Door(port);
    } catch (const std::system_error&) {
    }
  }
  return Door(0);
}

}  // namespace

struct LocalServer::Inside {
  using Answerer = base::Value (Inside::*)(Form& form, Response& response);

  explicit Inside(const Options& options);
  ~Inside() { door.Close(); }
  void OpenChat();
  void ServeFiles();

  base::Value ServerList() const;
  base::Value Register(Form& form, Response& response);
  base::Value Login(Form& form, Response& response);
  base::Value Logic(Form& form, Response& response);

  void KeepVoice(Request& request, Response& response);
  // Diamonds: their page, an order's number for a store, the payment itself.
  void ShowOrder(Request& request, Response& response);
  void NumberOrder(Request& request, Response& response);
  void PayOrder(Request& request, Response& response);
  void SendPage(Response& response, std::function<std::string()> make);
  // Hands what is asked there to `take`, unless this answer is to go wrong.
  Door::Answerer Unspoilt(std::function<void(Request&, Response&)> take);
  // The same, one at a time, under the lock.
  Door::Answerer Alone(void (Inside::*take)(Request&, Response&));
  // Answers forms with the JSON of what `make` gives, deflated.
  void Answer(const std::string& path, Answerer make);
  void Send(Response& response, const base::Value& reply, const std::string& what);
  std::optional<Failure> TakeFailure(const std::string& what);

  const Options options;
  const OnlyOwner owner;
  Door door;
  const std::string address;
  std::mutex failureLock;
  std::vector<std::pair<std::string, Failure>> failures;
  std::mutex lock;  // of the world, but for its accounts, tables and content
  World world;
  std::unique_ptr<ChatServer> chat;
};

LocalServer::Inside::Inside(const Options& given)
    : options(given),
      owner(options.data),
      door(OpenDoor(options)),
      address("http://127.0.0.1:" + std::to_string(door.port()) + "/"),
      world({.data = options.data,
             .content = options.content,
             .epochMs = options.epochMs ? options.epochMs : DeviceTime,
             .seed = options.seed,
             .firstFight = options.firstFight,
             .newcomer = options.newcomer,
             .lively = options.lively,
             .signer = options.signer},
            address) {
  if (!options.port && !FirstPort(options.data)) {
    platform::storage::Folder(options.data).Write(kFirstPort, std::to_string(door.port()));
  }
  OpenChat();
  ServeFiles();
  const auto note = [this](const char* path, const char* what, const char* field) {
    door.Post(path, [=, this](Request& request) {
      constexpr std::size_t kLongest = 4 << 10;  // bytes
      const std::string text = request.form()[field].substr(0, kLongest);
      const std::lock_guard hold(lock);
      world.Log(std::string(what) + " " + text);
      return Response();
    });
  };
  note("/edlog/l.php", "error", "msg");
  note("/kestro1/wbtj.php", "statistic", "tjid");
  door.Get("/pay", Alone(&Inside::ShowOrder));
  door.Get("/order", Alone(&Inside::NumberOrder));
  door.Post("/pay", Alone(&Inside::PayOrder));
  Answer(kRegister, &Inside::Register);
  Answer(kLogin, &Inside::Login);
  Answer(kLogic, &Inside::Logic);
  door.lineOf = LineOf;
  door.Open();
}

void LocalServer::Inside::OpenChat() {
  const auto lookUp = [this](const std::string& uid) {
    const std::lock_guard hold(lock);
    return LookUp(world, uid);
  };
  chat = std::make_unique<ChatServer>(ChatServer::Options{.neighbours = NeighboursOf(world),
                                                          .epochMs = [this] { return world.now(); },
                                                          .lookUp = lookUp,
                                                          .seed = options.seed,
                                                          .lively = options.lively});
  door.Get("/socket.xml", Unspoilt([this](Request&, Response& response) {
             response.type = "text/xml";
             response.body = "<socket><domain>127.0.0.1</domain><port>" +
                             std::to_string(chat->port()) + "</port><tgwhead></tgwhead></socket>";
           }));
  door.Post("/chat/save.php", Alone(&Inside::KeepVoice));
  door.Get(kVoices, Unspoilt([this](Request& request, Response& response) {
             const std::string name = request.path.substr(std::strlen(kVoices));
             const std::lock_guard hold(lock);
             SendFile(response, world.voices.Read(name.substr(0, name.rfind(".mp3"))),
                      "audio/mpeg");
           }));
}

void LocalServer::Inside::ServeFiles() {
  door.Get("/servers.json", [this](Request&) {
    return Response{.type = "application/json", .body = base::WriteJson(ServerList()).value()};
  });
  door.Get("/ok.txt", [](Request&) { return Response{.body = "ok"}; });
  // Packs and shipped files; the folder gives nothing that lies outside it.
  for (const char* folder : {"/packs/", "/res/"}) {
    door.Get(folder, Unspoilt([this](Request& request, Response& response) {
               SendFile(response, world.content.Read(request.path.substr(1)), kBytes);
             }));
  }
}

Door::Answerer LocalServer::Inside::Unspoilt(std::function<void(Request&, Response&)> take) {
  return [this, take = std::move(take)](Request& request) {
    if (const auto failure = TakeFailure(request.path)) return Failed(*failure);
    Response response;
    take(request, response);
    return response;
  };
}

Door::Answerer LocalServer::Inside::Alone(void (Inside::*take)(Request&, Response&)) {
  return Unspoilt([this, take](Request& request, Response& response) {
    const std::lock_guard hold(lock);
    (this->*take)(request, response);
  });
}

// Bytes as they are, and an answer that is not compressed.
void LocalServer::Inside::KeepVoice(Request& request, Response& response) {
  const auto id = world.voices.Add(request.body, world.now());
  base::Value reply = Call::Error("这段语音没有存下来。");
  if (id) reply = base::Value::Record({{"returndata", base::Value::Record({{"sid", *id}})}});
  response.type = "application/json";
  response.body = base::WriteJson(reply).value();
}

void LocalServer::Inside::Answer(const std::string& path, Answerer make) {
  door.Post(path, [this, path, make](Request& request) {
    Response response{.type = kBytes};
    base::Value reply;
    const auto refuse = [&](const char* text) {
      reply = Call::Error(text);
      reply.Set("errmsg", text);  // so the account calls name it
    };
    try {
      reply = (this->*make)(request.form(), response);
    } catch (const Refusal& refusal) {
      refuse(refusal.what());
    } catch (const std::exception& error) {
      std::fprintf(stderr, "local server, %s: %s\n", path.c_str(), error.what());
      refuse("服务器出错了，请稍后再试。");
    }
    Send(response, reply, path == kLogic ? request.form()["type"] : path);
    return response;
  });
}

void LocalServer::Inside::Send(Response& response, const base::Value& reply,
                               const std::string& what) {
  const std::string text = base::WriteJson(reply).value();
  const std::optional<Failure> failure = TakeFailure(what);
  if (!failure) {
    response.body = Deflated(text);
  } else if (*failure == Failure::NotZlib) {
    response.body = text;
  } else if (*failure == Failure::NotJson) {
    response.body = Deflated("{");
  } else if (*failure == Failure::Error) {
    response.body = Deflated(base::WriteJson(Call::Error("test")).value());
  } else {
    response = Failed(*failure);
  }
}

std::optional<LocalServer::Failure> LocalServer::Inside::TakeFailure(const std::string& what) {
  const std::lock_guard hold(failureLock);
  const auto known = std::ranges::find(failures, what, &std::pair<std::string, Failure>::first);
  if (known == failures.end()) return std::nullopt;
  const Failure kind = known->second;
  failures.erase(known);
  return kind;
}

base::Value LocalServer::Inside::ServerList() const {
  base::Value list = base::Value::Record({{"servernum", options.listed}});
  for (int i = 0; i < options.listed; ++i) {
    const std::string number = std::to_string(i);
    const auto set = [&](const std::string& key, base::Value value) { list.Set(key, value); };
    set("servername" + number, std::to_string(i + 1) + ".本地");
    set("servercode" + number, protocol::kInside);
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

base::Value LocalServer::Inside::Register(Form& form, Response&) {
  const std::string& username = form["username"];
  const std::string& password = form["password"];
  switch (world.accounts.Register(username, password)) {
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

base::Value LocalServer::Inside::Login(Form& form, Response& response) {
  const Accounts::Login login{.uid = form["uid"],
                              .username = form["username"],
                              .password = form["pwd"],
                              .device = form["maccode"],
                              .anew = form["anew"] == "1"};
  const std::string uid = world.accounts.Find(login);
  if (uid.empty() && login.username.empty() && !login.device.empty()) return AskAnew(kLostDevice);
  if (uid.empty()) return base::Value::Record({{"login", "err"}, {"errmsg", "账号或密码不对。"}});
  bool isNew = false;
  {
    const std::lock_guard hold(lock);
    if (!world.Find(uid)) {
      const bool isLost = world.hasRecord(uid) || world.accounts.hasPlayed(uid);
      if (isLost && !login.anew) return AskAnew(kLostRecord);
      world.Make(uid);
    }
    world.Welcome(uid);
    isNew = world.seesFirstFight(*world.Find(uid));
  }
  response.isToPlayer = true;
  return base::Value::Record({{"login", "ok"},
                              {"uid", base::Value::List({uid})},
                              {"session", base::Value::List({world.accounts.Begin(uid)})},
                              {"newuser", base::Value::List({isNew})}});
}

base::Value LocalServer::Inside::Logic(Form& form, Response& response) {
  const std::string& uid = form["uid"];
  if (!world.accounts.isIn(uid, form["mark"])) return Call::Error("请重新登录。", "relogin");
  response.isToPlayer = true;
  std::optional<base::Value> payload = PayloadOf(form["info"]);
  if (!payload) return Call::Error("请求损坏了。");
  const std::optional<int> number = NumberOf(form["type"]);
  if (!number) return Call::Error("Request " + form["type"] + " is not available.");
  if (*number == int(protocol::Request::BIND_ACCOUNT)) HashPasswords(world.accounts, *payload);
  // What the world keeps of the payload, and what it gives, belongs to whoever has the lock.
  const std::lock_guard hold(lock);
  const base::Value wish = *std::exchange(payload, std::nullopt);
  if (!world.Find(uid)) return Call::Error("请重新登录。", "relogin");  // where he reads why
  return localserver::Answer(world, uid, *number, wish).Clone();
}

void LocalServer::Inside::SendPage(Response& response, std::function<std::string()> make) {
  try {
    response.body = make();
  } catch (const Refusal& refusal) {
    response.status = 400;
    response.body = RefusalPage(refusal.what());
  }
  response.heads = {{"Content-Security-Policy",
                     "default-src 'none'; style-src 'unsafe-inline'; form-action 'self'; "
                     "frame-ancestors 'none'"}};
  response.type = "text/html; charset=utf-8";
}

void LocalServer::Inside::ShowOrder(Request& request, Response& response) {
  SendPage(response, [&] {
    const Order& order = world.orders.Enter(world, request.query);
    // Its name is encoded twice.
    return OrderPage(world, order, base::PercentDecode(request.query["serverName"]));
  });
}

void LocalServer::Inside::NumberOrder(Request& request, Response& response) {
  try {
    response.body = world.orders.Enter(world, request.query).id;
  } catch (const Refusal& refusal) {
    response.status = 400;
    response.type = "text/plain; charset=utf-8";
    response.body = refusal.what();
  }
}

void LocalServer::Inside::PayOrder(Request& request, Response& response) {
  SendPage(response,
           [&] { return PaidPage(world, world.orders.Pay(world, request.form()["order"])); });
}

LocalServer::LocalServer(const Options& options) : inside_(std::make_unique<Inside>(options)) {}
LocalServer::~LocalServer() = default;

const std::string& LocalServer::address() const { return inside_->address; }
ChatServer& LocalServer::chat() { return *inside_->chat; }

void LocalServer::FailNext(const std::string& what, Failure kind) {
  const std::lock_guard hold(inside_->failureLock);
  inside_->failures.emplace_back(what, kind);
}

bool LocalServer::isSilent() const { return inside_->door.isSilent(); }

}  // namespace localserver
