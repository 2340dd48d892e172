/*
 * Runs the chat on one thread with one io_context: it accepts connections, signs guests in and
 * passes their lines on. A frame comes from a Guest through onFrame to Take, which hands it to
 * SignIn or to one of the Speak methods; these check it in Message and send it out through Say or
 * Whisper. A guest without a uid is a stranger and hears nothing of the talk. Guests, timers and
 * allowances have no locks, so calls from other threads that touch them go through Do.
 */
#include "localserver/chat/chat_server.h"

#include <algorithm>
#include <future>
#include <list>
#include <map>
#include <thread>

#include "base/events/guarded.h"
#include "base/numbers/random.h"
#include "base/text/text.h"
#include "localserver/chat/guest.h"
#include "localserver/door/listener.h"
#include "protocol/chat.h"

namespace localserver {

using namespace protocol;
using asio::ip::tcp;
using base::Bytes;
using base::MakeRef;
using base::Ref;

namespace {

// Entities count as the sign that they stand for.
bool Fits(const std::string& message) {
  // The limit is on the raw message, 4096 bytes, while the line itself is measured in UTF-16
  // units. "a&lt;b" counts as 3 of them, not 6.
  constexpr std::size_t kMost = 4 << 10;  // bytes, with all that stands around the text
  if (message.empty() || message.size() > kMost) return false;
  std::string text = ChatPayload::Read(message).msg;
  for (const char* entity : {"&lt;", "&gt;", "&amp;"}) text = base::ReplaceAll(text, entity, ".");
  return base::Utf16Length(text) <= kLongestLine;
}

// Packs both VIP levels into the packageID of a chat frame, the sender's in the top byte and the
// target's in the next: Levels(3, 5) is 0x03050000. A level keeps its low 8 bits only.
std::uint32_t Levels(int sender, int target = 0) {
  return std::uint32_t(std::uint8_t(sender)) << 24 | std::uint32_t(std::uint8_t(target)) << 16;
}

}  // namespace

// All of it belongs to the room's own thread.
class ChatServer::Room {
 public:
  explicit Room(Options options)
      : options_(std::move(options)),
        random_(options_.seed),
        listener_(context_, 0,
                  [this](tcp::socket socket, bool isOwn) { Welcome(std::move(socket), isOwn); }) {
    if (options_.lively) KeepTalking();
    // The thread starts last, when all members exist and the first timer is set; from here on the
    // room's state is the thread's.
    thread_ = std::thread([this] { RunGuarded(context_, "chat"); });
  }
  ~Room() {
    context_.stop();
    // The thread has to end before the members that its handlers use are destroyed. Handlers still
    // waiting are then discarded with the context, without being run.
    thread_.join();
  }
  int port() const { return listener_.port(); }

  // Runs `work` on the room's thread and waits for it.
  template <class Work>
  void Do(Work work) {
    std::promise<void> done;
    // `work` and `done` are captured by reference, which holds because the caller waits below.
    // Called on the room's own thread, this would wait for itself for ever.
    asio::post(context_, [&] {
      work();
      done.set_value();
    });
    done.get_future().wait();
  }

  void Open() { listener_.Open(); }
  void Close() { listener_.Close(); }
  // Takes the front one each time, since Drop erases from the list and would break a loop over it.
  void HangUp() {
    while (!guests_.empty()) Drop(*guests_.front());
  }
  // Kept in the room as well, so that Welcome can give it to those who come later; Hold does the
  // same.
  void SplitInto(std::size_t bytes) {
    split_ = bytes;
    for (const auto& guest : guests_) guest->SplitInto(bytes);
  }
  void Hold(bool on) {
    held_ = on;
    for (const auto& guest : guests_) guest->Hold(on);
  }
  // Neighbours do not pass through Message, so neither the length limit nor the allowance applies
  // to them. Their plain text is wrapped here; what players send is wrapped already.
  void SayToWorld(const Neighbour& who, const std::string& text) {
    Say(PACKAGECODE_WORLDC, who.uid, who.name, who.vipLevel, ChatPayload{.msg = text}.Write(),
        [](const Guest&) { return true; });
  }
  const std::vector<Neighbour>& neighbours() const { return options_.neighbours; }

 private:
  void Welcome(tcp::socket socket, bool isOwn) {
    const auto guest = std::make_shared<Guest>(std::move(socket), isOwn);
    guest->onFrame = [this](Guest& from, const Frame& frame) {
      // Stays false unless Take comes to its end, so a frame that fails on the way costs the guest
      // his connection.
      bool stays = false;
      base::Guarded("chat", [&] { stays = Take(from, frame); });
      return stays;
    };
    guest->onGone = [this](Guest& gone) { Drop(gone); };
    // Both settings have to be in place before anything is sent to him.
    guest->SplitInto(split_);
    guest->Hold(held_);
    guests_.push_back(guest);
    guest->Start();
    GiveTime(guest);
    asio::post(context_, [this] { DropSilent(); });  // who has spoken already is heard before
  }

