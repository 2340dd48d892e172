/*
 * Fills the corners that MovedCorners gives for this look, or else the plain box, in the opaque
 * colour.
 */
#include "platform/draw2d/tree/quad.h"

namespace platform::draw2d {

void Quad::Paint(Painter& painter, const Look& look) const {
  if (const auto corners = MovedCorners(look)) {
    painter.Fill(look, *corners, Opaque(colour_));
  } else {
    painter.Fill(look, box(), Opaque(colour_));
  }
}

}  // namespace platform::draw2d
