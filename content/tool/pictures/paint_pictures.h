// paint_pictures.h
// Turns the drawings into the game's pictures: content/src/pictures. `drawings/SHEET.svg` holds one
// <symbol id="NAME" viewBox="0 0 W H"> for each picture; it becomes `built/SHEET/NAME.png`, W x H
// pixels. Every sheet may use the shapes of pieces.svg and the colours and words of style.css. The
// sheet "preview" is painted last, into `preview/`: whole screens, put together from the finished
// pictures as the game places them.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace content::pictures {

// All sheets when none is named. Throws with the name of the picture that cannot be painted.
void PaintPictures(const std::filesystem::path& folder, std::vector<std::string> sheets);

}  // namespace content::pictures
