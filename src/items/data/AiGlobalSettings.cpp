/*
 * Describes the settings for bots to the type system: three enums, and records whose members are
 * each paired with a text name. AIGlobalSettings is the root. It nests the influence map and the
 * alert thresholds as records with descriptions of their own, and it uses two of the enums, sound
 * levels as the keys of a map and navigation layers as a mask. A member added to one of the
 * structs stays unknown to its description until it gets a line here.
 */
#include "items/data/AiGlobalSettings.h"

#include "engine/types/TypeBuilder.h"

namespace items {

// An enum can't have member functions, so its description is a free function in the enum's
// namespace. The levels are the keys of SoundLevelsSettings, which assigns them their decibels.
void Describe(engine::TypeBuilder<AiSoundLevel>& t) {
  using enum AiSoundLevel;
  t.Value("UltraQuiet", UltraQuiet);
  t.Value("Quietest", Quietest);
  t.Value("Quiet", Quiet);
  t.Value("BitQuiet", BitQuiet);
  t.Value("Average", Average);
  t.Value("Loud", Loud);
  t.Value("Loudest", Loudest);
}

void Describe(engine::TypeBuilder<AiIdleState>& t) {
  using enum AiIdleState;
  t.Value("Default", Default);
  t.Value("HeadHit", HeadHit);
  t.Value("MindStuck", MindStuck);
  t.Value("Dissect", Dissect);
  t.Value("Repair", Repair);
  t.Value("DoNothing", DoNothing);
  t.Value("ShelterIdle", ShelterIdle);
}

void Describe(engine::TypeBuilder<NavmeshLayers>& t) {
  using enum NavmeshLayers;
  // AllAreas is -1, which has every bit set and so includes each layer. Apart from it and None,
  // the values are single bits that can be combined: Walkable, Crouch and Ladder give 1 + 8 + 16 =
  // 25, a value without a name of its own.
  t.Value("AllAreas", AllAreas);
  t.Value("None", None);
  t.Value("Walkable", Walkable);
  t.Value("NotWalkable", NotWalkable);
  t.Value("Jump", Jump);
  t.Value("Crouch", Crouch);
  t.Value("Ladder", Ladder);
  t.Value("DoorUnlocked", DoorUnlocked);
  t.Value("DoorLocked", DoorLocked);
}

// AIGlobalSettings holds two of these pairs, one for the alert state and one for the fight state.
// When EnterStateLevel is above LeaveStateLevel, a bot with a level between the two keeps its
// present state instead of switching back and forth.
void AiAlertLevelSettingsData::Describe(engine::TypeBuilder<AiAlertLevelSettingsData>& t) {
  t.Field("EnterStateLevel", &AiAlertLevelSettingsData::EnterStateLevel);
  t.Field("LeaveStateLevel", &AiAlertLevelSettingsData::LeaveStateLevel);
}

void InfluenceMapConfiguration::Describe(engine::TypeBuilder<InfluenceMapConfiguration>& t) {
  t.Field("CirclesCount", &InfluenceMapConfiguration::CirclesCount);
  t.Field("RadiusStep", &InfluenceMapConfiguration::RadiusStep);
  t.Field("AngleCosPower", &InfluenceMapConfiguration::AngleCosPower);
  t.Field("AllyPreferredDistance", &InfluenceMapConfiguration::AllyPreferredDistance);
  t.Field("UpperCastOffset", &InfluenceMapConfiguration::UpperCastOffset);
  t.Field("BottomCastOffset", &InfluenceMapConfiguration::BottomCastOffset);
  t.Field("StandEyeHeight", &InfluenceMapConfiguration::StandEyeHeight);
  t.Field("CrouchEyeHeight", &InfluenceMapConfiguration::CrouchEyeHeight);
  t.Field("HeadPeakOffset", &InfluenceMapConfiguration::HeadPeakOffset);
  t.Field("RiskyPointDetectionDistance", &InfluenceMapConfiguration::RiskyPointDetectionDistance);
  t.Field("RiskyPointDetectionAngle", &InfluenceMapConfiguration::RiskyPointDetectionAngle);
  t.Field("MaxDistanceToCoverObstacle", &InfluenceMapConfiguration::MaxDistanceToCoverObstacle);
  t.Field("MaxSlopeOfCoverObstacle", &InfluenceMapConfiguration::MaxSlopeOfCoverObstacle);
  t.Field("BehindCoverDistanceOffset", &InfluenceMapConfiguration::BehindCoverDistanceOffset);
  t.Field("BehindCoverLeftRightOffset", &InfluenceMapConfiguration::BehindCoverLeftRightOffset);
}

void AIGlobalSettings::Describe(engine::TypeBuilder<AIGlobalSettings>& t) {
  t.Field("AIPlayerDefaultSettings", &AIGlobalSettings::AIPlayerDefaultSettings);
  t.Field("MaxCountOfAIPlayers", &AIGlobalSettings::MaxCountOfAIPlayers);
  t.Field("TravelMinDistanceToMove", &AIGlobalSettings::TravelMinDistanceToMove);
  t.Field("SpeedOfSoundPropagation", &AIGlobalSettings::SpeedOfSoundPropagation);
  t.Field("DestinationArriveDistance", &AIGlobalSettings::DestinationArriveDistance);
  t.Field("DestinationArriveDistanceWhenSprint", &AIGlobalSettings::DestinationArriveDistanceWhenSprint);
  t.Field("FireBlockedMaxDuration", &AIGlobalSettings::FireBlockedMaxDuration);
  t.Field("SoundLevelsSettings", &AIGlobalSettings::SoundLevelsSettings);
  t.Field("InfluenceMapSettings", &AIGlobalSettings::InfluenceMapSettings);
  t.Field("CompatibleNavigationLayers", &AIGlobalSettings::CompatibleNavigationLayers);
  // The default behaviors are held as ids, not as nested records like InfluenceMapSettings, so
  // this description doesn't cover what they refer to.
  t.Field("InitializeDefaultBehavior", &AIGlobalSettings::InitializeDefaultBehavior);
  t.Field("AlertLevelMaxValue", &AIGlobalSettings::AlertLevelMaxValue);
  t.Field("AlertLevelDecreasePerSecond", &AIGlobalSettings::AlertLevelDecreasePerSecond);
  t.Field("AlertStateLevel", &AIGlobalSettings::AlertStateLevel);
  t.Field("FightStateLevel", &AIGlobalSettings::FightStateLevel);
  t.Field("UpdateDefaultBehavior", &AIGlobalSettings::UpdateDefaultBehavior);
  t.Field("IntroDefaultBehavior", &AIGlobalSettings::IntroDefaultBehavior);
  t.Field("CalmDefaultBehavior", &AIGlobalSettings::CalmDefaultBehavior);
  t.Field("AlertDefaultBehavior", &AIGlobalSettings::AlertDefaultBehavior);
  t.Field("FightDefaultBehavior", &AIGlobalSettings::FightDefaultBehavior);
}

}  // namespace items
