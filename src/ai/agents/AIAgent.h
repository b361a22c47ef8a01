#pragma once

#include <cstdint>
#include <memory>
#include <set>
#include <vector>

#include "ai/agents/AiComponents.h"
#include "ai/agents/AiRecords.h"
#include "ai/agents/Squads.h"
#include "ai/agents/SuspectAreas.h"
#include "ai/navigation/InfluenceMaps.h"
#include "ai/perception/SoundSensor.h"
#include "ai/settings/AiSettings.h"
#include "battle/rules/state/CharacterState.h"
#include "core/scripting/BehaviorTree.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Random.h"
#include "items/dto/ItemDto.h"
#include "items/model/EquipmentSlotType.h"
#include "net/time/GameTime.h"

namespace core {
class IEventPublisher;
}
namespace engine {
class CollisionWorld;
class CommandBuffer;
class World;
}  // namespace engine
namespace items {
class Equipment;
class IAttributeHost;
class IItemsManager;
enum class AttributeId : int32_t;
}  // namespace items

namespace ai {

// The state of the world in this tick, for all bots.
struct AIContext {
  net::GameTime GameTime;
  engine::World* World = nullptr;
  engine::CommandBuffer* Commands = nullptr;  // applied after the turns of all bots
};

// Data that all agents of a world share.
class AIDataSource {
 public:
  AIContext Context;

  engine::World& World() const { return *Context.World; }
  engine::CommandBuffer& Commands() const { return *Context.Commands; }
  const engine::CollisionWorld& CollisionWorld() const;
  uint32_t Tick() const { return Context.GameTime.Tick; }
  float TickInterval() const { return Context.GameTime.TickInterval; }
  float TickDuration() const { return Context.GameTime.TickDuration; }
  float DurationSinceTick(uint32_t tick) const { return Context.GameTime.DurationSinceTick(tick); }
};

// Data that the nodes of one agent share. Scripts have variables of their own.
struct AIBlackboard {
  uint32_t LastRequestForSquadTick = 0;
  uint32_t LastUpdateDamageRatingTick = 0;
  uint32_t LastChangeEnemyTargetTick = 0;
  float ChangeEnemyTargetTimeout = 0;  // seconds
  bool DamageRatingEnabled = false;
  engine::Entity DangerObjectEntity;  // null: none
  engine::Vec3 DangerObjectPosition;
  SuspiciousEntityInfo SuspiciousEntity;
  engine::Vec3 CoverThreatPosition;
  float CoverDuration = 0;  // seconds
  bool CoverInCrouch = false;
  bool CoverInHaste = false;
  bool CoverBackFromTarget = false;
  float ShootingDistanceThreshold = 0;  // metres
  float ShootingChangePositionTimeout = 0;
};

enum class AiFightMode : int32_t { Range = 0, Melee = 1 };
void Describe(engine::TypeBuilder<AiFightMode>& t);

// Controls one bot. The manager gives the agent its turns: before each turn it copies the bot's components into the
// agent, and afterwards it writes them back.
class AIAgent : public std::enable_shared_from_this<AIAgent> {
 public:
  // The objects behind the references have to outlive the agent.
  struct Sources {
    int32_t PlayerId = 0;
    std::unique_ptr<core::BehaviorTree> Behavior;
    items::Equipment& Equipment;
    const AISettingsData& Settings;
    const AiSoundsSettingsData& SoundsSettings;
    const AiWeaponsSettingsData& WeaponsSettings;
    const items::AIGlobalSettings& GlobalSettings;
    AIDataSource& DataSource;
    IInfluenceMapManager& InfluenceMapManager;
    core::IEventPublisher& EventPublisher;
    std::shared_ptr<items::IAttributeHost> AttributeHost;
    core::UniqueId SpawnIntroBehavior;  // empty: the behaviour of the settings
  };
  explicit AIAgent(Sources sources);
  AIAgent(const AIAgent&) = delete;
  ~AIAgent();

  // --- The bot

  const int32_t PlayerId;
  items::Equipment& Equipment;
  const AISettingsData& Settings;
  const AiSoundsSettingsData& SoundsSettings;
  const AiWeaponsSettingsData& WeaponsSettings;
  const items::AIGlobalSettings& GlobalSettings;
  AIDataSource& DataSource;
  IInfluenceMapManager& InfluenceMapManager;
  core::IEventPublisher& EventPublisher;
  const std::shared_ptr<items::IAttributeHost> AttributeHost;
  const core::UniqueId SpawnIntroBehavior;
  // Null until the bot's character exists.
  engine::Entity Entity;
  engine::Entity CharacterEntity;
  engine::Entity GuardAreaEntity;  // null: the bot guards no area

