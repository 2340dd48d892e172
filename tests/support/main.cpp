// Runs the tests of one room: without a display, without sound, with a storage folder of their own
// that is gone afterwards. An error that a guard reports fails the test.
#include <gtest/gtest.h>
#include <signal.h>

#include <cstdlib>
#include <filesystem>
#include <string>

#include "tests/support/errors.h"

// The system's libraries keep some memory to the end.
extern "C" const char* __lsan_default_suppressions();
extern "C" const char* __lsan_default_suppressions() {
  return "leak:libfontconfig\nleak:libSDL2\nleak:libGLX\nleak:libEGL\nleak:_dri.so\nleak:libLLVM";
}
#ifdef __SANITIZE_ADDRESS__
// Only the memory of a library that is still there can be told from ours.
extern "C" int dlclose(void*) { return 0; }
#endif

int main(int argc, char** argv) {
  testing::InitGoogleTest(&argc, argv);
  FailOnErrors();
  std::string storage = (std::filesystem::temp_directory_path() / "safehouse-test-XXXXXX").string();
  if (!mkdtemp(storage.data())) return 1;
  signal(SIGPIPE, SIG_IGN);  // as in the program
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  setenv("SAFEHOUSE_STORAGE", storage.c_str(), 1);
  const int result = RUN_ALL_TESTS();
  std::error_code ignored;
  std::filesystem::remove_all(storage, ignored);
  std::filesystem::remove_all(storage + "-keys", ignored);
  std::filesystem::remove_all(storage + "-server", ignored);
  return result;
}
