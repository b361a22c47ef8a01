/*
 * Registers the members of the AI settings structures with the engine's type builder, and looks up
 * the settings and alert levels of a bot's state. Each Describe ties a text name to a member, and
 * larger structures contain smaller ones as fields. Three structures carry an Id and an Alias: the
 * bot settings, the sound settings and the weapon settings. At the end, AiStateSettings chooses
 * between the settings of the states and steps from one alert state to the next or the previous
 * one.
 */
#include "ai/settings/AiSettings.h"

#include "engine/types/TypeBuilder.h"

namespace ai {

// The compiler does not compare the text names with the members, so a misspelled name still
// builds. When a member is renamed, its text name stays as it was until it is changed by hand. The
// same holds for all Describe methods below.
void AiVisionSettingsData::Describe(engine::TypeBuilder<AiVisionSettingsData>& t) {
  // Vision, hearing and impact each have a field of this name, so each can raise the alert level
  // at its own speed. The fields for its decrease are in AiStateSettingsData, once for all three.
  t.Field("AlertLevelIncreaseSpeed", &AiVisionSettingsData::AlertLevelIncreaseSpeed);
  t.Field("Distance", &AiVisionSettingsData::Distance);
  t.Field("HorizontalAngle", &AiVisionSettingsData::HorizontalAngle);
  t.Field("VerticalAngle", &AiVisionSettingsData::VerticalAngle);
  t.Field("AdsDistanceMultiplier", &AiVisionSettingsData::AdsDistanceMultiplier);
  t.Field("AdsAngleMultiplier", &AiVisionSettingsData::AdsAngleMultiplier);
  t.Field("EnemyDetectingTimeoutRange", &AiVisionSettingsData::EnemyDetectingTimeoutRange);
  t.Field("GrenadeDetectingTimeoutRange", &AiVisionSettingsData::GrenadeDetectingTimeoutRange);
  t.Field("AnxietyIncreasePerSecondRange", &AiVisionSettingsData::AnxietyIncreasePerSecondRange);
}

void AiHearingSettingsData::Describe(engine::TypeBuilder<AiHearingSettingsData>& t) {
  t.Field("AlertLevelIncreaseSpeed", &AiHearingSettingsData::AlertLevelIncreaseSpeed);
  t.Field("HearingSensitivity", &AiHearingSettingsData::HearingSensitivity);
  // Not a number of decibels but a key: the legacy hearing looks it up in SoundLevelsSettings of
  // the gameplay constants, and uses -80 when it finds no entry.
  t.Field("MinSoundLevel", &AiHearingSettingsData::MinSoundLevel);
  t.Field("HearingDistance", &AiHearingSettingsData::HearingDistance);
}

void AiImpactSourceSettingsData::Describe(engine::TypeBuilder<AiImpactSourceSettingsData>& t) {
  t.Field("DamageRange", &AiImpactSourceSettingsData::DamageRange);
  t.Field("DistanceRange", &AiImpactSourceSettingsData::DistanceRange);
  t.Field("SourceLifetime", &AiImpactSourceSettingsData::SourceLifetime);
}

// The impact source settings are a part of this reaction, and
// AiImpactSourceInvestigationSettingsData has a field of the same name. The two are set apart from
// each other, so a change in one does not reach the other.
void AiAnxietyToImpactSettingsData::Describe(engine::TypeBuilder<AiAnxietyToImpactSettingsData>& t) {
  t.Field("IncreasePowerRange", &AiAnxietyToImpactSettingsData::IncreasePowerRange);
  t.Field("ImpactSourceSettings", &AiAnxietyToImpactSettingsData::ImpactSourceSettings);
}

// The threat level, the area radius and the two move point ranges recur under the same names in
// AiSoundSourceInvestigationSettingsData. A field added for one kind of investigation may be
// needed in the other, too.
void AiImpactSourceInvestigationSettingsData::Describe(
    engine::TypeBuilder<AiImpactSourceInvestigationSettingsData>& t) {
  t.Field("ImpactSourceSettings", &AiImpactSourceInvestigationSettingsData::ImpactSourceSettings);
  t.Field("ThreatLevel", &AiImpactSourceInvestigationSettingsData::ThreatLevel);
  t.Field("SourceAreaRadiusRange", &AiImpactSourceInvestigationSettingsData::SourceAreaRadiusRange);
  // The minimum and the maximum are two fields, and each of them is named as a range.
  t.Field("MovePointMinRange", &AiImpactSourceInvestigationSettingsData::MovePointMinRange);
  t.Field("MovePointMaxRange", &AiImpactSourceInvestigationSettingsData::MovePointMaxRange);
}

void AiImpactSettingsData::Describe(engine::TypeBuilder<AiImpactSettingsData>& t) {
  t.Field("AlertLevelIncreaseSpeed", &AiImpactSettingsData::AlertLevelIncreaseSpeed);
  t.Field("InstantEnemyDetectionDisabled", &AiImpactSettingsData::InstantEnemyDetectionDisabled);
  t.Field("AnxietyToImpactSettings", &AiImpactSettingsData::AnxietyToImpactSettings);
  t.Field("ImpactSourceInvestigationPriority", &AiImpactSettingsData::ImpactSourceInvestigationPriority);
}

// Walking sideways and walking backwards each have a pair of fields, an angle threshold and a
// maximum input speed. Both pairs are independent of the speed multipliers above them.
void AiMovementSettingsData::Describe(engine::TypeBuilder<AiMovementSettingsData>& t) {
  t.Field("MovementSpeedMultiplier", &AiMovementSettingsData::MovementSpeedMultiplier);
  t.Field("AdsMovementSpeedMultiplier", &AiMovementSettingsData::AdsMovementSpeedMultiplier);
  t.Field("TurnAroundSpeedMultiplier", &AiMovementSettingsData::TurnAroundSpeedMultiplier);
  t.Field("ChangeDirectionSpeedMultiplier", &AiMovementSettingsData::ChangeDirectionSpeedMultiplier);
  t.Field("SideWalkAngleThreshold", &AiMovementSettingsData::SideWalkAngleThreshold);
  t.Field("SideWalkMaxInputSpeed", &AiMovementSettingsData::SideWalkMaxInputSpeed);
  t.Field("BackWalkAngleThreshold", &AiMovementSettingsData::BackWalkAngleThreshold);
  t.Field("BackWalkMaxInputSpeed", &AiMovementSettingsData::BackWalkMaxInputSpeed);
}

// Holds what a bot senses and how it moves in one alert state. Vision, hearing, impact and
// movement each come as a flag that disables them and a block of settings. A bot changes its
// senses by changing its state, since AiStateSettings::GetStateSettings returns one whole
// structure of this type.
void AiStateSettingsData::Describe(engine::TypeBuilder<AiStateSettingsData>& t) {
  t.Field("AlertLevelSettings", &AiStateSettingsData::AlertLevelSettings);
  t.Field("AlertLevelDecreaseMultiplier", &AiStateSettingsData::AlertLevelDecreaseMultiplier);
  t.Field("AlertLevelDecreaseTimeout", &AiStateSettingsData::AlertLevelDecreaseTimeout);
  t.Field("VisionDisabled", &AiStateSettingsData::VisionDisabled);
  t.Field("VisionSettings", &AiStateSettingsData::VisionSettings);
  // True makes AiSoundHandleSystem skip the bot on both of its paths, so that HearingSettings has
  // no effect there. The config variable AIUtils::HearingDisabled does the same for all bots at
  // once.
  t.Field("HearingDisabled", &AiStateSettingsData::HearingDisabled);
  t.Field("HearingSettings", &AiStateSettingsData::HearingSettings);
  t.Field("ImpactDisabled", &AiStateSettingsData::ImpactDisabled);
  t.Field("ImpactSettings", &AiStateSettingsData::ImpactSettings);
  t.Field("MovementDisabled", &AiStateSettingsData::MovementDisabled);
  t.Field("MovementSettings", &AiStateSettingsData::MovementSettings);
}

// The two sound fields are used by AiSoundHandleSystem::GetArea, and only for a bot whose guard
// area has boxes.
void AiGuardAreaSettingsData::Describe(engine::TypeBuilder<AiGuardAreaSettingsData>& t) {
  t.Field("OutOfAreaStayDistance", &AiGuardAreaSettingsData::OutOfAreaStayDistance);
  t.Field("OutOfAreaStayDuration", &AiGuardAreaSettingsData::OutOfAreaStayDuration);
  // At 0, the legacy path drops all sounds from outside the area, while the newer path still hears
  // those within the hearing distance. On the legacy path the value multiplies the bot's own
  // sensitivity: 2 * 0.25 = 0.5.
  t.Field("OutOfAreaSoundsHearingSensitivity", &AiGuardAreaSettingsData::OutOfAreaSoundsHearingSensitivity);
  // Widens the area along x and z before a sound is judged as inside or outside. A larger value
  // lets more sounds count as inside.
  t.Field("OutOfAreaSoundsDistanceTolerance", &AiGuardAreaSettingsData::OutOfAreaSoundsDistanceTolerance);
}

// The main record of a bot. It holds switches, single values and nested blocks, while sounds and
// weapons handling appear as ids. The nested types that belong to this record alone are declared
// inside it and described below.
void AISettingsData::Describe(engine::TypeBuilder<AISettingsData>& t) {
  t.Field("Id", &AISettingsData::Id);
  t.Field("Alias", &AISettingsData::Alias);
  t.Field("ExperienceForKill", &AISettingsData::ExperienceForKill);
  t.Field("AllowFriendlyFire", &AISettingsData::AllowFriendlyFire);
  t.Field("AllowCounterAttack", &AISettingsData::AllowCounterAttack);
  t.Field("AllowAmmoEnding", &AISettingsData::AllowAmmoEnding);
  t.Field("AllowInfiniteMagazine", &AISettingsData::AllowInfiniteMagazine);
  t.Field("AllowMeleeFight", &AISettingsData::AllowMeleeFight);
  t.Field("AllowRangeFight", &AISettingsData::AllowRangeFight);
  t.Field("AllowDoorsOpening", &AISettingsData::AllowDoorsOpening);
  t.Field("AllowKnockBackEnemy", &AISettingsData::AllowKnockBackEnemy);
  t.Field("AllowChangeEnemyTarget", &AISettingsData::AllowChangeEnemyTarget);
  t.Field("AllowJumpOnStuck", &AISettingsData::AllowJumpOnStuck);
  t.Field("DontUseOldAnxietyLevelMode", &AISettingsData::DontUseOldAnxietyLevelMode);
  // Chooses the way of hearing for each bot. When true, sounds reach the bot at once and are
  // refreshed in each tick. When false, they travel at the speed of sound and are reported when
  // the bot begins to hear them.
  t.Field("UseLegacySoundSystem", &AISettingsData::UseLegacySoundSystem);
  t.Field("NavMeshAgentIndex", &AISettingsData::NavMeshAgentIndex);
  t.Field("EnemyOutOfSightTrackingDuration", &AISettingsData::EnemyOutOfSightTrackingDuration);
  t.Field("LeakageApplyChanceMultiplier", &AISettingsData::LeakageApplyChanceMultiplier);
  t.Field("JammedApplyChanceMultiplier", &AISettingsData::JammedApplyChanceMultiplier);
  // The sound and the weapon settings are named by id instead of being nested, so several bots can
  // refer to the same record. The structures with an Id of their own are AiSoundsSettingsData and
  // AiWeaponsSettingsData.
  t.Field("SoundsHearingSettingsId", &AISettingsData::SoundsHearingSettingsId);
  t.Field("WeaponsHandlingSettingsId", &AISettingsData::WeaponsHandlingSettingsId);
  t.Field("BehaviorSettings", &AISettingsData::BehaviorSettings);
  t.Field("AllowMovement", &AISettingsData::AllowMovement);
  t.Field("AllowLineOfFireControl", &AISettingsData::AllowLineOfFireControl);
  t.Field("AllowRangeOfFireControl", &AISettingsData::AllowRangeOfFireControl);
  t.Field("AllowGrenadeIntrepidity", &AISettingsData::AllowGrenadeIntrepidity);
  t.Field("AllowFightFromCover", &AISettingsData::AllowFightFromCover);
  t.Field("RangeFightSettings", &AISettingsData::RangeFightSettings);
  t.Field("AlertSettings", &AISettingsData::AlertSettings);
  t.Field("AmbushSettings", &AISettingsData::AmbushSettings);
  t.Field("NavigationSettings", &AISettingsData::NavigationSettings);
  t.Field("SquadSettings", &AISettingsData::SquadSettings);
  t.Field("GuardAreaSettings", &AISettingsData::GuardAreaSettings);
  t.Field("DamageRatingCounterSettings", &AISettingsData::DamageRatingCounterSettings);
  t.Field("MeleeFightSettings", &AISettingsData::MeleeFightSettings);
  t.Field("MeleeRatingCounterSettings", &AISettingsData::MeleeRatingCounterSettings);
  t.Field("FightFromCoverSettings", &AISettingsData::FightFromCoverSettings);
  t.Field("KnockBackSettings", &AISettingsData::KnockBackSettings);
  t.Field("AttributeModifications", &AISettingsData::AttributeModifications);
  t.Field("OverrideBodyPartData", &AISettingsData::OverrideBodyPartData);
  // These four blocks match the cases that AiStateSettings::GetStateSettings tells apart: the
  // three alert states, and idle as a variant of calm.
  t.Field("CalmStateSettings", &AISettingsData::CalmStateSettings);
  t.Field("AlertStateSettings", &AISettingsData::AlertStateSettings);
  t.Field("FightStateSettings", &AISettingsData::FightStateSettings);
  t.Field("IdleStateSettings", &AISettingsData::IdleStateSettings);
  t.Field("BlackboardProperties", &AISettingsData::BlackboardProperties);
}

// The parameter can use the short type name because it follows the qualified method name, and so
// is looked up inside AISettingsData. The same holds for the other nested types below.
void AISettingsData::BehaviorSettingsData::Describe(engine::TypeBuilder<BehaviorSettingsData>& t) {
  t.Field("UpdateBehaviorScriptId", &BehaviorSettingsData::UpdateBehaviorScriptId);
  // Calm, alert and fight have a script each, as they have state settings each. Idle has state
  // settings but no script field here.
  t.Field("IntroBehaviorScriptId", &BehaviorSettingsData::IntroBehaviorScriptId);
  t.Field("CalmBehaviorScriptId", &BehaviorSettingsData::CalmBehaviorScriptId);
  t.Field("AlertBehaviorScriptId", &BehaviorSettingsData::AlertBehaviorScriptId);
  t.Field("FightBehaviorScriptId", &BehaviorSettingsData::FightBehaviorScriptId);
}

// Damage and damage effects each have an override flag beside their data. MeleeFightSettingsData
// repeats these four fields under the same names, so a change to the scheme concerns both.
void AISettingsData::RangeFightSettingsData::Describe(engine::TypeBuilder<RangeFightSettingsData>& t) {
  t.Field("FirstAttackTimeout", &RangeFightSettingsData::FirstAttackTimeout);
  t.Field("StrafeAngleThresholdInDegrees", &RangeFightSettingsData::StrafeAngleThresholdInDegrees);
  t.Field("AttackAngleThresholdInDegrees", &RangeFightSettingsData::AttackAngleThresholdInDegrees);
  t.Field("LeavingLineOfFireTimeout", &RangeFightSettingsData::LeavingLineOfFireTimeout);
  t.Field("ChangeShootingDistanceThreshold", &RangeFightSettingsData::ChangeShootingDistanceThreshold);
  t.Field("ZeroingDistanceWithoutActiveWeapon", &RangeFightSettingsData::ZeroingDistanceWithoutActiveWeapon);
  t.Field("AccuracyBase", &RangeFightSettingsData::AccuracyBase);
  t.Field("AccuracyDistanceRange", &RangeFightSettingsData::AccuracyDistanceRange);
  t.Field("AccuracyMultiplierRange", &RangeFightSettingsData::AccuracyMultiplierRange);
  t.Field("OverrideDamageData", &RangeFightSettingsData::OverrideDamageData);
  t.Field("DamageData", &RangeFightSettingsData::DamageData);
  t.Field("OverrideDamageEffects", &RangeFightSettingsData::OverrideDamageEffects);
  t.Field("DamageEffectData", &RangeFightSettingsData::DamageEffectData);
}

void AISettingsData::AlertSettingsData::Describe(engine::TypeBuilder<AlertSettingsData>& t) {
  t.Field("AlertDuration", &AlertSettingsData::AlertDuration);
  t.Field("AlertLookAroundAngle", &AlertSettingsData::AlertLookAroundAngle);
  t.Field("AlertLookAroundDuration", &AlertSettingsData::AlertLookAroundDuration);
}

void AISettingsData::AmbushSettingsData::Describe(engine::TypeBuilder<AmbushSettingsData>& t) {
  t.Field("CanStartOnCloseInvisibleEnemy", &AmbushSettingsData::CanStartOnCloseInvisibleEnemy);
  t.Field("MaxCloseInvisibleEnemyDistance", &AmbushSettingsData::MaxCloseInvisibleEnemyDistance);
}

void AISettingsData::AiNavigationSettingsData::Describe(engine::TypeBuilder<AiNavigationSettingsData>& t) {
  t.Field("InfluenceMapRange", &AiNavigationSettingsData::InfluenceMapRange);
  t.Field("InfluenceMapCircles", &AiNavigationSettingsData::InfluenceMapCircles);
  t.Field("InfluenceMapUpperCastOffset", &AiNavigationSettingsData::InfluenceMapUpperCastOffset);
  t.Field("InfluenceMapBottomCastOffset", &AiNavigationSettingsData::InfluenceMapBottomCastOffset);
}

// Leadership and membership are separate switches, so a bot may be allowed one without the other.
void AISettingsData::SquadSettingsData::Describe(engine::TypeBuilder<SquadSettingsData>& t) {
  t.Field("AllowLeadership", &SquadSettingsData::AllowLeadership);
  // When false, RequestForSquadMemberHandler never takes the bot into a squad, whatever its state.
  t.Field("AllowMembership", &SquadSettingsData::AllowMembership);
  t.Field("RequestDistance", &SquadSettingsData::RequestDistance);
  // The squad handler treats a squad as full when its size reaches the limit. At a limit of 4, a
  // squad of size 4 takes a new bot only in exchange for a farther member.
  t.Field("MembersLimit", &SquadSettingsData::MembersLimit);
}

// The three kinds of damage have multipliers, while leakage and jammed have ratings of their own.
// Changing a multiplier therefore leaves the two effect ratings as they are.
void AISettingsData::DamageRatingCounterSettingsData::Describe(
    engine::TypeBuilder<DamageRatingCounterSettingsData>& t) {
  t.Field("UpdateDamageRatingTimeout", &DamageRatingCounterSettingsData::UpdateDamageRatingTimeout);
  t.Field("OverDamageRatingMultiplier", &DamageRatingCounterSettingsData::OverDamageRatingMultiplier);
  t.Field("HitDamageRatingMultiplier", &DamageRatingCounterSettingsData::HitDamageRatingMultiplier);
  t.Field("ArmorDamageRatingMultiplier", &DamageRatingCounterSettingsData::ArmorDamageRatingMultiplier);
  t.Field("LeakageEffectRating", &DamageRatingCounterSettingsData::LeakageEffectRating);
  t.Field("JammedEffectRating", &DamageRatingCounterSettingsData::JammedEffectRating);
}

void AISettingsData::MeleeFightSettingsData::Describe(engine::TypeBuilder<MeleeFightSettingsData>& t) {
  t.Field("AttackMaxDistance", &MeleeFightSettingsData::AttackMaxDistance);
  t.Field("AttackMaxHeightDifference", &MeleeFightSettingsData::AttackMaxHeightDifference);
  t.Field("OverrideDamageData", &MeleeFightSettingsData::OverrideDamageData);
  t.Field("DamageData", &MeleeFightSettingsData::DamageData);
  t.Field("OverrideDamageEffects", &MeleeFightSettingsData::OverrideDamageEffects);
  t.Field("DamageEffectData", &MeleeFightSettingsData::DamageEffectData);
}

// The fields for increase and decrease mirror each other: a switch for invisible enemies, a
// distance range, a range per second by distance, and a multiplier range for melee arms. Each side
// has its own values, so the rating can rise and fall at different rates.
void AISettingsData::MeleeRatingCounterSettingsData::Describe(engine::TypeBuilder<MeleeRatingCounterSettingsData>& t) {
  t.Field("RatingCapacity", &MeleeRatingCounterSettingsData::RatingCapacity);
  // Entering and leaving have separate ratings. With 60 to enter and 40 to leave, for example, a
  // rating of 50 lies between them and reaches neither limit.
  t.Field("EnterFightRating", &MeleeRatingCounterSettingsData::EnterFightRating);
  t.Field("LeaveFightRating", &MeleeRatingCounterSettingsData::LeaveFightRating);
  t.Field("IncreaseRatingForInvisibleEnemies", &MeleeRatingCounterSettingsData::IncreaseRatingForInvisibleEnemies);
  t.Field("DecreaseRatingForInvisibleEnemies", &MeleeRatingCounterSettingsData::DecreaseRatingForInvisibleEnemies);
  t.Field("RatingIncreaseDistanceRange", &MeleeRatingCounterSettingsData::RatingIncreaseDistanceRange);
  t.Field("RatingIncreaseByDistancePerSecondRange",
          &MeleeRatingCounterSettingsData::RatingIncreaseByDistancePerSecondRange);
  t.Field("RatingIncreaseMeleeArmedMultiplierRange",
          &MeleeRatingCounterSettingsData::RatingIncreaseMeleeArmedMultiplierRange);
  t.Field("RatingDecreaseDistanceRange", &MeleeRatingCounterSettingsData::RatingDecreaseDistanceRange);
  t.Field("RatingDecreaseByDistancePerSecondRange",
          &MeleeRatingCounterSettingsData::RatingDecreaseByDistancePerSecondRange);
  t.Field("RatingDecreaseMeleeArmedMultiplierRange",
          &MeleeRatingCounterSettingsData::RatingDecreaseMeleeArmedMultiplierRange);
}

// Body parts are tracked in two groups, by health and by status. Each group has its own switch and
// its own list of part ids, so a part that matters for both must stand in both lists.
void AISettingsData::FightFromCoverSettingsData::Describe(engine::TypeBuilder<FightFromCoverSettingsData>& t) {
  t.Field("OverallHealthPercentage", &FightFromCoverSettingsData::OverallHealthPercentage);
  t.Field("TrackBodyPartHealth", &FightFromCoverSettingsData::TrackBodyPartHealth);
  t.Field("TrackBodyPartStatus", &FightFromCoverSettingsData::TrackBodyPartStatus);
  t.Field("BodyPartHealthPercentage", &FightFromCoverSettingsData::BodyPartHealthPercentage);
  t.Field("TrackingHealthBodyPartIds", &FightFromCoverSettingsData::TrackingHealthBodyPartIds);
  t.Field("IsBodyPartJammed", &FightFromCoverSettingsData::IsBodyPartJammed);
  t.Field("IsBodyPartLeaking", &FightFromCoverSettingsData::IsBodyPartLeaking);
  t.Field("IsBodyPartDisabled", &FightFromCoverSettingsData::IsBodyPartDisabled);
  t.Field("TrackingStatusBodyPartIds", &FightFromCoverSettingsData::TrackingStatusBodyPartIds);
}

// Has data for damage and damage effects like the range and melee blocks, but without the override
// flags.
void AISettingsData::KnockBackSettingsData::Describe(engine::TypeBuilder<KnockBackSettingsData>& t) {
  t.Field("TargetBodyPartIds", &KnockBackSettingsData::TargetBodyPartIds);
  t.Field("AttackDistance", &KnockBackSettingsData::AttackDistance);
  t.Field("AttackChargeDuration", &KnockBackSettingsData::AttackChargeDuration);
  t.Field("AttackDuration", &KnockBackSettingsData::AttackDuration);
  t.Field("AttackCooldownDuration", &KnockBackSettingsData::AttackCooldownDuration);
  t.Field("DamageData", &KnockBackSettingsData::DamageData);
  t.Field("DamageEffectData", &KnockBackSettingsData::DamageEffectData);
}

void AISettingsData::BodyPartData::Describe(engine::TypeBuilder<BodyPartData>& t) {
  t.Field("BodyPartType", &BodyPartData::BodyPartType);
  t.Field("MaxHealth", &BodyPartData::MaxHealth);
  t.Field("StatusChanceMultiplier", &BodyPartData::StatusChanceMultiplier);
}

// Describes one property as a pair of id and value.
void AISettingsData::AiBlackboardPropertiesData::Describe(engine::TypeBuilder<AiBlackboardPropertiesData>& t) {
  t.Field("PropertyId", &AiBlackboardPropertiesData::PropertyId);
  t.Field("PropertyValue", &AiBlackboardPropertiesData::PropertyValue);
}

// The filter part of the sound settings. It describes which sounds are meant, while the two
// structures after it describe the reactions.
void AiSoundSourceSettingsData::Describe(engine::TypeBuilder<AiSoundSourceSettingsData>& t) {
  t.Field("MinSoundLevel", &AiSoundSourceSettingsData::MinSoundLevel);
  t.Field("DistanceRange", &AiSoundSourceSettingsData::DistanceRange);
  t.Field("SoundSourceLifetime", &AiSoundSourceSettingsData::SoundSourceLifetime);
  t.Field("IgnoreSoundSourceOwner", &AiSoundSourceSettingsData::IgnoreSoundSourceOwner);
  t.Field("SoundCategory", &AiSoundSourceSettingsData::SoundCategory);
}

// Unlike its counterpart for impacts, this has no source settings of its own.
void AiAnxietyToSoundsSettingsData::Describe(engine::TypeBuilder<AiAnxietyToSoundsSettingsData>& t) {
  t.Field("IncreasePowerRange", &AiAnxietyToSoundsSettingsData::IncreasePowerRange);
}

void AiSoundSourceInvestigationSettingsData::Describe(engine::TypeBuilder<AiSoundSourceInvestigationSettingsData>& t) {
  t.Field("ThreatLevel", &AiSoundSourceInvestigationSettingsData::ThreatLevel);
  t.Field("SourceAreaRadiusRange", &AiSoundSourceInvestigationSettingsData::SourceAreaRadiusRange);
  t.Field("MovePointMinRange", &AiSoundSourceInvestigationSettingsData::MovePointMinRange);
  t.Field("MovePointMaxRange", &AiSoundSourceInvestigationSettingsData::MovePointMaxRange);
}

// Joins one filter with two reactions, anxiety and investigation. Both reactions share the filter,
// whereas for impacts each reaction carries its own source settings.
void AiSoundHearingData::Describe(engine::TypeBuilder<AiSoundHearingData>& t) {
  t.Field("SoundSourceFilter", &AiSoundHearingData::SoundSourceFilter);
  t.Field("AnxietyIncreaseSettings", &AiSoundHearingData::AnxietyIncreaseSettings);
  t.Field("SourceInvestigateSettings", &AiSoundHearingData::SourceInvestigateSettings);
}

void AiSoundsSettingsData::Describe(engine::TypeBuilder<AiSoundsSettingsData>& t) {
  t.Field("Id", &AiSoundsSettingsData::Id);
  t.Field("Alias", &AiSoundsSettingsData::Alias);
  // Separate from the field of the same name in AiStateSettingsData, which belongs to a bot's
  // alert state and holds the key of the minimum level.
  t.Field("HearingSettings", &AiSoundsSettingsData::HearingSettings);
}

void AiAttackRangeSettingsData::Describe(engine::TypeBuilder<AiAttackRangeSettingsData>& t) {
  t.Field("MinAttackDistance", &AiAttackRangeSettingsData::MinAttackDistance);
  t.Field("AllowAttackFromIneffectiveDistance", &AiAttackRangeSettingsData::AllowAttackFromIneffectiveDistance);
  t.Field("ZeroingDistanceMultiplier", &AiAttackRangeSettingsData::ZeroingDistanceMultiplier);
}

// The delay and the burst length are ranges, not single values, so each needs both of its ends in
// the data.
void AiFiringSettingsData::Describe(engine::TypeBuilder<AiFiringSettingsData>& t) {
  t.Field("FireMode", &AiFiringSettingsData::FireMode);
  t.Field("AttackDelayRange", &AiFiringSettingsData::AttackDelayRange);
  t.Field("BurstLengthRange", &AiFiringSettingsData::BurstLengthRange);
}

void AiAimingSettingsData::Describe(engine::TypeBuilder<AiAimingSettingsData>& t) {
  t.Field("ChangeTargetTimeoutRange", &AiAimingSettingsData::ChangeTargetTimeoutRange);
  t.Field("MinAccuracy", &AiAimingSettingsData::MinAccuracy);
  t.Field("HeatTime", &AiAimingSettingsData::HeatTime);
  t.Field("CoolTime", &AiAimingSettingsData::CoolTime);
  t.Field("DisableAimDownSight", &AiAimingSettingsData::DisableAimDownSight);
}

void AiTargetBodyPartSettingsData::Describe(engine::TypeBuilder<AiTargetBodyPartSettingsData>& t) {
  t.Field("BodyPartId", &AiTargetBodyPartSettingsData::BodyPartId);
  t.Field("HitChance", &AiTargetBodyPartSettingsData::HitChance);
}

// Groups the range, firing, aiming and body part settings under one weapon type. The four groups
// are described by the methods above, so a new field belongs in the group's own Describe.
void AiWeaponHandlingSettings::Describe(engine::TypeBuilder<AiWeaponHandlingSettings>& t) {
  t.Field("WeaponType", &AiWeaponHandlingSettings::WeaponType);
  t.Field("RangeSettings", &AiWeaponHandlingSettings::RangeSettings);
  t.Field("FiringSettings", &AiWeaponHandlingSettings::FiringSettings);
  t.Field("AimingSettings", &AiWeaponHandlingSettings::AimingSettings);
  t.Field("BodyPartTargetSettings", &AiWeaponHandlingSettings::BodyPartTargetSettings);
}

void AiWeaponsSettingsData::Describe(engine::TypeBuilder<AiWeaponsSettingsData>& t) {
  t.Field("Id", &AiWeaponsSettingsData::Id);
  t.Field("Alias", &AiWeaponsSettingsData::Alias);
  // The text name includes the prefix Ai, unlike the names of the other nested blocks.
  t.Field("AiWeaponsHandlingSettings", &AiWeaponsSettingsData::AiWeaponsHandlingSettings);
}

// Idle counts only together with calm: a bot in alert or fight gets the settings of that state
// even if isIdle is true. The state's enum value is the index, without a range check, and the
// entry is dereferenced, so each state needs a valid entry at its own place. The result is a
// reference, not a copy.
const AiStateSettingsData& AiStateSettings::GetStateSettings(AiAlertStateId stateId, bool isIdle) const {
  if (stateId == AiAlertStateId::Calm && isIdle) return _idleSettings;
  return *_stateSettings[static_cast<int32_t>(stateId)];
}

// Goes up one step, from calm to alert and from alert to fight. Fight is the top and returns
// itself, so a caller that loops until the state changes would not end there.
AiAlertStateId AiStateSettings::GetNextStateId(AiAlertStateId stateId) {
  return stateId == AiAlertStateId::Calm ? AiAlertStateId::Alert : AiAlertStateId::Fight;
}

// Goes down one step, from fight to alert and from alert to calm. Calm returns itself. A bot in
// fight therefore needs two steps to become calm.
AiAlertStateId AiStateSettings::GetPreviousStateId(AiAlertStateId stateId) {
  return stateId == AiAlertStateId::Fight ? AiAlertStateId::Alert : AiAlertStateId::Calm;
}

// Depends on the alert state alone: idle has settings of its own but no alert levels of its own.
// The state must be a valid index, as in GetStateSettings.
float AiStateSettings::GetEnterAlertLevel(AiAlertStateId stateId) const {
  return _levelSettings[static_cast<int32_t>(stateId)].EnterStateLevel;
}

// Kept apart from the enter level, so that the two can differ. With 50 to enter and 30 to leave, a
// level of 40 is enough to stay in a state but not to enter it.
float AiStateSettings::GetLeaveAlertLevel(AiAlertStateId stateId) const {
  return _levelSettings[static_cast<int32_t>(stateId)].LeaveStateLevel;
}

}  // namespace ai
