#pragma once

#include "engine/entity/System.h"

namespace battle {

// For clients: dead bodies that are items keep the figure of their character, as it has fallen. Players who come later
// have never seen that character: they get a new figure, which this system lays down and dresses.
class DeadBodyVisualSystem final : public engine::System {
 public:
  ENGINE_TYPE(DeadBodyVisualSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _bodies;
};

}  // namespace battle
