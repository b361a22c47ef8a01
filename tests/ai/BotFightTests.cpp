#include "agents/AgentFixture.h"
#include "ai/navigation/MapAuthoring.h"
#include "ai/navigation/NavigationServices.h"
#include "ai/navigation/NavmeshManager.h"
#include "ai/navigation/NavmeshQuerySystemBase.h"
#include "ai/perception/AiCharacterInfoUpdateSystem.h"
#include "ai/perception/AiSightHandleSystem.h"
#include "battle/character/CharacterRequests.h"
#include "battle/character/HitColliders.h"
#include "battle/damage/Health.h"
#include "battle/items/ItemServices.h"
#include "engine/entity/Transforms.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/physics/Bodies.h"
#include "engine/replication/PlayerCommands.h"
#include "engine/replication/Replicas.h"
#include "navigation/FlatGround.h"

// A bot with the program's own scripts and a loaded rifle, on open ground.
namespace ai {

using engine::Vec3;

class BotFight : public AgentTest {
 protected:
  BotFight() {
    Load(scripts, engine::ReadText(engine::PackagedFolder(), "Repositories/ai_behavior_scripts.json").value());
    const std::string state = R"({"VisionSettings": {"Distance": 60, "HorizontalAngle": 120, "VerticalAngle": 90,
        "AdsDistanceMultiplier": 1, "AdsAngleMultiplier": 1, "EnemyDetectingTimeoutRange": {"Min": 0.2, "Max": 0.5},
        "AnxietyIncreasePerSecondRange": {"Min": 50, "Max": 100}},
      "MovementSettings": {"MovementSpeedMultiplier": 1, "AdsMovementSpeedMultiplier": 1,
        "TurnAroundSpeedMultiplier": 1, "ChangeDirectionSpeedMultiplier": 1, "SideWalkAngleThreshold": 180,
        "SideWalkMaxInputSpeed": 1, "BackWalkAngleThreshold": 180, "BackWalkMaxInputSpeed": 1},
      "AlertLevelSettings": {"EnterStateLevel": 20, "LeaveStateLevel": 10}})";
    Load(settings, R"([{"Id": "00000000-0000-0000-0000-000000000002", "AllowRangeFight": true, "AllowMovement": true,
      "SoundsHearingSettingsId": "00000000-0000-0000-0000-000000000003",
      "WeaponsHandlingSettingsId": "00000000-0000-0000-0000-000000000004",
      "RangeFightSettings": {"AccuracyBase": 1, "AccuracyDistanceRange": {"Min": 0, "Max": 60},
        "AccuracyMultiplierRange": {"Min": 1, "Max": 1}},
      "BehaviorSettings": {"UpdateBehaviorScriptId": "b07a0000-0000-4000-8000-000000000002"},
      "CalmStateSettings": )" +
                       state + R"(, "AlertStateSettings": )" + state + R"(, "FightStateSettings": )" + state + "}]");
    Load(weapons, R"([{"Id": "00000000-0000-0000-0000-000000000004", "AiWeaponsHandlingSettings": [
      {"FiringSettings": {"FireMode": 2, "AttackDelayRange": {"Min": 0.5, "Max": 0.5},
        "BurstLengthRange": {"Min": 3, "Max": 3}}, "AimingSettings": {"MinAccuracy": 1},
       "BodyPartTargetSettings": [{"BodyPartId": 2, "HitChance": 1}]}]}])");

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

  void Run(int frames) {
    while (frames--) {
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
    World().Add(body, battle::BodyPartLink{.Id = 2});
    return character;
  }
  AIAgent& AddBot(int32_t playerId, Entity route = {}) {
    AddPlayer(playerId);
    const Entity bot = World().Create(
        AIControllerComponent{.PlayerId = playerId}, AIWeaponState(), engine::CommandTarget(),
        AIAgentSpawnRequest{
            .AiSettingsId = settings.GetAllData()[0]->Id, .PlayerId = playerId, .PatrolWaypointsEntity = route});
    Run(6);
    AddCharacter(playerId, {}, bot);
    AIAgent& agent = *Manager().TryGetAiAgent(playerId);
    const_cast<items::AIGlobalSettings&>(agent.GlobalSettings).DestinationArriveDistance = 0.5f;
    return agent;
  }
  float HealthOf(Entity character) {
    float sum = 0;
    for (const battle::BodyPart& part : *World().Get<battle::BodyPartsList>(character)) sum += part.State.Health;
    return sum;
  }

  std::unique_ptr<engine::Scope> services;
};

TEST_F(BotFight, ABotOnPatrolTurnsToWhomItSeesAndShootsHim) {
  const Entity route = World().Create(SpawnPointWaypointsList{{{0, 0, 4}}, {{0, 0, 8}}});
  const AIAgent& bot = AddBot(1, route);
  Run(180);
  const auto positionOf = [this](Entity character) { return World().Get<engine::Position>(character)->value; };
  EXPECT_GT(positionOf(bot.CharacterEntity).z, 2) << log.Text();
  EXPECT_FALSE(bot.EnemyInfo);

  AddPlayer(2);
  const Entity enemy = AddCharacter(2, {12, 0, 16});
  const float health = HealthOf(enemy);
  for (int i = 0; i < 20 && HealthOf(enemy) == health; ++i) Run(60);
  Run(60);  // it may hit while it still turns
  ASSERT_TRUE(bot.EnemyInfo) << log.Text();
  EXPECT_EQ(bot.EnemyInfo->CharacterEntity, enemy);
  const Vec3 way = engine::Normalize(positionOf(enemy) - positionOf(bot.CharacterEntity));
  EXPECT_GT(engine::Dot(engine::ForwardOf(World().Get<engine::Rotation>(bot.CharacterEntity)->value), way), 0.95f);
  EXPECT_GT(bot.WeaponState.LastFireTick, 0u);
  EXPECT_LT(HealthOf(enemy), health);
}

}  // namespace ai
