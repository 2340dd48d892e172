#include "options.h"

#include <cstdio>
#include <cstdlib>

namespace {

constexpr char kHelp[] =
    "safehouse [--server ADDRESS] [--size WIDTHxHEIGHT] [--full-screen]\n"
    "\n"
    "  --server ADDRESS   the game server, such as https://play.example/; without it a small\n"
    "                     one inside the program is used, which keeps its players on this device\n"
    "  --size 1136x640    size of the window\n"
    "  --full-screen      no window, the whole screen\n";

}  // namespace

Options Options::Read(std::span<char*> words) {
  Options options;
  for (std::size_t i = 0; i < words.size(); ++i) {
    const std::string_view word = words[i];
    const char* next = i + 1 < words.size() ? words[i + 1] : nullptr;
    auto& size = options.window.size;
    if (word == "--full-screen") {
      options.window.fullScreen = true;
    } else if (word == "--server" && next && std::string_view(next).starts_with("http")) {
      options.server = next;
      if (!options.server.ends_with('/')) options.server += '/';
      ++i;
    } else if (word == "--size" && next &&
               std::sscanf(next, "%lfx%lf", &size.width, &size.height) == 2 && size.width >= 1 &&
               size.height >= 1) {
      ++i;
    } else {
      const bool asked = word == "--help";
      if (!asked) std::fprintf(stderr, "\"%s\" is not understood.\n\n", words[i]);
      std::fputs(kHelp, asked ? stdout : stderr);
      std::exit(asked ? 0 : 2);
    }
  }
  return options;
}
