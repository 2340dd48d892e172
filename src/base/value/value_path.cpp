#include "base/value/value_path.h"

#include <charconv>
#include <unordered_set>

#include "base/text/text.h"

namespace base::path {
namespace {

// Stores the value itself; steps that are missing or no record become new records.
void Store(Value node, std::string_view path, const Value& value) {
  std::vector<std::string_view> keys = Split(path, ".");
  const std::string_view last = keys.back();
  keys.pop_back();
  for (const std::string_view key : keys) {
    if (!node[key].isRecord()) node.Set(key, Value::Record());
    node = Value(node[key]);
  }
  node.Set(last, value);
}

// Calls `visit` for each member of a record, which may stand in the very tree that `visit` changes.
template <class Visit>
void EachMember(const Value& record, Visit visit) {
  for (std::size_t i = 0; i < record.entries().size(); ++i) {
    const auto [key, value] = record.entries()[i];
    visit(key, Value(value));
  }
}

void MergeRecord(Value target, const Value& source, const std::string& prefix, Value& changed) {
  EachMember(source, [&](std::string_view key, const Value& value) {
    const Value& old = target[key];
    const std::string path = prefix + std::string(key);
    if (old.isRecord() && value.isRecord()) {
      MergeRecord(old, value, path + ".", changed);
    } else if (!old.same(value) && target.Set(key, value)) {
      changed.Push(path);
    }
  });
}

using Nodes = std::unordered_set<const void*>;  // lists and records by identity

Nodes NodesOf(const Value& tree) {
  Nodes nodes;
  std::vector<Value> open = {tree};
  while (!open.empty()) {
    const Value here = std::move(open.back());
    open.pop_back();
    if (!here.isContainer() || !nodes.insert(here.identity()).second) continue;
    open.insert(open.end(), here.items().begin(), here.items().end());
  }
  return nodes;
}

// Empties the node and all below it, but not what is spared.
void EmptyBut(const Value& node, const Nodes& spared) {
  std::vector<Value> open = {node};
  while (!open.empty()) {
    Value here = std::move(open.back());
    open.pop_back();
    if (spared.contains(here.identity())) continue;
    for (const Value& item : here.items()) {
      if (item.isContainer()) open.push_back(item);
    }
    here.Clear();
  }
}

std::string_view WithoutFinalPoint(std::string_view path) {
  if (path.ends_with('.')) path.remove_suffix(1);
  return path;
}

}  // namespace

Value Get(const Value& tree, std::string_view path) {
  if (!tree.toBool()) return nullptr;
  if (path.empty()) return tree;
  const Value* here = &tree;
  for (std::size_t start = 0; start <= path.size();) {
    const std::size_t end = std::min(path.find('.', start), path.size());
    const std::string_view key = path.substr(start, end - start);
    here = &(*here)[key];
    if (key.empty() || here->isNone()) return nullptr;
    if (!here->toBool()) break;
    start = end + 1;
  }
  return *here;
}

Value Merge(Value target, Value value, std::string_view path, std::string_view prefix) {
  if (!target.toBool()) return nullptr;
  const Value node = Get(target, path);
  // Some servers write an empty record as a list, which takes no names.
  const bool isEmptyList = !path.empty() && node.isList() && node.size() == 0;
  if (!node.isContainer() || !value.isRecord() || isEmptyList) {
    Store(target, path, value);
    return Value::List({path});
  }
  std::string report;
  for (const std::string_view part : {path, prefix}) {
    if (!part.empty()) report.append(part).append(".");
  }
  Value changed = Value::List();
  MergeRecord(node, value, report, changed);
  return changed;
}

void Empty(Value node) { EmptyBut(node, {}); }

bool Delete(Value tree, std::string_view path) {
  path = WithoutFinalPoint(path);
  if (path.empty()) return false;
  const std::size_t point = path.rfind('.');
  const bool inside = point != std::string_view::npos;
  Value holder = inside ? Get(tree, path.substr(0, point)) : tree;
  const std::string_view key = inside ? path.substr(point + 1) : path;
  if (!holder.has(key)) return false;
  Empty(holder[key]);
  if (holder.isList()) return holder.Set(key, Value());  // the others keep their paths
  return holder.Remove(key);
}

bool Replace(Value tree, Value value, std::string_view path) {
  path = WithoutFinalPoint(path);
  if (!tree.toBool() || !value.toBool() || path.empty()) return false;
  EmptyBut(Get(tree, path), NodesOf(value));
  Store(tree, path, value);
  return true;
}

std::string ToWire(std::string_view local) {
  if (local.empty()) return {};
  std::string wire(local);
  const std::size_t point = wire.find('.');
  if (point == std::string::npos) return wire + '|';
  wire[point] = '|';
  return wire;
}

std::string ToLocal(std::string_view wire) {
  std::string local(wire);
  const std::size_t bar = local.find('|');
  if (bar == std::string::npos) return local;
  if (bar + 1 == local.size()) {
    local.pop_back();
  } else {
    local[bar] = '.';
  }
  return local;
}

namespace {

// "name[2][0]" as its steps: the name and the indices; empty when the key is none of these.
std::vector<std::string> ElementSteps(std::string_view key) {
  const std::size_t open = key.find('[');
  if (open == std::string_view::npos || open > key.find(']')) return {};
  std::vector<std::string> steps = {std::string(key.substr(0, open))};
  for (key.remove_prefix(open); !key.empty();) {
    const std::size_t end = key.find(']');
    if (key[0] != '[' || end == std::string_view::npos) return {};
    const std::string_view digits = Trim(key.substr(1, end - 1));
    std::size_t index = 0;
    const char* last = digits.data() + digits.size();
    const auto read = std::from_chars(digits.data(), last, index);
    if (read.ptr != last || read.ec != std::errc()) return {};
    steps.push_back(std::to_string(index));
    key.remove_prefix(end + 1);
  }
  return steps;
}

void OverlayMember(Value target, std::string_view key, const Value& value) {
  const Value old = target[key];
  if (old.isContainer() && value.isContainer()) {
    Overlay(old, value);
  } else {
    target.Set(key, value);
  }
}

void OverlayElement(Value target, std::string_view key, const Value& value) {
  const std::vector<std::string> steps = ElementSteps(key);
  if (steps.empty()) return;
  for (std::size_t i = 0; i + 1 < steps.size(); ++i) {
    if (!target[steps[i]].isContainer()) target.Set(steps[i], Value::List());
    target = Value(target[steps[i]]);
  }
  OverlayMember(target, steps.back(), value);
}

}  // namespace

void Overlay(Value target, Value source) {
  if (target.same(source)) return;
  if (source.isList()) {
    target.Clear();
    for (std::size_t i = 0; i < source.items().size(); ++i) target.Set(i, source.items()[i]);
    return;
  }
  EachMember(source, [&](std::string_view key, const Value& value) {
    const bool element = key.find(']') != std::string_view::npos;
    element ? OverlayElement(target, key, value) : OverlayMember(target, key, value);
  });
}

}  // namespace base::path
