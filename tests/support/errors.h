// errors.h
// What guards catch would pass unseen in a test, so every reported error fails it, unless the test
// expects errors and notes them:
//
//   const ReportedErrors errors;
//   ...
//   EXPECT_EQ(errors.texts, std::vector<std::string>{"timer: oh"});
#pragma once

#include <gtest/gtest.h>

#include "base/events/guarded.h"

inline void FailOnErrors() {
  base::SetErrorSink([](const base::Fault& fault) {
    ADD_FAILURE() << "error in " << fault.where << ": " << fault.text;
  });
}

struct ReportedErrors {
  ReportedErrors() {
    base::SetErrorSink(
        [this](const base::Fault& fault) { texts.push_back(fault.where + ": " + fault.text); });
  }
  ~ReportedErrors() { FailOnErrors(); }

  std::vector<std::string> texts;
};
