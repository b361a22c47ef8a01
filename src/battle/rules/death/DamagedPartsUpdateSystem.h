#pragma once

#include <vector>

#include "engine/entity/System.h"
#include "engine/scene/Ref.h"
#include "items/damage/BodyPartState.h"

namespace battle {

class DamagedPartsController;

// On characters of clients that have such a figure.
struct DamagedPartsControllerLink {
  struct PartCache {
    int32_t Health = 0;
    items::BodyPartStatus Status = items::BodyPartStatus::Normal;

    friend bool operator==(const PartCache&, const PartCache&) = default;
  };

  engine::Ref<DamagedPartsController> Controller;
  std::vector<PartCache> PartsCache;  // what the figure shows, one for each entry of the character's BodyPartsList
};

// For clients: figures show what happens to the parts of their characters' bodies.
class DamagedPartsUpdateSystem final : public engine::System {
 public:
  ENGINE_TYPE(DamagedPartsUpdateSystem)
  static void Place(engine::SystemPlace& p);

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void UpdateParts(engine::Entity character);
  void ShowDeath(engine::Entity event);

  engine::EntityQuery _characters;
  engine::EntityQuery _deaths;
};

}  // namespace battle
