#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Types.h"
#include "engine/nav/NavBuilder.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"

// What tools work out of a map's scene ahead of time, so that loading it costs no conversion: its static collision and
// its navigation mesh.
namespace engine {

class SceneObject;
class World;
class WorldFile;

// Mark of component classes whose object is converted when the map is loaded. It and all below it are no part of the
// map's static collision: doors, platforms.
constexpr std::string_view kConvertsOnLoad = "ConvertsOnLoad";

// A box whose ground is of some area, NotWalkable for places where nobody shall go.
class NavAreaVolume final : public Component {
 public:
  ENGINE_TYPE(NavAreaVolume)
  NavAreaBox Box() const;

 private:
  Vec3 _center;
  Vec3 _size = Vec3::One();
  NavArea _area = NavArea::NotWalkable;
};

// The kinds of walkers that maps are prepared for.
class NavigationSettings final : public SettingsAsset {
 public:
  ENGINE_TYPE(NavigationSettings)
  const std::vector<NavAgent>& Agents() const { return _agents; }
  float CellSize() const { return _cellSize; }

 private:
  std::vector<NavAgent> _agents;
  float _cellSize = 0.15f;
};

// Adds an entity for every object of the loaded scenes that has a PhysicsShape and stays where it is.
void ConvertStaticBodies(World& world);
// Reads those bodies and the area volumes of the loaded scenes.
NavSource FindGround(World& staticBodies);

}  // namespace engine
