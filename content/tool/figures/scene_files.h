// scene_files.h
// The descriptions that the game reads beside the models of a stage.
#pragma once
#include <filesystem>

#include "content/tool/figures/read/scenery_reader.h"

namespace content::figures {

// "data", "stop.json" and "height.png".
void WriteScene(const Scenery& scenery, const std::filesystem::path& folder);
// "data" of a resource directory with one stiff model.
void WriteObjectData(const std::filesystem::path& folder);

}  // namespace content::figures
