// outline.h
// Closed outlines of flat shapes.
#pragma once
#include <glm/glm.hpp>
#include <vector>

namespace content::figures {

using Outline = std::vector<glm::vec2>;

Outline Rectangle(glm::vec2 lowerMiddle, glm::vec2 size);
Outline Oval(glm::vec2 middle, glm::vec2 halfSize, int corners);
// Every edge moved outwards by `distance`; inwards when it is negative.
Outline Grown(const Outline& outline, float distance);
// Triangles as triples of corner numbers, all turning to the left.
std::vector<int> Triangles(const Outline& outline);
// Above 0 when the outline runs to the left.
float Area(const Outline& outline);

}  // namespace content::figures
