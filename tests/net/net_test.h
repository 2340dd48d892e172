// net_test.h
// What the tests of this room stand on: time by hand, files of their own, a network by script.
#pragma once

#include <gtest/gtest.h>

#include "tests/support/errors.h"
#include "tests/support/hand_time.h"
#include "tests/support/net/scripted_http.h"
#include "tests/support/temporary.h"

struct NetTest : testing::Test {
  Temporary temporary;
  HandTime time;
  platform::storage::Files files{time, {temporary.path("content"), temporary.path("home")}};
  platform::storage::Folder shipped{temporary.path("content")};
  ScriptedHttp http;

  std::string Text(const std::string& path) const {
    const auto bytes = files.Read(path);
    return bytes ? std::string(bytes->view()) : "(missing)";
  }
};
