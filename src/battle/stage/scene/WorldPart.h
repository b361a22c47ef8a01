#pragma once

#include <vector>

#include "engine/entity/Worlds.h"
#include "engine/scene/Component.h"

namespace battle {

// A component for parts of a scene that entity worlds need, too, like the ground. All worlds that exist when the scene
// is loaded get these parts at once; worlds that are made later have to ask.
class WorldPart : public engine::Component {
 public:
  ENGINE_TYPE(WorldPart)

  void OnCreate() override;
  // Adds the parts of all loaded scenes that the world doesn't have yet.
  static void AddAllTo(engine::World& world);

 protected:
  virtual bool IsFor(const engine::World& world) const = 0;
  virtual void AddTo(engine::World& world) = 0;

 private:
  void AddOnceTo(engine::World& world);

  std::vector<engine::WorldRef> _worlds;  // the worlds that have this part
};

}  // namespace battle
