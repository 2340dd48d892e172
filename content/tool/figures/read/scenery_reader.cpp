#include "content/tool/figures/read/scenery_reader.h"

#include <algorithm>
#include <glm/gtc/matrix_transform.hpp>
#include <utility>

namespace content::figures {

namespace {

constexpr int kDeepest = 8;  // pieces within pieces

// Smooth outlines of scenery get by with few corners.
Outline Rounded(const Outline& points) {
  constexpr int kEvery = 3;
  const auto fine = Smooth(points, true);
  Outline coarse;
  for (size_t i = 0; i < fine.size(); i += kEvery) coarse.push_back(fine[i]);
  return coarse;
}

int CornersOf(float radius) { return radius < 6 ? 10 : radius < 60 ? 18 : radius < 200 ? 32 : 72; }

}  // namespace

Scenery SceneryReader::Read(const std::string& path) {
  ReadFile(path);
  return std::move(scenery_);
}

void SceneryReader::ReadFile(const std::string& path) {
  for (auto line : ReadLines(path)) {
    if (line.Take("include"))
      ReadFile(path.substr(0, path.rfind('/') + 1) + line.Word());
    else
      Statement(line);
  }
}

void SceneryReader::Statement(Line line) {
  using Reader = void (SceneryReader::*)(Line&);
  static const std::map<std::string, Reader> readers{
      {"stage", &SceneryReader::ReadStage},   {"object", &SceneryReader::ReadObject},
      {"put", &SceneryReader::ReadPut},       {"box", &SceneryReader::ReadBox},
      {"shape", &SceneryReader::ReadShape},   {"curve", &SceneryReader::ReadCurve},
      {"disc", &SceneryReader::ReadDisc},     {"picture", &SceneryReader::ReadPicture},
      {"slope", &SceneryReader::ReadSlope},   {"floor", &SceneryReader::ReadFloor},
      {"puddle", &SceneryReader::ReadPuddle}, {"pool", &SceneryReader::ReadPool},
      {"pole", &SceneryReader::ReadPole}};
  const Line whole = line;
  const auto word = line.Word();
  if (word == "end")
    open_ = nullptr;
  else if (open_)
    open_->push_back(whole);
  else if (word == "piece")
    open_ = &(pieces_[line.Word()] = {});
  else if (word == "ink")
    ink_ = line.Number();
  else if (const auto reader = readers.find(word); reader != readers.end())
    (this->*reader->second)(line);
  else if (word == "on")
    object(line).solid.Follow(object(line).timeline.Find(line));
  else if (!patches_.Read(word, line) && !object(line).timeline.Read(word, line))
    line.Fail("unknown statement '" + word + "'");
}

SceneryObject& SceneryReader::object(Line& line) {
  if (scenery_.objects.empty()) line.Fail("this needs an object before it");
  return scenery_.objects.back();
}

glm::vec3 SceneryReader::ReadPoint(Line& line) const {
  const float x = line.Number(), y = line.Number();
  return {x, y, line.Number()};
}

Outline SceneryReader::ReadOutline(Line& line) const {
  Outline outline;
  while (line.more()) {
    const float x = line.Number();
    outline.push_back({x, line.Number()});
  }
  if (outline.size() < 3) line.Fail("an outline needs three points");
  return outline;
}

Color SceneryReader::ReadColor(Line& line) const {
  const auto name = line.Word();
  const auto other = exchange_.find(name);
  const auto& used = other == exchange_.end() ? name : other->second;
  if (!patches_.hasColor(used)) line.Fail("unknown color '" + used + "'");
  return patches_.color(used);
}

void SceneryReader::ReadStage(Line& line) {
  auto& stage = scenery_.stage;
  stage.width = line.Number();
  stage.depth = line.Number();
  stage.start.x = line.Number();
  stage.start.y = line.Number();
  stage.music = line.Word();
}

void SceneryReader::ReadObject(Line& line) { scenery_.objects.push_back({line.Word()}); }

void SceneryReader::ReadPut(Line& line) {
  const auto name = line.Word();
  const auto piece = pieces_.find(name);
  if (piece == pieces_.end()) line.Fail("unknown piece '" + name + "'");
  if (depth_ >= kDeepest) line.Fail("pieces lie too deep in each other");
  auto place = ReadPoint(line);
  float turn = 0, size = 1, step = 0;
  int times = 1;
  auto exchange = exchange_;
  while (line.more()) {
    if (line.Take("turn"))
      turn = line.Number();
    else if (line.Take("size"))
      size = line.Number();
    else if (line.Take("times")) {
      times = static_cast<int>(line.Number());
      step = line.Number();
    } else if (line.Take("with"))
      while (line.more()) {
        const auto from = line.Word();
        exchange[from] = line.Word();
      }
    else
      line.Fail("unknown option '" + line.Word() + "'");
  }
  const auto outerPlace = place_;
  const auto outerExchange = std::exchange(exchange_, exchange);
  const float outerInk = ink_;
  ++depth_;
  for (int i = 0; i < times; ++i, place.x += step) {
    ink_ = outerInk;
    place_ =
        glm::scale(glm::rotate(glm::translate(outerPlace, place), glm::radians(turn), {0, 1, 0}),
                   glm::vec3(size));
    for (const auto& inner : piece->second) Statement(inner);
  }
  --depth_;
  place_ = outerPlace;
  exchange_ = outerExchange;
  ink_ = outerInk;
}

void SceneryReader::Face(glm::vec3 origin, glm::vec3 across, glm::vec3 up, const Outline& outline,
                         Solid::Skin skin, float ink) {
  const auto turned = [&](glm::vec3 direction) {
    return glm::vec3(place_ * glm::vec4(direction, 0));
  };
  scenery_.objects.back().solid.Face(
      {glm::vec3(place_ * glm::vec4(origin, 1)), turned(across), turned(up)}, outline, skin, ink);
}

void SceneryReader::Extrude(Color color, glm::vec3 place, float depth, const Outline& given,
                            bool round) {
  auto outline = given;
  if (Area(outline) < 0) std::reverse(outline.begin(), outline.end());
  Face(place, {1, 0, 0}, {0, 1, 0}, outline, {color}, ink_);
  if (depth <= 0) return;
  const bool moves = !scenery_.objects.back().timeline.joints().empty();
  if (moves) {  // then it can be seen from behind
    auto back = outline;
    for (auto& point : back) point.x = -point.x;
    Face(place + glm::vec3(0, 0, depth), {-1, 0, 0}, {0, 1, 0}, back, {color}, ink_);
  }
  for (size_t i = 0; i < outline.size(); ++i) {
    const auto a = outline[i], b = outline[(i + 1) % outline.size()];
    const float length = glm::distance(a, b);
    const bool isFoot = place.y <= 0 && a.y <= 0 && b.y <= 0;
    if (length < 0.01f || (isFoot && !moves)) continue;
    const auto side = glm::vec3((b - a) / length, 0);
    Face(place + glm::vec3(a, depth), side, {0, 0, -1},
         {{0, 0}, {length, 0}, {length, depth}, {0, depth}}, {round && ink_ > 0 ? kInk : color},
         round ? 0 : ink_);
  }
}

void SceneryReader::ReadBox(Line& line) {
  object(line);
  const auto color = ReadColor(line);
  const auto place = ReadPoint(line), size = ReadPoint(line);
  Extrude(color, place, size.z, Rectangle({0, 0}, size), false);
}

void SceneryReader::ReadShape(Line& line) {
  object(line);
  const auto color = ReadColor(line);
  const auto place = ReadPoint(line);
  const float depth = line.Number();
  Extrude(color, place, depth, ReadOutline(line), false);
}

void SceneryReader::ReadCurve(Line& line) {
  object(line);
  const auto color = ReadColor(line);
  const auto place = ReadPoint(line);
  const float depth = line.Number();
  Extrude(color, place, depth, Rounded(ReadOutline(line)), true);
}

void SceneryReader::ReadDisc(Line& line) {
  object(line);
  const auto color = ReadColor(line);
  const auto place = ReadPoint(line);
  const float depth = line.Number(), width = line.Number();
  Extrude(color, place, depth, Oval({0, 0}, {width, line.Number()}, CornersOf(width)), true);
}

void SceneryReader::ReadPicture(Line& line) {
  object(line);
  const auto& patch = FindPatch(patches_.patches, line.Word());
  const auto place = ReadPoint(line);
  const float width = line.Number(), height = line.Number();
  Face(place, {1, 0, 0}, {0, 1, 0}, Rectangle({0, 0}, {width, height}),
       {{}, false, &patch, {-width / 2, 0}, {width, height}}, ink_);
}

void SceneryReader::ReadSlope(Line& line) {
  object(line);
  const auto name = line.Word();
  const auto place = ReadPoint(line), size = ReadPoint(line);
  const float length = glm::length(glm::vec2(size.y, size.z));
  const auto other = exchange_.find(name);
  const auto& used = other == exchange_.end() ? name : other->second;
  Solid::Skin skin{{}, true, nullptr, {-size.x / 2, 0}, {size.x, length}};
  if (patches_.hasColor(used))
    skin.color = patches_.color(used);
  else
    skin.picture = &FindPatch(patches_.patches, used);
  Face(place, {1, 0, 0}, glm::vec3(0, size.y, size.z) / length, Rectangle({0, 0}, {size.x, length}),
       skin, ink_);
}

void SceneryReader::Lay(Color color, glm::vec3 place, const Outline& outline) {
  Face(place, {1, 0, 0}, {0, 0, 1}, outline, {color, false}, ink_);
}

void SceneryReader::ReadFloor(Line& line) {
  object(line);
  const auto color = ReadColor(line);
  const auto place = ReadPoint(line);
  Lay(color, place, ReadOutline(line));
}

void SceneryReader::ReadPuddle(Line& line) {
  object(line);
  const auto color = ReadColor(line);
  const auto place = ReadPoint(line);
  Lay(color, place, Rounded(ReadOutline(line)));
}

void SceneryReader::ReadPool(Line& line) {
  object(line);
  const auto color = ReadColor(line);
  const auto place = ReadPoint(line);
  const float width = line.Number();
  Lay(color, place, Oval({0, 0}, {width, line.Number()}, CornersOf(width)));
}

void SceneryReader::ReadPole(Line& line) {
  const auto color = ReadColor(line);
  const int sides = static_cast<int>(line.Number());
  const float size = glm::length(glm::vec3(place_[0]));
  std::vector<glm::vec4> points;
  while (line.more()) {
    const auto point = glm::vec3(place_ * glm::vec4(ReadPoint(line), 1));
    points.push_back({point, line.Number() * size});
  }
  if (points.size() < 2) line.Fail("a pole needs two points");
  object(line).solid.Pole(points, sides, color);
}

}  // namespace content::figures
