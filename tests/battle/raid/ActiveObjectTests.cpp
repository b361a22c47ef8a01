/*
 * Runs a raid with a server world and one joined client, and checks what happens when players use
 * doors, lamps and quest objects. A use is an Interaction component put on the object's entity;
 * Run then advances the raid so that its systems handle it, and the outcome is read from
 * components on the server or on the client's copy. Objects of the map are created in both worlds
 * by the test, and share an id rather than an entity. Uses of objects with a scene id are also
 * collected from the session events.
 */
#include "battle/raid/RaidSession.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/Doors.h"
#include "battle/rules/world/Interactions.h"
#include "battle/rules/world/InteractiveObject.h"
#include "battle/rules/world/InteractiveObjectStates.h"
#include "battle/rules/world/SceneObjectAnimatorParameters.h"
#include "battle/stage/animation/AnimatorLink.h"
#include "battletest/RunningRaid.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "items/components/AccessComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/equipment/Equipment.h"
#include "items/model/EquipmentSlotType.h"
#include "items/model/IItemsContainer.h"
#include "meta/session/SessionEvents.h"
#include "net/time/GameTime.h"

namespace battle {
namespace {

using engine::Entity;
using engine::Vec3;

class ActiveObjectTest : public RunningRaidTest {
 protected:
  ActiveObjectTest() {
    // The subscription is keyed by this object, so the destructor can find and remove it.
    events.Subscribe<meta::ActiveObjectOnSceneInteractionEventArgs>(
        [this](const auto& eventArgs) { used.push_back(eventArgs.ObjectId); }, this);
    player = &Join();
  }
  // The events come from the base class and outlive this part of the object, so the callback has
  // to go before the list it writes to is destroyed.
  ~ActiveObjectTest() override { events.UnsubscribeByKey(this); }

  // Adds the same door of the map to the server's or the client's world.
  Entity AddDoor(engine::World& world) {
    // Both copies get Id 4 and the same place, while each world hands out its own entity. The door
    // starts in state 1, its closed state.
    const Entity door = world.Create(Door{.CloseStateId = 1,
                                          .OpenStateId = 2,
                                          .LockedStateId = 3,
                                          .RotationAlongBlueAxis = DoorRotationAlongBlueAxis::Counterclockwise},
                                     ActiveObjectOnScene{.Id = 4}, InteractiveObject{.CurrentStateId = 1},
                                     ActiveOnStartAndForEveryoneTag(), engine::Position{{3, 0, 0}}, engine::Rotation());
    return door;
  }
  // This adds the request and nothing more; the caller has to Run the raid before looking for an
  // effect. The tick is the server's current one, read at the moment of the call.
  void Use(Entity object, Vec3 lookDirection = Vec3::Forward()) {
    const uint32_t tick = World().Single<net::GlobalGameTime>()->Time.Tick;
    World().Add(object, Interaction{.CharacterEntity = CharacterOf(*player),
                                    .PlayerId = player->playerIds[0],
                                    .LookDirection = lookDirection,
                                    .Tick = tick});
  }
  // The door's right axis tells how far it has turned: x is 1 when it is closed, and z is 1 or -1
  // when it is open to either side.
  static Vec3 Along(engine::World& world, Entity door) { return engine::RightOf(PoseOf(world, door).rotation); }

