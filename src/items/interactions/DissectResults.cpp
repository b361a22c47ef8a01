/*
 * Chooses the operation that follows when an item is dissected. Each CreateItemOperation validates
 * the target, logs an error and returns null if it can't go on, and otherwise hands the target's
 * id to an operation that does the work. Breaking a lock, cutting a body and unlocking equipment
 * are fixed choices, while spawning items picks a preset by the player's account items and by the
 * number of the dissection.
 */
#include "items/interactions/DissectResults.h"

#include <algorithm>

#include "core/random/RandomUtils.h"
#include "engine/log/Log.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DissectableComponent.h"
#include "items/interactions/DissectOperations.h"
#include "items/model/Requirement.h"
#include "items/operations/moving/SpawnItemsFromPresetOperation.h"
#include "items/operations/moving/UseLockItemOperation.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace items {

namespace {

// Returns null, with an error in the log, for an item that can't be dissected.
const DissectableComponent* GetDissectable(const Item* item, const engine::Logger& log) {
  if (!item) {
    log.Error("Can't create item operation with null item");
    return nullptr;
  }
  const auto* dissectable = item->GetComponent<DissectableComponent>();
  // Only logs; the null pointer is returned below.
  if (!dissectable)
    log.Error("Can't find DissectableComponent in item (ItemId={ItemId};ItemTemplateId={ItemTemplateId})", item->Id(),
              item->TemplateId());
  return dissectable;
}

}  // namespace

void BreakLockDissectResult::Describe(engine::TypeBuilder<BreakLockDissectResult>& t) {
  t.TypeId("BreakLockDissectResult").Implements<IProcessResult>();
}

ItemOperationPtr BreakLockDissectResult::CreateItemOperation(ItemsOperationContext&, int32_t,
                                                             const Item* targetItem) const {
  static const engine::Logger kLog = engine::Logger::Get("BreakLockDissectResult");
  // A target that exists is enough here: unlike the other results, this one doesn't ask for a
  // DissectableComponent.
  if (targetItem) return UseLockItemOperation::CreateBreakLockOperation(targetItem->Id());
  kLog.Error("Can't create item operation with null item");
  return nullptr;
}

void DismemberBodyDissectResult::Describe(engine::TypeBuilder<DismemberBodyDissectResult>& t) {
  t.TypeId("DismemberBodyDissectResult").Implements<IProcessResult>();
}

ItemOperationPtr DismemberBodyDissectResult::CreateItemOperation(ItemsOperationContext&, int32_t,
                                                                 const Item* targetItem) const {
  static const engine::Logger kLog = engine::Logger::Get("DismemberBodyDissectResult");
  // The operation gets the id, not the item, and looks it up again when it runs, so it checks the
  // state of that moment. Whether one part or the whole body is cut depends on what the id refers
  // to.
  return GetDissectable(targetItem, kLog) ? std::make_shared<DissectBodyOperation>(targetItem->Id()) : nullptr;
}

void UnlockEquipmentDissectResult::Describe(engine::TypeBuilder<UnlockEquipmentDissectResult>& t) {
  t.TypeId("UnlockEquipmentDissectResult").Implements<IProcessResult>();
}

ItemOperationPtr UnlockEquipmentDissectResult::CreateItemOperation(ItemsOperationContext&, int32_t,
                                                                   const Item* targetItem) const {
  static const engine::Logger kLog = engine::Logger::Get("UnlockEquipmentDissectResult");
  // Requires the component on the target itself, not on the locked containers that the operation
  // goes through.
  return GetDissectable(targetItem, kLog) ? std::make_shared<UnlockEquipmentOperation>(targetItem->Id()) : nullptr;
}

// --- SpawnItemsDissectResult

void Describe(engine::TypeBuilder<SpawnItemsDissectResult::WrapMode>& t) {
  using enum SpawnItemsDissectResult::WrapMode;
  t.Value("Default", Default).Value("Loop", Loop);
}

