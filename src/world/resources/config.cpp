#include "world/resources/config.h"

#include <algorithm>

#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "script/script.h"

namespace world {
namespace {

using base::Bytes;
using base::Ref;

constexpr std::string_view kObject = "GD";

bool IsJson(std::string_view text) {
  constexpr std::string_view kMark = "\xEF\xBB\xBF";  // that some editors write
  if (text.starts_with(kMark)) text.remove_prefix(kMark.size());
  const std::size_t first = text.find_first_not_of(" \t\r\n");
  return first == text.npos || text[first] == '{';
}

}  // namespace

void Config::Init(std::string_view name, std::string_view baseURL, const Ref<base::Zip>& baseZip) {
  const bool isPath = name.find('/') != name.npos;
  url = isPath ? std::string(name) : std::string(baseURL) + "/" + std::string(name);
  Ref<Bytes> bytes = baseZip ? baseZip->Read(std::string(name) + "/data") : nullptr;
  if (!bytes) bytes = files_.Read(url + "/data");
  if (bytes && base::IsZip(bytes->span())) {
    zip = base::Zip::Open(bytes);
    bytes = zip ? zip->Read("data") : nullptr;
  }
  if (!bytes) return;
  const std::string_view text = bytes->view();
  if (text.starts_with(kObject)) {
    data = base::ReadObject(*bytes, kObject.size());
  } else if (IsJson(text)) {
    data = base::ParseJson(text);
  } else {
    format = FORMAT_SCRIPT;
    script_ = text;
  }
}

void Config::StartScript(script::Script& scripts) {
  if (format != FORMAT_SCRIPT || data.kind() == base::Kind::Host) return;
  data = base::Value(scripts.Bring(script_));
}

void Config::TakeFields(script::Script& scripts) {
  StartScript(scripts);
  format = FORMAT_OBJECT;
  const auto object = data.hostAs<script::DY>();
  const auto fields = object ? base::WriteJson(object->super()) : std::nullopt;
  if (object) data = fields ? base::ParseJson(*fields) : base::Value();
}

bool Config::HasEntry(std::string_view name) const {
  if (!zip) return false;
  const std::string folder = std::string(name) + "/";
  return std::any_of(zip->names().begin(), zip->names().end(), [&](const std::string& entry) {
    return entry == name || entry.starts_with(folder);
  });
}

std::string Config::GetResourceURL(std::string_view file) const {
  if (HasEntry(file) || file.find('/') != file.npos) return std::string(file);
  return url + "/" + std::string(file);
}

Ref<Bytes> Config::LoadBinary(std::string_view file) const {
  if (zip) {
    if (Ref<Bytes> entry = zip->Read(file)) return entry;
  }
  return files_.Read(GetResourceURL(file));
}

std::string Config::LoadText(std::string_view file) const {
  const Ref<Bytes> bytes = LoadBinary(file);
  return bytes ? std::string(bytes->view()) : "";
}

base::Handle<> Config::LoadPhoto(
    base::Workers& workers, std::string_view file,
    std::function<void(const platform::draw2d::Picture&)> answer) const {
  const Ref<Bytes> bytes = LoadBinary(file);
  if (bytes) return platform::draw2d::DecodePicture(workers, bytes, std::move(answer));
  const std::string missing = "File Not Found: " + std::string(file);
  return workers.Run([] {}, [answer = std::move(answer), missing] { answer({{}, missing}); });
}

}  // namespace world
