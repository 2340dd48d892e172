#include "guild/parts/piece.h"

namespace guild {
namespace {

std::string OwnModule(std::string_view name) {
  static int made = 0;
  return std::string(name) + "_" + std::to_string(++made);
}

}  // namespace

Piece::Piece(ui::SLUIMaker& maker, std::string_view name, const Value& config)
    : maker_(&maker), module_(OwnModule(name)), refreshArr_(config["refreshArr"]) {
  const auto inner = base::MakeRef<Container>();  // the module keeps it
  Add(inner);
  maker.MakeSLUIByConfig(module_, config["uiConfig"].Clone(), inner, config["mainConfig"]);
}

Piece::~Piece() {
  if (const auto maker = maker_.Lock()) maker->ReleaseSLModuleUI(module_);
}

void Piece::Fill(const std::function<void(Text key, Value entry)>& change) {
  const auto maker = maker_.Lock();
  for (const Value& entry : refreshArr_.items()) {
    Value copy = entry.Clone();
    change(entry["key"].text(), copy);
    maker->ResetItemShow(module_, copy);
  }
}

void Piece::Set(Text key, std::initializer_list<std::pair<std::string_view, Value>> changes) {
  Value change = Value::Record(changes);
  change.Set("key", key);
  maker_.Lock()->ResetItemShow(module_, change);
}

bool Piece::IsHit(Text key, const ui::ItemTouch& touch) const {
  const auto maker = maker_.Lock();
  const auto item = maker->GetItemByKey(module_, key);
  return item && item->visible() &&
         maker->GetItemArea(module_, key, -1, true).Contains({touch.x, touch.y});
}

}  // namespace guild
