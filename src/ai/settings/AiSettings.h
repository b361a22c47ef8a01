#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/rules/bots/IAIAgentsManager.h"
#include "core/data/MultiObjectDataRepository.h"
#include "core/scripting/BlackboardProperty.h"
#include "core/values/DataRecords.h"
#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "items/attributes/AttributeModificationSources.h"
#include "items/components/BodyComponents.h"
#include "items/components/FirearmComponent.h"
#include "items/data/AiGlobalSettings.h"
#include "items/model/BodyPartState.h"
#include "items/model/DamageData.h"

// The settings of bots, from three files: the type of bot with its perception and movement, its reaction to sounds, and
// its use of weapons. Times are in seconds, angles in degrees, distances in metres.
namespace ai {

using battle::AiAlertStateId;
using items::AiAlertLevelSettingsData;
using items::AiSoundLevel;

// --- Perception and movement in one alert state

struct AiVisionSettingsData {
  ENGINE_RECORD(AiVisionSettingsData)
  float AlertLevelIncreaseSpeed = 0;
  float Distance = 0;
  float HorizontalAngle = 0;
  float VerticalAngle = 0;
  // Factors while the bot aims down its sight.
  float AdsDistanceMultiplier = 0;
  float AdsAngleMultiplier = 0;
  // The time for noticing a visible character: Min directly in front of the bot, Max at the end of its sight.
  core::MinMaxRange EnemyDetectingTimeoutRange;
  core::MinMaxRange GrenadeDetectingTimeoutRange;
  core::MinMaxRange AnxietyIncreasePerSecondRange;
};

struct AiHearingSettingsData {
  ENGINE_RECORD(AiHearingSettingsData)
  float AlertLevelIncreaseSpeed = 0;
  float HearingSensitivity = 0;
  AiSoundLevel MinSoundLevel = AiSoundLevel::UltraQuiet;
  float HearingDistance = 0;
};

// The hits to which an entry of a list applies. The first matching entry is used.
struct AiImpactSourceSettingsData {
  ENGINE_RECORD(AiImpactSourceSettingsData)
  core::MinMaxRange DamageRange;
  core::MinMaxRange DistanceRange;  // the distance to the attacker
  float SourceLifetime = 0;         // the lifetime of the suspect area
};

struct AiAnxietyToImpactSettingsData {
  ENGINE_RECORD(AiAnxietyToImpactSettingsData)
  core::MinMaxRange IncreasePowerRange;
  AiImpactSourceSettingsData ImpactSourceSettings;
};

// The suspect area around an attacker. The greater the distance, the nearer the values are to the Max of their ranges.
struct AiImpactSourceInvestigationSettingsData {
  ENGINE_RECORD(AiImpactSourceInvestigationSettingsData)
  AiImpactSourceSettingsData ImpactSourceSettings;
  float ThreatLevel = 0;
  core::MinMaxRange SourceAreaRadiusRange;
  core::MinMaxRange MovePointMinRange;
  core::MinMaxRange MovePointMaxRange;
};

struct AiImpactSettingsData {
  ENGINE_RECORD(AiImpactSettingsData)
  float AlertLevelIncreaseSpeed = 0;
  bool InstantEnemyDetectionDisabled = false;
  std::vector<AiAnxietyToImpactSettingsData> AnxietyToImpactSettings;
  std::vector<AiImpactSourceInvestigationSettingsData> ImpactSourceInvestigationPriority;
};

struct AiMovementSettingsData {
  ENGINE_RECORD(AiMovementSettingsData)
  float MovementSpeedMultiplier = 0;
  float AdsMovementSpeedMultiplier = 0;
  float TurnAroundSpeedMultiplier = 0;
  float ChangeDirectionSpeedMultiplier = 0;
  float SideWalkAngleThreshold = 0;
  float SideWalkMaxInputSpeed = 0;
  float BackWalkAngleThreshold = 0;
  float BackWalkMaxInputSpeed = 0;
};

struct AiStateSettingsData {
  ENGINE_RECORD(AiStateSettingsData)
  AiAlertLevelSettingsData AlertLevelSettings;  // for bots with the older alert calculation
  float AlertLevelDecreaseMultiplier = 0;
  float AlertLevelDecreaseTimeout = 0;
  bool VisionDisabled = false;
  AiVisionSettingsData VisionSettings;
  bool HearingDisabled = false;
  AiHearingSettingsData HearingSettings;
  bool ImpactDisabled = false;
  AiImpactSettingsData ImpactSettings;
  bool MovementDisabled = false;
  AiMovementSettingsData MovementSettings;
};

// --- The type of bot

struct AiGuardAreaSettingsData {
  ENGINE_RECORD(AiGuardAreaSettingsData)
  float OutOfAreaStayDistance = 0;
  float OutOfAreaStayDuration = 0;
  float OutOfAreaSoundsHearingSensitivity = 0;
  float OutOfAreaSoundsDistanceTolerance = 0;  // extends the area horizontally
};

struct AISettingsData {
  ENGINE_RECORD(AISettingsData)

