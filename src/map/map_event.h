// map_event.h
// What the panels of the map tell its screen. A click is a verb and its fields, joined by "@":
// "level@0-2" asks for the third stage of the first chapter.
#pragma once

#include <string>
#include <string_view>

#include "base/events/event.h"

namespace map {

struct mapEvent : base::Event {
  static inline const base::Name MAP_CLICK = "mapClick";
  static inline const base::Name MAP_PREPARE_OK = "mapPrepareOk";  // the chapter is drawn
  static inline const base::Name TWEEN_COMPLETE = "tweenComplete";  // it stands where it should

  explicit mapEvent(base::Name type, std::string message = "")
      : Event(type), message(std::move(message)) {}
  static const mapEvent& Of(const base::Event& event) {
    return static_cast<const mapEvent&>(event);
  }

  std::string_view verb() const { return std::string_view(message).substr(0, message.find('@')); }
  // All that follows, in which a text for the player keeps its own signs.
  std::string_view fields() const {
    return std::string_view(message).substr(std::min(verb().size() + 1, message.size()));
  }

  const std::string message;
};

}  // namespace map
