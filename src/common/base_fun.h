// base_fun.h
// `BaseFun` is what the game calls its everyday functions. Here they stand by subject, each in a
// header of its own; they are thin fronts on `base` that keep the game's names and its rules for
// what is missing.
//
//   record_tree.h   paths into the player record and the tables, merges, JSON, version numbers
//   rules.h         conditions from tables: may this stage be entered, is this tutorial due
//   encoding.h      Base64, digests, signed payloads and replies
//   time_windows.h  when an activity is open, attempts of a period, server dates
//   stopwatch.h     how long the start takes
//
// New code reads a `Value` and calls `base::path` directly where that says the same.
#pragma once

#include "common/encoding.h"
#include "common/record_tree.h"
#include "common/rules/rules.h"
#include "common/time/stopwatch.h"
#include "common/time/time_windows.h"
