// scripted_extension.h
// An extension that a test plays: it writes down its calls and answers by a script, which may come
// from JSON.
//
//   {"functions": {"getBadge": {"answer": 3},
//                  "share": {"answer": true, "status": [["done", "0"]]},
//                  "getInformation": {"error": "no such device"}},
//    "constants": {"OUTCOME_OK": 1}}
#pragma once

#include <vector>

#include "base/time/timers.h"
#include "platform/native/extension.h"

namespace platform::native {

class ScriptedExtension : public Extension {
 public:
  explicit ScriptedExtension(base::Timers& timers, base::Value script = {});

  // A function without a line in the script answers null. An answer that is a function is called.
  using Extension::Call;
  base::Value Call(std::string_view function, std::span<const base::Value> arguments) override;
  base::Value constant(std::string_view name) const override { return script["constants"][name]; }

  // Speaks up now.
  void Status(const std::string& code, const std::string& level);

  // Each call since the last one as "name(1,"text",null)".
  std::vector<std::string> TakeCalls() { return std::exchange(calls_, {}); }

  base::Value script;

 private:
  base::Timers& timers_;
  std::vector<std::string> calls_;
};

}  // namespace platform::native
