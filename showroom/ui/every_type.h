// every_type.h
// A description with one item of every type.
#pragma once

namespace showroom {

inline constexpr const char* kEveryType = R"json({
  "mainConfig": {"pow": 1},
  "childConfig": [
    {"type": "draw", "className": "back_warning_all", "x": 20, "y": 20, "width": 1096, "height": 600},
    {"type": "text", "text": "draw, text", "x": 44, "y": 40, "format": [["size", 28], ["bold", true]]},
    {"type": "add", "key": "add", "className": "jinbi", "x": 44, "y": 90, "event": 1},
    {"type": "dytext", "key": "dytext", "text": "dytext", "useDevFont": true, "x": 120, "y": 96,
     "fontSize": 24, "color": "0xFFF3DC", "event": 1},
    {"type": "button", "key": "button", "label": "button", "upState": "CPublic_btn_red", "x": 44, "y": 170}
  ]
})json";

}  // namespace showroom
