// button_faces.h
// Faces of buttons that have a short name: panels write it in place of the picture's.
#pragma once

#include <string_view>

namespace protocol {

struct ButtonFace {
  std::string_view name;
  const char* picture;
  bool isRound = false;
};
inline constexpr ButtonFace kButtonFaces[] = {
    {"grey", "CPublic_btn_gray"},
    {"blue", "CPublic_btn_blue"},
    {"red", "CPublic_btn_red"},
    {"green", "CPublic_btn_green"},
    {"pink", "CPublic_btn_pink"},
    {"circle_grey", "CPublic_greyCircle", true},
    {"circle_blue", "CPublic_bluePoint", true},
    {"circle_red", "CPublic_back_redPoint", true},
    {"circle_green", "CPublic_back_greenPoint", true},
};

}  // namespace protocol
