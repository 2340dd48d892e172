// canvas.h
// A picture and flat, smooth-edged shapes on it.
#pragma once
#include <cstdint>
#include <glm/glm.hpp>
#include <string>
#include <vector>

namespace content::figures {

using Color = glm::vec3;  // 0..1
Color ParseColor(const std::string& hex);
inline const Color kInk = ParseColor("141B2D");  // all outlines

struct Rect {
  int x = 0, y = 0, width = 0, height = 0;
};

class Canvas {
 public:
  Canvas(int width, int height, Color color = {})
      : width_(width), height_(height), pixels_(width * height, color) {}
  void Save(const std::string& path) const;

  int width() const { return width_; }
  int height() const { return height_; }
  Color& At(int x, int y) { return pixels_[y * width_ + x]; }
  const Color& At(int x, int y) const { return pixels_[y * width_ + x]; }

  void Fill(Rect area, Color color);
  // A closed outline in pixels, inside `clip`.
  void Polygon(const std::vector<glm::vec2>& outline, Color color, Rect clip);

 private:
  int width_, height_;
  std::vector<Color> pixels_;
};

// A smooth curve through the points.
std::vector<glm::vec2> Smooth(const std::vector<glm::vec2>& points, bool closed);
// The outline of a brush stroke along a curve: `start`, `middle` and `end` are its widths.
std::vector<glm::vec2> Stroke(const std::vector<glm::vec2>& curve, float start, float middle,
                              float end);

}  // namespace content::figures
