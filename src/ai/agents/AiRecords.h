#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "ai/agents/AiComponents.h"
#include "ai/settings/AiSettings.h"
#include "core/time/LifeTime.h"
#include "core/values/Handle.h"
#include "core/values/UniqueId.h"
#include "engine/entity/Entity.h"
#include "engine/math/Types.h"
#include "items/model/BodyPartState.h"

namespace items {
class FirearmComponent;
class Item;
class MeleeWeaponComponent;
}  // namespace items

// The knowledge and the plans of one bot. Perception writes these records, behaviour reads them. Distances are in
// metres, durations in seconds.
namespace ai {

class AIAgent;

// How alarmed a bot is. The level rises with what the bot sees, hears and suffers, and falls with time. One call
// changes the state by one step at most.
class AiAlertState {
 public:
  struct AiImpactData {
    float AlertPower = 0;
    uint32_t Tick = 0;
    bool IsIdle = false;
  };
  struct AiVisionData {
    float AlertPower = 0;
    uint32_t Tick = 0;
    bool IsIdle = false;
  };
  struct AiHearingData {
    core::Handle SoundSource;
    float SoundDuration = 0;
    float AlertPower = 0;
    uint32_t Tick = 0;
    bool IsIdle = false;
  };

  // The settings have to outlive this object.
  AiAlertState(const AiStateSettings& stateSettings, float alertLevelMaxValue, float decreasePerSecond)
      : _stateSettings(stateSettings), _decreasePerSecond(decreasePerSecond), _alertLevelMaxValue(alertLevelMaxValue) {}

  void IncreaseAlertLevel(const AiImpactData& data);
  void IncreaseAlertLevel(const AiVisionData& data);
  // Each sound counts once; while it lasts, it only delays the fall of the level. True when the level has risen.
  bool IncreaseAlertLevel(const AiHearingData& data);
  void Update(uint32_t tick, float tickInterval);

  AiAlertStateId CurrentAlertStateId() const { return _currentAlertStateId; }
  AiAlertStateId PastAlertStateId() const { return _pastAlertStateId; }
  float AlertLevel() const { return _alertLevel; }
  float AlertLevelMaxValue() const { return _alertLevelMaxValue; }
  uint32_t LastIncreaseTick() const { return _lastIncreaseTick; }
  uint32_t LastDecreaseTick() const { return _lastDecreaseTick; }
  uint32_t LastEnterFightTick() const { return _lastEnterFightTick; }

 private:
  struct SoundSourceHandleLifeTime {
    core::Handle Handle;
    core::LifeTime LifeTime;
  };

  void Raise(float amount, uint32_t tick);
  void SetState(AiAlertStateId stateId);

  std::vector<SoundSourceHandleLifeTime> _soundSources;
  const AiStateSettings& _stateSettings;
  const float _decreasePerSecond;
  AiAlertStateId _currentAlertStateId = AiAlertStateId::Calm;
  AiAlertStateId _pastAlertStateId = AiAlertStateId::Calm;
  float _alertLevel = 0;
  const float _alertLevelMaxValue;
  uint32_t _lastIncreaseTick = 0;
  uint32_t _lastDecreaseTick = 0;
  uint32_t _lastEnterFightTick = 0;
};

// The older calculation of the alert level, for bot types without DontUseOldAnxietyLevelMode. The owner has to change
// the alert state.
class AIAnxietyInfoObsolete {
 public:
  explicit AIAnxietyInfoObsolete(float maxValue) : _maxValue(maxValue) {}

  float PowerLevel() const { return _powerLevel; }
  float MaxPowerLevel() const { return _maxValue; }
  bool IsPowerLevelIncreased() const { return LastIncreaseTick >= LastDecreaseTick; }
  bool IsPowerLevelDecreased() const { return LastIncreaseTick < LastDecreaseTick; }

  void ChangePowerLevel(float delta, uint32_t tick) { SetPowerLevel(_powerLevel + delta, tick); }
  void SetPowerLevel(float value, uint32_t tick);
  void SetMinPowerLevel(uint32_t tick);
  void SetMaxPowerLevel(uint32_t tick);

  // Stores a sound that has already counted.
  void CacheSoundSourceInfo(core::Handle handle, core::LifeTime lifeTime) {
    _soundSourcesCache.push_back({handle, lifeTime});
  }
  bool HasProcessAnxietySoundSource(core::Handle handle) const;
  void CleanupAnxietySoundSources(uint32_t tick, float tickInterval);

  uint32_t LastIncreaseTick = 0;
  uint32_t LastDecreaseTick = 0;
  uint32_t LastEnterFightTick = 0;

 private:
  struct SoundSource {
    core::Handle Handle;
    core::LifeTime LifeTime;
  };

  std::vector<SoundSource> _soundSourcesCache;
  const float _maxValue;
  float _powerLevel = 0;
};

// A character that the bot fights, or would fight.
struct AIEnemyInfo {
  explicit AIEnemyInfo(engine::Entity characterEntity) : CharacterEntity(characterEntity) {}

