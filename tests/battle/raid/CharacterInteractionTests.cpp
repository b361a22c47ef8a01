/*
 * Checks how the server carries out what players do to things around them: picking up, inspecting,
 * dissecting, climbing and being pushed. A real client sends commands to a running raid, and the
 * tests read the results on the server or, for ladders, on a second client. Use is the main tool:
 * it presses the action button for a while and returns the objects that were told about it. Things
 * and walls need some ticks to enter the physics before a command can meet them, so runs follow
 * their creation.
 */
#include <set>
#include <string>

#include "battle/raid/RaidSession.h"
#include "battle/rules/character/AimingState.h"
#include "battle/rules/character/CharacterInteractions.h"
#include "battle/rules/character/CharacterStamina.h"
#include "battle/rules/items/ItemInteractions.h"
#include "battle/rules/locomotion/Ladders.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/DamageEvent.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/LocomotionState.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/state/UserCommands.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectShape.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/Connection.h"
#include "items/interactions/InteractionComponents.h"
#include "items/model/IItemsManager.h"

namespace battle {
namespace {

using engine::Entity;
using engine::Vec3;

// A player on a floor, looking ahead along z.
class CharacterInteractionTest : public RunningRaidTest {
 protected:
  CharacterInteractionTest() {
    World().SetSingle(engine::LagCompensation());
    // The block is 1 high with its middle at -0.5, so its top, the floor, lies at height 0.
    AddWall({0, -0.5f, 0}, {80, 1, 80});
    player = &Join();
    character = CharacterOf(*player);
    engine::World& client = player->client.GetWorld();
    // The client's commands are tied to its own copy of the character, not to the server's entity.
    client.Add(player->client.Connection(), engine::CommandTarget{player->client.CopyOf(character)});
    player->client.Command(UserCommands());
    Run(10);
  }
  void AddWall(Vec3 center, Vec3 size) {
    World().Create(engine::Position{center}, engine::InPhysics(),
                   engine::Collider::Box({.size = size}, {.belongsTo = 1}));
  }
  Entity AddThing(Vec3 position) {
    const Entity thing = World().Create(engine::Position{position}, engine::Rotation(),
                                        InteractiveObject{.EasyInteraction = true, .InteractableOnClient = true});
    // The box reaches 0.1 to each side, so the thing is a small cube 0.2 wide.
    InteractiveObjectCollidersUtils::AddInteractiveColliderWithCustomBounds(World(), thing,
                                                                            {Vec3::One() * -0.1f, Vec3::One() * 0.1f});
    Run(5);
    return thing;
  }
  // The objects that are told when the player presses the button.
  std::vector<Entity> Use(int32_t action, int32_t targetPlayerId = -1) {
    UserCommands commands;
    commands.Buttons.SetPressed(Buttons::Action, true);
    commands.ActionIndex = action;
    commands.TargetPlayerId = targetPlayerId;
    player->client.Command(commands);
    std::vector<Entity> used;
    const engine::EntityQuery interactions = World().NewQuery().All<Interaction>();
    // The button stays down for 12 ticks, and the world is searched after each one because an
    // interaction may be gone by the next. An object that is told twice appears twice in the
    // result, so comparing with a single entity also proves that one press counts once.
    for (int i = 0; i < 12; ++i) {
      Run(1);
      Each(interactions, [&](Entity entity) {
        EXPECT_EQ(World().Get<Interaction>(entity)->Action, action);
        EXPECT_EQ(World().Get<Interaction>(entity)->CharacterEntity, character);
        used.push_back(entity);
      });
    }
    // The button is released before returning, so that the next call is a new press.
    player->client.Command(UserCommands());
    Run(5);
    return used;
  }

