#include "platform/app/device.h"

#include <SDL2/SDL.h>
#include <sys/utsname.h>
#include <unistd.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <memory>

#include "base/text/text.h"
#include "platform/app/browser.h"

namespace platform::app {
namespace {

std::string SystemText() {
  utsname system{};
  return uname(&system) == 0 ? std::string("Desktop ") + system.sysname + " " + system.release : "";
}

std::string Language() {
  const std::unique_ptr<SDL_Locale, decltype(&SDL_free)> locales(SDL_GetPreferredLocales(),
                                                                 SDL_free);
  if (!locales || !locales->language) return "";
  return locales->language + (locales->country ? std::string("-") + locales->country : "");
}

std::string TimeZone() {
  if (const char* zone = std::getenv("TZ")) return zone;
  constexpr std::string_view kFolder = "/zoneinfo/";
  std::error_code ignored;
  const std::string file = std::filesystem::read_symlink("/etc/localtime", ignored).string();
  const auto at = file.find(kFolder);
  return at == file.npos ? "" : file.substr(at + kFolder.size());
}

// SDL hands the address over to this program, and is content also when there is none.
bool HasOpener() {
  const char* path = std::getenv("PATH");
  const auto folders = base::Split(path ? path : "", ":");
  return std::ranges::any_of(folders, [](std::string_view folder) {
    return access((std::string(folder) + "/xdg-open").c_str(), X_OK) == 0;
  });
}

bool OpenOutside(const std::string& address) {
  return HasOpener() && SDL_OpenURL(address.c_str()) == 0;
}

Browser& browser() {
  static Browser browser = OpenOutside;
  return browser;
}

bool HasVideo() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

}  // namespace

Device::Device(base::Workers& workers, std::vector<std::string> arguments) : workers_(workers) {
  facts.system = SystemText();
  facts.memoryMb = SDL_GetSystemRAM();
  facts.language = Language();
  facts.timeZone = TimeZone();
  facts.arguments = std::move(arguments);
}

void Device::KeepAwake(bool on) {
  if (!HasVideo()) return;
  on ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
}

bool Device::OpenInBrowser(std::string_view address) {
  const std::string start = base::ToLower(address.substr(0, 8));
  if (!start.starts_with("http://") && start != "https://") return false;
  return browser()(std::string(address));
}

void SetBrowser(Browser open) { browser() = open ? std::move(open) : Browser(OpenOutside); }

std::string Device::clipboard() const {
  if (!HasVideo()) return clipboard_;
  const std::unique_ptr<char, decltype(&SDL_free)> text(SDL_GetClipboardText(), SDL_free);
  return text ? base::CleanUtf8(text.get()) : "";
}

void Device::SetClipboard(const std::string& text) {
  clipboard_ = text;
  if (HasVideo()) SDL_SetClipboardText(text.c_str());
}

void Device::ChooseFile(std::function<void(std::optional<std::string>)> answer) {
  const auto path = std::make_shared<std::string>();
  const auto ask = [path] {
    const std::unique_ptr<FILE, int (*)(FILE*)> chooser(
        popen("zenity --file-selection --title=请选择一个文件 2>/dev/null", "r"), pclose);
    char part[512];
    while (chooser && std::fgets(part, sizeof part, chooser.get())) *path += part;
    if (path->ends_with('\n')) path->pop_back();
  };
  workers_.Run(ask,
               [path, answer] { answer(path->empty() ? std::nullopt : std::optional(*path)); });
}

}  // namespace platform::app