void SpawnItemsDissectResult::DissectItemsPreset::Describe(engine::TypeBuilder<DissectItemsPreset>& t) {
  t.Field("ItemsPresetId", &DissectItemsPreset::ItemsPresetId);
}

void SpawnItemsDissectResult::DissectResult::Describe(engine::TypeBuilder<DissectResult>& t) {
  t.Field("ItemsPresets", &DissectResult::ItemsPresets);
  // When this is set, _wrapMode has no effect on the result.
  t.Field("RandomizeItemsPresets", &DissectResult::RandomizeItemsPresets);
  t.Field("UnlockRequirements", &DissectResult::UnlockRequirements);
}

void SpawnItemsDissectResult::Describe(engine::TypeBuilder<SpawnItemsDissectResult>& t) {
  t.TypeId("SpawnItemsDissectResult").Implements<IProcessResult>();
  t.Field("_wrapMode", &SpawnItemsDissectResult::_wrapMode);
  t.Field("_dissectResults", &SpawnItemsDissectResult::_dissectResults);
  t.Field("_dynamicObjects", &SpawnItemsDissectResult::_dynamicObjects);
  t.Field("_personalObjects", &SpawnItemsDissectResult::_personalObjects);
}

ItemOperationPtr SpawnItemsDissectResult::CreateItemOperation(ItemsOperationContext& context, int32_t playerId,
                                                              const Item* targetItem) const {
  static const engine::Logger kLog = engine::Logger::Get("SpawnItemsDissectResult");
  const DissectableComponent* dissectable = GetDissectable(targetItem, kLog);
  if (!dissectable) return nullptr;
  const std::vector<Item*> accountItems = context.GetPlayerAccountItems(playerId);
  // The first result whose requirements are met wins, so the order of _dissectResults matters: one
  // that is easy to meet hides those after it.
  const auto result = std::ranges::find_if(_dissectResults, [&](const DissectResult& candidate) {
    return IsMet(candidate.UnlockRequirements, accountItems);
  });
  if (result == _dissectResults.end()) {
    kLog.Error("Can't find compatible dissect result for item (ItemId={ItemId};ItemTemplateId={ItemTemplateId})",
               targetItem->Id(), targetItem->TemplateId());
    return nullptr;
  }
  // GetPresetId needs at least one preset: with none, Loop would divide by zero, and the other
  // ways would read past the end of the list.
  if (result->ItemsPresets.empty()) {
    kLog.Error("Dissect result has no presets (ItemId={ItemId};ItemTemplateId={ItemTemplateId})", targetItem->Id(),
               targetItem->TemplateId());
    return nullptr;
  }
  // Dissections are counted from 1 and presets from 0, so the third dissection asks for index 2.
  return std::make_shared<SpawnItemsFromPresetOperation>(targetItem->Id(),
                                                         GetPresetId(*result, dissectable->CurrentDissectNumber() - 1),
                                                         playerId, _dynamicObjects, _personalObjects);
}

// Picks a random preset, or goes through them in order as the dissections add up. With 3 presets
// and index 4, Loop gives 4 % 3 = 1, and Default stays at the last one, min(4, 2) = 2. The
// returned reference points into the result's list, so it is valid only while that list is
// unchanged.
const core::UniqueId& SpawnItemsDissectResult::GetPresetId(const DissectResult& result, int32_t dissectIndex) const {
  const auto count = static_cast<int32_t>(result.ItemsPresets.size());
  const int32_t index = result.RandomizeItemsPresets  ? core::RandomUtils::Next(0, count)
                        : _wrapMode == WrapMode::Loop ? dissectIndex % count
                                                      : std::min(dissectIndex, count - 1);
  // A dissect number of 0 makes the index -1, which both % and min keep, so it is raised to the
  // first preset.
  return result.ItemsPresets[static_cast<size_t>(std::max(index, 0))].ItemsPresetId;
}

}  // namespace items