  // Who says nothing takes up a handle that somebody else may need: a file of the game, at last.
  void DropSilent() {
    constexpr std::ptrdiff_t kMostStrangers = 100;
    const auto isStranger = [](const auto& each) { return each->uid.empty() && !each->isOwn; };
    if (std::ranges::count_if(guests_, isStranger) <= kMostStrangers) return;
    // New guests are added at the back, so this is the stranger who has waited longest. With 101
    // strangers one goes, with 100 nobody.
    Drop(**std::ranges::find_if(guests_, isStranger));
  }

  // To sign in, or to hear his last words and leave.
  void GiveTime(const std::shared_ptr<Guest>& guest) {
    constexpr int kTime = 5'000;  // ms
    // The weak pointer lets a guest who leaves earlier be freed at once, instead of being kept for
    // the rest of the five seconds.
    After(kTime, [this, who = std::weak_ptr(guest)] {
      const auto guest = who.lock();
      if (guest && guest->uid.empty()) Drop(*guest);
    });
  }

  // When it is full, whoever is newest in the game goes: one program makes players by the hundred,
  // but none that is older than those who were there before.
  void MakeRoom() {
    constexpr std::ptrdiff_t kMostGuests = 200;
    const auto isGuest = [](const auto& each) { return !each->uid.empty() && !each->isOwn; };
    if (std::ranges::count_if(guests_, isGuest) <= kMostGuests) return;
    const auto youth = [&](const auto& each) {
      // The largest tuple goes. Guests rank above strangers and own connections, then the longer
      // uid above the shorter, then the text decides: "1000" counts as newer than "999", which
      // plain text order would turn round.
      return std::tuple(isGuest(each), each->uid.size(), each->uid);
    };
    Drop(**std::ranges::max_element(guests_, {}, youth));
  }

  // The list may hold the last reference, so whoever uses the guest after this needs a shared_ptr
  // of his own. Dropping somebody a second time finds nothing to erase.
  void Drop(Guest& guest) {
    guest.Close();
    std::erase_if(guests_, [&](const auto& each) { return each.get() == &guest; });
  }

  // ---- What they say

  // False when the guest has to go.
  bool Take(Guest& from, const Frame& frame) {
    // Only signing in can cost a guest his connection here. A refused line gets an answer and he
    // stays; frames with other codes are passed over.
    if (frame.code == PACKAGECODE_LOGIN) return SignIn(from, *frame.payload);
    if (frame.code == PACKAGECODE_WORLD) SpeakToWorld(from, *frame.payload);
    if (frame.code == PACKAGECODE_GROUP) SpeakToGroup(from, *frame.payload);
    if (frame.code == PACKAGECODE_PERSON) SpeakToOne(from, *frame.payload);
    return true;
  }

  // Again on the same connection nothing changes. From elsewhere, the one who was in goes.
  bool SignIn(Guest& from, Bytes& payload) {
    // Each declarator is finished before the next one starts, so the texts are read in the order
    // in which they were sent.
    const auto group = ReadText(payload), uid = ReadText(payload), name = ReadText(payload),
               session = ReadText(payload);
    if (!session || uid->empty() || name->empty()) return false;
    // The proof comes from the game server's books. It is empty for somebody who has not signed in
    // there, and then the chat does not take him either.
    const std::string proof = options_.lookUp(*uid).proof;
    const std::string check = LoginCheck(*uid, *name, proof);
    if (proof.empty() || payload.left() < check.size()) return false;
    const auto given = payload.ReadSpan(check.size());
    if (!std::equal(given.begin(), given.end(), check.begin(),
                    [](std::uint8_t a, char b) { return a == std::uint8_t(b); })) {
      return false;
    }
    // A connection keeps the uid it first signed in with.
    if (!from.uid.empty() && from.uid != *uid) return false;
    // `other` holds a reference, because Send may drop a guest who has too much waiting. His uid
    // is cleared before the new connection gets it, so Find never has two to choose from, and
    // GiveTime sees him as a stranger and drops him if he does not hang up himself.
    if (const auto other = Find(*uid); other && other.get() != &from) {
      const auto flags = MakeRef<Bytes>();
      flags->WriteU32(kAgain);
      Send(*other, PACKAGECODE_RELOGIN, flags);
      other->uid.clear();
      other->CloseWhenSent();
      GiveTime(other);
    }
    constexpr int kGreeting = 4'000;  // ms: who comes in soon hears somebody
    // Has to stand before the uid is set: an empty one shows that this is the first sign-in on the
    // connection.
    if (options_.lively && from.uid.empty()) After(kGreeting, [this] { SpeakUp(); });
    from.uid = *uid;
    Answer(from, PACKAGECODE_LOGINR, kAccepted);
    MakeRoom();
    return true;
  }

