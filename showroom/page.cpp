/*
 * Keeps the list of pages, into which each Page enters itself when it is constructed, so a page
 * needs no entry anywhere else.
 */
#include "showroom/page.h"

#include <algorithm>
#include <cstdio>

namespace showroom {
namespace {

std::vector<const Page*>& pages() {
  // Made at the first call, because pages in other files register during static initialisation,
  // whose order across files is not fixed.
  static std::vector<const Page*> pages;
  return pages;
}

}  // namespace

Page::Page(std::string name, std::string about, Open open)
    : name(std::move(name)), about(std::move(about)), open(std::move(open)) {
  // The first greater name marks the place, which keeps the list sorted; a page with an equal name
  // goes behind the earlier one.
  const auto place = std::find_if(pages().begin(), pages().end(),
                                  [&](const Page* page) { return page->name > this->name; });
  pages().insert(place, this);
}

const std::vector<const Page*>& Page::all() { return pages(); }

void ReadAloud(const std::string& line) {
  std::printf("%s\n", line.c_str());
  std::fflush(stdout);
}

}  // namespace showroom
