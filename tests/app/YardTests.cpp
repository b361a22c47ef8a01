/*
 * Plays short scenes on the yard's map: ways, gas, ladders, valves, doors, keys and guards. The
 * tests put the player somewhere, use or wear things, and then step the program until a condition
 * holds or the wait runs out. Several conditions also act in each step, for example by putting the
 * player back in place or hitting a guard again, since the simulation could otherwise undo what
 * the test set up. The fixture adds the search for a guard and the hits that provoke it.
 */
#include <set>

#include "MapFixture.h"
#include "ai/agents/AiComponents.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/state/WeaponState.h"
#include "battle/rules/world/CollisionCasts.h"
#include "battle/rules/world/Doors.h"
#include "battle/rules/zones/Highlights.h"
#include "engine/physics/CollisionWorld.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/render/Renderers.h"
#include "ui/guidance/HighlightWaypointUpdateSystem.h"
#include "ui/guidance/NavMeshPathRefiner.h"
#include "ui/hud/CharacterTabsController.h"

namespace app {

// Tests the refinery yard's doors, valves and gas.
class YardTest : public MapTest {
 protected:
  YardTest() : MapTest("Scenes/Yard.scene", 6) {}

  // Returns the guard whose round begins there, null when it doesn't come. The player can't die from now on.
  Entity FindGuard(Vec3 place) {
    MakePlayerImmortal();
    Entity guard;
    StepUntil([&] {
      Each(World().NewQuery().All<ai::AIControllerComponent>(), [&](Entity bot) {
        // Compares where the guard was spawned, not where it is, so a guard that has already
        // walked off is still found.
        if (Distance(World().Get<ai::AIControllerComponent>(bot)->SpawnPosition, place) < 1) guard = bot;
      });
      return guard != Entity();
    });
    // Still empty when the wait ran out, so callers have to check it before use.
    return guard;
  }
  // Called in each step: the player hits the guard every few seconds.
  void Provoke(Entity guard, float damage) {
    if (World().Tick() < _nextHit) return;
    // Enters the hit into the guard's own list, with no shot fired. As _nextHit starts at 0, the
    // first call hits at once; the next hit follows 200 ticks later at the earliest.
    World().Get<ai::AIDamageHitList>(guard)->Add({.Assaulter = Player(), .HitDamageApplied = damage});
    _nextHit = World().Tick() + 200;
  }

