#include "agents/AgentFixture.h"
#include "ai/navigation/MapAuthoring.h"
#include "ai/navigation/NavigationServices.h"
#include "ai/navigation/NavmeshManager.h"
#include "ai/navigation/NavmeshQuerySystemBase.h"
#include "ai/perception/AiCharacterInfoUpdateSystem.h"
#include "ai/perception/AiSightHandleSystem.h"
#include "battle/rules/character/CharacterRequests.h"
#include "battle/rules/character/HitColliders.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/world/SpawnPoints.h"
#include "engine/entity/Transforms.h"
#include "engine/files/Files.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/physics/PhysicsHistory.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/Replicas.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/testing/DesignText.h"
#include "engine/testing/TestFrames.h"
#include "items/equipment/Equipment.h"
#include "navigation/FlatGround.h"
#include "net/rpc/OperationChannel.h"
#include "net/world/InjectionExtensions.h"

// A guard as the program has them, on open ground, with a rifle, a pistol, and another magazine for each.
namespace ai {

using engine::Vec3;

class BotFight : public AgentTest {
 protected:
  BotFight() {
    LoadOwn(scripts);
    LoadOwn(settings);
    LoadOwn(sounds);
    LoadOwn(weapons);

    World().SetSingle(battle::BattleSessionAccessPoint{&*session});
    World().SetSingle(engine::LagCompensation{.server = 8});
    World().SetSingle(MapNavMesh{FlatGround()});
    World().Create(engine::Position{{0, -0.5f, 0}}, engine::InPhysics(),
                   engine::Collider::Box({.size = {80, 1, 80}}, {.belongsTo = 1}));
    engine::SystemGroup& senses = AddSystems();
    Put<AiCharacterInfoUpdateSystem>(senses);
    Put<AiSightHandleSystem>(senses);
    Put<NavmeshQuerySystemBase>(senses);
    engine::ScopeBuilder builder(aiScope.get());
    builder.Instance(World());
    builder.Instance(channel->Processor());
    battle::AddRaidItemServices(builder);
    AddNavigation(builder);
    services = builder.Build();
    services->Get<NavmeshManager>().Initialize();
    navmesh.isInitialized = true;
    bench->AddClient();  // nothing moves before there is one
    net::InjectInWorld(*services, World());
  }

  ~BotFight() override { World().SetSingle(battle::BattleSessionAccessPoint()); }

  template <class Repository>
  void LoadOwn(Repository& repository) {
    const std::string file = "Repositories/" + std::string(repository.FilePath());
    Load(repository, engine::ReadText(engine::PackagedFolder(), file).value());
  }

  void Run(int count) {
    while (count--) {
      frames.Host().Step(1 / 60.0);  // scripts wait by its clock
      bench->Frame();
      events.ProcessEvents(1 / 60.0f);
    }
  }
  // With a body that can be hit.
  Entity AddCharacter(int32_t playerId, Vec3 position, Entity bot = {}) {
    World().Create(battle::CharacterSpawnRequest{.ConnectionEntity = bot,
                                                 .TemplateId = session->GetCharacterPlatformId(playerId),
                                                 .PlayerId = playerId,
                                                 .Position = position,
                                                 .UnderAiControl = static_cast<bool>(bot),
                                                 .AiOwner = bot});
    Run(6);
    const Entity character = session->GetPlayerEntity(playerId);
    const Entity body = battle::AddHitCollider(
        World(), character, engine::Collider::Box({.center = {0, 1.2f, 0}, .size = {1, 2.4f, 1}}, battle::kHitBoxes));
    World().Add(body, battle::BodyPartLink{.Id = 0});
    return character;
  }
  // That outlasts the test.
  Entity AddTarget(int32_t playerId, Vec3 position) {
    AddPlayer(playerId);
    const Entity character = AddCharacter(playerId, position);
    for (battle::BodyPart& part : *World().Get<battle::BodyPartsList>(character))
      part.State.Health = part.State.MaxHealth = 1e6f;
    return character;
  }
  AIAgent& AddBot(int32_t playerId, Entity route = {}) {
    AddPlayer(playerId);
    const Entity bot = World().Create(
        AIControllerComponent{.PlayerId = playerId, .SpawnLookDirection = Vec3::Forward()}, AIWeaponState(),
        engine::CommandTarget(),
        AIAgentSpawnRequest{
            .AiSettingsId = settings.GetAllData()[0]->Id, .PlayerId = playerId, .PatrolWaypointsEntity = route});
    Run(6);
    AddCharacter(playerId, {}, bot);
    return *Manager().TryGetAiAgent(playerId);
  }
  Vec3 PositionOf(Entity character) { return World().Get<engine::Position>(character)->value; }
  float HealthOf(Entity character) {
    float sum = 0;
    for (const battle::BodyPart& part : *World().Get<battle::BodyPartsList>(character)) sum += part.State.Health;
    return sum;
  }

