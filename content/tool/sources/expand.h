// expand.h
// Levels, roles and characters are written short and read long:
//
//   {"like": "NAME", …}      the piece NAME with these keys laid over it (null takes one away); in
//                            a list, a piece that is a list itself gives its elements
//   {"frames": 6, …}         in a list: six equal records
//   {"places": [[7, 2]], …}  in a list: a record for each place, 7 to the right of its x and 2 above
//                            its y, with an id of its own
//   "ctrl#": [a, b]          numbered: "ctrlNum": 2, "ctrl0": a, "ctrl1": b
//   "show": {"all": {…}, "3": {…}, "7-9": {…}, "12-": {…}, "last": {…}}
//                            the frames of an action, as many as its clip has; what stands later
//                            is laid over what stood before. `extras` aside, all keys are those of
//                            a frame's `fight` record.
//
// A source may bring pieces of its own under "pieces"; they also serve inside the shared ones.
#pragma once

#include <functional>

#include "base/value/value.h"

namespace content {

// Where the keys of a record stand, if somebody has noted it there (places.h); it goes along.
inline constexpr std::string_view kPlaces = "@";

// How many frames the clip of an action has.
using FramesOf = std::function<int(const std::string& action)>;

// The long form. Throws a `Slip` when something cannot be, as two placements of one id.
base::Value Expand(const base::Value& source, const base::Value& pieces = {},
                   const FramesOf& framesOf = {});

}  // namespace content
