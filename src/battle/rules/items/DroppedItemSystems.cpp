/*
 * Turns spawn requests into dropped item entities, links these to their items and ends their fall.
 * The request handler of a world consumes the request entity and fills in a copy of a template.
 * The spawn handler then finds entities that have a DroppedItem but no link, attaches the item and
 * tags the entity as changed, on clients usually after the server's answer. The update system
 * settles items that fall. AddDroppedItemTemplate has to come before the request handlers, which
 * require its singleton, and RegisterConfigVars before the first falling item.
 */
#include "battle/rules/items/DroppedItemSystems.h"

#include "battle/rules/items/DroppedItemBody.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/items/ItemMessages.h"
#include "battle/rules/items/ItemRuntimeConverter.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/scene/NetworkAuthoring.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/wire/IOperationSender.h"
#include "engine/entity/Transforms.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/DescriptiveComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/events/ItemEvents.h"
#include "net/time/GameTime.h"
#include "net/world/GhostCollectionHelper.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using items::ItemSpawnOptions;

namespace {

const engine::Logger kServerLog = engine::Logger::Get("DroppedItemRequestHandlerServerSystem");
const engine::Logger kClientLog = engine::Logger::Get("DroppedItemRequestHandlerClientSystem");

// RegisterConfigVars fills these three pointers, and all worlds of the process share them.
// DroppedItemUpdateSystem::OnUpdate reads through them without a null check, so registration has
// to come first.
core::ConfigVar* _idleVelocity;
core::ConfigVar* _checkIdleTimeout;
core::ConfigVar* _idleMinTime;

// Singleton: the template that dropped items are made from.
struct DroppedItemTemplate {
  Entity Value;
};

// Components that a spawn request may have besides DroppedItemSpawnRequest.
struct RequestParts {
  // Copies the components instead of keeping pointers, because both Handle methods destroy the
  // request entity before FillIn uses the parts.
  RequestParts(const engine::World& world, Entity request) {
    if (const auto* body = world.Get<DroppedItemDynamicBody>(request)) Body = *body;
    if (const auto* reuse = world.Get<DroppedItemReuseVisual>(request)) ReuseVisual = *reuse;
  }

  std::optional<DroppedItemDynamicBody> Body;
  std::optional<DroppedItemReuseVisual> ReuseVisual;
};

// Turns the entity into the dropped item that was requested.
void FillIn(engine::World& world, Entity entity, const DroppedItemSpawnRequest& request, const items::Item& item,
            ItemSpawnOptions spawnOptions, const RequestParts& parts) {
  // A body in the request marks a falling item. Its position is then taken as it is, and
  // InteractableOnClient starts as false; without a body the position may be searched for and is
  // trimmed, and the item can be used at once.
  DroppedItemUtils::CreateDroppedItem(
      world, entity, DroppedItem{item.Id(), item.TemplateId(), request.PersonalForPlayerId, spawnOptions},
      DroppedItemUtils::GetPosition(request, parts.Body.has_value(), world.Physics().Collisions()), request.Rotation,
      !parts.Body);
  if (parts.Body) world.Add(entity, *parts.Body);
  if (parts.ReuseVisual) world.Add(entity, *parts.ReuseVisual);
}

}  // namespace

// Prefers the prototype that the item names in its NetworkPrototypeComponent. Without that
// component, or when the collection has no such prototype, the shared template from
// AddDroppedItemTemplate serves, so that singleton must exist by then.
Entity FindDroppedItemTemplate(engine::World& world, const items::Item& item) {
  if (const auto* prototype = item.GetComponent<items::NetworkPrototypeComponent>()) {
    const engine::EntityQuery collections = world.NewQuery().All<GhostSpawner>();
    if (const Entity found = net::GhostCollectionHelper::GetPrototypeByNetworkPrototypeId(world, collections.First(),
                                                                                          prototype->PrototypeId()))
      return found;
  }
  return world.Single<DroppedItemTemplate>()->Value;
}

void RegisterDroppedItemLayouts(engine::LayoutRegistry& layouts) {
  layouts.Component<DroppedItem>("DroppedItem")
      .Field("Id", &DroppedItem::Id)
      .Field("TemplateId", &DroppedItem::TemplateId)
      .Field("PersonalForPlayerId", &DroppedItem::PersonalForPlayerId)
      .Field("SpawnOptions", &DroppedItem::SpawnOptions)
      .SendTo(engine::Copies::Interpolated)
      .Version(0x3bf9671f89ca43b8);
  layouts.Component<OverrideInteractionCollider>("OverrideInteractionCollider")
      .Field("Override", &OverrideInteractionCollider::Override)
      .Field("Center", &OverrideInteractionCollider::Center, engine::Factor(100))
      .Field("Size", &OverrideInteractionCollider::Size, engine::Factor(100))
      .Version(0x5852f2e5bb736bc8);
  layouts.Call<ItemDestroyedNotification>("ItemDestroyedNotification", engine::Direction::ToClient)
      .Fields(&ItemDestroyedNotification::ItemId);
}

