// names.h
// What levels, roles and films may name outside of themselves: files, and the entries of shared
// tables.
#pragma once

#include <map>
#include <set>
#include <string>

#include "base/fields/field_check.h"
#include "content/tool/check/findings.h"
#include "writing/names.h"

namespace content {

class Names {
 public:
  explicit Names(const platform::storage::Folder& target);

  // `folder`: of the file that names it, for names without one.
  bool Knows(const base::Meaning& meaning, const std::string& name,
             const std::string& folder) const;

  // By name: a role is a folder of res/world/role.
  const std::map<std::string, base::Value>& roles() const { return roles_; }
  const base::Value& characters() const { return characters_; }
  const base::Value& skills() const { return skills_; }
  const base::Value& buffers() const { return buffers_; }

 private:
  bool KnowsFile(std::string_view what, const std::string& name, const std::string& folder) const;
  bool KnowsFormula(std::string_view formula) const;
  void Gather(const base::Value& role);

  const platform::storage::Folder& target_;
  const base::Value symbols_, characters_, buffers_, skills_, fight_;
  std::map<std::string, base::Value> roles_;
  std::set<std::string> actions_, called_, pressed_;  // of all roles, and of all levels
};

// Beside its own fields a "filter3d" has those of its filter, and what leads them to other numbers.
void CheckFilter(const base::Value& record, const base::Spot& spot, Findings& findings);

// The level in that folder, also one that is a script. None when it cannot be read.
base::Value ReadLevel(const platform::storage::Folder& target, const std::string& folder);
// None for what is no JSON.
base::Value ReadTarget(const platform::storage::Folder& target, const std::string& file);

}  // namespace content
