#include "content/tool/sounds/play/instrument.h"

#include <utility>

namespace content::sounds {

namespace {

// Every setting takes as many numbers as are written, in this order.
const std::map<std::string, std::vector<float Layer::*>> kSettings = {
    {"level", {&Layer::level}},
    {"pan", {&Layer::pan}},
    {"wait", {&Layer::wait}},
    {"tune", {&Layer::tune}},
    {"hz", {&Layer::hertz}},
    {"spread", {&Layer::spread}},
    {"env", {&Layer::attack, &Layer::decay, &Layer::sustain, &Layer::release}},
    {"slide", {&Layer::slideFrom, &Layer::slideTime}},
    {"vibrato", {&Layer::vibrato, &Layer::vibratoRate, &Layer::vibratoWait}},
    {"tremolo", {&Layer::tremolo, &Layer::tremoloRate}},
    {"fm", {&Layer::fmRatio, &Layer::fmDepth, &Layer::fmDecay}},
    {"string", {&Layer::ring, &Layer::bright}},
    {"low", {&Layer::low, &Layer::lowQ}},
    {"band", {&Layer::band, &Layer::bandQ}},
    {"high", {&Layer::high}},
    {"sweep", {&Layer::sweepFrom, &Layer::sweepTime}},
    {"drive", {&Layer::drive}},
    {"rough", {&Layer::rough}},
    {"mouth", {&Layer::mouth1, &Layer::mouth2, &Layer::mouth3}},
};

const std::map<std::string, Layer::Source> kSources = {
    {"sine", Layer::Source::kSine},   {"triangle", Layer::Source::kTriangle},
    {"saw", Layer::Source::kSaw},     {"square", Layer::Source::kSquare},
    {"pluck", Layer::Source::kPluck}, {"metal", Layer::Source::kMetal},
    {"noise", Layer::Source::kNoise},
};

Layer ReadLayer(const ScoreLine& line) {
  const auto source = kSources.find(line.Word(1));
  if (source == kSources.end()) line.Fail("unknown source \"" + line.Word(1) + "\"");

  Layer layer;
  layer.source = source->second;
  for (size_t i = 2; i < line.words.size();) {
    const auto setting = kSettings.find(line.Word(i++));
    if (setting == kSettings.end()) line.Fail("unknown setting \"" + line.words[i - 1] + "\"");
    layer.*setting->second.front() = line.Number(i++);
    for (size_t field = 1; field < setting->second.size() && line.IsNumber(i); ++field) {
      layer.*setting->second[field] = line.Number(i++);
    }
  }
  return layer;
}

}  // namespace

void ReadInstruments(const std::filesystem::path& path, Instruments& instruments) {
  Instrument* current = nullptr;
  for (const auto& line : ReadScoreLines(path)) {
    if (line.words[0] == "instrument") {
      current = &instruments[line.Word(1)];
      if (!current->layers.empty()) line.Fail("there already is an instrument of this name");
    } else if (line.words[0] == "layer" && current) {
      current->layers.push_back(ReadLayer(line));
    } else {
      line.Fail("expected \"instrument\" or \"layer\"");
    }
  }
}

}  // namespace content::sounds
