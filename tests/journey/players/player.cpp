/*
 * Turns the program's callback-driven net classes into calls that return their result: each starts
 * a request, lets the given `wait_` run until a callback has stored an answer, and hands that
 * back. The order matters: `FindServer` picks the server that `Register` and `SignIn` name in
 * their forms, and a successful `SignIn` leaves the `uid_` and `mark_` that `Call` sends along.
 * `Post` carries all the form requests. It, `LoadPicture` and `LoadFiles` clear `trouble_` at
 * their start, so it speaks only of the latest of them.
 */
#include "tests/journey/players/player.h"

#include "common/encoding.h"
#include "protocol/constants.h"

namespace journey {

using base::Value;
using net::Request;

namespace {

const std::string kBuild = "local_pc";

// Passes requests on to the net it owns and counts them as they begin, so one that fails counts
// too.
class CountingHttp final : public platform::net::Http {
 public:
  CountingHttp(std::unique_ptr<Http> http, int& count) : http_(std::move(http)), count_(count) {}

  base::Handle<> Fetch(Request request, Answer answer, Progress progress) override {
    ++count_;
    return http_->Fetch(std::move(request), std::move(answer), std::move(progress));
  }

 private:
  const std::unique_ptr<Http> http_;
  int& count_;
};

}  // namespace

// Members are built in the order of the header, each from earlier ones. `CountingHttp` only binds
// its reference to `requests_` here, which gets its zero afterwards, so nothing may fetch while
// `http_` is being built.
Player::Player(base::Time& time, Wait wait, platform::storage::Files::Places places)
    : files(time, std::move(places)),
      wait_(std::move(wait)),
      store_(time, files.storage(), "oru"),
      secrets_(files.storage()),
      http_(std::make_unique<CountingHttp>(platform::net::OpenHttp(time, files), requests_)),
      packLoad_(time, *http_, files, "pc", base::Random(2)),
      net(time, *http_, files, protocol::threadCount),
      cookie(store_, secrets_),
      servers(net, files, cookie, base::Random(3)),
      packs(packLoad_, files) {}

// One callback serves both steps: `answers` reaches 1 with the list and 2 with the line, and `ok`
// holds the result of the latest.
bool Player::FindServer(std::vector<std::string> mirrors) {
  servers.SetUrlArr(std::move(mirrors));
  int answers = 0;
  bool ok = false;
  const auto take = [&](bool result) {
    ++answers;
    ok = result;
  };
  servers.refreshList(take);
  if (!wait_([&] { return answers == 1; }) || !ok) return false;
  // A server that is already selected stays; the default fills in only where there is none.
  if (!servers.sltServer()) servers.SetSltServer(servers.GetDefaultServer(), false);
  servers.SltLine(take);
  return wait_([&] { return answers == 2; }) && ok;
}

// The empty optional means that no answer has come, a null inside it that the request failed; both
// outcomes thus end the wait. It is shared with the callbacks, so it lives as long as they do.
Value Player::Post(const std::string& address, Form form, unsigned style) {
  const auto reply = std::make_shared<std::optional<Value>>();
  trouble_.clear();
  net.LoadURL(
      {.address = address + "?k=" + base::NumberToText(random_.next()),
       .method = platform::net::Method::Post,
       .form = std::move(form)},
      net::TYPE_BINARY,
      [reply](const Value& data, const Request&) { *reply = common::PhpParse(*data.bytes()); },
      [this, reply](const std::string& text, const Request&) {
        trouble_ = text;
        *reply = nullptr;
      },
      {.style = net::STYLE_LOADER | style});
  if (!wait_([reply] { return reply->has_value(); })) return nullptr;
  // Keeps the text of a failed request; only an answer that parsed to nothing gets this one.
  if (trouble_.empty() && (*reply)->isNothing()) trouble_ = "no reply that can be read";
  return **reply;
}

// Needs a selected server. It doesn't sign in: `uid_` and `mark_` stay as they were.
Value Player::Register(const std::string& account, const std::string& password) {
  return Post("reg.php",
              {{"username", account},
               {"password", password},
               {"source", kBuild},
               {"newcompress", "1"},
               {"serverid", server().id()}},
              net::STYLE_DOMAIN);
}

Value Player::SignIn(const std::string& account, const std::string& password) {
  Form form = {{"uid", cookie.getLastLoginInfo()["uid"].textOr("")},
               {"source", kBuild},
               {"maccode", "journey"},
               {"lang", "cn"},
               {"version", std::string(protocol::ver)},
               {"serverID", server().id()},
               {"newcompress", "1"}};
  if (!account.empty()) {
    // With an account the remembered uid is blanked, which relies on "uid" being the first field
    // of the form.
    form.front().second.clear();
    form.insert(form.end(), {{"username", account}, {"pwd", password}});
  }
  const Value reply = Post(server().getSessionUrl, std::move(form), 0);
  // A refused sign-in leaves the earlier `uid_` and `mark_` in force.
  if (reply["login"].text() == "ok") {
    uid_ = reply["uid"][0].textOr("");
    mark_ = reply["session"][0].textOr("");
    cookie.setCurUsr(uid_, server().id(), account, password);
  }
  return reply;
}

// A payload that can't be written as text goes out as an empty "info"; the request is sent all the
// same.
Value Player::Call(protocol::Request request, const Value& payload) {
  return Post(std::string(protocol::phpLogic),
              {{"type", std::to_string(static_cast<int>(request))},
               {"uid", uid_},
               {"info", common::PhpStringify(payload).value_or("")},
               {"orusource", kBuild},
               {"mark", mark_},
               {"version", std::string(protocol::ver)},
               {"newcompress", "1"},
               {"performance", "2"}},
              net::STYLE_SINGLE | net::STYLE_DOMAIN);
}

// The name is sent with a bar behind it but read back without: "instance" asks for "instance|" and
// looks under "instance".
Value Player::Table(const std::string& name) {
  const Value payload = Value::Record({{"p", Value::List({name + "|"})}});
  return Call(protocol::Request::GETINFO_CFG, payload)["returndata"][name];
}

base::Ref<platform::draw2d::Bitmap> Player::LoadPicture(const std::string& address) {
  const auto picture = std::make_shared<std::optional<Value>>();
  trouble_.clear();
  net.LoadPhoto(
      address, [picture](const Value& data, const Request&) { *picture = data; },
      [this, picture](const std::string& text, const Request&) {
        trouble_ = text;
        *picture = nullptr;
      },
      {.style = net::STYLE_ATTACH});
  if (!wait_([picture] { return picture->has_value(); })) return nullptr;
  return (*picture)->hostAs<platform::draw2d::Bitmap>();
}

// When `load` answers true the files are there already and nothing is waited for. Otherwise a
// failed pack stores false, which still counts as a value, so the wait ends and the result is
// false.
bool Player::LoadFiles(const std::vector<std::string>& names) {
  const auto loaded = std::make_shared<std::optional<bool>>();
  trouble_.clear();
  const bool here = packs.load(names, {.loadEndCall = [loaded] { *loaded = true; },
                                       .errorCall =
                                           [this, loaded](const net::PackError& error) {
                                             trouble_ = error.msg;
                                             *loaded = false;
                                           }});
  return here || (wait_([loaded] { return loaded->has_value(); }) && **loaded);
}

}  // namespace journey