// Builds the shared template once per world. Client worlds add a highlight to it; InitializeItem
// takes this and the InteractiveObject away again from items that can't be picked up. The
// singleton set at the end is what the two request handlers require.
void AddDroppedItemTemplate(engine::World& world) {
  const Entity itemTemplate = world.Create(engine::IsTemplate(), engine::Position(), engine::Rotation(), DroppedItem(),
                                           OverrideInteractionCollider(),
                                           InteractiveObject{.EasyInteraction = true, .InteractableOnClient = true},
                                           engine::ReplicaSettings{.name = "DroppedItem"});
  if (world.IsClient())
    world.Add(itemTemplate, HighlightedObject::Create(HighlightedObject::HighlightType::Available,
                                                      EffectHighlightType::Default, true, false, true));
  world.Net().GetReplicas().AddTemplate(itemTemplate);
  world.SetSingle(DroppedItemTemplate{itemTemplate});
}

// --- Servers

void DroppedItemRequestHandlerServerSystem::Describe(engine::TypeBuilder<DroppedItemRequestHandlerServerSystem>& t) {
  t.Base<engine::System>();
}
void DroppedItemRequestHandlerServerSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Server).Requires<DroppedItemTemplate>();
}

void DroppedItemRequestHandlerServerSystem::OnCreate() {
  _requests = NewQuery().All<DroppedItemSpawnRequest>();
  // Matches entities that have lost their DroppedItem but still carry the note with the item's id.
  // The note keeps the id readable after the item itself is gone.
  _gone = NewQuery().All<ItemDestroyedNotificationRequired>().None<DroppedItem>();
}

// Without a session nothing is consumed: requests and pending notes stay in the world and are
// handled in a later update.
void DroppedItemRequestHandlerServerSystem::OnUpdate() {
  const BattleSession* session = BattleSessionAccessPoint::Find(GetWorld());
  if (!session) return;
  Each(_requests, [&](Entity request) { Handle(request, *session); });
  TellWhatIsGone();
}

void DroppedItemRequestHandlerServerSystem::Handle(Entity requestEntity, const BattleSession& session) {
  engine::World& world = GetWorld();
  const DroppedItemSpawnRequest request = *world.Get<DroppedItemSpawnRequest>(requestEntity);
  const RequestParts parts(world, requestEntity);
  // The request goes before the checks below, so it is handled once whatever they decide. If it
  // stayed, an unknown item would log its error again in every update. The request and its parts
  // have been copied by now.
  world.Destroy(requestEntity);
  const items::Item* item = session.ItemsManager().Find(request.ItemId);
  if (!item) return kServerLog.Error("Can't find item with id {ItemId}", request.ItemId);
  // An item with UseEquipmentVisual may still be in its owner's equipment, where IsLoose would
  // refuse it, so the check is skipped for it.
  const bool staysOnOwner = HasAny(request.SpawnOptions, ItemSpawnOptions::UseEquipmentVisual);
  if (!staysOnOwner && !DroppedItemUtils::IsLoose(session, *item)) {
    // Another player was faster. Clients have to remove the item that they have spawned by themselves.
    if (HasAny(request.SpawnOptions, ItemSpawnOptions::PredictedPickupOnly))
      engine::Call(world, ItemDestroyedNotification{request.ItemId}, engine::ToAll());
    return;
  }

  const Entity itemTemplate = FindDroppedItemTemplate(world, *item);
  const Entity dropped = world.Net().GetReplicas().Instantiate(itemTemplate);
  if (HasAny(request.SpawnOptions, ItemSpawnOptions::SpawnOnClientSide)) world.Add(dropped, ItemGhostIrrelevant());
  // SpawnOnClientSide tells how to handle the request and isn't kept in the DroppedItem. For
  // example, SpawnOnClientSide with Personal leaves Personal alone in the component, while the
  // entity gets ItemGhostIrrelevant.
  const ItemSpawnOptions withoutClientSide = request.SpawnOptions & ~ItemSpawnOptions::SpawnOnClientSide;
  FillIn(world, dropped, request, *item, withoutClientSide, parts);
  // Leaves the note that TellWhatIsGone looks for, so that clients hear of the loss and can remove
  // the copy that they have spawned by themselves.
  if (HasAny(request.SpawnOptions, ItemSpawnOptions::PredictedPickupOnly))
    world.Add(dropped, ItemDestroyedNotificationRequired{item->Id()});
}

