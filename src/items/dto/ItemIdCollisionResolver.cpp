/*
 * Finds the equipment's ids that the manager already uses, picks a free id for each, and has
 * AssignNewItemIds rewrite items, parents and slots in one go.
 */
#include "items/dto/ItemIdCollisionResolver.h"

#include <unordered_map>
#include <unordered_set>

#include "engine/log/Log.h"
#include "items/dto/DtoIds.h"

namespace items {

static const engine::Logger kLog = engine::Logger::Get("ItemIdCollisionResolver");

void ItemIdCollisionResolver::ReassignIdsIfNecessary(EquipmentDto& equipment) {
  const std::vector<core::UniqueId> ids = EquipmentDtoUtils::GetItemIds(equipment);
  // Starts with the equipment's own ids and grows with each replacement, so a new id can match
  // neither a listed item nor an earlier replacement.
  std::unordered_set<core::UniqueId> taken(ids.begin(), ids.end());
  std::unordered_map<core::UniqueId, core::UniqueId> replacements;
  for (const core::UniqueId& id : ids) {
    if (!_itemsManager.Has(id)) continue;
    core::UniqueId replacement = _idProvider.GetNextId();
    while (_itemsManager.Has(replacement) || !taken.insert(replacement).second) replacement = _idProvider.GetNextId();
    replacements.emplace(id, replacement);
  }
  if (replacements.empty()) return;
  kLog.Warn("Equipment ids need to reassigned (idsCount={idsCount})", replacements.size());
  EquipmentDtoUtils::AssignNewItemIds(equipment, [&](const core::UniqueId& id) {
    const auto replacement = replacements.find(id);
    // The callback is asked about all items, so those without a collision must get their own id
    // back.
    return replacement == replacements.end() ? id : replacement->second;
  });
}

}  // namespace items
