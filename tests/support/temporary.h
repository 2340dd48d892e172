// temporary.h
// A folder for one test, gone with it.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

// Makes a new folder among the system's temporary ones and removes it with all its contents at the
// end.
class Temporary {
 public:
  Temporary() {
    place_ = (std::filesystem::temp_directory_path() / "safehouse-one-XXXXXX").string();
    // `mkdtemp` writes the name it chose over the six X, in `place_` itself.
    if (!mkdtemp(place_.data())) throw std::runtime_error("no folder for a test");
  }
  ~Temporary() {
    std::error_code ignored;
    std::filesystem::remove_all(place_, ignored);
  }
  Temporary(const Temporary&) = delete;
  Temporary& operator=(const Temporary&) = delete;

  std::string path(const std::string& name) const { return place_ + "/" + name; }

 private:
  std::string place_;
};