  std::unique_ptr<engine::Scope> services;
};

TEST_F(BotFight, AGuardOnItsRoundTurnsToWhomItSeesAndShootsHim) {
  const Entity route = World().Create(battle::SpawnPointWaypointsList{{{0, 0, 4}}, {{0, 0, 8}}});
  const AIAgent& bot = AddBot(1, route);
  Run(240);
  EXPECT_GT(PositionOf(bot.CharacterEntity).z, 2) << log.Text();
  EXPECT_FALSE(bot.EnemyInfo);

  const Entity enemy = AddTarget(2, {12, 0, 16});
  const float health = HealthOf(enemy);
  for (int i = 0; i < 20 && HealthOf(enemy) == health; ++i) Run(60);
  Run(60);  // it may hit while it still turns
  ASSERT_TRUE(bot.EnemyInfo) << log.Text();
  EXPECT_EQ(bot.EnemyInfo->CharacterEntity, enemy);
  const Vec3 way = engine::Normalize(PositionOf(enemy) - PositionOf(bot.CharacterEntity));
  EXPECT_GT(engine::Dot(engine::ForwardOf(World().Get<engine::Rotation>(bot.CharacterEntity)->value), way), 0.95f);
  EXPECT_GT(bot.WeaponState.LastFireTick, 0u);
  EXPECT_LT(HealthOf(enemy), health);
}

TEST_F(BotFight, AGuardGoesToWhereItHeardShotsAndBackToItsPost) {
  AIAgent& bot = AddBot(1);
  Run(60);
  const Vec3 post = PositionOf(bot.CharacterEntity), shooter{-15, 0, -20};  // behind it
  for (int32_t i = 0; i < 4; ++i)
    bot.SoundEventList.push_back({.OwnerId = 7, .Handle = {i, 1}, .SoundId = 10, .Category = 2, .Position = shooter});
  Run(30);
  bot.SoundEventList.clear();
  EXPECT_EQ(bot.CurrentAlertStateId, AiAlertStateId::Alert) << log.Text();
  const auto comesNear = [&](Vec3 point, float distance) {
    for (int i = 0; i < 40 && engine::Distance(PositionOf(bot.CharacterEntity), point) > distance; ++i) Run(60);
    return engine::Distance(PositionOf(bot.CharacterEntity), point) <= distance;
  };
  EXPECT_TRUE(comesNear(shooter, 8)) << log.Text();
  EXPECT_TRUE(comesNear(post, 1)) << log.Text();
  EXPECT_EQ(bot.CurrentAlertStateId, AiAlertStateId::Calm);
}

TEST_F(BotFight, AGuardEmptiesItsRifleReloadsItAndThenDrawsItsPistol) {
  const AIAgent& bot = AddBot(1);
  AddTarget(2, {0, 0, 12});
  const auto held = [&] { return bot.Controller.ActiveEquipmentId; };
  const auto in = [&](items::EquipmentSlotType slot) { return bot.Equipment.GetItemFromSlot(slot)->Id(); };
  int reloads = 0;
  for (int i = 0; i < 1200 && held() != in(items::EquipmentSlotType::Handgun); ++i) {
    const bool wasReloading = bot.WeaponState.IsReloading;
    Run(6);
    reloads += !wasReloading && bot.WeaponState.IsReloading;
  }
  EXPECT_EQ(held(), in(items::EquipmentSlotType::Handgun)) << log.Text();
  EXPECT_GE(reloads, 1);
}

TEST_F(BotFight, ABotInARangeFightShootsUntilItHasToReload) {
  const UniqueId scriptId = *UniqueId::Parse("00000000-0000-0000-0000-000000000005");
  std::string text = engine::ReadText(engine::PackagedFolder(), "Repositories/ai_behavior_scripts.json").value();
  text.replace(text.rfind(']'), 1, engine::WithTypeIds(R"(, {"$type": "@BehaviorTreeScriptData",
      "Id": "00000000-0000-0000-0000-000000000005", "ForSubtree": true, "RootNode":
      {"$type": "@RangeFightBehaviorState", "_interruptActions": [{"$type": "@TakeRangeWeaponAction"}]}}])"));
  Load(scripts, text);
  const_cast<AISettingsData&>(*settings.GetAllData()[0]).BehaviorSettings.FightBehaviorScriptId = scriptId;
  const AIAgent& bot = AddBot(1);
  const Entity enemy = AddTarget(2, {0, 0, 12});
  const float health = HealthOf(enemy);
  bool wasFighting = false;
  for (int i = 0; i < 600 && !bot.WeaponState.IsOutOfAmmo(); ++i) {
    Run(6);
    wasFighting |= bot.Controller.State == AIState::Fight;
  }
  EXPECT_TRUE(wasFighting);
  EXPECT_LT(HealthOf(enemy), health);
  EXPECT_TRUE(bot.WeaponState.IsOutOfAmmo()) << log.Text();
  Run(6);
  EXPECT_EQ(bot.Controller.State, AIState::None);
}

}  // namespace ai
