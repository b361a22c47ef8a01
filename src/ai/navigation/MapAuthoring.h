#pragma once

#include <memory>
#include <string>

#include "engine/nav/NavMesh.h"
#include "engine/scene/Component.h"

// What maps tell bots about themselves.
namespace ai {

// Makes its object an area. Each child is one of its boxes, a cube of side 1 that is placed and scaled; an object
// without children is the only box itself.
class AreaAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(AreaAuthoring)
  void Convert(engine::ConvertContext& context) override;
};

// Singleton: where one can walk on the map. Not there before the map.
struct MapNavMesh {
  std::shared_ptr<const engine::NavMesh> Mesh;
};

// Gives it to the worlds of the battle. Every map with bots has one.
class NavmeshAuthoring final : public engine::Component {
 public:
  ENGINE_TYPE(NavmeshAuthoring)
  void OnCreate() override;

 private:
  std::string _navmeshPath;  // of the file that build_navmesh makes
};

}  // namespace ai
