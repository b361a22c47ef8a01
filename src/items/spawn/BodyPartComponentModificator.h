#pragma once

#include <vector>

#include "items/model/BodyPartState.h"
#include "items/spawn/ItemByTemplateId.h"

namespace items {

// Makes a body part stronger or weaker than its template.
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
    std::vector<StatusChance> StatusChanceMultiplier;  // ignores statuses that the template lacks
  };

  void Modify(Item& item) const override;

 private:
  ReadonlyData _data;
};

}  // namespace items
