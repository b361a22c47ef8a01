/*
 * Turns a character that has died into a body, on the server and on clients. Handle runs for each
 * new dead character: it stops control, shows the figure as dead, and depending on the settings
 * leaves the body as an item to loot. The weapon in hand is dropped by a client in the same
 * update, but by the server only later, in UpdateHeldWeapons, which looks for HoldsWeaponTag.
 * HandledTag ends the first stage and admits the body to the check that opens it for looting.
 * Apart from this, CharacterDeathUpdateSystem keeps the dead on clients at their place of death.
 */
#include "battle/rules/death/CharacterDeathSystems.h"

#include <algorithm>

#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/character/CharacterDeadVisualRepresentation.h"
#include "battle/rules/character/CharacterIKController.h"
#include "battle/rules/character/DeadBodies.h"
#include "battle/rules/damage/DamageImpactUpdateSystem.h"
#include "battle/rules/damage/DeathCleanUp.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/weapons/ActiveEquipment.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/zones/DamageZones.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/effects/SoundFxController.h"
#include "battle/stage/effects/VisualFxController.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/scene/SceneObjectExtensions.h"
#include "battle/stage/visuals/WeaponAttachController.h"
#include "battle/stage/visuals/WeaponVisual.h"
#include "engine/entity/LinkedEntities.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/components/BodyComponents.h"
#include "items/components/RepairComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {

using engine::Entity;

namespace {

const engine::Logger kLog = engine::Logger::Get("CharacterDeathHandleSystem");

// On the server, marks dead characters that haven't dropped their weapon yet.
struct HoldsWeaponTag {};

// Returns the velocity of the dropped weapon: one metre a second, in the direction of the hit nearest to the weapon.
engine::Vec3 GetPushOnWeapon(const engine::World& world, Entity character, engine::Vec3 weapon) {
  const auto* impacts = world.Get<PhysicsImpacts>(character);
  if (!impacts || impacts->IsEmpty()) return {};
  // The list isn't empty here, so there is a nearest hit to read. Only the direction of its
  // impulse counts: (0, 0, 40) gives (0, 0, 1).
  const PhysicsImpactData* nearest = std::ranges::min_element(*impacts, {}, [&](const PhysicsImpactData& impact) {
    return engine::LengthSquared(impact.HitPosition - weapon);
  });
  return engine::NormalizeOrZero(nearest->ImpactImpulse);
}

// Shows the figure as dead, and ends its grip, sounds and effects.
void LetGo(const engine::SceneObject& figure) {
  // A figure may lack any of these parts, so each is looked up and skipped by itself.
  if (const auto* looks = figure.Find<CharacterDeadVisualRepresentation>()) looks->SetIsDeadState(true);
  if (auto* hands = figure.Find<CharacterIKController>()) hands->Disable();
  if (auto* sounds = figure.Find<SoundFxController>()) sounds->StopOnDeath();
  if (auto* effects = figure.Find<VisualFxController>()) effects->StopOnDeath();
}

// Detaches the weapon from the character's figures without moving it, and resets its sight.
void DetachWeapon(const engine::World& world, Entity character, engine::SceneObject& weapon) {
  if (auto* visual = weapon.Find<WeaponVisual>()) {
    visual->SetGripMode(WeaponGripMode::Normal);
    visual->EnableSightVisualChange = false;
  }
  // Both the body and the first-person figure are asked, as either may have a controller that
  // holds the weapon.
  for (const Entity shown : {character, world.Get<CharacterBase>(character)->FirstPersonVisual}) {
    auto* controller = WeaponUtils::FindAttachController(world, shown);
    if (!controller) continue;
    controller->RemoveWeapon(weapon);
    // If the object is still in the figure's hierarchy after RemoveWeapon, it would go on moving
    // with the figure.
    if (weapon.IsBelow(controller->Object())) weapon.SetParent(controller->Parent());
  }
}

}  // namespace

