#include "options.h"

#include <cstdio>
#include <cstdlib>
#include <optional>

namespace {

constexpr char kHelp[] =
    "safehouse [--server ADDRESS] [--size WIDTHxHEIGHT] [--full-screen]\n"
    "\n"
    "  --server ADDRESS   the game server, such as https://play.example/; it needs https unless it\n"
    "                     runs on this device. Without this option a small one inside the program\n"
    "                     is used, which keeps its players here\n"
    "  --size 1136x640    size of the window, 800x480 or more\n"
    "  --full-screen      no window, the whole screen\n";

bool IsAddress(std::string_view text) {
  return text.starts_with("http://") || text.starts_with("https://");
}

// "1136x640", and nothing behind it.
std::optional<platform::app::Size> SizeOf(const char* text) {
  int width = 0, height = 0, end = 0;
  const bool read = std::sscanf(text, "%5dx%5d%n", &width, &height, &end) == 2 && !text[end];
  if (!read || width < 1 || height < 1) return std::nullopt;
  return platform::app::Size{double(width), double(height)};
}

}  // namespace

Options Options::Read(std::span<char*> words) {
  Options options;
  for (std::size_t i = 0; i < words.size(); ++i) {
    const std::string_view word = words[i];
    const char* next = i + 1 < words.size() ? words[i + 1] : nullptr;
    if (word == "--full-screen") {
      options.window.fullScreen = true;
    } else if (word == "--server" && next && IsAddress(next)) {
      options.server = next;
      if (!options.server.ends_with('/')) options.server += '/';
      ++i;
    } else if (word == "--size" && next && SizeOf(next)) {
      options.window.size = *SizeOf(next);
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
