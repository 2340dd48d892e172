#include "net/loads/load_group.h"

#include "platform/draw2d/texture/picture.h"

namespace net {

using base::Bytes;
using base::Ref;
using base::Value;

void LoadGroup::LoadText(std::string id, std::string url, Ref<Bytes> bytes) {
  arr_.push_back({TYPE_TEXT, std::move(id), std::move(url), std::move(bytes)});
}
void LoadGroup::LoadBinary(std::string id, std::string url, Ref<Bytes> bytes) {
  arr_.push_back({TYPE_BINARY, std::move(id), std::move(url), std::move(bytes)});
}
void LoadGroup::LoadPhoto(std::string id, std::string url, Ref<Bytes> bytes) {
  arr_.push_back({TYPE_PHOTO, std::move(id), std::move(url), std::move(bytes)});
}

void LoadGroup::Start() {
  if (over_) return;
  if (arr_.empty()) return End(ALL_COMPLETE, hash_);
  LoadNext();
}

void LoadGroup::LoadNext() {
  if (over_ || std::exchange(isLoading_, true)) return;
  const Item item = arr_[current_];
  if (item.bytes) return Open(item);
  switch (item.type) {
    case TYPE_TEXT:
      return DoLoadText(item.url);
    case TYPE_BINARY:
      return DoLoadBinary(item.url);
    case TYPE_PHOTO:
      return DoLoadPhoto(item.url);
  }
}

// An item whose bytes are at hand.
void LoadGroup::Open(const Item& item) {
  const Bytes& bytes = *item.bytes;
  if (item.type == TYPE_TEXT) return LoadOkCallBack(bytes.view().substr(bytes.position()));
  if (item.type == TYPE_BINARY) return LoadOkCallBack(bytes.Clone());
  decoding_ = platform::draw2d::DecodePicture(workers_, item.bytes,
                                              [this](const platform::draw2d::Picture& picture) {
                                                if (picture.bitmap)
                                                  return LoadOkCallBack(picture.bitmap);
                                                LoadErrorCallBack(picture.error);
                                              });
}

void LoadGroup::DoLoadText(const std::string& url) { Fetch(&CNet::LoadText, url); }
void LoadGroup::DoLoadBinary(const std::string& url) { Fetch(&CNet::LoadBinary, url); }
void LoadGroup::DoLoadPhoto(const std::string& url) { Fetch(&CNet::LoadPhoto, url); }

void LoadGroup::Fetch(int (CNet::*load)(std::string_view, CNet::Ok, CNet::Err, LoadOptions),
                      const std::string& url) {
  const std::size_t item = current_;
  const int id = (net_.*load)(
      url, {this, [this](const Value& result, const Request&) { LoadOkCallBack(result); }},
      {this, [this](const std::string& text, const Request&) { LoadErrorCallBack(text); }}, {});
  if (item == current_) loadID_ = id;  // else it was answered inside the call
}

void LoadGroup::LoadOkCallBack(const Value& result) {
  if (over_) return;
  const Ref<LoadGroup> keep(this);  // a listener may drop the group
  const std::string id = arr_[current_].id;
  hash_.Set(id, result);
  isLoading_ = false;
  loadID_ = 0;
  if (++current_ == arr_.size()) return End(ALL_COMPLETE, hash_);
  Dispatch(COMPLETE, id);
  LoadNext();
}

void LoadGroup::LoadErrorCallBack(const std::string&) {
  if (over_) return;
  loadID_ = 0;
  End(ERROR, arr_[current_].id);
}

void LoadGroup::End(base::Name type, const Value& data) {
  const Ref<LoadGroup> keep(this);
  Dispatch(type, data);
  Release();
}

void LoadGroup::Release() {
  if (std::exchange(over_, true)) return;
  decoding_.Cancel();
  net_.KillURL(loadID_);
  arr_.clear();
  hash_ = {};
}

}  // namespace net
