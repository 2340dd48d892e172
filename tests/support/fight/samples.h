// samples.h
// The scripts of docs/scripts.md, from the files that the showroom opens, too.
#pragma once

#include <fstream>
#include <iterator>
#include <stdexcept>
#include <string>

// `folder`: for who is started elsewhere than in the project's folder.
inline std::string Sample(const std::string& name, const std::string& folder = "showroom/scripts") {
  std::ifstream file(folder + "/" + name, std::ios::binary);
  if (!file) throw std::runtime_error("there is no sample " + name);
  return {std::istreambuf_iterator<char>(file), {}};
}