  Player* player = nullptr;
  Entity character;
};

TEST_F(CharacterInteractionTest, PlayersUseReachableObjectsInView) {
  EXPECT_TRUE(Use(InteractionAction::kPickUp).empty());
  const Entity thing = AddThing({0.3f, 0.1f, 1.2f});
  EXPECT_EQ(Use(InteractionAction::kPickUp), std::vector{thing});  // the object is told once
  EXPECT_TRUE(Use(InteractionAction::kPickUp, UserCommands::kPickedUpByClient).empty()) << "it lies beside that one";
  // The list names only another player, so the thing is still in reach but no longer usable for
  // this one.
  World().Add(thing, engine::DynamicList<AvailableFor>{{player->playerIds[0] + 1}});
  EXPECT_TRUE(Use(InteractionAction::kPickUp).empty());
  // The thing is used once without the wall, which shows that it is in reach. After that only the
  // wall, between z 1.45 and 1.55, can be why nothing is found at 1.8.
  const Entity behindWall = AddThing({0, 0.1f, 1.8f});
  EXPECT_EQ(Use(InteractionAction::kPickUp), std::vector{behindWall});
  AddWall({0, 2, 1.5f}, {4, 4, 0.1f});
  Run(5);
  EXPECT_TRUE(Use(InteractionAction::kPickUp).empty());
}

TEST_F(CharacterInteractionTest, PlayersBesideAWallUseWhatIsBeforeThem) {
  const Entity thing = AddThing({-0.3f, 0.1f, 1.2f});
  // The wall runs along the player's right side from z -2 to 2, and the thing lies on the left. A
  // search that started only at the camera would end at the wall.
  AddWall({0.4f, 2, 0}, {0.05f, 4, 4});  // the camera, above the right shoulder, is behind the wall
  Run(5);
  EXPECT_EQ(Use(InteractionAction::kPickUp), std::vector{thing});
}

TEST_F(CharacterInteractionTest, ItemsCanBePickedUpAfterALongTime) {
  const core::UniqueId scrap = core::UniqueId::Parse("17e00000-0000-4000-8000-000000000002").value();
  const core::UniqueId itemId = raid->BattleSession().ItemsManager().Create(scrap)->Id();
  // The item enters the world through a request, so its entity exists only after the raid has run
  // and is looked up by the item's id.
  World().Create(DroppedItemSpawnRequest{.ItemId = itemId, .Position = {0.3f, 0.1f, 1.2f}});
  Run(200);
  const Entity lying = raid->BattleSession().SceneObjectManager().FindItemEntity(itemId);
  EXPECT_EQ(Use(InteractionAction::kPickUp), std::vector{lying});
}

TEST_F(CharacterInteractionTest, UsedUpMachinesDontHideWhatLiesBesideThem) {
  // The argument is the last three digits of the template's id.
  const auto add = [&](const char* templateNumber, Vec3 position) {
    const core::UniqueId templateId =
        *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000" + std::string(templateNumber));
    const core::UniqueId itemId = raid->BattleSession().ItemsManager().Create(templateId)->Id();
    World().Create(DroppedItemSpawnRequest{.ItemId = itemId, .Position = position});
    Run(5);
    return raid->BattleSession().SceneObjectManager().FindItemEntity(itemId);
  };
  // Both lie at the same distance, mirrored left and right of the player. The locker is expected
  // first, and the scrap only once the locker is used up.
  const Entity locker = add("181", {0.3f, 0.1f, 1.2f}), scrap = add("002", {-0.3f, 0.1f, 1.2f});
  EXPECT_EQ(Use(InteractionAction::kMain), std::vector{locker});
  items::Item& item = *World().Get<ItemLink>(locker)->Item;
  // One interaction uses the locker up. The item alone doesn't change the entity, so Update
  // carries the new state over to it.
  item.GetComponent<items::InteractableComponent>()->IncreaseInteractionsCount();
  ItemInteractions::Update(World(), locker, item);
  EXPECT_EQ(Use(InteractionAction::kMain), std::vector{scrap});
}

TEST_F(CharacterInteractionTest, ObjectsOfOtherPlayersDontBlockOwnOnes) {
  using namespace InteractiveObjectCollidersUtils;
  const engine::BoxGeometry box{.size = {1, 1, 0.5f}};
  // Each player has such a counter in the same place, and sees no other counter. Rounding decides whether the hidden
  // counters touch the way to the visible counter, so the test tries many places.
  for (int i = 0; i < 30; ++i) {
    const auto step = static_cast<float>(i);
    // The steps are small and uneven. Over the 30 rounds x goes from 0.4 to about 0.8 and z from
    // 1.2 to about 1.41, so the counter stays close to the player.
    const engine::Position position{{0.4f + 0.0137f * step, 0.5f - 0.003f * step, 1.2f + 0.00713f * step}};
    std::vector<Entity> counters;
    // The first owner is the player, so counters[0] is the one that has to be found. The other two
    // belong to ids that differ from the player's.
    for (const int32_t owner : {player->playerIds[0], player->playerIds[0] + 1, player->playerIds[0] + 2}) {
      counters.push_back(World().Create(position, engine::Rotation{engine::Quat::Euler(0, 3.7f * step, 0)},
                                        InteractiveObject{.EasyInteraction = true, .InteractableOnClient = true},
                                        engine::DynamicList<AvailableFor>{{owner}}));
      // Each counter has one shape to be found by and one that blocks the way. The blocking shapes
      // of the hidden counters are what could spoil the search.
      AddColliders(World(), counters.back(),
                   {.InteractionCollider = engine::Collider::Box(box, kInteractionFilter),
                    .EnvironmentCollider = engine::Collider::Box(box, kEnvironmentFilter)});
    }
    Run(5);
    EXPECT_EQ(Use(InteractionAction::kInspect), std::vector{counters[0]}) << i;
    // The counters are removed before the next round, and the ticks after that let the physics
    // forget them.
    for (const Entity counter : counters) World().Destroy(counter);
    Run(5);
  }
}

TEST_F(CharacterInteractionTest, DissectionUsesTheBodyNamedByTheClient) {
  // This thing lies where a normal search would find it. The body has to be chosen although the
  // thing is in view, and an unknown player must not lead back to it.
  AddThing({0.3f, 0.1f, 1.2f});
  const Player& other = Join();
  const Entity body = CharacterOf(other);
  World().Add(body, InteractiveObject());
  EXPECT_EQ(Use(InteractionAction::kDissect, other.playerIds[0]), std::vector{body});
  EXPECT_TRUE(Use(InteractionAction::kDissect, 99).empty()) << "player 99 has no body";
}

TEST_F(CharacterInteractionTest, SprintAndJumpCostStaminaOnlyWhenMoving) {
  // The thing can be inspected, so that the action below starts a search that goes on for a while.
  World().Add(AddThing({0, 0.1f, 1.2f}), Inspectable());
  const auto stamina = [&] { return World().Get<LegsStaminaState>(character)->Stamina; };
  const float rested = stamina();
  UserCommands commands{.TargetPlayerId = -1};
  commands.Buttons.SetAll(Buttons::Sprint);
  player->client.Command(commands);
  Run(60);
  EXPECT_EQ(stamina(), rested) << "sprinting costs no stamina while the player stands";

  commands.Velocity = {0, 0, 1};
  commands.ActionIndex = InteractionAction::kInspect;
  commands.Buttons.SetAll(Buttons::Sprint | Buttons::Jump | Buttons::Action);
  player->client.Command(commands);
  // The jump is pressed together with the action, so the ticks leave time for it to end and for
  // the search to begin. Stamina is measured only after that.
  Run(90);
  // Without a running search the checks below would mean nothing, so the test stops here if there
  // is none.
  ASSERT_EQ(World().Get<CharacterState>(character)->Action, CharacterBase::Action::PerformingInteraction);
  const float landed = stamina();
  // The phase is checked after each tick, since a short jump could be over before a single check
  // at the end. All buttons are still down.
  for (int i = 0; i < 60; ++i) {
    Run(1);
    EXPECT_EQ(World().Get<LocomotionState>(character)->Phase, LocomotionPhase::OnGround);
  }
  EXPECT_GE(stamina(), landed) << "sprint and jump cost no stamina during a search";
}

TEST_F(CharacterInteractionTest, PushMovesRunningCharactersInItsDirection) {
  // The character runs along x and the push goes along z, so the two parts of the way can be told
  // apart.
  UserCommands commands{.Velocity = {1, 0, 0}};
  commands.Buttons.SetAll(Buttons::Sprint);
  player->client.Command(commands);
  Run(60);
  // Returns how far the character moves meanwhile.
  const auto push = [&](const items::KnockBackEffectSettingsData& settings) {
    const Vec3 before = World().Get<engine::Position>(character)->value;
    World().Create(
        DamageEvent{.Target = character,
                    .Tick = World().Tick(),
                    .BodyPartId = 3,
                    .Direction = {0, 0, 1},
                    .DamageData = {.Damage = 1, .MinDamage = 1},
                    .DamageEffectData = {.EnableKnockBackEffect = true, .KnockBackEffectSettings = settings}});
    Run(60);
    return World().Get<engine::Position>(character)->value - before;
  };
  // Both ends of each range are equal, which leaves nothing to chance. A steady 4 per second for
  // half a second would be 2, so 0.5 leaves room for the push to slow down.
  EXPECT_GT(push({.VelocityRange = {4, 4}, .DurationRange = {0.5f, 0.5f}, .StopDurationRange = {0.1f, 0.1f}}).z, 0.5f);
  // Without settings the push has no strength or length. The character has to keep running, which
  // shows as more than 1 along x.
  EXPECT_GT(push({}).x, 1) << "a push that has lost all force on its way holds nobody";
}

TEST_F(CharacterInteractionTest, PlayersClimbLaddersFromTheirEnds) {
  const Entity ladder = AddThing({0, 1, 1});
  const auto climbs = [&] {
    return World().Get<CharacterState>(character)->Action == CharacterBase::Action::ClimbLadder;
  };
  Ladder data;
  data.Bottom.AttachPoint = {{0, 0, 0.5f}, {}};
  data.Upper.AttachPoint = {{0, 3, 0.5f}, {}};
  data.Upper.FinishZoneHeight = 3;
  // The zone reaches 1 to each side of its entity, so at x 5 it covers 4 to 6 and misses the
  // player at 0. Moved to the origin, it covers -1 to 1 and lets the player climb.
  const Entity foot = World().Create(engine::Position{{5, 0, 0}});
  TriggerZoneUtils::AddTriggerZone(
      World(), foot,
      {.OverlapBox = {{-1, 0, -1}, {1, 1, 1}},
       .CollisionFilter = {.belongsTo = CollisionCategory::kZones, .collidesWith = CollisionCategory::kCharacters}});
  // The ladder has to know its zone before it is added to the entity below.
  data.Bottom.AttachPermissionZone = foot;
  World().Add(ladder, data);
  Use(InteractionAction::kMain);
  EXPECT_FALSE(climbs());  // the player is too far from the ladder's foot
  World().Get<engine::Position>(foot)->value = {};
  Use(InteractionAction::kMain);
  EXPECT_TRUE(climbs());
  Run(40);
  const Player& watcher = Join();
  World().Get<engine::Position>(CharacterOf(watcher))->value = {20, 0, 0};  // the watcher is out of the way
  const Entity seen = watcher.client.CopyOf(character);
  ASSERT_TRUE(seen);
  // On a ladder, moving ahead means climbing up, so the check below looks at the height.
  player->client.Command(UserCommands{.Velocity = {0, 0, 1}});
  std::set<LadderHand> hands;
  // The hand is read after each tick, because a single look would show only one of the two. The
  // set keeps each hand once, so its size tells whether both were seen.
  for (int i = 0; i < 60; ++i) {
    Run(1);
    hands.insert(watcher.client.GetWorld().Get<LadderLocomotionData>(seen)->Hand);
  }
  EXPECT_GT(World().Get<engine::Position>(character)->value.y, 0.5f);
  EXPECT_EQ(watcher.client.GetWorld().Get<LadderLocomotionData>(seen)->LadderDirection, 1);
  EXPECT_EQ(hands.size(), 2u) << "the watcher sees the hands take turns";

  World().Get<CharacterPredictedState>(character)->BlockedAbilities = items::CharacterAbilities::Stand;
  auto& state = *World().Get<CharacterState>(character);
  // The stun takes the place of ClimbLadder as the action. Until it ends, only the pose tells that
  // the character is still on the ladder, and 20 ticks after the start the action has to be back.
  state.SetAction(CharacterBase::Action::StunPerforming, World().Tick(), 0.2f);
  Run(5);
  EXPECT_EQ(World().Get<LocomotionState>(character)->Pose, LocomotionPose::ClimbLadder);
  Run(15);
  EXPECT_TRUE(climbs()) << "the player goes on climbing after the stun";
}

}  // namespace
}  // namespace battle
