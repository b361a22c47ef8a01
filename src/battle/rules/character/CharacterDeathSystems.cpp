/*
 * Turns characters that have died into dead bodies, and pins bodies in place on clients. The first
 * system handles a death once: it stops control, changes the figure, tells the battle session and
 * may queue an item that takes over the body; only the server goes on to body parts and dropped
 * items. Tagged bodies are later made interactable, if looting is enabled and the delay has
 * passed. What goes through the command buffer takes effect when that is played back, while calls
 * to the session and writes to body parts act at once. The second system keeps writing the
 * position of death over the current one.
 */
#include "battle/rules/character/CharacterDeathSystems.h"

#include <algorithm>

#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/character/CharacterDeadVisualRepresentation.h"
#include "battle/rules/character/CharacterIKController.h"
#include "battle/rules/character/CharacterSettings.h"
#include "battle/rules/character/DeadBodies.h"
#include "battle/rules/damage/DamageImpactUpdateSystem.h"
#include "battle/rules/damage/DeathCleanUp.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/items/DroppedItemUtils.h"
#include "battle/rules/items/ItemEntityComponents.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/BattleSessionConfiguration.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "engine/entity/Transforms.h"
#include "engine/log/Log.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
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

// Of the hit nearest to the hands, a metre a second.
engine::Vec3 GetPushOnWeapon(const engine::World& world, Entity character) {
  const auto* impacts = world.Get<PhysicsImpacts>(character);
  // Callers get a unit vector, or zero without impacts or with a zero impulse. An empty list has
  // to be caught here, because its smallest element would be its end, which can't be dereferenced.
  if (!impacts || impacts->IsEmpty()) return {};
  const engine::Vec3 hands = PoseOf(world, character).position + engine::Vec3{0, 1.3f, 0};
  // Squared distances give the same order as distances: hits 0.2 and 0.9 away compare as 0.04 and
  // 0.81, so the first one decides. The strength of its impulse is lost when it is normalized.
  const PhysicsImpactData* nearest = std::ranges::min_element(
      *impacts, {}, [&](const PhysicsImpactData& impact) { return engine::LengthSquared(impact.HitPosition - hands); });
  return engine::NormalizeOrZero(nearest->ImpactImpulse);
}

}  // namespace

