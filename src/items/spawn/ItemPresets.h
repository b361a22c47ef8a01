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

// What a generator of items works with.
struct GenerateContext {
  const IItemPresetDataRepository& Presets;
  const IItemTemplatesRepository& Templates;
  // How much likelier than others a template is drawn. 1 for those that aren't there.
  const std::unordered_map<core::UniqueId, float>& WeightModifiers;
  IItemsManager& ItemsManager;
  std::span<Item* const> PlayerItems;  // what requirements are asked of
  bool IgnoreRandom = false;           // everything that could be generated is
  bool WithoutRegistration = false;
};

// Makes items, as design data describes them: for places in a raid, rewards, offers.
class IItemAtSpawnPoint {
 public:
  ENGINE_INTERFACE(IItemAtSpawnPoint)
  // Appends them.
  virtual void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const = 0;
};

// A bundle of items with a name.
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

// Makes items of presets where no player's items matter. Unknown presets are passed over.
namespace ItemPresetUtils {

// Everything that the presets can give, so that only amounts are drawn.
void GenerateItemsFromRewards(std::span<const core::UniqueId> itemPresetIds, const IItemPresetDataRepository& presets,
                              const IItemTemplatesRepository& templates, IItemsManager& itemsManager,
                              std::vector<ItemPtr>& generatedItems, bool withoutRegistration);
void GenerateItems(const IItemAtSpawnPoint& itemAtSpawnPoint, const IItemPresetDataRepository& presets,
                   const IItemTemplatesRepository& templates, IItemsManager& itemsManager,
                   std::vector<ItemPtr>& generatedItems, bool ignoreRandom, bool withoutRegistration);
// The same as rewards for the mailbox, one for each item with its contents. The items themselves are gone then.
std::vector<ItemWithContainerDto> CreateRewardsDto(std::span<const core::UniqueId> itemPresetIds,
                                                   const IItemPresetDataRepository& presets,
                                                   const IItemTemplatesRepository& templates,
                                                   IItemsManager& itemsManager,
                                                   const TrackingComponent* trackingSource = nullptr);

}  // namespace ItemPresetUtils
}  // namespace items