  // Five lines at once, and then one a second: nobody can read more.
  bool MaySpeak(const std::string& uid) {
    using Clock = std::chrono::steady_clock;
    constexpr double kAtOnce = 5;
    const Clock::time_point now = Clock::now();
    // The allowance belongs to the uid, not to the connection, so coming back does not refill it.
    // A new speaker starts with all five lines.
    auto& [lines, since] = breath_.try_emplace(uid, kAtOnce, now).first->second;
    // One line grows back per second, and fractions count. After five lines at once 0 are left;
    // half a second later there is 0.5, which is refused but kept, and after another half second
    // the next line passes.
    lines += std::chrono::duration<double>(now - std::exchange(since, now)).count();
    lines = std::min(lines, kAtOnce);
    if (lines < 1) return false;
    --lines;
    return true;
  }

  // Nothing when it cannot be passed on.
  std::optional<std::string> Message(const Guest& from, Bytes& payload) {
    auto message = ReadText(payload);
    // MaySpeak comes last because it uses up a line: a message that is too long, or comes from a
    // stranger, costs nothing.
    const bool mayPass = message && !from.uid.empty() && Fits(*message) && MaySpeak(from.uid);
    return mayPass ? message : std::nullopt;
  }

  void SpeakToWorld(Guest& from, Bytes& payload) {
    const auto message = Message(from, payload);
    if (!message) return Answer(from, PACKAGECODE_WORLDR, kRefused);
    const Player who = options_.lookUp(from.uid);
    // Name and level come from the books, not from the message. The speaker hears his own line as
    // well.
    Say(PACKAGECODE_WORLDC, from.uid, who.name, who.vipLevel, *message,
        [](const Guest&) { return true; });
  }

  void SpeakToGroup(Guest& from, Bytes& payload) {
    const auto message = Message(from, payload);
    // Without a message `who` stays empty, so the test for a guild below refuses both cases, and
    // `*message` is there after it.
    const Player who = message ? options_.lookUp(from.uid) : Player();
    if (who.guild.empty()) return Answer(from, PACKAGECODE_GROUPR, kRefused);
    // Guilds are looked up anew for each line, so a change of guild counts from the next one on.
    Say(PACKAGECODE_GROUPC, from.uid, who.name, 0, *message,
        [&](const Guest& guest) { return options_.lookUp(guest.uid).guild == who.guild; });
  }

  void SpeakToOne(Guest& from, Bytes& payload) {
    const auto uid = ReadText(payload);
    const auto message = Message(from, payload);
    if (!message) return Answer(from, PACKAGECODE_PERSONR, kRefused);
    const Person sender = PersonOf(from.uid);
    // Players who are connected come before neighbours. The sender gets a copy of his own line,
    // but just one when he writes to himself.
    if (const auto target = Find(*uid)) {
      const Person other = PersonOf(*uid);
      Whisper(from, sender, other, *message);
      if (target.get() != &from) Whisper(*target, sender, other, *message);
      return;
    }
    const auto neighbour = std::ranges::find(options_.neighbours, *uid, &Neighbour::uid);
    if (neighbour == options_.neighbours.end()) {
      return Answer(from, PACKAGECODE_PERSONR, kOffline);
    }
    const Person other{neighbour->uid, neighbour->name, neighbour->vipLevel};
    Whisper(from, sender, other, *message);
    AnswerLater(sender, other, neighbour->answers);
  }

  // ---- What they hear

  struct Person {
    std::string uid, name;
    int vipLevel;
  };
  Person PersonOf(const std::string& uid) const {
    const Player player = options_.lookUp(uid);
    return {uid, player.name, player.vipLevel};
  }

  std::shared_ptr<Guest> Find(const std::string& uid) const {
    const auto found = std::ranges::find(guests_, uid, &Guest::uid);
    // Strangers and those sent away have an empty uid too, so an empty one must not find anybody.
    return uid.empty() || found == guests_.end() ? nullptr : *found;
  }

  void Send(Guest& to, ChatCode code, const Ref<Bytes>& payload, std::uint32_t packageID = 0) {
    to.Send({.packageID = packageID,
             .seconds = static_cast<std::int32_t>(options_.epochMs() / 1000),
             .code = code,
             .payload = payload});
  }

