// safe_load_3d.h
// Loads the models of the hub, one at a time and beside the frames, and keeps them until they are
// let go. A model is there before its extra clips are: it can stand at once.
//
//   loader->load3D(row, {this, &View::OnModel});   // row: {id, modelPath, picPath, actionPath, jpv}
#pragma once

#include <map>
#include <string>

#include "base/value/value.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/model/animator.h"
#include "platform/draw3d/model/model.h"
#include "platform/draw3d/scene/mesh.h"

namespace core {
struct Ground;
}

namespace hub {

using platform::draw3d::Mesh;
using platform::draw3d::Ref;

// A mesh with its own material and an animator whose time is set by hand.
struct ModelItem : base::Counted {
  std::string id;
  Ref<Mesh> mesh;
  void disposeItem();
};

class SafeLoad3D : public base::Counted {
 public:
  static constexpr const char *LOAD_OK = "ok", *LOAD_ERR = "err";
  using CallBack = base::Callback<const std::string&>;

  explicit SafeLoad3D(core::Ground& ground) : ground_(ground) {}

  // One answer follows, unless the load is stopped. Nothing while another one runs.
  void load3D(const base::Value& row, CallBack callBack);
  bool isLoad() const { return isLoad_; }
  void stopLoader();

  Ref<ModelItem> getModel(const std::string& id) const;  // none when it is not there
  void delModel(const std::string& id);
  void disposeAll();

 private:
  using Model = platform::draw3d::Model;
  void LoadFile(const std::string& path, void (SafeLoad3D::*next)(const Ref<base::Bytes>& bytes));
  void OnModelFile(const Ref<base::Bytes>& bytes);
  void OnModel(const platform::draw3d::ModelAnswer& answer);
  void OnPicture(const Ref<base::Bytes>& bytes);
  void OnTexture(const std::string& error);
  void OnClipFile(const Ref<base::Bytes>& bytes);
  void OnClips(const platform::draw3d::ModelAnswer& answer);
  void Finish(const std::string& result);

  core::Ground& ground_;
  std::map<std::string, Ref<ModelItem>> pemowaArr_;
  bool isLoad_ = false;
  int loads_ = 0;  // counts them, for answers that come too late

  // Of the present one.
  base::Value loadWaData_;
  CallBack callBack_;
  Model model_;
  Ref<platform::draw2d::Texture> texture_;
  base::Scope scope_;
};

// The look of all models of the hub, in brightness and edges.
Ref<platform::draw3d::Material> NewHubMaterial(Ref<platform::draw2d::Texture> texture);

}  // namespace hub