 private:
  uint32_t _nextHit = 0;
};

TEST_F(YardTest, WaysLeadToAllPlacesOfQuests) {
  ai::NavmeshManager navmesh(World());
  Each(World().NewQuery().All<battle::Location, engine::Position>(), [&](Entity location) {
    const Vec3 place = PoseOf(World(), location).position;
    const auto path = navmesh.CalculateNavmeshPath({0, 0, 0}, place);
    ASSERT_TRUE(path->IsValid());
    EXPECT_LT(Distance(path->Corners.back(), place), 3);
  });
}

TEST_F(YardTest, TheWayThatPlayersSeeLeadsThroughNoWall) {
  MakePlayerImmortal();
  engine::World& world = Client().World();
  world.Create(engine::Position{{22, 0, 20}}, battle::HighlightWaypoint{.Enabled = true});
  const auto& guidance = *world.Find<ui::HighlightWaypointUpdateSystem>();
  const std::pair<const char*, Vec3> places[] = {{"strong room", {18.6f, 0, 3.5f}},
                                                 {"beside the strong room's door", {21.8f, 0, 5.5f}},
                                                 {"behind the pumps", {-26, 0, -17.45f}}};
  for (const auto& [name, place] : places) {
    const std::vector<Vec3>* way = nullptr;
    EXPECT_TRUE(StepUntil([&] {
      Bring(place);
      const auto* highlight = guidance.GetActiveWaypointHighlight();
      way = highlight ? &highlight->Corners : nullptr;
      // The way may be updated some time after the player moves. Its start has to lie near the new
      // place, or the corners of the previous place would be checked.
      return way && way->size() > 1 && Distance(way->front(), place) < 0.3f;
    })) << name;
    for (size_t i = 1; way && i < way->size(); ++i) {
      const Vec3 knee{0, 0.5f, 0};
      std::vector<engine::CollisionHit> hits;
      // Collects everything on the leg at knee height, not just the first hit, since a closed door
      // may hide a wall behind it. Only doors may be in the way.
      world.Physics().Collisions().CastRay((*way)[i - 1] + knee, (*way)[i] + knee, ui::kGroundRay, hits);
      for (const engine::CollisionHit& hit : hits)
        EXPECT_TRUE(world.Has<battle::Door>(hit.entity)) << name << ": " << hit.position.x << ' ' << hit.position.z;
    }
  }
}

TEST_F(YardTest, AMaskKeepsOutTheGasOfTheTunnelAndOpensTheOutfall) {
  Each(World().NewQuery().All<battle::CharacterBotOwner>(), [&](Entity robber) {
    World().Get<engine::Position>(robber)->value = {30, 0, 20};
  });  // the robbers would hurt the player
  Bring({-6, 0.1f, -15});
  float health = Health();
  // A second loss shows that the gas goes on hurting and that the first wasn't a single blow.
  for (int hit = 0; hit < 2; ++hit) {
    EXPECT_TRUE(StepUntil([&] { return Health() < health; })) << log.Text();
    health = Health();
  }
  EXPECT_FALSE(IsOpen(3));
  Wear("250", items::EquipmentSlotType::Helmet);
  EXPECT_TRUE(StepUntil([&] { return IsOpen(3); })) << log.Text();
  // Read again, because the gas may have hurt the player further before the mask was on.
  health = Health();
  Pass(3);
  EXPECT_EQ(Health(), health);
}

TEST_F(YardTest, LaddersAreOfferedAtTheVeryEdgeOfTheCatwalk) {
  Bring({8, 4.1f, 7});
  Pass(1);
  // The point lies 2.5 ahead along z and 0.3 below the player's position, so the view goes down
  // past the edge.
  LookAt({8, 3.8f, 9.5f});
  EXPECT_TRUE(StepUntil([] { return IsSaid(Actions(), "Climb"); })) << log.Text();
}

TEST_F(YardTest, TheMainValveOpensTheWorksDoorAndCallsRobbers) {
  EXPECT_FALSE(IsOpen(4));
  MakePlayerImmortal();
  const auto isTold = [] {
    return IsMessage("Attention. The works door is open for 90 seconds. Robbers have heard the valve.");
  };
  Use(200, {-28.3f, 0, -15});
  EXPECT_TRUE(StepUntil([&] { return IsOpen(4) && isTold(); })) << log.Text();
  std::set<decltype(Entity::index)> known;
  EXPECT_TRUE(StepUntil([&] {
    Each(World().NewQuery().All<battle::CharacterBotOwner>(), [&](Entity bot) {
      // A bot is measured once, in the step it is first seen, because it may come nearer
      // afterwards. The first six are left out; from the seventh on, each has to appear more than
      // 10 away from the player.
      if (known.insert(bot.index).second && known.size() > 6)
        EXPECT_GT(Distance(PoseOf(World(), bot).position, PoseOf(World(), Player()).position), 10);
    });
    return CountBots() == 10;
  })) << log.Text();
  // The message has to go first, or the old one would pass for the answer to the second use.
  ASSERT_TRUE(StepUntil([&] { return !isTold(); }));
  Use(200, {-28.3f, 0, -15});
  EXPECT_TRUE(StepUntil(isTold)) << log.Text();
  EXPECT_EQ(log.Count(engine::LogLevel::Error, ""), 0) << log.Text();
}

TEST_F(YardTest, AValveIsOfferedToAPlayerWhoWalksUpToIt) {
  Bring({-27, 0, -15});
  Pass(1);
  LookAt({-29.3f, 1.1f, -15});
  // Holds the key down, so the player comes to the valve by walking and not by being placed there.
  host.Key("<Keyboard>/w", true);
  Pass(2);
  EXPECT_TRUE(IsSaid(Actions(), "Main valve")) << PoseOf(World(), Player()).position.x;
  host.Key("<Keyboard>/e", true);
  EXPECT_TRUE(StepUntil([&] {
    return World().Get<battle::CharacterState>(Player())->Action ==
           battle::CharacterBase::Action::PerformingInteraction;
  })) << log.Text();
}

TEST_F(YardTest, ABoxThatWasCutOpenIsSearchedAtOnce) {
  MakePlayerImmortal();
  Wear("184", items::EquipmentSlotType::AngleGrinder);
  Give("185");
  Bring({18.2f, 4.1f, 2.1f});
  Pass(1);
  LookAt({18.2f, 4.2f, 1.2f});
  ASSERT_TRUE(StepUntil([] { return IsSaid(Actions(), "Locked box"); })) << log.Text();
  items::ItemPtr box;
  // The looting view is given the client's own item, so the box is looked up by its place in the
  // client's world.
  Each(Client().World().NewQuery().All<battle::DroppedItem, battle::ItemLink>(), [&](Entity entity) {
    if (Distance(PoseOf(Client().World(), entity).position, {18.2f, 4, 1.2f}) < 0.5f)
      box = Client().World().Get<battle::ItemLink>(entity)->Item;
  });
  ASSERT_TRUE(box);
  Actions().InvokeAction(1);
  ASSERT_TRUE(StepUntil([&] {
    return World().Get<battle::CharacterState>(Player())->Action ==
           battle::CharacterBase::Action::PerformingContinuousOperation;
  })) << log.Text();
  Pass(0.5f);
  auto* screens = engine::FindInScenes<ui::CharacterTabsController>(engine::Search::All);
  EXPECT_TRUE(StepUntil([&] {
    if (!screens->IsVisible()) screens->ShowLootingView(*box, true);  // also while the grinder is still in hand
    // Asked in each step, since a refusal may be gone again by the time the screens open.
    EXPECT_FALSE(IsMessage("Your hands are busy."));
    return screens->IsVisible();
  })) << log.Text();
}

TEST_F(YardTest, TheWorksDoorTellsWhatOpensIt) {
  Bring({-24, 0, -20});
  EXPECT_TRUE(StepUntil([] { return IsMessage("The main valve in the pump house opens this door for 90 seconds."); }))
      << log.Text();
}

TEST_F(YardTest, TheForemanCarriesTheKeyOfTheStrongRoom) {
  const core::UniqueId key = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000251");
  int keys = 0;
  Session().TraversePlayerIds([&](int32_t playerId) {
    std::vector<items::Item*> things;
    if (Session().IsBotPlayer(playerId)) Session().GetPlayerEquipment(playerId)->GatherItems(things, true);
    // Adds up the keys of all bots, so a second carrier or a double would show as well as a
    // missing key.
    keys += static_cast<int>(std::ranges::count(things, key, &items::Item::TemplateId));
  });
  EXPECT_EQ(keys, 1);
  const auto stateAfterUse = [&] {
    // Each call uses the door again and reads its state after a short wait: 3 without the key, 2
    // with it.
    const Entity door = Use(205, {24, 0, 7.7f});
    Pass(0.5f);
    return World().Get<battle::InteractiveObject>(door)->CurrentStateId;
  };
  EXPECT_EQ(stateAfterUse(), 3) << "the door stays locked";
  Give("251");
  EXPECT_EQ(stateAfterUse(), 2) << "the door opens" << log.Text();
}

TEST_F(YardTest, NobodyFallsForEverOutsideTheMap) {
  const std::vector<Entity> robbers = engine::EntityQuery(World().NewQuery().All<battle::CharacterBotOwner>()).ToList();
  const std::array characters{Player(), robbers.front()};
  for (const Entity character : characters) World().Get<engine::Position>(character)->value = {-34, 5, 0};
  const auto isDead = [&](Entity character) { return World().Has<battle::IsDeadState>(character); };
  EXPECT_TRUE(StepUntil([&] { return std::ranges::all_of(characters, isDead); })) << log.Text();
  EXPECT_TRUE(StepUntil([] { return engine::FindInScenes<ui::EndGameEarnedExperienceView>(); })) << log.Text();
  EXPECT_GT(PoseOf(World(), robbers.front()).position.y, -5) << "the body stays there";
}

TEST_F(YardTest, TheForemanTakesCoverWhenItIsHurt) {
  const Entity foreman = FindGuard({24, 4, 6});
  ASSERT_TRUE(foreman);
  int steps = 0;
  EXPECT_TRUE(StepUntil([&] {
    Bring({14, 4.1f, 6});  // on the catwalk in front of the control room
    Provoke(foreman, 70);
    // Counts steps in a row: another state sets it back to 0, so a guard that only passes through
    // cover doesn't count. The wait ends with 16 in a row.
    steps = World().Get<ai::AIControllerComponent>(foreman)->State == ai::AIState::Cover ? steps + 1 : 0;
    return steps > 15;
  })) << log.Text();
}

// Far players don't see the lamps and screens of rooms, but they do see what stops their shots.
TEST_F(YardTest, CabinetsBeforeAGuardAreSeenFromTheTanks) {
  const Vec3 onTank{-15.8f, 8.05f, 4.8f}, guard{21.5f, 4, 5.5f};
  Bring(onTank);
  Pass(0.5f);
  engine::CollisionHit obstacle;
  // The ray runs from 1.6 above the player's feet to 1.2 above the guard's, and something has to
  // stop it before the mesh is worth looking for.
  ASSERT_TRUE(World().Physics().Collisions().CastRay(onTank + Vec3{0, 1.6f, 0}, guard + Vec3{0, 1.2f, 0},
                                                     battle::kMapRay, obstacle));
  const auto renderers = engine::FindAllInScenes<engine::MeshRenderer>(engine::Search::Active);
  EXPECT_TRUE(std::ranges::any_of(renderers,
                                  [](const engine::MeshRenderer* renderer) {
                                    return renderer->GetMesh() &&
                                           renderer->GetMesh()->Address() == "Scenes/Yard/ControlFittings.mesh";
                                  }))
      << "invisible at " << obstacle.position.x;
}

TEST_F(YardTest, GuardsShootPastTheRailingBeforeThem) {
  const Entity guard = FindGuard({20, 4, 3});
  ASSERT_TRUE(guard);
  // The guard's mind and body are separate entities: the controller is on the one, position and
  // weapon on the other.
  const Entity character = World().Get<ai::AIControllerComponent>(guard)->CharacterEntity;
  EXPECT_TRUE(StepUntil([&] {
    Bring({-1.1f, 0.05f, 1.85f});
    World().Get<engine::Position>(character)->value = {13.2f, 4.02f, 6.3f};  // a rail covers the player's eyes
    Provoke(guard, 1);
    const auto* weapon =
        World().Get<battle::WeaponInterpolatedState>(World().Get<battle::WeaponLink>(character)->Value);
    return weapon && weapon->FireTick != 0;
  })) << log.Text();
}

}  // namespace app
