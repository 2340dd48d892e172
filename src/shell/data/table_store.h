// table_store.h
// The copies of tables on this device, and of which version each one is. A table counts as stored
// when it is on the disk; only then its version is noted.
#pragma once

#include <functional>
#include <string>

#include "base/value/value.h"
#include "platform/storage/files.h"

namespace shell {

class TableStore : public base::Counted {
 public:
  TableStore(platform::storage::Files& files, base::Workers& workers)
      : files_(files), workers_(workers) {}

  // {name: version} of what was fetched here and of what came with the program.
  void ReadVersions(base::Callback<const base::Value&> answer);
  // None when it is missing or broken, or not of the version that is noted.
  void Read(const std::string& name, base::Callback<const base::Value&> answer);
  // No server has sent it: it came with the program, if it is there at all.
  bool isShipped(const std::string& name) const;
  void Write(const std::string& name, const base::Value& table);

 private:
  void Run(std::function<base::Value()> read, base::Callback<const base::Value&> answer);
  bool mayWrite(const std::string& name) const;
  void WriteVersions();

  platform::storage::Files& files_;
  base::Workers& workers_;
  base::Value localVerCfg_ = base::Value::Record();
  bool writing_ = false, changed_ = false;
  base::Scope reads_;
};

}  // namespace shell
