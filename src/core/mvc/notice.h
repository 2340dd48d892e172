// notice.h
// The message bus of the game. A notice is known by a key, by custom the name of a module followed
// by the name of the notice ("shellcmdAct"); whoever listens to the key gets what was sent. Modules
// usually speak through `Facade`, which makes the module they address when it is not there yet.
//
//   notice.addEventListener("shellchange", {this, &Hub::OnChange});
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "base/events/callback.h"
#include "base/value/value.h"

namespace core {

// Each key has one event, used for all its notices: who needs `body` after dispatching the same key
// again keeps a copy.
struct NoticeEvent {
  const std::string type;  // the key
  base::Value body;
};

class Notice {
 public:
  using Listener = base::Callback<NoticeEvent&>;

  // These answer 0 when the key is empty, the listener missing, or both unknown here; else 1.
  int addEventListener(std::string_view key, const Listener& listener);
  int removeEventListener(std::string_view key, const Listener& listener);
  // 1 while it listens.
  int hasEventListener(std::string_view key, const Listener& listener) const;

  // Calls the listeners one after another, in the order in which they first came; one that was
  // removed and came back has its old place. Those who come meanwhile hear the next notice. 0 when
  // nobody ever listened to the key.
  int dispatchEvent(std::string_view key, base::Value body = {});

 private:
  struct FunItem {
    Listener fun;
    bool active;
  };
  struct Record {
    std::vector<FunItem> funArr;
    NoticeEvent evt;
    int dispatching = 0;
  };
  static auto Find(auto& record, const Listener& listener);

  std::map<std::string, Record, std::less<>> records_;
};

}  // namespace core
