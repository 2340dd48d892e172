// The server as a client meets it: forms over HTTP.
#include "localserver/local_server.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <thread>

#include "localserver/players/player.h"
#include "localserver/tables.h"
#include "tests/localserver/server_fixture.h"
#include "tests/support/full_disk.h"
#include "tests/support/kept.h"

namespace localserver {
namespace {

using base::Value;

// Has been served once, begins to post a form and falls silent.
class SlowClient {
 public:
  // The socket talks to the loopback interface directly, because an HTTP client would not stop in
  // the middle of a request.
  explicit SlowClient(const std::string& address) : socket_(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in to{.sin_family = AF_INET, .sin_addr = {.s_addr = htonl(INADDR_LOOPBACK)}};
    to.sin_port = htons(std::stoi(address.substr(address.rfind(':') + 1)));
    connect(socket_, reinterpret_cast<sockaddr*>(&to), sizeof to);
    Send("GET /ok.txt HTTP/1.1\r\nHost: localhost\r\n\r\n");
    char answer[500];
    // Waiting for the first answer makes sure that the connection has been served and is kept open
    // before the unfinished form follows on it.
    recv(socket_, answer, sizeof answer, 0);
    // The header promises nine bytes and one comes, so whoever reads this body waits for the other
    // eight until the client goes.
    Send("POST /reg.php HTTP/1.1\r\nHost: localhost\r\nContent-Length: 9\r\n\r\na");
  }
  // The connection stays open for as long as the object lives; a test has to keep its clients to
  // keep the server waiting.
  ~SlowClient() { close(socket_); }

