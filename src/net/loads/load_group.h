// load_group.h
// Loads a few named items one after another. Dispatches
//
//   "complete"     the id of an item that is there, but for the last
//   "allComplete"  a record {id: text, bytes or picture}
//   "error"        the id of the first item that failed; nothing more is loaded
//
// and is over after either of the last two. Items that are given as bytes, and whatever is at hand
// at once, complete inside `Start`.
#pragma once

#include <string>
#include <vector>

#include "base/events/event.h"
#include "net/loads/cnet.h"

namespace net {

class LoadGroup : public base::Dispatcher {
 public:
  static constexpr char ALL_COMPLETE[] = "allComplete";
  static constexpr char COMPLETE[] = "complete";
  static constexpr char ERROR[] = "error";

  LoadGroup(CNet& net, base::Workers& workers) : net_(net), workers_(workers) {}

  // Appends an item; with bytes at hand the address is not looked at.
  void LoadText(std::string id, std::string url, base::Ref<base::Bytes> bytes = {});
  void LoadBinary(std::string id, std::string url, base::Ref<base::Bytes> bytes = {});
  void LoadPhoto(std::string id, std::string url, base::Ref<base::Bytes> bytes = {});
  int count() const { return static_cast<int>(arr_.size()); }

  // Again while it runs, or afterwards: makes no difference.
  void Start();
  // Ends the group silently; may be called at any time and again.
  virtual void Release();

 protected:
  void LoadNext();
  // The ways to fetch. Another kind of group replaces them and reports by one of the two below,
  // also inside the call.
  virtual void DoLoadPhoto(const std::string& url);
  virtual void DoLoadBinary(const std::string& url);
  virtual void DoLoadText(const std::string& url);
  virtual void LoadOkCallBack(const base::Value& result);
  virtual void LoadErrorCallBack(const std::string& text);

  void OnReleased() override { LoadGroup::Release(); }

 private:
  struct Item {
    Type type;
    std::string id, url;
    base::Ref<base::Bytes> bytes;
  };
  void Open(const Item& item);
  void Fetch(int (CNet::*load)(std::string_view, CNet::Ok, CNet::Err, LoadOptions),
             const std::string& url);
  void End(base::Name type, const base::Value& data);

  CNet& net_;
  base::Workers& workers_;
  std::vector<Item> arr_;
  std::size_t current_ = 0;
  base::Value hash_ = base::Value::Record();
  bool isLoading_ = false;  // the current item has begun
  int loadID_ = 0;          // of the running request
  base::Handle<> decoding_;
  bool over_ = false;
};

}  // namespace net
