/*
 * Links the repair rules of items with the health that characters have in a battle. The provider
 * keeps no copy: its queries look up the player's entity again, so they follow the player to a new
 * character. The two managers go the other way: from Start until they are destroyed they listen to
 * item events and write the result into the components of the character.
 */
#include "battle/rules/damage/Repairs.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/damage/Armor.h"
#include "battle/rules/damage/DamageRules.h"
#include "battle/rules/session/BattleSession.h"
#include "core/events/EventManager.h"
#include "engine/base/Error.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/events/ItemEvents.h"

namespace battle {

using engine::Entity;
using items::BodyPartState;

static const engine::Logger kLog = engine::Logger::Get("CharacterHealthDataProvider");

// Const covers the provider only: the list belongs to the world and can be changed, which
// SetBodyPartState does.
BodyPartsList* CharacterHealthDataProvider::Parts() const {
  return _battleSession.EntityManager().Get<BodyPartsList>(_battleSession.GetPlayerEntity(_playerId));
}

// Returns the item of a body part. Clients don't get the item's id, but find it in the player's equipment.
const items::Item* CharacterHealthDataProvider::FindItem(const BodyPart& part) const {
  if (!part.ItemId.IsEmpty()) return _battleSession.ItemsManager().Find(part.ItemId);
  const items::Equipment* equipment = _battleSession.GetPlayerEquipment(_playerId);
  return equipment ? items::EquipmentUtils::FindEquippedItemByBodyPartId(*equipment, part.Id) : nullptr;
}

engine::OrderedMap<int32_t, core::UniqueId> CharacterHealthDataProvider::GetBodyPartsItemsIds() const {
  engine::OrderedMap<int32_t, core::UniqueId> ids;
  if (const BodyPartsList* parts = Parts()) {
    for (const BodyPart& part : *parts) {
      const items::Item* item = FindItem(part);
      // A part whose item isn't found still gets an entry, with the id it has itself, which may be
      // empty.
      ids.Set(part.Id, item ? item->Id() : part.ItemId);
    }
  }
  return ids;
}

float CharacterHealthDataProvider::GetHealth() const {
  const auto* health = _battleSession.EntityManager().Get<HealthState>(_battleSession.GetPlayerEntity(_playerId));
  return health ? health->Health : 0;
}

float CharacterHealthDataProvider::GetMaxHealth() const {
  const BodyPartsList* parts = Parts();
  return parts ? battle::GetMaxHealth(*parts) : 0;
}

bool CharacterHealthDataProvider::IsFullHealth() const {
  // Both sides are rounded up: 99.2 of 100 counts as full, 98.9 doesn't. Without a character both
  // are 0 and the answer is true.
  return std::ceil(GetHealth()) >= std::ceil(GetMaxHealth());
}

void CharacterHealthDataProvider::SetBodyPartState(int32_t bodyPartId, const BodyPartState& state) {
  BodyPartsList* parts = Parts();
  if (BodyPart* part = parts ? FindBodyPart(*parts, bodyPartId) : nullptr) part->State = state;
}

std::optional<BodyPartState> CharacterHealthDataProvider::TryGetBodyPartState(int32_t bodyPartId) const {
  BodyPartsList* parts = Parts();
  const BodyPart* part = parts ? FindBodyPart(*parts, bodyPartId) : nullptr;
  return part ? std::optional(part->State) : std::nullopt;
}

// Gives the part's state if its item can be repaired, and nothing otherwise. It doesn't check
// whether the part lacks health.
std::optional<BodyPartState> CharacterHealthDataProvider::CanRepairBodyPart(int32_t bodyPartId) const {
  BodyPartsList* parts = Parts();
  const BodyPart* part = parts ? FindBodyPart(*parts, bodyPartId) : nullptr;
  if (!part) {
    kLog.Error("Can't find body part entity (BodyPartId={BodyPartId})", bodyPartId);
    return std::nullopt;
  }
  const items::Item* item = FindItem(*part);
  if (!item) {
    kLog.Error("Can't find body part item (BodyPartId={BodyPartId};ItemId={ItemId})", bodyPartId, part->ItemId);
    return std::nullopt;
  }
  const auto* condition = item->GetComponent<items::ConditionComponent>();
  // Only a broken item is refused; an item without a condition passes.
  return condition && condition->IsBroken() ? std::nullopt : std::optional(part->State);
}

bool CharacterHealthDataProvider::ApplyRepair(const items::RepairScheduler&, const items::RepairStrategy&) {
  throw engine::Error("Action is not supported in Battle Session!");
}
bool CharacterHealthDataProvider::ApplyRepairTask(const items::RepairTask&, const core::UniqueId&) {
  throw engine::Error("Action is not supported in Battle Session!");
}

// --- Repairs

BodyPartsRepairManager::~BodyPartsRepairManager() {
  // The handler captures this, so it has to be gone before the manager is. The key is the one
  // given in Start.
  _eventManager.UnsubscribeByKey(this);
}

void BodyPartsRepairManager::Start() {
  _eventManager.Subscribe<items::RepairBodyPartEventArgs>([this](const auto& args) { OnRepairBodyPart(args); }, this);
}

void BodyPartsRepairManager::OnRepairBodyPart(const items::RepairBodyPartEventArgs& eventArgs) {
  engine::World& world = _battleSession.EntityManager();
  const Entity character = _battleSession.GetPlayerEntity(eventArgs.PlayerId);
  auto* parts = world.Get<BodyPartsList>(character);
  auto* health = world.Get<HealthState>(character);
  BodyPart* part = parts ? FindBodyPart(*parts, eventArgs.RepairTask.BodyPartId) : nullptr;
  if (!part || !health) return;
  part->State.ApplyRepair(eventArgs.RepairTask.Health);
  part->State.RemoveStatus(eventArgs.RepairTask.Status);
  // The overall health is stored apart from the parts, so it is computed again, and only after the
  // part has its new values.
  health->Health = DamageRules::CalculateOverallHealthForAllAliveParts({parts->begin(), parts->end()});
}

ArmorRepairManager::~ArmorRepairManager() {
  _eventManager.UnsubscribeByKey(this);
}

void ArmorRepairManager::Start() {
  _eventManager.Subscribe<items::ItemConditionChangedEventArgs>(
      [this](const items::ItemConditionChangedEventArgs& args) {
        // Wear is left out here; a change of 0 passes.
        if (args.ChangeAmount >= 0) OnItemConditionChanged(args.ItemId);
      },
      this);
}

void ArmorRepairManager::OnItemConditionChanged(const core::UniqueId& itemId) {
  // Nothing changes if nobody owns the item, the owner has no armor list or the item isn't worn.
  const std::optional<int32_t> owner = _battleSession.FindOwnerPlayerId(itemId);
  auto* armors =
      owner ? _battleSession.EntityManager().Get<ArmorsList>(_battleSession.GetPlayerEntity(*owner)) : nullptr;
  if (!armors) return;
  const auto armor = std::ranges::find(*armors, itemId, &WornArmor::Id);
  if (armor == armors->end()) return;
  const items::Item* item = _battleSession.ItemsManager().Find(itemId);
  const auto* durability = item ? item->GetComponent<items::DurabilityComponent>() : nullptr;
  if (!durability) return;
  // Copies the item's values instead of adding the amount, so handling an event twice gives the
  // same result.
  armor->State.SetDurability(durability->Durability());
  armor->State.MaxDurability = durability->MaxDurability();
}

}  // namespace battle
