/*
 * Sets the defaults that need code, answers small lookups over the loaded constants, and registers
 * every section with the engine's type builder. The constructors of the battle session and shop
 * sections run first, so their defaults are in place before any registered field is written.
 * GameplayConstantsData then names each section as one field, and the Describe of that section
 * lists the members inside it. The lookups are const linear searches or threshold tests on a
 * single section; they keep no cache, so they follow the current contents of the lists.
 */
#include "items/data/GameplayConstantsData.h"

#include <algorithm>

#include "engine/types/TypeBuilder.h"
#include "items/filters/ItemComponentFilter.h"

namespace items {

// Builds the filter in the constructor because it needs an object with arguments, not a plain
// value. The section therefore never starts with an empty filter, and restricts entrance even when
// no data replaces it. The component is named by a string, so a change of that name elsewhere
// won't fail to compile here.
BattleSessionSettingsData::BattleSessionSettingsData()
    : EntranceRestrictionFilter(std::make_shared<ItemComponentFilter>(
          FilterPolicy::WithAny, std::vector<std::string>{"SessionEntranceRestrictionComponent"})) {}

// LetterDescription is a type with defaults of its own, so the values that suit the shop are
// written over them here. Message gets an object at once, which lets the letter be used without
// data.
ShopSettingsData::ShopSettingsData() {
  LetterDescription.Message = std::make_shared<LocalizedReferenceRewardText>();
  // 7 days of 86,400 seconds.
  LetterDescription.ExpiresAfterSending = 604'800;
  // 6 days of 86,400 seconds, one day less than the letter, so the rewards run out while the
  // letter still exists.
  LetterDescription.RewardsExpiresAfterSending = 518'400;
}

// Each band leaves out its lower bound and includes its upper one. With start values of 75, 50 and
// 25, a health of 76 is Perfect, 75 is Normal, 50 is Damaged, 25 is Critical and 0 is Destroyed.
// The start values must go down and use the same scale as healthPercent. If DamagedStartValue were
// above NormalStartValue, no health could be Normal. Invalid is never returned.
BodyPartHealthVisualizationSettingsData::Status BodyPartHealthVisualizationSettingsData::GetHealthVisualizationStatus(
    float healthPercent) const {
  // Tested first, but with falling start values the three bands don't overlap, so their order
  // doesn't change the result.
  if (healthPercent > DamagedStartValue && healthPercent <= NormalStartValue) return Status::Normal;
  if (healthPercent > CriticalStartValue && healthPercent <= DamagedStartValue) return Status::Damaged;
  if (healthPercent > 0 && healthPercent <= CriticalStartValue) return Status::Critical;
  // Reached by a health above NormalStartValue or by one at or below 0, so the sign alone tells
  // them apart. While all start values are still 0, every positive health lands here and is
  // Perfect. NaN fails every comparison and is Perfect too.
  return healthPercent <= 0 ? Status::Destroyed : Status::Perfect;
}

// An empty list means that no status shows the fast repair. The status is compared as it is, so
// listing Damaged doesn't include Critical.
bool BodyPartHealthVisualizationSettingsData::DisplayFastRepairForStatus(Status status) const {
  return std::ranges::find(DisplayFastRepairForStatuses, status) != DisplayFastRepairForStatuses.end();
}

// Compares the CaliberType of each entry through a projection, so no CaliberData has to be built
// for the search. If a caliber is listed twice, the first entry wins and the later one has no
// effect.
float CaliberSettingsData::GetShotSoundMaxDistance(int32_t caliberType) const {
  const auto found = std::ranges::find(Calibers, caliberType, &CaliberData::CaliberType);
  // The stored distance is an integer and the result a float, so the -1 becomes -1.0f. Callers
  // must test for a negative value before they compare or scale it as a distance: a sound 10
  // meters away would otherwise just seem out of range. A listed caliber with a distance of 0 is a
  // different answer from an unknown one.
  return found == Calibers.end() ? -1 : static_cast<float>(found->ShootSoundMaxDistance);
}

// The id is matched against Type, not against the position in the list, so entries can be
// reordered freely as long as each Type is unique. With duplicates, the first one is returned.
AutoShootSettings AutoShootSettingsData::GetAutoShootSettings(int32_t id) const {
  const auto found = std::ranges::find(Settings, id, &AutoShootSettings::Type);
  // Returns a copy in both cases, so the caller may keep it after the list changes, and edits to
  // it don't reach the constants. The default has Type 0: a lookup of id 7 that finds nothing
  // returns Type 0, and comparing Type with the id reveals the miss. For id 0 a miss can't be told
  // from an entry of zeros.
  return found == Settings.end() ? AutoShootSettings() : *found;
}

// The three values are registered as they are stored, as multiples: 1.8 stands for 180 percent,
// and 180 would be a hundred times too much.
void OverweightSettingsData::Describe(engine::TypeBuilder<OverweightSettingsData>& t) {
  t.Field("LightOverweightPercentage", &OverweightSettingsData::LightOverweightPercentage);
  t.Field("HeavyOverweightPercentage", &OverweightSettingsData::HeavyOverweightPercentage);
  t.Field("FatalOverweightPercentage", &OverweightSettingsData::FatalOverweightPercentage);
}

void ControlSettingsData::Describe(engine::TypeBuilder<ControlSettingsData>& t) {
  t.Field("LegsStaminaCooldownDuration", &ControlSettingsData::LegsStaminaCooldownDuration);
  t.Field("ArmsStaminaCooldownDuration", &ControlSettingsData::ArmsStaminaCooldownDuration);
  // Registered with its unit in the name, as this one counts ticks while the two cooldowns above
  // are in seconds.
  t.Field("ReturnToSprintCooldownDurationTicks", &ControlSettingsData::ReturnToSprintCooldownDurationTicks);
}

void DroidVisualSettingsData::Describe(engine::TypeBuilder<DroidVisualSettingsData>& t) {
  t.Field("HumanCharacterDefaultTemplateId", &DroidVisualSettingsData::HumanCharacterDefaultTemplateId);
  t.Field("AiCharacterDefaultTemplateId", &DroidVisualSettingsData::AiCharacterDefaultTemplateId);
}

void MiracleSettingsData::Describe(engine::TypeBuilder<MiracleSettingsData>& t) {
  t.Field("ArmorPiercedChanceThreshold", &MiracleSettingsData::ArmorPiercedChanceThreshold);
  t.Field("LeakageAppliedChanceThreshold", &MiracleSettingsData::LeakageAppliedChanceThreshold);
  t.Field("JammedAppliedChanceThreshold", &MiracleSettingsData::JammedAppliedChanceThreshold);
  t.Field("CooldownTimeout", &MiracleSettingsData::CooldownTimeout);
}

void TutorialSettingsData::Describe(engine::TypeBuilder<TutorialSettingsData>& t) {
  t.Field("WaypointHighlightRebuildFrequency", &TutorialSettingsData::WaypointHighlightRebuildFrequency);
  // Registers a set of layers as one value; it starts as None, so no layer is compatible until
  // data names some.
  t.Field("WaypointCompatibleNavigationLayers", &TutorialSettingsData::WaypointCompatibleNavigationLayers);
}

void DissectionSettingsData::Describe(engine::TypeBuilder<DissectionSettingsData>& t) {
  t.Field("DissectSuccessChance", &DissectionSettingsData::DissectSuccessChance);
  t.Field("DissectDropItemsRadius", &DissectionSettingsData::DissectDropItemsRadius);
}

void InteractionSettingsData::Describe(engine::TypeBuilder<InteractionSettingsData>& t) {
  t.Field("InteractiveObjectsMaxCastDistance", &InteractionSettingsData::InteractiveObjectsMaxCastDistance);
  t.Field("ItemsLootingMaxRange", &InteractionSettingsData::ItemsLootingMaxRange);
  t.Field("CharacterLootingMaxRange", &InteractionSettingsData::CharacterLootingMaxRange);
  t.Field("EasyInteractionXAxisModifier", &InteractionSettingsData::EasyInteractionXAxisModifier);
  t.Field("EasyInteractionZBackAxisModifier", &InteractionSettingsData::EasyInteractionZBackAxisModifier);
  t.Field("EasyInteractionYDownAxisFixedExtent", &InteractionSettingsData::EasyInteractionYDownAxisFixedExtent);
  // The name is long but must match its member by hand, like the others; the pointer on the next
  // line decides where the value goes.
  t.Field("EasyInteractionUseProjectedOnGroundDirectionForSectorAngle",
          &InteractionSettingsData::EasyInteractionUseProjectedOnGroundDirectionForSectorAngle);
  t.Field("EasyInteractionAllowInteractionInInnerCircle",
          &InteractionSettingsData::EasyInteractionAllowInteractionInInnerCircle);
  t.Field("CharacterLootingAfterDeathDelay", &InteractionSettingsData::CharacterLootingAfterDeathDelay);
  t.Field("CharacterLootingBodySpeedThreshold", &InteractionSettingsData::CharacterLootingBodySpeedThreshold);
  t.Field("CameraAngleRestrictionDuringInteraction", &InteractionSettingsData::CameraAngleRestrictionDuringInteraction);
}

void InstallBodyPartSettingsData::Describe(engine::TypeBuilder<InstallBodyPartSettingsData>& t) {
  t.Field("ShowBoostInstallationDurationThreshold",
          &InstallBodyPartSettingsData::ShowBoostInstallationDurationThreshold);
  t.Field("BaseBoostInstallationPrice", &InstallBodyPartSettingsData::BaseBoostInstallationPrice);
}

// The start values are registered one by one, with no check that they go down, although
// GetHealthVisualizationStatus relies on it.
void BodyPartHealthVisualizationSettingsData::Describe(
    engine::TypeBuilder<BodyPartHealthVisualizationSettingsData>& t) {
  t.Field("NormalStartValue", &BodyPartHealthVisualizationSettingsData::NormalStartValue);
  t.Field("DamagedStartValue", &BodyPartHealthVisualizationSettingsData::DamagedStartValue);
  t.Field("CriticalStartValue", &BodyPartHealthVisualizationSettingsData::CriticalStartValue);
  // The elements are of the Status enum, whose names are registered by the free Describe below.
  t.Field("DisplayFastRepairForStatuses", &BodyPartHealthVisualizationSettingsData::DisplayFastRepairForStatuses);
}

// An enum can't have member functions, so this overload is a free function, unlike the Describe of
// the records. It lists names for values rather than fields. A new status needs a line here as
// well as a place in GetHealthVisualizationStatus, or it will have no registered name and never be
// returned.
void Describe(engine::TypeBuilder<BodyPartHealthVisualizationSettingsData::Status>& t) {
  using enum BodyPartHealthVisualizationSettingsData::Status;
  // Registered like the rest, so data can name it, although the health lookup doesn't produce it.
  t.Value("Invalid", Invalid);
  t.Value("Perfect", Perfect);
  t.Value("Normal", Normal);
  t.Value("Damaged", Damaged);
  t.Value("Critical", Critical);
  t.Value("Destroyed", Destroyed);
}

void ItemSettingsData::Describe(engine::TypeBuilder<ItemSettingsData>& t) {
  t.Field("ContainerCellInspectTime", &ItemSettingsData::ContainerCellInspectTime);
  t.Field("SpawnDynamicItemDelay", &ItemSettingsData::SpawnDynamicItemDelay);
  t.Field("SpawnItemFromBrokenContainerStartDelay", &ItemSettingsData::SpawnItemFromBrokenContainerStartDelay);
  t.Field("AccountItemTemplateId", &ItemSettingsData::AccountItemTemplateId);
  t.Field("BotDefaultAuthenticatorChipTemplateId", &ItemSettingsData::BotDefaultAuthenticatorChipTemplateId);
  t.Field("DefaultCurrencyTemplateId", &ItemSettingsData::DefaultCurrencyTemplateId);
  // A whole letter is registered as one field, as are the letters of the shelter and the shop.
  t.Field("LetterWithItemsAfterRebalance", &ItemSettingsData::LetterWithItemsAfterRebalance);
}

void CameraSettingsData::Describe(engine::TypeBuilder<CameraSettingsData>& t) {
  t.Field("AimDownSightBaseCameraStartFov", &CameraSettingsData::AimDownSightBaseCameraStartFov);
  t.Field("AimDownSightBaseCameraFov", &CameraSettingsData::AimDownSightBaseCameraFov);
  t.Field("ThirdPersonAimDownSightStartFov", &CameraSettingsData::ThirdPersonAimDownSightStartFov);
  t.Field("ThirdPersonAimDownSightEndFov", &CameraSettingsData::ThirdPersonAimDownSightEndFov);
}

void ShelterSettingsData::Describe(engine::TypeBuilder<ShelterSettingsData>& t) {
  t.Field("AiSettings", &ShelterSettingsData::AiSettings);
  t.Field("IdleState", &ShelterSettingsData::IdleState);
  t.Field("IdleItemTemplateId", &ShelterSettingsData::IdleItemTemplateId);
  t.Field("LetterWithItemsForRebalancedModules", &ShelterSettingsData::LetterWithItemsForRebalancedModules);
  t.Field("MerchantBotStatePropertyId", &ShelterSettingsData::MerchantBotStatePropertyId);
  t.Field("MerchantBotInactiveAnimationType", &ShelterSettingsData::MerchantBotInactiveAnimationType);
}

void BattleSessionSettingsData::Describe(engine::TypeBuilder<BattleSessionSettingsData>& t) {
  t.Field("AlwaysHighlightActiveExitZone", &BattleSessionSettingsData::AlwaysHighlightActiveExitZone);
  // Registering the filter lets data replace the one that the constructor made.
  t.Field("EntranceRestrictionFilter", &BattleSessionSettingsData::EntranceRestrictionFilter);
}

void InputSettingsData::Describe(engine::TypeBuilder<InputSettingsData>& t) {
  t.Field("AimOnFireShootDelay", &InputSettingsData::AimOnFireShootDelay);
  t.Field("AimOnFireAimExitDelay", &InputSettingsData::AimOnFireAimExitDelay);
  t.Field("WeaponAutoReloadWhenAmmoEndedEnabled", &InputSettingsData::WeaponAutoReloadWhenAmmoEndedEnabled);
  t.Field("WeaponAutoSwapWhenAmmoEndedEnabled", &InputSettingsData::WeaponAutoSwapWhenAmmoEndedEnabled);
  // The order of this list is its meaning, so the slots must not be sorted or stored in a set.
  t.Field("WeaponAutoSwapSlotsOrder", &InputSettingsData::WeaponAutoSwapSlotsOrder);
}

void HighlightSystemSettingsData::Describe(engine::TypeBuilder<HighlightSystemSettingsData>& t) {
  t.Field("BaseHighlightEffectName", &HighlightSystemSettingsData::BaseHighlightEffectName);
  t.Field("SpecialHighlightEffectName", &HighlightSystemSettingsData::SpecialHighlightEffectName);
}

void BlackboardSettingsData::Describe(engine::TypeBuilder<BlackboardSettingsData>& t) {
  t.Field("PredefinedBlackboardIds", &BlackboardSettingsData::PredefinedBlackboardIds);
  t.Field("RuntimePropertyIds", &BlackboardSettingsData::RuntimePropertyIds);
}

void CaliberSettingsData::Describe(engine::TypeBuilder<CaliberSettingsData>& t) {
  // Only the list is registered; GetShotSoundMaxDistance is computed from it on demand and has no
  // field.
  t.Field("Calibers", &CaliberSettingsData::Calibers);
}

// Describes one element of Calibers. CaliberType is the key of the lookup, so an entry that leaves
// it out keeps 0 and answers for caliber 0.
void CaliberSettingsData::CaliberData::Describe(engine::TypeBuilder<CaliberData>& t) {
  t.Field("CaliberType", &CaliberData::CaliberType);
  t.Field("ShootSoundMaxDistance", &CaliberData::ShootSoundMaxDistance);
}

void AutoShootSettings::Describe(engine::TypeBuilder<AutoShootSettings>& t) {
  // The key that GetAutoShootSettings searches by, under the name Type rather than id.
  t.Field("Type", &AutoShootSettings::Type);
  t.Field("MaxDistance", &AutoShootSettings::MaxDistance);
  t.Field("HipMaxDistance", &AutoShootSettings::HipMaxDistance);
  t.Field("LimitedHipDistance", &AutoShootSettings::LimitedHipDistance);
  t.Field("ConsequentShotDelay", &AutoShootSettings::ConsequentShotDelay);
  t.Field("ConsequentShotDelayForBurstMode", &AutoShootSettings::ConsequentShotDelayForBurstMode);
  t.Field("GlowHoldingTime", &AutoShootSettings::GlowHoldingTime);
  t.Field("GlowBuildTime", &AutoShootSettings::GlowBuildTime);
  t.Field("GlowDissipateTime", &AutoShootSettings::GlowDissipateTime);
}

void AutoShootSettingsData::Describe(engine::TypeBuilder<AutoShootSettingsData>& t) {
  t.Field("Settings", &AutoShootSettingsData::Settings);
}

void QuestSettingsData::Describe(engine::TypeBuilder<QuestSettingsData>& t) {
  // Both lifetimes count from the sending of the letter, so neither is added to the other.
  t.Field("LetterExpiresAfterSending", &QuestSettingsData::LetterExpiresAfterSending);
  t.Field("LetterRewardsExpiresAfterSending", &QuestSettingsData::LetterRewardsExpiresAfterSending);
}

void NicknameSettingsData::Describe(engine::TypeBuilder<NicknameSettingsData>& t) {
  t.Field("NicknameChangeCooldownSeconds", &NicknameSettingsData::NicknameChangeCooldownSeconds);
  t.Field("MinNicknameLength", &NicknameSettingsData::MinNicknameLength);
  t.Field("MaxNicknameLength", &NicknameSettingsData::MaxNicknameLength);
  t.Field("ValidNicknameCharacters", &NicknameSettingsData::ValidNicknameCharacters);
}

void ShopSettingsData::Describe(engine::TypeBuilder<ShopSettingsData>& t) {
  // The constructor has already filled this letter, so its lifetimes hold until data overwrites
  // them.
  t.Field("LetterDescription", &ShopSettingsData::LetterDescription);
  t.Field("PriceMultiplierByCondition", &ShopSettingsData::PriceMultiplierByCondition);
  t.Field("BasePriceShopTemplateId", &ShopSettingsData::BasePriceShopTemplateId);
  t.Field("InventoryFastSellShopTemplateId", &ShopSettingsData::InventoryFastSellShopTemplateId);
}

void SoundSettingsData::Describe(engine::TypeBuilder<SoundSettingsData>& t) {
  t.Field("FootstepsSoundBaseCategoryId", &SoundSettingsData::FootstepsSoundBaseCategoryId);
  t.Field("CrouchFootstepsSoundEventId", &SoundSettingsData::CrouchFootstepsSoundEventId);
  t.Field("WalkFootstepsSoundEventId", &SoundSettingsData::WalkFootstepsSoundEventId);
  t.Field("RunFootstepsSoundEventId", &SoundSettingsData::RunFootstepsSoundEventId);
  t.Field("SprintFootstepsSoundEventId", &SoundSettingsData::SprintFootstepsSoundEventId);
}

void LeaderboardSettingsData::Describe(engine::TypeBuilder<LeaderboardSettingsData>& t) {
  // The day, hour and minute are registered apart; UpdateTime joins only the last two, so the day
  // has to be applied separately.
  t.Field("DayOfWeek", &LeaderboardSettingsData::DayOfWeek);
  t.Field("Hours", &LeaderboardSettingsData::Hours);
  t.Field("Minutes", &LeaderboardSettingsData::Minutes);
  t.Field("LeaderboardAvailability", &LeaderboardSettingsData::LeaderboardAvailability);
}

// The root of the constants: a section becomes known to the builder only through its line here.
// Adding one takes a member in the struct, a line in this method and a Describe for its type. The
// order follows the struct, which makes a forgotten section easy to spot.
void GameplayConstantsData::Describe(engine::TypeBuilder<GameplayConstantsData>& t) {
  t.Field("OverweightSettings", &GameplayConstantsData::OverweightSettings);
  // Singular, as the member is, unlike the name of its type. The same care is needed for
  // ControlData, which lacks the word Settings.
  t.Field("DamageSetting", &GameplayConstantsData::DamageSetting);
  t.Field("RepairSettings", &GameplayConstantsData::RepairSettings);
  t.Field("ControlData", &GameplayConstantsData::ControlData);
  t.Field("AISettings", &GameplayConstantsData::AISettings);
  t.Field("DroidVisualSettings", &GameplayConstantsData::DroidVisualSettings);
  t.Field("MiracleSettings", &GameplayConstantsData::MiracleSettings);
  t.Field("TutorialSettings", &GameplayConstantsData::TutorialSettings);
  t.Field("DissectionSettings", &GameplayConstantsData::DissectionSettings);
  t.Field("InteractionSettings", &GameplayConstantsData::InteractionSettings);
  t.Field("InstallBodyPartSettings", &GameplayConstantsData::InstallBodyPartSettings);
  t.Field("BodyPartHealthVisualizationSettings", &GameplayConstantsData::BodyPartHealthVisualizationSettings);
  t.Field("ItemSettings", &GameplayConstantsData::ItemSettings);
  t.Field("CameraSettings", &GameplayConstantsData::CameraSettings);
  t.Field("ShelterSettings", &GameplayConstantsData::ShelterSettings);
  t.Field("BattleSessionSettings", &GameplayConstantsData::BattleSessionSettings);
  t.Field("InputSettings", &GameplayConstantsData::InputSettings);
  t.Field("HighlightSystemSettings", &GameplayConstantsData::HighlightSystemSettings);
  t.Field("BlackboardSettings", &GameplayConstantsData::BlackboardSettings);
  t.Field("CaliberSettings", &GameplayConstantsData::CaliberSettings);
  // Names the member, which is the whole list, and not the AutoShootSettings struct that describes
  // one entry of it.
  t.Field("AutoShootSettings", &GameplayConstantsData::AutoShootSettings);
  t.Field("QuestSettings", &GameplayConstantsData::QuestSettings);
  t.Field("NicknameSettings", &GameplayConstantsData::NicknameSettings);
  t.Field("AimAssistSettings", &GameplayConstantsData::AimAssistSettings);
  t.Field("ShopSettings", &GameplayConstantsData::ShopSettings);
  t.Field("SoundSettings", &GameplayConstantsData::SoundSettings);
  t.Field("LeaderboardSettings", &GameplayConstantsData::LeaderboardSettings);
}

}  // namespace items