// Sends one notification for each lost item. The id is read before the note is removed, and the
// removal takes the entity out of the query, so the next update doesn't announce the same loss
// again.
void DroppedItemRequestHandlerServerSystem::TellWhatIsGone() {
  Each(_gone, [this](Entity entity) {
    const UniqueId itemId = GetWorld().Get<ItemDestroyedNotificationRequired>(entity)->ItemId;
    GetWorld().Remove<ItemDestroyedNotificationRequired>(entity);
    engine::Call(GetWorld(), ItemDestroyedNotification{itemId}, engine::ToAll());
  });
}

// --- Clients

void DroppedItemRequestHandlerClientSystem::Describe(engine::TypeBuilder<DroppedItemRequestHandlerClientSystem>& t) {
  t.Base<engine::System>();
}
void DroppedItemRequestHandlerClientSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").On(engine::WorldKind::Client).Requires<DroppedItemTemplate>();
}

void DroppedItemRequestHandlerClientSystem::OnCreate() {
  _requests = NewQuery().All<DroppedItemSpawnRequest>();
  // Matches items of other players that InitializeItem has hidden and whose DroppedItem has since
  // gone. HiddenDroppedItem holds its own copy of the id for this moment.
  _hiddenAndGone = NewQuery().All<HiddenDroppedItem>().None<DroppedItem>();
  _notifications = NewQuery().All<ItemDestroyedNotification, engine::ReceivedFrom>();
}

// Requests wait for a session, but removals go on without one. Requests come first, so that an
// item spawned in this update is still removed when its notification has arrived already.
void DroppedItemRequestHandlerClientSystem::OnUpdate() {
  engine::World& world = GetWorld();
  if (const BattleSession* session = BattleSessionAccessPoint::Find(world))
    Each(_requests, [&](Entity request) { Handle(request, *session); });
  Each(_hiddenAndGone, [&](Entity entity) {
    DestroyPredictedItemEntity(world.Get<HiddenDroppedItem>(entity)->ItemId);
    world.Remove<HiddenDroppedItem>(entity);
  });
  Each(_notifications, [&](Entity notification) {
    DestroyPredictedItemEntity(world.Get<ItemDestroyedNotification>(notification)->ItemId);
    world.Destroy(notification);
  });
}

void DroppedItemRequestHandlerClientSystem::Handle(Entity requestEntity, const BattleSession& session) {
  engine::World& world = GetWorld();
  const DroppedItemSpawnRequest request = *world.Get<DroppedItemSpawnRequest>(requestEntity);
  const RequestParts parts(world, requestEntity);
  world.Destroy(requestEntity);
  const items::Item* item = session.ItemsManager().Find(request.ItemId);
  if (!item) return kClientLog.Error("Can't find item for dropped item request (ItemId={ItemId})", request.ItemId);
  if (!HasAny(request.SpawnOptions, ItemSpawnOptions::SpawnOnClientSide)) return;  // the server's item will come

  // A second request for the same item replaces the first copy. Without this step the map entry
  // would be overwritten, and the older entity could no longer be found and destroyed by its id.
  DestroyPredictedItemEntity(item->Id());
  const Entity dropped = world.Net().GetReplicas().InstantiateLocal(world.Single<DroppedItemTemplate>()->Value);
  _predictedItems[item->Id()] = dropped;
  // Unlike the server, the client keeps the options whole, with SpawnOnClientSide among them. It
  // also copies the shared template directly and doesn't look for a prototype of the item's own.
  FillIn(world, dropped, request, *item, request.SpawnOptions, parts);
}

// An unknown id is normal here: the server notifies all clients, including those that have spawned
// no copy. Erasing the entry keeps a second notification from destroying the entity twice.
void DroppedItemRequestHandlerClientSystem::DestroyPredictedItemEntity(const UniqueId& itemId) {
  const auto predicted = _predictedItems.find(itemId);
  if (predicted == _predictedItems.end()) return;
  GetWorld().Destroy(predicted->second);
  _predictedItems.erase(predicted);
}

void DroppedItemRequestHandlerClientSystem::OnPlayerDespawned() {
  for (const auto& [itemId, entity] : _predictedItems) GetWorld().Destroy(entity);
  _predictedItems.clear();
}

// --- DroppedItemSpawnHandlerSystem

