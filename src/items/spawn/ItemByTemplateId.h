#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "items/spawn/ItemPresets.h"

namespace items {

// Changes a new item.
class IItemComponentModificator {
 public:
  ENGINE_INTERFACE(IItemComponentModificator)
  virtual void Modify(Item& item) const = 0;
};

// Generates one item, mint, as many and as worn as is drawn. Upper limits are never drawn themselves; without limits it
// is a single one, and as durable as its template says.
class ItemByTemplateId final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(ItemByTemplateId)
  core::UniqueId ItemTemplateId;
  std::optional<int32_t> MinCount, MaxCount;
  std::optional<int32_t> MinDurability, MaxDurability;
  std::optional<int32_t> MinCondition, MaxCondition;
  std::vector<std::shared_ptr<const IItemComponentModificator>> Modificators;

  void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const override;
};

}  // namespace items
