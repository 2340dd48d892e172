// seeds: scripts/*.as
// Any text as a class: it is refused, or it runs within its bounds.
#include <cstdint>

#include "base/events/guarded.h"
#include "script/error.h"
#include "script/script.h"

// A script may make rings, which counted references don't free.
extern "C" const char* __asan_default_options() { return "detect_leaks=0"; }

// What scripts do wrong is no news here.
extern "C" int LLVMFuzzerInitialize(int*, char***) {
  base::SetErrorSink([](const base::Fault&) {});
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  script::Limits limits;
  limits.steps = 20'000;
  limits.depth = 100;
  limits.memory = 4 << 20;
  limits.text = 64 << 10;
  script::Script interpreter(limits);
  const std::string_view text(reinterpret_cast<const char*>(data), size);
  try {
    const auto tree = interpreter.LoadFromString("class Main { " + std::string(text));
    interpreter.New(tree->name)->call("main");
  } catch (const script::ScriptError&) {
  }
  const base::Value arguments[] = {"text", base::Value::List({1, 2})};
  for (const std::size_t count : {2, 0}) {
    try {
      interpreter.execute(std::string(text), std::span(arguments).first(count));
    } catch (const script::ScriptError&) {
    }
  }
  return 0;
}