void DroppedItemSpawnHandlerSystem::Describe(engine::TypeBuilder<DroppedItemSpawnHandlerSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DroppedItemSpawnHandlerSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup").On(engine::WorldKind::Client, engine::WorldKind::Server).NeedsServices();
}

void DroppedItemSpawnHandlerSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_eventManager);
  // Injecting again with the same manager would otherwise double the handlers. The key is this
  // system, so OnDestroy can drop both subscriptions with one call.
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::ContainerChangedEventArgs>(
      [this](const items::ContainerChangedEventArgs& eventArgs) { OnPartsChanged(eventArgs.ContainerItemId); }, this);
  // Servers need just the container events. Clients also listen for item changes, because such an
  // event ends the wait of an item in _pendingItems.
  if (!GetWorld().IsClient()) return;
  engine::Logger::Get(GetWorld().Name() + ".DroppedItemSpawnHandlerSystem").Debug("Subscribe on ItemChangedEvents");
  _eventManager->Subscribe<items::ItemChangedEventArgs>(
      [this](const items::ItemChangedEventArgs& eventArgs) { OnItemChangedHandler(eventArgs.ItemId); }, this);
}

void DroppedItemSpawnHandlerSystem::OnCreate() {
  // InitializeItem ends by adding one of the three excluded components: a link, the hidden mark or
  // the error tag. That takes the entity out of this query, so each item is initialized once. An
  // errored item isn't tried again.
  _newItems = NewQuery().All<DroppedItem>().None<ItemLink, HiddenDroppedItem, ErroredDroppedItemTag>();
}

void DroppedItemSpawnHandlerSystem::OnDestroy() {
  // The manager is null if the system is destroyed before its injection. Otherwise the handlers
  // have to go, since they capture this system's pointer.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void DroppedItemSpawnHandlerSystem::OnUpdate() {
  if (BattleSession* session = BattleSessionAccessPoint::Find(GetWorld()))
    Each(_newItems, [&](Entity entity) { InitializeItem(entity, *session); });
}

void DroppedItemSpawnHandlerSystem::InitializeItem(Entity entity, BattleSession& session) {
  engine::World& world = GetWorld();
  const DroppedItem dropped = *world.Get<DroppedItem>(entity);
  // The entity is registered before the early returns, so hidden and errored items can be found by
  // their id as well.
  session.SceneObjectManager().SetItemEntity(dropped.Id, entity);
  // Other players' personal items get no item, no link and no request to the server here. With
  // PersonalForPlayerId 7 and local player 3, the client hides the entity; a server links it like
  // any other.
  if (world.IsClient() && HasAny(dropped.SpawnOptions, ItemSpawnOptions::Personal) &&
      dropped.PersonalForPlayerId != session.GetLocalPlayerId()) {
    world.Add(entity, HiddenDroppedItem{dropped.Id});
    return;
  }
  items::ItemPtr item;
  // Reuses an item that the manager already knows, so that one id doesn't lead to two objects. The
  // shared pointer ends up in ItemLink, which keeps the item alive as long as the link exists. It
  // is a lambda so that clients can run it inside ApplyState.
  const auto findOrCreate = [&] {
    items::Item* known = session.ItemsManager().Find(dropped.Id);
    item = known ? known->shared_from_this() : session.ItemsManager().Create(dropped.Id, dropped.TemplateId);
  };
  // The player may have just used the item up here, while another player has dropped it.
  world.IsClient() ? session.ApplyState(findOrCreate) : findOrCreate();
  if (!item) {
    world.Add(entity, ErroredDroppedItemTag());
    return;
  }
  world.Add(entity, ItemId{item->Id()});
  world.Add(entity, ItemLink{item});
  if (HasAny(dropped.SpawnOptions, ItemSpawnOptions::NonPickable)) {
    world.Remove<InteractiveObject>(entity);
    world.Remove<HighlightedObject>(entity);
  }
  ItemRuntimeConverter::ConvertItemComponents(world, entity, *item, session.ItemsManager());

  // The client's item may be out of date, so it asks the server first and holds the changed tag
  // back until the answer. The entry is stored before sending, so that the answer finds it.
  // Servers, and requests that skip the update, get the tag at once.
  if (world.IsClient() && !HasAny(dropped.SpawnOptions, ItemSpawnOptions::SkipItemUpdateRequestClient)) {
    _pendingItems[dropped.Id] = entity;
    session.ItemsOperationContext().OperationSender().Send(ItemUpdateRequest(dropped.Id), nullptr);
  } else {
    world.Add(entity, DroppedItemChangedTag());
  }
}

