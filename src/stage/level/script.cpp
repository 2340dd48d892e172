// What the script of a level has in hand: it does what the level's records may do, and reads how
// the stage stands.
#include "base/properties/properties_builder.h"
#include "stage/game_copy_base.h"

namespace stage {

using base::Value;

const base::PropertyTable& GameCopyBase::Properties() {
  using S = GameCopyBase;
  static const base::PropertyTable table =
      base::PropertyTable::Of<S>("stage", &EventSource::Properties())
          .Value<&S::hero>("hero")
          .Bool<[](const S& stage) { return stage.win; }>("win")
          .Number<&S::overType>("overType")
          .Number<[](const S&) { return 0; }>("exp")  // no stage brings any
          .Number<[](const S& stage) { return stage.order.brief.difficulty; }>("difDegree")
          .Bool<&S::initOk>("initOk")
          .Bool<&S::isInScript>("isInScript")
          .Number<&S::startTime>("startTime")
          .Number<[](const S& stage) { return stage.tallies.cutlife; }>("cutlife")
          .Number<&S::paramLife_>("paramLife")
          .Number<[](const S& stage) { return stage.placements.minMonsterLife; }>("minMonsterLife")
          .Number<[](const S& stage) { return stage.placements.maxMonsterLife; }>("maxMonsterLife")
          .Number<&S::skillAckFactor>("skillAckFactor")
          .Number<&S::yuanZhuAckFactor>("yuanZhuAckFactor")
          .Number<&S::wuShuangAckFactor>("wuShuangAckFactor")
          .Method<&S::GetArritByString>("GetArritByString")
          .Method<&S::DoActionArr>("DoActionArr");
  return table;
}

// `happened` is the data of an event, whose "target", "uid" and "self" the actions may name.
void GameCopyBase::DoActionArr(const Value& actions, const Value& happened) {
  if (released_) return;
  const auto context = base::MakeRef<EventContext>();
  context->target = happened["target"].textOr("");
  context->uid = heroID();
  context->self = happened["self"].textOr(context->uid);
  context->data = happened.isRecord() ? happened : Value::Record();
  events.DoActionArr(actions, context);
}

}  // namespace stage
