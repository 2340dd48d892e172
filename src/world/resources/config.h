// config.h
// A resource directory: a folder with a file "data", which describes a scene, a role, a level or a
// cut-scene, and the files that it names. The description is JSON, an object behind "GD", a script,
// or an archive that holds one of these beside the other files.
//
//   Config role(files);
//   role.Init("res/world/role/hero0");
//   role.data["mesh"];  role.LoadBinary("body.ad3");
//
// Reading is safe on all threads; a script is started on the main one.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "base/codec/zip.h"
#include "base/value/value.h"
#include "platform/draw2d/texture/picture.h"
#include "platform/storage/files.h"

namespace script {
class Script;
}

namespace world {

class Config : public base::Counted {
 public:
  enum Format { FORMAT_OBJECT, FORMAT_SCRIPT };

  explicit Config(const platform::storage::Files& files) : files_(files) {}

  // A name without "/" lies in `baseURL`. The description may stand in an archive that encloses the
  // directory.
  void Init(std::string_view name, std::string_view baseURL = "",
            const base::Ref<base::Zip>& baseZip = {});
  // Makes the object of a description that is a script; it becomes `data`.
  void StartScript(script::Script& scripts);
  // The same for who only reads: the object's fields become the description, as plain data.
  void TakeFields(script::Script& scripts);

  std::string url;
  base::Ref<base::Zip> zip;
  base::Value data;  // none when there is no description, or a broken one
  Format format = FORMAT_OBJECT;

  // An entry of the directory's own archive, a file beside the description, or a path.
  std::string GetResourceURL(std::string_view file) const;
  base::Ref<base::Bytes> LoadBinary(std::string_view file) const;  // null when missing
  std::string LoadText(std::string_view file) const;
  // Beside the frames; one answer.
  base::Handle<> LoadPhoto(base::Workers& workers, std::string_view file,
                           std::function<void(const platform::draw2d::Picture&)> answer) const;

 private:
  bool HasEntry(std::string_view name) const;

  const platform::storage::Files files_;  // its own: a worker may read on when the program ends
  std::string script_;
};

}  // namespace world