 private:
  void Send(std::string_view text) { send(socket_, text.data(), text.size(), 0); }
  const int socket_;
};

TEST_F(ServerTest, AccountsAndGuests) {
  const httplib::Params account = {{"username", "a@b.cc"}, {"password", "abc123"}};
  for (int i = 0; i < 2; ++i) {  // he asks again when the first answer is lost
    EXPECT_EQ(Post("/reg.php", account)["reg"].text(), "ok");
  }
  EXPECT_EQ(Post("/reg.php", {{"username", "A@b.cc"}, {"password", "abc124"}})["errno"].toInt(), 1);
  EXPECT_EQ(Post("/reg.php", {{"username", "x"}, {"password", "abc123"}})["errno"].toInt(), 2);
  // The file on the disk must not hold the password as it was typed.
  EXPECT_EQ(data.Read("accounts.json")->view().find("abc123"), std::string::npos);

  EXPECT_EQ(Login({{"username", "a@b.cc"}, {"pwd", "wrong1"}})["login"].text(), "err");
  EXPECT_EQ(Login({{"username", "a@b.cc"}, {"pwd", "abc123"}})["login"].text(), "ok");
  const std::string named = uid;
  // An account with a name is opened by its password alone; its number together with some device
  // is not enough.
  EXPECT_EQ(Login({{"uid", named}, {"maccode", "m1"}})["login"].text(), "err");
  Login({{"maccode", "m1"}});
  const std::string guest = uid;
  // The named account was 10001. Neither the repeated form nor the two refused ones used up a
  // number, so the first guest is next.
  EXPECT_EQ(guest, "10002");
  Login({{"maccode", "m1"}, {"uid", guest}});
  EXPECT_EQ(uid, guest);
  // A guest has no password, so his number counts only together with the device that he began on.
  EXPECT_EQ(Login({{"maccode", "m2"}, {"uid", guest}})["login"].text(), "err");
  EXPECT_EQ(Login({})["login"].text(), "err");
}

TEST_F(ServerTest, AGuestTakesAnAccountAlong) {
  // The text given here starts inside the account's string, so each caller closes that quote
  // himself and appends the other fields; the helper adds only the last brace.
  const auto bind = [this](const std::string& rest) {
    return Call(110, ("{\"account\":\"" + rest + "}").c_str())["msg"].toText();
  };
  Post("/reg.php", {{"username", "taken@b.cc"}, {"password", "abc123"}});
  Login({{"maccode", "m"}});
  const std::string guest = uid;
  // Even the right password does not let a guest move into an account that exists already.
  EXPECT_EQ(bind(R"(taken@b.cc","password":"abc123")"), "err");
  EXPECT_EQ(bind(R"(a@b.cc","password":"x")"), "err");
  for (int i = 0; i < 2; ++i) {  // he asks again when the first answer is lost
    EXPECT_EQ(bind(R"(a@b.cc","password":"abc123")"), "ok");
  }
  EXPECT_EQ(bind(R"(a@b.cc","password":"other1")"), "err");
  EXPECT_EQ(bind(R"(b@b.cc","password":"abc123")"), "err") << "he has one now";
  EXPECT_EQ(bind(R"(a@b.cc","password":"new123","oldpassword":"wrong")"), "err");
  // The old password is right for this account, but the account is not the guest's own.
  EXPECT_EQ(bind(R"(taken@b.cc","password":"new123","oldpassword":"abc123")"), "err");
  // In the second round "abc123" is no longer the password. The request must succeed all the same,
  // since it asks for what is already so.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(bind(R"(a@b.cc","password":"new123","oldpassword":"abc123")"), "ok");
  }

  EXPECT_EQ(Login({{"username", "a@b.cc"}, {"pwd", "new123"}})["login"].text(), "ok");
  EXPECT_EQ(uid, guest);
  Login({{"maccode", "m"}});
  // Once the guest has a name, his device no longer leads to him; the name and the new password
  // do.
  EXPECT_NE(uid, guest) << "the next guest of this device is somebody else";
  // Whoever played on a server that has lost its data begins anew.
  EXPECT_EQ(Login({{"maccode", "x"}, {"uid", "20417"}})["login"].text(), "ok");
}

TEST_F(ServerTest, HeadsAreTakenFromTheHouseOrMade) {
  Login({{"maccode", "m"}});
  const auto change = [this](int request, const std::string& payload) {
    return Call(request, payload.c_str())["msg"].toText();
  };
  const auto photo = [](const std::string& bytes) {
    return "{\"headData\":\"" + common::Base64Encode(bytes) + "\"}";
  };
  // These three bytes are how a JPEG begins. With them the same kind of text is accepted that is
  // refused without them.
  const std::string jpeg = "\xFF\xD8\xFF and more";
  // 15 is accepted further down, so this is the first number past the end of the house's pictures.
  EXPECT_EQ(change(101, R"({"headPic":16})"), "err");
  EXPECT_EQ(change(101, "{}"), "err");
  EXPECT_EQ(change(112, photo("a text")), "err");
  // The beginning is right here, so it is the 300 KiB that are refused; the next test stores
  // photos of 190 KiB.
  EXPECT_EQ(change(112, photo(jpeg + std::string(300 << 10, 'x'))), "err");
  EXPECT_EQ(change(112, photo(jpeg)), "ok");
  // Asks the server anew at each use, so that every check sees what the change before it has
  // stored.
  const auto profile = [this] { return Call(1, R"({"p":["4|"]})")["returndata"]["4"]; };
  EXPECT_EQ(profile()["headType"].toInt(), 1);
  EXPECT_EQ(change(101, R"({"headPic":15})"), "ok");
  // Choosing a picture of the house takes the player's own photo out of use again.
  EXPECT_EQ(profile()["headType"].toInt(), 0);
  EXPECT_EQ(profile()["headPic"].toInt(), 15);
}

// Else whoever asks for many holds up everybody.
TEST_F(ServerTest, OneAnswerBringsPhotosOfAMegabyte) {
  // 194,563 bytes become 259,420 characters in Base64. Four such photos make 1,037,680 and stay
  // just below 1,048,576; the fifth goes beyond it. So five of the eight players are expected in
  // one answer.
  const std::string photo = common::Base64Encode("\xFF\xD8\xFF" + std::string(190 << 10, 'x'));
  std::string uids;
  for (int i = 0; i < 8; ++i) {
    Login({{"maccode", std::to_string(i)}});
    Call(112, ("{\"headData\":\"" + photo + "\"}").c_str());
    uids += (i ? ",\"" : "\"") + uid + "\"";
  }
  const Value reply = Call(3, ("{\"type\":3,\"uidArr\":[" + uids + "]}").c_str());
  const Value players = reply["returndata"]["reArr"];
  EXPECT_EQ(players.size(), 5u);
  // The uid is still that of the eighth player, who was logged in last and asked for last; his
  // photo is not in this answer.
  EXPECT_EQ(players[uid]["headData"].text(), "");
}

TEST_F(ServerTest, ChecksSignatureSessionAndNumber) {
  Login({{"maccode", "m"}});
  // The server takes its time from the test's own clock, so the number must agree exactly.
  EXPECT_EQ(Call(4, "{}")["timestamp"].toInt64(), now);
  EXPECT_EQ(Call(99, "{}")["error"].text(), "Request 99 is not available.");
  // Nothing, a word, a fraction and a number too large for 32 bits: each must get an ordinary
  // refusal and not end the server.
  for (const char* number : {"", "four", "4.5", "99999999999"}) {
    EXPECT_EQ(Call(number, "{}")["msg"].text(), "err") << number;
  }
  const std::string old = mark;
  Login({{"maccode", "m"}});
  mark = old;  // the new login has ended the older session
  EXPECT_EQ(Call(4, "{}")["act"][0].text(), "relogin");
  EXPECT_EQ(Post("/logic.php", {{"type", "4"}, {"info", std::string(40, 'a')}})["msg"].text(),
            "err");
}

TEST_F(ServerTest, TablesAndRecord) {
  Login({{"maccode", "m"}});
  const Value versions = Call(2, R"({"ne":1})")["returndata"]["cfgVerArr"];
  ASSERT_EQ(versions.size(), 3u);
  const Value table = Call(0, R"({"p":["language|"]})")["returndata"]["language"];
  // An entry of the list is the table's name, a bar and its version. The table carries the same
  // version, so a client can tell whether its copy is still current.
  EXPECT_EQ("language|" + table["ver"].toText(), versions[0].text());
  EXPECT_EQ(table["base"]["btn_ok"].text(), "好");
  EXPECT_EQ(Call(0, R"({"p":["none|"]})")["msg"].text(), "err");

  // What follows the bar is a path into that part of the record. The answer keeps the nesting
  // around it: p1 is found under "props", not at the top.
  const Value record = Call(1, R"({"p":["0|","1|","8|","2|props.p1"]})")["returndata"];
  EXPECT_EQ(record["0"]["gameMoney"].toInt(), 5000);
  EXPECT_EQ(record["1"]["roles"]["role1"]["dress"]["dress0"]["id"].text(), "fas0");
  EXPECT_TRUE(record["8"].isRecord());
  EXPECT_EQ(record["2"]["props"]["p1"]["num"].toInt(), 3);

  // Of another player only the profile, part 4, is given out; his part 0 with the money is
  // refused.
  const std::string other = uid;
  Login({{"maccode", "n"}});
  EXPECT_EQ(Call(1, ("{\"p\":[\"0|\"],\"uid\":\"" + other + "\"}").c_str())["msg"].text(), "err");
  EXPECT_TRUE(Call(1, ("{\"p\":[\"4|\"],\"uid\":\"" + other + "\"}").c_str())["returndata"]["4"]
                  .isRecord());
}

TEST_F(ServerTest, ChangesComeAsUpdatesAndOutliveTheProgram) {
  Login({{"maccode", "m"}});
  for (int i = 0; i < 2; ++i) {  // the client asks again when the first answer is lost
    // "vi" is the part of the record, "vk" the path in it and "vv" the value. The answer repeats
    // them as one string with bars, and does so for the repeated request as well.
    const Value stored = Call(1001, R"({"vi":0,"vk":"guideRemember.step1","vv":1})");
    EXPECT_EQ(stored["update"][0].text(), "0|guideRemember.step1|1");
  }
  const std::string large(100'000, 'x');
  const Value copied =
      Call(1001, (R"({"vi":9,"vk":"cookie","vv":{"userCookie":{"a":")" + large + "\"}}}").c_str());
  EXPECT_EQ(copied["msg"].text(), "ok");
  // Part 9 is stored without being sent back, which would double the traffic for a value of
  // 100,000 letters.
  EXPECT_FALSE(copied.has("update"));
  // Money is not the client's to set, the second path is one step too deep, and part 1 does not
  // take this key.
  for (const char* refused :
       {R"({"vi":0,"vk":"userMoney","vv":9999})", R"({"vi":0,"vk":"guideRemember.a.b","vv":1})",
        R"({"vi":1,"vk":"guideRemember.a","vv":1})"}) {
    EXPECT_EQ(Call(1001, refused)["msg"].text(), "err") << refused;
  }
  // A new server over the same folder knows only what the old one has written there.
  Start();
  EXPECT_EQ(
      Call(1, R"({"p":["0|guideRemember"]})")["returndata"]["0"]["guideRemember"]["step1"].toInt(),
      1);
  const Value copy = Call(1, R"({"p":["9|cookie"]})")["returndata"]["9"]["cookie"];
  EXPECT_EQ(copy["userCookie"]["a"].text(), large);
}

// The first fight comes to new accounts alone, until it has ended; a win is paid once.
TEST_F(ServerTest, WhoHasFoughtForTheFirstTimeIsPaidOnce) {
  const auto isNew = [this](const char* device) {
    return Login({{"maccode", device}})["newuser"][0].toBool();
  };
  const auto gold = [this] {
    return Call(1, R"({"p":["0|"]})")["returndata"]["0"]["gameMoney"].toInt();
  };
  // The server runs without the first fight here, so this player counts as an old one later, when
  // it is switched on.
  EXPECT_FALSE(isNew("old"));
  firstFight = true;
  Start();
  EXPECT_FALSE(isNew("old"));
  // For somebody who was never sent into the first fight its end pays nothing: the gold stays at
  // 5000.
  Call(1001, R"({"vi":0,"vk":"guideRemember.guideEnd","vv":1})");
  EXPECT_EQ(gold(), 5000);
  EXPECT_TRUE(isNew("new"));
  EXPECT_TRUE(isNew("new")) << "he has not ended it";
  // Two reports of the same end pay 110 once: 5000 becomes 5110, not 5220.
  for (int i = 0; i < 2; ++i) Call(1001, R"({"vi":0,"vk":"guideRemember.guideEnd","vv":1})");
  EXPECT_EQ(gold(), 5110);
  EXPECT_FALSE(isNew("new"));
  EXPECT_TRUE(isNew("leaver"));
  // Who reports that he left before he reports the end gets no gold, but the fight is over for him
  // too.
  for (const char* end : {"guideLeft", "guideEnd"}) {
    Call(1001, (std::string(R"({"vi":0,"vk":"guideRemember.)") + end + R"(","vv":1})").c_str());
  }
  EXPECT_EQ(gold(), 5000);
  EXPECT_FALSE(isNew("leaver"));
}

TEST_F(ServerTest, WhoComesBackFindsARewardOnce) {
  Login({{"maccode", "m"}});
  EXPECT_EQ(Call(7, "{}")["msg"].text(), "err");
  // A whole day ahead is another date at whatever hour the test's clock began.
  now += 24 * 3'600'000;
  // The second login of the same day must not count again: one reward waits, and two days are
  // noted.
  for (int i = 0; i < 2; ++i) Login({{"maccode", "m"}});
  const Value account = Call(1, R"({"p":["0|"]})")["returndata"]["0"];
  EXPECT_EQ(account["lxjl"].toInt(), 1);
  EXPECT_EQ(account["analytics"]["days"].toInt(), 2);
  EXPECT_EQ(Call(7, "{}")["update"].size(), 2u);
  // The device's clock was a year ahead, and is set right: from the next day on, days count again.
  for (const auto& [days, reward] : {std::pair{0, "err"}, {365, "ok"}, {-364, "err"}, {1, "ok"}}) {
    // Counted from the day of the first reward, the logins fall on day 0, 365, 1 and 2. Day 1 lies
    // before the last rewarded one and gives nothing; day 2 does, although it is still earlier
    // than 365. A year is 31,536,000,000 milliseconds, too many for an int, hence the 64 bits.
    now += days * std::int64_t(24 * 3'600'000);
    Login({{"maccode", "m"}});
    EXPECT_EQ(Call(7, "{}")["msg"].text(), reward) << days;
  }
}

TEST_F(ServerTest, WhatCannotBeSavedHasNotHappened) {
  const httplib::Params account = {{"username", "a@b.cc"}, {"password", "abc123"}};
  // A file below this name makes a folder of it, and the accounts cannot be written in its place.
  // The copy's name is blocked in the same way.
  data.Write("accounts.json/in the way", "");
  data.Write("accounts.json.before/in the way", "");
  EXPECT_EQ(Post("/reg.php", account)["msg"].text(), "err");
  data.Remove("accounts.json");
  data.Remove("accounts.json.before");
  EXPECT_EQ(Post("/reg.php", account)["reg"].text(), "ok");
}

TEST_F(ServerTest, DamagedOrLostAccountsGiveNobodysRecordAway) {
  Login({{"maccode", "m1"}});
  const std::string first = uid;
  // The text breaks off as after an interrupted write; the version before it is still whole.
  data.Write("accounts.json", "{\"next\":");
  Start();
  Login({{"maccode", "m1"}});
  EXPECT_EQ(uid, first) << "from the copy";

  // In a home of older programs it has another name.
  data.Write("accounts.copy.json", base::WriteJson(ReadKept(data, "accounts.json")).value());
  // With the newest version damaged and the one before it removed, only the copy under the older
  // name is left to start from.
  data.Write("accounts.json", "{\"next\":");
  data.Remove("accounts.json.before");
  Start();
  Login({{"maccode", "m1"}});
  EXPECT_EQ(uid, first);
  // The older name is given up once its content has been taken over.
  EXPECT_FALSE(data.Exists("accounts.copy.json"));

  // Without any accounts the server starts, but the players' files are still there. A new player
  // must not get a number that already has a record.
  data.Remove("accounts.json");
  data.Remove("accounts.json.before");
  Start();
  Login({{"maccode", "m2"}});
  EXPECT_NE(uid, first);
  // Damaged is not the same as absent: with neither version readable the server does not start at
  // all, rather than begin with an empty list.
  data.Write("accounts.json", "damaged");
  data.Write("accounts.json.before", "damaged");
  EXPECT_THROW(Start(), std::runtime_error);
}

TEST_F(ServerTest, AFullDiskKeepsOnlyNewPlayersOut) {
  const std::string phone(150, 'x');
  for (int i = 0; i < 10; ++i) Login({{"maccode", phone + std::to_string(i)}});
  // The text stays open behind the thousand letters; the call below adds the closing quote and
  // braces.
  const std::string settings = R"({"vi":9,"vk":"cookie","vv":{"a":")" + std::string(1000, 'x');
  Login({{"maccode", phone + "0"}});
  EXPECT_EQ(Call(1001, (settings + "\"}}").c_str())["msg"].text(), "ok");
  // On a new day the login has something to note, so the full disk meets it as well.
  now += 24 * 3'600'000;
  const FullDisk full;
  EXPECT_EQ(Login({{"maccode", phone + "0"}})["login"].text(), "ok");
  // The new day shows although it could not be saved, but taking the reward for it is refused.
  EXPECT_EQ(Call(1, R"({"p":["0|"]})")["returndata"]["0"]["lxjl"].toInt(), 1);
  const Value refused = Call(7, "{}");
  EXPECT_EQ(refused["msg"].text(), "err");
  // A newcomer is told the same reason as the player whose reward was refused.
  EXPECT_EQ(Login({{"maccode", "new"}})["errmsg"].text(), refused["error"].text());
}

TEST_F(ServerTest, ALostRecordIsToldAndOnlyThePlayerBeginsAnew) {
  Login({{"maccode", "m1"}});
  Login({{"maccode", "m2"}});
  for (const char* version : {"players/10001.json", "players/10001.json.before"}) {
    data.Write(version, "{");
  }
  Start();
  const Value found = Call(3, R"({"uidArr":["10001","10002"]})")["returndata"]["reArr"];
  // A record that cannot be read is left out of the list and does not spoil the answer for the
  // others.
  EXPECT_EQ(found.keys(), std::vector<std::string>{"10002"});
  // Neither asking nor a restart may touch the damaged file: the second round must find the same
  // question and the same content.
  for (int start = 0; start < 2; ++start) {
    const Value asked = Login({{"maccode", "m1"}});
    EXPECT_EQ(asked["login"].text(), "err");
    EXPECT_EQ(asked["anew"].toInt(), 1);
    EXPECT_EQ(data.Read("players/10001.json")->view(), "{");
    Start();
  }
  // Only when the client sends "anew" back does the player begin again. He keeps his number, and
  // the damaged file is put aside, not overwritten.
  Login({{"maccode", "m1"}, {"anew", "1"}});
  EXPECT_EQ(uid, "10001");
  EXPECT_EQ(data.Read("players/10001.json.damaged")->view(), "{");

  // Also when nothing is left of it, or a guest's device has another name.
  for (const char* version : {"players/10002.json", "players/10002.json.before"}) {
    data.Remove(version);
  }
  Start();
  EXPECT_EQ(Login({{"maccode", "m2"}})["anew"].toInt(), 1);
  EXPECT_EQ(Login({{"maccode", "m3"}, {"uid", "10001"}})["anew"].toInt(), 1);
  EXPECT_EQ(Login({{"maccode", "m3"}, {"uid", "10001"}, {"anew", "1"}})["login"].text(), "ok");
  // Number 10001 belongs to device m1, so m3 gets a new number even after agreeing.
  EXPECT_EQ(uid, "10003");
}

TEST_F(ServerTest, WhatIsTooLargeOrTooDeepIsRefused) {
  Login({{"maccode", "m"}});
  // With the two records around them the 510 lists are nested 512 deep.
  const std::string open(510, '['), shut(510, ']');
  const std::string deep = R"({"vi":9,"vk":"cookie","vv":{"a":)" + open + shut + "}}";
  EXPECT_EQ(Call(1001, deep.c_str())["msg"].text(), "err");

  httplib::Client client(server->address().substr(0, server->address().size() - 1));
  // A server may hang up while the body is still coming, so no answer counts as a refusal too.
  // Status 400 itself does not count.
  const auto refused = [&](const httplib::Result& result) {
    return !result || (result->status > 400 && result->status < 500);
  };
  // Twenty megabytes of one letter shrink to very little, so the limit has to hold for the
  // unpacked size, not for the bytes that arrive.
  base::Bytes small(std::string(20 << 20, 'a'));
  base::Deflate(small);
  EXPECT_TRUE(refused(client.Post("/reg.php", {{"Content-Encoding", "deflate"}},
                                  std::string(small.view()), "text/plain")));
  const std::string part(1 << 20, 'a');
  // Without a length the body goes out in chunks, and no header tells ahead how large it will be.
  // The sender stops after somewhat more than ten megabytes, so the test ends even if nobody
  // refuses.
  EXPECT_TRUE(refused(client.Post(
      "/reg.php",
      [&](std::size_t sent, httplib::DataSink& sink) {
        if (sent > 10 * part.size()) sink.done();
        return sink.write(part.data(), part.size());
      },
      "text/plain")));
}

TEST_F(ServerTest, NobodyElsePlaysWithItsData) {
  for (const std::string& file : data.List()) {
    if (!file.ends_with('/')) data.Remove(file);  // also when somebody tidies up meanwhile
  }
  // The fixture's server still runs on this folder. That must keep a second one out even when no
  // file is left to show it.
  EXPECT_THROW(LocalServer({.data = data.place(), .content = content.place()}), std::runtime_error);
}

TEST_F(ServerTest, KeepsItsAddressForAsLongAsNobodyElseHasIt) {
  const std::string first = server->address();
  Start();
  EXPECT_EQ(server->address(), first);
  server.reset();
  const int port = std::stoi(first.substr(first.rfind(':') + 1));
  {
    // This server takes the port that has just become free. It needs a data folder of its own,
    // since two cannot share one.
    const LocalServer other(
        {.port = port, .data = folder.path("other"), .content = content.place()});
    Start();
    EXPECT_NE(server->address(), first);
  }
  // The other server has ended with its block. The first address comes back, so the substitute
  // used meanwhile has not replaced it for good.
  Start();
  EXPECT_EQ(server->address(), first);
  // Too large for an int, negative, above the highest port 65535, and two numbers in one: none may
  // keep the server from starting.
  for (const char* damaged : {"99999999999", "-1", "70000", "80 80"}) {
    data.Write("port", damaged);
    Start();
    EXPECT_EQ(Login({{"maccode", "m"}})["login"].text(), "ok") << damaged;
  }
}

TEST_F(ServerTest, CanEndAsSoonAsItHasBegun) {
  // Each round ends a server that has hardly started; a shutdown that waits for something not yet
  // begun would hang here.
  for (int i = 0; i < 50; ++i) Start();
}

TEST_F(ServerTest, SlowClientsHoldUpNobody) {
  std::vector<std::unique_ptr<SlowClient>> slow;
  // If each unfinished form held a thread of a small pool, fifty of them would leave none for the
  // login below.
  for (int i = 0; i < 50; ++i) slow.push_back(std::make_unique<SlowClient>(server->address()));
  EXPECT_EQ(Login({{"maccode", "m"}})["login"].text(), "ok");
}

TEST_F(ServerTest, AnswersBesideManyOpenConnections) {
  std::vector<std::unique_ptr<httplib::Client>> clients;
  for (int i = 0; i < 12; ++i) {
    const auto address = server->address().substr(0, server->address().size() - 1);
    clients.push_back(std::make_unique<httplib::Client>(address));
    clients.back()->set_keep_alive(true);
    // A connection that must wait for another to close fails after two seconds instead of stopping
    // the test.
    clients.back()->set_read_timeout(2);
    ASSERT_TRUE(clients.back()->Get("/ok.txt")) << i;
  }
}

// Their calls are read and answered side by side.
TEST_F(ServerTest, ManyPlayAtOnceAndEachHasHisOwn) {
  std::vector<std::thread> players;
  for (int number = 1; number <= 6; ++number) {
    players.emplace_back([this, number] {
      const std::string device = "m" + std::to_string(number);
      // The threads post their forms themselves, because Login and Call keep uid and mark in the
      // fixture, where six players would overwrite each other's.
      const Value session = Post("/getsession.php", {{"maccode", device}});
      const auto ask = [&](const char* request, const std::string& payload) {
        return Post("/logic.php", {{"type", request},
                                   {"uid", session["uid"][0].textOr("")},
                                   {"mark", session["session"][0].textOr("")},
                                   {"info", *common::PhpStringify(base::ParseJson(payload))}});
      };
      for (int i = 0; i < 10; ++i) {
        ask("1001", R"({"vi":9,"vk":"cookie","vv":{"device":")" + device + "\"}}");
        ask("0", R"({"p":["pubinfo|","language|"]})");
        const Value record = ask("1", R"({"p":["0|","1|","9|"]})")["returndata"];
        // Each player writes his device's name and reads it back, so a mix-up between sessions or
        // records shows as a foreign name.
        EXPECT_EQ(record["9"]["cookie"]["device"].toText(), device);
      }
    });
  }
  // The threads use the fixture and must have ended before it goes.
  for (std::thread& player : players) player.join();
}

TEST(PlayerTest, ANewNodeInTheOldOnesPlaceIsFetchedWhole) {
  Player player("1",
                base::ParseJson(R"({"2":{"props":{"p1":{"id":"a","num":1},"p2":{"num":1}}}})"));
  player.Delete("2.props.p1");
  player.Delete("2.props.p2");
  // The client still holds the old p1 with its "num". An update of "id" alone would leave that
  // number standing in the new node, so the client is told to fetch p1 whole. For p2, which stays
  // deleted, it is told to delete.
  player.Set("2.props.p1.id", "b");
  const Player::Changes changes = player.TakeChanges();
  EXPECT_TRUE(changes.updates.empty());
  EXPECT_EQ(changes.acts, (std::vector<std::string>{"refobj|2.props.p1", "delobj|2.props.p2"}));
}

TEST(TablesTest, AnotherAddressMakesAnotherVersion) {
  const Temporary folder;
  platform::storage::Folder content(folder.path("content"));
  content.Write("tables/language.json", R"({"a":"DATABASE"})");
  content.Write("tables/packAllNew.json", R"({"urlCfg":{"url":["BASEpacks"]}})");
  const Tables one(content, "http://one/"), other(content, "http://other/");
  // Only a text that begins with BASE gets the address. "DATABASE" merely contains the word, so
  // this table is the same at both addresses and so is its version; the other table differs in
  // both.
  EXPECT_EQ(one.versions()[0].text(), other.versions()[0].text());
  EXPECT_NE(one.versions()[1].text(), other.versions()[1].text());
  EXPECT_EQ(one.Get("packAllNew")["urlCfg"]["url"][0].text(), "http://one/packs");
  EXPECT_EQ(one.Get("language")["a"].text(), "DATABASE");
}

TEST_F(ServerTest, StaminaComesBackAndCanBeBought) {
  Login({{"maccode", "m"}});
  const auto setStamina = [&](int points) {
    const std::string file = "players/" + uid + ".json";
    const Value record = ReadKept(data, file);
    // The temporary Value refers to the same node as the record, so the change is in what is
    // written below.
    Value(record["0"]).Set("tl", points);
    data.Write(file, *base::WriteJson(record));
    // The running server would not notice the changed file; a restart makes it read the record
    // again.
    Start();
  };
  EXPECT_FALSE(Call(4, "{}").has("update"));  // nothing to tell while all points are there
  setStamina(10);
  // One point returns every six minutes: two full spans and five seconds make 10 into 12, and the
  // started third span adds nothing.
  now += 2 * 360'000 + 5000;
  EXPECT_EQ(Call(1, R"({"p":["0|tl"]})")["returndata"]["0"]["tl"].toInt(), 12);
  for (const int money : {80, 40}) {
    const Value reply = Call(11, "{}");
    EXPECT_EQ(reply["msg"].text(), "ok");
    EXPECT_EQ(Call(1, R"({"p":["0|"]})")["returndata"]["0"]["userMoney"].toInt(), money);
    EXPECT_EQ(Call(11, "{}")["msg"].text(), "err");  // full
    // Brings the stamina down again, so that the next purchase is not refused for being full.
    setStamina(1);
  }
  EXPECT_EQ(Call(11, "{}")["msg"].text(), "err");  // no more today
}

TEST_F(ServerTest, FailsOnDemandAndServesOnlyItsOwnFiles) {
  Login({{"maccode", "m"}});
  using Failure = LocalServer::Failure;
  for (const Failure kind : {Failure::Refuse, Failure::CutOff}) {
    // The failure is used up by the next request 4; after the four kinds the last call is answered
    // normally.
    server->FailNext("4", kind);
    EXPECT_EQ(Call(4, "{}").text(), "no answer");
  }
  server->FailNext("4", Failure::NotZlib);
  EXPECT_EQ(Call(4, "{}").text(), "not deflated");
  server->FailNext("4", Failure::NotJson);
  EXPECT_TRUE(Call(4, "{}").isNull());
  EXPECT_EQ(Call(4, "{}")["msg"].text(), "ok");

  httplib::Client client(server->address().substr(0, server->address().size() - 1));
  EXPECT_EQ(client.Get("/res/a.txt")->body, "a");
  // The path must not lead out of the served folder, neither written plainly nor with its dots
  // encoded.
  EXPECT_EQ(client.Get("/res/../tables/pubinfo.json")->status, 404);
  EXPECT_EQ(client.Get("/res/%2e%2e/tables/pubinfo.json")->status, 404);
  EXPECT_EQ(base::ParseJson(client.Get("/servers.json")->body)["serverid0"][0].text(), "100");
}

}  // namespace
}  // namespace localserver
