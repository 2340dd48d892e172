#include "core/player/bag_tally.h"

#include <algorithm>

#include "core/mvc/facade.h"
#include "core/names.h"
#include "net/files/cookie.h"

namespace core {

using base::Value;

bool BagTally::Count(const Value& props) {
  if (!props.isContainer()) return false;
  std::map<std::string, double> now;
  for (const Value& pile : props.items()) {
    if (const double count = pile["num"].toNumber(); count > 0) now[pile["id"].toText()] += count;
  }
  const bool grown = std::ranges::any_of(now, [this](const auto& item) {
    const auto before = items_.find(item.first);
    return item.second > (before == items_.end() ? 0 : before->second);
  });
  items_ = std::move(now);
  return grown;
}

void BagTally::Note(const Value& props, Facade& facade) {
  if (!Count(props)) return;
  Value settings = cookie_.userCookie();
  settings.Set("bagNewProp", 1);
  cookie_.FlushCookie();
  facade.DispatchEvent(ModuleConfige::shell, ConstShell::menuNumTipChange,
                       Value::Record({{"type", ConstShell::menuTypeBag}, {"num", 1}}));
}

}  // namespace core
