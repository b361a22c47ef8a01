#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "core/data/MultiObjectDataRepository.h"
#include "core/values/LocalizedReference.h"
#include "core/values/UniqueId.h"
#include "items/data/PriceDto.h"
#include "items/filters/IItemsFilter.h"
#include "items/resources/UnlockRequirement.h"

namespace meta {

// What a module of the shelter makes of which items. Each recipe has a craft bench of its own.
struct CraftRecipeData {
  ENGINE_RECORD(CraftRecipeData)
  const core::UniqueId& GetId() const { return Id; }
  bool ContainsInput(const core::UniqueId& itemTemplateId) const;
  // Whether these have what it asks for: modules of the shelter, and the account item.
  bool IsUnlocked(std::span<items::Item* const> unlockItems) const;

  core::UniqueId Id;
  std::string EditorName;     // for designers
  int32_t CraftDuration = 0;  // seconds for one batch
  int32_t OrderNumber = 0;    // among the module's recipes; those below 1 come last
  bool ShowInModuleScreen = false;
  core::LocalizedReference LocalizedName;
  core::LocalizedReference LocalizedDescription;
  std::vector<items::ItemAsResource> Inputs;
  std::vector<items::ItemAsResource> Outputs;
  items::BuiltLeveledShelterModule
      MainBuiltLeveledShelterModule;        // the module, and its level from which on it is there
  items::ItemsFilterPtr UnlockRequirement;  // may be null
};

using ICraftRecipeDataRepository = core::IMultiObjectDataRepository<CraftRecipeData, core::UniqueId>;

class CraftRecipeDataRepository final : public core::MultiObjectDataRepository<CraftRecipeData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "craft_recipes.json"; }
};

}  // namespace meta
