/*
 * Turns the interactions that players begin on item entities into searches and uses. On clients,
 * inspect actions and inspect events meet in one method, which marks the item as the character's
 * interactable and then shows the screen, begins the search or requests the changes. On servers,
 * each update handles inspect and dissect actions, then single presses, then the start of holds,
 * and last the completed holds. Presses and completed holds meet in Use, which checks, takes the
 * item to place, runs the result, counts and publishes, in that order.
 */
#include "battle/rules/items/ItemInteractionSystems.h"

#include "battle/rules/items/ItemInteractions.h"
#include "battle/rules/items/ItemMessages.h"
#include "battle/rules/modes/GameModeManager.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/ActiveObjectSystems.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractionUtils.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "core/events/EventManager.h"
#include "core/wire/OperationProcessor.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/events/InspectItemContainerEventArgs.h"
#include "items/events/ItemEvents.h"
#include "items/interactions/InteractionComponents.h"
#include "items/operations/moving/InspectItemsContainerOperations.h"
#include "items/operations/processing/ItemUsedOperation.h"
#include "meta/session/SessionEvents.h"
#include "net/world/SystemGroups.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using items::Item;

namespace {

const engine::Logger kClientLog = engine::Logger::Get("ItemInteractionClientSystem");
const engine::Logger kServerLog = engine::Logger::Get("ItemInteractionServerSystem");

// Does nothing for a character without CharacterPredictedState, so callers needn't check the
// entity for it first.
void SetInteractable(engine::World& world, Entity character, const UniqueId& itemId) {
  if (auto* state = world.Get<CharacterPredictedState>(character)) state->InteractableId = itemId;
}

}  // namespace

// --- Clients

void ItemInteractionClientSystem::Describe(engine::TypeBuilder<ItemInteractionClientSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void ItemInteractionClientSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Client).NeedsServices();
}
void ItemInteractionClientSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _operationProcessor, _eventManager);
  _inGameUiController = scope.TryGet<IInGameUiController>();
  // Drops the subscriptions made under this key before adding them again, so a second injection
  // doesn't make each event run its handler twice.
  _eventManager->UnsubscribeByKey(this);
  // The second way into the search, for cases where no Interaction on the item's entity asks for
  // it. The event names a player, so the player's character has to be looked up.
  _eventManager->Subscribe<items::InspectItemContainerEventArgs>(
      [this](const items::InspectItemContainerEventArgs& eventArgs) {
        StartInspectItemContainerOperation(eventArgs.ItemId, _battleSession->GetPlayerEntity(eventArgs.PlayerId));
      },
      this);
  _eventManager->Subscribe<items::ItemChangedEventArgs>(
      [this](const items::ItemChangedEventArgs& eventArgs) { OnItemChanged(eventArgs.ItemId); }, this);
}

