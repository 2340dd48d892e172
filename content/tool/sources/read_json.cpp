#include "content/tool/sources/read_json.h"

#include <fmt/format.h>

#include <stdexcept>

#include "base/codec/json.h"

namespace content {

base::Value ReadJson(const platform::storage::Folder& sources, const std::string& file) {
  const auto bytes = sources.Read(file);
  if (!bytes) throw std::runtime_error("there is no source " + file);
  base::JsonError error;
  const base::Value value = base::ParseJsonStrict(bytes->view(), error);
  if (error.text.empty()) return value;
  throw std::runtime_error(
      fmt::format("{}/{}:{}:{}: {}", sources.place(), file, error.line, error.column, error.text));
}

}  // namespace content
