// sl_file_manager.h
// Where the files of the user interface are taken from: the device, or the server's web space. What
// was downloaded is kept on the device.
//
// An address is absolute when it begins with "http://" or "https://", else it is a path that counts
// on both sides.
#pragma once

#include <set>
#include <string>

#include "net/loads/load_class.h"
#include "ui/widget.h"

namespace core {
struct Ground;
}

namespace ui {

class SLUIMakerConstInfo;

class SLFileManager : public base::Counted {
 public:
  SLFileManager(core::Ground& ground, const SLUIMakerConstInfo& constInfo)
      : ground_(ground), constInfo_(constInfo) {}

  static bool isAbsolute(Text address) {
    return address.starts_with("http://") || address.starts_with("https://");
  }
  // From where a path or an address is loaded: the device if it is there, else the server.
  std::string GetTrueURL(Text path) const;
  bool IsFileLocal(Text path) const;
  // The device's own address of it; the path itself when it is not there.
  std::string GetLocalPath(Text path) const;

  // Loads of a picture and of bytes, by a path or an address. Hand what came to `Keep`: if it is
  // from the net, it is written to the device.
  net::LoadEntry PictureLoad(const std::string& path) const;
  net::LoadEntry BytesLoad(const std::string& path) const;
  void Keep(const net::LoadEntry& loaded);

  // The place where an address is kept: its last two parts, below two short folders. "" when it has
  // none, such as for a name that leads elsewhere.
  static std::string EncodeURL(Text address);
  // Keeps what came from there; while the same place is being written, another one is dropped.
  void SaveFile(Text address, const Ref<base::Bytes>& bytes);
  // None when it is missing.
  void ReadFile(Text address, const base::Callback<Ref<base::Bytes>>& answer);

  // Which packs were downloaded, by their keys and versions.
  void AddLoadedUrl(Text key, int version, bool flush = true);
  // Takes out of a list of {key or url, ver} what is here in the same version; gives the list.
  Value RemoveLoaded(Value packs) const;

  // When a file is to be fetched again: {type: 0 never, 1 after `time` ms, 2 after `time` days}.
  void SetLocalFileUpdateCache(Text key, Value rule);
  bool GetLocalFileUpdate(Text key) const;
  void CheckLocalFileUpdate();  // forgets the rules of files that are due

 private:
  Value RecordOf(const char* name) const;

  core::Ground& ground_;
  const SLUIMakerConstInfo& constInfo_;
  std::set<std::string> writing_;
};

}  // namespace ui
