#pragma once

#include <vector>

#include "items/damage/BodyPartState.h"
#include "items/spawn/ItemByTemplateId.h"

namespace items {

// Makes a part of a body tougher or weaker than its template says.
class BodyPartComponentModificator final : public IItemComponentModificator {
 public:
  ENGINE_TYPE(BodyPartComponentModificator)
  struct StatusChance {
    ENGINE_RECORD(StatusChance)
    BodyPartStatus Status = BodyPartStatus::Normal;
    float ChanceModificator = 0;
  };
  struct ReadonlyData {
    ENGINE_RECORD(ReadonlyData)
    float MaxHealth = 50;
    std::vector<StatusChance> StatusChanceMultiplier;  // statuses that the template doesn't know are passed over
  };

  void Modify(Item& item) const override;

 private:
  ReadonlyData _data;
};

}  // namespace items