void CharacterDeathHandleSystem::Describe(engine::TypeBuilder<CharacterDeathHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterDeathHandleSystem::Place(engine::SystemPlace& p) {
  p.In("AfterPredictionSystemGroup").After("CharacterRagdollSystemGroup").Before("EquipmentSynchronizationSystem");
  // Runs on clients and the server alike, so Handle has to tell them apart itself.
  p.On(engine::WorldKind::Client, engine::WorldKind::Server).NeedsServices().Requires<net::GlobalGameTime>();
}

void CharacterDeathHandleSystem::InjectFrom(engine::Scope& scope) {
  _battleSession = &scope.Get<BattleSession>();
  _configuration = &scope.Get<IBattleSessionConfiguration>();
  // A pointer into the repository's data is kept, so that data has to stay where it is for as long
  // as this system uses it.
  _interactionSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().InteractionSettings;
}

void CharacterDeathHandleSystem::OnCreate() {
  SystemBaseWithCommandBuffer::OnCreate();
  // HandledTag takes a character out of this query and into the one below. PlayerId,
  // CharacterSettings and ItemLink are later read without a null check, so they have to stay in
  // the query.
  _dead = NewQuery().All<IsDeadState, IsDeadTag, CharacterSettings, net::PlayerId, ItemLink>().None<HandledTag>();
  // A body with an InteractiveObject drops out, so it isn't made interactable again in later
  // updates.
  _bodies = NewQuery().All<IsDeadState, HandledTag, CharacterSettings>().None<InteractiveObject>();
}

void CharacterDeathHandleSystem::OnUpdate() {
  Each(_dead, [this](Entity character) { Handle(character); });
  // The tags from Handle are still waiting in the command buffer, so a body handled just now is
  // considered for looting in a later update at the earliest.
  if (_configuration->IsDeadCharacterLootingEnabled) UpdateBodyLootingEnable();
}

void CharacterDeathHandleSystem::Handle(Entity character) {
  engine::World& world = GetWorld();
  const int32_t playerId = world.Get<net::PlayerId>(character)->Value;
  // Queued before anything can return early, or the same death would be handled again in the next
  // update.
  Commands().Add(character, HandledTag());
  Commands().Remove<engine::InPhysics>(character);  // nobody runs into it
  if (world.Has<CharacterStateControl>(character)) StopControl(world, character);
  // The figure and its components are optional. The death is still recorded in the session when
  // there is nothing to show it on.
  const engine::SceneObject* figure = FindCompanion(world, character);
  if (auto* hands = figure ? figure->Find<CharacterIKController>() : nullptr) hands->Disable();
  if (const auto* looks = figure ? figure->Find<CharacterDeadVisualRepresentation>() : nullptr)
    looks->SetIsDeadState(true);
  _battleSession->SetPlayerIsDead(playerId, true);
  // The settings decide on the tag; the item that takes over the body needs looting to be enabled
  // as well. This comes before the server check, so clients do it too.
  if (world.Get<CharacterSettings>(character)->Value.OptimizeDeadBodyState) {
    Commands().Add(character, OptimizeDeadBodyTag());
    if (_configuration->IsDeadCharacterLootingEnabled) LeaveBodyBehind(character);
  }
  items::Equipment* equipment = _battleSession->GetPlayerEquipment(playerId);
  // Clients stop here, since part health, dropped items and the equipment version are changed on
  // the server alone.
  if (!equipment || !world.IsServer()) return;
  RestoreBodyPartsCharacteristics(character);
  DropItemsOnDeath(character, playerId, *equipment);
  equipment->ReworkMeUpdateEquipmentVersion();  // the others are told what is on the body
}

// What the character could do made its parts stronger or weaker than they are by themselves.
void CharacterDeathHandleSystem::RestoreBodyPartsCharacteristics(Entity character) const {
  auto* parts = GetWorld().Get<BodyPartsList>(character);
  if (!parts) return;
  for (BodyPart& part : *parts) {
    items::Item* item = _battleSession->ItemsManager().Find(part.ItemId);
    const auto* component = item ? item->GetComponent<items::BodyPartComponent>() : nullptr;
    // Without the item's component there is no default to scale to, so the part keeps its values.
    if (!component) continue;
    // The share of health is kept while the maximum returns to the default: 30 of 60 with a
    // default of 40 becomes 0.5 * 40 = 20 of 40. A maximum of 0 gives a share of 0 instead of a
    // division by zero.
    const float ratio = part.State.MaxHealth > 0 ? part.State.Health / part.State.MaxHealth : 0;
    part.State.SetHealth(ratio * component->MaxHealthDefault(), component->MaxHealthDefault());
    if (part.IsDismembered()) item->SetBroken(true);
  }
}

void CharacterDeathHandleSystem::DropItemsOnDeath(Entity character, int32_t playerId,
                                                  const items::Equipment& equipment) {
  const engine::World& world = GetWorld();
  const core::UniqueId inHands = world.Get<CharacterState>(character)->ActiveEquipmentId;
  // An empty id means empty hands and is no error. An id that the equipment doesn't know is
  // logged, and the helmet is still dealt with.
  const items::Item* weapon = inHands.IsEmpty() ? nullptr : equipment.FindItem(inHands);
  if (!weapon && !inHands.IsEmpty()) kLog.Error("Can't find equipped active item (ItemId={ItemId})", inHands);
  // A weapon without a ShootOffComponent is not shot off.
  if (weapon && weapon->HasComponent<items::ShootOffComponent>())
    DroppedItemUtils::ShootOff(Commands(), *_battleSession, playerId, *weapon, GetPushOnWeapon(world, character));

  const auto* parts = world.Get<BodyPartsList>(character);
  const items::Item* helmet = equipment.GetItemFromSlot(items::EquipmentSlotType::Helmet);
  // Without a list of parts the head counts as still on.
  const bool isHeadOff = parts && std::ranges::any_of(*parts, [](const BodyPart& part) {
                           return BodyPart::IsHead(part.Id) && part.IsDismembered();
                         });
  // The empty vector gives the helmet no push, unlike the weapon.
  if (helmet && isHeadOff) DroppedItemUtils::ShootOff(Commands(), *_battleSession, playerId, *helmet, {});
}

void CharacterDeathHandleSystem::LeaveBodyBehind(Entity character) {
  using Options = items::ItemSpawnOptions;
  const engine::World& world = GetWorld();
  // Has to be asked for before the character's entity goes, because the request below names the
  // character as the owner of the visual to be reused.
  if (auto* companions = world.Find<HybridCompanionSystem>()) companions->DontDestroyHybridCompanion(character);
  const engine::Pose place = PoseOf(world, character);
  const Entity request = Commands().Create();
  Commands().Add(request,
                 DroppedItemSpawnRequest{.ItemId = world.Get<ItemLink>(character)->Item->Id(),
                                         .Position = place.position,
                                         .Rotation = place.rotation,
                                         .SpawnOptions = Options::UseReusableVisual | Options::SpawnOnClientSide});
  Commands().Add(request, DroppedItemReuseVisual{.VisualOwner = character});
}

void CharacterDeathHandleSystem::UpdateBodyLootingEnable() {
  const engine::World& world = GetWorld();
  const net::GameTime time = net::GlobalGameTimeProvider(GetWorld()).GetGameTime();
  Each(_bodies, [&](Entity character) {
    const IsDeadState& death = *world.Get<IsDeadState>(character);
    // The delay counts from the tick of death, not from the end of the ragdoll. With a delay of 2
    // seconds, a body whose ragdoll ends after 3 seconds is ready at once, while one without a
    // ragdoll waits the full 2.
    if (!death.RagdollEnabled &&  // else the ragdoll has to lie still first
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
  // Bodies with AnimatorExclude are not held in place.
  _dead = NewQuery().All<IsDeadState, engine::Position>().None<AnimatorExclude>();
}

void CharacterDeathUpdateSystem::OnUpdate() {
  Each(_dead, [this](Entity character) {
    // Repeated in every update, since the position may have been overwritten in between. It
    // happens ahead of the prediction group, so that group starts from the place of death.
    GetWorld().Get<engine::Position>(character)->value = GetWorld().Get<IsDeadState>(character)->DeathPosition;
  });
}

}  // namespace battle
