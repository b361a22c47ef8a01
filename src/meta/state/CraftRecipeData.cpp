/*
 * Describes a craft recipe's design data and answers two questions about it: whether an item
 * template is among its inputs, and whether given items unlock it. Neither changes the recipe.
 */
#include "meta/state/CraftRecipeData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/model/Requirement.h"

namespace meta {

void CraftRecipeData::Describe(engine::TypeBuilder<CraftRecipeData>& t) {
  t.Field("Id", &CraftRecipeData::Id);
  t.Field("EditorName", &CraftRecipeData::EditorName);
  t.Field("CraftDuration", &CraftRecipeData::CraftDuration);
  t.Field("OrderNumber", &CraftRecipeData::OrderNumber);
  t.Field("ShowInModuleScreen", &CraftRecipeData::ShowInModuleScreen);
  t.Field("LocalizedName", &CraftRecipeData::LocalizedName);
  t.Field("LocalizedDescription", &CraftRecipeData::LocalizedDescription);
  t.Field("Inputs", &CraftRecipeData::Inputs);
  t.Field("Outputs", &CraftRecipeData::Outputs);
  t.Field("MainBuiltLeveledShelterModule", &CraftRecipeData::MainBuiltLeveledShelterModule);
  t.Field("UnlockRequirement", &CraftRecipeData::UnlockRequirement);
}

bool CraftRecipeData::ContainsInput(const core::UniqueId& itemTemplateId) const {
  // Compares templates only, so the needed amount plays no role. A recipe without inputs gives
  // false.
  return std::ranges::find(Inputs, itemTemplateId, &items::ItemAsResource::ItemTemplateId) != Inputs.end();
}

bool CraftRecipeData::IsUnlocked(std::span<items::Item* const> unlockItems) const {
  // The recipe keeps no unlocked state; the answer is worked out anew from the items passed in
  // each call.
  return items::IsMet(UnlockRequirement, unlockItems);
}

}  // namespace meta
