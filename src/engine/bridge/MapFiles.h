#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Types.h"
#include "engine/nav/NavBuilder.h"
#include "engine/scene/Component.h"
#include "engine/scene/TemplateReader.h"

// Tools calculate the static collision and the navigation mesh of a map's scene with these functions, so that loading
// the map needs no conversion.
namespace engine {

class SceneObject;
class World;
class WorldFile;

// Marks component classes whose objects are converted when the map is loaded, such as doors and platforms. These
// objects, with all below, aren't part of the map's static collision.
constexpr std::string_view kConvertsOnLoad = "ConvertsOnLoad";

// A box that sets the navigation area of the ground inside; NotWalkable excludes the ground.
class NavAreaVolume final : public Component {
 public:
  ENGINE_TYPE(NavAreaVolume)
  NavAreaBox Box() const;

 private:
  Vec3 _center;
  Vec3 _size = Vec3::One();
  NavArea _area = NavArea::NotWalkable;
};

// The types of agents for which navigation meshes are made.
class NavigationSettings final : public SettingsAsset {
 public:
  ENGINE_TYPE(NavigationSettings)
  const std::vector<NavAgent>& Agents() const { return _agents; }
  float CellSize() const { return _cellSize; }

 private:
  std::vector<NavAgent> _agents;
  float _cellSize = 0.15f;
};

// Adds an entity for every object of the loaded scenes that has a PhysicsShape and doesn't move.
void ConvertStaticBodies(World& world);
// Reads the static bodies and the area volumes of the loaded scenes.
NavSource FindGround(World& staticBodies);

}  // namespace engine
