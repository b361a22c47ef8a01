/*
 * Keeps a character's modifiers and overweight state in step with its equipment. Item events lead
 * through the two handlers to UpdateCharacterAttributesFromEquipment, which finds the player who
 * owns the equipment, and on to Update, which refills the modifier groups. Update then copies the
 * attributes into CharacterAttributesState and stamps them with the current tick, by which
 * CharacterAttributesApplySystem notices the change. Events arrive only after Start, and the
 * subscriptions last until the destructor.
 */
#include "battle/rules/attributes/CharacterAttributesFromEquipmentManager.h"

#include "battle/rules/attributes/CharacterAttributesUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/WeaponState.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "items/components/IRepairableComponent.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "meta/attributes/AttributeModificationsUtils.h"
#include "meta/attributes/LobbyAttributeManager.h"
#include "net/time/GameTime.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("CharacterAttributesFromEquipmentManager");

// The repository must be available by now, because its pointer is dereferenced here and kept as a
// reference.
CharacterAttributesFromEquipmentManager::CharacterAttributesFromEquipmentManager(BattleSession& battleSession,
                                                                                 core::EventManager& eventManager)
    : _overweightSettings(battleSession.GameplayConstantsData().OverweightSettings),
      _modifications(
          *battleSession.GetLoadableRepositoryManager().GetRepository<items::IAttributeModificationsDataRepository>()),
      _battleSession(battleSession),
      _eventManager(eventManager) {}

CharacterAttributesFromEquipmentManager::~CharacterAttributesFromEquipmentManager() {
  // The handlers capture this, so they have to be gone before the manager is. The key is the one
  // that Start passes with each subscription.
  _eventManager.UnsubscribeByKey(this);
}

void CharacterAttributesFromEquipmentManager::Start() {
  _eventManager.Subscribe<items::ContainerChangedEventArgs>([this](const auto& args) { OnContainerChanged(args); },
                                                            this);
  // The id of the item takes the place of a container's id. It is not the id of the equipment, so
  // only the weight is calculated again and the equipment's modifiers stay.
  _eventManager.Subscribe<items::ItemChangedEventArgs>(  // a stack that grows or shrinks where it lies
      [this](const auto& args) { OnContainerChanged(items::ContainerChangedEventArgs(args.ItemId)); }, this);
  _eventManager.Subscribe<items::ItemConditionChangedEventArgs>(
      [this](const auto& args) { OnItemConditionChanged(args); }, this);
}

void CharacterAttributesFromEquipmentManager::OnContainerChanged(const items::ContainerChangedEventArgs& eventArgs) {
  const core::UniqueId& containerId = eventArgs.ContainerItemId;
  // The id may belong to something inside an equipment, such as a bag, or to the equipment itself,
  // which the second lookup covers. Only in the second case does the flag below become true and
  // the equipment's modifiers are gathered again.
  const items::Equipment* equipment = _battleSession.FindEquipmentContainingItem(containerId);
  if (!equipment) equipment = _battleSession.FindEquipment(containerId);
  // Items in bags give no attributes, they only weigh.
  if (equipment) UpdateCharacterAttributesFromEquipment(*equipment, nullptr, equipment->Id() == containerId);
}

void CharacterAttributesFromEquipmentManager::OnItemConditionChanged(
    const items::ItemConditionChangedEventArgs& eventArgs) {
  const items::Item* item = _battleSession.ItemsManager().Find(eventArgs.ItemId);
  if (!item) return;  // it is used up
  const auto* repairable = item->GetComponent<items::IRepairableComponent>();
  if (!repairable) return kLog.Error("Can't find IRepairableComponent (ItemId={ItemId})", eventArgs.ItemId);
  // Wear alone changes nothing here; the modifiers are gathered again only once the item is
  // broken.
  if (!repairable->IsBroken()) return;
  if (const items::Equipment* equipment = _battleSession.FindEquipmentContainingItem(eventArgs.ItemId))
    UpdateCharacterAttributesFromEquipment(*equipment, item, true);
}

void CharacterAttributesFromEquipmentManager::UpdateCharacterAttributesFromEquipment(const items::Equipment& equipment,
                                                                                     const items::Item* changedItem,
                                                                                     bool isEquipmentChanged) {
  // Equipment that belongs to no player is left alone, and no event is published for it.
  const std::optional<int32_t> playerId = _battleSession.FindPlayerIdByEquipment(equipment);
  if (!playerId) return;
  Update(_battleSession.GetPlayerEntity(*playerId), equipment, changedItem, isEquipmentChanged);
  // Published after Update, so that listeners find the new values. It goes out even if Update
  // returned early or found nothing to change.
  _eventManager.Publish(meta::AttributesChangedEventArgs());
}

void CharacterAttributesFromEquipmentManager::Update(engine::Entity character, const items::Equipment& equipment,
                                                     const items::Item* changedItem, bool isEquipmentChanged) {
  engine::World& world = _battleSession.EntityManager();
  const auto* time = world.Single<net::GlobalGameTime>();
  const auto* holder = world.Get<CharacterAttributesHolder>(character);
  auto* overweightState = world.Get<CharacterOverweightState>(character);
  // Without the game time or either of these components there is nothing to update. The holder's
  // state and CharacterAttributesState are not checked below, so a character with a holder must
  // have both.
  if (!time || !holder || !overweightState) return;
  CharacterAttributes& attributes = *holder->Value;
  auto& holderState = *world.Get<CharacterAttributesHolderState>(character);
  const uint32_t tick = time->Time.Tick;

  // Comes before the overweight step, which reads the carrying limit from the attribute host.
  if (isEquipmentChanged) CharacterAttributesUtils::UpdateModificationsFromEquipment(equipment, attributes);
  // The active weapon has a modifier group of its own, which UpdateModificationsFromEquipment
  // doesn't touch. It is refilled only if the changed item is the one in use; a changed container
  // passes null and skips this.
  if (changedItem && changedItem->Id() == holderState.ActiveEquipmentId) {
    attributes.ActiveWeaponModifiers.clear();
    meta::AttributeModificationsUtils::GatherItemModificationSources(
        attributes.ActiveWeaponModifiers, *changedItem, items::AttributeModifierComponent::ActivationType::InUse);
    const auto* weapon = world.Get<WeaponLink>(character);
    if (auto* weaponType = weapon ? world.Get<WeaponTypeInfo>(weapon->Value) : nullptr) {
      // The new tick makes the weapon count as changed, although the character still holds the
      // same one.
      weaponType->ChangedTick = tick;
      kLog.Info("Updated weapon change tick to force attribute recalculation (ItemId={ItemId};Tick={Tick})",
                changedItem->Id(), tick);
    }
  }
  // Runs for every change, since moving an item within a bag's contents or losing part of a stack
  // can alter the weight. It also stores the new weight and limit, whatever it returns.
  const bool isOverweightChanged = CharacterAttributesUtils::UpdateModificationsFromOverweight(
      _overweightSettings, _modifications, equipment, attributes, *overweightState);
  // A change of weight that leaves the character below the first overweight level ends here, so
  // the attributes keep their old tick and aren't applied again.
  if (!isOverweightChanged && !isEquipmentChanged) return;
  auto& state = *world.Get<CharacterAttributesState>(character);
  state.UpdateFrom(attributes.AttributeHost);
  // Both ticks get the same value, so the holder and the copied state agree on when the attributes
  // last changed.
  state.AttributesChangedTick = holderState.UpdatedTick = tick;
}

}  // namespace battle
