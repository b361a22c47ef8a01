/*
 * Runs the script nodes that call for bots or count them, and inspects the spawn events they send
 * instead of real spawned bots. A node is fed constants or blackboard variables, updated once, and
 * the event queue is then processed so that the events land in a shared list. Spawning in an area
 * takes a further step: a world system has to update after the node, and the queue has to be
 * processed again, before the events arrive.
 */
#include "ai/navigation/AreaUtils.h"
#include "ai/spawn/SpawnBotNodes.h"
#include "ai/spawn/SpawnBotsInAreaSystem.h"
#include "aitest/BotFight.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/ISceneObjectManager.h"
#include "battle/rules/world/SpawnPoints.h"
#include "core/events/EventManager.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/scope/ScopeBuilder.h"
#include "meta/guidance/SceneObjectId.h"
#include "net/world/InjectionExtensions.h"

namespace ai {

using core::NodeState;
using engine::Vec3;

class SpawnFromScripts : public BotFight {
 protected:
  SpawnFromScripts() {
    // Registered under this object as the key, so the destructor can remove the handler before the
    // list it fills is gone.
    events.Subscribe<SpawnBotEventArgs>([this](const auto& event) { bots.push_back(event); }, this);
    // The nodes look up the owning player under this id, which is why the events carry 7.
    variables.Add(Constants().BlackboardSettings.RuntimePropertyIds.OwnerPlayerId,
                  std::make_shared<core::IntegerProperty>(7));
  }
  ~SpawnFromScripts() override { events.UnsubscribeByKey(this); }

  template <class Node>
  NodeState Run(typename Node::ReadonlyData data) {
    const auto node = Node::Make(std::move(data));
    node->InitializeFrom(Manager().Context(), variables);
    const NodeState result = node->Update();
    // Events wait in a queue after Update; without this the list would still be empty when the
    // test checks it.
    events.ProcessEvents(0);
    return result;
  }
  template <class Property, class... Values>
  static core::BlackboardPropertyParam<Property> Constant(Values... values) {
    // Puts the value into the parameter itself, so no blackboard variable is needed.
    return {{.PropertyValue = std::make_shared<Property>(values...)}};
  }
  template <class List, class Element, class T>
  static core::BlackboardPropertyParam<List> ListOf(const std::vector<T>& values) {
    auto list = std::make_shared<List>();
    // The list's value is optional and must exist before elements are added. It also makes an
    // empty input an empty list rather than an unset one.
    list->Value.emplace();
    for (const T& value : values) list->Value->push_back(std::make_shared<Element>(value));
    return {{.PropertyValue = list}};
  }
  static std::shared_ptr<meta::SceneObjectId> PointId(const UniqueId& id) {
    auto point = std::make_shared<meta::SceneObjectId>();
    point->ObjectType = meta::SceneObjectType::BotSpawnPoint;
    // The id alone identifies the point; where it lies is up to the scene object manager in use.
    point->BotSpawnPointId = id;
    return point;
  }

