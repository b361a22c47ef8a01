/*
 * Declares the tuning constants of the game as one tree: GameplayConstantsData holds a record for
 * each feature, and the repository at the end ties that root to its JSON file. The records are
 * plain values with defaults in place, and each one describes its fields to the engine. A few also
 * answer questions about their own data, such as the status for a health or the settings for an
 * id. Those methods are const and depend on nothing but the fields of their record.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "core/data/SingleObjectDataRepository.h"
#include "core/scripting/BlackboardData.h"
#include "core/values/UniqueId.h"
#include "engine/base/Time.h"
#include "items/data/AiGlobalSettings.h"
#include "items/data/DamageSettingsData.h"
#include "items/data/LetterDescription.h"
#include "items/data/PriceDto.h"
#include "items/data/RepairSettingsData.h"
#include "items/data/SettingsData.h"
#include "items/model/EquipmentSlotType.h"
#include "items/model/IItemsFilter.h"

// The numbers that tune the game, a section for each feature. Times are in seconds, distances in meters, angles in
// degrees, unless a name says otherwise.
namespace items {

// Overweight begins at these multiples of the weight that a character can carry.
struct OverweightSettingsData {
  // With a limit of 50, light overweight begins at 50, heavy at 90 and fatal at 100. The values
  // must go up, or a heavier stage would begin before a lighter one.
  ENGINE_RECORD(OverweightSettingsData)
  float LightOverweightPercentage = 1.0f;
  float HeavyOverweightPercentage = 1.8f;
  float FatalOverweightPercentage = 2.0f;
};

struct ControlSettingsData {
  ENGINE_RECORD(ControlSettingsData)
  float LegsStaminaCooldownDuration = 0;
  float ArmsStaminaCooldownDuration = 0;
  // A float although it counts ticks, so don't compare it with the cooldowns in seconds above
  // without converting it.
  float ReturnToSprintCooldownDurationTicks = 0;
};

// The default characters, for accounts and bots that choose none.
struct DroidVisualSettingsData {
  ENGINE_RECORD(DroidVisualSettingsData)
  core::UniqueId HumanCharacterDefaultTemplateId;
  core::UniqueId AiCharacterDefaultTemplateId;
};

struct MiracleSettingsData {
  ENGINE_RECORD(MiracleSettingsData)
  float ArmorPiercedChanceThreshold = 0;
  float LeakageAppliedChanceThreshold = 0;
  float JammedAppliedChanceThreshold = 0;
  float CooldownTimeout = 0;
};

struct TutorialSettingsData {
  ENGINE_RECORD(TutorialSettingsData)
  float WaypointHighlightRebuildFrequency = 0;
  NavmeshLayers WaypointCompatibleNavigationLayers = NavmeshLayers::None;
};

struct DissectionSettingsData {
  ENGINE_RECORD(DissectionSettingsData)
  float DissectSuccessChance = 0;
  float DissectDropItemsRadius = 0;
};

struct InteractionSettingsData {
  ENGINE_RECORD(InteractionSettingsData)
  float InteractiveObjectsMaxCastDistance = 0;
  float ItemsLootingMaxRange = 0;
  float CharacterLootingMaxRange = 0;
  float EasyInteractionXAxisModifier = 0;
  float EasyInteractionZBackAxisModifier = 0;
  float EasyInteractionYDownAxisFixedExtent = 0;
  bool EasyInteractionUseProjectedOnGroundDirectionForSectorAngle = false;
  bool EasyInteractionAllowInteractionInInnerCircle = false;
  float CharacterLootingAfterDeathDelay = 0;
  float CharacterLootingBodySpeedThreshold = 0;
  // One of the few values here with a default other than 0, so the restriction holds even without
  // data.
  float CameraAngleRestrictionDuringInteraction = 30;
};

struct InstallBodyPartSettingsData {
  ENGINE_RECORD(InstallBodyPartSettingsData)
  float ShowBoostInstallationDurationThreshold = 5;
  PriceDto BaseBoostInstallationPrice;
};

struct BodyPartHealthVisualizationSettingsData {
  ENGINE_RECORD(BodyPartHealthVisualizationSettingsData)

  enum class Status : int32_t { Invalid = -1, Perfect = 0, Normal = 1, Damaged = 2, Critical = 3, Destroyed = 4 };
  // The friend declaration makes this a function of the namespace, not of the struct. It is found
  // through its argument: TypeBuilder<Status> brings in the struct that encloses Status. The
  // definition must therefore stay in namespace items.
  friend void Describe(engine::TypeBuilder<Status>& t);

  // The percents of the full health at which each status starts, going down.
  float NormalStartValue = 0;
  // Keep each start value below the one before it; two equal values leave the band between them
  // empty.
  float DamagedStartValue = 0;
  float CriticalStartValue = 0;
  std::vector<Status> DisplayFastRepairForStatuses;

  // Takes a percent on the scale of the start values, so a fraction such as 0.5 would count as
  // half a percent where they run up to 100.
  Status GetHealthVisualizationStatus(float healthPercent) const;
  bool DisplayFastRepairForStatus(Status status) const;
};

struct ItemSettingsData {
  ENGINE_RECORD(ItemSettingsData)
  float ContainerCellInspectTime = 0;
  float SpawnDynamicItemDelay = 0;
  float SpawnItemFromBrokenContainerStartDelay = 0;
  core::UniqueId AccountItemTemplateId;  // the item that represents the account in filters
  core::UniqueId BotDefaultAuthenticatorChipTemplateId;
  core::UniqueId DefaultCurrencyTemplateId;
  LetterDescription LetterWithItemsAfterRebalance;
};

// Fields of view.
struct CameraSettingsData {
  ENGINE_RECORD(CameraSettingsData)
  float AimDownSightBaseCameraStartFov = 60;
  float AimDownSightBaseCameraFov = 45;
  float ThirdPersonAimDownSightStartFov = 39.5f;
  float ThirdPersonAimDownSightEndFov = 17;
};

struct ShelterSettingsData {
  ENGINE_RECORD(ShelterSettingsData)
  core::UniqueId AiSettings;
  AiIdleState IdleState = AiIdleState::Default;
  core::UniqueId IdleItemTemplateId;
  LetterDescription LetterWithItemsForRebalancedModules;
  core::UniqueId MerchantBotStatePropertyId;
  int32_t MerchantBotInactiveAnimationType = 0;
};

struct BattleSessionSettingsData {
  ENGINE_RECORD(BattleSessionSettingsData)
  BattleSessionSettingsData();
  bool AlwaysHighlightActiveExitZone = false;
  ItemsFilterPtr EntranceRestrictionFilter;  // items that can't be taken into a raid
};

struct InputSettingsData {
  ENGINE_RECORD(InputSettingsData)
  float AimOnFireShootDelay = 0.6f;
  float AimOnFireAimExitDelay = 0.6f;
  bool WeaponAutoReloadWhenAmmoEndedEnabled = false;
  bool WeaponAutoSwapWhenAmmoEndedEnabled = false;
  // Empty by default, so turning on the automatic swap alone names no slot to swap to.
  std::vector<EquipmentSlotType> WeaponAutoSwapSlotsOrder;
};

struct HighlightSystemSettingsData {
  ENGINE_RECORD(HighlightSystemSettingsData)
  std::string BaseHighlightEffectName;
  std::string SpecialHighlightEffectName;
};

struct BlackboardSettingsData {
  ENGINE_RECORD(BlackboardSettingsData)
  core::BlackboardPredefinedIds PredefinedBlackboardIds;
  core::BlackboardRuntimePropertyIds RuntimePropertyIds;
};

struct CaliberSettingsData {
  ENGINE_RECORD(CaliberSettingsData)

  struct CaliberData {
    ENGINE_RECORD(CaliberData)
    int32_t CaliberType = 0;
    // Whole meters; the lookup converts them to float.
    int32_t ShootSoundMaxDistance = 0;
  };

  std::vector<CaliberData> Calibers;

  // The -1 keeps an unknown caliber apart from one whose sound has a distance of 0.
  float GetShotSoundMaxDistance(int32_t caliberType) const;  // -1 for an unknown caliber
};

struct AutoShootSettings {
  ENGINE_RECORD(AutoShootSettings)
  int32_t Type = 0;
  float MaxDistance = 0;
  float HipMaxDistance = 0;
  float LimitedHipDistance = 0;
  float ConsequentShotDelay = 0;
  float ConsequentShotDelayForBurstMode = 0;
  float GlowHoldingTime = 0;
  float GlowBuildTime = 0;
  float GlowDissipateTime = 0;
};

struct AutoShootSettingsData {
  ENGINE_RECORD(AutoShootSettingsData)
  std::vector<AutoShootSettings> Settings;

  // Returns by value because an unknown id has no stored entry to refer to.
  AutoShootSettings GetAutoShootSettings(int32_t id) const;  // all zero for an unknown id
};

struct QuestSettingsData {
  ENGINE_RECORD(QuestSettingsData)
  int32_t LetterExpiresAfterSending = 259'200;         // 3 days
  // Shorter than the life of the letter by 86,400 seconds, so a letter can outlive its rewards by
  // a day. Keep it at or below the value above, or rewards would be due after their letter is
  // gone.
  int32_t LetterRewardsExpiresAfterSending = 172'800;  // 2 days
};

struct NicknameSettingsData {
  ENGINE_RECORD(NicknameSettingsData)
  int32_t NicknameChangeCooldownSeconds = 300;
  int32_t MinNicknameLength = 1;
  int32_t MaxNicknameLength = 32;
  // Lists both cases of the 26 Latin letters and nothing else, so digits, spaces and underscores
  // are outside the default set.
  std::string ValidNicknameCharacters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
};

struct ShopSettingsData {
  ENGINE_RECORD(ShopSettingsData)
  ShopSettingsData();
  // The qualifier names the type, which the member of the same name hides in this struct.
  items::LetterDescription LetterDescription;  // expires after 7 days, its rewards after 6
  // Empty by default, so a reader has to handle a condition that has no multiplier.
  engine::OrderedMap<int32_t, float> PriceMultiplierByCondition;
  core::UniqueId BasePriceShopTemplateId;
  core::UniqueId InventoryFastSellShopTemplateId;
};

// Sounds of steps, as bots hear them.
struct SoundSettingsData {
  ENGINE_RECORD(SoundSettingsData)
  int32_t FootstepsSoundBaseCategoryId = 0;
  int32_t CrouchFootstepsSoundEventId = 0;
  int32_t WalkFootstepsSoundEventId = 0;
  int32_t RunFootstepsSoundEventId = 0;
  int32_t SprintFootstepsSoundEventId = 0;
};

// The time at which the leaderboards are reset each week, in UTC.
struct LeaderboardSettingsData {
  ENGINE_RECORD(LeaderboardSettingsData)
  int32_t DayOfWeek = 0;  // 0 is Sunday
  int32_t Hours = 0;
  int32_t Minutes = 0;
  ItemsFilterPtr LeaderboardAvailability;

  // The time since midnight, without DayOfWeek: 9 hours and 30 minutes give 9 * 60 + 30 = 570
  // minutes on whichever day is set. The 60.0 makes the sum a double. Nothing limits the parts, so
  // 25 hours would run into the next day.
  engine::Duration UpdateTime() const { return engine::Duration::FromMinutes(Hours * 60.0 + Minutes); }
};

// Sections are held by value, so copying this struct copies their lists as well; pass it by
// reference.
struct GameplayConstantsData {
  ENGINE_RECORD(GameplayConstantsData)
  OverweightSettingsData OverweightSettings;
  DamageSettingsData DamageSetting;
  RepairSettingsData RepairSettings;
  ControlSettingsData ControlData;
  AIGlobalSettings AISettings;
  DroidVisualSettingsData DroidVisualSettings;
  MiracleSettingsData MiracleSettings;
  TutorialSettingsData TutorialSettings;
  DissectionSettingsData DissectionSettings;
  InteractionSettingsData InteractionSettings;
  InstallBodyPartSettingsData InstallBodyPartSettings;
  BodyPartHealthVisualizationSettingsData BodyPartHealthVisualizationSettings;
  ItemSettingsData ItemSettings;
  CameraSettingsData CameraSettings;
  ShelterSettingsData ShelterSettings;
  BattleSessionSettingsData BattleSessionSettings;
  InputSettingsData InputSettings;
  HighlightSystemSettingsData HighlightSystemSettings;
  BlackboardSettingsData BlackboardSettings;
  CaliberSettingsData CaliberSettings;
  // Hides the struct of the same name inside this class, so that type needs the items qualifier
  // here.
  AutoShootSettingsData AutoShootSettings;
  QuestSettingsData QuestSettings;
  NicknameSettingsData NicknameSettings;
  // Qualified for the same reason: without it, the name would change its meaning within the class
  // once the member is declared.
  SettingsData<items::AimAssistSettings> AimAssistSettings;
  ShopSettingsData ShopSettings;
  SoundSettingsData SoundSettings;
  LeaderboardSettingsData LeaderboardSettings;
};

using IGameplayConstantsDataRepository = core::ISingleObjectDataRepository<GameplayConstantsData>;

// Binds the root record to its file; loading and access come from the base class, and the alias
// above names the interface for code that only reads the constants.
class GameplayConstantsDataRepository final : public core::SingleObjectDataRepository<GameplayConstantsData> {
 public:
  // A view of a string literal, which lives as long as the program, so the result can't dangle. A
  // string built in this method would not outlive the call.
  std::string_view FilePath() const override { return "gameplay_constants.json"; }
};

}  // namespace items
