#include "core/player/profile.h"

#include "base/codec/codec.h"
#include "protocol/record.h"

namespace core {

using base::Value;

const Value& Profile::data() const { return record_[protocol::record::kProfile]; }

std::string Profile::name() const {
  const std::string name = data()["nickName"].textOr("0");
  return name == "0" ? "" : base::DecodeBase64(name);
}

Profile::Head Profile::head() const {
  return {.picture = data()["headPic"].toInt(),
          .isOwn = data()["headType"].toInt() != 0,
          .changed = data()["headTime"].toText()};
}

common::Missions Profile::missions(const std::string& today) const {
  return common::MissionsOf(tables_["dayMission"], record_, today);
}

}  // namespace core
