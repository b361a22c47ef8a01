#pragma once

#include <vector>

#include "items/damage/IHealthDataProvider.h"

namespace ui {

// The ids of a character's body parts, for marks that look at them several times a second. Providers of health make a
// new list for each question, so this class only asks when parts have come or gone, which changes the maximum health.
class BodyPartIds {
 public:
  const std::vector<int32_t>& Get(const items::IHealthDataProvider& health) {
    const float maxHealth = health.GetMaxHealth();
    if (maxHealth == _maxHealth) return _ids;
    _maxHealth = maxHealth;
    _ids.clear();
    for (const auto& [bodyPartId, itemId] : health.GetBodyPartsItemsIds()) _ids.push_back(bodyPartId);
    return _ids;
  }

 private:
  std::vector<int32_t> _ids;
  float _maxHealth = -1;
};

}  // namespace ui
