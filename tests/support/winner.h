// winner.h
// What the record of a player says when he has won the first chapter. It has as many stages as the
// table says, for writers add some.
//
//   const ChapterWon won;
//   R"({"6":{"story":{)" + won.story + R"(}},"7":{"war":{)" + won.war + "}}}"
#pragma once

#include <fmt/format.h>

#include <string>

#include "base/codec/json.h"
#include "common/rules/story_rules.h"
#include "platform/storage/files.h"

struct ChapterWon {
  // All with an S, but for the last stage.
  explicit ChapterWon(const char* lastGrade = "1") {
    const platform::storage::Folder content(platform::storage::Files::UsualPlaces().application);
    const auto table = content.Read("tables/instance.json");
    const int last = common::StageCount(base::ParseJson(table->view()), 0) - 1;
    for (int stage = 0; stage <= last; ++stage) {
      story += fmt::format(R"({}"{}":{{"bastJudge":"{}"}})", stage ? "," : "",
                           common::StageKey({0, stage}), stage < last ? "1" : lastGrade);
    }
    war = fmt::format(R"("now_g":"0","now_i":"{}")", last);
  }

  std::string story, war;
};
