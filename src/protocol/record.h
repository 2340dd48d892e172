// record.h
// The parts of a player's record, as the server numbers them. Paths into it begin with these:
// "2.props.p1" here, "2|props.p1" on the wire.
#pragma once

#include <string_view>

namespace protocol::record {

inline constexpr std::string_view kAccount = "0",  // money, stamina, marks, the guild
    kHeroes = "1",                                 // under "roles"
    kItems = "2",     // under "props"; clothes that nobody wears: "fas"
    kReserve = "3",   // what only the server reads
    kProfile = "4",   // name, head, daily missions
    kPeople = "5",    // who is followed, who is blocked
    kProgress = "6",  // stages of the story, activities
    kFight = "7",     // the furthest stage and the present ticket: "war"
    kHead = "9";      // a head picture of the player's own

}  // namespace protocol::record
