#include "effects/particles/particle_group.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <optional>

#include "base/events/error.h"
#include "effects/particles/nodes.h"
#include "platform/draw2d/texture/texture.h"
#include "platform/draw3d/shape/primitives.h"

namespace effects {

using base::DataError;
using base::MakeRef;
using base::Ref;
using base::Value;
using platform::draw2d::Texture;
using platform::draw3d::Material;
using platform::draw3d::ParticleLayer;
using platform::draw3d::Placement;
using platform::draw3d::Shape;
namespace particles = platform::draw3d::particles;

namespace {

float Number(const Value& value, double missing = 0) {
  return static_cast<float>(value.numberOr(missing));
}
Vec3 Point(const Value& list) { return {Number(list[0]), Number(list[1]), Number(list[2])}; }

std::string WithoutExtension(const std::string& file) { return file.substr(0, file.rfind('.')); }
std::string BaseName(const std::string& file) { return file.substr(0, file.find('.')); }

void ReplaceFirst(std::string& text, std::string_view what, std::string_view with) {
  const std::size_t at = text.find(what);
  if (at != text.npos) text.replace(at, what.size(), with);
}

// ---- Shapes

Shape External(const ParticlePackage& package, std::string url) {
  if (url.empty()) throw DataError("no external geometry url");
  ReplaceFirst(url, "obj", "awd");
  const auto model = package.models.find(url);
  if (model == package.models.end() || model->second.parts.empty()) {
    throw DataError("there is no shape " + url);
  }
  return model->second.parts[0].geometry->shape();
}

Shape ShapeOf(const ParticlePackage& package, const Value& record) {
  using namespace platform::draw3d;
  const std::string id = record["id"].textOr("");
  const Value& data = record["data"];
  const auto number = [&](const char* key) { return Number(data[key]); };
  if (id == "plane") return Plane(number("width"), number("height"), PlaneStands::Yes);
  if (id == "cube") return Box(number("width"), number("height"), number("depth"));
  const int around = std::clamp(data["segmentsW"].toInt(), 3, 64);
  if (id == "sphere") {
    return Sphere(number("radius"), around, std::clamp(data["segmentsH"].toInt(), 2, 64));
  }
  if (id == "cylinder") {
    return Cylinder(number("topRadius"), number("bottomRadius"), number("height"), around,
                    data["topClosed"].toBool(), data["bottomClosed"].toBool());
  }
  if (id == "external") return External(package, data["url"].textOr(""));
  throw DataError("Unknown shape");
}

// ---- Materials

Ref<Material> MaterialOf(const Value& record, const Ref<Texture>& texture) {
  const Value& data = record["data"];
  const std::string id = record["id"].textOr("");
  if (id != "color" && id != "texture") throw DataError("Unknown matierla parser");
  const auto material = MakeRef<Material>();
  material->bothSides = data["bothSide"].toBool();
  if (const std::string mode = data["blendMode"].textOr(""); !mode.empty()) {
    material->SetBlendModeName(mode);
  }
  if (id == "color") {
    material->color = base::ColourOf(data["color"]);
    material->SetAlpha(Number(data["alpha"], 1));
    return material;
  }
  material->texture = texture;
  material->repeat = data["repeat"].toBool();
  material->smooth = data["smooth"].boolOr(true);
  material->alphaBlending = data["alphaBlending"].toBool();
  material->alphaThreshold = Number(data["alphaThreshold"]);
  return material;
}

// Marks of nodes whose picture scrolls with life: "2_5" is the fifth node of the second layer, both
// counted from 0.
bool IsMarked(const Value& marks, int layer, int node) {
  const std::string mark = fmt::format("{}_{}", layer, node);
  if (marks.isText()) return marks.text() == mark;
  const auto all = marks.items();
  return std::any_of(all.begin(), all.end(), [&](const Value& one) { return one.text() == mark; });
}

// ---- Layers

ParticleLayer::Parts PartsOf(const ParticlePackage& package, const Value& data, Values& values,
                             int count) {
  const Value& form = data["geometry"]["data"]["assembler"]["data"];
  ParticleLayer::Parts parts{.shape = ShapeOf(package, form["shape"]),
                             .count = count,
                             .bounds = Number(data["bounds"], 100)};
  if (const Value& step = form["vertexTransform"]; !step.isNothing()) {
    parts.copies = values.ReadTransforms(step);
  }
  if (const Value& cell = form["uvTransformValue"]; !cell.isNothing()) {
    parts.cells = values.ReadCells(cell);
  }
  return parts;
}

ParticleLayer::Times TimesOf(const Value& data, Values& values) {
  using Family = Values::Family;
  ParticleLayer::Times times{.start = values.Read(Family::Scalar, data["startTime"]),
                             .usesDuration = data["usesDuration"].toBool(),
                             .usesLooping = data["usesLooping"].toBool()};
  if (times.usesDuration) times.duration = values.Read(Family::Scalar, data["duration"]);
  if (data["usesDelay"].toBool()) times.delay = values.Read(Family::Scalar, data["delay"]);
  return times;
}

// When the last particle has ended, in seconds of the layer; nothing: never.
std::optional<double> EndOf(const Value& data) {
  if (data["usesLooping"].toBool() || !data["usesDuration"].toBool()) return {};
  return Values::RangeOf(data["startTime"]).greatest + Values::RangeOf(data["duration"]).greatest;
}

// The file of a layer's picture. One that lies in an atlas, which is named as its table is, shows
// its part of that.
std::string PictureOf(const ParticlePackage& package, const Value& data,
                      std::vector<particles::Node>& nodes) {
  std::string url = data["material"]["data"]["url"].textOr("");
  const Value& tables = package.description["customParameters"]["sourceData"]["xml"];
  if (!url.empty() && package.atlas && tables.size() > 0) {
    const auto part = package.atlas->find(WithoutExtension(url));
    if (part != package.atlas->end()) {
      url = BaseName(tables[tables.size() - 1].toText()) + ".atf";
      const auto picture = package.pictures.find(url);
      if (picture == package.pictures.end()) throw DataError(url + "素材不存在~！");
      const Vec4 size(picture->second->width(), picture->second->height(), picture->second->width(),
                      picture->second->height());
      const ParticleTables::Rect& at = part->second;
      nodes.emplace_back(particles::Sheet{Vec4(at.x, at.y, at.width, at.height) / size});
    }
  }
  ReplaceFirst(url, ".png", ".atf");
  return url;
}

Placement PlaceOf(const Value& property) {
  const auto vector = [&](const char* key, float missing) {
    const Value& v = property[key]["data"];
    return Vec3(Number(v["x"], missing), Number(v["y"], missing), Number(v["z"], missing));
  };
  Placement place;
  place.SetPosition(vector("position", 0));
  place.SetRotation(vector("rotation", 0));
  place.SetScale(vector("scale", 1));
  return place;
}

// The size and turn of the whole effect.
Placement OwnPlace(const Value& settings) {
  const double all = settings["scale"].numberOr(1);
  Placement place;
  place.SetRotation({Number(settings["rotationX"]), Number(settings["rotationY"]),
                     Number(settings["rotationZ"])});
  place.SetScale({Number(settings["scaleX"], all), Number(settings["scaleY"], all),
                  Number(settings["scaleZ"], all)});
  return place;
}

}  // namespace

ParticleGroup::ParticleGroup(const ParticlePackage& package, base::Random& random) {
  const Value& description = package.description;
  if (!description["animationDatas"].isList()) throw DataError("no description");
  const Value& settings = description["customParameters"];
  for (const auto& [kind, files] : settings["sourceData"].entries()) {
    if (files.items().empty()) continue;  // whatever its kind is
    if (kind != "atf" && kind != "xml" && kind != "model") throw DataError("不合法的资源类型");
    for (const Value& file : files.items()) {
      const std::string name = file.toText();
      const bool isThere = kind == "atf"     ? package.pictures.contains(name)
                           : kind == "model" ? package.models.contains(name)
                                             : package.atlas != nullptr;
      if (!isThere) throw DataError(name + "素材不存在~！");
    }
  }
  const auto entries = description["animationDatas"].items();
  if (entries.size() > kMostLayers) throw DataError("an effect has at most 32 layers");
  Textures textures;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    ReadLayer(package, entries[i], static_cast<int>(i), textures, random);
  }
  for (const Value& event : description["particleEvents"].items()) {
    moments_.push_back({event["occurTime"].toNumber() * 1000, event["name"].textOr("")});
  }
  const Value& own = settings["dynamicData"];
  ReadArrangement(settings["animationData"], OwnPlace(own));
  ReadSettings(own);
}

