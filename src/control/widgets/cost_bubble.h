// cost_bubble.h
// A bubble beside a button: the picture in it is what the next press costs, the figure how many of
// them it takes or, of items, how many are left.
#pragma once

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/tree/container.h"
#include "platform/draw2d/tree/image.h"

namespace control {

class CostBubble : public platform::draw2d::Container {
 public:
  using Texture = platform::draw2d::Texture;
  explicit CostBubble(const base::Ref<Texture>& background);

  // Empty: it costs nothing, and the bubble goes. True when another picture is wanted.
  bool Show(std::string_view kind);
  void SetFigure(std::string_view figure) { figure_->SetText(figure); }
  // It may come later, or never.
  void SetPicture(const base::Ref<Texture>& picture);
  const std::string& kind() const { return kind_; }

 private:
  std::string kind_;
  const base::Ref<platform::draw2d::Image> background_, picture_;
  const base::Ref<platform::draw2d::TextField> figure_;
};

}  // namespace control
