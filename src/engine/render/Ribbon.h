#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"

namespace engine {

class Material;
class PictureBuilder;

struct RibbonPoint {
  Vec3 position;  // in world space
  Color color;
  float width;
};

// Adds a strip along the points, which faces the camera, for the renderer that is being collected.
void AddRibbon(PictureBuilder& to, const std::vector<RibbonPoint>& points);

// The default materials for lines and for particles: the blended colours of the vertices.
const Material& PlainColors();
const Material& SoftDiscs();

}  // namespace engine