  // Scripts of the bot; for empty ids, those of the gameplay constants are used.
  struct BehaviorSettingsData {
    ENGINE_RECORD(BehaviorSettingsData)
    core::UniqueId UpdateBehaviorScriptId;
    core::UniqueId IntroBehaviorScriptId;
    core::UniqueId CalmBehaviorScriptId;
    core::UniqueId AlertBehaviorScriptId;
    core::UniqueId FightBehaviorScriptId;
  };
  struct RangeFightSettingsData {
    ENGINE_RECORD(RangeFightSettingsData)
    float FirstAttackTimeout = 1;  // counts from the start of the fight
    float StrafeAngleThresholdInDegrees = 45;
    float AttackAngleThresholdInDegrees = 15;
    float LeavingLineOfFireTimeout = 4;
    float ChangeShootingDistanceThreshold = 1;
    float ZeroingDistanceWithoutActiveWeapon = 50;
    float AccuracyBase = 0;
    core::MinMaxRange AccuracyDistanceRange;
    core::MinMaxRange AccuracyMultiplierRange;
    bool OverrideDamageData = false;
    items::DamageData DamageData;
    bool OverrideDamageEffects = false;
    items::DamageEffectData DamageEffectData;
  };
  struct AlertSettingsData {
    ENGINE_RECORD(AlertSettingsData)
    float AlertDuration = 15;
    float AlertLookAroundAngle = 45;
    float AlertLookAroundDuration = 1;
  };
  struct AmbushSettingsData {
    ENGINE_RECORD(AmbushSettingsData)
    bool CanStartOnCloseInvisibleEnemy = false;
    float MaxCloseInvisibleEnemyDistance = 0;
  };
  struct AiNavigationSettingsData {
    ENGINE_RECORD(AiNavigationSettingsData)
    float InfluenceMapRange = 0;
    int32_t InfluenceMapCircles = 0;
    // How far above and below a point the ground is searched.
    float InfluenceMapUpperCastOffset = 0;
    float InfluenceMapBottomCastOffset = 0;
  };
  struct SquadSettingsData {
    ENGINE_RECORD(SquadSettingsData)
    bool AllowLeadership = false;
    bool AllowMembership = false;
    float RequestDistance = 0;
    int32_t MembersLimit = 0;
  };
  // Rates enemies by the damage that they do to the bot.
  struct DamageRatingCounterSettingsData {
    ENGINE_RECORD(DamageRatingCounterSettingsData)
    float UpdateDamageRatingTimeout = 0;
    float OverDamageRatingMultiplier = 0;
    float HitDamageRatingMultiplier = 0;
    float ArmorDamageRatingMultiplier = 0;
    float LeakageEffectRating = 0;
    float JammedEffectRating = 0;
  };
  struct MeleeFightSettingsData {
    ENGINE_RECORD(MeleeFightSettingsData)
    float AttackMaxDistance = 0;
    float AttackMaxHeightDifference = 0;
    bool OverrideDamageData = false;
    items::DamageData DamageData;
    bool OverrideDamageEffects = false;
    items::DamageEffectData DamageEffectData;
  };
  struct MeleeRatingCounterSettingsData {
    ENGINE_RECORD(MeleeRatingCounterSettingsData)
    float RatingCapacity = 0;
    float EnterFightRating = 0;
    float LeaveFightRating = 0;
    bool IncreaseRatingForInvisibleEnemies = false;
    bool DecreaseRatingForInvisibleEnemies = false;
    core::MinMaxRange RatingIncreaseDistanceRange;
    core::MinMaxRange RatingIncreaseByDistancePerSecondRange;
    core::MinMaxRange RatingIncreaseMeleeArmedMultiplierRange;
    core::MinMaxRange RatingDecreaseDistanceRange;
    core::MinMaxRange RatingDecreaseByDistancePerSecondRange;
    core::MinMaxRange RatingDecreaseMeleeArmedMultiplierRange;
  };
  // The damage at which a bot begins to fight from cover.
  struct FightFromCoverSettingsData {
    ENGINE_RECORD(FightFromCoverSettingsData)
    float OverallHealthPercentage = 0;
    bool TrackBodyPartHealth = false;
    bool TrackBodyPartStatus = false;
    float BodyPartHealthPercentage = 0;
    std::vector<int32_t> TrackingHealthBodyPartIds;
    bool IsBodyPartJammed = false;
    bool IsBodyPartLeaking = false;
    bool IsBodyPartDisabled = false;
    std::vector<int32_t> TrackingStatusBodyPartIds;
  };
  struct KnockBackSettingsData {
    ENGINE_RECORD(KnockBackSettingsData)
    std::vector<int32_t> TargetBodyPartIds;
    float AttackDistance = 0;
    float AttackChargeDuration = 0;
    float AttackDuration = 0;
    float AttackCooldownDuration = 0;
    items::DamageData DamageData;
    items::DamageEffectData DamageEffectData;
  };
  struct BodyPartData {
    ENGINE_RECORD(BodyPartData)
    items::BodyPartType BodyPartType = items::BodyPartType::Undefined;
    float MaxHealth = 50;
    engine::OrderedMap<items::BodyPartStatus, float> StatusChanceMultiplier;
  };
  struct AiBlackboardPropertiesData {
    ENGINE_RECORD(AiBlackboardPropertiesData)
    core::UniqueId PropertyId;
    std::shared_ptr<const core::IBlackboardProperty> PropertyValue;
  };