  engine::Entity CharacterEntity;
  AICharacterInfo CharacterInfo;
  float DamageRating = 0;
  float HitDamageApplied = 0;
  float ArmorDamageApplied = 0;
  items::BodyPartStatus StatusApplied = items::BodyPartStatus::Normal;
  float MeleeFightRating = 0;
  bool IsMeleeFightTarget = false;
  float Distance = 0;
  engine::Vec3 RelativeDirection;
  engine::Vec3 LastVisiblePosition;
  uint32_t BecomeVisibleTick = 0;
  uint32_t LastVisibleTick = 0;
  bool AtGunpoint = false;
  bool AtFireDistance = false;
  bool OnLineOfSight = false;
  bool InFieldOfView = false;
  bool BehindObstacle = false;

  engine::Vec3 Position() const { return CharacterInfo.Position; }
  engine::Vec3 Direction() const { return CharacterInfo.Direction; }
  engine::Vec3 EyePosition() const { return CharacterInfo.EyePosition; }
  bool IsVisible() const { return InFieldOfView && !BehindObstacle; }
  bool IsDead() const { return CharacterInfo.IsDead; }

  // The data for another bot: the character, and the place where it was last seen.
  AIEnemyInfo Clone() const;
};

// The path of a bot.
struct AIMovementInfo {
  enum class MovementState : int32_t { InProgress = 0, Finished = 1, Stuck = 2 };

  std::vector<engine::Vec3> PointsList;  // the first point is the start
  int32_t NavmeshPointIndex = 0;         // the index of the next point; -1: none
  int32_t LastStuckCount = 0;
  float DistancePassed = 0;
  engine::Vec3 LastPosition;
  MovementState State = MovementState::InProgress;
  bool DoSprint = false;
  bool DoStrafe = false;
  float MoveSpeedModifier = 0;
  bool IsJumpOverAlreadyTried = false;

  int32_t PointsCount() const { return static_cast<int32_t>(PointsList.size()); }
  // Both are zero without a path.
  engine::Vec3 OriginPosition() const { return PointsList.empty() ? engine::Vec3() : PointsList.front(); }
  engine::Vec3 DestinationPoint() const { return PointsList.empty() ? engine::Vec3() : PointsList.back(); }
  bool IsMoving() const { return State == MovementState::InProgress; }
  bool IsStuck() const { return State == MovementState::Stuck; }
  bool IsFinished() const { return State == MovementState::Finished; }
  bool IsPointIndexInsideBounds() const { return NavmeshPointIndex >= 0 && NavmeshPointIndex < PointsCount(); }

  // Replaces the path. The new one has to start at the bot's position. A moving bot keeps moving.
  void ChangeWay(std::vector<engine::Vec3> points, engine::Vec3 position);
  // Starts moving to the second point.
  void Start(bool doSprint, bool doStrafe, float moveSpeedModifier);
  // False at the last point; then the path is finished.
  bool NextPoint();
  void Finish();
  // Whether the bot is within that horizontal distance of its next point.
  bool IsDestinationReached(engine::Vec3 position, float minDistanceReached) const;
  float CalculatePathLength() const;
};

// The path on which a bot patrols while nothing happens, and the directions in which it looks there.
class AIPatrollingInfo {
 public:
  struct WaypointInfo {
    engine::Vec3 Position;
    std::vector<engine::Vec3> Viewpoints;
  };

  int32_t PointsCount() const { return static_cast<int32_t>(_pointList.size()); }
  void AddWaypoint(engine::Vec3 position) { _pointList.push_back({position, {}}); }
  // Throws without such a waypoint, like the getters below.
  void AddViewpoint(int32_t pointIndex, engine::Vec3 vector) { At(pointIndex).Viewpoints.push_back(vector); }

  engine::Vec3 GetPosition(int32_t index) const { return At(index).Position; }
  engine::Vec3 GetViewpoint(int32_t index, int32_t viewIndex) const {
    return At(index).Viewpoints.at(static_cast<size_t>(viewIndex));
  }
  int32_t GetViewpointsCount(int32_t index) const { return static_cast<int32_t>(At(index).Viewpoints.size()); }

  bool AllowPatrolWayPointsRandomly = false;

 private:
  WaypointInfo& At(int32_t index) { return _pointList.at(static_cast<size_t>(index)); }
  const WaypointInfo& At(int32_t index) const { return _pointList.at(static_cast<size_t>(index)); }

  std::vector<WaypointInfo> _pointList;
};

// The weapon in a bot's hands, and the bot's settings for that type of weapon.
class AIWeaponInfo {
 public:
  // Call it once in each turn.
  void Update(const AIAgent& agent);

