/*
 * Tests the influence map, a graph of rings around a bot that is used to choose where it should
 * go. Jobs place the points on the ground, find out which edges can be walked and rate the points
 * against a threat. After that the ratings are normalized and a path is searched for a purpose
 * such as cover or shooting. The later tests send requests through InfluenceMapManager, which
 * answers them one at a time and writes the result into the caller's path.
 */
#include "ai/Register.h"
#include "ai/navigation/AiInfluenceMapUpdateSystem.h"
#include "ai/navigation/InfluenceMapChoice.h"
#include "ai/navigation/InfluenceMapManager.h"
#include "ai/navigation/InfluenceMapPlacement.h"
#include "ai/navigation/InfluenceMapRatings.h"
#include "ai/navigation/InfluenceMapWeights.h"
#include "ai/navigation/MapAuthoring.h"
#include "aitest/AgentFixture.h"
#include "aitest/FlatGround.h"
#include "battle/rules/world/Doors.h"
#include "core/config/ConfigVarManager.h"
#include "engine/entity/Worlds.h"
#include "engine/math/Vector.h"
#include "engine/physics/BodySet.h"
#include "engine/physics/Collider.h"
#include "engine/physics/CollisionWorld.h"

namespace ai {

using engine::Vec3;
using RequestState = InfluenceMapRequest::RequestState;

// A bot in the middle of a large square, with the obstacles of the test.
class InfluenceMapTest : public testing::Test {
 protected:
  InfluenceMapTest() {
    ai::RegisterConfigVars(configVars);
    configVars.ResetAllToDefault();
  }
  ~InfluenceMapTest() override { world.Dispose(); }

  // The tests vary the number of rings and the step between them, which set the reach: Rings(4, 3)
  // has its outermost points 12 m from the centre.
  static items::InfluenceMapConfiguration Rings(int32_t count, float step) {
    items::InfluenceMapConfiguration configuration;
    configuration.CirclesCount = count;
    configuration.RadiusStep = step;
    configuration.AngleCosPower = 2;
    configuration.UpperCastOffset = configuration.BottomCastOffset = 2;
    configuration.StandEyeHeight = 1.7f;
    configuration.CrouchEyeHeight = 1;
    configuration.RiskyPointDetectionDistance = 3;
    configuration.RiskyPointDetectionAngle = 60;
    configuration.MaxDistanceToCoverObstacle = 4;
    configuration.MaxSlopeOfCoverObstacle = 0.3f;
    configuration.BehindCoverDistanceOffset = 0.6f;
    configuration.BehindCoverLeftRightOffset = 0.3f;
    return configuration;
  }
  // Replaces the bodies of earlier calls, since each call hands over a new set. An empty list
  // clears the scene.
  void Put(std::initializer_list<std::pair<engine::Aabb, engine::Entity>> bodies) {
    auto set = std::make_shared<engine::BodySet>();
    set->Begin();
    for (const auto& [box, entity] : bodies)
      set->Add(entity, engine::Collider::Box({.size = box.Size()}, {.belongsTo = 1}), {box.Center(), {}});
    set->Finish();
    collisions.SetStill(set);
  }
  // A graph around the origin, rated against a threat at the given place.
  InfluenceMapGraph Rated(const items::InfluenceMapConfiguration& configuration, Vec3 threat) {
    // The jobs build on each other, so their order matters: points need a place on the ground
    // before the edges between them can be checked, and the ratings come after both.
    InfluenceMapGraph graph(configuration);
    InfluenceMapUpdatePositionJob{.CollisionWorld = collisions, .Navmesh = FlatGround().get(), .Position = {}}.Execute(
        graph);
    InfluenceMapUpdateEdgesJob{.World = world, .CollisionWorld = collisions}.Execute(graph);
    // The threat serves as influence marker and as focus point. The bot stands at the origin and
    // looks along z, with a shooting range of 40 m that includes the threats used here at 20 m.
    InfluenceMapUpdateInfoJob{
        .World = world,
        .CollisionWorld = collisions,
        .CasterEntity = {},
        .InfluenceMarkers = {{.GroundPosition = threat, .UpperPosition = threat + Vec3{0, 1.7f, 0}}},
        .OwnerPosition = {},
        .OwnerRotation = {},
        .OwnerLookDirection = Vec3::Forward(),
        .OwnerEyePosition = {0, 1.7f, 0},
        .OwnerBarrelPoint = {0, 1.5f, 0.5f},
        .FocusPoint = threat,
        .VisionDistance = 100,
        .ShotPreferredDistance = 15,
        .ShotMaxDistance = 40,
        .CoverMinHeight = 1}
        .Execute(graph);
    // Has to follow the rating, as the weights compare the rating of a point with the highest ones
    // in the graph.
    graph.CalculateNormalizationInfo();
    return graph;
  }

