// run_web.h
// A page of the web inside the game: a bar with four buttons, and below it the device's own view.
#pragma once

#include "core/patterns/base_ui.h"
#include "platform/native/extension.h"

namespace shell {

class RunWeb : public core::BaseUi {
 public:
  // The extension that shows pages. It hears "show" with x, y, width and height, "load" with an
  // address, "prev", "next", "refresh" and "close".
  static constexpr const char* kWebView = "webView";

  using BaseUi::BaseUi;
  void init() override { refresh(); }
  void refresh() override;
  void release() override;

 private:
  void Build();
  // Gives the button's width.
  double AddButton(const char* symbol, const char* name, double x, double y);
  void OnButton(const std::string& name);

  base::Ref<platform::native::Extension> webView_;  // while a page is shown
};

}  // namespace shell
