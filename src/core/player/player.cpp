#include "core/player/player.h"

#include <algorithm>
#include <optional>

#include "base/codec/json.h"
#include "base/events/guarded.h"
#include "base/value/value_path.h"
#include "common/rules/rules.h"
#include "core/mvc/facade.h"
#include "core/names.h"
#include "net/files/cookie.h"

namespace core {

using base::Value;
using protocol::Goods;

namespace {

// "2|props.p1.num|7", of which the last part is JSON or, failing that, a plain text. A zero comes
// as the text "0".
struct Update {
  std::string path;
  Value value;
};
std::optional<Update> ReadUpdate(std::string_view text) {
  const auto first = text.find('|');
  const auto second = first == text.npos ? first : text.find('|', first + 1);
  if (second == text.npos) return std::nullopt;
  const std::string_view rest = text.substr(second + 1);
  if (rest.empty()) return std::nullopt;
  const Value parsed = base::ParseJson(rest);
  // More strokes belong to a value that is whole only with them.
  if (!parsed.toBool() && rest.find('|') != rest.npos) return std::nullopt;
  return Update{std::string(text.substr(0, first)) + "." +
                    std::string(text.substr(first + 1, second - first - 1)),
                parsed.toBool() ? parsed : Value(rest)};
}

// The bits of the parts that paths lead into.
int PartsOf(const Value& paths) {
  int parts = 0;
  for (const Value& path : paths.items()) {
    const std::string_view text = path.text();
    if (!text.empty() && text[0] >= '0' && text[0] <= '9') parts |= 1 << (text[0] - '0');
  }
  return parts;
}

void Append(Value& list, const Value& more) {
  for (const Value& each : more.items()) list.Push(each);
}

}  // namespace

struct Player::Listener : base::Task {
  Listener(int parts, base::Callback<> changed) : parts(parts), changed(std::move(changed)) {}
  void OnCancel() override { changed = {}; }

  const int parts;
  base::Callback<> changed;
};

Player::Player(const Tables& tables, Facade& facade, net::Cookie& cookie)
    : account(record_),
      heroes(record_, tables),
      items(record_),
      profile(record_, tables),
      progress(record_),
      facade_(facade),
      tally_(cookie) {}

Player::~Player() = default;

// ---- Reading

std::int64_t Player::Owns(Goods goods) const {
  const protocol::GoodsRow* row = protocol::GoodsOf(goods);
  return row && row->isOwned ? account.data()[row->key].toInt64() : 0;
}

bool Player::Lacks(const Amount& cost) const {
  if (cost.kind == Goods::Item) return items.Count(cost.item) < cost.count;
  const protocol::GoodsRow* row = protocol::GoodsOf(cost.kind);
  return row && row->isOwned && Owns(cost.kind) < cost.count;
}

bool Player::Meets(const Value& demand) const { return common::LogicJudge(record_, demand); }

base::Handle<> Player::Listen(int parts, base::Callback<> changed) {
  listeners_.push_back(base::MakeRef<Listener>(parts, std::move(changed)));
  return base::Ref<base::Task>(listeners_.back());
}

void Player::Fetch(std::vector<std::string> paths, Answer answer, std::string uid) const {
  if (!fetch) return answer(std::vector<Value>(paths.size()));
  fetch(std::move(paths), std::move(answer), std::move(uid));
}

// ---- Changes

void Player::Apply(const Value& updates) {
  if (!record_.isRecord()) return;
  const Gathering gathering(*this);
  for (const Value& text : updates.items()) {
    if (const auto update = ReadUpdate(text.text())) {
      Append(changed_, base::path::Merge(record_, update->value, update->path));
    }
  }
}

void Player::AddStamina(const std::string& now) {
  const std::string account(protocol::record::kAccount);
  Apply(Value::List({account + "|tl|" + std::to_string(Owns(Goods::Stamina) + 1),
                     account + "|lastaddTime|" + now}));
}

void Player::Merge(const Value& data, bool quietly) {
  if (!data.isRecord()) return;
  if (!record_.isRecord()) record_ = Value::Record();
  const Gathering gathering(*this);
  const Value paths = base::path::Merge(record_, data);
  quietly ? void(tally_.Count(record_[protocol::record::kItems]["props"]))
          : Append(changed_, paths);
}

void Player::Replace(const Value& paths, const Value& data) {
  for (const Value& path : paths.items()) {
    base::path::Delete(record_, base::path::ToLocal(path.text()));
  }
  Merge(data);
}

void Player::Delete(std::string_view path) {
  const Gathering gathering(*this);
  if (base::path::Delete(record_, path)) deleted_.Push(path);
}

void Player::Clear() {
  record_ = {};
  tally_.Clear();
}

void Player::EndGathering() {
  if (--gathering_ == 0) Tell();
}

void Player::Tell() {
  if (changed_.size() + deleted_.size() == 0) return;
  const Value changed = std::exchange(changed_, Value::List());
  const Value deleted = std::exchange(deleted_, Value::List());
  const int parts = PartsOf(changed) | PartsOf(deleted);
  if (parts & Part::kItems) tally_.Note(record_[protocol::record::kItems]["props"], facade_);
  const auto tell = [this](Text notice, const Value& paths) {
    if (paths.size() > 0) facade_.DispatchEvent(ModuleConfige::shell, notice, paths);
  };
  tell(ConstShell::cmdDataTypeDelete, deleted);
  tell(ConstShell::cmdDataTypeChange, changed);
  std::erase_if(listeners_, [](const auto& listener) { return !listener->active(); });
  for (const auto& listener : std::vector(listeners_)) {
    if (listener->parts & parts) base::Guarded("player's record", [&] { listener->changed(); });
  }
}

}  // namespace core
