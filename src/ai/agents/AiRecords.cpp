/*
 * Updates one bot's records: its alarm, its enemies, its path, its weapon and its aim. In
 * AiAlertState the three ways to alarm a bot end in Raise, which climbs the states, while Update
 * lets the level fall and steps back down. A path moves on through NextPoint, which ChangeWay and
 * Start use too and which ends the path after its last point. AIWeaponInfo::Update caches pointers
 * and settings for the current weapon, and the distance getters read that cache, so it has to run
 * before them.
 */
#include "ai/agents/AiRecords.h"

#include <algorithm>

#include "ai/agents/AIAgent.h"
#include "ai/agents/AIUtils.h"
#include "battle/rules/state/AttributesHolders.h"
#include "core/values/MathUtils.h"
#include "engine/entity/World.h"
#include "engine/math/Rotation.h"
#include "engine/math/Vector.h"
#include "engine/types/TypeBuilder.h"
#include "items/attributes/AttributeId.h"
#include "items/components/FirearmComponent.h"
#include "items/components/WeaponModuleComponents.h"
#include "items/equipment/Equipment.h"

namespace ai {

void Describe(engine::TypeBuilder<AIState>& t) {
  using enum AIState;
  t.Value("None", None);
  t.Value("Idle", Idle);
  t.Value("Fight", Fight);
  t.Value("Melee", Melee);
  t.Value("Reload", Reload);
  t.Value("Pursuit", Pursuit);
  t.Value("Reposition", Reposition);
  t.Value("Ambush", Ambush);
  t.Value("Cover", Cover);
  t.Value("HideoutsCheck", HideoutsCheck);
  t.Value("AreaDefense", AreaDefense);
}

// --- AiAlertState

void AiAlertState::IncreaseAlertLevel(const AiImpactData& data) {
  // The speed depends on the current state and on IsIdle, so equal hits can count differently. A
  // speed of 2 and a power of 10 raise the level by 20.
  const AiStateSettingsData& settings = _stateSettings.GetStateSettings(_currentAlertStateId, data.IsIdle);
  Raise(settings.ImpactSettings.AlertLevelIncreaseSpeed * data.AlertPower, data.Tick);
}

void AiAlertState::IncreaseAlertLevel(const AiVisionData& data) {
  const AiStateSettingsData& settings = _stateSettings.GetStateSettings(_currentAlertStateId, data.IsIdle);
  Raise(settings.VisionSettings.AlertLevelIncreaseSpeed * data.AlertPower, data.Tick);
}

bool AiAlertState::IncreaseAlertLevel(const AiHearingData& data) {
  // A silent sound isn't stored, so the same source can still count once its power is above zero.
  if (data.AlertPower == 0) return false;
  if (std::ranges::find(_soundSources, data.SoundSource, &SoundSourceHandleLifeTime::Handle) != _soundSources.end()) {
    // A known sound restarts the quiet time that Update measures, but leaves the level alone.
    _lastIncreaseTick = data.Tick;
    return false;
  }
  const AiStateSettingsData& settings = _stateSettings.GetStateSettings(_currentAlertStateId, data.IsIdle);
  Raise(settings.HearingSettings.AlertLevelIncreaseSpeed * data.AlertPower, data.Tick);
  _soundSources.push_back({data.SoundSource, {data.Tick, data.SoundDuration}});
  return true;
}

// Compares the level with the next state's threshold alone. With thresholds of 30 and 60, a rise
// from 20 to 70 enters just the first state; the following call can enter the second.
void AiAlertState::Raise(float amount, uint32_t tick) {
  _alertLevel = engine::MinFirst(_alertLevel + amount, _alertLevelMaxValue);
  _lastIncreaseTick = tick;
  const AiAlertStateId next = AiStateSettings::GetNextStateId(_currentAlertStateId);
  if (next == _currentAlertStateId || _alertLevel < _stateSettings.GetEnterAlertLevel(next)) return;
  // A fight starts at the full level, however low its threshold is, so the way down to its leave
  // level begins at the top.
  if (next == AiAlertStateId::Fight) {
    _lastEnterFightTick = tick;
    _alertLevel = _alertLevelMaxValue;
  }
  SetState(next);
}

void AiAlertState::Update(uint32_t tick, float tickInterval) {
  // Comes before the early returns, so that ended sounds are dropped even at level zero. After
  // that, the same handle counts as a new sound.
  std::erase_if(_soundSources, [&](const auto& source) { return !source.LifeTime.IsAlive(tick, tickInterval); });

  // A rise in this tick isn't reduced in the same tick.
  if (_alertLevel == 0 || tick == _lastIncreaseTick) return;
  const AiStateSettingsData& settings = _stateSettings.GetStateSettings(_currentAlertStateId, false);
  const float quietTime = static_cast<float>(tick - _lastIncreaseTick) * tickInterval;
  // The level holds until the timeout has passed: 90 ticks of 0.1 s are 9 s, so a timeout of 10 s
  // still holds it. Tick zero stands for no rise yet and skips the wait.
  if (_lastIncreaseTick != 0 && settings.AlertLevelDecreaseTimeout > quietTime) return;
  _lastDecreaseTick = tick;
  // With 10 per second, a multiplier of 0.5 and ticks of 0.1 s, the level falls by 0.5.
  const float decrease = _decreasePerSecond * settings.AlertLevelDecreaseMultiplier * tickInterval;
  _alertLevel = engine::MaxFirst(_alertLevel - decrease, 0);
  const AiAlertStateId previous = AiStateSettings::GetPreviousStateId(_currentAlertStateId);
  // The leave level is that of the current state, and reaching it exactly is enough. The level
  // itself isn't changed by the step.
  if (previous != _currentAlertStateId && _stateSettings.GetLeaveAlertLevel(_currentAlertStateId) >= _alertLevel)
    SetState(previous);
}

void AiAlertState::SetState(AiAlertStateId stateId) {
  _pastAlertStateId = _currentAlertStateId;
  _currentAlertStateId = stateId;
}

// --- AIAnxietyInfoObsolete

void AIAnxietyInfoObsolete::SetPowerLevel(float value, uint32_t tick) {
  // The ticks follow the requested value, before the clamp: at a maximum of 100, a request for 110
  // keeps the level at 100 but still counts as an increase. An equal value touches neither tick.
  if (value > _powerLevel) LastIncreaseTick = tick;
  if (value < _powerLevel) LastDecreaseTick = tick;
  _powerLevel = core::MathUtils::Clamp(value, 0.0f, _maxValue);
}

void AIAnxietyInfoObsolete::SetMinPowerLevel(uint32_t tick) {
  _powerLevel = 0;
  LastDecreaseTick = tick;
}

void AIAnxietyInfoObsolete::SetMaxPowerLevel(uint32_t tick) {
  _powerLevel = _maxValue;
  LastIncreaseTick = tick;
}

// Only looks the sound up; the caller has to store it with CacheSoundSourceInfo once it has
// counted.
bool AIAnxietyInfoObsolete::HasProcessAnxietySoundSource(core::Handle handle) const {
  return std::ranges::find(_soundSourcesCache, handle, &SoundSource::Handle) != _soundSourcesCache.end();
}

void AIAnxietyInfoObsolete::CleanupAnxietySoundSources(uint32_t tick, float tickInterval) {
  std::erase_if(_soundSourcesCache, [&](const auto& source) { return !source.LifeTime.IsAlive(tick, tickInterval); });
}

// --- AIEnemyInfo

AIEnemyInfo AIEnemyInfo::Clone() const {
  // Ratings, damage and distance stay at their defaults, because they describe this bot's own
  // relation to the enemy.
  AIEnemyInfo clone(CharacterEntity);
  clone.CharacterInfo = CharacterInfo;
  clone.LastVisiblePosition = LastVisiblePosition;
  clone.LastVisibleTick = LastVisibleTick;
  clone.InFieldOfView = InFieldOfView;
  clone.BehindObstacle = BehindObstacle;
  return clone;
}

// --- AIMovementInfo

void AIMovementInfo::ChangeWay(std::vector<engine::Vec3> points, engine::Vec3 position) {
  PointsList = std::move(points);
  // A moving bot swaps the first point for its real position and heads for the second: A, B, C
  // become position, B, C with index 1. A path of one point finishes at once.
  if (IsMoving() && !PointsList.empty()) {
    PointsList.front() = position;
    NavmeshPointIndex = 0;
    NextPoint();
  } else {
    // Here no point is dropped: A, B become position, A, B. The state stays as it is; Start sets
    // off along the path.
    PointsList.insert(PointsList.begin(), position);
  }
}

void AIMovementInfo::Start(bool doSprint, bool doStrafe, float moveSpeedModifier) {
  DoSprint = doSprint;
  DoStrafe = doStrafe;
  MoveSpeedModifier = moveSpeedModifier;
  IsJumpOverAlreadyTried = false;
  LastPosition = OriginPosition();
  DistancePassed = 0;
  NavmeshPointIndex = 0;
  LastStuckCount = 0;
  // Steps from index 0 to 1, since the first point is where the bot stands. With fewer than two
  // points this finishes the path and clears DoSprint again.
  NextPoint();
}

// With three points, the step from index 2 to 3 leaves the list and finishes the path.
bool AIMovementInfo::NextPoint() {
  ++NavmeshPointIndex;
  if (IsPointIndexInsideBounds()) {
    State = MovementState::InProgress;
    LastStuckCount = 0;
    return true;
  }
  IsJumpOverAlreadyTried = false;
  DoSprint = false;
  Finish();
  return false;
}

void AIMovementInfo::Finish() {
  State = MovementState::Finished;
  // Keeps the index out of bounds although the points stay, so DestinationPoint still works
  // afterwards.
  NavmeshPointIndex = -1;
}

// Needs an index inside the bounds: -1 turns into a huge size_t, and at() throws. An offset of (3,
// 2, 4) counts as 5, which isn't below a limit of 5.
bool AIMovementInfo::IsDestinationReached(engine::Vec3 position, float minDistanceReached) const {
  const engine::Vec3 way = PointsList.at(static_cast<size_t>(NavmeshPointIndex)) - position;
  return engine::Length(engine::Vec2{way.x, way.z}) < minDistanceReached;
}

// Measures the whole path from its start, not the rest of it; zero with fewer than two points.
float AIMovementInfo::CalculatePathLength() const {
  float length = 0;
  for (size_t i = 1; i < PointsList.size(); ++i) length += engine::Distance(PointsList[i - 1], PointsList[i]);
  return length;
}

// --- AIWeaponInfo

void AIWeaponInfo::Update(const AIAgent& agent) {
  // These values are read again in each call, before the check for an unchanged weapon, because
  // they can change while the weapon stays the same.
  _zeroingDistanceWithoutActiveWeapon = agent.Settings.RangeFightSettings.ZeroingDistanceWithoutActiveWeapon;
  _zeroingDistanceMultiplier = agent.GetAttributeValueOrDefault(items::AttributeId::ZeroingDistanceMultiplier, 1);
  const engine::World& world = agent.DataSource.World();
  // The weapon's multiplier replaces the bot's, they aren't multiplied: 1.2 and 1.5 give 1.5.
  if (const auto* attributes = world.Get<battle::WeaponAttributesState>(agent.WeaponState.WeaponEntity))
    _zeroingDistanceMultiplier = attributes->ZeroingDistanceMultiplier;
  if (!_defaultSettings) _defaultSettings = AIUtils::GetWeaponHandlingSettings(agent, 0);
  if (agent.WeaponState.ItemId == _itemId) return;

  _itemId = {};
  _item.reset();
  _firearm = nullptr;
  _melee = nullptr;
  _activeSettings = nullptr;
  _isAdsModeSupported = false;
  const items::Item* item = agent.Equipment.FindItem(agent.WeaponState.ItemId);
  if (!item) return;
  // Shares ownership, so the component pointers stay valid even if the equipment lets the item go.
  _item = item->shared_from_this();
  int32_t weaponType = 0;
  if ((_firearm = item->GetComponent<items::FirearmComponent>())) {
    weaponType = _firearm->WeaponType();
    _isAdsModeSupported = _firearm->Firearm().SupportAdsMode;
  } else if ((_melee = item->GetComponent<items::MeleeWeaponComponent>())) {
    weaponType = _melee->WeaponType();
    _isAdsModeSupported = item->GetComponent<items::SightComponent>() != nullptr;
  } else {
    return;
  }
  if (!AIUtils::TryGetWeaponHandlingSettings(agent, weaponType, _activeSettings)) return;
  // Set only after the settings are found. A weapon without them counts as not equipped, and the
  // next call tries again.
  _itemId = item->Id();
  _weaponChangeTick = agent.DataSource.Tick();
}

float AIWeaponInfo::ZeroingDistance() const {
  const float distance = _firearm ? _firearm->Firearm().ZeroingDistance : _zeroingDistanceWithoutActiveWeapon;
  return distance * _zeroingDistanceMultiplier;
}

// Without a firearm or any settings, the zeroing distance itself is the limit.
float AIWeaponInfo::MaxRangeAttackDistance() const {
  const AiWeaponHandlingSettings* settings = _firearm ? Settings() : nullptr;
  return settings ? settings->RangeSettings.GetMaxAttackDistance(ZeroingDistance()) : ZeroingDistance();
}

float AIWeaponInfo::MinRangeAttackDistance() const {
  return _firearm && Settings() ? Settings()->RangeSettings.MinAttackDistance : 0;
}

core::MinMaxRange AIWeaponInfo::ChangeTargetTimeoutRange() const {
  return Settings() ? Settings()->AimingSettings.ChangeTargetTimeoutRange : core::MinMaxRange();
}

float AIWeaponInfo::AttackRange() const {
  return _melee ? _melee->GetData().AttackRange : MaxRangeAttackDistance();
}

// --- AIAimingInfo

void AIAimingInfo::SetLookPointFromRotation(const engine::Quat& rotation, engine::Vec3 eyePosition) {
  // A rotation has no position, so the point is placed just ahead of the eye; only its direction
  // matters.
  LookPoint = eyePosition + engine::ForwardOf(rotation);
}

void AIAimingInfo::SetAimPointFromRotationObsolete(const engine::Quat& rotation, engine::Vec3 eyePosition) {
  AimPoint = eyePosition + engine::ForwardOf(rotation);
}

}  // namespace ai
