#include "stage/return_data.h"

#include "stage/game_copy_base.h"

namespace stage {

using base::Value;

ReturnData::ReturnData(const Value& level, const Value& ticket) {
  for (const Value* asks : {&level, &ticket}) {
    for (const char* when : {kStart, kEnd}) {
      for (const Value& item : (*asks)[when].items()) {
        if (!item.isRecord()) continue;  // a gap in the list
        if (!data_.isRecord()) data_ = Value::Record();
        if (!data_[when].isList()) data_.Set(when, Value::List());
        Value list = data_[when];
        list.Push(item.Clone());
      }
    }
  }
}

void ReturnData::Fill(const char* list, GameCopyBase& stage) {
  if (data_[list].size() == 0) return;
  const Value result = stage.GetFightResult();
  for (Value item : data_[list].items()) {
    const std::string key = item["key"].textOr("");
    const int type = item["type"].toInt();
    if (type == 0) {
      const Value value = result.has(key) ? result[key] : stage.GetProperty(key);
      if (value.kind() != base::Kind::Host && !value.isNothing()) item.Set("value", value);
      continue;
    }
    const world::DisplayObject* object =
        type == 1 ? stage.hero().get() : stage.world.scene.GetObject(item["id"].toText());
    if (object && object->Resolve(key)) {
      item.Set("value", object->GetProperty(key));
    } else if (type == 2 && key == "life") {
      item.Set("value", 0);  // it has fallen
    }
  }
}

}  // namespace stage
