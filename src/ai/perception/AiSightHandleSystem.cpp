/*
 * Decides which character each bot sees and finds suspicious. For every bot with an agent and a
 * valid position, the living characters are reduced to possible enemies, tested for distance,
 * field of view and obstacles, and one visible enemy is chosen. The choice goes to the agent's
 * blackboard, and a new enemy also enters its enemies list. The candidate list is a member that is
 * refilled for each bot, so its entries and pointers into it are valid only while that bot is
 * handled.
 */
#include "ai/perception/AiSightHandleSystem.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "ai/agents/AIAgentsManager.h"
#include "ai/agents/AIUtils.h"
#include "core/config/ConfigVar.h"
#include "engine/entity/World.h"
#include "engine/math/Vector.h"
#include "engine/physics/PhysicsStep.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "net/world/SystemGroups.h"

namespace ai {

using engine::Entity;

namespace {

// Degrees to radians (pi / 180).
constexpr float kRadians = 0.017453292f;

AIUtils::FieldOfView GetFieldOfView(const AIAgent& agent, const AICharacterInfo& info) {
  const AiVisionSettingsData& vision = agent.CurrentStateSettings().VisionSettings;
  const bool isAiming = info.IsAimDownSight();
  // The cap applies before the aiming multiplier, so aiming can reach beyond it: distances of 60
  // and 50 with a multiplier of 1.5 give 75.
  const float distance =
      std::min(vision.Distance, agent.VisionMaxDistance()) * (isAiming ? vision.AdsDistanceMultiplier : 1);
  const float angleFactor = (isAiming ? vision.AdsAngleMultiplier : 1) * kRadians;
  return {.Position = info.Position,
          .EyePosition = info.EyePosition,
          .LookRotation = info.LookRotation,
          .DistanceSq = distance * distance,
          .VerticalAngle = vision.VerticalAngle * angleFactor,
          .HorizontalAngle = vision.HorizontalAngle * angleFactor};
}

}  // namespace

void AiSightHandleSystem::Describe(engine::TypeBuilder<AiSightHandleSystem>& t) {
  t.Base<engine::System>().Implements<engine::IInjectable>().Mark(net::kDisableInShelter);
}
void AiSightHandleSystem::Place(engine::SystemPlace& p) {
  p.In("AiDataCollectingSystemGroup").After("AiControllerStateUpdateSystem").On(engine::WorldKind::Server);
  p.Requires<net::GlobalGameTime>().NeedsServices();
}

void AiSightHandleSystem::InjectFrom(engine::Scope& scope) {
  // May leave the pointer null, in which case OnUpdate does nothing.
  _agentsManager = scope.TryGet<AIAgentsManager>();
}

void AiSightHandleSystem::OnCreate() {
  _characters = NewQuery().All<AICharacterInfo>().None<battle::IsDeadState>();
  _bots = NewQuery().All<AIControllerComponent>();
}

void AiSightHandleSystem::OnUpdate() {
  if (!_agentsManager || _characters.IsEmpty() || AIUtils::VisionDisabled->BoolValue()) return;
  // Taken once per update and shared by all bots. Dead characters are already left out by the
  // query.
  _charactersNow = _characters.ToList();
  Each(_bots, [this](Entity bot) {
    AIAgent* agent = _agentsManager->TryGetAiAgent(bot);
    if (!agent) return;
    const auto& controller = *GetWorld().Get<AIControllerComponent>(bot);
    if (agent->CurrentStateSettings().VisionDisabled) {
      // A bot whose state turns vision off forgets its suspect at once instead of keeping the last
      // one.
      agent->Blackboard.SuspiciousEntity.Reset();
    } else if (!controller.IsPositionInvalid() && GetWorld().Has<AICharacterInfo>(controller.CharacterEntity)) {
      // GatherEnemies dereferences the info of the bot's own character, so the check for it above
      // must stay.
      DetectSuspiciousCharacter(*agent, controller);
    }
  });
}

void AiSightHandleSystem::DetectSuspiciousCharacter(AIAgent& agent, const AIControllerComponent& controller) {
  const net::GameTime time = GetWorld().Single<net::GlobalGameTime>()->Time;
  SuspiciousEntityInfo& suspicious = agent.Blackboard.SuspiciousEntity;
  const EnemyInfo* chosen = GetSuspiciousCharacter(agent, controller);
  const Entity character = chosen ? chosen->Entity : Entity();
  if (character != suspicious.Entity) {
    suspicious.Entity = character;
    suspicious.DetectedTick = time.Tick;
  } else if (!chosen) {
    suspicious.Reset();
  } else {
    suspicious.Position = chosen->Position;
    suspicious.Distance =
        engine::Distance(chosen->Position, GetWorld().Get<AICharacterInfo>(controller.CharacterEntity)->Position);
    // DetectedTick stays the same while the same character is chosen, so the duration grows until
    // the choice changes or is lost.
    suspicious.Duration = time.DurationSinceTick(suspicious.DetectedTick);
  }
  if (!suspicious.Entity) return;

  std::shared_ptr<AIEnemyInfo>& enemy = agent.EnemiesList[suspicious.Entity];
  // Only an enemy not yet in the list is filled in here; an existing entry is left as it is.
  if (!enemy) {
    enemy = std::make_shared<AIEnemyInfo>(suspicious.Entity);
    enemy->LastVisiblePosition = suspicious.Position;
    enemy->InFieldOfView = true;
    enemy->Distance = suspicious.Distance;
    enemy->LastVisibleTick = time.Tick;
    enemy->BecomeVisibleTick = suspicious.DetectedTick;
  }
  // A bot that already has a target keeps it, even if it now suspects someone else.
  if (!agent.EnemyInfo) agent.SetEnemyTarget(enemy);
}

const AiSightHandleSystem::EnemyInfo* AiSightHandleSystem::GetSuspiciousCharacter(
    const AIAgent& agent, const AIControllerComponent& controller) {
  // The order matters: the cache is rebuilt for this bot, then its entries are tested, then one is
  // picked. The result points into the cache and must not be kept beyond the current bot.
  FillEnemyInfoCache(agent, controller.CharacterEntity);
  GatherEnemies(agent, controller.CharacterEntity);
  return ChooseSuspiciousCharacter(agent.Blackboard.SuspiciousEntity.Entity);
}

void AiSightHandleSystem::FillEnemyInfoCache(const AIAgent& agent, Entity ownCharacter) {
  _enemiesList.clear();
  const bool fightsBots = agent.IsFriendlyFireAllowed();
  for (const Entity character : _charactersNow) {
    const auto* info = GetWorld().Get<AICharacterInfo>(character);
    // Other bots are candidates only if friendly fire is allowed; humans always are. The bot
    // itself is left out.
    if (info && character != ownCharacter && (info->IsHuman || fightsBots))
      _enemiesList.push_back({.Entity = character, .Position = info->Position, .EyePosition = info->EyePosition});
  }
}

void AiSightHandleSystem::GatherEnemies(const AIAgent& agent, Entity ownCharacter) {
  const engine::World& world = GetWorld();
  const auto& own = *world.Get<AICharacterInfo>(ownCharacter);
  const AIUtils::FieldOfView view = GetFieldOfView(agent, own);
  for (EnemyInfo& enemy : _enemiesList) {
    const float distanceSq = engine::DistanceSquared(view.EyePosition, enemy.Position);
    // Squared distances are compared first, so the root, the angle test and the obstacle query are
    // spent only on enemies within range.
    if (view.DistanceSq < distanceSq) {
      enemy.Distance = std::numeric_limits<float>::max();
      continue;
    }
    enemy.Distance = std::sqrt(distanceSq);
    enemy.InFieldOfView = AIUtils::InFieldOfView(view, enemy.Position, enemy.EyePosition);
    // The obstacle query against the physics world is the last test and is skipped for enemies
    // outside the view.
    if (!enemy.InFieldOfView) continue;
    // Bots see through everything that their weapon pierces.
    enemy.BehindObstacle =
        AIUtils::HasObstaclesOnTheWay(world, world.Physics().Collisions(), ownCharacter, enemy.Entity, view.EyePosition,
                                      enemy.EyePosition, own.WeaponPiercingPower);
  }
}

const AiSightHandleSystem::EnemyInfo* AiSightHandleSystem::ChooseSuspiciousCharacter(Entity previous) const {
  const EnemyInfo* nearest = nullptr;
  for (const EnemyInfo& enemy : _enemiesList) {
    if (!enemy.IsVisible()) continue;
    // The previous suspect wins while it stays visible, even at distance 30 with another enemy at
    // 10. This keeps a bot from switching back and forth between characters.
    if (enemy.Entity == previous) return &enemy;
    // With equal distances the earlier entry stays. The result is null when no enemy is visible.
    if (!nearest || enemy.Distance < nearest->Distance) nearest = &enemy;
  }
  return nearest;
}

}  // namespace ai
