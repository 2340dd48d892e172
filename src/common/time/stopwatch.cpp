#include "common/time/stopwatch.h"

#include <fmt/format.h>

#include "base/events/guarded.h"

namespace common {

void Stopwatch::ShowCostTime(const std::string& name, bool end) {
  const int now = static_cast<int>(clock_.now());
  int& start = starts_[name];
  if (!end) {
    start = now;
    return;
  }
  if (!showBaseTipFun) return;
  const auto line =
      fmt::format("函数 {} 启动时间: {} 结束时间: {} 耗时: {}", name, start, now, now - start);
  base::Guarded("stopwatch", [&] { showBaseTipFun(line); });
}

}  // namespace common
