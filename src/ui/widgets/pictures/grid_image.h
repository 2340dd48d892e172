// grid_image.h
// An image whose middle part is stretched, so that its corners keep their shape at every size.
#pragma once

#include "platform/draw2d/tree/image.h"

namespace ui {

class GridImage : public platform::draw2d::Image {
 public:
  // The grid is the part that is stretched both ways, in units of the texture.
  GridImage(base::Ref<platform::draw2d::Texture> texture, const platform::draw2d::Rect& grid);

  // Smaller than both borders together, the whole picture shrinks along that axis.
  void Resize(double width, double height);

 protected:
  void Paint(platform::draw2d::Painter& painter, const platform::draw2d::Look& look) const override;

 private:
  platform::draw2d::Rect grid_;
};

}  // namespace ui
