#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/data/PriceDto.h"
#include "items/model/IItemsFilter.h"
#include "items/resources/UnlockRequirement.h"

namespace meta {

// A recipe by which a module of the shelter turns items into others. Each recipe has a craft bench of its own.
struct CraftRecipeData {
  ENGINE_RECORD(CraftRecipeData)
  const core::UniqueId& GetId() const { return Id; }
  bool ContainsInput(const core::UniqueId& itemTemplateId) const;
  // Whether the items meet the requirement. Pass the shelter's modules and the account item.
  bool IsUnlocked(std::span<items::Item* const> unlockItems) const;

  core::UniqueId Id;
  std::string EditorName;     // for designers
  int32_t CraftDuration = 0;  // seconds for one batch
  int32_t OrderNumber = 0;    // in the module's list of recipes; numbers below 1 come last
  bool ShowInModuleScreen = false;
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedDescription;
  std::vector<items::ItemAsResource> Inputs;
  std::vector<items::ItemAsResource> Outputs;
  items::BuiltLeveledShelterModule
      MainBuiltLeveledShelterModule;        // the module, and the lowest level that has the recipe
  items::ItemsFilterPtr UnlockRequirement;  // may be null
};

using ICraftRecipeDataRepository = core::IMultiObjectDataRepository<CraftRecipeData, core::UniqueId>;

class CraftRecipeDataRepository final : public core::MultiObjectDataRepository<CraftRecipeData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "craft_recipes.json"; }
};

}  // namespace meta