  Player* player = nullptr;
  std::vector<int32_t> used;
};

TEST_F(ActiveObjectTest, DoorsTurnAwayFromTheOpeningPlayer) {
  engine::World& client = player->client.GetWorld();
  const Entity door = AddDoor(World()), seen = AddDoor(client);
  // Gives both worlds time to set up their doors before the first use.
  Run(20);
  for (const float side : {1.0f, -1.0f}) {
    // The player looks along z, and the door must swing the same way, so side 1 ends with z at 1
    // and side -1 with z at -1.
    Use(door, {0, 0, side});
    Run(20);
    Use(door);  // ignored while the door turns
    Run(70);
    EXPECT_NEAR(Along(World(), door).z, side, 0.001f);
    EXPECT_NEAR(Along(client, seen).z, side, 0.01f);
    EXPECT_EQ(PoseOf(client, seen).position, (Vec3{3, 0, 0}));
    // Closing uses the default look direction for both sides, so the door has to come back to x =
    // 1 wherever the player looks.
    Use(door);
    Run(90);
    EXPECT_NEAR(Along(World(), door).x, 1, 0.001f);
  }
  // Two sides with three uses each: the use that the turning door ignores is still reported as an
  // event.
  EXPECT_EQ(used.size(), 6u);
}

TEST_F(ActiveObjectTest, LockedDoorsTakeTheirKey) {
  const core::UniqueId keyTemplateId = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000017");
  const Entity door = AddDoor(World());
  // The key is set before the tag below, so the door already knows it when the lock is set up.
  World().Get<Door>(door)->KeyTemplateId = keyTemplateId;
  World().Add(door, DoorLockedServerInitializationTag());
  Run(5);
  // The lock and the turning process sit on a separate network entity, which is linked to the door
  // during the Run above.
  const Entity network = World().Get<NetworkDoorLink>(door)->NetworkDoor;
  EXPECT_TRUE(World().Get<NetworkDoor>(network)->Locked);
  Use(door);
  Run(5);
  EXPECT_FALSE(World().Has<DoorRotatingProcess>(network));

  const int32_t playerId = player->playerIds[0];
  const items::ItemPtr key = raid->BattleSession().ItemsManager().Create(keyTemplateId);
  const items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(playerId);
  items::Item& backpack = *equipment.GetItemFromSlot(items::EquipmentSlotType::Backpack);
  ASSERT_TRUE(backpack.Container()->AddItem(*key));
  items::IItemStatusProvider& statuses = *raid->BattleSession().GetItemStatusProvider(playerId);
  // The key is already in the backpack, but with the backpack marked as not inspected it must not
  // open the door.
  statuses.SetIsInspected(backpack.Id(), false);
  Use(door);
  Run(5);
  EXPECT_FALSE(World().Has<DoorRotatingProcess>(network)) << "the player hasn't found the key yet";
  statuses.SetIsInspected(backpack.Id(), true);
  // Read after the refused uses, so the last check measures the price of the successful one: a
  // single point.
  const float durability = key->GetComponent<items::DurabilityComponent>()->Durability();
  Use(door);
  Run(5);
  // One use does both: it takes the lock off and starts the turn, with no second use needed.
  EXPECT_TRUE(World().Has<DoorRotatingProcess>(network));
  EXPECT_FALSE(World().Get<NetworkDoor>(network)->Locked);
  EXPECT_EQ(key->GetComponent<items::DurabilityComponent>()->Durability(), durability - 1);
}

// A script's request for state 1 and the lock are handled in the same Run. The lock has to win,
// which leaves the door in 3, its LockedStateId, and not in the closed state.
TEST_F(ActiveObjectTest, LockedDoorsBeginInTheLockedState) {
  const Entity door = AddDoor(World());
  World().Add(door, engine::DynamicList<InteractiveObjectStateList>{{.StateId = 1}, {.StateId = 3}});
  World().Add(door, InteractiveObjectSetStateRequest{.StateId = 1});
  World().Add(door, DoorLockedServerInitializationTag());
  Run(5);
  EXPECT_EQ(World().Get<InteractiveObject>(door)->CurrentStateId, 3);
}

TEST_F(ActiveObjectTest, ScriptsSetParametersOfAnimators) {
  const Entity lamp =
      World().Create(ActiveObjectOnScene{.Id = 9}, AnimatorLink(), engine::DynamicList<AnimatorIntProperty>{{1, 1}},
                     engine::DynamicList<AnimatorFloatProperty>(), engine::DynamicList<AnimatorBoolProperty>());
  World().Add(lamp, engine::DynamicList<AnimatorTriggerProperty>());
  using EventArgs = SceneObjectSetAnimatorParameterEventArgs;
  EventArgs eventArgs;
  // The id selects the lamp, which was created with scene id 9.
  eventArgs.ObjectId = 9;
  eventArgs.Parameters = {{.ParameterType = EventArgs::Type::Int, .Name = "Mode", .NumberValue = -2.9f},
                          {.ParameterType = EventArgs::Type::Bool, .Name = "IsOn", .BoolValue = true}};
  events.Publish(eventArgs);
  Run(2);
  const auto& ints = *World().Get<engine::DynamicList<AnimatorIntProperty>>(lamp);
  ASSERT_EQ(ints.Count(), 1) << "new parameters replace the old list";
  // Parameters arrive by name but are stored under the hash of the name.
  EXPECT_EQ(ints[0].PropertyId, Utils::StringToHash("Mode"));
  // The number comes as a float and is cut towards zero: -2.9 becomes -2, where rounding down
  // would give -3.
  EXPECT_EQ(ints[0].Value, -2);
  EXPECT_TRUE((*World().Get<engine::DynamicList<AnimatorBoolProperty>>(lamp))[0].Value);
}

TEST_F(ActiveObjectTest, ObjectsOfQuestsAreUsedOnce) {
  const int32_t playerId = player->playerIds[0];
  engine::World& client = player->client.GetWorld();
  // The AvailableFor list starts empty, and the object has to be held for half a second before it
  // counts as used.
  const Entity object =
      World().Create(ActiveObjectOnScene{.Id = 7}, InteractiveObject(), engine::DynamicList<AvailableFor>(),
                     ContinuouslyInteractive{0.5f}, engine::DynamicList<ContinuouslyInteractionState>());
  // The client starts with the disabled form. Activation must turn it into an InteractiveObject
  // and carry EasyInteraction over.
  const Entity seen = client.Create(ActiveObjectOnScene{.Id = 7}, DisabledInteractiveObject{.EasyInteraction = true});
  World().Create(ActivateObjectOnSceneRequest{7, playerId});
  Run(10);
  ASSERT_TRUE(client.Has<InteractiveObject>(seen));
  EXPECT_TRUE(client.Get<InteractiveObject>(seen)->EasyInteraction);

  auto& character = *World().Get<CharacterState>(CharacterOf(*player));
  // Ten ticks are enough to start the interaction but not to finish it, so the character is caught
  // in the middle.
  Use(object);
  Run(10);
  EXPECT_EQ(character.Action, CharacterBase::Action::PerformingInteraction);
  character.SetAction(CharacterBase::Action::None, 0, 0);  // the player lets go of the object
  Run(60);
  // Far more than half a second's hold is given, but a use that was broken off must neither
  // complete later nor send its event.
  EXPECT_TRUE(used.empty());
  Use(object);
  Run(60);
  // The second, uninterrupted hold gives exactly one event. Afterwards the player is off the
  // AvailableFor list and the client's copy can't be used any more.
  EXPECT_EQ(used, std::vector{7});
  EXPECT_EQ(character.Action, CharacterBase::Action::None);
  EXPECT_TRUE(World().Get<engine::DynamicList<AvailableFor>>(object)->IsEmpty());
  EXPECT_FALSE(client.Has<InteractiveObject>(seen));
}

// The trigger takes the lamp from state 1 to state 2 when it is used from the back. State 2
// disables the lamp and, after half a second, leads back to state 1 without another use.
TEST_F(ActiveObjectTest, ObjectsChangeStateWhenUsedAndOverTime) {
  const Entity lamp =
      World().Create(engine::Position{{0, 0, 1}}, InteractiveObject{.CurrentStateId = 1},
                     engine::DynamicList<InteractiveObjectStateList>{
                         {.StateId = 1}, {.StateId = 2, .IsDisabled = true, .StateDuration = 0.5f, .NextStateId = 1}},
                     engine::DynamicList<InteractionTrigger>{{1, 2, InteractionSide::Back}});
  const auto& state = *World().Get<InteractiveObject>(lamp);
  Use(lamp);  // from behind the lamp
  Run(5);
  EXPECT_EQ(state.CurrentStateId, 2);
  EXPECT_TRUE(state.IsDisabled);
  Run(40);
  EXPECT_EQ(state.CurrentStateId, 1);
  EXPECT_FALSE(state.IsDisabled);
  // With the lamp on the other side, the player now stands in front of it. The sole trigger asks
  // for the back, so the use changes nothing.
  World().Get<engine::Position>(lamp)->value.z = -1;
  Use(lamp);
  Run(5);
  EXPECT_EQ(state.CurrentStateId, 1);
}

}  // namespace
}  // namespace battle
