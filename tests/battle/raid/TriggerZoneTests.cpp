/*
 * Runs trigger zones on a raid server and checks the entities a zone lists as inside, and the
 * enter and leave events for its location. A test moves bodies by writing their positions; Run
 * then gives the server four frames to notice and delivers the waiting events. The handler appends
 * them to visits in order of arrival, so the vector is the whole history of a test.
 */
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/world/HitColliderQuery.h"
#include "battle/stage/scene/CollisionCategories.h"
#include "battletest/RaidFixture.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Bodies.h"
#include "meta/session/SessionEvents.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {
namespace {

using engine::DynamicList;
using engine::Entity;
using engine::Vec3;

// A server with a zone of 4 by 4 metres around the origin.
class TriggerZoneTest : public RaidTest {
 protected:
  TriggerZoneTest() {
    World().SetSingle(net::GlobalGameTime());
    bench->AddClient();
    events.Subscribe<meta::LocationInteractionEventArgs>(
        [this](const auto& eventArgs) { visits.push_back(eventArgs.InteractionType); }, this);
  }
  // The handler captures this, so it has to go before the fixture does.
  ~TriggerZoneTest() override { events.UnsubscribeByKey(this); }

  Entity AddZone(TriggerZone zone = {}, Vec3 position = {}) {
    zone.OverlapBox = {{-2, 0, -2}, {2, 2, 2}};
    zone.CollisionFilter = {.belongsTo = CollisionCategory::kZones, .collidesWith = CollisionCategory::kCharacters};
    // Zones made here share location 5, so a player can pass from one to another without leaving
    // the location.
    const Entity entity = World().Create(engine::Position{position}, engine::Rotation(), Location{5});
    TriggerZoneUtils::AddTriggerZone(World(), entity, zone);
    return entity;
  }
  Entity AddBody(Vec3 position) {
    return World().Create(engine::Position{position}, engine::InPhysics(), engine::Velocity(),
                          engine::Collider::Sphere({.radius = 0.1f}, {.belongsTo = CollisionCategory::kCharacters}));
  }
  void Move(Entity body, Vec3 position) { World().Get<engine::Position>(body)->value = position; }
  std::vector<Entity> Inside(Entity zone) {
    std::vector<Entity> inside;
    for (const InsideTriggerZone& element : *World().Get<DynamicList<InsideTriggerZone>>(zone))
      inside.push_back(element.Entity);
    return inside;
  }
  void Run() {
    bench->Frames(4);
    events.ProcessEvents(0);
  }

  std::vector<meta::LocationInteractionType> visits;
};

TEST_F(TriggerZoneTest, ReportsPlayersEnteringAndLeaving) {
  using enum meta::LocationInteractionType;
  const Entity zone = AddZone({.GenerateEvents = true});
  const Entity player = AddBody({9, 1, 0}), thing = AddBody({1, 1, 1});
  // The character and the player id make the difference: thing is listed as inside, too, but
  // brings no event.
  World().Add(player, CharacterBase());
  World().Add(player, net::PlayerId{3});
  Run();
  EXPECT_EQ(Inside(zone), std::vector{thing});
  Move(player, {0, 1, 0});
  Run();
  EXPECT_EQ(Inside(zone), (std::vector{thing, player}));
  EXPECT_EQ(visits, std::vector{Enter});
  Move(player, {9, 1, 0});
  Run();
  EXPECT_EQ(Inside(zone), std::vector{thing});
  EXPECT_EQ(visits, (std::vector{Enter, Leave}));
  Move(player, {0, 1, 0});
  Run();
  World().Destroy(zone);  // players leave a destroyed zone, too
  Run();
  EXPECT_EQ(visits, (std::vector{Enter, Leave, Enter, Leave}));
  // The list is gone with its zone, so Inside can't be used here: it would dereference a missing
  // component.
  EXPECT_FALSE(World().Has<DynamicList<InsideTriggerZone>>(zone));
}

TEST_F(TriggerZoneTest, PlayersLeaveALocationWithTheLastOfItsZones) {
  using enum meta::LocationInteractionType;
  // The zones reach from -2 to 2 and from 1 to 5, so they overlap between 1 and 2.
  for (const float x : {0.0f, 3.0f}) AddZone({.GenerateEvents = true}, {x, 0, 0});
  const Entity player = AddBody({0, 1, 0});
  World().Add(player, CharacterBase());
  World().Add(player, net::PlayerId{3});
  // In the first zone, in both, then in the second: no Leave may come last while one zone still
  // holds the player.
  for (const float x : {0.0f, 1.5f, 4.0f}) {
    Move(player, {x, 1, 0});
    Run();
    EXPECT_EQ(visits.back(), Enter) << x;
  }
  Move(player, {9, 1, 0});
  Run();
  EXPECT_EQ(visits.back(), Leave);
}

TEST_F(TriggerZoneTest, LimitsTheRadiusAndLooksThroughColliders) {
  const Entity zone = AddZone({.TriggerRadius = 1.5f, .HitOwnerColliderSupport = true});
  const Entity owner = World().Create();
  // Both touch the box, but the radius is 1.5: the average of 1 and 1.9 is 1.45, while the foot
  // alone is too far away.
  const Entity hand = AddBody({1, 0, 0}), foot = AddBody({1.9f, 0, 0});
  for (const Entity part : {hand, foot}) World().Add(part, HitColliderOwner{owner});
  Run();
  EXPECT_EQ(Inside(zone), std::vector{owner});  // hand and foot are near enough on average
  World().Destroy(hand);
  Run();
  EXPECT_TRUE(Inside(zone).empty());
  // GenerateEvents is off for this zone.
  EXPECT_TRUE(visits.empty());
}

}  // namespace
}  // namespace battle
