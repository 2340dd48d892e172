// model.h
// What a model file holds, and reading one beside the frames.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "base/time/time.h"
#include "platform/draw3d/model/clip.h"
#include "platform/draw3d/shape/geometry.h"

namespace base {
class Bytes;
}

namespace platform::draw3d {

struct ModelPart {
  std::string name;
  Ref<Geometry> geometry;
  Ref<Skeleton> skeleton;  // none: the part is rigid
  std::vector<Ref<Clip>> clips;
};

struct Model {
  std::vector<ModelPart> parts;  // in the order of the file
  std::vector<Ref<Clip>> clips;  // that came before any part

  // Those of the parts, too: a file may be there only to move another model.
  std::vector<Ref<Clip>> AllClips() const;
};

// From a file of the game's own or of another program; the first bytes tell its format, never its
// name. Throws base::DataError with place and reason.
Model DecodeModel(std::span<const std::uint8_t> bytes);

struct ModelAnswer {
  Model model;
  std::string error;  // "" when the model was read
};

// The same on a worker, so that the frames go on. There is exactly one answer, on the main thread
// and after this call; several reads answer in the order in which they were started. Cancelling the
// handle drops the answer.
base::Handle<> ReadModel(base::Time& time, Ref<base::Bytes> bytes,
                         base::Callback<const ModelAnswer&> answer);

}  // namespace platform::draw3d
