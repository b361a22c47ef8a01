#pragma once

#include <memory>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "items/dto/ItemDto.h"
#include "items/model/ItemTemplatesRepository.h"

namespace items {

class IItemsManager;
class TrackingComponent;
struct ItemPresetData;

using IItemPresetDataRepository = core::IMultiObjectDataRepository<ItemPresetData, core::UniqueId>;

// The data that generators of items use.
struct GenerateContext {
  const IItemPresetDataRepository& Presets;
  const IItemTemplatesRepository& Templates;
  // Multipliers for the chance of a template in a random choice. 1 for templates that aren't listed.
  const std::unordered_map<core::UniqueId, float>& WeightModifiers;
  IItemsManager& ItemsManager;
  std::span<Item* const> PlayerItems;  // the items that have to meet requirements
  bool IgnoreRandom = false;           // generates everything that has any chance
  bool WithoutRegistration = false;
};

// Generates items as design data describes them: for spawn points in raids, rewards and offers.
class IItemAtSpawnPoint {
 public:
  ENGINE_INTERFACE(IItemAtSpawnPoint)
  // Appends the new items.
  virtual void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const = 0;
};

// A named set of items.
struct ItemPresetData {
  ENGINE_RECORD(ItemPresetData)
  core::UniqueId Id;
  std::string Alias;  // for designers
  std::vector<std::shared_ptr<const IItemAtSpawnPoint>> ItemsAtSpawnPoint;

  const core::UniqueId& GetId() const { return Id; }
};

class ItemPresetDataRepository final : public core::MultiObjectDataRepository<ItemPresetData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "item_presets.json"; }
};

// Generate items of presets without requirements on a player's items. Ignore unknown presets.
namespace ItemPresetUtils {

// Generates all items that the presets can give, so that only amounts are random.
void GenerateItemsFromRewards(std::span<const core::UniqueId> itemPresetIds, const IItemPresetDataRepository& presets,
                              const IItemTemplatesRepository& templates, IItemsManager& itemsManager,
                              std::vector<ItemPtr>& generatedItems, bool withoutRegistration);
void GenerateItems(const IItemAtSpawnPoint& itemAtSpawnPoint, const IItemPresetDataRepository& presets,
                   const IItemTemplatesRepository& templates, IItemsManager& itemsManager,
                   std::vector<ItemPtr>& generatedItems, bool ignoreRandom, bool withoutRegistration);
// Makes rewards for the mailbox, one for each item with its content. Removes the items themselves afterwards.
std::vector<ItemWithContainerDto> CreateRewardsDto(std::span<const core::UniqueId> itemPresetIds,
                                                   const IItemPresetDataRepository& presets,
                                                   const IItemTemplatesRepository& templates,
                                                   IItemsManager& itemsManager,
                                                   const TrackingComponent* trackingSource = nullptr);

}  // namespace ItemPresetUtils
}  // namespace items
