// page.h
// One page of the showroom, in a file of its own that belongs to the room it shows:
//
//   static const showroom::Page page("tweens", "Every transition side by side",
//                                    [](platform::app::Application& app) {
//                                      return base::MakeRef<Tweens>(app);
//                                    });
//
// `showroom tweens` opens it in a window, `showroom tweens --picture tweens.png` saves what it
// shows without a display. What the function gives back lives as long as the page is open.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "platform/app/application.h"

namespace showroom {

struct Page {
  using Open = std::function<base::Ref<base::Counted>(platform::app::Application&)>;
  Page(std::string name, std::string about, Open open);

  std::string name, about;
  Open open;

  // All pages of the program, by name.
  static const std::vector<const Page*>& all();
};

// A line of the debug trace, on the terminal: what a script traces stands there.
void ReadAloud(const std::string& line);

}  // namespace showroom
