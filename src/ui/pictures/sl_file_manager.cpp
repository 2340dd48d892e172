#include "ui/pictures/sl_file_manager.h"

#include <cctype>

#include "base/codec/codec.h"
#include "base/text/safe_path.h"
#include "core/ground.h"
#include "net/files/cookie.h"
#include "platform/app/application.h"
#include "protocol/constants.h"
#include "ui/descriptions/sl_ui_maker_const_info.h"

namespace ui {
namespace {

constexpr std::int64_t kDay = 86'400'000;

}  // namespace

// ---- From where

std::string SLFileManager::GetTrueURL(Text path) const {
  if (IsFileLocal(path)) return GetLocalPath(path);
  const std::string address = constInfo_.GetFullNetURL(std::string(path));
  return IsFileLocal(address) ? GetLocalPath(address) : address;  // it may have been kept
}

bool SLFileManager::IsFileLocal(Text path) const {
  const std::string place = isAbsolute(path) ? EncodeURL(path) : std::string(path);
  return !place.empty() && ground_.files.Exists(place);
}

std::string SLFileManager::GetLocalPath(Text path) const {
  const std::string found = ground_.files.Find(isAbsolute(path) ? EncodeURL(path) : path);
  return found.empty() ? std::string(path) : found;
}

net::LoadEntry SLFileManager::PictureLoad(const std::string& path) const {
  const std::string address = GetTrueURL(path);
  return net::LoadClass::createLoader(address, path, isAbsolute(address));
}

net::LoadEntry SLFileManager::BytesLoad(const std::string& path) const {
  return net::LoadClass::createUrlLoader(GetTrueURL(path), path);
}

// ---- The kept copies

void SLFileManager::Keep(const net::LoadEntry& loaded) {
  const std::string address = loaded.loadInfo.textOr("");
  if (!isAbsolute(address)) return;
  const Ref<base::Bytes> bytes = loaded.data.bytes();
  if (!loaded.error) SaveFile(address, bytes ? bytes : ground_.loads.getBuffer(address));
  ground_.loads.clearBuffer(address);
}

std::string SLFileManager::EncodeURL(Text address) {
  const std::size_t last = address.rfind('/');
  const std::size_t before =
      last == Text::npos || last == 0 ? Text::npos : address.rfind('/', last - 1);
  std::string name(before == Text::npos ? address : address.substr(before + 1));
  // "host:8080/a.png": a port is no part of a name.
  const std::size_t port = name.find(':'), slash = name.find('/');
  if (port < slash && slash != name.npos) name.erase(port, slash - port);
  const std::string code = base::EncodeBase64(name, protocol::BASE64_CHARS_Encode);
  if (code.size() < 2) return "";
  const auto folder = [&](std::size_t i) { return char(std::toupper(code[i])); };
  const auto path = base::SafePath::Parse(std::string{folder(0), '/', folder(1), '/'} + name);
  return path ? path->text() : "";
}

void SLFileManager::SaveFile(Text address, const Ref<base::Bytes>& bytes) {
  const std::string place = EncodeURL(address);
  if (place.empty() || !bytes || !writing_.insert(place).second) return;
  ground_.files.WriteAsync(place, bytes, {this, [this, place](bool) { writing_.erase(place); }});
}

void SLFileManager::ReadFile(Text address, const base::Callback<Ref<base::Bytes>>& answer) {
  ground_.files.ReadAsync(EncodeURL(address), answer);
}

// ---- What this device remembers

Value SLFileManager::RecordOf(const char* name) const {
  Value store = ground_.cookie.baseCookie();
  if (store.isRecord() && !store[name].isRecord()) store.Set(name, Value::Record());
  return store[name];
}

void SLFileManager::AddLoadedUrl(Text key, int version, bool flush) {
  RecordOf("packResLoadedManager").Set(key, Value::Record({{"ver", version}}));
  if (flush) ground_.cookie.FlushCookie();
}

Value SLFileManager::RemoveLoaded(Value packs) const {
  const Value loaded = RecordOf("packResLoadedManager");
  for (std::size_t i = packs.size(); i-- > 0;) {
    const Value& pack = packs[i];
    const Value& known = loaded[pack["key"].textOr(pack["url"].textOr(""))];
    if (known.isRecord() && known["ver"].toInt() == pack["ver"].toInt()) {
      packs.Remove(std::to_string(i));
    }
  }
  return packs;
}

void SLFileManager::SetLocalFileUpdateCache(Text key, Value rule) {
  rule.Set("saveTime", ground_.app.time.clock.epochMs());
  RecordOf("localFileUpdateCache").Set(key, rule);
  ground_.cookie.FlushCookie();
}

bool SLFileManager::GetLocalFileUpdate(Text key) const {
  const Value rule = RecordOf("localFileUpdateCache")[key];
  if (!rule.isRecord()) return true;
  const std::int64_t now = ground_.app.time.clock.epochMs(), saved = rule["saveTime"].toInt64();
  switch (rule["type"].toInt()) {
    case 0:
      return false;
    case 1:
      return now - saved > rule["time"].toInt64();
    case 2:
      return now / kDay - saved / kDay > rule["time"].toInt64();
    default:
      return true;
  }
}

void SLFileManager::CheckLocalFileUpdate() {
  Value rules = RecordOf("localFileUpdateCache");
  for (const std::string& key : rules.keys()) {
    if (GetLocalFileUpdate(key)) rules.Remove(key);
  }
}

}  // namespace ui