  core::Blackboard variables;
  std::vector<SpawnBotEventArgs> bots;
};

TEST_F(SpawnFromScripts, AllSpawnPointsAreUsedBeforeAnyRepeats) {
  const std::vector<UniqueId> presets{UniqueId::New(), UniqueId::New()};
  std::vector<std::shared_ptr<meta::SceneObjectId>> points;
  // Half as many points as bots, so each point has to serve twice.
  for (int i = 0; i < 3; ++i) points.push_back(PointId(UniqueId::New()));
  const auto spawn = [&](std::vector<int32_t> chances) {
    return Run<SpawnBotsNode>(
        {.CountParam = Constant<core::IntegerProperty>(6),
         .BotSpawnPointIdsParam = ListOf<meta::ListSceneObjectIdProperty, meta::SceneObjectIdProperty>(points),
         .BotPresetIdsParam = ListOf<ListBotPresetIdProperty, BotPresetIdProperty>(presets),
         .BotPresetChancesParam = ListOf<core::ListIntegerProperty, core::IntegerProperty>(chances)});
  };
  // A chance of 0 rules the second preset out, which makes the otherwise random choice certain.
  ASSERT_EQ(spawn({100, 0}), NodeState::Success) << log.Text();
  ASSERT_EQ(bots.size(), 6u);
  // Bots 0 to 2 and 3 to 5 form two rounds. The order within a round is open, but three different
  // ids in each show that no point repeats early.
  for (const size_t first : {0, 3}) {
    std::set<UniqueId> used;
    for (size_t i = first; i < first + 3; ++i) used.insert(bots[i].BotSpawnPointId);
    EXPECT_EQ(used.size(), 3u);
  }
  for (const SpawnBotEventArgs& bot : bots) {
    EXPECT_EQ(bot.BotPresetId, presets[0]);
    EXPECT_EQ(bot.PlayerId, 7);
  }
  // With no chance above 0 there is nothing to choose from. A negative chance fails as well, even
  // though -1 and 2 add up to a positive sum.
  EXPECT_EQ(spawn({0, 0}), NodeState::Failure);
  EXPECT_EQ(spawn({-1, 2}), NodeState::Failure);
}

TEST_F(SpawnFromScripts, TheOlderNodeCallsOneBotForEachPoint) {
  const UniqueId preset = UniqueId::New(), settingsId = UniqueId::New(), first = UniqueId::New(),
                 second = UniqueId::New();
  // The first preset has chance 0 and can't be chosen. The second point carries a settings id
  // without the override flag, to show that the flag decides and not the id.
  ASSERT_EQ(Run<SpawnBotNodeDeprecated>(
                {{{.BotSpawnPointId = first,
                   .Tags = {4},
                   .BotPresets = {{.BotPresetId = UniqueId::New(), .Chance = 0},
                                  {.BotPresetId = preset, .OverrideSettingsId = true, .AiSettingsId = settingsId}}},
                  {.BotSpawnPointId = second, .BotPresets = {{.BotPresetId = preset, .AiSettingsId = settingsId}}}}}),
            NodeState::Success);
  ASSERT_EQ(bots.size(), 2u);
  EXPECT_EQ(bots[0].BotSpawnPointId, first);
  EXPECT_EQ(bots[0].BotPresetId, preset);
  EXPECT_EQ(bots[0].Tags, std::vector{4});
  EXPECT_EQ(bots[0].OverrideAiSettingsId, settingsId);
  // The id given for the second point is dropped, since its preset doesn't ask for an override.
  EXPECT_TRUE(bots[1].OverrideAiSettingsId.IsEmpty());
}

TEST_F(SpawnFromScripts, BotsAreCountedByTheirArea) {
  struct OnePoint final : battle::ISceneObjectManager {
    Entity point;
    // Answers with the same point for any id, so the tests can use freshly made ids.
    Entity FindBotSpawnPoint(const UniqueId&) const override { return point; }
  } places;
  const Entity area = World().Create();
  places.point = World().Create(battle::AIPlayerSpawnPoint{.GuardAreaEntity = area});
  // The session is set up again so that it looks up points in places.
  session->InitializeFrom(*repositories, session->GameplayConstantsData(), places, nullptr);
  // Two bots, one of them in the area, and a target that is never marked as a bot. Counting
  // without an area must give 2, counting with it 1.
  AddBot(1, {.GuardAreaEntity = area});
  AddBot(2, {}, {5, 0, 0});
  AddTarget(3, {0, 0, 30});
  for (const int32_t id : {1, 2}) session->SetPlayerIsBot(id, true);
  const auto count = std::make_shared<core::IntegerProperty>();
  const UniqueId countId = UniqueId::New();
  variables.Add(countId, count);
  // The result goes the other way here: the parameter names a variable, and the node writes into
  // the property registered under that id.
  const core::BlackboardPropertyParam<core::IntegerProperty> output{
      {.UseValueFromBlackboard = true, .PropertyId = countId}};
  EXPECT_EQ(Run<CalculateBotsCountNode>({.OutputParam = output}), NodeState::Success);
  EXPECT_EQ(count->Value, 2);
  // An unknown id is enough, because any id leads to the point whose guard area is the one of the
  // first bot.
  const std::vector points{PointId(UniqueId::New())};
  EXPECT_EQ(Run<CalculateBotsCountNode>(
                {.AreaIdsParam = ListOf<meta::ListSceneObjectIdProperty, meta::SceneObjectIdProperty>(points),
                 .OutputParam = output}),
            NodeState::Success);
  EXPECT_EQ(count->Value, 1);
}

TEST_F(SpawnFromScripts, BotsInAnAreaComeNearPlayersAndFaceThem) {
  struct OnePoint final : battle::ISceneObjectManager {
    Entity point;
    Entity FindBotSpawnPoint(const UniqueId&) const override { return point; }
  } places;
  AreaBoxesList boxes;
  boxes.Add({.Center = {0, 0, 0}, .Extents = {20, 1, 20}});
  // The bounds enclose exactly the one box: its extents reach 20 to either side of the centre, and
  // 1 up and down.
  const Entity area = World().Create(AreaBounds{{{-20, -1, -20}, {20, 1, 20}}});
  World().Add(area, std::move(boxes));
  places.point = World().Create(battle::AIPlayerSpawnPoint{.GuardAreaEntity = area});
  engine::ScopeBuilder builder(services.get());
  builder.Instance(places).As<battle::ISceneObjectManager>();
  const std::unique_ptr<engine::Scope> withPlaces = builder.Build();
  // Created before the injection, so that it is there to receive the scope with places.
  auto& system = World().GetOrCreate<SpawnBotsInAreaSystem>();
  net::InjectInWorld(*withPlaces, World());

  const Vec3 player{5, 0, 5};
  // The player has to stand in the world before the system looks for somebody to place the bots
  // near.
  AddTarget(2, player);
  core::PlayerPropertyParam humans;
  humans._data.PlayerType = core::PlayerSelectionType::AnyHumanPlayer;
  ASSERT_EQ(
      Run<SpawnBotInAreaNode>({.BotSpawnPointIdParam = Constant<meta::SceneObjectIdProperty>(PointId(UniqueId::New())),
                               .BotPresetIdParam = Constant<BotPresetIdProperty>(UniqueId::New()),
                               .CountParam = Constant<core::IntegerProperty>(3),
                               .SpawnOnGroundParam = Constant<core::BooleanProperty>(true),
                               .NearPlayerParam = Constant<core::BooleanProperty>(true),
                               .PlayerPropertyParam = humans,
                               .MinDistanceToPlayerParam = Constant<core::FloatProperty>(3.0f),
                               .MaxDistanceToPlayerParam = Constant<core::FloatProperty>(8.0f)}),
      NodeState::Success);
  // The node's Success means only that the request was accepted. This update picks the places, and
  // the events it sends need their own round of processing.
  system.Update();
  events.ProcessEvents(0);
  ASSERT_EQ(bots.size(), 3u) << log.Text();
  for (const SpawnBotEventArgs& bot : bots) {
    const Vec3 way = player - core::ToVector3(*bot.OverridePosition);
    // The limits are looser than the 3 and 8 asked for, leaving room for the final position to
    // differ somewhat from the distance that was picked.
    EXPECT_GT(engine::Length(way), 2.5f);
    EXPECT_LT(engine::Length(way), 12);
    const Vec3 forward = engine::ForwardOf(engine::Quat::Euler(0, bot.OverrideRotation->Y, 0));
    // The turn is about the vertical axis alone. A dot product of 0.98 allows about 11 degrees
    // between the bot's view and the way to the player.
    EXPECT_GT(engine::Dot(forward, engine::Normalize(way)), 0.98f);
  }
}

}  // namespace ai
