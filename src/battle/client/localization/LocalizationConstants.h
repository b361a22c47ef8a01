/*
 * Defines the enumerations and plain records from which one settings asset of texts, message boxes
 * and popups is built. Some records are fixed groups of texts that the asset holds once. Others
 * pair a key, such as an error code, a weekday or a body part id, with a text or message; the
 * asset keeps these in vectors and searches them from the front for the first matching key. The
 * defaults matter, because an entry whose key is never set still answers for the default key.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/events/NetworkProblems.h"
#include "engine/locale/LocalizedString.h"
#include "items/model/DamageData.h"
#include "items/operations/processing/ErrorCodes.h"
#include "meta/notifications/PopupNotificationConfiguration.h"

// The records that LocalizationConstantsAsset contains.
namespace battle {

// UnknownError is 0 and also the default Code of ApplicationErrorCodeMessage, so an entry whose
// code is left alone is the entry for UnknownError.
enum class ApplicationErrorCode : int32_t { UnknownError, BrokenAccountContext };
// An enumeration can't have member functions, so its description is a free function next to it.
void Describe(engine::TypeBuilder<ApplicationErrorCode>& t);

// Counts from Sunday = 0 to Saturday = 6, the same numbering as tm_wday in the C library.
enum class DayOfWeek : int32_t { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
void Describe(engine::TypeBuilder<DayOfWeek>& t);

// The colour of a line about an item's attribute.
enum class ItemAttributeViewState : int32_t { Normal, Green, Red, Orange, Yellow, White };
void Describe(engine::TypeBuilder<ItemAttributeViewState>& t);

// Why a character can't move as it should.
enum class RestrictionReasonType : int32_t { None, AffectedByJammed, AffectedByOverweight, AffectedByDisabled };
void Describe(engine::TypeBuilder<RestrictionReasonType>& t);

// Serves as the key of a RestrictionAlertConfiguration. A default one has no reason, no blocked
// abilities and no body part.
struct RestrictionReason {
  ENGINE_RECORD(RestrictionReason)
  RestrictionReasonType ReasonType = RestrictionReasonType::None;
  items::CharacterAbilities Abilities = items::CharacterAbilities::None;  // the blocked abilities
  // The default differs from the default id 0 of BodyPartName, so an unset part doesn't find the
  // name of part 0.
  int32_t BodyPartId = -1;

  // Whether a text about this reason names a body part.
  bool IsBodyPartIdNecessary() const {
    // None and AffectedByOverweight give false: their texts have no body part to name.
    return ReasonType == RestrictionReasonType::AffectedByJammed ||
           ReasonType == RestrictionReasonType::AffectedByDisabled;
  }
  // Decides which alert of LocomotionRestrictionAlerts answers for a reason; the first one that
  // gives true is taken.
  bool IsSame(const RestrictionReason& other) const;
};

// Ties a reason to the popup, timeout and sound that announce it.
struct RestrictionAlertConfiguration {
  ENGINE_RECORD(RestrictionAlertConfiguration)
  RestrictionReason Reason;
  meta::PopupNotificationConfiguration PopupNotification;
  float NotificationTimeout = 0;  // seconds
  bool PlaySoundEffect = false;
  int32_t SoundFxId = -1;
};

// Has the same shape as GooglePlayGroup except for the name of one message, so a text that both
// logins need has to be added to both.
struct FacebookGroup {
  ENGINE_RECORD(FacebookGroup)
  engine::LocalizedString ConnectButtonText;
  engine::LocalizedString LogIn;
  engine::LocalizedString LoggedIn;
  MessageBoxConfiguration ConnectConfirmMessage;
  MessageBoxConfiguration ReloginConfirmMessage;
  MessageBoxConfiguration LoginWithOldFacebookOrCreateNewAccount;
  MessageBoxConfiguration AlreadyLoggedIn;
};

struct GooglePlayGroup {
  ENGINE_RECORD(GooglePlayGroup)
  engine::LocalizedString ConnectButtonText;
  engine::LocalizedString LogIn;
  engine::LocalizedString LoggedIn;
  MessageBoxConfiguration ConnectConfirmMessage;
  MessageBoxConfiguration ReloginConfirmMessage;
  MessageBoxConfiguration LoginWithOldGooglePlayOrCreateNewAccount;
  MessageBoxConfiguration AlreadyLoggedIn;
};

struct MonetizationGroup {
  ENGINE_RECORD(MonetizationGroup)
  engine::LocalizedString Buy;
  MessageBoxConfiguration FacebookLoginRequired;
};

struct AndroidGroup {
  ENGINE_RECORD(AndroidGroup)
  engine::LocalizedString MoveAccountPreferencesToExternalStorageLabel;
  engine::LocalizedString MoveAccountPreferencesToExternalStorageButtonUndone;
  engine::LocalizedString MoveAccountPreferencesToExternalStorageButtonDone;
  engine::LocalizedString LoadAccountPreferencesFromExternalStorageLabel;
  MessageBoxConfiguration NothingToLoadFromExternalStorageMessage;
  MessageBoxConfiguration MoveAccountPreferencesToExternalStorageConfirmMessage;
  MessageBoxConfiguration LoadAccountPreferencesFromExternalStorageConfirmMessage;
};

struct CraftLocalizations {
  ENGINE_RECORD(CraftLocalizations)
  engine::LocalizedString GetForFree;
  engine::LocalizedString GetForCurrency;
  engine::LocalizedString GetForAd;
};

struct PriceLocalization {
  ENGINE_RECORD(PriceLocalization)
  engine::LocalizedString Free;
  engine::LocalizedString AnyLabel;
  engine::LocalizedString WatchAd;
  CraftLocalizations Craft;
};

struct MarketLocalization {
  ENGINE_RECORD(MarketLocalization)
  engine::LocalizedString MarketIsCurrentlyUnavailable;
};

struct ConditionValue {
  ENGINE_RECORD(ConditionValue)
  int32_t ConditionStateId = 0;
  engine::LocalizedString Value;
  ItemAttributeViewState ValueStyle = ItemAttributeViewState::Normal;
};

// Holds one title and a list of texts keyed by ConditionStateId. The title and each value have a
// style of their own, so one can be coloured without the other.
struct ConditionLocalization {
  ENGINE_RECORD(ConditionLocalization)
  engine::LocalizedString Title;
  ItemAttributeViewState TitleStyle = ItemAttributeViewState::Normal;
  std::vector<ConditionValue> Values;
};

// An entry whose message is empty counts as missing: the lookup then returns the asset's default
// message.
struct ErrorCodeMessage {
  ENGINE_RECORD(ErrorCodeMessage)
  items::ErrorCodes Code = items::ErrorCodes::None;
  MessageBoxConfiguration MessageConfiguration;
};

struct ApplicationErrorCodeMessage {
  ENGINE_RECORD(ApplicationErrorCodeMessage)
  ApplicationErrorCode Code = ApplicationErrorCode::UnknownError;
  MessageBoxConfiguration MessageConfiguration;
};

struct CommonNetworkProblemMessage {
  ENGINE_RECORD(CommonNetworkProblemMessage)
  core::CommonNetworkProblemEventArgs::Types Type = core::CommonNetworkProblemEventArgs::Types::Default;
  MessageBoxConfiguration MessageConfiguration;
};

// The member has the same name as its type and hides it inside the struct, so the type is written
// as battle::DayOfWeek.
struct DayOfWeekLocalization {
  ENGINE_RECORD(DayOfWeekLocalization)
  battle::DayOfWeek DayOfWeek = battle::DayOfWeek::Sunday;
  engine::LocalizedString LocalizedName;
};

struct BodyPartName {
  ENGINE_RECORD(BodyPartName)
  int32_t BodyPartId = 0;
  engine::LocalizedString LocalizedName;
};

struct EnumIdName {
  ENGINE_RECORD(EnumIdName)
  int32_t Id = 0;
  engine::LocalizedString LocalizedName;
};

// The first of two lookup levels: Name selects the enumeration, then Id selects the value in
// IdNames. Name is compared exactly, so it must be the very string that callers pass to
// GetEnumName.
struct EnumNames {
  ENGINE_RECORD(EnumNames)
  std::string Name;
  std::vector<EnumIdName> IdNames;
};

}  // namespace battle
