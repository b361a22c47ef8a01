#pragma once

#include <cstdint>
#include <optional>

#include "engine/entity/Query.h"
#include "engine/entity/System.h"
#include "engine/math/Types.h"

namespace ai {

// On an InteractiveObject that stands in the way of bots unless it is open.
struct NavmeshGate {
  engine::Aabb Ground;  // touches the DoorUnlocked ground in the gate
  int32_t OpenStateId = 0;
  std::optional<bool> IsOpen;  // as the navigation mesh has it; not known at first
};

// Locks the ground in each gate of the navigation mesh while the gate isn't open. Players' own paths still lead
// through, since players can open it.
class NavmeshGateSystem final : public engine::System {
 public:
  ENGINE_TYPE(NavmeshGateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;

  engine::EntityQuery _gates;
};

}  // namespace ai
