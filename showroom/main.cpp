// The showroom: what each room can show, seen alone.
//
//   showroom                          lists the pages
//   showroom PAGE [WORD...]           opens one in a window; the page may use the words
//   showroom PAGE --picture FILE.png  saves what it shows, without a display
//       [--size 1136x640] [--frames 30]
//       [--tap 200,300]               after a tap; may be given several times
//       [--hold 200,300-200,100]      with a finger on it, which has come from the first place
#include <cstdio>
#include <cstdlib>
#include <fstream>

#include "platform/app/driver.h"
#include "platform/draw2d/texture/picture.h"
#include "showroom/page.h"

namespace {

constexpr const char* kUsage =
    "\nshowroom PAGE [WORD...] [--picture FILE.png [--frames 30] [--size 1136x640] [--tap 200,300]"
    " [--hold 200,300-200,100]]\n";

struct Wish {
  std::string page, picture;
  platform::app::Size size{1136, 640};
  int frames = 30;
  std::vector<platform::app::SurfacePoint> taps;
  std::optional<std::pair<platform::app::SurfacePoint, platform::app::SurfacePoint>> hold;
  std::vector<std::string> words;  // behind the page's name
};

Wish Read(std::span<char*> arguments) {
  Wish wish;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string_view word = arguments[i];
    const char* next = i + 1 < arguments.size() ? arguments[i + 1] : "";
    if (word == "--picture") {
      wish.picture = next;
    } else if (word == "--frames") {
      wish.frames = std::atoi(next);
    } else if (word == "--tap") {
      auto& at = wish.taps.emplace_back();
      std::sscanf(next, "%lf,%lf", &at.x, &at.y);
    } else if (word == "--hold") {
      auto& [from, to] = wish.hold.emplace();
      const int read = std::sscanf(next, "%lf,%lf-%lf,%lf", &from.x, &from.y, &to.x, &to.y);
      if (read < 4) to = from;
    } else if (word == "--size") {
      std::sscanf(next, "%lfx%lf", &wish.size.width, &wish.size.height);
    } else if (word.starts_with("--")) {
      throw std::runtime_error("there is no " + std::string(word) + kUsage);
    } else {
      if (wish.page.empty()) {
        wish.page = word;
      } else {
        wish.words.emplace_back(word);
      }
      continue;
    }
    ++i;
  }
  return wish;
}

const showroom::Page* Find(std::string_view name) {
  for (const showroom::Page* page : showroom::Page::all()) {
    if (page->name == name) return page;
  }
  return nullptr;
}

// A finger goes down, comes along and stays.
void Hold(platform::app::Driver& driver, platform::app::SurfacePoint from,
          platform::app::SurfacePoint to) {
  constexpr int kFrames = 10;
  driver.Press(from);
  for (int i = 1; i <= kFrames; ++i) {
    const double share = double(i) / kFrames;
    driver.Move({from.x + (to.x - from.x) * share, from.y + (to.y - from.y) * share});
    driver.Step();
  }
}

bool SavePng(platform::app::Pixels pixels, const std::string& file) {
  const platform::draw2d::Bitmap bitmap(pixels.width, pixels.height, std::move(pixels.rgba));
  const auto bytes = platform::draw2d::EncodePng(bitmap);
  std::ofstream out(file, std::ios::binary);
  return bool(out << bytes->view() << std::flush);
}

// What a page loads is there in the next frame, however slow the machine is.
void Play(platform::app::Driver& driver, int frames) {
  for (int i = 0; i < frames; ++i) {
    driver.Step();
    driver.time.workers.Settle();
  }
  driver.Step();
}

int SavePicture(const showroom::Page& page, const Wish& wish) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  platform::app::Driver driver(wish.size);
  driver.app.device.facts.arguments = wish.words;
  const auto shown = page.open(driver.app);
  Play(driver, wish.frames);
  for (const auto& at : wish.taps) {
    driver.Tap(at);
    Play(driver, wish.frames);
  }
  if (wish.hold) Hold(driver, wish.hold->first, wish.hold->second);
  if (SavePng(driver.Picture(), wish.picture)) return 0;
  std::fprintf(stderr, "%s cannot be written\n", wish.picture.c_str());
  return 1;
}

int OpenWindow(const showroom::Page& page, const Wish& wish) {
  base::SystemClock clock;
  base::Time time(clock);
  platform::app::Application app(
      time, {.title = page.name + " – showroom", .size = wish.size, .arguments = wish.words});
  const auto shown = page.open(app);
  app.Run();
  return 0;
}

}  // namespace

int main(int argc, char** argv) try {
  const Wish wish = Read({argv + 1, argv + argc});
  const showroom::Page* page = Find(wish.page);
  if (!page) {
    for (const showroom::Page* each : showroom::Page::all()) {
      std::printf("%-16s %s\n", each->name.c_str(), each->about.c_str());
    }
    std::puts(kUsage);
    return wish.page.empty() ? 0 : 1;
  }
  return wish.picture.empty() ? OpenWindow(*page, wish) : SavePicture(*page, wish);
} catch (const std::exception& error) {
  std::fprintf(stderr, "showroom: %s\n", error.what());
  return 1;
}
