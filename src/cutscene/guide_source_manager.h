// guide_source_manager.h
// The files that a cut-scene brings: its steps, pictures and sounds. They are read and decoded
// beside the frames; what cannot be read is missing, and the film goes on without it.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/life/scope.h"
#include "base/time/workers.h"
#include "platform/draw2d/texture/bitmap.h"
#include "world/resources/config.h"

namespace cutscene {

struct GuideLoadSourceModel {
  static constexpr char Type_Object[] = "obj", Type_ATFTexture[] = "atfTexture",
                        Type_Sound[] = "sound", Type_Bitmap[] = "bitmap",
                        Type_Texture[] = "texture", Type_String[] = "str";

  std::string name, url, type;
  base::Value sourceObj;  // data, a bitmap, the bytes of a sound, or a text
  std::string error;      // why there is none
};

class GuideSourceManager {
 public:
  GuideSourceManager(base::Workers& workers, const platform::storage::Files& files)
      : workers_(workers), files_(files) {}

  // `config` lists them: {list: [{name, url, type}]}. Answers once, in a later frame.
  void loadSource(const world::Config& config, base::Callback<> done);
  // Null when it is not listed; of two with one name the later one.
  const GuideLoadSourceModel* getSource(const std::string& name) const;
  const std::vector<GuideLoadSourceModel>& sources() const { return sources_; }
  // None when there is no picture of this name.
  base::Ref<platform::draw2d::Bitmap> GetPicture(const std::string& name) const;

 private:
  base::Workers& workers_;
  const platform::storage::Files& files_;
  std::vector<GuideLoadSourceModel> sources_;
  base::Scope loading_;
};

}  // namespace cutscene
