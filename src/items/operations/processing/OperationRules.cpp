/*
 * Answers questions that item operations share: a config switch, a player's attribute, whether
 * carried items bar the way into a session, and constants from the design data. The only state is
 * the pointer to the config variable, which RegisterConfigVars has to fill before
 * SwapBodyPartsToFrameEnabled reads it. GetInteractionSettings and GetSpawnDelayDuration both go
 * through GetGameplayConstants and handle its null result themselves.
 */
#include "items/operations/processing/OperationRules.h"

#include "core/config/ConfigVarManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/utils/ObjectPool.h"
#include "engine/log/Log.h"
#include "items/attributes/AttributeHost.h"
#include "items/attributes/IAttributesDataProvider.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items::Utils {

namespace {

const engine::Logger kLog = engine::Logger::Get("ItemOperationsUtils");

core::ConfigVar* _swapBodyPartsToFrame;

}  // namespace

void RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_swapBodyPartsToFrame,
                         {"game.swap_body_parts_to_frame_enable", "true", "Enables to swap body part to frame ones"});
}

bool SwapBodyPartsToFrameEnabled() {
  return _swapBodyPartsToFrame->BoolValue();
}

std::optional<float> GetAttributeValue(const ItemsOperationContext& context, const core::ConnectionIdPtr& player,
                                       AttributeId attributeId) {
  const IAttributesDataProvider* attributes = context.GetAttributesDataProvider(player);
  // A player without an attributes provider gives the same empty result as a missing attribute.
  return attributes ? attributes->GetAttributeHost().TryGetFloatValue(attributeId) : std::nullopt;
}

bool IsSessionEntranceRestrictedByItem(const IItemsFilter* filter, const Equipment& equipment, Item*& blockingItem) {
  // Cleared first, so that the caller gets no stale item when the result is false. Without a
  // filter nothing is restricted.
  blockingItem = nullptr;
  if (!filter) return false;
  const auto items = core::StackPool<Item*>::Get();
  equipment.GatherItems(*items, true);
  for (Item* item : *items) {
    if (!filter->IsCompatible(*item)) continue;
    blockingItem = item;
    return true;
  }
  return false;
}

const GameplayConstantsData* GetGameplayConstants(const ItemsOperationContext& context) {
  const auto* repository = context.GetLoadableRepositoryManager().GetRepository<IGameplayConstantsDataRepository>();
  // Points to the data of the repository; callers don't own it.
  return repository ? &repository->GetData() : nullptr;
}

const InteractionSettingsData* GetInteractionSettings(const ItemsOperationContext& context) {
  const GameplayConstantsData* constants = GetGameplayConstants(context);
  return constants ? &constants->InteractionSettings : nullptr;
}

float GetSpawnDelayDuration(const ItemsOperationContext& context) {
  if (const GameplayConstantsData* constants = GetGameplayConstants(context))
    return constants->ItemSettings.SpawnDynamicItemDelay;
  // Missing design data is logged, but the caller still gets a usable delay of 0.15 seconds.
  kLog.Error("Can't find GameplayConstantsDataRepository");
  return 0.15f;
}

}  // namespace items::Utils
