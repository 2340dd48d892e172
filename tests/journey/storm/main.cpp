// storm: plays games in which everything from outside is spoiled.
//
//   storm 1000          a hundred games, from the seed 1000 on
//   storm 1000 5000     as many as you like
//   storm 1000 1 -v     tells what happens in it
#include <fmt/format.h>

#include <chrono>

#include "tests/journey/storm/storm.h"

int main(int argc, char** argv) {
  setenv("SDL_VIDEODRIVER", "offscreen", 0);
  setenv("SDL_AUDIODRIVER", "dummy", 0);
  const int first = argc > 1 ? std::atoi(argv[1]) : 1;
  const int count = argc > 2 ? std::atoi(argv[2]) : 100;
  int failed = 0;
  std::vector<std::string> errors;
  base::SetErrorSink(
      [&](const base::Fault& fault) { errors.push_back(fault.where + ": " + fault.text); });
  for (int seed = first; seed < first + count; ++seed) {
    fmt::print("{} ", seed);
    std::fflush(stdout);
    const auto begin = std::chrono::steady_clock::now();
    errors.clear();
    storm::Storm game(static_cast<std::uint64_t>(seed));
    if (argc > 3) game.tell = [](const std::string& what) { fmt::print("{}\n", what); };
    const std::string why = game.Play();
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - begin;
    fmt::print("{:.1f} s {}\n", took.count(), why.empty() ? "home" : "STUCK " + why);
    for (const std::string& error : errors) fmt::print("  {:.300}\n", error);
    failed += !why.empty();
  }
  return failed > 0;
}
