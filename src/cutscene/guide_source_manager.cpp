#include "cutscene/guide_source_manager.h"

#include <algorithm>
#include <memory>
#include <stdexcept>

#include "base/codec/json.h"
#include "base/text/safe_path.h"
#include "platform/draw2d/texture/picture.h"

namespace cutscene {
namespace {

using base::Bytes;
using base::Ref;
using base::Value;
using Model = GuideLoadSourceModel;

Value Picture(const Ref<Bytes>& bytes) {
  const auto picture = platform::draw2d::DecodePicture(bytes->span());
  if (!picture.bitmap) throw std::runtime_error(picture.error);
  return picture.bitmap;
}

constexpr struct {
  const char* type;
  Value (*decode)(const Ref<Bytes>& bytes);
} kTypes[] = {{Model::Type_Object, [](const Ref<Bytes>& bytes) { return base::ParseJson(bytes->view()); }},
              {Model::Type_Bitmap, Picture},
              {Model::Type_Texture, Picture},
              {Model::Type_ATFTexture, Picture},
              {Model::Type_Sound, [](const Ref<Bytes>& bytes) { return Value(bytes); }},
              {Model::Type_String, [](const Ref<Bytes>& bytes) { return Value(bytes->view()); }}};

// On a worker: what it touches belongs to it alone until the answer.
struct Reading {
  std::vector<Model> models;
  std::vector<Ref<Bytes>> packed;  // those that lie in the folder's own archive

  void Run(const platform::storage::Files& files) {
    for (std::size_t i = 0; i < models.size(); ++i) {
      try {
        Read(models[i], packed[i] ? packed[i] : files.Read(models[i].url));
      } catch (const std::exception& fault) {
        models[i].error = models[i].url + ": " + fault.what();
      }
    }
  }
  static void Read(Model& model, const Ref<Bytes>& bytes) {
    if (!bytes) throw std::runtime_error("there is no such file");
    const auto type = std::find_if(std::begin(kTypes), std::end(kTypes),
                                   [&](const auto& each) { return each.type == model.type; });
    if (type == std::end(kTypes)) throw std::runtime_error("unknown type " + model.type);
    model.sourceObj = type->decode(bytes);
  }
};

}  // namespace

void GuideSourceManager::loadSource(const world::Config& config, base::Callback<> done) {
  const auto reading = std::make_shared<Reading>();
  for (const Value& entry : config.data["list"].items()) {
    const std::string file = entry["url"].textOr("");
    const auto path = base::SafePath::Parse(config.GetResourceURL(file));
    reading->models.push_back({.name = entry["name"].textOr(""),
                               .url = path ? path->text() : "",
                               .type = entry["type"].textOr("")});
    reading->packed.push_back(config.zip ? config.zip->Read(file) : nullptr);
  }
  loading_.Clear();
  loading_.Own(workers_.Run([reading, &files = files_] { reading->Run(files); },
                            [this, reading, done = std::move(done)] {
                              sources_ = std::move(reading->models);
                              done();
                            }));
}

const Model* GuideSourceManager::getSource(const std::string& name) const {
  const auto found = std::find_if(sources_.rbegin(), sources_.rend(),
                                  [&](const Model& model) { return model.name == name; });
  return found == sources_.rend() ? nullptr : &*found;
}

Ref<platform::draw2d::Bitmap> GuideSourceManager::GetPicture(const std::string& name) const {
  const Model* source = getSource(name);
  return source ? source->sourceObj.hostAs<platform::draw2d::Bitmap>() : nullptr;
}

}  // namespace cutscene
