#include "script/compile/compiler.h"

#include <algorithm>
#include <limits>

#include "script/error.h"

namespace script {
namespace {

using Is = GNodeType;

constexpr std::size_t kMost = std::numeric_limits<std::int16_t>::max();

// Can the value be none or null?
bool MayBeNothing(const GNode& value) {
  switch (value.gtype) {
    case Is::ConstID:
      return value.value.isNothing();
    case Is::MOP:
    case Is::LOPNot:
    case Is::Nagtive:
    case Is::newArray:
    case Is::newObject:
      return false;
    case Is::COP:
      return value.word == "as";
    default:
      return true;
  }
}

}  // namespace

Compiler::Compiler(std::string name) { code_->name = std::move(name); }

std::shared_ptr<Code> Compiler::Function(const GNode& function) {
  Compiler compiler(function.word);
  Code& code = *compiler.code_;
  const GNode& parameters = function[0];
  for (const GNode& parameter : parameters.childs) {
    compiler.AddLocal(parameter.word);
    compiler.weak_.insert(parameter.word);  // an argument may be missing
  }
  code.parameters = static_cast<std::uint16_t>(parameters.childs.size());
  compiler.CollectLocals(function[1]);
  std::unordered_set<std::string> declared;
  compiler.FindSolid(function[1], declared);
  compiler.Statements(function[1]);
  return compiler.Finish();
}

std::shared_ptr<Code> Compiler::Loose(const GNode& node, std::string name) {
  Compiler compiler(std::move(name));
  compiler.loose_ = true;
  if (node.gtype == Is::Stms) {
    compiler.Statements(node);
  } else {
    compiler.Emit(Op::Return, compiler.Get(node));
  }
  return compiler.Finish();
}

std::shared_ptr<Code> Compiler::Finish() {
  Emit(Op::ReturnNone);
  return std::move(code_);
}

// Names

void Compiler::AddLocal(const std::string& name) {
  slots_[name] = ++code_->locals;
  sites_[name] = static_cast<std::uint16_t>(code_->sites.size());
  code_->sites.push_back({.name = name});
  top_ = code_->registers = code_->locals;
}

void Compiler::CollectLocals(const GNode& node) {
  const bool increment = node.gtype == Is::INCREMENT || node.gtype == Is::PREINCREMENT;
  if (node.gtype == Is::VarDecl || node.gtype == Is::CATCH) {
    const std::string& name = node.gtype == Is::CATCH ? node[0].word : node.word;
    if (!slots_.contains(name)) AddLocal(name);
  } else if ((node.gtype == Is::AssignStm || increment) && node[0].isName()) {
    // Becomes a local when the name stands nowhere else.
    const std::string& name = node[0][0].word;
    if (!slots_.contains(name) && name != "_super") AddLocal(name);
    if (node.gtype == Is::AssignStm && node.word == "=" && MayBeNothing(node[1])) {
      weak_.insert(name);
    }
  }
  for (const GNode& child : node.childs) CollectLocals(child);
}

void Compiler::FindSolid(const GNode& node, std::unordered_set<std::string>& declared) {
  switch (node.gtype) {
    case Is::VarDecl:
      declared.insert(node.word);
      return;  // 0
    case Is::AssignStm:
      FindSolid(node[1], declared);
      if (node[0].gtype != Is::VarDecl) return FindSolid(node[0], declared);
      if (node.word != "=" || MayBeNothing(node[1])) weak_.insert(node[0].word);
      declared.insert(node[0].word);
      return;
    case Is::ForInStm:
      FindSolid(node[1], declared);  // before the name is declared: a field may have it, too
      break;
    case Is::ForEACHStm:
    case Is::CATCH:
      weak_.insert(node[0].word);
      break;
    case Is::IDENT:
      if (!declared.contains(node[0].word)) weak_.insert(node[0].word);
      break;
    default:
      break;
  }
  // What a block, loop or branch declares need not have run when the program is past it; only the
  // start of a counted loop always runs.
  const bool closed = node.gtype == Is::Stms || node.gtype == Is::ForInStm ||
                      node.gtype == Is::CASE || node.gtype == Is::DEFAULT;
  std::unordered_set<std::string> inner;
  if (closed) inner = declared;
  for (const GNode& child : node.childs) FindSolid(child, closed ? inner : declared);
}

std::uint16_t Compiler::slot(const std::string& name) const {
  if (loose_) return 0;
  const auto found = slots_.find(name);
  return found == slots_.end() ? 0 : found->second;
}

std::uint16_t Compiler::Site(const std::string& name) {
  const auto [found, isNew] = sites_.emplace(name, static_cast<std::uint16_t>(code_->sites.size()));
  if (isNew) code_->sites.push_back({.name = name});
  if (code_->sites.size() > kMost) throw LimitError(code_->name + " has too many names");
  return found->second;
}

std::uint16_t Compiler::Constant(const base::Value& value) {
  std::vector<base::Value>& all = code_->constants;
  const auto from = all.size() > 32 ? all.end() - 32 : all.begin();  // near ones are enough
  auto found = std::find_if(from, all.end(), [&](const auto& known) { return known.same(value); });
  if (found == all.end()) found = all.insert(found, value);
  if (all.size() > kMost) throw LimitError(code_->name + " has too many constants");
  return static_cast<std::uint16_t>(found - all.begin());
}

Compiler::Register Compiler::Temp() {
  const std::size_t free = top_++;
  if (top_ > 1000) throw LimitError(code_->name + " needs too many registers");
  code_->registers = std::max(code_->registers, static_cast<std::uint16_t>(top_));
  return static_cast<Register>(free);
}

// Instructions

void Compiler::Emit(Op op, std::size_t a, std::size_t b, std::size_t c) {
  if (here() == kMost) throw LimitError(code_->name + " is too long");
  const auto number = [](std::size_t n) { return static_cast<std::uint16_t>(n); };
  code_->instructions.push_back({op, number(a), number(b), number(c)});
  code_->lines.push_back(line_);
}

void Compiler::Jump(Op op, Jumps& jumps, std::size_t a, std::size_t b) {
  jumps.push_back(here());
  Emit(op, a, b);
}

void Compiler::Land(const Jumps& jumps, std::size_t place) {
  for (const std::size_t jump : jumps) {
    code_->instructions[jump].c = static_cast<std::uint16_t>(place - jump - 1);
  }
}

}  // namespace script
