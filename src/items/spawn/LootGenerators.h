#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "items/filters/IItemsFilter.h"
#include "items/spawn/ItemPresets.h"

// The kinds of IItemAtSpawnPoint besides ItemByTemplateId. They nest: whatever holds others runs them in its own
// context. Chances lie between 0 and 1; weights need no certain sum. Where several items come out of one of those, they
// are put together to weapons as far as they fit.
namespace items {

using ItemAtSpawnPointPtr = std::shared_ptr<const IItemAtSpawnPoint>;  // null generates nothing

class NullItem final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(NullItem)
  void Generate(const GenerateContext&, std::vector<ItemPtr>&) const override {}
};

// One item of all templates that are like this.
class ItemByCriteria final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(ItemByCriteria)
  std::optional<int32_t> CategoryId, SubCategoryId;
  std::optional<ItemSize> MaxSize;  // not turned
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

// One of several.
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

// Any number of several, of which some are only for certain players.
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

// Any number of several, of which some have to differ from what the list has given before.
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

// A container, and by chance something in it.
class ItemByContainer final : public IItemAtSpawnPoint {
 public:
  ENGINE_TYPE(ItemByContainer)
  float Chance = 0;
  ItemAtSpawnPointPtr Container;
  ItemAtSpawnPointPtr Content;

  void Generate(const GenerateContext& context, std::vector<ItemPtr>& generatedItems) const override;
};

}  // namespace items
