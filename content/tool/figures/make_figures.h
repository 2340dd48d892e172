// make_figures.h
// Builds the models, textures and scenes from their descriptions: content/src/figures.
#pragma once

#include <filesystem>

namespace content::figures {

void MakeFigures(const std::filesystem::path& folder);

}  // namespace content::figures
