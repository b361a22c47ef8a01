/*
 * Finds the object that a character can use and starts its use. AddInteractionZone gives a
 * character a trigger zone, InteractionZoneUpdateSystem fits it to the character's reach, and the
 * trigger zone update then fills it with the entities inside. CharacterLookingAtUpdateSystem
 * searches these on the client to outline the current target. Perform searches again for the tick
 * in which the button was pressed, stores the result in CharacterStateControl, starts the
 * character's own action if there is one, and queues an Interaction on the object. Both searches
 * take their parameters from MakeSearch, so that what is outlined and what is used follow the same
 * settings.
 */
#include "battle/rules/character/CharacterInteractions.h"

#include <utility>

#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterControl.h"
#include "battle/rules/character/CharacterHands.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/items/DroppedItemBody.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battle/rules/state/CharacterSettings.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/world/HighlightedObject.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectCollisionSearcher.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "core/values/MathUtils.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/replication/Net.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/PlayerComponents.h"
#include "net/world/SystemGroups.h"
#include "net/world/TransformUtils.h"

namespace battle {

using engine::Entity;

namespace {

// What players can interact with: hit boxes of characters and interaction colliders of objects. Most objects don't
// move, so both zones also look at static bodies.
constexpr uint32_t kTouched = CollisionCategory::kHitBoxes | CollisionCategory::kUsable;
constexpr engine::CollisionFilter kInteractionZone{.belongsTo = CollisionCategory::kQueries, .collidesWith = kTouched};
// InteractiveObjectHighlightActivationSystem sets the size of the zone.
constexpr engine::CollisionFilter kHighlightZone{.belongsTo = CollisionCategory::kHighlightQueries,
                                                 .collidesWith = kTouched};

// Collects the parameters of a search. Angle and distance come from the character's attributes,
// the switches and factors from the design data. A character without a zone, such as a bot on the
// server, gets null for the list of entities in it.
InteractionSearch MakeSearch(const engine::World& world, const engine::CollisionWorld& collisionWorld, Entity character,
                             const items::InteractionSettingsData& settings, float maxCastDistance) {
  const auto& attributes = *world.Get<CharacterAttributesState>(character);
  // The list of overlapping entities is on the zone's own entity, not on the character.
  const auto* zone = world.Get<InteractionZoneLink>(character);
  return {.World = world,
          .CollisionWorld = collisionWorld,
          .CharacterEntity = character,
          .AimingState = *world.Get<AimingState>(character),
          .InteractionZoneEntities = zone ? world.Get<engine::DynamicList<InsideTriggerZone>>(zone->Value) : nullptr,
          .MaxCastDistance = maxCastDistance,
          .InteractionZoneSectorAngle = attributes.EasyInteractionSectorAngle,
          .UseProjectedOnGroundDirectionForSectorAngle =
              settings.EasyInteractionUseProjectedOnGroundDirectionForSectorAngle,
          .InnerCircleInteractionDistance =
              settings.EasyInteractionAllowInteractionInInnerCircle
                  ? attributes.EasyInteractionDistance * settings.EasyInteractionZBackAxisModifier
                  : 0};
}

}  // namespace

void AddInteractionZone(engine::World& world, Entity character, bool isLocalPlayer) {
  // On the server the characters of people get a zone and those of bots don't. On a client just
  // the local player's character gets one, since the client searches for nobody else.
  if (world.IsServer() ? world.Has<CharacterBotOwner>(character) : !isLocalPlayer) return;
  // A separate entity, because the character itself carries the highlight zone below and an entity
  // is read as having one TriggerZone.
  const Entity zone = world.Create();
  // The box is a tiny placeholder. Its front at 0.01 differs from a real reach, so
  // InteractionZoneUpdateSystem replaces it in its next update.
  TriggerZoneUtils::AddTriggerZone(world, zone,
                                   {.OverlapBox = {{-0.01f, 0, 0}, {0.01f, 0.01f, 0.01f}},
                                    .CollisionFilter = kInteractionZone,
                                    .CheckStaticWorld = true});
  // The box is given in the character's space, so the zone has to be its child to move and turn
  // with it.
  net::TransformUtils::SetParentForNewEntity(zone, character, world);
  world.Add(character, InteractionZoneLink{zone});
  // What follows serves the display for the player at this machine.
  if (!isLocalPlayer) return;
  world.Add(character, CharacterLookingAt());
  // This zone is a sphere around the character and generates events, while the interaction zone is
  // read as a list by the search.
  TriggerZoneUtils::AddTriggerZone(world, character,
                                   {.TriggerRadius = 1,
                                    .CollisionFilter = kHighlightZone,
                                    .CheckStaticWorld = true,
                                    .GenerateEvents = true,
                                    .HitOwnerColliderSupport = true});
}

// --- Finding the object to use

void InteractionZoneUpdateSystem::Describe(engine::TypeBuilder<InteractionZoneUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void InteractionZoneUpdateSystem::Place(engine::SystemPlace& p) {
  // After the attributes, so that the box uses the reach of this update, and before the trigger
  // zones, so that they test the new box and not the former one.
  p.In("AfterPredictionSystemGroup")
      .After("CharacterAttributesUpdateSystem")
      .Before("TriggerZoneUpdateSystem")
      .NeedsServices();
}
void InteractionZoneUpdateSystem::InjectFrom(engine::Scope& scope) {
  // Points into the data of the repository, which must stay in place as long as the system uses
  // it.
  _interactionSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().InteractionSettings;
}

void InteractionZoneUpdateSystem::OnCreate() {
  // The zone of a dead character keeps its last size.
  _characters = NewQuery().All<CharacterAttributesState, InteractionZoneLink, CharacterSettings>().None<IsDeadState>();
}

void InteractionZoneUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const items::InteractionSettingsData& settings = *_interactionSettings;
  Each(_characters, [&](Entity character) {
    auto* zone = world.Get<TriggerZone>(world.Get<InteractionZoneLink>(character)->Value);
    const float distance = world.Get<CharacterAttributesState>(character)->EasyInteractionDistance;
    // The front of the box doubles as the record of the reach it was built for. The exact
    // comparison works because the same float was stored there. The box is thus rebuilt when the
    // reach changes, not in every update.
    if (!zone || zone->OverlapBox.max.z == distance) return;
    const float side = settings.EasyInteractionXAxisModifier * distance;
    const float eyes = world.Get<CharacterSettings>(character)->GetPoseSettings(LocomotionPose::Stand).EyeHeight;
    // The character looks along z. With a reach of 2, factors of 0.5 for x and 0.25 for z, and
    // eyes at 1.6, the box goes from -1 to 1 in x, from -0.5 to 2 in z, and up to 2.08. The extent
    // downwards is fixed and doesn't grow with the reach. The height comes from the standing pose,
    // so crouching doesn't lower the box.
    zone->OverlapBox = {
        {-side, -settings.EasyInteractionYDownAxisFixedExtent, -settings.EasyInteractionZBackAxisModifier * distance},
        {side, 1.3f * eyes, distance}};
  });
}

void CharacterLookingAtUpdateSystem::Describe(engine::TypeBuilder<CharacterLookingAtUpdateSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>();
}
void CharacterLookingAtUpdateSystem::Place(engine::SystemPlace& p) {
  // The search reads the entities in the zone, so they have to be up to date first.
  p.In("AfterPredictionSystemGroup").After("TriggerZoneUpdateSystem").NeedsServices();
}
void CharacterLookingAtUpdateSystem::InjectFrom(engine::Scope& scope) {
  _interactionSettings = &scope.Get<items::IGameplayConstantsDataRepository>().GetData().InteractionSettings;
}

void CharacterLookingAtUpdateSystem::OnCreate() {
  // CharacterLookingAt limits this to the character of the local player, as AddInteractionZone
  // gives it to no other.
  _characters = NewQuery().All<CharacterAttributesState, AimingState, InteractionZoneLink, CharacterLookingAt>();
}

// Moves the Target highlight from one object to another. The former type is kept in
// BeforeTargetHighlightType meanwhile and put back when the player looks elsewhere. Either entity
// may be null or have no highlight; its half of the work is skipped then.
static void MoveTargetHighlight(engine::World& world, Entity previous, Entity target) {
  using enum HighlightedObject::HighlightType;
  // If something else has changed the type in the meantime, the newer type stays.
  if (auto* highlight = world.Get<HighlightedObject>(previous); highlight && highlight->Type == Target)
    highlight->Type = highlight->BeforeTargetHighlightType;
  auto* highlight = world.Get<HighlightedObject>(target);
  // An object whose highlight is off isn't outlined just because it is the target.
  if (!highlight || highlight->Type == None || !highlight->SupportTargetHighlight) return;
  // Stores the old type and sets the new one in a single step; the order matters, since the old
  // value is needed for the way back.
  highlight->BeforeTargetHighlightType = std::exchange(highlight->Type, Target);
}

void CharacterLookingAtUpdateSystem::OnUpdate() {
  engine::World& world = GetWorld();
  const float distance = _maxCastDistance.value_or(_interactionSettings->InteractiveObjectsMaxCastDistance);
  Each(_characters, [&](Entity character) {
    // Uses the present collision world, since this serves the display. Perform uses the recorded
    // one of its tick instead.
    const InteractionSearch search =
        MakeSearch(world, world.Physics().Collisions(), character, *_interactionSettings, distance);
    const Entity target = InteractiveObjectCollisionSearcher::GetInteractiveEntityOnClient(search, 0);
    // The new target is stored even if it is null, so other code sees at once that there is
    // nothing to use.
    const Entity previous = std::exchange(world.Get<CharacterLookingAt>(character)->InteractiveObject, target);
    // Without this check the highlight would be put back and set again in every update.
    if (target != previous) MoveTargetHighlight(world, previous, target);
  });
}

// --- Interactions

namespace {

// Finds the object for one tick in the collision world recorded for that tick, so that the server
// tests positions as they were then. A client trusts its own search. The server starts from the
// action and target player in the character's control data, and may return null.
Entity GetInteractiveEntity(engine::World& world, const BattleSession& session, Entity character, uint32_t tick,
                            float maxCastDistance) {
  const InteractionSearch search = MakeSearch(world, world.Physics().History().At(tick), character,
                                              session.GameplayConstantsData().InteractionSettings, maxCastDistance);
  if (world.IsClient()) return InteractiveObjectCollisionSearcher::GetInteractiveEntityOnClient(search, tick);
  const CharacterStateControl& control = *world.Get<CharacterStateControl>(character);
  const int32_t targetPlayerId = control.InteractionTargetPlayerId;
  // The target is named by its player here, so its item entity is looked up directly and the
  // collision search is skipped.
  if (targetPlayerId >= 0 && control.InteractiveObjectActionIndex == InteractionAction::kDissect)
    return session.SceneObjectManager().FindItemEntity(session.GetCharacterItemId(targetPlayerId));
  const bool isPickUp = control.InteractiveObjectActionIndex == InteractionAction::kPickUp;
  // This marker in place of a player id means that there is nothing left to find for the pick-up,
  // so no Interaction follows from it.
  if (isPickUp && targetPlayerId == UserCommands::kPickedUpByClient) return {};
  // The entity of the target player is passed along for the search to take into account.
  return InteractiveObjectCollisionSearcher::GetInteractiveEntityOnServer(
      search, world.Get<net::PlayerId>(character)->Value, session.GetPlayerEntity(targetPlayerId));
}

// Puts the character on the ladder. Nothing is changed until both checks have passed, so a refused
// start leaves the hands, the action and the locomotion as they were.
void PerformInteractionWithLadder(engine::World& world, Entity character, Entity ladderEntity, const Ladder& ladder,
                                  uint32_t tick) {
  const engine::CollisionWorld& collisions = world.Physics().History().At(tick);
  // Tells at which zone of the ladder the character would start; without one it is out of place
  // for climbing.
  const std::optional<LadderZone> start = LadderUtils::CheckInteractionWithLadder(world, collisions, character, ladder);
  if (!start || !LadderUtils::CanStart(world, collisions, character, ladder, *start)) return;
  // The start point gives the height and the direction that the climb begins with.
  const engine::Pose& point = ladder.GetPointData(*start, true, false);
  *world.Get<LadderLocomotionData>(character) = {
      .LadderEntity = ladderEntity,
      .CurrentZone = *start,
      .StartPositionY = point.position.y,
      .LadderYaw = core::RotationUtils::ClampTo360(core::RotationUtils::GetYaw(point.rotation)),
      .Hand = LadderHand::Right};
  CharacterHands::LetGo(world, character);  // climbing needs both hands
  CharacterState& state = *world.Get<CharacterState>(character);
  state.SetAction(CharacterBase::Action::ClimbLadder, tick, 0);
  state.ControlModeType = ControlModeType::ThirdPerson;
  // Pose and action are requested together with the change of state, so that locomotion and the
  // character's action agree on the climb.
  auto& input = *world.Get<LocomotionInput>(character);
  input.DesiredPose = LocomotionPose::ClimbLadder;
  input.DesiredAction = LocomotionAction::ClimbLadder;
}

// Things from machines and of the dead can't be used for some seconds after their fall. Only the server knows that:
// players see them lie there, and reach for them. Returns whether such a thing lies still already.
bool HasFallen(const engine::World& world, Entity item) {
  constexpr float kStill = 0.5f;  // metres a second
  const auto* dropped = world.Get<DroppedItem>(item);
  const auto* velocity = world.Get<engine::Velocity>(item);
  // On a client this is false for every item. Things that use ragdoll bodies are left out, as are
  // those without a dynamic body. Just the linear speed counts, and the limit itself is excluded:
  // a velocity of (0.2, 0, 0.2) is about 0.28 long and passes, a speed of exactly 0.5 doesn't.
  return world.IsServer() && dropped && velocity && world.Has<DroppedItemDynamicBody>(item) &&
         !HasAny(dropped->SpawnOptions, items::ItemSpawnOptions::UseRagdollRigidbodies) &&
         Length(velocity->linear) < kStill;
}

}  // namespace

// May run several times for one tick on a client that predicts. The search and the Interaction
// belong to the first run, while the character's own action is set in each run, because replaying
// a tick has to produce the same state again.
void CharacterInteractions::Perform(engine::World& world, Entity character, float maxCastDistance) {
  const uint32_t tick = world.Single<net::GlobalGameTime>()->Time.Tick;
  const BattleSession* session = BattleSessionAccessPoint::Find(world);
  // Before the physics history is ready there is no recorded world to search, so the press has no
  // effect.
  if (!session || !world.Physics().History().IsReady()) return;
  world.Get<CharacterPredictedState>(character)->InteractableId = {};
  auto& control = *world.Get<CharacterStateControl>(character);
  // Looks for the object only once: when a client plays the tick again, the character may have moved away from it.
  const bool isFirstTime = control.IsFirstTime(tick);
  // The result is stored even when it is null, which keeps later runs of the tick from using the
  // object of an earlier press.
  if (isFirstTime) control.InteractiveObject = GetInteractiveEntity(world, *session, character, tick, maxCastDistance);
  const Entity interactive = control.InteractiveObject;
  const int32_t action = control.InteractiveObjectActionIndex;
  // Covers both a search without result and a stored object that has since lost its component or
  // disappeared.
  if (!world.Has<InteractiveObject>(interactive)) return;
  // Comes before the interaction, so that the item has settled by the time it is used.
  if (HasFallen(world, interactive)) DroppedItemBody::Settle(world, interactive);

  // Inspecting depends on the chosen action, but a ladder is climbed whatever the action index
  // says. Other objects don't occupy the character and just get the Interaction below.
  if (world.Has<Inspectable>(interactive) && action == InteractionAction::kInspect)
    world.Get<CharacterState>(character)->SetAction(CharacterBase::Action::PerformingInteraction, tick, 0);
  else if (const auto* ladder = world.Get<Ladder>(interactive))
    PerformInteractionWithLadder(world, character, interactive, *ladder, tick);
  if (!isFirstTime) return;
  // The component is added at the end of the simulation, but its values are taken now, so the look
  // direction is that of the moment of the press. It is added for a ladder as well, even if the
  // climb was refused.
  world.Commands(engine::Point::EndSimulation)
      .Add(interactive, Interaction{.CharacterEntity = character,
                                    .PlayerId = world.Get<net::PlayerId>(character)->Value,
                                    .LookDirection = world.Get<AimingState>(character)->GetLookDirection(),
                                    .Action = action,
                                    .Tick = tick});
}

}  // namespace battle
