#include "content/tool/figures/read/figure_reader.h"

#include <algorithm>
#include <cmath>
#include <glm/gtc/constants.hpp>
#include <map>

namespace content::figures {

namespace {

const glm::vec3 kForward{0, 0, -1}, kLeft{1, 0, 0};

// A point of the unit ring as (side, front): from the back over the figure's right, once round.
glm::vec2 OnOval(float angle, float round) {
  const auto bulge = [&](float x) { return std::copysign(std::pow(std::abs(x), 2 / round), x); };
  return {-bulge(std::sin(angle)), -bulge(std::cos(angle))};
}

float Mix(float a, float b, float t) { return a + (b - a) * t; }

// A point of a strand of hair with its half width and thickness.
struct Knot {
  glm::vec3 place{0};
  glm::vec2 size{0};
};

// On the smooth line through the knots; `at` counts knots.
Knot OnStrand(const std::vector<Knot>& knots, float at) {
  const int last = static_cast<int>(knots.size()) - 1,
            first = std::clamp(static_cast<int>(at), 0, last - 1);
  const float t = glm::clamp(at - first, 0.f, 1.f), t2 = t * t, t3 = t2 * t;
  const float shares[] = {(-t + 2 * t2 - t3) / 2, (2 - 5 * t2 + 3 * t3) / 2,
                          (t + 4 * t2 - 3 * t3) / 2, (t3 - t2) / 2};
  Knot sum;
  for (int i = 0; i < 4; ++i) {
    const auto& knot = knots[std::clamp(first - 1 + i, 0, last)];
    sum.place += knot.place * shares[i];
    sum.size += knot.size * shares[i];
  }
  return sum;
}

// The lower edge of hair or a hat: heights by degrees from the front. Without negative degrees
// both sides are alike.
float EdgeAt(const std::map<float, float>& edge, float degrees) {
  if (edge.begin()->first >= 0) degrees = std::abs(degrees);
  const auto after = edge.lower_bound(degrees);
  if (after == edge.begin()) return after->second;
  if (after == edge.end()) return edge.rbegin()->second;
  const auto before = std::prev(after);
  return Mix(before->second, after->second,
             glm::smoothstep(0.f, 1.f, (degrees - before->first) / (after->first - before->first)));
}

}  // namespace

Figure ReadFigure(const std::string& path) { return FigureReader().Read(path); }

Figure FigureReader::Read(const std::string& path) {
  for (auto& line : ReadLines(path)) Statement(line);
  FinishTube();
  for (const auto& [patch, line] : used_) patches_.Find(patch, line);
  figure_.patches = patches_.patches;
  figure_.rig.Scale(size_);
  for (auto& shape : figure_.shapes)
    for (auto& ring : shape.rings)
      for (auto& point : ring.points) point *= size_;
  return std::move(figure_);
}

void FigureReader::Statement(Line& line) {
  using Reader = void (FigureReader::*)(Line&);
  static const std::map<std::string, Reader> readers{
      {"joint", &FigureReader::ReadJoint}, {"swing", &FigureReader::ReadSwing},
      {"tube", &FigureReader::ReadTube},   {"ring", &FigureReader::ReadRing},
      {"bone", &FigureReader::ReadBone},   {"lock", &FigureReader::ReadLock},
      {"cap", &FigureReader::ReadCap},     {"mask", &FigureReader::ReadMask}};
  const auto word = line.Word();
  if (const auto reader = readers.find(word); reader != readers.end())
    return (this->*reader->second)(line);
  if (word == "size")
    size_ = line.Number();
  else if (word == "part")
    part_ = line.Word();
  else if (word == "use")
    used_.emplace_back(patch_ = line.Word(), line);
  else if (word == "origin")
    origin_ = figure_.rig.place(ReadJointName(line));
  else if (!patches_.Read(word, line))
    line.Fail("unknown statement '" + word + "'");
}

glm::vec3 FigureReader::ReadPoint(Line& line) const {
  const float x = line.Number(), up = line.Number();
  return FromForward(x, up, line.Number());
}

int FigureReader::ReadJointName(Line& line) const {
  const auto name = line.Word();
  const int joint = figure_.rig.Find(name);
  if (joint < 0) line.Fail("unknown joint '" + name + "'");
  return joint;
}

void FigureReader::ReadJoint(Line& line) {
  const auto name = line.Word();
  if (!figure_.rig.Place(name, ReadPoint(line))) line.Fail("unknown joint '" + name + "'");
}

void FigureReader::ReadSwing(Line& line) {
  const auto name = line.Word(), parent = line.Word();
  if (figure_.rig.Find(parent) < 0) line.Fail("unknown joint '" + parent + "'");
  const auto place = ReadPoint(line) + origin_, end = ReadPoint(line) + origin_;
  const float stiffness = line.Number();
  figure_.rig.AddSwinging(name, parent, place, end, stiffness, line.Number());
}

void FigureReader::ReadTube(Line& line) {
  FinishTube();
  draft_ = {};
  const auto name = line.Word();
  draft_.shape = {part_, patch_, {}};
  draft_.sides = static_cast<int>(line.Number());
  while (line.more()) {
    if (line.Take("blend"))
      draft_.blend = line.Number();
    else if (line.Take("mirror"))
      draft_.mirrored = true;
    else if (line.Take("upright"))
      draft_.upright = true;
    else if (line.Take("open"))
      draft_.shape.open = true;
    else
      draft_.joints.push_back(ReadJointName(line));
  }
  if (draft_.joints.empty()) line.Fail("a tube needs a joint");
  draft_.isHead = name == "head";
}

void FigureReader::ReadRing(Line& line) {
  Oval oval{ReadPoint(line) + origin_, kLeft, kForward, 0, 0, 2};
  ReadRingOptions(oval, line);
}

void FigureReader::ReadBone(Line& line) {
  const int joint = ReadJointName(line);
  const auto from = figure_.rig.place(joint), along = figure_.rig.EndOf(joint) - from;
  const auto direction = glm::normalize(along);
  const auto front = glm::normalize(kForward - direction * glm::dot(kForward, direction));
  Oval oval{from + along * line.Number(), glm::cross(direction, front), front, 0, 0, 2};
  ReadRingOptions(oval, line);
}

void FigureReader::ReadRingOptions(Oval& oval, Line& line) {
  oval.width = line.Number();
  oval.depth = line.Number();
  while (line.more()) {
    if (line.Take("round"))
      oval.round = line.Number();
    else if (line.Take("side"))
      oval.centre += oval.side * line.Number();
    else if (line.Take("front"))
      oval.centre += oval.front * line.Number();
    else if (line.Take("lean")) {  // degrees; the front goes down
      const float angle = glm::radians(line.Number());
      oval.front = oval.front * std::cos(angle) - glm::vec3(0, std::sin(angle), 0);
    } else
      line.Fail("unknown option '" + line.Word() + "'");
  }
  draft_.ovals.push_back(oval);
}

void FigureReader::FinishTube() {
  auto& ovals = draft_.ovals;
  if (ovals.size() < 2) return;
  if (draft_.isHead) head_ = ovals;
  const float low = ovals.front().centre.y, high = ovals.back().centre.y;
  for (size_t i = 0; i < ovals.size(); ++i) {
    const auto& oval = ovals[i];
    Ring ring{{}, PullsAt(draft_, oval.centre), float(i) / (ovals.size() - 1)};
    if (draft_.upright) ring.v = (oval.centre.y - low) / (high - low);
    for (int side = 0; side < draft_.sides; ++side) {
      const auto at = OnOval(glm::two_pi<float>() * side / draft_.sides, oval.round);
      ring.points.push_back(oval.centre + oval.side * at.x * oval.width +
                            oval.front * at.y * oval.depth);
    }
    draft_.shape.rings.push_back(ring);
  }
  if (draft_.isHead) face_ = draft_.shape.rings;
  figure_.shapes.push_back(draft_.shape);
  if (draft_.mirrored) AddMirrored(draft_.shape);
  draft_ = {};
}

void FigureReader::AddMirrored(const Shape& shape) {
  Shape other = shape;
  for (auto& ring : other.rings) {
    for (auto& point : ring.points) point.x = -point.x;
    for (auto& pull : ring.pulls) pull.joint = figure_.rig.Mirrored(pull.joint);
  }
  figure_.shapes.push_back(other);
}

// Along the chain of joints each one takes over softly from the one before.
std::vector<Pull> FigureReader::PullsAt(const Draft& draft, glm::vec3 point) const {
  const auto& rig = figure_.rig;
  std::vector<Pull> pulls{{draft.joints[0], 1}};
  for (size_t i = 1; i < draft.joints.size(); ++i) {
    const int joint = draft.joints[i];
    const auto before = rig.place(joint) - rig.place(draft.joints[i - 1]),
               after = rig.EndOf(joint) - rig.place(joint);
    const auto direction = glm::normalize(glm::normalize(before) + glm::normalize(after));
    const float past = glm::dot(point - rig.place(joint), direction);
    const float share = glm::smoothstep(-draft.blend, draft.blend, past);
    for (auto& pull : pulls) pull.weight *= 1 - share;
    pulls.push_back({joint, share});
  }
  std::erase_if(pulls, [](const Pull& pull) { return pull.weight < 0.01f; });
  std::sort(pulls.begin(), pulls.end(),
            [](const Pull& a, const Pull& b) { return a.weight > b.weight; });
  if (pulls.size() > 3) pulls.resize(3);
  return pulls;
}

// A tapered strand along a smooth line; its broad side faces away from the origin.
void FigureReader::ReadLock(Line& line) {
  FinishTube();
  draft_ = {};
  draft_.shape = {part_, patch_, {}};
  draft_.sides = static_cast<int>(line.Number());
  const int rings = static_cast<int>(line.Number());
  while (line.more() && !line.nextIsNumber()) {
    if (line.Take("mirror"))
      draft_.mirrored = true;
    else
      draft_.joints.push_back(ReadJointName(line));
  }
  std::vector<Knot> knots;
  while (line.more()) {
    const auto place = ReadPoint(line) + origin_;
    const float width = line.Number();
    knots.push_back({place, {width, line.Number()}});
  }
  if (knots.size() < 2 || draft_.joints.empty()) line.Fail("a lock needs a joint and two points");
  constexpr float kMiddle = 14,
                  kStep = 0.1f;  // the head's middle above its joint; knots to look ahead
  const float last = knots.size() - 1;
  for (int i = 0; i < rings; ++i) {
    const float at = last * i / (rings - 1);
    const auto [place, size] = OnStrand(knots, at);
    const auto along = glm::normalize(OnStrand(knots, std::min(at + kStep, last)).place -
                                      OnStrand(knots, std::max(at - kStep, 0.f)).place);
    const auto away = place - origin_ - glm::vec3(0, kMiddle, 0);
    const auto out = glm::normalize(away - along * glm::dot(away, along));
    draft_.ovals.push_back(
        {place, glm::cross(along, out), out, std::max(size.x, 0.05f), std::max(size.y, 0.05f), 2});
  }
  FinishTube();
}

// A point `swell` outside the head at height `y`, in the direction `angle` of its rings.
glm::vec3 FigureReader::OnHead(float angle, float y, float swell) const {
  size_t i = 1;
  while (i + 1 < head_.size() && head_[i].centre.y < y) ++i;
  const auto &low = head_[i - 1], &high = head_[i];
  const float t = glm::clamp((y - low.centre.y) / (high.centre.y - low.centre.y), 0.f, 1.f);
  const auto at = OnOval(angle, Mix(low.round, high.round, t));
  const float width = Mix(low.width, high.width, t) + swell,
              depth = Mix(low.depth, high.depth, t) + swell;
  return {at.x * width, y, Mix(low.centre.z, high.centre.z, t) - at.y * depth};
}

// Like a bowl on the head; its first ring lies inside the rim.
void FigureReader::ReadCap(Line& line) {
  FinishTube();
  if (head_.empty()) line.Fail("a cap needs the tube 'head' before it");
  const int sides = static_cast<int>(line.Number()), rings = static_cast<int>(line.Number());
  const float thickness = line.Number(), top = line.Number();
  std::map<float, float> edge;
  while (line.more()) {
    const float degrees = line.Number();
    edge[degrees] = line.Number();
  }
  if (edge.empty()) line.Fail("a cap needs its lower edge");

  Shape shape{part_, patch_, {}};
  const float headTop = head_.back().centre.y - origin_.y;
  for (int i = -1; i <= rings; ++i) {
    const float share = std::max(0.f, float(i) / rings),
                rise = std::sin(share * glm::half_pi<float>());
    const float swell = i < 0 ? -0.8f : thickness * std::min(1.f, 0.55f + 2 * share);
    Ring ring{{}, {{kHead, 1}}, share};
    for (int side = 0; side < sides; ++side) {
      const float angle = glm::two_pi<float>() * side / sides;
      const float height = Mix(EdgeAt(edge, glm::degrees(angle) - 180), headTop - 0.3f, rise);
      auto point = OnHead(angle, origin_.y + height, swell);
      if (i == rings) point = glm::mix(glm::vec3(0, point.y, head_.back().centre.z), point, 0.1f);
      ring.points.push_back(point + glm::vec3(0, (top - headTop) * rise * rise, 0));
    }
    shape.rings.push_back(ring);
  }
  figure_.shapes.push_back(shape);
}

// The front of the head once more, a little larger. `sides` of the head's tube lie to the left and
// to the right of its middle; the patch is as wide as they are and as high as the face.
void FigureReader::ReadMask(Line& line) {
  constexpr float kAbove = 0.5f;
  FinishTube();
  const auto patch = line.Word();
  used_.emplace_back(patch, line);
  const size_t from = line.Number(), to = line.Number();
  const int sides = static_cast<int>(line.Number());
  if (from >= to || to >= face_.size()) line.Fail("a mask needs rings of the tube 'head'");
  Shape shape{part_, patch, {}, true, true};
  const int joint = figure_.rig.AddMask();
  for (size_t i = from; i <= to; ++i) {
    const auto& points = face_[i].points;
    const int front = static_cast<int>(points.size()) / 2;
    Ring ring{{}, {{joint, 1}}, face_[i].v};
    for (int side = front - sides; side <= front + sides; ++side)
      ring.points.push_back(points[side] + glm::normalize(points[side] - head_[i].centre) * kAbove);
    shape.rings.push_back(ring);
  }
  figure_.shapes.push_back(shape);
}

}  // namespace content::figures
