// symbol_library.h
// Pictures, animations and small pieces that are made by name. The catalogue is data, so screens
// name things that artists change:
//
//   {"CBmd_logo": {"kind": "picture", "file": "res/library/CBmd_logo.png", "width": 420},
//    "Cbusy": {"kind": "clip", "file": …, "frames": 8, "fps": 10},  the frames side by side
//    "Cpanel": {"kind": "sprite", "children": [{"symbol": "Cback", "x": 4, "y": 4}]}}
//
// Kinds: picture, clip, sprite, button (shows its first frame), text, sound. `grid` is the middle
// part of a picture that is stretched in nine. What is painted larger than it shows has its
// `scale`.
#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "base/text/bytes.h"
#include "base/value/value.h"
#include "platform/draw2d/geometry.h"
#include "platform/draw2d/texture/texture.h"

namespace base {
class Workers;
}

namespace platform::draw2d {

class Node;

class SymbolLibrary {
 public:
  // `read` gives a file's bytes, or none.
  explicit SymbolLibrary(std::function<Ref<base::Bytes>(std::string_view file)> read)
      : read_(std::move(read)) {}

  // Of several entries with one name the first one counts.
  void Add(const base::Value& catalogue);

  bool Has(std::string_view name) const { return entries_.has(name); }
  // A new node at its natural size; none for an unknown name, so that callers can fall back. Clips
  // start playing and loop.
  Ref<Node> Make(std::string_view name);
  // Decodes a large picture beside the frames. A node that is made meanwhile shows it when it is
  // there.
  void Prepare(std::string_view name, base::Workers& workers);
  // The pixels of a picture, or of the first frame of a clip; all callers share them.
  Ref<Bitmap> Picture(std::string_view name);

  std::optional<Rect> gridOf(std::string_view name) const;
  // The file of a sound, or "".
  std::string soundOf(std::string_view name) const;

 private:
  Ref<Node> Build(const base::Value& entry, int depth);
  using Decode = std::function<Ref<Texture>(const Ref<base::Bytes>& bytes)>;
  Ref<Texture> TextureOf(const std::string& file, const Decode& decode);

  std::function<Ref<base::Bytes>(std::string_view)> read_;
  base::Value entries_ = base::Value::Record();
  std::map<std::string, Ref<Texture>> textures_;  // by file
};

}  // namespace platform::draw2d