  core::UniqueId Id;
  std::string Alias;  // for designers
  int32_t ExperienceForKill = 0;
  bool AllowFriendlyFire = false;  // the bot also treats other bots as enemies
  bool AllowCounterAttack = false;
  bool AllowAmmoEnding = false;
  bool AllowInfiniteMagazine = false;
  bool AllowMeleeFight = false;
  bool AllowRangeFight = false;
  bool AllowDoorsOpening = false;
  bool AllowKnockBackEnemy = false;
  bool AllowChangeEnemyTarget = false;
  bool AllowJumpOnStuck = false;
  bool DontUseOldAnxietyLevelMode = false;  // uses AiAlertState instead of AIAnxietyInfoObsolete
  bool UseLegacySoundSystem = false;
  int32_t NavMeshAgentIndex = 0;
  float EnemyOutOfSightTrackingDuration = 0;
  float LeakageApplyChanceMultiplier = 0;
  float JammedApplyChanceMultiplier = 0;
  core::UniqueId SoundsHearingSettingsId;
  core::UniqueId WeaponsHandlingSettingsId;
  BehaviorSettingsData BehaviorSettings;
  bool AllowMovement = false;
  bool AllowLineOfFireControl = false;
  bool AllowRangeOfFireControl = false;
  bool AllowGrenadeIntrepidity = false;
  bool AllowFightFromCover = false;
  RangeFightSettingsData RangeFightSettings;
  AlertSettingsData AlertSettings;
  AmbushSettingsData AmbushSettings;
  AiNavigationSettingsData NavigationSettings;
  SquadSettingsData SquadSettings;
  AiGuardAreaSettingsData GuardAreaSettings;
  DamageRatingCounterSettingsData DamageRatingCounterSettings;
  MeleeFightSettingsData MeleeFightSettings;
  MeleeRatingCounterSettingsData MeleeRatingCounterSettings;
  FightFromCoverSettingsData FightFromCoverSettings;
  KnockBackSettingsData KnockBackSettings;
  std::shared_ptr<const items::AttributeModificationsSource> AttributeModifications;  // null: none
  std::vector<BodyPartData> OverrideBodyPartData;
  AiStateSettingsData CalmStateSettings;
  AiStateSettingsData AlertStateSettings;
  AiStateSettingsData FightStateSettings;
  AiStateSettingsData IdleStateSettings;  // replaces Calm while the bot is idle
  std::vector<AiBlackboardPropertiesData> BlackboardProperties;

  const core::UniqueId& GetId() const { return Id; }
};

// --- Reactions to sounds

struct AiSoundSourceSettingsData {
  ENGINE_RECORD(AiSoundSourceSettingsData)
  AiSoundLevel MinSoundLevel = AiSoundLevel::UltraQuiet;
  core::MinMaxRange DistanceRange;
  float SoundSourceLifetime = 0;
  bool IgnoreSoundSourceOwner = false;
  std::vector<int32_t> SoundCategory;
};

struct AiAnxietyToSoundsSettingsData {
  ENGINE_RECORD(AiAnxietyToSoundsSettingsData)
  core::MinMaxRange IncreasePowerRange;
};

struct AiSoundSourceInvestigationSettingsData {
  ENGINE_RECORD(AiSoundSourceInvestigationSettingsData)
  float ThreatLevel = 0;
  core::MinMaxRange SourceAreaRadiusRange;
  core::MinMaxRange MovePointMinRange;
  core::MinMaxRange MovePointMaxRange;
};

struct AiSoundHearingData {
  ENGINE_RECORD(AiSoundHearingData)
  AiSoundSourceSettingsData SoundSourceFilter;
  AiAnxietyToSoundsSettingsData AnxietyIncreaseSettings;
  AiSoundSourceInvestigationSettingsData SourceInvestigateSettings;
};

struct AiSoundsSettingsData {
  ENGINE_RECORD(AiSoundsSettingsData)
  core::UniqueId Id;
  std::string Alias;
  std::vector<AiSoundHearingData> HearingSettings;  // the first matching entry is used