void ItemInteractionClientSystem::OnCreate() {
  _inspected = NewQuery().All<ItemId, Interaction, Inspectable>();
}
void ItemInteractionClientSystem::OnDestroy() {
  // The event manager is null if the system is destroyed before anything was injected.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}
void ItemInteractionClientSystem::OnUpdate() {
  const engine::World& world = GetWorld();
  Each(_inspected, [&](Entity entity) {
    const Interaction& interaction = *world.Get<Interaction>(entity);
    if (interaction.Action == InteractionAction::kInspect)
      StartInspectItemContainerOperation(world.Get<ItemId>(entity)->Value, interaction.CharacterEntity);
  });
}

// Takes the id of the item, which for a body differs from the id of the container to search. Ends
// in one of three ways: a refusal, a request for changes, or a search begun by the screen or by
// this method.
void ItemInteractionClientSystem::StartInspectItemContainerOperation(const UniqueId& itemId, Entity character) {
  Item* item = _battleSession->ItemsManager().Find(itemId);
  // Also called from the operation's callback, possibly after this method has returned. The
  // character is therefore captured by value, and its existence is checked at the time of the
  // refusal.
  const auto refuse = [&world = GetWorld(), character] {
    if (world.Exists(character)) world.Add(character, SearchRefusedTag());
  };
  if (!item) {
    kClientLog.Error("Can't find inspectable item (ItemId={ItemId})", itemId);
    return refuse();
  }
  // Gets the item's own id even for a body; only the operations below use the equipment's id.
  SetInteractable(GetWorld(), character, itemId);
  // Searching a body means searching its equipment.
  const auto* body = dynamic_cast<const items::EquipmentContainerAdapter*>(item->Container());
  const UniqueId containerId = body ? body->Equipment().Id() : itemId;
  // A container inspected before needs only its changes, with or without a screen. One that is new
  // to the player is searched from here only if there is no screen, since the screen begins the
  // search itself and a second one would run beside it.
  if (item->IsContainer() && item->Container()->IsInspected()) {
    _operationProcessor->Send(RefreshItemsContainerRequest(containerId), nullptr);
  } else if (!_inGameUiController) {
    _battleSession->ItemsOperationProcessor().Execute(
        std::make_shared<items::InspectItemsContainerContinuousOperation>(containerId), [refuse](const auto& result) {
          if (!result.Success) refuse();
        });
  }
  if (_inGameUiController) _inGameUiController->ShowLootingView(*item, true);
}

void ItemInteractionClientSystem::OnItemChanged(const UniqueId& itemId) {
  const Entity entity = _battleSession->SceneObjectManager().FindItemEntity(itemId);
  const Item* item = _battleSession->ItemsManager().Find(itemId);
  // The item may be unknown here, or its entity may not be a dropped item; then there is nothing
  // to refresh.
  if (item && GetWorld().Has<DroppedItem>(entity)) ItemInteractions::Update(GetWorld(), entity, *item);
}

// --- Servers

void ItemInteractionServerSystem::Describe(engine::TypeBuilder<ItemInteractionServerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void ItemInteractionServerSystem::Place(engine::SystemPlace& p) {
  p.In("InteractionSystemGroup").On(engine::WorldKind::Server).NeedsServices();
}
void ItemInteractionServerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _eventManager);
}

void ItemInteractionServerSystem::OnCreate() {
  _searchedOrDissected = NewQuery().All<ItemId, Interaction>().Any<Inspectable, Dissectable>();
  // Leaving out ContinuouslyInteractive keeps this query and _held apart. Without it, an item that
  // has to be held would be used at the first press.
  _used = NewQuery().All<Interaction, ItemLink, InteractiveObject>().None<ContinuouslyInteractive>();
  // The list of holds is part of the condition, so a held item matches only after
  // ItemInteractions::Update has added that list on the server.
  _held = NewQuery()
              .All<InteractiveObject, ContinuouslyInteractive, Interaction, DroppedItem, ItemLink>()
              .All<engine::DynamicList<ContinuouslyInteractionState>>();
  _performedEvents = NewQuery().All<ContinuouslyInteractionPerformedEvent>();
}

void ItemInteractionServerSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_searchedOrDissected, [&](Entity entity) { HandleAction(entity); });
  Each(_used, [&](Entity entity) {
    const Interaction interaction = *world.Get<Interaction>(entity);
    // The use is countable when the item has a maximum: InteractionsMaxCount 3 gives true, 0 gives
    // false and leaves the count alone.
    if (interaction.Action == InteractionAction::kMain)
      Use(entity, interaction.PlayerId, world.Get<InteractiveObject>(entity)->InteractionsMaxCount > 0);
  });
  Each(_held, [&](Entity entity) {
    const Interaction& interaction = *world.Get<Interaction>(entity);
    // The first of two checks for a held item. It keeps a hold from starting in vain, but takes
    // nothing; Use checks again when the hold is complete.
    if (interaction.Action != InteractionAction::kMain || !IsInteractionPossible(entity, interaction.PlayerId)) return;
    ContinuouslyInteractionUpdateSystem::StartInteraction(
        world, Commands(), entity, world.Get<InteractiveObject>(entity)->InteractionsMaxCount > 0);
  });
  Each(_performedEvents, [&](Entity event) {
    Commands().Destroy(event);  // every system that handles these events destroys them
    const auto performed = *world.Get<ContinuouslyInteractionPerformedEvent>(event);
    // The object may have changed since the hold began. Use reads both components without a null
    // check, so they have to be present here.
    if (world.Has<ItemLink>(performed.ObjectEntity) && world.Has<InteractiveObject>(performed.ObjectEntity))
      Use(performed.ObjectEntity, performed.PlayerId, performed.CountableInteraction);
  });
}

