#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "items/spawn/ItemPresets.h"

namespace items {

// Changes a component of a new item.
class IItemComponentModificator {
 public:
  ENGINE_INTERFACE(IItemComponentModificator)
  virtual void Modify(Item& item) const = 0;
};

// Generates a mint item with a random quantity and a random durability. The upper limits are exclusive. Without limits,
// it makes one unit with the durability of the template.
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
