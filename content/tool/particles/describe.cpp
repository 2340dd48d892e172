#include "content/tool/particles/describe.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <set>

#include "content/tool/sources/slip.h"

namespace content {
namespace {

using base::Value;

constexpr double kBounds = 400;

Value Node(std::string_view id, Value data) {
  return Value::Record({{"id", id}, {"data", std::move(data)}});
}

// What the layer has under the key. Who makes it throws what he wants instead.
template <class Make>
Value Of(const Value& layer, const char* key, Make make) {
  try {
    return make(layer[key]);
  } catch (const std::exception& error) {
    throw std::runtime_error(fmt::format("\"{}\" wants {}", key, error.what()));
  }
}

// 3, or [2, 5] for a number drawn between the two.
Value Scalar(const Value& value) {
  if (value.isNumber()) return Node("scalarConst", Value::Record({{"value", value}}));
  if (!value.isList() || value.size() != 2) throw std::runtime_error("a number or [least, most]");
  return Node("scalarRandom", Value::Record({{"min", value[0]}, {"max", value[1]}}));
}

Value Constant(double x, double y, double z) {
  return Node("vectorConst", Value::Record({{"x", x}, {"y", y}, {"z", z}}));
}

Value Vector(const Value& value) {
  const Value& centre = value["centre"];
  if (value.has("shell")) {
    return Node("sphereShell", Value::Record({{"innerRadius", value["shell"][0]},
                                              {"outerRadius", value["shell"][1]},
                                              {"centerX", centre[0].numberOr(0)},
                                              {"centerY", centre[1].numberOr(0)},
                                              {"centerZ", centre[2].numberOr(0)}}));
  }
  if (value.has("ring")) {
    return Node("cylinderVolume", Value::Record({{"innerRadius", value["ring"][0]},
                                                 {"outerRadius", value["ring"][1]},
                                                 {"height", value["ring"][2]},
                                                 {"centerX", centre[0].numberOr(0)},
                                                 {"centerY", centre[1].numberOr(0)},
                                                 {"centerZ", centre[2].numberOr(0)},
                                                 {"dX", 0},
                                                 {"dY", 1},
                                                 {"dZ", 0}}));
  }
  if (value.size() != 3) throw std::runtime_error("x, y and z");
  const auto items = value.items();
  if (std::all_of(items.begin(), items.end(), [](const Value& item) { return item.isNumber(); })) {
    return Constant(value[0].toNumber(), value[1].toNumber(), value[2].toNumber());
  }
  return Node("vectorComposite", Value::Record({{"isometric", false},
                                                {"x", Scalar(value[0])},
                                                {"y", Scalar(value[1])},
                                                {"z", Scalar(value[2])}}));
}

// [life, "RRGGBB", alpha]
Value Colour(const Value& point) {
  const std::string digits = point[1].toText();
  if (digits.size() != 6 || digits.find_first_not_of("0123456789ABCDEFabcdef") != digits.npos) {
    throw std::runtime_error("points [life, \"RRGGBB\", alpha]");
  }
  const double rgb = std::stoul(digits, nullptr, 16);
  const auto part = [&](double place) { return std::fmod(std::floor(rgb / place), 256) / 255; };
  return Node(
      "colorConst",
      Value::Record(
          {{"mr", part(65536)}, {"mg", part(256)}, {"mb", part(1)}, {"ma", point[2].numberOr(1)}}));
}

// What changes along a particle's life: its first and last point, and those between them.
template <class Make>
Value Segments(const Value& points, std::string_view what, Make make) {
  if (points.size() < 2) throw std::runtime_error("two points at least");
  const std::string name(what), title = static_cast<char>(std::toupper(name[0])) + name.substr(1);
  Value between = Value::List();
  for (std::size_t i = 1; i + 1 < points.size(); ++i) {
    between.Push(Value::Record({{"life", points[i][0]}, {name, make(points[i])}}));
  }
  return Value::Record({{"start" + title, make(points[0])},
                        {"end" + title, make(points[points.size() - 1])},
                        {"segmentPoints", between}});
}

Value Grow(const Value& grow) {
  if (grow[0].isNumber()) {  // evenly from one size to the other
    return Node("scale", Value::Record({{"usesCycle", false},
                                        {"usesPhase", false},
                                        {"scale", Node("vector4Scalars",
                                                       Value::Record({{"x", Scalar(grow[0])},
                                                                      {"y", Scalar(grow[1])}}))}}));
  }
  return Node("segmentedScale", Segments(grow, "scale", [](const Value& point) {
                const double size = point[1].toNumber();
                return Constant(size, size, size);
              }));
}

Value Time(const Value& layer) {
  const bool ends = layer.has("life"), loops = layer["loop"].toBool();
  Value time =
      Value::Record({{"usesDuration", ends},
                     {"usesLooping", loops},
                     {"startTime", layer.has("start") ? Of(layer, "start", Scalar) : Scalar(0)}});
  if (ends) time.Set("duration", Of(layer, "life", Scalar));
  return Node("time", time);
}

Value Nodes(const Value& layer) {
  Value nodes = Value::List({Time(layer)});
  const auto add = [&](const char* key, std::string_view id, const char* name) {
    if (layer.has(key)) nodes.Push(Node(id, Value::Record({{name, Of(layer, key, Vector)}})));
  };
  add("at", "position", "position");
  add("move", "velocity", "velocity");
  add("pull", "acceleration", "acceleration");
  if (layer.has("grow")) nodes.Push(Of(layer, "grow", Grow));
  if (layer.has("colour")) {
    Value colours =
        Of(layer, "colour", [](const Value& points) { return Segments(points, "color", Colour); });
    colours.Set("usesMultiplier", true);
    colours.Set("usesOffset", false);
    nodes.Push(Node("segmentedColor", colours));
  }
  if (layer.has("spin")) {
    const Value turn = Value::Record({{"x", Constant(0, 0, 1)}, {"w", Of(layer, "spin", Scalar)}});
    nodes.Push(Node("rotationalVelocity",
                    Value::Record({{"rotation", Node("vector4VectorScalar", turn)}})));
  }
  if (const Value& sheet = layer["sheet"]; sheet.isList()) {
    const Value cycle =
        Value::Record({{"x", Scalar(sheet[2])}, {"y", Scalar(Value::List({0, 360}))}});
    nodes.Push(Node("spriteSheet", Value::Record({{"numColumns", sheet[0]},
                                                  {"numRows", sheet[1]},
                                                  {"total", sheet[0].toInt() * sheet[1].toInt()},
                                                  {"usesCycle", true},
                                                  {"usesPhase", true},
                                                  {"scale", Node("vector4Scalars", cycle)}})));
  }
  const std::string face = layer["face"].textOr("camera");
  if (face == "heading") nodes.Push(Node("rotateToHeading", Value::Record()));
  if (face == "camera" || face == "heading") {
    nodes.Push(Node("billboard", Value::Record({{"usesAxis", false}})));
  } else if (face != "none") {
    throw std::runtime_error("\"face\" wants \"camera\", \"heading\" or \"none\"");
  }
  return nodes;
}

Value Layer(const Value& layer, bool isAtlas, const std::string& texture) {
  static const std::set<std::string> kKeys = {
      "picture", "size", "count", "blend",  "start", "life", "loop", "at",
      "move",    "pull", "grow",  "colour", "tilt",  "spin", "face", "sheet"};
  for (const std::string& key : layer.keys()) {
    if (!kKeys.contains(key)) throw std::runtime_error("a layer has no \"" + key + "\"");
  }
  if (layer["size"].size() != 2) throw std::runtime_error("\"size\" wants [width, height]");
  const std::string picture = layer["picture"].toText();
  Value shape =
      Value::Record({{"num", layer["count"].intOr(1)},
                     {"shape", Node("plane", Value::Record({{"width", layer["size"][0]},
                                                            {"height", layer["size"][1]}}))}});
  if (layer.has("tilt")) {
    constexpr int kRotation = 1;
    const Value step = Value::Record({{"type", kRotation}, {"data", Of(layer, "tilt", Vector)}});
    shape.Set("vertexTransform",
              Node("transformComposite", Value::Record({{"transforms", Value::List({step})}})));
  }
  const Value material = Value::Record({{"url", isAtlas ? picture + ".png" : texture},
                                        {"blendMode", layer["blend"].textOr("normal")},
                                        {"alphaBlending", true},
                                        {"smooth", true},
                                        {"bothSide", true}});
  const Value geometry = Value::Record({{"assembler", Node("single", shape)}});
  return Value::Record(
      {{"embed", true},
       {"data",
        Value::Record({{"bounds", kBounds},
                       {"name", picture},
                       {"material", Node("texture", material)},
                       {"nodes", Nodes(layer)},
                       {"geometry", Value::Record({{"embed", true}, {"data", geometry}})}})}});
}

}  // namespace

std::vector<std::string> PicturesIn(const Value& effect) {
  std::vector<std::string> pictures;
  for (const Value& layer : effect["layers"].items()) {
    std::string name = layer["picture"].toText();
    if (std::find(pictures.begin(), pictures.end(), name) == pictures.end()) {
      pictures.push_back(std::move(name));
    }
  }
  if (pictures.empty()) throw Slip("an effect needs a layer", "layers");
  return pictures;
}

Value Describe(const Value& effect, const std::string& texture) {
  for (const std::string& key : effect.keys()) {
    const bool isKnown = key == "time" || key == "layers" || key == "shared";
    if (!isKnown) throw Slip("an effect has no \"" + key + "\"", key);
  }
  const bool isAtlas = PicturesIn(effect).size() > 1;
  Value layers = Value::List();
  for (const Value& layer : effect["layers"].items()) {
    try {
      layers.Push(Layer(layer, isAtlas, texture));
    } catch (const std::exception& error) {
      const std::size_t number = layers.size();
      throw Slip(fmt::format("layer {}: {}", number, error.what()), "picture", "", number);
    }
  }
  Value files = Value::Record({{"atf", Value::List({texture})}});
  if (isAtlas) files.Set("xml", Value::List({texture.substr(0, texture.rfind('.')) + ".xml"}));
  Value custom = Value::Record({{"sourceData", files}});
  if (effect.has("time")) {
    custom.Set("dynamicData", Value::Record({{"playTime", effect["time"]}}));
  }
  return Value::Record({{"animationDatas", layers}, {"customParameters", custom}});
}

}  // namespace content