void ParticleGroup::ReadLayer(const ParticlePackage& package, const Value& entry, int index,
                              Textures& textures, base::Random& random) {
  const Value& data = entry["data"];
  const Value& assembler = data["geometry"]["data"]["assembler"];
  if (assembler["id"].text() != "single") throw DataError("Unknown geometry assembler");
  const int count = assembler["data"]["num"].toInt();
  if (count < 1 || count > ParticleLayer::kMost) {
    throw DataError("a layer has 1 to 4096 particles");
  }
  Values values(count, random);
  ParticleLayer::Parts parts = PartsOf(package, data, values, count);

  const auto nodes = data["nodes"].items();
  const bool hasTimes = !nodes.empty() && nodes[0]["id"].text() == "time";
  if (!hasTimes) throw DataError("the first node is no time");
  parts.times = TimesOf(nodes[0]["data"], values);
  const Value& marks = package.description["customParameters"]["UVData"];
  for (std::size_t i = 1; i < nodes.size(); ++i) {
    parts.nodes.push_back(ReadNode(nodes[i], values));
    auto* scroll = std::get_if<particles::Scroll>(&parts.nodes.back());
    if (scroll && IsMarked(marks, index, static_cast<int>(i))) scroll->withLife = true;
  }

  const std::string url = PictureOf(package, data, parts.nodes);
  if (const auto picture = package.pictures.find(url);
      picture != package.pictures.end() && !textures[url]) {
    textures[url] = Texture::Make(picture->second, {.mipmaps = true});
  }

  const Value& property = entry["property"]["data"];
  Layer layer{.layer = MakeRef<ParticleLayer>(std::move(parts)),
              .material = MaterialOf(data["material"], textures[url]),
              .place = PlaceOf(property),
              .offset = Values::NumberOf(property["timeOffset"]),
              .name = data["name"].textOr("")};
  if (!property["playSpeed"].isNothing()) layer.speed = Values::NumberOf(property["playSpeed"]);
  std::optional<double> end = EndOf(nodes[0]["data"]);
  if (end && layer.speed > 0) end = (*end + layer.offset) / layer.speed;
  duration_ = !end || duration_ < 0 ? -1 : std::max(duration_, *end);
  layers_.push_back(std::move(layer));
}

