#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/types/TypeInfo.h"

// The part of the gameplay constants for bots. Distances are in meters, times in seconds.
namespace items {

// How loud bots hear a sound.
enum class AiSoundLevel : int32_t {
  UltraQuiet = 0,
  Quietest = 1,
  Quiet = 2,
  BitQuiet = 3,
  Average = 4,
  Loud = 5,
  Loudest = 6
};
void Describe(engine::TypeBuilder<AiSoundLevel>& t);

// The animation of an idle bot.
enum class AiIdleState : int32_t {
  Default = 0,
  HeadHit = 1,
  MindStuck = 2,
  Dissect = 3,
  Repair = 4,
  DoNothing = 5,
  ShelterIdle = 6
};
void Describe(engine::TypeBuilder<AiIdleState>& t);

// The types of areas on navigation meshes. Flags.
enum class NavmeshLayers : int32_t {
  AllAreas = -1,
  None = 0,
  Walkable = 1,
  NotWalkable = 2,
  Jump = 4,
  Crouch = 8,
  Ladder = 16,
  DoorUnlocked = 32,
  DoorLocked = 64
};
void Describe(engine::TypeBuilder<NavmeshLayers>& t);

// The alert levels at which a bot enters a state, and below which it leaves the state.
struct AiAlertLevelSettingsData {
  ENGINE_RECORD(AiAlertLevelSettingsData)
  float EnterStateLevel = 0;
  float LeaveStateLevel = 0;
};

// The points around a bot from which it chooses its next position: rings around a center.
struct InfluenceMapConfiguration {
  ENGINE_RECORD(InfluenceMapConfiguration)
  int32_t CirclesCount = 0;
  float RadiusStep = 0;  // between rings
  float AngleCosPower = 0;
  float AllyPreferredDistance = 0;
  // How far above and below a point the ground is searched.
  float UpperCastOffset = 0;
  float BottomCastOffset = 0;
  float StandEyeHeight = 0;
  float CrouchEyeHeight = 0;
  float HeadPeakOffset = 0;
  // A threat within this distance, and within this angle (degrees) of the bot's view, makes a point risky.
  float RiskyPointDetectionDistance = 0;
  float RiskyPointDetectionAngle = 0;
  float MaxDistanceToCoverObstacle = 0;
  float MaxSlopeOfCoverObstacle = 0;    // the largest vertical part of the obstacle's normal
  float BehindCoverDistanceOffset = 0;  // from the obstacle to the bot's position
  float BehindCoverLeftRightOffset = 0;
};

struct AIGlobalSettings {
  ENGINE_RECORD(AIGlobalSettings)
  core::UniqueId AIPlayerDefaultSettings;
  int32_t MaxCountOfAIPlayers = 0;
  float TravelMinDistanceToMove = 0;
  float SpeedOfSoundPropagation = 0;
  float DestinationArriveDistance = 0;
  float DestinationArriveDistanceWhenSprint = 0;
  float FireBlockedMaxDuration = 0;
  engine::OrderedMap<AiSoundLevel, float> SoundLevelsSettings;  // decibels
  InfluenceMapConfiguration InfluenceMapSettings;
  NavmeshLayers CompatibleNavigationLayers = NavmeshLayers::None;
  core::UniqueId InitializeDefaultBehavior;
  float AlertLevelMaxValue = 0;
  float AlertLevelDecreasePerSecond = 0;
  AiAlertLevelSettingsData AlertStateLevel;
  AiAlertLevelSettingsData FightStateLevel;
  core::UniqueId UpdateDefaultBehavior;
  core::UniqueId IntroDefaultBehavior;
  core::UniqueId CalmDefaultBehavior;
  core::UniqueId AlertDefaultBehavior;
  core::UniqueId FightDefaultBehavior;
};

}  // namespace items
