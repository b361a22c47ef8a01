/*
 * Gives dropped items something to show or to measure, and from that their physical body. Tags
 * carry an item through the stages. A new item gets a request for a visual, a link to a shared
 * model, or the visual it had on its owner. DroppedItemChangedTag then leads to UpdateParts, which
 * waits for the visual or model and puts the parts on, and ItemVisualChangedTag leads to
 * CompleteVisual, which hands the shape to DroppedItemBody. A stage that isn't ready returns with
 * its tag unchanged, so the next update tries it again and nothing blocks.
 */
#include "battle/rules/items/DroppedItemVisualSystem.h"

#include "battle/rules/items/DroppedItemBody.h"
#include "battle/rules/items/DroppedItemSystems.h"
#include "battle/rules/items/ItemSpawnSource.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/InteractiveObjectShape.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/sound/TrackableSoundEventsPlayer.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "battle/stage/visuals/InteractiveObjectVisualController.h"
#include "battle/stage/visuals/ItemBakedVisualController.h"
#include "battle/stage/visuals/ItemVisualController.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "core/events/EventManager.h"
#include "engine/base/Random.h"
#include "engine/entity/CommandBuffer.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "net/time/GameTime.h"

namespace battle {

using engine::Entity;
using items::ItemSpawnOptions;
using DroppedItemChangedTag = DroppedItemSpawnHandlerSystem::DroppedItemChangedTag;

// One kind of visual in worlds that draw nothing: loaded once, to be measured.
struct DroppedItemModel {
  engine::AssetHandle<engine::Template> Asset;
  bool IsMeasured = false;
  std::optional<InteractiveObjectShape> Shape;  // empty when the asset is missing
  // Set when the visual has an ItemSpawnSourceController. Each item of this kind then needs a
  // visual of its own, as a measured shape isn't enough.
  bool HasNozzles = false;
};

namespace {

const engine::Logger kLog = engine::Logger::Get("DroppedItemVisualSystem");

// On items whose visual was requested, or that have none.
struct InitializedDroppedItemTag {};
// On items whose visual is still loading its parts.
struct ItemVisualChangedTag {};
// On items whose way of lying was chosen already, so that a later change of parts doesn't choose
// another.
struct LiesSomehow {};

// On items that only have a measured model, and no visual of their own.
struct ModelLink {
  // Points into the system's _models. Entries are never erased there and sit behind a unique_ptr,
  // so the pointer holds when the map grows.
  DroppedItemModel* Value = nullptr;
  std::string Address;
};

// Null also when the item has slots but all are empty: a bare weapon can share the measured shape
// of its kind.
const items::SlotItemsContainer* GetParts(const items::Item& item) {
  const items::SlotItemsContainer* slots = items::GetSlots(item);
  return slots && slots->ItemsCount() > 0 ? slots : nullptr;
}

// Shows the item in one of the ways in which it can lie, chosen at random.
void LieAnyhow(const engine::SceneObject& visual) {
  auto* baked = visual.Find<ItemBakedVisualController>();
  if (baked && baked->BakedCount() > 0) baked->Apply(engine::PresentationRandom::Int(0, baked->BakedCount()));
}

// Shows the item's VisualStateComponent. False when the item has no state, or the visual can't show it.
bool ShowVisualState(engine::World& world, const items::Item& item, const engine::SceneObject& visual) {
  const auto* state = item.GetComponent<items::VisualStateComponent>();
  auto* controller = visual.Find<InteractiveObjectVisualController>();
  if (!state || !controller) return false;
  const auto* time = world.Single<net::GlobalGameTime>();
  // Passes how long the state has lasted, so that a visual made late can catch up. Without a clock
  // in the world it starts from 0.
  controller->SetVisualStateId(state->CurrentStateId(), time ? time->Time.DurationSinceTick(state->TickStarted()) : 0);
  return true;
}

// Returns the weapon in the character's hands, or for other items the item's place on the figure. Null while the figure
// is being dressed.
engine::SceneObject* FindItemVisualInEquipment(const engine::World& world, Entity character,
                                               const items::Equipment& equipment, const core::UniqueId& itemId) {
  const engine::SceneObject* figure = FindCompanion(world, character);
  const auto* clothes = figure ? figure->Find<EquipmentVisualController>() : nullptr;
  const int32_t slotIndex = equipment.GetSlotIndexForItem(itemId);
  // Only worlds with a presentation wait for the clothes to load. Others take the anchor at once.
  if (!clothes || slotIndex == -1 || (world.HasPresentation() && !clothes->IsAssetsLoaded())) return nullptr;
  const items::EquipmentSlotType slot = equipment.GetSlotType(slotIndex);
  const auto* weapons = figure->Find<WeaponAttachController>();
  // Relies on the order of EquipmentSlotType: the weapon slots must stay together, from
  // PrimaryWeapon to MeleeWeapon.
  const bool isWeapon =
      slot >= items::EquipmentSlotType::PrimaryWeapon && slot <= items::EquipmentSlotType::MeleeWeapon;
  engine::SceneObject* inHands = isWeapon && weapons ? weapons->CurrentActiveWeapon() : nullptr;
  return inHands ? inHands : &clothes->GetAttachedVisualHighlightAnchorFromSlot(slot);
}

}  // namespace

// Defined here and not in the header, because _models holds unique_ptrs to DroppedItemModel, which
// is complete only in this file.
DroppedItemVisualSystem::DroppedItemVisualSystem() = default;
DroppedItemVisualSystem::~DroppedItemVisualSystem() = default;

void DroppedItemVisualSystem::Describe(engine::TypeBuilder<DroppedItemVisualSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void DroppedItemVisualSystem::Place(engine::SystemPlace& p) {
  p.In("InitializationGroup")
      .After("DroppedItemSpawnHandlerSystem")
      .On(engine::WorldKind::Client, engine::WorldKind::Server);
}

// The sound system is optional, so its users check for null. The event manager is fetched on
// clients alone and stays null on servers. Unsubscribing first keeps a second injection from
// subscribing the handler twice.
void DroppedItemVisualSystem::InjectFrom(engine::Scope& scope) {
  _soundSystem = scope.TryGet<ISoundSystem>();
  if (!GetWorld().IsClient()) return;
  scope.Get(_eventManager);
  _eventManager->UnsubscribeByKey(this);
  _eventManager->Subscribe<items::ItemVisualChangedEventArgs>(
      [this](const items::ItemVisualChangedEventArgs& eventArgs) { OnItemVisualChangedHandler(eventArgs.ItemId); },
      this);
}

void DroppedItemVisualSystem::OnCreate() {
  _newItems = NewQuery().All<DroppedItem, ItemLink>().None<InitializedDroppedItemTag>();
  // Requires InitializedDroppedItemTag, so a change waits until the item's visual was chosen.
  _changedItems = NewQuery().All<DroppedItem, ItemLink, InitializedDroppedItemTag, DroppedItemChangedTag>();
  _changedVisuals = NewQuery().All<DroppedItem, ItemLink, ItemVisualChangedTag>();
}

void DroppedItemVisualSystem::OnDestroy() {
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
  engine::Destroy(_measuringPlace.Get());
}

void DroppedItemVisualSystem::OnUpdate() {
  engine::World& world = GetWorld();
  Each(_newItems, [&](Entity entity) {
    if (TryInitializeDroppedItemVisual(entity)) world.Add(entity, InitializedDroppedItemTag());
  });
  Each(_changedItems, [this](Entity entity) { UpdateParts(entity); });
  Each(_changedVisuals, [this](Entity entity) { CompleteVisual(entity); });
}

// --- Choosing the visual

bool DroppedItemVisualSystem::TryInitializeDroppedItemVisual(Entity entity) {
  const engine::World& world = GetWorld();
  const DroppedItem& dropped = *world.Get<DroppedItem>(entity);
  const items::ItemPtr item = world.Get<ItemLink>(entity)->Item;
  auto* companions = GetWorld().Find<HybridCompanionSystem>();
  // No one would see a visual here, and nothing could make one.
  if (!companions && !world.HasPresentation()) return true;
  const auto* base = item->GetComponent<items::BaseComponent>();
  if (!base) {
    kLog.Error("Item doesn't have base component (itemId={ItemId};templateId={TemplateId})", dropped.Id,
               dropped.TemplateId);
    return true;
  }
  const auto has = [&](ItemSpawnOptions option) { return HasAny(dropped.SpawnOptions, option); };
  const auto copyType = has(ItemSpawnOptions::CopyTransformFromSceneObject)
                            ? TransformationCopyType::SceneObjectToEntity
                            : TransformationCopyType::EntityToSceneObject;
  const auto* reuse = world.Get<DroppedItemReuseVisual>(entity);
  const bool staysOnOwner = has(ItemSpawnOptions::UseEquipmentVisual);
  // The visual is taken from the equipment when there is nothing to reuse, or when the owner of
  // the reusable visual no longer exists. Otherwise the item goes on below and keeps its worn
  // look.
  if (staysOnOwner && !(reuse && world.Exists(reuse->VisualOwner)))
    return TryInitializeDroppedItemFromEquipmentVisual(entity, dropped.Id, copyType);

  // Chooses between the worn look and the dropped one. For example, an item with just
  // UseReusableVisual whose reusable visual can't be found gets DroppedVisualName.
  const bool looksAsBefore =
      staysOnOwner || has(ItemSpawnOptions::DontUseDroppedVisual) ||
      (has(ItemSpawnOptions::UseReusableVisual) && companions && companions->IsReusableVisualExists(dropped.Id));
  const std::string& address = looksAsBefore ? base->VisualName() : base->DroppedVisualName();
  if (address.empty()) return true;
  // Comes in addition to the request below. It names VisualName even when the request is for the
  // dropped look.
  if (reuse && world.HasPresentation())
    GetWorld().Add(entity, HybridCompanionReusable{base->VisualName(), dropped.Id, reuse->VisualOwner,
                                                   reuse->ForceUnlinkFromOwner});
  RequestVisual(entity, address, copyType);
  return true;
}

// With a presentation, the item asks for a visual of its own. Without one, it gets a link to the
// model of that address: ten items of one kind cause a single load. Items with an
// EquipmentComponent get neither there, so their body is made without a measured shape.
void DroppedItemVisualSystem::RequestVisual(Entity entity, const std::string& address,
                                            TransformationCopyType copyType) {
  if (GetWorld().HasPresentation()) {
    GetWorld().Add(entity, HybridCompanionAssetTemplate{copyType, address});
  } else if (!GetWorld().Get<ItemLink>(entity)->Item->HasComponent<items::EquipmentComponent>()) {
    std::unique_ptr<DroppedItemModel>& model = _models[address];
    if (!model) {
      model = std::make_unique<DroppedItemModel>();
      model->Asset = engine::Load<engine::Template>(address);
    }
    GetWorld().Add(entity, ModelLink{model.get(), address});
  }
}

// Links the existing scene object instead of making a new one. The item must still be in the
// equipment of a player when this runs, as the owner is found through it. A reusable visual comes
// first, then the item's place on the figure. False leaves the item untagged, so it is tried
// again, for instance while the figure is being dressed.
bool DroppedItemVisualSystem::TryInitializeDroppedItemFromEquipmentVisual(Entity entity, const core::UniqueId& itemId,
                                                                          TransformationCopyType copyType) {
  engine::World& world = GetWorld();
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  const items::Equipment* equipment = session ? session->FindEquipmentContainingItem(itemId) : nullptr;
  const std::optional<int32_t> playerId = equipment ? session->FindPlayerIdByEquipment(*equipment) : std::nullopt;
  if (!playerId) return false;
  const Entity owner = session->GetPlayerEntity(*playerId);
  auto* companions = world.Find<HybridCompanionSystem>();
  engine::SceneObject* visual = companions ? companions->FindReusableVisual(itemId) : nullptr;
  if (!visual) visual = FindItemVisualInEquipment(world, owner, *equipment, itemId);
  if (!visual) return false;
  const auto* reusable = world.Get<HybridCompanionReusable>(owner);
  LinkCompanion(entity, *visual, copyType, world);
  world.Add(entity, HybridCompanionUnsafeLink{visual, owner, reusable ? reusable->ReusableVisualId : core::UniqueId()});
  return true;
}

// --- Updating the visual

bool DroppedItemVisualSystem::TryMeasureModel(Entity entity) {
  engine::World& world = GetWorld();
  // A copy, because the component is removed below while its address is still needed.
  const ModelLink link = *world.Get<ModelLink>(entity);
  DroppedItemModel& model = *link.Value;
  if (!model.Asset.IsDone()) return false;
  // Marked before the attempt, so a missing asset is reported once for each address and not again
  // for each item. Its shape then stays empty.
  if (!std::exchange(model.IsMeasured, true)) {
    if (!_measuringPlace) {
      _measuringPlace = &engine::CreateObject("DroppedItemModels_" + world.Name());
      _measuringPlace->SetHeadless(true);
    }
    // Made in the default pose, so that the shape suits any item of this kind, wherever it lies.
    // The object is destroyed once it is measured.
    engine::SceneObject* visual = model.Asset.IsSucceeded() ? Instantiate(model.Asset.Result(), _measuringPlace.Get(),
                                                                          engine::Place(engine::Pose()))
                                                            : nullptr;
    if (visual) {
      model.Shape = InteractiveObjectShape::Of(*visual);
      model.HasNozzles = visual->FindBelow<ItemSpawnSourceController>() != nullptr;
      engine::Destroy(visual);
    } else {
      kLog.Error("Can't load the visual of a dropped item (AssetAddress={AssetAddress})", link.Address);
    }
  }
  // Asked again at each change while the item has its link. An item that gets its first part later
  // moves from the shared model to its own visual then.
  if (!model.HasNozzles && !GetParts(*world.Get<ItemLink>(entity)->Item)) return true;
  world.Remove<ModelLink>(entity);
  world.Add(entity, HybridCompanionAssetTemplate{TransformationCopyType::EntityToSceneObject, link.Address});
  // The new request has only just been made, so UpdateParts has to wait for the companion.
  return false;
}

void DroppedItemVisualSystem::UpdateParts(Entity entity) {
  engine::World& world = GetWorld();
  if (world.Has<ModelLink>(entity) && !TryMeasureModel(entity)) return;
  const bool isRequested = world.Has<HybridCompanionAssetTemplate>(entity) && world.Find<HybridCompanionSystem>();
  // A failed visual ends the wait as a linked one does. Otherwise the item would never get a body.
  if (isRequested && !world.Has<HybridCompanionLink>(entity) && !world.Has<HybridCompanionFailedTag>(entity)) return;
  // Removed only after the waits above, since this tag is what brings the item back here.
  world.Remove<DroppedItemChangedTag>(entity);
  world.Add(entity, ItemVisualChangedTag());
  if (world.IsClient()) world.Add(entity, HighlightExclude());
  const engine::SceneObject* visual = FindCompanion(world, entity);
  // Uses the slots even when they are empty, so that parts which were taken off leave the visual
  // too.
  const items::SlotItemsContainer* slots = items::GetSlots(*world.Get<ItemLink>(entity)->Item);
  if (auto* parts = visual && slots ? visual->FindBelow<ItemVisualController>() : nullptr)
    parts->UpdateFrom(*slots, false, true);
}

// Finishes the item once its parts are loaded. On clients it also ends the HighlightExclude that
// UpdateParts added, except for items with a DroppedItemDynamicBody.
void DroppedItemVisualSystem::CompleteVisual(Entity entity) {
  engine::World& world = GetWorld();
  engine::SceneObject* visual = FindCompanion(world, entity);
  if (visual && !visual->IsActiveInHierarchy()) return;  // the player seems to have taken the item just now
  auto* parts = visual ? visual->FindBelow<ItemVisualController>() : nullptr;
  if (parts && !parts->CheckAssetsLoaded()) return;
  // Both waits are over: what follows runs once for each change.
  world.Remove<ItemVisualChangedTag>(entity);

  if (parts) {
    parts->SetAnimatorEnabled(false, false);
    parts->SetRenderersVisible(world.HasPresentation(), true);
  }
  // Items with only a model use its measured shape. Null stands for no shape: no model, or one
  // that couldn't be loaded.
  if (!visual) {
    const auto* link = world.Get<ModelLink>(entity);
    DroppedItemBody::UpdateItemPhysics(world, entity, link && link->Value->Shape ? &*link->Value->Shape : nullptr);
    return;
  }
  if (!world.Has<LiesSomehow>(entity)) {
    world.Add(entity, LiesSomehow());
    LieAnyhow(*visual);
  }
  auto* sounds = visual->FindBelow<TrackableSoundEventsPlayer>();
  if (sounds && _soundSystem) sounds->SetSoundSystem(*_soundSystem);
  const items::ItemPtr item = world.Get<ItemLink>(entity)->Item;
  // The result doesn't matter here, as an item may well have no state.
  ShowVisualState(world, *item, *visual);
  auto* highlight = world.Get<HighlightedObject>(entity);
  if (const auto own = highlight ? HighlightUtils::TryGetHighlightedObject(*item) : std::nullopt) *highlight = *own;
  // Measured after the way of lying and the state were applied, so that the body fits what is
  // shown.
  const InteractiveObjectShape shape = InteractiveObjectShape::Of(*visual);
  DroppedItemBody::UpdateItemPhysics(world, entity, &shape);
  // Only after this tick, so that the outline is drawn anew, around new parts, too.
  if (!world.Has<DroppedItemDynamicBody>(entity))
    world.Commands(engine::Point::EndSimulation).Remove<HighlightExclude>(entity);
}

// Called for any item with a visual, not only for dropped ones.
void DroppedItemVisualSystem::OnItemVisualChangedHandler(const core::UniqueId& itemId) {
  engine::World& world = GetWorld();
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  const Entity entity = session ? session->SceneObjectManager().FindItemEntity(itemId) : Entity();
  const auto* link = world.Get<ItemLink>(entity);
  const engine::SceneObject* visual = FindCompanion(world, entity);
  if (!link || !link->Item || !visual || ShowVisualState(world, *link->Item, *visual)) return;
  kLog.Error(
      "Can't set change visual state of item due of missing component "
      "(ItemId={ItemId};ItemTemplateId={ItemTemplateId};VisualName={VisualName})",
      itemId, link->Item->TemplateId(), visual->Name());
}

}  // namespace battle
