/*
 * Starts script code on behalf of the program and settles what happens when it fails. Call, Run
 * and Initialise all lead to Start, which lays the arguments behind the registers in use, enters a
 * frame and runs the loop. Call reports errors and returns an empty value, whereas Run and
 * Initialise pass them on. Recover picks the handler in the script or ends the frame.
 */
#include "script/run/machine.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "base/value/value_access.h"
#include "script/compile/compiler.h"
#include "script/error.h"
#include "script/run/held.h"
#include "script/run/machine_shared.h"
#include "script/script.h"

namespace script {
namespace {

using base::Kind;
using base::Value;
using Fast = base::ValueAccess;

// Each entry is a Start within a Start and takes native stack, which a bound on frames alone would
// not limit.
constexpr int kDeepestEntries = 100;

}  // namespace

Machine::Machine(Script& script, const Limits& limits)
    : script_(script),
      deepest_(static_cast<std::size_t>(limits.depth)),
      budget_(limits, [this] { return HeldByAll(); }),
      natives_(budget_),
      registers_(new Value[kRegisters]) {
  frames_.reserve(deepest_ + 1);
}

// Runs from outside

Value Machine::Call(DY& self, Method& method, std::span<const Value> arguments) {
  const std::string_view name = method.tree.word;
  try {
    // Compiled at the first call and inside the try, so that an error in compiling is reported
    // like one in running.
    if (!method.code) method.code = Compiler::Function(method.tree);
    return Start(self, *method.code, arguments, false);
  } catch (const LimitError& error) {
    GiveUp(self, self.className() + "." + std::string(name), error.what());
  } catch (const std::exception& error) {
    base::ReportError("script " + self.className() + "." + std::string(name), error.what());
  }
  return {};
}

std::size_t Machine::HeldByAll() const {
  std::vector<const Value*> from = script_.Roots();
  if (!frames_.empty()) {
    const Frame& last = frames_.back();
    const Value* const end = last.registers + last.code->registers;
    for (const Value* value = registers_.get(); value != end; ++value) from.push_back(value);
    // The object of a running frame may hang on nothing else, so it is added here. What is reached
    // twice Held counts once.
    for (const Frame& frame : frames_) from.push_back(&frame.self->fields());
  }
  return Held(std::move(from));
}

// Whoever called him goes on with a fresh budget: it was not he who used it up. What he held is
// given back.
void Machine::GiveUp(DY& self, const std::string& where, std::string_view why) {
  if (std::exchange(self.tree().givenUp, true)) return;
  budget_.Renew();
  // Renew gives back steps only. Memory is freed by dropping the fields, if less than a quarter of
  // the limit is left: under 128 MB of 512.
  if (budget_.isFull()) self.fields_ = Value::Record();
  base::ReportError("script " + where,
                    std::string(why) + "; " + self.className() + " is not called again");
}

Value Machine::Run(DY& self, const std::shared_ptr<Code>& code) {
  // `code` refers to a pointer that belongs to somebody else; the copy keeps the code alive should
  // that one change during the run.
  const std::shared_ptr<Code> keep = code;
  return Start(self, *keep, {}, true);
}

void Machine::Initialise(DY& self) {
  // Taken before any field is set, so a full budget throws before the object's script runs.
  budget_.Take(self.weight() + Fast::Weight(self.fields()));
  Method& fields = self.tree().fields();
  if (!fields.code) fields.code = Compiler::Loose(fields.tree, "fields");
  Run(self, fields.code);
}

Value Machine::Start(DY& self, Code& code, std::span<const Value> arguments, bool loose) {
  struct Entry {
    explicit Entry(int& count) : count(count) { ++count; }
    ~Entry() { --count; }
    int& count;
  };
  const Entry entry(entries_);
  if (entries_ > kDeepestEntries) throw LimitError("too many scripts within scripts");
  // The arguments stand where the new method has its first registers.
  Value* free = registers_.get();
  // A run within another starts behind the registers of the last frame, which that frame still
  // needs afterwards.
  if (!frames_.empty()) free = frames_.back().registers + frames_.back().code->registers;
  if (free + arguments.size() + 1 >= registers_.get() + kRegisters) {
    throw LimitError("the script calls too deeply");
  }
  // The script may drop the last other hold on its own object while it runs.
  const base::Ref<DY> keep(&self);
  const std::size_t count = std::min<std::size_t>(arguments.size(), code.parameters);
  std::copy_n(arguments.begin(), count, free);
  Value result;
  Enter(self, code, free, count, &result);
  // Recover unwinds no further than the entry frame, so an outer run keeps its frames. `loose`
  // makes it throw to the caller instead of reporting.
  frames_.back().entry = true;
  frames_.back().loose = loose;
  Loop();
  return result;
}

int Machine::LineOf(const Frame& frame) {
  const std::size_t at = frame.next - frame.code->instructions.data();
  return frame.code->lines[at > 0 ? at - 1 : 0] + 1;
}

std::string Machine::Where(const Frame& frame) {
  return frame.self->className() + "." + frame.code->name + ", line " +
         std::to_string(LineOf(frame));
}

// Called while an exception is handled.
bool Machine::Recover(const Instruction* at) {
  std::string text;
  bool passedLimit = false;
  // Throwing again is the way to learn the type. LimitError is caught first, so that a passed
  // bound is not taken for an ordinary error.
  try {
    throw;
  } catch (const LimitError& error) {
    text = error.what();
    passedLimit = true;
  } catch (const std::exception& error) {
    text = error.what();
  } catch (...) {
    text = "unknown error";
  }

  Frame& frame = frames_.back();
  frame.next = at;
  const std::size_t index = at - frame.code->instructions.data() - 1;
  for (const Handler& handler : frame.code->handlers) {
    // `to` is exclusive: a handler from 3 to 7 covers instructions 3 to 6. A passed bound skips
    // them all, or a script could catch it and run on.
    if (passedLimit || index < handler.from || index >= handler.to) continue;
    frame.registers[handler.error] = Value::Record({{"message", text}});
    frame.next = frame.code->instructions.data() + handler.target;
    return true;
  }

  const std::string where = Where(frame);
  // An ordinary error is reported once per line of the code, so a method that fails at each call
  // does not fill the log.
  const bool isNew = frame.code->wrongLines.insert(LineOf(frame)).second;
  // A passed bound ends the whole run, any other error its method.
  while (passedLimit && !frames_.back().entry) Leave();
  // Copied, and its object held, because Leave takes the frame away while both are still needed.
  const Frame ended = frames_.back();
  const base::Ref<DY> self(ended.self);
  Leave();
  if (ended.loose) {
    text += " (" + where + ")";
    if (passedLimit) throw LimitError(text);
    throw ScriptError(text);
  }
  if (passedLimit) {
    GiveUp(*self, where, text);
  } else if (isNew) {
    base::ReportError("script " + where, text);
  }
  *ended.result = Value();
  // True if the calling method of the same run can go on with the empty result, false if the run
  // itself has ended.
  return !ended.entry;
}

}  // namespace script
