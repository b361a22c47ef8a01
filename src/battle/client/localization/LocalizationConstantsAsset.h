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

// The texts and message boxes that belong to no screen alone, edited with the content. The first game loop loads them,
// and they stay to the end of the process. Where a list has a key twice, its first entry counts. Main thread.
class LocalizationConstantsAsset final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(LocalizationConstantsAsset)
  static constexpr std::string_view kAddress = "Localization/Localization_Constants.asset";

  // Null until Initialize is done.
  static const LocalizationConstantsAsset* Instance();
  // Loads it once; fails when it can't be had.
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
  MessageBoxConfiguration RaidEntryRefused;
  MessageBoxConfiguration PortTaken;       // {0}: the port
  MessageBoxConfiguration FileUnreadable;  // {0}: its name
  MessageBoxConfiguration SaveDamaged;     // to confirm is to begin anew, to cancel to read it again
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

  // DefaultErrorCodeMessage stands in for one that is missing or empty.
  const MessageBoxConfiguration& GetMessageForErrorCodeNotNull(items::ErrorCodes errorCode) const;
  const MessageBoxConfiguration& GetMessageForApplicationErrorCodeNotNull(ApplicationErrorCode errorCode) const;
  const MessageBoxConfiguration& GetMessageForCommonNetworkProblemNotNull(
      core::CommonNetworkProblemEventArgs::Types type) const;

  // Null when there is none.
  const engine::LocalizedString* GetDayOfWeekLocalization(DayOfWeek dayOfWeek) const;
  const RestrictionAlertConfiguration* GetRestrictionAlertConfigurationByReason(
      const RestrictionReason& restrictionReason) const;

  // An empty text when there is none; an unknown enumeration is logged, too.
  engine::LocalizedString GetBodyPartName(int32_t bodyPartId) const;
  engine::LocalizedString GetEnumName(std::string_view enumName, int32_t value) const;
  engine::LocalizedString GetActionNameByItemOperation(const items::AbstractItemOperation* itemOperation) const;
  // One for each value that the enumeration declares, but named by place: 0, 1, 2 ...
  std::vector<engine::LocalizedString> GetAllEnumNames(const engine::TypeInfo& enumType,
                                                       std::string_view enumName) const;
};

// What the raid screen tells the player by itself.
class HudNotificationSettings final : public engine::SettingsAsset {
 public:
  ENGINE_TYPE(HudNotificationSettings)
  bool ShowStaminaDepleted = false;
};

}  // namespace battle
