// disk_calls.h
// What a program has done when it is killed in the middle, or when the disk refuses in the middle.
// The system's calls are replaced for the whole test, so one of its files includes this.
//
//   for (int n = 1; KilledAt(n, [&] { folder.Write("save", "new"); }); ++n) …
//   { FailingDisk disk(3); folder.Write("save", "new"); }  // all of its calls but the first two
//   fail
#pragma once

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <cstdarg>
#include <cstdio>

namespace disk_calls {
inline int renames = 0;  // until the end; 0: it never comes
constexpr int kCode = 99;
inline std::atomic<int> left = 0, failing = 0;  // until the first that fails, and how many do

inline bool Fails() {
  if (failing <= 0 || --left > 0) return false;
  --failing;
  errno = EIO;
  return true;
}
}  // namespace disk_calls

extern "C" {
int rename(const char* from, const char* to) noexcept {
  if (disk_calls::renames > 0 && --disk_calls::renames == 0) _exit(disk_calls::kCode);
  return disk_calls::Fails() ? -1 : renameat(AT_FDCWD, from, AT_FDCWD, to);
}
int unlink(const char* file) noexcept {
  return disk_calls::Fails() ? -1 : unlinkat(AT_FDCWD, file, 0);
}
int fsync(int) { return disk_calls::Fails() ? -1 : 0; }  // nobody pulls the plug in a test
int open(const char* file, int flags, ...) {
  std::va_list more;
  va_start(more, flags);
  const int mode = flags & O_CREAT ? va_arg(more, int) : 0;
  va_end(more);
  return disk_calls::Fails() ? -1 : openat(AT_FDCWD, file, flags, mode);
}
}

// What a program of its own gives at its end, 0 to 98. Only this thread goes along.
template <class Run>
int ResultOf(Run run) {
  const pid_t program = fork();
  if (program == 0) _exit(run());
  int status = 0;
  waitpid(program, &status, 0);
  return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}

// False when it came to its end before.
template <class Run>
bool KilledAt(int renames, Run run) {
  return ResultOf([&] {
           disk_calls::renames = renames;
           run();
           return 0;
         }) == disk_calls::kCode;
}

// From the n-th call on so many fail, as long as it stands.
class FailingDisk {
 public:
  explicit FailingDisk(int first, int count = 1 << 30) {
    disk_calls::left = first;
    disk_calls::failing = count_ = count;
  }
  ~FailingDisk() { disk_calls::failing = 0; }
  FailingDisk(const FailingDisk&) = delete;
  FailingDisk& operator=(const FailingDisk&) = delete;

  bool hasFailed() const { return disk_calls::failing < count_; }

 private:
  int count_;
};
