#include "content/tool/expand.h"

#include <set>
#include <stdexcept>

namespace content {
namespace {

using base::Value;

constexpr int kMostFrames = 10'000;

Value ExpandList(const Value& source) {
  Value list = Value::List();
  std::set<std::string> ids;
  for (const Value& item : source.items()) {
    const std::string id = item["id"].textOr("");
    if (!id.empty() && !ids.insert(id).second)
      throw std::runtime_error("id " + id + " stands twice");
    Value element = Expand(item);
    const int frames = item["frames"].intOr(1);
    if (frames < 1 || frames > kMostFrames) throw std::runtime_error("frames must be 1 to 10000");
    element.Remove("frames");
    for (int frame = 0; frame < frames; ++frame) list.Push(element);
  }
  return list;
}

}  // namespace

Value Expand(const Value& source) {
  if (source.isList()) return ExpandList(source);
  if (!source.isRecord()) return source;
  Value record = Value::Record();
  for (const auto& [key, value] : source.entries()) record.Set(key, Expand(value));
  return record;
}

}  // namespace content
