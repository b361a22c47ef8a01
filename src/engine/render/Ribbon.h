#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Types.h"

namespace engine {

class Material;
class PictureBuilder;

struct RibbonPoint {
  Vec3 position;  // in the world
  Color color;
  float width;
};

// Adds a strip along the points that faces the camera, for what is being collected.
void AddRibbon(PictureBuilder& to, const std::vector<RibbonPoint>& points);

// The looks of lines and of particles without a material: the vertices' colours, blended.
const Material& PlainColors();
const Material& SoftDiscs();

}  // namespace engine