// Also sees entities whose action is the main one, since the query looks only at components; those
// are left to the other queries. If the item is unknown, the character's action is set back to
// None, so that it doesn't stay in a search that can't begin.
void ItemInteractionServerSystem::HandleAction(Entity entity) {
  engine::World& world = GetWorld();
  const Interaction interaction = *world.Get<Interaction>(entity);
  const UniqueId itemId = world.Get<ItemId>(entity)->Value;
  if (interaction.Action != InteractionAction::kInspect && interaction.Action != InteractionAction::kDissect) return;
  if (_battleSession->ItemsManager().Find(itemId)) return SetInteractable(world, interaction.CharacterEntity, itemId);
  kServerLog.Error("Can't find inspectable item (ItemId={ItemId})", itemId);
  if (auto* state = world.Get<CharacterState>(interaction.CharacterEntity))
    state->SetAction(CharacterBase::Action::None, interaction.Tick, 0);
}

// --- Using an item

// Returns the item that the player would place; null without a match. Bots need the item, too, but keep it.
static Item* FindItemToPlace(const items::PlaceItemInteractionComponent& place, const items::Equipment* equipment) {
  if (!place.RequiredItem()) {
    kServerLog.Error("Required item to place is undefined");
    return nullptr;
  }
  // A player without equipment ends up with null and the same error as one who lacks the item.
  Item* item = equipment ? InteractionUtils::FindRequiredItem(*equipment, *place.RequiredItem(),
                                                              place.IgnoreCarryingItems(), place.AllowEquippedItems())
                         : nullptr;
  if (!item) kServerLog.Error("Required item to place is missing in equipment");
  return item;
}

// Changes nothing, so it can run both before a hold and at its end. Needs ItemLink and
// InteractiveObject on the entity. An item dropped by the player during the hold makes the second
// check fail.
bool ItemInteractionServerSystem::IsInteractionPossible(Entity entity, int32_t playerId) const {
  const engine::World& world = GetWorld();
  const Item* item = world.Get<ItemLink>(entity)->Item.get();
  if (!item || world.Get<InteractiveObject>(entity)->IsDisabled) return false;
  const auto* processOwner = item->GetComponent<items::ProcessOwnerComponent>();
  // While a process of the item is under way, further uses are refused, so its result can't be
  // started a second time.
  if (processOwner && processOwner->Process) return false;
  const items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  if (world.Has<InteractionRequiresItemTag>(entity)) {
    const auto* interactable = item->GetComponent<items::InteractableComponent>();
    if (!interactable || interactable->RequiredItems().empty() || !equipment ||
        !InteractionUtils::ContainsAllRequiredItems(*equipment, *interactable))
      return false;
  }
  const auto* place = item->GetComponent<items::PlaceItemInteractionComponent>();
  return !place || FindItemToPlace(*place, equipment);
}

