// sl_texture_atlas.h
// The pictures of all loaded atlases, found by their names alone.
//
//   maker.atlas.GetTexture("CPublic_closeButton")
//
// An atlas is a pair of files: a picture with many small ones in it, and a sheet that tells where
// they are. As data writes it: [{url, pngFormat}, {url}].
#pragma once

#include <deque>
#include <map>
#include <string>
#include <unordered_map>

#include "net/loads/load_class.h"
#include "platform/draw2d/texture/atlas.h"
#include "ui/widget.h"

namespace ui {

class SLTextureAtlas : public base::Counted {
 public:
  using Atlas = platform::draw2d::Atlas;
  // The name of the request, whether all is there, and else why not.
  using Answer = base::Callback<const std::string&, bool, const std::string&>;

  explicit SLTextureAtlas(SLUIMaker& maker) : maker_(maker) {}

  // Loads those pairs of a list that are not there yet; inside the call when all are. Requests wait
  // in line, and each is answered once.
  void LoadSource(const std::string& name, const Value& pairs, const Answer& answer);
  void PreLoadSource(const Value& pairs, const Answer& answer) {
    LoadSource("system_preLoadSource", pairs, answer);
  }
  // From files at hand: 1, or 0 when something is missing.
  int SetSource(Text pictureKey, Text sheetKey, const Ref<base::Bytes>& picture,
                const Ref<base::Bytes>& sheet);
  // One that the caller has made: 0, or 1 when there is none.
  int SetTextureAtlas(const Ref<Atlas>& atlas, Text key);

  bool IsTextureExist(Text name) const { return names_.contains(name); }
  // Shared by all who ask for it: drop it, never release it. None when no atlas holds the name; of
  // two that do, the later counts.
  Ref<Texture> GetTexture(Text name);

  // The files may be others now: whoever asks for them again has them loaded again.
  void Forget();
  // Ends an atlas by the key or the address of its picture.
  void dieposeOne(Text key);
  void dispose();

 private:
  struct Request {
    std::string name;
    Value pairs;
    Answer answer;
  };
  struct Entry {
    Ref<Atlas> atlas;
    std::string sheet;  // its address; "": it is loaded anew
  };
  struct Named {
    std::string atlas;     // its key
    Ref<Texture> texture;  // once somebody has asked for it
  };
  struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
  };

  void Next();
  std::string Build(const std::vector<net::LoadEntry>& files);
  bool Has(const Value& pair) const;
  void Count(Text name) const;

  SLUIMaker& maker_;
  std::map<std::string, Entry, std::less<>> atlases_;
  std::unordered_map<std::string, Named, Hash, std::equal_to<>> names_;
  std::deque<Request> requests_;
  bool loading_ = false;
};

}  // namespace ui