void CharacterDeathHandleSystem::Describe(engine::TypeBuilder<CharacterDeathHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterDeathHandleSystem::Place(engine::SystemPlace& p) {
  // Equipment synchronization comes after this system and so finds the equipment version that
  // Handle has raised.
  p.In("AfterPredictionSystemGroup").After("CharacterRagdollSystemGroup").Before("EquipmentSynchronizationSystem");
  p.On(engine::WorldKind::Client, engine::WorldKind::Server).NeedsServices().Requires<net::GlobalGameTime>();
}

void CharacterDeathHandleSystem::InjectFrom(engine::Scope& scope) {
  scope.Get(_battleSession, _configuration);
  // Keeps a pointer and no copy, so the repository's data has to stay alive as long as the system
  // runs.
  _interactionSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().InteractionSettings;
}

void CharacterDeathHandleSystem::OnCreate() {
  // HandledTag takes a character out of this query, so that it is handled once.
  _dead = NewQuery().All<IsDeadState, IsDeadTag, CharacterSettings, net::PlayerId, ItemLink>().None<HandledTag>();
  _holding = NewQuery().All<IsDeadState, HoldsWeaponTag, net::PlayerId>();
  // Bodies that already are interactive objects are left out, which saves checking them again each
  // tick.
  _bodies = NewQuery().All<IsDeadState, HandledTag, CharacterSettings>().None<InteractiveObject>();
}

void CharacterDeathHandleSystem::OnUpdate() {
  Each(_dead, [this](Entity character) { Handle(character); });
  UpdateHeldWeapons();
  if (_configuration->IsDeadCharacterLootingEnabled) UpdateBodyLootingEnable();
}

void CharacterDeathHandleSystem::Handle(Entity character) {
  engine::World& world = GetWorld();
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  Commands().Add(character, HandledTag());
  Commands().Remove<engine::InPhysics>(character);  // others can walk through the body
  if (world.Has<CharacterStateControl>(character)) StopControl(world, character);
  // Otherwise the weapon would keep the last action asked of it in life.
  if (auto* control = world.Get<WeaponControl>(world.Get<WeaponLink>(character)->Value))
    control->DesiredAction = WeaponControl::Action::None;
  if (const engine::SceneObject* figure = FindCompanion(world, character)) LetGo(*figure);
  _battleSession->SetPlayerIsDead(playerId, true);
  // The body is left for looting only if its settings ask for the optimized state and the session
  // allows looting.
  if (world.Get<CharacterSettings>(character)->Value.OptimizeDeadBodyState) {
    Commands().Add(character, OptimizeDeadBodyTag());
    if (_configuration->IsDeadCharacterLootingEnabled) LeaveBodyBehind(character);
  }
  // Characters that were dead already when they spawned drop no weapon here; the rest of the work
  // is done for them too.
  const bool wasSeenAlive = !world.Get<IsDeadState>(character)->IsSpawnedDead;
  if (wasSeenAlive && world.IsServer()) Commands().Add(character, HoldsWeaponTag());
  if (wasSeenAlive && world.IsClient()) DropEquippedWeaponOnDeath(character, playerId);
  items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  // What follows changes the player's items and equipment, so clients stop here.
  if (!equipment || !world.IsServer()) return;
  RestoreBodyPartsCharacteristics(character);
  DropArmorItemsOnDeath(character, playerId, *equipment);
  equipment->ReworkMeUpdateEquipmentVersion();  // makes the server send the body's equipment to other players
}

// Gives the body parts their default maximum health, without the character's attributes. Keeps the part of health that
// is left.
void CharacterDeathHandleSystem::RestoreBodyPartsCharacteristics(Entity character) const {
  auto* parts = GetWorld().Get<BodyPartsList>(character);
  if (!parts) return;
  for (BodyPart& part : *parts) {
    items::Item* item = _battleSession->ItemsManager().Find(part.ItemId);
    const auto* component = item ? item->GetComponent<items::BodyPartComponent>() : nullptr;
    if (!component) continue;
    // The ratio is taken before SetHealth replaces both values: 30 of 120 with a default of 100
    // becomes 25. The check avoids dividing by 0.
    const float ratio = part.State.MaxHealth > 0 ? part.State.Health / part.State.MaxHealth : 0;
    part.State.SetHealth(ratio * component->MaxHealthDefault(), component->MaxHealthDefault());
    if (part.IsDismembered()) item->SetBroken(true);
  }
}

void CharacterDeathHandleSystem::UpdateHeldWeapons() {
  constexpr float kTimeForClients = 0.5f;  // seconds
  engine::World& world = GetWorld();
  const net::GameTime& time = world.Single<net::GlobalGameTime>()->Time;
  Each(_holding, [&](Entity character) {
    // With 20 ticks a second, a death at tick 100 drops the weapon at about tick 110.
    if (time.DurationSinceTick(world.Get<IsDeadState>(character)->Tick) < kTimeForClients) return;
    // Removed first, because the drop can return early, for example with empty hands, and would be
    // tried again each tick if the tag stayed.
    world.Remove<HoldsWeaponTag>(character);
    DropEquippedWeaponOnDeath(character, world.Get<net::PlayerId>(character)->Value);
  });
}

void CharacterDeathHandleSystem::DropEquippedWeaponOnDeath(Entity character, int32_t playerId) {
  using Options = items::ItemSpawnOptions;
  engine::World& world = GetWorld();
  const core::UniqueId inHands = world.Get<CharacterState>(character)->ActiveEquipmentId;
  if (inHands.IsEmpty()) return;
  const items::Item* item = _battleSession->ItemsManager().Find(inHands);
  if (!item) return kLog.Error("Can't find equipped active item (ItemId={ItemId})", inHands);
  // Items without this component aren't dropped and stay with the body.
  if (!item->HasComponent<items::ShootOffComponent>()) return;

  const Entity weapon = FindWeapon(*world.Get<WeaponsList>(character), inHands).Entity;
  engine::SceneObject* visual = FindCompanion(world, weapon);
  // This place is kept only for a weapon without a figure. With one, the figure's current pose is
  // taken, and its bounds are used to find a position above the ground.
  engine::Pose place = DroppedItemUtils::GetPlaceOnCharacter(*_battleSession, playerId, *item);
  if (visual) {
    place = {visual->Position(), visual->Rotation()};
    place.position = DroppedItemUtils::GetPositionAboveTheGround(
        world.Physics().Collisions(), place.position, SceneObjectExtensions::CalculateRenderLocalBounds(*visual));
  }
  // Server and clients each drop the weapon by themselves, so its place differs. Clients that join later get the
  // server's.
  constexpr Options kEverywhere =
      Options::UseReusableVisual | Options::PredictedPickupOnly | Options::SpawnOnClientSide;
  // A client that shows the weapon asks to reuse that object for the dropped item; the server, and
  // a client without the figure, ask for no dropped visual.
  const Options options = kEverywhere |
                          (visual && world.IsClient() ? Options::UseEquipmentVisual : Options::DontUseDroppedVisual) |
                          (world.IsClient() ? Options::SkipItemUpdateRequestClient : Options::None);
  // The entity of the request is kept, because the component that hands over the figure has to go
  // on the same one.
  const Entity request = DroppedItemUtils::ShootOffFrom(place, Commands(), *_battleSession, playerId, *item,
                                                        GetPushOnWeapon(world, character, place.position), options);
  auto* companions = world.Find<HybridCompanionSystem>();
  // From here on only the figure on a client is concerned.
  if (!visual || !companions || world.IsServer()) return;
  DetachWeapon(world, character, *visual);
  // The figure must survive the weapon's entity, since the dropped item takes it over.
  companions->DontDestroyHybridCompanion(weapon);
  Commands().Add(request, DroppedItemReuseVisual{.VisualOwner = weapon, .ForceUnlinkFromOwner = true});
}

void CharacterDeathHandleSystem::DropArmorItemsOnDeath(Entity character, int32_t playerId,
                                                       const items::Equipment& equipment) {
  const auto* parts = GetWorld().Get<BodyPartsList>(character);
  const items::Item* helmet = equipment.GetItemFromSlot(items::EquipmentSlotType::Helmet);
  // A helmet falls only with the head; without a list of parts it stays on.
  const bool isHeadOff = parts && std::ranges::any_of(*parts, [](const BodyPart& part) {
                           return BodyPart::IsHead(part.Id) && part.IsDismembered();
                         });
  if (helmet && isHeadOff) DroppedItemUtils::ShootOff(Commands(), *_battleSession, playerId, *helmet, {});
}

void CharacterDeathHandleSystem::LeaveBodyBehind(Entity character) {
  using Options = items::ItemSpawnOptions;
  const engine::World& world = GetWorld();
  if (const auto* parts = world.Get<engine::LinkedEntities>(character))  // dead bodies do no damage
    for (const engine::LinkedEntity& part : *parts)
      if (world.Has<DamageZone>(part.value)) Commands().Destroy(part.value);
  if (auto* controller = WeaponUtils::FindAttachController(world, character))
    for (const WeaponEntry& weapon : *world.Get<WeaponsList>(character)) {
      if (weapon.Id == world.Get<CharacterState>(character)->ActiveEquipmentId) continue;  // dropped, or stays in hands
      // Unlike DetachWeapon, this sets no new parent for the weapon's object.
      if (engine::SceneObject* visual = FindCompanion(world, weapon.Entity)) controller->RemoveWeapon(*visual);
    }
  auto* companions = world.Find<HybridCompanionSystem>();
  if (companions && world.IsClient()) companions->DontDestroyHybridCompanion(character);  // the body keeps the figure
  const engine::Pose place = PoseOf(world, character);
  const Options options = Options::UseReusableVisual | Options::SpawnOnClientSide |
                          (world.IsClient() ? Options::CopyTransformFromSceneObject : Options::None);
  const Entity request = Commands().Create();
  // The body is spawned as a dropped item under the id of the character's own item, and the second
  // component on the same entity hands it the character's figure.
  Commands().Add(request, DroppedItemSpawnRequest{.ItemId = world.Get<ItemLink>(character)->Item->Id(),
                                                  .Position = place.position,
                                                  .Rotation = place.rotation,
                                                  .SpawnOptions = options});
  Commands().Add(request, DroppedItemReuseVisual{.VisualOwner = character});
}

void CharacterDeathHandleSystem::UpdateBodyLootingEnable() {
  const engine::World& world = GetWorld();
  const net::GameTime time = net::GlobalGameTimeProvider(GetWorld()).GetGameTime();
  Each(_bodies, [&](Entity character) {
    const IsDeadState& death = *world.Get<IsDeadState>(character);
    // Time counts from death, not from the end of the ragdoll: with a delay of 2 seconds and a
    // ragdoll of 3, the body opens after 3.
    if (!death.RagdollEnabled &&  // ragdolls have to come to rest first
        time.DurationSinceTick(death.Tick) >= _interactionSettings->CharacterLootingAfterDeathDelay)
      CharacterUtils::MakeDeadBodyInteractable(Commands(), world, character);
  });
}

void CharacterDeathUpdateSystem::Describe(engine::TypeBuilder<CharacterDeathUpdateSystem>& t) {
  t.Base<engine::System>();
}
void CharacterDeathUpdateSystem::Place(engine::SystemPlace& p) {
  p.In("BeforePredictionSystemGroup").On(engine::WorldKind::Client);
}

void CharacterDeathUpdateSystem::OnCreate() {
  _dead = NewQuery().All<IsDeadState, engine::Position>().None<AnimatorExclude>();
}

// The position is written in every update, before prediction, so whatever moved the body since is
// undone. Characters with AnimatorExclude are left alone.
void CharacterDeathUpdateSystem::OnUpdate() {
  Each(_dead, [this](Entity character) {
    GetWorld().Get<engine::Position>(character)->value = GetWorld().Get<IsDeadState>(character)->DeathPosition;
  });
}

}  // namespace battle
