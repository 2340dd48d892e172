/*
 * Sends errors to one replaceable sink, or to the standard error stream while none is set, and
 * drops repeats by remembering place and text together. One mutex guards the sink and the memory.
 */
#include "base/events/guarded.h"

#include <cstdio>
#include <exception>
#include <mutex>
#include <unordered_set>

namespace base {
namespace {

// Texts may hold numbers from data; past this many the oldest are forgotten together.
constexpr std::size_t kRemembered = 1000;

struct Sink {
  std::mutex lock;
  std::function<void(const Fault&)> take;
  std::unordered_set<std::string> seen;
};

Sink& sink() {
  // Never deleted, so errors can still be reported while static objects are being destroyed.
  static auto* sink = new Sink;
  return *sink;
}

}  // namespace

void SetErrorSink(std::function<void(const Fault&)> take) {
  const std::lock_guard hold(sink().lock);
  sink().take = std::move(take);
  // A new sink hears again what was already told elsewhere.
  sink().seen.clear();
}

void ReportError(std::string_view where, std::string_view text) {
  Fault fault{std::string(where), std::string(text)};
  std::function<void(const Fault&)> take;
  {
    const std::lock_guard hold(sink().lock);
    if (sink().seen.size() >= kRemembered) sink().seen.clear();
    if (!sink().seen.insert(fault.where + '\n' + fault.text).second) return;
    // Copied and called outside the lock, so a sink that reports an error itself does not wait for
    // its own thread.
    take = sink().take;
  }
  if (!take) {
    std::fprintf(stderr, "error in %s: %s\n", fault.where.c_str(), fault.text.c_str());
    return;
  }
  try {
    take(fault);
  } catch (...) {
    std::fprintf(stderr, "the error sink failed on %s: %s\n", fault.where.c_str(),
                 fault.text.c_str());
  }
}

void ReportCurrentException(std::string_view where) {
  try {
    // Throws the handled exception again to learn its type; with none being handled, this ends the
    // program.
    throw;
  } catch (const std::exception& error) {
    ReportError(where, error.what());
  } catch (...) {
    ReportError(where, "unknown error");
  }
}

}  // namespace base