void DroppedItemSpawnHandlerSystem::OnItemChangedHandler(const UniqueId& itemId) {
  // Takes the entry out and keeps its entity in one step, so just the first change after the
  // request counts as the answer. The entity may have lost its DroppedItem in the meantime, hence
  // the check. The entry has to be gone before OnPartsChanged, which passes over pending items.
  const auto pending = _pendingItems.extract(itemId);
  if (pending && GetWorld().Has<DroppedItem>(pending.mapped())) {
    GetWorld().Add(pending.mapped(), DroppedItemChangedTag());
    ItemRuntimeConverter::UpdateEquipmentAccess(GetWorld(), pending.mapped(),
                                                *GetWorld().Get<ItemLink>(pending.mapped())->Item);
  }
  OnPartsChanged(itemId);
}

// Shows a change of modules on the dropped item that holds them, at any depth: a lying rifle shows the lens on its
// sight.
void DroppedItemSpawnHandlerSystem::OnPartsChanged(const UniqueId& itemId) {
  const BattleSession* session = BattleSessionAccessPoint::Find(GetWorld());
  const items::Item* item = session ? session->ItemsManager().Find(itemId) : nullptr;
  // Items without slots hold no modules, so their changes end here. For others the loop climbs to
  // the outermost item: a change on a sight leads to the rifle, whose entity is the one in the
  // world.
  if (!item || !items::GetSlots(*item)) return;
  while (item->HasParent()) item = item->Parent();
  const Entity entity = session->SceneObjectManager().FindItemEntity(item->Id());
  // A pending item isn't tagged yet: OnItemChangedHandler does that when the answer comes.
  const bool isPending = _pendingItems.contains(item->Id());
  if (GetWorld().Has<DroppedItem>(entity) && !isPending) GetWorld().Add(entity, DroppedItemChangedTag());
}

// --- Falling items

void DroppedItemUpdateSystem::Describe(engine::TypeBuilder<DroppedItemUpdateSystem>& t) {
  t.Base<engine::System>();
}
void DroppedItemUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup")
      .On(engine::WorldKind::Client, engine::WorldKind::Server)
      .Requires<net::GlobalGameTime>();
}

void DroppedItemUpdateSystem::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(
      _idleVelocity, {"physics.dropped_items_idle_velocity", "0.10", "Specifies idle velocity to stop dynamic body"});
  vars.RegisterConfigVar(_checkIdleTimeout,
                         {"physics.dropped_items_check_idle_timeout", "3.00",
                          "Specifies amount of second before starting check that physics body is resting"});
  vars.RegisterConfigVar(_idleMinTime,
                         {"physics.dropped_items_idle_min_time", "1.00", "How long physics body should stay in rest"});
}

void DroppedItemUpdateSystem::OnCreate() {
  // Requiring ItemLink keeps an item from settling before InitializeItem has linked it.
  _fallingItems = NewQuery().All<DroppedItem, DroppedItemDynamicBody, ItemLink, engine::Velocity>();
}

void DroppedItemUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const net::GameTime time = net::GlobalGameTimeProvider(world).GetGameTime();
  Each(_fallingItems, [&](Entity entity) {
    if (HasAny(world.Get<DroppedItem>(entity)->SpawnOptions, ItemSpawnOptions::UseRagdollRigidbodies)) return;
    auto& body = *world.Get<DroppedItemDynamicBody>(entity);
    // Zero means that the item hasn't been updated yet. The tick of its first update starts the
    // timeout below.
    if (body.FirstUpdateTick == 0) body.FirstUpdateTick = time.Tick;
    // Each update above the idle velocity restarts the rest period, so a short bounce delays the
    // end of the fall.
    if (engine::Length(world.Get<engine::Velocity>(entity)->linear) > _idleVelocity->FloatValue())
      body.BodyRestStartTick = time.Tick;
    // Both times must have passed. With the defaults of 3 and 1 seconds, an item that last moved
    // fast at 1.0 s settles at 3.0 s, and one that did so at 2.5 s settles at 3.5 s.
    const bool isStill = time.DurationSinceTick(body.FirstUpdateTick) >= _checkIdleTimeout->FloatValue() &&
                         time.DurationSinceTick(body.BodyRestStartTick) >= _idleMinTime->FloatValue();
    // An item below the map may keep its speed and so would not count as still; it is settled
    // without regard to the timers.
    if (isStill || CollisionCasts::IsBelowMap(world.Physics().Collisions(), world.Get<engine::Position>(entity)->value))
      DroppedItemBody::Settle(world, entity);
  });
}

}  // namespace battle
