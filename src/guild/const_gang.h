// const_gang.h
// The names by which the screens of the guild speak to each other, beside those of core/names.h.
#pragma once

#include "core/names.h"

namespace guild::ConstGang {

using namespace core::ConstGang;
using core::Text;

// The screens as modules of the UI maker.
inline constexpr Text gangListModule = "gangListModule", gangListDetail = "gangListDetail",
                      gangDetailModule = "gangDetailModule", gangMemberList = "gangMemberList",
                      gangDetailApply = "gangDetailApply";

// Which part of the own guild an answer has changed: its members (by the name of their list), its
// news, what officers edit, or all of it.
inline constexpr Text gangDetailInfoList = "gangDetailInfoList",
                      gangDetialEidtInfo = "gangDetialEidtInfo", gangWhole = "gangWhole";

inline constexpr Text createGang = "createGang";  // the button of the list

// Jobs, as the server writes them.
inline constexpr Text MEMBER = "0", ELDER = "10", LEADER = "100";

}  // namespace guild::ConstGang