  // --- The bot's knowledge

  std::vector<ImpactInfo> ImpactList;
  ai::SuspectAreasList SuspectAreasList;
  engine::OrderedMap<engine::Entity, InfluenceMapMarker> InfluenceMapMarkers;
  std::vector<std::shared_ptr<AISignal>> IncomingSignalList;
  std::vector<engine::Vec3> NavmeshPath;
  std::vector<SoundEventData> SoundEventList;  // sounds since the bot's last turn
  ai::SoundSensor SoundSensor;
  engine::OrderedMap<battle::Buttons::Keys, uint32_t> ButtonPressedTick;
  engine::OrderedMap<engine::Entity, std::shared_ptr<AIEnemyInfo>> EnemiesList;  // by the enemies' characters
  AIBlackboard Blackboard;
  ai::InfluenceMapPath InfluenceMapPath;
  AIMovementInfo MovementInfo;
  AIPatrollingInfo PatrollingInfo;
  AIWeaponInfo WeaponInfo;
  AiStateSettings StateSettings;
  AiAlertState AlertState;
  AIAnxietyInfoObsolete AnxietyInfoObsolete;
  std::shared_ptr<ai::InfluenceMapRequest> InfluenceMapRequest;
  std::shared_ptr<AISquad> Squad;  // null: no squad
  std::set<int32_t> ShownEffects;  // indices in the VisualFxController of its figure
  AIAimingInfo Aiming;
  AiFightMode FightMode = AiFightMode::Range;
  AiAlertStateId CurrentAlertStateId = AiAlertStateId::Calm;
  std::shared_ptr<AIEnemyInfo> EnemyInfo;  // the bot's target; null: none
  const std::unique_ptr<core::BehaviorTree> Behavior;

  // --- Data for the current turn

  AIControllerComponent Controller;
  AICharacterInfo CharacterInfo;  // a copy, which isn't written back
  battle::CharacterState CharacterState;
  AIWeaponState WeaponState;
  AIControllerInputs Inputs;
  // Lists of the bot's entity. Null before the first turn.
  AIControllerButtonsList* Buttons = nullptr;
  AIKnownObjectsList* KnownObjects = nullptr;

  // The manager calls it at the start of a turn.
  void BeginTurn();
  // The seconds since the bot's previous turn: with many bots, this may be several ticks. Use it for values that change
  // with time.
  float TurnDuration() const;

  // --- Queries

  bool IsSquadMember() const { return Squad != nullptr; }
  bool IsFriendlyFireAllowed() const;
  float VisionMaxDistance() const;
  const AiStateSettingsData& CurrentStateSettings() const;
  float GetAttributeValueOrDefault(items::AttributeId attributeId, float defaultValue) const;
  float GetAttributeBaseValueOrDefault(items::AttributeId attributeId, float defaultValue) const;
  const core::UniqueId& GetIntroBehaviorScriptId() const;
  const core::UniqueId& GetCalmBehaviorScriptId() const;
  const core::UniqueId& GetAlertBehaviorScriptId() const;
  const core::UniqueId& GetFightBehaviorScriptId() const;
  core::MinMaxRange GetRangeAttackAccuracyRange() const;
  float GetHearingDistance() const;
  float GetHearingSensitivity() const;
  bool IsReadyToShot() const;
  std::shared_ptr<AbstractSuspectArea> FindDangerousArea();  // null: the bot suspects no character

  // --- Actions

  // A random generator for the simulation, with a new seed for each call.
  engine::Xorshift32 GetRandom();
  // Holds the button down until the bot's next turn. Does nothing when the button was already pressed in this turn or
  // the previous one: it has to be released before it can be pressed again.
  void PressButton(battle::Buttons::Keys key, int32_t actionIndex = 0);
  void SendSignal(std::shared_ptr<const ISignalHandler> signalHandler, float distance);
  // Null removes the target.
  void SetEnemyTarget(std::shared_ptr<AIEnemyInfo> enemyInfo);

  // Stores the state of the container in that slot, with its content.
  void CacheEquippedItemFromSlot(items::EquipmentSlotType slotType);
  // Restores the stored content, and replaces used items.
  void RestoreAndRefillEquippedItems(items::IItemsManager& itemsManager);
  void RestoreOriginalEquippedItems(items::IItemsManager& itemsManager);

  // Call it after the agent's last turn.
  void Dispose();

 private:
  engine::OrderedMap<items::EquipmentSlotType, items::ItemWithContainerDto> _equippedItemsCache;
  engine::Random _random;
  uint32_t _turnTick = 0;  // 0: the agent had no turn yet
  uint32_t _lastTurnTick = 0;
};

}  // namespace ai