  const core::UniqueId& GetId() const { return Id; }
};

// --- Use of weapons

struct AiAttackRangeSettingsData {
  ENGINE_RECORD(AiAttackRangeSettingsData)
  float MinAttackDistance = 0;
  bool AllowAttackFromIneffectiveDistance = false;
  float ZeroingDistanceMultiplier = 0;

  float GetMaxAttackDistance(float zeroingDistance) const {
    return AllowAttackFromIneffectiveDistance ? zeroingDistance * ZeroingDistanceMultiplier : zeroingDistance;
  }
};

struct AiFiringSettingsData {
  ENGINE_RECORD(AiFiringSettingsData)
  items::WeaponFireMode FireMode = items::WeaponFireMode::None;
  core::MinMaxRange AttackDelayRange;
  core::MinMaxRange BurstLengthRange;
};

struct AiAimingSettingsData {
  ENGINE_RECORD(AiAimingSettingsData)
  core::MinMaxRange ChangeTargetTimeoutRange;
  float MinAccuracy = 0;
  float HeatTime = 0;
  float CoolTime = 0;
  bool DisableAimDownSight = false;
};

struct AiTargetBodyPartSettingsData {
  ENGINE_RECORD(AiTargetBodyPartSettingsData)
  int32_t BodyPartId = 0;
  float HitChance = 0;
};

struct AiWeaponHandlingSettings {
  ENGINE_RECORD(AiWeaponHandlingSettings)
  int32_t WeaponType = 0;  // 0: for all types without an entry of their own
  AiAttackRangeSettingsData RangeSettings;
  AiFiringSettingsData FiringSettings;
  AiAimingSettingsData AimingSettings;
  std::vector<AiTargetBodyPartSettingsData> BodyPartTargetSettings;
};

struct AiWeaponsSettingsData {
  ENGINE_RECORD(AiWeaponsSettingsData)
  core::UniqueId Id;
  std::string Alias;
  std::vector<AiWeaponHandlingSettings> AiWeaponsHandlingSettings;

  const core::UniqueId& GetId() const { return Id; }
};

// --- Repositories

using IAISettingsDataRepository = core::IMultiObjectDataRepository<AISettingsData, core::UniqueId>;
using IAiSoundsSettingsDataRepository = core::IMultiObjectDataRepository<AiSoundsSettingsData, core::UniqueId>;
using IAiWeaponsSettingsDataRepository = core::IMultiObjectDataRepository<AiWeaponsSettingsData, core::UniqueId>;

class AISettingsDataRepository final : public core::MultiObjectDataRepository<AISettingsData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "ai_settings.json"; }
};
class AiSoundsSettingsDataRepository final
    : public core::MultiObjectDataRepository<AiSoundsSettingsData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "ai_sounds_settings.json"; }
};
class AiWeaponsSettingsDataRepository final
    : public core::MultiObjectDataRepository<AiWeaponsSettingsData, core::UniqueId> {
 public:
  std::string_view FilePath() const override { return "ai_weapons_settings.json"; }
};

// --- Settings of a single bot

// The settings for each alert state, and the alert levels at which the states begin.
class AiStateSettings {
 public:
  // All arguments have to outlive this object.
  AiStateSettings(const AiStateSettingsData& calm, const AiStateSettingsData& alert, const AiStateSettingsData& fight,
                  const AiStateSettingsData& idle)
      : _stateSettings{&calm, &alert, &fight}, _idleSettings(idle) {}
  void InitializeFrom(const AiAlertLevelSettingsData& alertLevelSettings,
                      const AiAlertLevelSettingsData& fightLevelSettings) {
    _levelSettings[1] = alertLevelSettings;
    _levelSettings[2] = fightLevelSettings;
  }

  // `isIdle` only matters in Calm.
  const AiStateSettingsData& GetStateSettings(AiAlertStateId stateId, bool isIdle) const;
  static AiAlertStateId GetNextStateId(AiAlertStateId stateId);      // Fight is the last
  static AiAlertStateId GetPreviousStateId(AiAlertStateId stateId);  // Calm is the first
  // The bot enters a state at its enter level or above, and leaves it at its leave level or below. 0 for Calm.
  float GetEnterAlertLevel(AiAlertStateId stateId) const;
  float GetLeaveAlertLevel(AiAlertStateId stateId) const;

 private:
  const AiStateSettingsData* _stateSettings[3];
  const AiStateSettingsData& _idleSettings;
  AiAlertLevelSettingsData _levelSettings[3];
};

}  // namespace ai
