#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/model/IItemsFilter.h"
#include "items/spawn/ItemPresets.h"

// The generators of items besides ItemByTemplateId. Generators can contain others and pass their context on. Chances
// lie between 0 and 1; weights may have any sum. When a generator gives several items, they are assembled to weapons as
// far as they fit.
namespace items {

using ItemAtSpawnPointPtr = std::shared_ptr<const IItemAtSpawnPoint>;  // null generates nothing

class NullItem final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(NullItem)
  void Generate(const GenerateContext&, std::vector<ItemPtr>&) const override {}
};

// Generates one random item among all templates that meet the criteria.
class ItemByCriteria final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(ItemByCriteria)
  std::optional<int32_t> CategoryId, SubCategoryId;
  std::optional<ItemSize> MaxSize;  // without rotation
  std::vector<int32_t> IncludeTags, ExcludeTags;
  std::optional<int32_t> MinCount, MaxCount;
  std::optional<int32_t> MinDurability, MaxDurability;

  void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const override;

 private:
  bool IsMatched(const Item& itemTemplate) const;
};

class ItemByItemPresetId final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(ItemByItemPresetId)
  core::UniqueId ItemsPresetId;

  void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const override;
};

// Generates one random preset of a list.
class ItemByRandomPreset final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(ItemByRandomPreset)
  struct RandomPreset {
    ENGINE_RECORD(RandomPreset)
    ItemAtSpawnPointPtr Item;
    float Weight = 0;
  };
  std::vector<RandomPreset> RandomPresets;

  void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const override;
};

// Generates any number of presets from a list. Some may require certain items of the player.
class ItemsByLeveledPreset final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(ItemsByLeveledPreset)
  struct ItemPreset {
    ENGINE_RECORD(ItemPreset)
    ItemAtSpawnPointPtr Item;
    ItemsFilterPtr UnlockRequirement;
    float Chance = 0;
  };
  std::vector<ItemPreset> Items;

  void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const override;
};

// Generates any number of entries from a list. Some entries mustn't repeat earlier items of the list.
class ItemsByList final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(ItemsByList)
  struct ItemList {
    ENGINE_RECORD(ItemList)
    ItemAtSpawnPointPtr Item;
    float Chance = 0;
    bool ShouldBeUniqueInList = false;
  };
  std::vector<ItemList> Items;

  void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const override;
};

// Generates a container, with random content.
class ItemByContainer final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(ItemByContainer)
  float Chance = 0;
  ItemAtSpawnPointPtr Container;
  ItemAtSpawnPointPtr Content;

  void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const override;
};

}  // namespace items
