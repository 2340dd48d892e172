#include "ui/place/formula.h"

#include <algorithm>

#include "base/text/text.h"

namespace ui {
namespace {

using Reference = Formula::Reference;

constexpr std::pair<std::string_view, Reference::Kind> kWords[] = {
    {"stageCenterX", Reference::StageCenterX},
    {"stageCenterY", Reference::StageCenterY},
    {"stageW", Reference::StageWidth},
    {"stageH", Reference::StageHeight}};

// "title.x" or "shop.title.x"; of a container "shop.width".
Reference ReferenceOf(Reference::Kind kind, std::string_view text) {
  const auto parts = base::Split(text, ".");
  Reference reference{kind};
  reference.property = parts.back();
  if (kind == Reference::Container) {
    if (parts.size() > 1) reference.module = parts.front();
  } else if (parts.size() > 1) {
    reference.key = parts[parts.size() - 2];
    if (parts.size() > 2) reference.module = parts[parts.size() - 3];
  }
  return reference;
}

}  // namespace

Formula::Formula(std::string_view given) {
  const std::string text = base::ReplaceAll(given, "%", "");
  std::vector<std::string> names;
  const auto add = [&](std::string_view name, Reference reference) {
    std::string dense(name);
    std::erase(dense, ' ');
    if (std::ranges::find(names, dense) != names.end()) return;
    names.push_back(std::move(dense));
    references.push_back(std::move(reference));
  };
  for (std::size_t at = 0; at < text.size(); ++at) {
    const std::string_view rest = std::string_view(text).substr(at);
    if (rest[0] == '@' || rest[0] == '#') {
      const std::size_t end = rest.find(rest[0], 1);
      if (end == rest.npos) break;  // no arithmetic: the result is none
      add(rest.substr(0, end + 1),
          ReferenceOf(rest[0] == '@' ? Reference::Item : Reference::Container,
                      rest.substr(1, end - 1)));
      at += end;
      continue;
    }
    for (const auto& [word, kind] : kWords) {
      if (rest.starts_with(word)) add(word, {kind});
    }
  }
  fixed = std::ranges::any_of(references, [](const Reference& reference) {
    return reference.kind >= Reference::StageCenterX && reference.kind <= Reference::Item;
  });
  expression = base::Expression::Compile(text, names);
}

}  // namespace ui
