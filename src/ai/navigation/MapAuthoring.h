#pragma once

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
  std::shared_ptr<const engine::NavMesh> Mesh;
};

// Adds the navigation mesh to the worlds of the battle. Every map with bots needs it.
class NavmeshAuthoring final : public battle::WorldPart {
 public:
  ENGINE_TYPE(NavmeshAuthoring)

 private:
  bool IsFor(const engine::World& world) const override;
  void AddTo(engine::World& world) override;

  std::string _navmeshPath;                    // the file that build_navmesh has made
  std::weak_ptr<const engine::NavMesh> _mesh;  // shared by all worlds
};

}  // namespace ai
