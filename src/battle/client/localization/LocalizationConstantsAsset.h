#pragma once

#include <string_view>
#include <vector>

#include "battle/client/localization/LocalizationConstants.h"
#include "engine/scene/TemplateReader.h"
#include "engine/tasks/Task.h"

namespace items {
class AbstractItemOperation;
}

namespace battle {

// Texts and message boxes that several screens use, edited with the content. The first game loop loads them, and they
// stay until the process ends. If a list has a key twice, the first entry is used. Main thread only.
class LocalizationConstantsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(LocalizationConstantsAsset)
  static constexpr std::string_view kAddress = "Localization/Localization_Constants.asset";

  // Null until the task of Initialize has ended.
  static const LocalizationConstantsAsset* Instance();
  // Loads the asset once. Fails when it can't be loaded.
  static engine::Task<> Initialize();

  MessageBoxConfiguration CheckNetworkAndTryAgain;
  MessageBoxConfiguration CheckNetworkAndTryAgainLater;
  MessageBoxConfiguration NoAvailableServersToConnect;
  MessageBoxConfiguration ContentUpdateAutoDownload;
  MessageBoxConfiguration ExternalLoginUserNotFound;
  MessageBoxConfiguration ServicesUnavailable;
  MessageBoxConfiguration MaintenanceInProcess;
  MessageBoxConfiguration ClientUpdateAvailable;
  MessageBoxConfiguration MaintenanceSoon;
  MessageBoxConfiguration ClosedBetaTestEnded;
  MessageBoxConfiguration ClosedBetaTestThanks;
  MessageBoxConfiguration ClientIsOutdated;
  MessageBoxConfiguration ReturnToActiveSession;
  MessageBoxConfiguration RaidServerDoesNotAnswer;
  MessageBoxConfiguration RaidServerHasOtherVersion;
  MessageBoxConfiguration RaidEntryRefused;
  MessageBoxConfiguration RaidGoesOn;          // without the player; {0}: for how long
  MessageBoxConfiguration RaidEndedMeanwhile;  // while the connection was down
  MessageBoxConfiguration RaidTakenOver;
  MessageBoxConfiguration RaidHostHasLeft;
  MessageBoxConfiguration OnlinePlayNotSetUp;
  MessageBoxConfiguration PortTaken;       // {0}: the port
  MessageBoxConfiguration FileUnreadable;  // {0}: its name
  MessageBoxConfiguration SaveDamaged;     // confirm: start anew; cancel: read the file again
  MessageBoxConfiguration WentWrong;       // {0}: the reason, as it is in the log
  MessageBoxConfiguration CantUseRepairMedKitForNoMalfunctions;
  MessageBoxConfiguration CantUseRepairMedKitFrom;
  MessageBoxConfiguration CantUseRepairMedKitForStatus;
  MessageBoxConfiguration CantUseRepairMedKitForRepairStatus;
  MessageBoxConfiguration DefaultErrorCodeMessage;
  MessageBoxConfiguration FollowingGuidelineRequired;
  MessageBoxConfiguration ModuleIsUnderConstruction;
  MessageBoxConfiguration UnlockNewStoragePage;
  MessageBoxConfiguration SellNonMintItemMessage;
  MessageBoxConfiguration ShopOutdated;
  MessageBoxConfiguration SelectActionMessage;
  MessageBoxConfiguration SelectActionOneOperationErrorMessage;
  MessageBoxConfiguration ConfirmActionMessage;
  MessageBoxConfiguration PlaceItemConfirmationMessage;
  MessageBoxConfiguration PlaceItemMissingMessage;

  meta::PopupNotificationConfiguration LegsStaminaDepleted;
  meta::PopupNotificationConfiguration ArmsStaminaDepleted;
  meta::PopupNotificationConfiguration ExitZoneDisabled;
  meta::PopupNotificationConfiguration ExitZoneDisabledByTimer;
  meta::PopupNotificationConfiguration ExitZoneConditionsNotMet;
  meta::PopupNotificationConfiguration ExitZoneExtractionInProgress;
  std::vector<RestrictionAlertConfiguration> LocomotionRestrictionAlerts;
  meta::PopupNotificationConfiguration ItemIsBrokenMessage;

  engine::LocalizedString SortContainer;
  engine::LocalizedString AddItemOperationName;
  engine::LocalizedString RestoreConditionOperationName;

  FacebookGroup Facebook;
  GooglePlayGroup GooglePlay;
  MonetizationGroup Monetization;
  AndroidGroup Android;
  PriceLocalization Price;
  MarketLocalization Market;
  ConditionLocalization ItemConditions;

  std::vector<ErrorCodeMessage> ErrorCodeMessages;
  std::vector<ApplicationErrorCodeMessage> ApplicationErrorCodeMessages;
  std::vector<CommonNetworkProblemMessage> CommonNetworkProblemMessages;
  std::vector<DayOfWeekLocalization> DayOfWeekLocalizations;
  std::vector<BodyPartName> BodyPartNames;
  std::vector<EnumNames> Enums;

  // These return DefaultErrorCodeMessage when the message is missing or empty.
  const MessageBoxConfiguration& GetMessageForErrorCodeNotNull(items::ErrorCodes errorCode) const;
  const MessageBoxConfiguration& GetMessageForApplicationErrorCodeNotNull(ApplicationErrorCode errorCode) const;
  const MessageBoxConfiguration& GetMessageForCommonNetworkProblemNotNull(
      core::CommonNetworkProblemEventArgs::Types type) const;

  // These return null when there is no entry.
  const engine::LocalizedString* GetDayOfWeekLocalization(DayOfWeek dayOfWeek) const;
  const RestrictionAlertConfiguration* GetRestrictionAlertConfigurationByReason(
      const RestrictionReason& restrictionReason) const;

  // These return an empty text when there is no entry. An unknown enumeration is also logged.
  engine::LocalizedString GetBodyPartName(int32_t bodyPartId) const;
  engine::LocalizedString GetEnumName(std::string_view enumName, int32_t value) const;
  engine::LocalizedString GetActionNameByItemOperation(const items::AbstractItemOperation* itemOperation) const;
  // Returns a name for each value that the enumeration declares, but looks the names up by index: 0, 1, 2 ...
  std::vector<engine::LocalizedString> GetAllEnumNames(const engine::TypeInfo& enumType,
                                                       std::string_view enumName) const;
};

// The notifications that the raid screen shows on its own.
class HudNotificationSettings final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(HudNotificationSettings)
  bool ShowStaminaDepleted = false;
};

}  // namespace battle
