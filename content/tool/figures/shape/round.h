// round.h
// Rounds the shapes of a figure: new rings and new points lie on smooth curves through those that
// are described, where such a curve leaves the straight line by more than `visible` units.
#pragma once
#include "content/tool/figures/shape/figure.h"

namespace content::figures {

void Round(Shape& shape, float visible);

}  // namespace content::figures