  void Answer(Guest& to, ChatCode code, int result) {
    const auto payload = MakeRef<Bytes>();
    payload->WriteU32(static_cast<std::uint32_t>(result));
    Send(to, code, payload);
  }

  template <class Hears>
  void Say(ChatCode code, const std::string& uid, const std::string& name, int vipLevel,
           const std::string& message, Hears hears) {
    const auto payload = MakeRef<Bytes>();
    for (const auto* text : {&uid, &name, &message}) WriteText(*payload, *text);
    // The copied list also keeps each guest alive until the loop is through, even if Send drops
    // him.
    for (const auto& guest : std::list(guests_)) {  // one who does not read any more goes meanwhile
      if (!guest->uid.empty() && hears(*guest)) Send(*guest, code, payload, Levels(vipLevel));
    }
  }

  void Whisper(Guest& to, const Person& from, const Person& target, const std::string& message) {
    const auto payload = MakeRef<Bytes>();
    for (const auto* text : {&from.uid, &from.name, &target.uid, &target.name, &message}) {
      WriteText(*payload, *text);
    }
    Send(to, PACKAGECODE_PERSONC, payload, Levels(from.vipLevel, target.vipLevel));
  }

  // ---- The neighbours

  template <class Call>
  void After(int ms, Call call) {
    // The handler owns its timer; without that the timer would be destroyed on return, and its
    // wait cancelled.
    const auto timer =
        std::make_shared<asio::steady_timer>(context_, std::chrono::milliseconds(ms));
    timer->async_wait([timer, call = std::move(call)](asio::error_code) { call(); });
  }

  // The list must not be empty; both callers check that first.
  const std::string& AnyOf(const std::vector<std::string>& texts) {
    return texts[random_.below(int(texts.size()))];
  }

  void KeepTalking() {
    constexpr int kSoonest = 20'000, kSpread = 40'000;
    // Waits from 20 seconds to just under 60, then sets the next timer, so one is pending at a
    // time.
    After(kSoonest + random_.below(kSpread), [this] {
      SpeakUp();
      KeepTalking();
    });
  }

  void SpeakUp() {
    if (options_.neighbours.empty()) return;
    const Neighbour& one = options_.neighbours[random_.below(int(options_.neighbours.size()))];
    if (!one.says.empty()) SayToWorld(one, AnyOf(one.says));
  }

  // He has to type first.
  void AnswerLater(const Person& asked, const Person& who,
                   const std::vector<std::string>& answers) {
    constexpr int kSoonest = 1'500, kSpread = 2'500;
    if (answers.empty()) return;
    const std::string message = ChatPayload{.msg = AnyOf(answers)}.Write();
    // Everything is captured by value, as the caller's persons are gone by then. The guest is
    // looked up again when the time has come: he may have left, or be here on a new connection.
    After(options_.lively ? kSoonest + random_.below(kSpread) : 0, [this, asked, who, message] {
      if (const auto guest = Find(asked.uid)) Whisper(*guest, who, asked, message);
    });
  }

  // Members are made in this order: random_ needs the seed from here, and listener_ needs
  // context_.
  const Options options_;
  base::Random random_;
  // Stands before the listener and the guests, so it is destroyed after them. The 1 tells asio
  // that one thread runs it.
  asio::io_context context_{1};
  Listener listener_;
  std::list<std::shared_ptr<Guest>> guests_;
  struct Breath {
    double lines;  // that he may still say
    std::chrono::steady_clock::time_point since;
  };
  std::map<std::string, Breath> breath_;  // of all who have spoken
  std::size_t split_ = 0;
  bool held_ = false;
  std::thread thread_;
};

ChatServer::ChatServer(Options options) : room_(std::make_unique<Room>(std::move(options))) {}
// Defined here because unique_ptr needs the whole of Room to delete it, and the header only
// declares it.
ChatServer::~ChatServer() = default;

int ChatServer::port() const { return room_->port(); }

void ChatServer::Speak(const std::string& text) {
  room_->Do([&] { room_->SayToWorld(room_->neighbours().at(0), text); });
}
void ChatServer::HangUp() {
  room_->Do([this] { room_->HangUp(); });
}
void ChatServer::Leave() {
  // Both steps are one piece of work on the room's thread, so no new guest is welcomed between
  // them.
  room_->Do([this] {
    room_->Close();
    room_->HangUp();
  });
}
void ChatServer::ComeBack() {
  room_->Do([this] { room_->Open(); });
}
void ChatServer::SplitInto(std::size_t bytes) {
  room_->Do([=, this] { room_->SplitInto(bytes); });
}
void ChatServer::Hold(bool on) {
  room_->Do([=, this] { room_->Hold(on); });
}

}  // namespace localserver
