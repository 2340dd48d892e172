// builder.h
// One build, step by step.
#pragma once

#include <set>

#include "content/tool/plate.h"
#include "content/tool/target.h"

namespace content {

class Builder {
 public:
  Builder(const std::string& sources, const std::string& target);
  int Run();

 private:
  void Files();
  void Objects();
  void Tables();
  void Library();

  // build_world.cpp
  void World();
  base::Value Pieces() const;
  int FramesOf(const std::string& model, const std::string& action) const;
  void Copies();

  void Particles();  // build_particles.cpp

  // build_sheets.cpp
  void Sheets();
  void Sheet(const base::Value& sheet);
  std::vector<std::string> PicturesOf(const base::Value& sheet) const;
  std::vector<Plate> PlatesOf(const std::string& sheet, const std::set<std::string>& drawn) const;
  void Constants();

  // build_lists.cpp
  struct InPack {
    std::string path;
    base::Ref<base::Bytes> bytes;
  };
  std::vector<InPack> FilesIn(const base::Value& pack) const;
  std::set<std::string> PlacesOf(const std::string& level) const;
  void Packs();
  void Lists();
  void ShippedTables();

  void Object(const std::string& source, const std::string& file);

  Folder sources_, folder_;
  Target target_;
  base::Value plan_, needs_;
  std::set<std::string> startNames_;  // pictures of the sheets that are loaded at the start
};

// "a/b/name.png": "name", "a/b/".
std::string NameOf(const std::string& path);
std::string FolderOf(const std::string& path);
// The path without its first folder and without ".json".
std::string PlainPath(const std::string& source);

}  // namespace content
