#pragma once

#include "engine/entity/System.h"

namespace items {
class Equipment;
}

namespace battle {

// For clients: dead bodies that are items keep the figure of their character, as it has fallen. Players who come later
// have never seen that character: they get a new figure, which this system lays down. Each figure wears what is on the
// body, and players reach for the parts that are still there.
class DeadBodyVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(DeadBodyVisualSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateFigure(engine::Entity body, const items::Equipment& equipment);

  engine::EntityQuery _newBodies;
  engine::EntityQuery _bodies;
  engine::EntityQuery _bodyParts;
};

}  // namespace battle