void ItemInteractionServerSystem::Use(Entity entity, int32_t playerId, bool isCountable) {
  if (!IsInteractionPossible(entity, playerId)) return;
  // Copies the pointer instead of referring to the component, because the steps below run
  // operations and may add components to this entity.
  const items::ItemPtr item = GetWorld().Get<ItemLink>(entity)->Item;
  // Comes before the result and the count: if the item to place can't be taken, the use ends here
  // with neither.
  if (!TryPlaceItemIfRequired(*item, playerId)) return;
  // Runs before the count goes up, so the result's operation is created while the item still has
  // its old count.
  const bool hasResult = OnItemInteractionComplete(*item, playerId);
  if (isCountable) IncreaseInteractionCount(entity, *item);
  // A counted use is announced even without a result, because the count alone has changed the
  // item. With neither, only the interaction event below is published.
  if (hasResult || isCountable) {
    _eventManager->Publish(items::SendItemUpdateMessageEventArgs(item->Id(), {}, false));
    items::ItemChangedEventArgs changed;
    changed.ItemId = item->Id();
    _eventManager->Publish(changed);
  }
  _eventManager->Publish(meta::InteractWithItemEventArgs(playerId, item->Id()));
}

// True means that the use may go on: there was nothing to place, the player is a bot, or the
// operation on the placed item succeeded.
bool ItemInteractionServerSystem::TryPlaceItemIfRequired(const Item& item, int32_t playerId) const {
  const auto* place = item.GetComponent<items::PlaceItemInteractionComponent>();
  if (!place || _battleSession->IsBotPlayer(playerId)) return true;
  const Item* placed = FindItemToPlace(*place, _battleSession->GetPlayerEquipment(playerId));
  return placed &&
         _battleSession->ItemsOperationProcessor().Execute(std::make_shared<items::ItemUsedOperation>(placed->Id()), {},
                                                           _battleSession->GetPlayerConnectionId(playerId));
}

// Also returns false, after logging, when the item's setup is incomplete, and false when the
// process doesn't start.
bool ItemInteractionServerSystem::OnItemInteractionComplete(Item& item, int32_t playerId) const {
  const auto* component = item.GetComponent<items::InteractionResultComponent>();
  if (!component) return false;
  const auto fail = [&item](std::string_view message) {
    kServerLog.Error(message, item.Id(), item.TemplateId());
    return false;
  };
  if (!component->ProcessResult())
    return fail("Process result is not defined for item (ItemId={ItemId};ItemtemplateId={ItemtemplateId})");
  const items::ItemOperationPtr operation =
      component->ProcessResult()->CreateItemOperation(_battleSession->ItemsOperationContext(), playerId, &item);
  if (!operation)
    return fail("Process result operation not found for item (ItemId={ItemId};ItemtemplateId={ItemtemplateId})");
  if (!component->UseWithProcess()) {
    _battleSession->ItemsOperationProcessor().Execute(operation);
    return true;
  }

  auto* processOwner = item.GetComponent<items::ProcessOwnerComponent>();
  if (!processOwner)
    return fail("ProcessOwnerComponent is missing for item (ItemId={ItemId};ItemtemplateId={ItemtemplateId})");
  const items::IProcessDescription* description = processOwner->GetProcessDescription(0);
  if (!description)
    return fail(
        "ProcessDescription is missing for item (ItemId={ItemId};ItemTemplateId={ItemtemplateId};ProcessIndex=0)");
  // The operation is created before the process starts and handed to it together with the
  // duration. A base duration of 5 gives {0, 5, 5, operation}.
  const auto duration = static_cast<float>(description->BaseDuration());
  return processOwner->TryStartProcess({0, duration, duration, operation});
}

void ItemInteractionServerSystem::IncreaseInteractionCount(Entity entity, Item& item) {
  auto* interactable = item.GetComponent<items::InteractableComponent>();
  if (!interactable) return;
  // The count lives in the item's component; Update then copies it to the entity. If the item
  // allows no more uses after this one, Update disables the object and the next Use is refused.
  interactable->IncreaseInteractionsCount();
  ItemInteractions::Update(GetWorld(), entity, item);
}

}  // namespace battle
