// killed.h
// Runs something as a program of its own, which is killed when it is about to rename a file for the
// n-th time. The system's call is replaced for the whole test, so one of its files includes this.
//
//   for (int n = 1; KilledAt(n, [&] { folder.Write("save", "new"); }); ++n) …
#pragma once

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdio>

namespace killed {
inline int left = 0;  // renames until the end; 0: it never comes
constexpr int kCode = 99;
}  // namespace killed

extern "C" int rename(const char* from, const char* to) noexcept {
  if (killed::left > 0 && --killed::left == 0) _exit(killed::kCode);
  return renameat(AT_FDCWD, from, AT_FDCWD, to);
}

// False when it came to its end before. Only this thread goes along.
template <class Run>
bool KilledAt(int renames, Run run) {
  const pid_t program = fork();
  if (program == 0) {
    killed::left = renames;
    run();
    _exit(0);
  }
  int status = 0;
  waitpid(program, &status, 0);
  return WIFEXITED(status) && WEXITSTATUS(status) == killed::kCode;
}