  core::ConfigVarManager configVars;
  // Declared before world because the initializer of world uses it.
  const engine::SystemRegistry none;
  engine::World& world = engine::Worlds::Create("Influence", engine::WorldKind::Plain, none);
  engine::CollisionWorld collisions;
};

TEST_F(InfluenceMapTest, GraphIsMadeOfRings) {
  const InfluenceMapGraph graph(Rings(3, 5));
  // Three rings of 16 points and the centre: 3 * 16 + 1 = 49.
  EXPECT_EQ(graph.Nodes.size(), 49u);
  // 48 edges run along the rings, 16 join the centre to the first ring, and each of the two gaps
  // between rings has 16 straight and 32 diagonal ones: 48 + 16 + 96 = 160.
  EXPECT_EQ(graph.Edges.size(), 160u);
  // The centre touches 16 edges but has one slot for this direction, which holds the edge from
  // point 16. That is why the loop below leaves the centre out.
  EXPECT_EQ(graph.Edges[static_cast<size_t>(graph.EdgeIndexOf(0, InfluenceMapDirection::OuterDirect))].SourceNode, 16);
  // Each point but the centre has an edge in all slots with a neighbour, and the edge begins or ends at the point.
  for (int32_t node = 1; node < 49; ++node) {
    for (int32_t direction = 0; direction < InfluenceMapGraph::kDirectionsCount; ++direction) {
      // The first ring has the centre alone on its inner side, so the two diagonal slots inwards
      // stay empty. The last ring has nothing in its three outward slots.
      const bool isInnermost = node < 17 && (direction == 1 || direction == 2);
      const bool isOutermost = node > 32 && direction > 4;
      const int32_t edge = graph.EdgeIndexOf(node, static_cast<InfluenceMapDirection>(direction));
      ASSERT_EQ(edge < 0, isInnermost || isOutermost) << node << " " << direction;
      if (edge < 0) continue;
      const InfluenceMapEdge& found = graph.Edges[static_cast<size_t>(edge)];
      EXPECT_TRUE(found.SourceNode == node || found.TargetNode == node);
    }
  }
  // Points 1 and 17 are the first of their rings and lie in the same direction, at 5 and 10 m.
  EXPECT_LT(engine::Distance(graph.Nodes[1].SourcePosition * 2, graph.Nodes[17].SourcePosition), 0.001f);
  // The first point is one step of 360 / 16 = 22.5 degrees away from the x axis: 10 * cos(22.5°) =
  // 9.2388.
  EXPECT_NEAR(graph.Nodes[17].SourcePosition.x, 9.2388f, 0.001f);
}

TEST_F(InfluenceMapTest, EdgesLeadWhereABotCanGo) {
  const engine::Entity door = world.Create(battle::Door());
  const engine::Entity wall = world.Create();
  // Seen from the centre, the point may lie 0.7 m higher but not 0.8, and 2.4 m lower but not 2.6.
  // The wall blocks even when doors may be opened, as its entity has no Door component. The door
  // blocks until opening is allowed, and then the edge is also marked as leading through it.
  struct {
    float height;  // of the first point above the rest
    engine::Entity obstacle;
    bool allowDoors;
    bool isConnected, isBehindTheDoor;
  } const cases[] = {{0, {}, false, true, false},     {0.7f, {}, false, true, false},   {0.8f, {}, false, false, false},
                     {-2.4f, {}, false, true, false}, {-2.6f, {}, false, false, false}, {0, wall, true, false, false},
                     {0, door, false, false, false},  {0, door, true, true, true}};
  for (const auto& [height, obstacle, allowDoors, isConnected, isBehindTheDoor] : cases) {
    InfluenceMapGraph graph(Rings(1, 5));
    // Sets by hand what the position job would otherwise provide, so that the edges are tested on
    // exact heights.
    for (InfluenceMapNode& node : graph.Nodes) {
      node.Position = node.SourcePosition;
      node.Ground.valid = true;
    }
    graph.Nodes[1].Position.y = height;
    // Removes the obstacle of the case before, which would otherwise still block the way.
    Put({});
    // An obstacle between the first point and the centre.
    if (obstacle) Put({{{{2, 0, 0.3f}, {2.4f, 2, 1.5f}}, obstacle}});
    InfluenceMapUpdateEdgesJob{.World = world, .CollisionWorld = collisions, .AllowDoorsOpening = allowDoors}.Execute(
        graph);
    const InfluenceMapEdge& inner =
        graph.Edges[static_cast<size_t>(graph.EdgeIndexOf(1, InfluenceMapDirection::InnerDirect))];
    EXPECT_EQ(inner.IsConnected, isConnected) << height;
    EXPECT_EQ(inner.IsBehindTheDoor, isBehindTheDoor);
    // An obstacle cuts the straight way, but the point keeps its edges along the ring. A wrong
    // height separates it from its neighbours as well, because they lie at 0.
    EXPECT_EQ(graph.Nodes[1].IsConnected, isConnected || obstacle)
        << "a point can also be reached through its neighbours";
  }
}

TEST_F(InfluenceMapTest, EdgesNeedRoomOnBothSides) {
  // Obstacles 0.2 m from the way between the first point and the centre.
  const engine::Aabb obstacles[] = {{{2, 0, -1}, {2.4f, 2, 0.61f}}, {{2, 0, 1.21f}, {2.4f, 2, 2.2f}}};
  // The straight way passes x = 2 at z = 0.83 and x = 2.4 at z = 0.99. One box ends at 0.61 and
  // the other begins at 1.21, so a thin ray along the middle would miss both. The edge must still
  // be blocked, because a body needs width. One box for each side shows that both are checked.
  for (const engine::Aabb& obstacle : obstacles) {
    InfluenceMapGraph graph(Rings(1, 5));
    for (InfluenceMapNode& node : graph.Nodes) {
      node.Position = node.SourcePosition;
      node.Ground.valid = true;
    }
    Put({{obstacle, world.Create()}});
    InfluenceMapUpdateEdgesJob{.World = world, .CollisionWorld = collisions}.Execute(graph);
    const int32_t inner = graph.EdgeIndexOf(1, InfluenceMapDirection::InnerDirect);
    EXPECT_FALSE(graph.Edges[static_cast<size_t>(inner)].IsConnected) << obstacle.max.z;
  }
}

TEST_F(InfluenceMapTest, EdgesLeadOntoNoPlatform) {
  // A platform 1 m high, 3 m from the centre.
  const engine::NavSource source{
      .vertices = {{-9, 0, -9}, {-9, 0, 9}, {3, 0, 9}, {3, 0, -9}, {3, 1, -9}, {3, 1, 9}, {9, 1, 9}, {9, 1, -9}},
      .indices = {0, 1, 2, 0, 2, 3, 4, 5, 6, 4, 6, 7},
      .areas = {}};
  const engine::NavAgent agents[] = {{}};
  const auto navmesh = engine::NavMesh::Load(engine::BuildNavMesh(source, agents).bytes);
  Put({{{{3, 0, -9}, {9, 1, 9}}, world.Create()}});
  InfluenceMapGraph graph(Rings(1, 5));
  InfluenceMapUpdatePositionJob{.CollisionWorld = collisions, .Navmesh = navmesh.get(), .Position = {}}.Execute(graph);
  InfluenceMapUpdateEdgesJob{.World = world, .CollisionWorld = collisions, .Navmesh = navmesh.get()}.Execute(graph);
  for (const InfluenceMapNode& node : graph.Nodes) {
    // Every point must have ground, so that a missing connection can be put down to the height of
    // the platform and not to a point without a floor.
    ASSERT_TRUE(node.Ground);
    // The points on the platform are linked to each other, but this isn't enough: to be connected
    // a point must be reachable from the centre, and the rise of 1 m prevents that.
    EXPECT_EQ(node.IsConnected, node.Position.y < 0.5f) << node.Position.ToString();
  }
}

TEST_F(InfluenceMapTest, BotsHideBehindWallsAndShootFromBesideThem) {
  constexpr Vec3 kThreat{0, 0, 20};
  // The wall is 6 m wide and 2.5 m high and stands between the bot at the origin and the threat at
  // z = 20.
  Put({{{{-3, 0, 7}, {3, 2.5f, 7.5f}}, world.Create()}});
  InfluenceMapGraph graph = Rated(Rings(4, 3), kThreat);
  // Looks from the threat's eyes, 1.7 m up, to a height of 1 m above the point. A ray that hits
  // anything means that the point is hidden.
  const auto isSeen = [&](Vec3 point) {
    engine::CollisionHit hit;
    return !collisions.CastRay(kThreat + Vec3{0, 1.7f, 0}, point + Vec3{0, 1, 0}, {}, hit);
  };
  for (const auto type : {InfluenceMapPointType::CoverForFightPosition, InfluenceMapPointType::CoverForFleePosition,
                          InfluenceMapPointType::CoverForSniperPosition}) {
    InfluenceMapPath path;
    FindInfluenceMapPath(graph, type, path);
    // More than one point means that the bot has to leave its place to reach the cover.
    ASSERT_GT(path.PointsCount(), 1);
    EXPECT_LT(engine::Length(path.GetPointAt(0)), 0.2f) << "the path begins at the bot";
    const Vec3 end = path.GetPointAt(path.PointsCount() - 1);
    EXPECT_FALSE(isSeen(end)) << end.ToString();
    // The cover has to be on the bot's side of the wall, whose near face is at z = 7.
    EXPECT_TRUE(end.z > 2 && end.z < 7) << end.ToString();
  }
  InfluenceMapPath path;
  // The same wall should now be avoided: the end of the path must have a free line to the threat.
  FindInfluenceMapPath(graph, InfluenceMapPointType::ShootingPosition, path);
  ASSERT_TRUE(path.IsValid());
  EXPECT_TRUE(isSeen(path.GetPointAt(path.PointsCount() - 1)));
  EXPECT_LT(engine::Length(path.GetPointAt(0)), 0.2f) << "the path to a shooting position begins at the bot";

  FindInfluenceMapPath(graph, InfluenceMapPointType::HideoutPosition, path);
  ASSERT_TRUE(path.IsValid());
  EXPECT_GT(path.GetPointAt(path.PointsCount() - 1).z, 7) << "the hideout is behind the wall, out of the bot's sight";

  FindInfluenceMapPath(graph, InfluenceMapPointType::RandomPosition, path);
  // A random position is taken from the outermost ring, 4 * 3 = 12 m away. The tolerance leaves
  // room for placing the point on the navmesh.
  EXPECT_NEAR(engine::Length(path.GetPointAt(path.PointsCount() - 1)), 12, 0.3f);
  // Two rings of 3 m reach 6 m. The path still holds the result of the search before, so this also
  // shows that a failed search leaves it invalid.
  graph = Rated(Rings(2, 3), kThreat);
  FindInfluenceMapPath(graph, InfluenceMapPointType::RandomPosition, path);
  EXPECT_FALSE(path.IsValid()) << "no point is far enough away";
}

// A fence between the first two rings, low enough to shoot over it.
TEST_F(InfluenceMapTest, BotsAreSentNowhereBehindAFence) {
  // The four boxes close a square around the bot between the rings at 3 and 6 m. At 1.1 m the
  // fence is lower than the eyes at 1.7 m and the barrel at 1.5 m, so sight and fire pass over it
  // while walking doesn't.
  const engine::Entity fence = world.Create();
  Put({{{{-4, 0, 4}, {4, 1.1f, 4.3f}}, fence},
       {{{-4, 0, -4.3f}, {4, 1.1f, -4}}, fence},
       {{{4, 0, -4}, {4.3f, 1.1f, 4}}, fence},
       {{{-4.3f, 0, -4}, {-4, 1.1f, 4}}, fence}});
  InfluenceMapGraph graph = Rated(Rings(4, 3), {0, 0, 20});
  // Points beyond the fence may rate well, but no walkable edge leads there. The ring at 3 m
  // inside the fence isn't offered as a substitute for these purposes either.
  for (const auto type : {InfluenceMapPointType::ShootingPosition, InfluenceMapPointType::HideoutPosition,
                          InfluenceMapPointType::RandomPosition}) {
    InfluenceMapPath path;
    FindInfluenceMapPath(graph, type, path);
    EXPECT_FALSE(path.IsValid()) << static_cast<int>(type);
  }
}

TEST_F(InfluenceMapTest, WeightsDependOnThePurposeOfThePoint) {
  constexpr float kNan = std::numeric_limits<float>::quiet_NaN();
  // Holds the highest ratings of a graph, by which the ratings of node are scaled: a shooting
  // range rating of 50 out of 100 counts as 0.5.
  InfluenceMapInfo most, node;
  most.ThreatRangeRating = most.ShootingRangeRating = most.CoverRangeRating = most.DistanceRating = 100;
  most.LineOfFireRating = 1;
  node.ThreatRangeRating = 25;
  node.ShootingRangeRating = 50;
  node.CoverRangeRating = 10;
  node.DistanceRating = 20;
  node.LineOfFireRating = -0.5f;
  const auto weigh = [&](WeightMethod method) { return InfluenceMapWeightCalculator::Calculate(method, node, most); };
  EXPECT_FLOAT_EQ(weigh(WeightMethod::Alert), 0.375f);
  EXPECT_FLOAT_EQ(weigh(WeightMethod::Shooting), 1.45f);
  EXPECT_FLOAT_EQ(weigh(WeightMethod::Ambush), 0);
  EXPECT_FLOAT_EQ(weigh(WeightMethod::CoverForFight), 2.95f);
  EXPECT_FLOAT_EQ(weigh(WeightMethod::CoverForFlee), 0.575f);
  // The two flags turn the result in opposite directions: the weight for an ambush goes from 0 to
  // 0.375, the one for cover in a fight from 2.95 down to 0.145.
  node.IsCoverPoint = node.IsFocusPointVisible = true;
  EXPECT_FLOAT_EQ(weigh(WeightMethod::Ambush), 0.375f);
  EXPECT_FLOAT_EQ(weigh(WeightMethod::CoverForFight), 0.145f);
  // A rating that isn't a number is left out and doesn't spoil the sum: 1.45 loses the 0.5 of the
  // shooting range and 0.95 remains.
  node.ShootingRangeRating = kNan;
  EXPECT_FLOAT_EQ(weigh(WeightMethod::Shooting), 0.95f);
  // With the highest ratings reset there is nothing to scale by, and the weight must come out as 0
  // and not as NaN.
  most = {};
  EXPECT_EQ(weigh(WeightMethod::Alert), 0);
}

// --- Requests

class InfluenceRequestTest : public AgentTest {
 protected:
  // The world must hold the navmesh before the navigation is initialized and updated.
  InfluenceRequestTest() {
    World().SetSingle(MapNavMesh{FlatGround()});
    agent = &AddAgent(1);
    navmesh.Initialize();
    Update();
  }
  // Asks for a random position each time, so that requests differ by the path they fill and by
  // their position. The path also identifies the request when it is asked for again or aborted.
  std::shared_ptr<InfluenceMapRequest> Ask(InfluenceMapPath& path, Vec3 position = {}) {
    return maps.CalculateInfluenceMap(*agent, path, {}, InfluenceMapPointType::RandomPosition, position,
                                      Vec3::Forward(), 1, false, false, {});
  }

