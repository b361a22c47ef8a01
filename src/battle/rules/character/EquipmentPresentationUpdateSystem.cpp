/*
 * Keeps the clothes on players' figures in step with their equipment, on clients that have an
 * objects pool. Injection fetches the pool, the session and the event manager and subscribes two
 * handlers; without a pool the system stays disabled and subscribes nothing. Each update sets up
 * the clothes of figures that are new. Between updates the handlers go from an event to a player,
 * from the player to the figure's clothes controller, and either spawn a breaking effect or
 * refresh the clothes.
 */
#include "battle/rules/character/EquipmentPresentationUpdateSystem.h"

#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/stage/scene/HybridCompanion.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/WeaponComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"

namespace battle {

using engine::Entity;

namespace {

// Marks wearers that OnUpdate has visited. It takes them out of _newFigures, so InitializeFrom
// runs once for each.
struct ClothesInitializedTag {};

// Null when the wearer has no figure at the moment or the figure has no clothes controller, so
// callers must check the result.
EquipmentVisualController* FindClothes(const engine::World& world, Entity wearer) {
  const engine::SceneObject* figure = FindCompanion(world, wearer);
  return figure ? figure->Find<EquipmentVisualController>() : nullptr;
}

}  // namespace

void EquipmentPresentationUpdateSystem::Describe(engine::TypeBuilder<EquipmentPresentationUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void EquipmentPresentationUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("PresentationGroup").On(engine::WorldKind::Client).NeedsServices();
}

void EquipmentPresentationUpdateSystem::InjectFrom(engine::Scope& scope) {
  _objectsPool = scope.TryGet<ObjectsPool>();
  SetEnabled(_objectsPool != nullptr);  // thin clients have no pool
  if (!_objectsPool) return;
  scope.Get(_battleSession);
  // Drops subscriptions made by an earlier injection. It must run before _eventManager is
  // replaced, while the pointer still leads to the manager that holds them; otherwise each event
  // would be handled twice.
  OnDestroy();
  scope.Get(_eventManager);
  _eventManager->Subscribe<items::ItemBrokenEventArgs>([this](const auto& eventArgs) { OnItemBroken(eventArgs); },
                                                       this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const auto& eventArgs) { OnContainerChanged(eventArgs); }, this);
}

void EquipmentPresentationUpdateSystem::OnCreate() {
  _newFigures = NewQuery().All<EquipmentAccess, HybridCompanionLink>().None<ClothesInitializedTag>();
}

void EquipmentPresentationUpdateSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void EquipmentPresentationUpdateSystem::OnUpdate() {
  Each(_newFigures, [this](Entity wearer) {
    if (auto* clothes = FindClothes(GetWorld(), wearer)) clothes->InitializeFrom(*_objectsPool);
    GetWorld().Add(wearer, ClothesInitializedTag());
  });
}

void EquipmentPresentationUpdateSystem::OnItemBroken(const items::ItemBrokenEventArgs& eventArgs) const {
  // An absent slot index and -1 mean the same here: the broken item wasn't worn, so there is
  // nothing on the figure to show.
  if (!eventArgs.OwnerPlayerId || eventArgs.EquippedSlotIndex.value_or(-1) == -1) return;
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(*eventArgs.OwnerPlayerId);
  const auto* clothes = FindClothes(GetWorld(), _battleSession->GetPlayerEntity(*eventArgs.OwnerPlayerId));
  if (!equipment || !clothes) return;
  const auto slotType = static_cast<int32_t>(equipment->GetSlotType(*eventArgs.EquippedSlotIndex));
  const SlotItemReplaceFx* effect = clothes->GetBrokenFxBySlotTypeId(slotType);
  // The effect is spawned at its attach point on the figure. An effect without one is skipped.
  if (effect && effect->AttachPoint) _objectsPool->Spawn(effect->Template->Root(), effect->AttachPoint->Object());
}

// Updates the figure's clothes when a part of a worn item comes or goes. CharacterVisualSystem handles changes of the
// equipment itself and of weapons, which raise the equipment's version.
void EquipmentPresentationUpdateSystem::OnContainerChanged(const items::ContainerChangedEventArgs& eventArgs) const {
  const items::Item* item = _battleSession->ItemsManager().Find(eventArgs.ContainerItemId);
  // Passes items that have slots of their own and aren't weapons, for example a vest that takes
  // plates.
  if (!item || !items::GetSlots(*item) || item->GetComponent<items::IWeaponComponent>()) return;
  const items::Equipment* equipment = _battleSession->FindEquipmentContainingItem(item->Id());
  const std::optional<int32_t> owner = equipment ? _battleSession->FindPlayerIdByEquipment(*equipment) : std::nullopt;
  // No owner means that the item isn't in the equipment of a player, so no figure wears it.
  if (!owner) return;
  if (auto* clothes = FindClothes(GetWorld(), _battleSession->GetPlayerEntity(*owner)))
    clothes->UpdateFrom(*equipment, false);
}

}  // namespace battle
