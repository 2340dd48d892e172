/*
 * Reads an XML description into ParticleRules, with a fallback for what is not written. Read
 * checks the root first, then wraps each child record in a Part, which gives numbers, colours and
 * ranges even when the record is absent. The count and the life are brought into limits on the
 * way.
 */
#include "platform/draw2d/particles/particle_rules.h"

#include <algorithm>
#include <cmath>

#include "base/codec/xml.h"
#include "base/events/error.h"

namespace platform::draw2d {
namespace {

constexpr double kShortest = 0.01;  // life, in seconds

// A record of the description; one that is missing has no numbers.
class Part {
 public:
  Part(const base::XmlNode& all, std::string_view name) : node_(all.child(name)) {}
  bool there() const { return node_; }

  double operator()(const char* key, double missing = 0) const {
    // An infinite number or NaN counts as missing, so that it cannot spread into positions and
    // sizes.
    const double number = node_ ? node_->attribute(key).numberOr(missing) : missing;
    return std::isfinite(number) ? number : missing;
  }
  std::uint32_t Colour(const char* key, std::uint32_t missing) const {
    // A written 0 is a colour of its own, fully transparent, so a missing one is told by isNothing
    // and not by its value.
    const base::Value written = node_ ? node_->attribute(key) : base::Value();
    return written.isNothing() ? missing : written.toUInt32();
  }
  // What does not change has no end of its own.
  ParticleRules::Range Range(const char* from, double missing) const {
    const double value = (*this)(from, missing);
    return {value, (*this)("end", value), (*this)("vary")};
  }

 private:
  const base::XmlNode* node_;
};

}  // namespace

ParticleRules ParticleRules::Read(std::string_view xml) {
  const auto all = base::ParseXml(xml);
  if (!all || all->name != "particles") throw base::DataError("no description of particles");
  const auto number = [&](const char* key, double missing) {
    return all->attribute(key).numberOr(missing);
  };
  ParticleRules rules;
  // Limited before the cast, so that the number fits an int: 0 becomes 1, 5000 becomes 1000.
  rules.most = static_cast<int>(std::clamp(number("most", 1), 1.0, double(kMost)));
  rules.duration = number("duration", -1);
  if (all->attribute("blend").text() == "add") rules.blend = Blend::Add;

  const Part life(*all, "life"), place(*all, "place"), thrown(*all, "throw"), ring(*all, "ring");
  const Part size(*all, "size"), turn(*all, "turn"), colour(*all, "colour");
  // The rate of births is divided by the life, so 0 or less is raised to kShortest.
  rules.life = std::max(life("value", 1), kShortest);
  rules.lifeVary = life("vary");
  rules.spread = {place("x"), place("y")};
  rules.thrown = {.angle = thrown("angle"),
                  .angleVary = thrown("vary"),
                  .speed = thrown("speed"),
                  .speedVary = thrown("speedVary"),
                  .pull = {thrown("x"), thrown("y")},
                  .out = thrown("out"),
                  .round = thrown("round")};
  if (ring.there()) rules.ring = Ring{ring.Range("radius", 0), ring("turn")};
  rules.size = size.Range("value", rules.size.value);
  rules.turn = turn.Range("value", 0);
  rules.colour = colour.Colour("value", kWhite);
  // Falls back to the colour just read, so it has to come after it.
  rules.colourEnd = colour.Colour("end", rules.colour);
  rules.colourVary = colour("vary");
  return rules;
}

}  // namespace platform::draw2d