  const items::FirearmComponent* Firearm() const { return _firearm; }                 // null: none
  const items::MeleeWeaponComponent* Melee() const { return _melee; }                 // null: none
  const AiWeaponHandlingSettings* ActiveSettings() const { return _activeSettings; }  // null: none
  const core::UniqueId& ActiveWeaponItemId() const { return _itemId; }
  const core::UniqueId& PreferredWeaponItemId() const { return _preferredWeaponItemId; }
  uint32_t WeaponChangeTick() const { return _weaponChangeTick; }
  uint32_t LastFireTick() const { return _lastFireTick; }
  void SetLastFireTick(uint32_t tick) { _lastFireTick = tick; }
  bool IsFireBlocked() const { return _isFireBlocked; }
  void SetFireBlocked(bool value) { _isFireBlocked = value; }
  void SetPreferredWeaponItemId(const core::UniqueId& id) { _preferredWeaponItemId = id; }

  bool IsWeaponEquipped() const { return !_itemId.IsEmpty(); }
  bool IsAimDownSightSupported() const { return _isAdsModeSupported; }
  bool IsAimDownSightDisabled() const { return _activeSettings && _activeSettings->AimingSettings.DisableAimDownSight; }

  float ZeroingDistance() const;
  float MaxRangeAttackDistance() const;
  float MinRangeAttackDistance() const;
  core::MinMaxRange ChangeTargetTimeoutRange() const;
  float AttackRange() const;  // the range of the current weapon, firearm or melee
  float PreferredAttackDistance() const { return MaxRangeAttackDistance() * 0.75f; }

 private:
  // The settings for the current weapon, otherwise the settings for any weapon.
  const AiWeaponHandlingSettings* Settings() const { return _activeSettings ? _activeSettings : _defaultSettings; }

  core::UniqueId _itemId;                    // empty: no weapon
  std::shared_ptr<const items::Item> _item;  // owns the components above
  const items::FirearmComponent* _firearm = nullptr;
  const items::MeleeWeaponComponent* _melee = nullptr;
  const AiWeaponHandlingSettings* _activeSettings = nullptr;
  const AiWeaponHandlingSettings* _defaultSettings = nullptr;
  core::UniqueId _preferredWeaponItemId;
  uint32_t _weaponChangeTick = 0;
  uint32_t _lastFireTick = 0;
  bool _isFireBlocked = false;
  bool _isAdsModeSupported = false;
  float _zeroingDistanceWithoutActiveWeapon = 0;
  float _zeroingDistanceMultiplier = 0;
};

// Where a bot aims. Nodes set the fields that end in FromNode, script variables those that end in FromProperty.
struct AIAimingInfo {
  engine::Vec3 AimPoint;
  engine::Vec3 LookPoint;
  float HeatedAccuracy = 0;
  float DistanceAccuracy = 0;
  bool IsBlocked = false;
  bool IsActiveFromNode = false;
  bool IsAimDownSightFromNode = false;
  float TurnSpeedMultiplierFromNode = 1;
  bool IsActiveFromProperty = false;
  bool IsAimDownSightFromProperty = false;
  float TurnSpeedMultiplierFromProperty = 1;
  bool MissingRequired = true;  // decided after each shot for the next; the first one only warns
  bool HitPredicted = false;

  bool IsActive() const { return IsActiveFromNode || IsActiveFromProperty; }
  bool IsAimDownSight() const { return IsAimDownSightFromNode || IsAimDownSightFromProperty; }
  float TurnSpeedMultiplier() const { return TurnSpeedMultiplierFromNode * TurnSpeedMultiplierFromProperty; }
  float Accuracy() const { return HeatedAccuracy * DistanceAccuracy; }

  void Reset() {
    IsBlocked = false;
    HeatedAccuracy = DistanceAccuracy = 0;
    MissingRequired = true;
  }
  void SetLookPointFromDirection(engine::Vec3 direction, engine::Vec3 eyePosition) {
    LookPoint = eyePosition + direction;
  }
  void SetLookPointFromRotation(const engine::Quat& rotation, engine::Vec3 eyePosition);
  void SetAimPointFromDirectionObsolete(engine::Vec3 direction, engine::Vec3 eyePosition) {
    AimPoint = eyePosition + direction;
  }
  void SetAimPointFromRotationObsolete(const engine::Quat& rotation, engine::Vec3 eyePosition);
};

// A character that the bot watches but hasn't identified yet.
struct SuspiciousEntityInfo {
  engine::Entity Entity;
  engine::Vec3 Position;
  float Duration = 0;
  float Distance = 0;
  uint32_t DetectedTick = 0;

  void Reset() { *this = {}; }
};

// A hit that the bot has taken in this turn.
struct ImpactInfo {
  engine::Entity Assaulter;
  engine::Vec3 AssaulterPosition;
  engine::Vec3 AssaulterEyePosition;
  float Distance = 0;
  float HitDamageApplied = 0;
  float ArmorDamageApplied = 0;
  items::BodyPartStatus StatusApplied = items::BodyPartStatus::Normal;
};

}  // namespace ai
