// player_page.h
// A page on the whole program, where a player has come home: a new one, or one whose record has
// more in it.
#pragma once

#include <functional>

#include "localserver/local_server.h"
#include "program.h"
#include "tests/support/temporary.h"

namespace showroom {

class PlayerPage : public base::Counted {
 public:
  // `record`: JSON, see `LocalServer::Options::newcomer`. `prepare` may write into the folder of the
  // server's data before it starts.
  explicit PlayerPage(platform::app::Application& app, std::string record = kKnowsTheWay,
                      const std::function<void(const std::string& server)>& prepare = {});

  // A picture is taken at once: goes on until the page has shown what it wants to.
  void Await();

 protected:
  // Nobody leads him by the hand.
  static constexpr const char* kKnowsTheWay = R"({"0":{"guideRemember":{"first":1}}})";

  virtual void OnHome() {}                        // he stands in the hub
  virtual bool isReady() const { return isHome_; }
  // Lets time pass where a picture is taken.
  void Step(int frames);
  core::GameManager& game() { return program_.game; }

  const Temporary folder_;
  localserver::LocalServer server_;
  Program program_;

 private:
  void OnFrame();

  bool asked_ = false, isHome_ = false;
  base::Scope scope_;
};

template <class Page>
base::Ref<base::Counted> OpenPlayerPage(platform::app::Application& app) {
  const auto page = base::MakeRef<Page>(app);
  if (dynamic_cast<base::ManualClock*>(&app.time.clock)) page->Await();
  return page;
}

}  // namespace showroom
