// browser.h
// What `Device::OpenInBrowser` opens pages with: the system's browser, or whatever a test puts in
// its place. It tells whether the page opened.
#pragma once

#include <functional>
#include <string>

namespace platform::app {

using Browser = std::function<bool(const std::string& address)>;
void SetBrowser(Browser open = {});  // empty: the system's again

}  // namespace platform::app
