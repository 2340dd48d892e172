// scripted_http.h
// An Http that answers when and what a test says.
//
//   ScriptedHttp http;
//   net.LoadText("http://server/a", ok, err);
//   http.last().Reply("hello");
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "platform/net/http.h"

// Keeps each request as a task in `asked` until the test answers it, so the test decides when and
// in which order answers come. `Fetch` hands out a handle to the same object that `last` gives the
// test. `Reply` and `Fail` both end in `End`, which does nothing once the task is no longer
// active.
class ScriptedHttp : public platform::net::Http {
 public:
  // One request that was made.
  class Asked : public base::Task {
   public:
    Asked(platform::net::Request request, Answer answer, Progress progress)
        : request(std::move(request)), answer_(std::move(answer)), progress_(std::move(progress)) {}

    void Reply(std::string_view body) {
      End({.ok = true, .status = 200, .bytes = base::MakeRef<base::Bytes>(body)});
    }
    void Reply(const base::Ref<base::Bytes>& body) { Reply(body->view()); }
    // The body is empty, not null: readers such as `ChangeReply` go through `bytes` unchecked.
    void Fail(std::string error) {
      End({.bytes = base::MakeRef<base::Bytes>(), .error = std::move(error)});
    }
    void Receive(std::int64_t received, std::int64_t total) { progress_(received, total); }

    const platform::net::Request request;

   private:
    // `keep` holds the object while others may let go of it. The answer is copied first, because
    // `OnCancel` empties the member before the call.
    void End(const platform::net::Response& response) {
      if (!active()) return;
      const base::Ref<Asked> keep(this);
      const Answer answer = answer_;
      Finish();
      OnCancel();
      answer(response);
    }
    void OnCancel() override {
      answer_ = {};
      progress_ = {};
    }

    Answer answer_;
    Progress progress_;
  };

  base::Handle<> Fetch(platform::net::Request request, Answer answer, Progress progress) override {
    asked.push_back(
        base::MakeRef<Asked>(std::move(request), std::move(answer), std::move(progress)));
    return base::Ref<base::Task>(asked.back());
  }

  Asked& last() { return *asked.back(); }
  // Those that run now, by their addresses without a query.
  std::vector<std::string> running() const {
    std::vector<std::string> addresses;
    for (const auto& one : asked) {
      const std::string& address = one->request.address;
      // Without a "?" `find` gives npos, and `substr` keeps the whole address.
      if (one->active()) addresses.push_back(address.substr(0, address.find('?')));
    }
    return addresses;
  }

  std::vector<base::Ref<Asked>> asked;  // all, in their order
};
