/*
 * Loads the shared asset of texts and message boxes once, keeps it for the life of the process and
 * answers lookups in it. Initialize has to finish before Instance returns the asset; after that
 * the lookups only read. Most of them go through FindFirst, a linear search of one of the asset's
 * lists, and differ in how they treat a missing entry: a default message, null or an empty text.
 * The Describe methods register the fields by name for the engine's type description.
 */
#include "battle/client/localization/LocalizationConstantsAsset.h"

#include <algorithm>

#include "engine/assets/AssetService.h"
#include "engine/base/Error.h"
#include "engine/log/Log.h"
#include "engine/types/EnumInfo.h"
#include "engine/types/TypeBuilder.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/repair/RestoreConditionContinuousOperation.h"
#include "items/operations/repair/RestoreConditionOperation.h"

namespace battle {

namespace {

const engine::Logger kLog = engine::Logger::Get("LocalizationConstantsAsset");

// Never destroyed: game loops may still use the asset while the process ends.
engine::AssetRef<LocalizationConstantsAsset>& _instance = *new engine::AssetRef<LocalizationConstantsAsset>();

// Returns the first entry with the value; null without one.
template <class Entry, class Key, class Value>
const Entry* FindFirst(const std::vector<Entry>& entries, Key Entry::*key, const Value& value) {
  // The pointer to member acts as the projection, so find compares entry.*key with value. This
  // lets one template serve enumeration, integer and string keys, and a std::string key is
  // compared with a string_view without a copy.
  const auto entry = std::ranges::find(entries, value, key);
  // The result points into the vector itself, so it is valid only until the vector changes. The
  // end iterator must not be dereferenced, hence the test.
  return entry == entries.end() ? nullptr : &*entry;
}

// Chooses the entry's message unless the entry is null or its message is empty. The result refers
// to one of the two arguments and nothing is copied, so otherwise must outlive the use of the
// result; the callers pass a member of the asset, not a temporary. The fallback itself isn't
// tested for emptiness.
template <class Entry>
const MessageBoxConfiguration& MessageOr(const Entry* entry, const MessageBoxConfiguration& otherwise) {
  return entry && !entry->MessageConfiguration.IsEmpty() ? entry->MessageConfiguration : otherwise;
}

}  // namespace

// Each line joins a name to a member pointer. The compiler doesn't check that the two agree, so a
// renamed or copied line needs care, and a new member needs a line of its own to be part of the
// description.
void LocalizationConstantsAsset::Describe(engine::TypeBuilder<LocalizationConstantsAsset>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("CheckNetworkAndTryAgain", &LocalizationConstantsAsset::CheckNetworkAndTryAgain);
  t.Field("CheckNetworkAndTryAgainLater", &LocalizationConstantsAsset::CheckNetworkAndTryAgainLater);
  t.Field("NoAvailableServersToConnect", &LocalizationConstantsAsset::NoAvailableServersToConnect);
  t.Field("ContentUpdateAutoDownload", &LocalizationConstantsAsset::ContentUpdateAutoDownload);
  t.Field("ExternalLoginUserNotFound", &LocalizationConstantsAsset::ExternalLoginUserNotFound);
  t.Field("ServicesUnavailable", &LocalizationConstantsAsset::ServicesUnavailable);
  t.Field("MaintenanceInProcess", &LocalizationConstantsAsset::MaintenanceInProcess);
  t.Field("ClientUpdateAvailable", &LocalizationConstantsAsset::ClientUpdateAvailable);
  t.Field("MaintenanceSoon", &LocalizationConstantsAsset::MaintenanceSoon);
  t.Field("ClosedBetaTestEnded", &LocalizationConstantsAsset::ClosedBetaTestEnded);
  t.Field("ClosedBetaTestThanks", &LocalizationConstantsAsset::ClosedBetaTestThanks);
  t.Field("ClientIsOutdated", &LocalizationConstantsAsset::ClientIsOutdated);
  t.Field("ReturnToActiveSession", &LocalizationConstantsAsset::ReturnToActiveSession);
  t.Field("RaidServerDoesNotAnswer", &LocalizationConstantsAsset::RaidServerDoesNotAnswer);
  t.Field("RaidServerHasOtherVersion", &LocalizationConstantsAsset::RaidServerHasOtherVersion);
  t.Field("RaidEntryRefused", &LocalizationConstantsAsset::RaidEntryRefused);
  t.Field("RaidGoesOn", &LocalizationConstantsAsset::RaidGoesOn);
  t.Field("RaidEndedMeanwhile", &LocalizationConstantsAsset::RaidEndedMeanwhile);
  t.Field("RaidTakenOver", &LocalizationConstantsAsset::RaidTakenOver);
  t.Field("RaidHostHasLeft", &LocalizationConstantsAsset::RaidHostHasLeft);
  t.Field("OnlinePlayNotSetUp", &LocalizationConstantsAsset::OnlinePlayNotSetUp);
  t.Field("PortTaken", &LocalizationConstantsAsset::PortTaken);
  t.Field("FileUnreadable", &LocalizationConstantsAsset::FileUnreadable);
  t.Field("SaveDamaged", &LocalizationConstantsAsset::SaveDamaged);
  t.Field("WentWrong", &LocalizationConstantsAsset::WentWrong);
  t.Field("CantUseRepairMedKitForNoMalfunctions", &LocalizationConstantsAsset::CantUseRepairMedKitForNoMalfunctions);
  t.Field("CantUseRepairMedKitFrom", &LocalizationConstantsAsset::CantUseRepairMedKitFrom);
  t.Field("CantUseRepairMedKitForStatus", &LocalizationConstantsAsset::CantUseRepairMedKitForStatus);
  t.Field("CantUseRepairMedKitForRepairStatus", &LocalizationConstantsAsset::CantUseRepairMedKitForRepairStatus);
  // The shared fallback of the three message lookups. If it is left empty in the content, they can
  // return an empty message.
  t.Field("DefaultErrorCodeMessage", &LocalizationConstantsAsset::DefaultErrorCodeMessage);
  t.Field("FollowingGuidelineRequired", &LocalizationConstantsAsset::FollowingGuidelineRequired);
  t.Field("ModuleIsUnderConstruction", &LocalizationConstantsAsset::ModuleIsUnderConstruction);
  t.Field("UnlockNewStoragePage", &LocalizationConstantsAsset::UnlockNewStoragePage);
  t.Field("SellNonMintItemMessage", &LocalizationConstantsAsset::SellNonMintItemMessage);
  t.Field("ShopOutdated", &LocalizationConstantsAsset::ShopOutdated);
  t.Field("SelectActionMessage", &LocalizationConstantsAsset::SelectActionMessage);
  t.Field("SelectActionOneOperationErrorMessage", &LocalizationConstantsAsset::SelectActionOneOperationErrorMessage);
  t.Field("ConfirmActionMessage", &LocalizationConstantsAsset::ConfirmActionMessage);
  t.Field("PlaceItemConfirmationMessage", &LocalizationConstantsAsset::PlaceItemConfirmationMessage);
  t.Field("PlaceItemMissingMessage", &LocalizationConstantsAsset::PlaceItemMissingMessage);
  t.Field("LegsStaminaDepleted", &LocalizationConstantsAsset::LegsStaminaDepleted);
  t.Field("ArmsStaminaDepleted", &LocalizationConstantsAsset::ArmsStaminaDepleted);
  t.Field("ExitZoneDisabled", &LocalizationConstantsAsset::ExitZoneDisabled);
  t.Field("ExitZoneDisabledByTimer", &LocalizationConstantsAsset::ExitZoneDisabledByTimer);
  t.Field("ExitZoneConditionsNotMet", &LocalizationConstantsAsset::ExitZoneConditionsNotMet);
  t.Field("ExitZoneExtractionInProgress", &LocalizationConstantsAsset::ExitZoneExtractionInProgress);
  // The order of this list counts: where two alerts match a reason, the earlier one is used.
  t.Field("LocomotionRestrictionAlerts", &LocalizationConstantsAsset::LocomotionRestrictionAlerts);
  t.Field("ItemIsBrokenMessage", &LocalizationConstantsAsset::ItemIsBrokenMessage);
  t.Field("SortContainer", &LocalizationConstantsAsset::SortContainer);
  t.Field("AddItemOperationName", &LocalizationConstantsAsset::AddItemOperationName);
  t.Field("RestoreConditionOperationName", &LocalizationConstantsAsset::RestoreConditionOperationName);
  t.Field("Facebook", &LocalizationConstantsAsset::Facebook);
  t.Field("GooglePlay", &LocalizationConstantsAsset::GooglePlay);
  t.Field("Monetization", &LocalizationConstantsAsset::Monetization);
  t.Field("Android", &LocalizationConstantsAsset::Android);
  t.Field("Price", &LocalizationConstantsAsset::Price);
  t.Field("Market", &LocalizationConstantsAsset::Market);
  t.Field("ItemConditions", &LocalizationConstantsAsset::ItemConditions);
  // This list and those after it are searched by key, so the order of their entries matters only
  // where a key occurs twice.
  t.Field("ErrorCodeMessages", &LocalizationConstantsAsset::ErrorCodeMessages);
  t.Field("ApplicationErrorCodeMessages", &LocalizationConstantsAsset::ApplicationErrorCodeMessages);
  t.Field("CommonNetworkProblemMessages", &LocalizationConstantsAsset::CommonNetworkProblemMessages);
  t.Field("DayOfWeekLocalizations", &LocalizationConstantsAsset::DayOfWeekLocalizations);
  t.Field("BodyPartNames", &LocalizationConstantsAsset::BodyPartNames);
  t.Field("Enums", &LocalizationConstantsAsset::Enums);
}

// Describes a separate settings asset, which Instance and Initialize don't touch.
void HudNotificationSettings::Describe(engine::TypeBuilder<HudNotificationSettings>& t) {
  t.Base<engine::SettingsAsset>();
  t.Field("ShowStaminaDepleted", &HudNotificationSettings::ShowStaminaDepleted);
}

// Only reads the reference and doesn't start a load. Once set, the reference is neither replaced
// nor cleared here, so the pointer may be kept.
const LocalizationConstantsAsset* LocalizationConstantsAsset::Instance() {
  return _instance.Get();
}

// Can be called again, even while an earlier call is still loading, because _instance is tested
// both before and after the wait.
engine::Task<> LocalizationConstantsAsset::Initialize() {
  if (_instance) co_return;
  auto load = engine::Load<LocalizationConstantsAsset>(kAddress);
  // The coroutine is suspended here, and another call of Initialize may run to its end in the
  // meantime.
  co_await load.Finished();
  // Throwing leaves _instance empty, so a later call starts a new load.
  if (!load.IsSucceeded()) throw engine::Error("Failed to load Localization_Constants");
  // If calls A and B both started with an empty _instance and A finished first, B keeps A's asset.
  // Replacing it could invalidate pointers already handed out by Instance.
  if (!_instance) _instance = load.Result();
}

// The search stops at the first entry for the code, even if its message is empty. With an empty
// entry followed by a filled one for the same code, the result is therefore the default and not
// the second entry.
const MessageBoxConfiguration& LocalizationConstantsAsset::GetMessageForErrorCodeNotNull(
    items::ErrorCodes errorCode) const {
  return MessageOr(FindFirst(ErrorCodeMessages, &ErrorCodeMessage::Code, errorCode), DefaultErrorCodeMessage);
}

// The fallback is DefaultErrorCodeMessage, not the entry for UnknownError. If only UnknownError is
// listed, BrokenAccountContext still gets the default message.
const MessageBoxConfiguration& LocalizationConstantsAsset::GetMessageForApplicationErrorCodeNotNull(
    ApplicationErrorCode errorCode) const {
  return MessageOr(FindFirst(ApplicationErrorCodeMessages, &ApplicationErrorCodeMessage::Code, errorCode),
                   DefaultErrorCodeMessage);
}

// As with the application errors, an entry for Types::Default answers for that type alone and
// doesn't stand in for types without an entry.
const MessageBoxConfiguration& LocalizationConstantsAsset::GetMessageForCommonNetworkProblemNotNull(
    core::CommonNetworkProblemEventArgs::Types type) const {
  return MessageOr(FindFirst(CommonNetworkProblemMessages, &CommonNetworkProblemMessage::Type, type),
                   DefaultErrorCodeMessage);
}

// Null means that the day has no entry. An entry with an empty text still gives a pointer, so
// callers that care must test the text too.
const engine::LocalizedString* LocalizationConstantsAsset::GetDayOfWeekLocalization(battle::DayOfWeek dayOfWeek) const {
  const auto* day = FindFirst(DayOfWeekLocalizations, &DayOfWeekLocalization::DayOfWeek, dayOfWeek);
  return day ? &day->LocalizedName : nullptr;
}

// Loops by itself because the match is decided by IsSame and not by comparing one member, as
// FindFirst does.
const RestrictionAlertConfiguration* LocalizationConstantsAsset::GetRestrictionAlertConfigurationByReason(
    const RestrictionReason& restrictionReason) const {
  // The loop variable has to be a reference: the address returned below must be that of the list's
  // element, not of a copy that ends with the loop.
  for (const RestrictionAlertConfiguration& alert : LocomotionRestrictionAlerts)
    if (alert.Reason.IsSame(restrictionReason)) return &alert;
  return nullptr;
}

// Returns a copy. The caller can't tell a part without an entry from one whose name is empty, and
// neither case is logged.
engine::LocalizedString LocalizationConstantsAsset::GetBodyPartName(int32_t bodyPartId) const {
  const BodyPartName* name = FindFirst(BodyPartNames, &BodyPartName::BodyPartId, bodyPartId);
  return name ? name->LocalizedName : engine::LocalizedString();
}

// Searches in two steps, first for the enumeration by name, then for the value among its ids. With
// ids 0, 1 and 2 listed, value 2 gives the third text and value 3 gives an empty one.
engine::LocalizedString LocalizationConstantsAsset::GetEnumName(std::string_view enumName, int32_t value) const {
  const EnumNames* names = FindFirst(Enums, &EnumNames::Name, enumName);
  if (!names) {
    kLog.Error("Can't find Enum with name {Name}", enumName);
    return {};
  }
  // A missing value gives an empty text without a log line, unlike a missing enumeration.
  const EnumIdName* name = FindFirst(names->IdNames, &EnumIdName::Id, value);
  return name ? name->LocalizedName : engine::LocalizedString();
}

// Chooses the name by the operation's dynamic type, so classes derived from the tested ones match
// too. A null operation fails each cast and gives an empty text, as does a kind of operation
// without a branch here.
engine::LocalizedString LocalizationConstantsAsset::GetActionNameByItemOperation(
    const items::AbstractItemOperation* itemOperation) const {
  if (dynamic_cast<const items::AddItemOperation*>(itemOperation)) return AddItemOperationName;
  // The single and the continuous repair share one name.
  if (dynamic_cast<const items::RestoreConditionOperation*>(itemOperation) ||
      dynamic_cast<const items::RestoreConditionContinuousOperation*>(itemOperation))
    return RestoreConditionOperationName;
  return {};
}

// The type supplies only the number of entries, while enumName selects the texts, so the two must
// belong to the same enumeration. The type must describe an enumeration, because the result of
// Enum() is dereferenced untested.
std::vector<engine::LocalizedString> LocalizationConstantsAsset::GetAllEnumNames(const engine::TypeInfo& enumType,
                                                                                 std::string_view enumName) const {
  std::vector<engine::LocalizedString> names;
  // The index is passed as the value, which fits enumerations that count from 0 without gaps.
  // DayOfWeek has 7 entries, so values 0 to 6 are looked up and names[6] belongs to Saturday. If
  // enumName is unknown, the result is 7 empty texts and 7 logged errors.
  for (size_t i = 0; i < enumType.Enum()->Entries().size(); ++i)
    names.push_back(GetEnumName(enumName, static_cast<int32_t>(i)));
  return names;
}

}  // namespace battle
