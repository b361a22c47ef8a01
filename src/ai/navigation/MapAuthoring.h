#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "battle/stage/scene/WorldPart.h"
#include "engine/nav/NavMesh.h"
#include "engine/scene/Component.h"

// Components with which maps describe themselves to bots.
namespace ai {

// Makes its object an area. Each child object is one box of the area: a cube with side 1, which is placed and scaled.
// An object without children is itself the only box.
class AreaAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(AreaAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

// Singleton: the navigation mesh of the map. Missing until the map is loaded.
struct MapNavMesh {
  std::shared_ptr<engine::NavMesh> Mesh;
};

// Adds the navigation mesh to the worlds of the battle. Every map with bots needs it.
class NavmeshAuthoring final : public battle::WorldPart {
 public:
  ENGINE_TYPE(NavmeshAuthoring)

 private:
  bool IsFor(const engine::World& world) const override;
  void AddTo(engine::World& world) override;

  std::string _navmeshPath;              // the file that build_navmesh has made
  std::weak_ptr<engine::NavMesh> _mesh;  // shared by all worlds
};

// On an object that players open and shut, and bots can't: bots plan no path through the gate while it isn't open.
// Belongs beside an InteractiveObjectAuthoring, and a NavAreaVolume with the area DoorUnlocked.
class NavmeshGateAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(NavmeshGateAuthoring)
  void Convert(engine::ConvertContext& context) override;

 private:
  int32_t _openStateId = 0;  // the only state of the object in which one can walk through
};

}  // namespace ai