  // This manager is updated by the tests themselves, which lets them look at the states between
  // two steps.
  InfluenceMapManager maps;
  AIAgent* agent = nullptr;
};

TEST_F(InfluenceRequestTest, RequestsAreAnsweredInTurn) {
  AISettingsData kind;
  kind.NavigationSettings.InfluenceMapRange = 20;
  // Without a number of circles in the settings of the kind, the map has a single ring at the full
  // range.
  const auto oneRing = AiInfluenceMapUpdateSystem::ConfigurationOf(agent->GlobalSettings, kind);
  EXPECT_EQ(oneRing.CirclesCount, 1);
  EXPECT_EQ(oneRing.RadiusStep, 20);
  kind.NavigationSettings.InfluenceMapCircles = 4;
  kind.NavigationSettings.InfluenceMapRange = 4;
  InfluenceMapPath first, second;
  // The agent has no map yet. The request is accepted all the same and ends in an error when its
  // turn comes.
  const auto unknown = Ask(first);
  maps.Update();
  EXPECT_EQ(unknown->State, RequestState::Error);
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Can't find influence map for AI"), 1);

  maps.AddInfluenceMapForEntity(agent->Entity,
                                AiInfluenceMapUpdateSystem::ConfigurationOf(agent->GlobalSettings, kind));
  const auto one = Ask(first);
  // A request that has ended isn't used again, so asking for the same path makes a new one.
  EXPECT_NE(one, unknown);
  EXPECT_EQ(Ask(first, {5, 0, 5}), one) << "a waiting request is used again";
  const auto two = Ask(second, {10, 0, 10});
  // One update answers one request, in the order of asking. The second path therefore needs
  // another update.
  maps.Update();
  EXPECT_EQ(one->State, RequestState::Ready);
  EXPECT_EQ(two->State, RequestState::Queued);
  ASSERT_TRUE(first.IsValid());
  maps.Update();
  EXPECT_EQ(two->State, RequestState::Ready);
  ASSERT_TRUE(second.IsValid());
  EXPECT_LT(engine::Distance(second.GetPointAt(0), {10, 0, 10}), 4.5f)
      << "the path begins on the map of the second request";
  // Answering a request also leaves its tick on the agent's controller component.
  EXPECT_EQ(World().Get<AIControllerComponent>(agent->Entity)->LastInfluenceMapTick, 100u);
}

TEST_F(InfluenceRequestTest, CanBeAborted) {
  maps.AddInfluenceMapForEntity(agent->Entity, agent->GlobalSettings.InfluenceMapSettings);
  InfluenceMapPath path;
  const auto old = Ask(path);
  maps.AbortCalculation(path);
  // The path is the same, but its aborted request can't be revived, so a new one is queued.
  const auto recent = Ask(path);
  EXPECT_NE(recent, old);
  maps.Update();
  EXPECT_EQ(old->State, RequestState::Aborted);
  // The aborted request still uses up its turn, and the new one waits for the next update.
  EXPECT_EQ(recent->State, RequestState::Queued);
  // Aborts the request while it waits. The state is checked after an update, when the manager has
  // gone through its queue.
  maps.AbortCalculation(path);
  maps.Update();
  EXPECT_EQ(recent->State, RequestState::Aborted) << "aborting a path ends its request";
}

}  // namespace ai