void ParticleGroup::ReadSettings(const Value& settings) {
  speed_ = settings["playSpeed"].numberOr(1);
  if (const double time = settings["playTime"].numberOr(0); time != 0) {
    duration_ = time;
  } else if (speed_ > 0) {
    duration_ /= speed_;
  }
}

// Further copies round the effect, each of its size and turned as it is, or as the copy says. Size
// and delay hold on until a copy names others.
void ParticleGroup::ReadArrangement(const Value& arrangement, const Placement& own) {
  copies_.push_back({.place = own});
  float scale = 1, delay = 0, longest = 0;
  const int number = std::min(arrangement["number"].toInt(), static_cast<int>(kMostCopies));
  for (int i = 0; i < number; ++i) {
    const Value& record = arrangement[fmt::format("particle{}", i)];
    if (!record.isRecord()) continue;
    scale = Number(record["scale"], scale);
    delay = Number(record["timeOffset"], delay);
    Copy copy{.place = own, .delay = delay};
    copy.place.SetPosition(Point(record["position"]));
    if (!record["rotation"].isNothing()) copy.place.SetRotation(Point(record["rotation"]));
    copy.place.SetScale(own.scale() * scale);
    copies_.push_back(copy);
    longest = std::max(longest, delay);
  }
  if (duration_ > 0) duration_ += longest;
}

void ParticleGroup::SendTo(platform::draw3d::View& view) const {
  for (const Layer& layer : layers_) {
    if (layer.material->texture) view.arriving.push_back(layer.material->texture);
  }
}

ParticleGroup::Showing ParticleGroup::Show(int isShowAll) const {
  Showing showing{.node = MakeRef<Node>(), .clock = MakeRef<ParticleClock>()};
  showing.clock->moments = moments_;
  for (const Copy& copy : copies_) AddLayers(showing, copy, isShowAll);
  return showing;
}

void ParticleGroup::AddLayers(Showing& showing, const Copy& copy, int isShowAll) const {
  const auto holder = MakeRef<Node>();
  static_cast<Placement&>(*holder) = copy.place;
  showing.node->Add(holder);
  for (const Layer& layer : layers_) {
    const auto mesh = MakeRef<ParticleMesh>(layer.layer, layer.material, showing.clock);
    static_cast<Placement&>(*mesh) = layer.place;
    mesh->name = layer.name;
    mesh->speed = layer.speed;
    mesh->offset = layer.offset + copy.delay * layer.speed;
    mesh->isShowAll = isShowAll > 0;
    holder->Add(mesh);
    showing.layers.push_back(mesh);
  }
}

}  // namespace effects
