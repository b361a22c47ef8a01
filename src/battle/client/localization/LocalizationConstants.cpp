/*
 * Describes the records and enums behind the localized texts to the engine's type system, and
 * compares restriction reasons. Each Describe pairs a text name with a member or an enumerator,
 * and the records contribute nothing else at run time here. Enums use free functions because they
 * can't have member functions, while the records use their own static-style Describe. A new member
 * stays out of the description until it gets a line here.
 */
#include "battle/client/localization/LocalizationConstants.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

// The body part counts only where the reason needs one. Two reasons with equal type and abilities
// but body parts 1 and 2 are the same if IsBodyPartIdNecessary() is false, and different if it is
// true. It is asked of this object alone, after the types and abilities have proved equal.
bool RestrictionReason::IsSame(const RestrictionReason& other) const {
  return ReasonType == other.ReasonType && Abilities == other.Abilities &&
         (!IsBodyPartIdNecessary() || BodyPartId == other.BodyPartId);
}

// The name is written separately from the enumerator, so the compiler doesn't notice when the two
// no longer agree. Change both together, and remember that data written with an old name won't
// match a new one.
void Describe(engine::TypeBuilder<ApplicationErrorCode>& t) {
  t.Value("UnknownError", ApplicationErrorCode::UnknownError);
  t.Value("BrokenAccountContext", ApplicationErrorCode::BrokenAccountContext);
}
// Pairs by name and not by position, so the order of these lines doesn't decide which day a name
// means.
void Describe(engine::TypeBuilder<DayOfWeek>& t) {
  t.Value("Sunday", DayOfWeek::Sunday);
  t.Value("Monday", DayOfWeek::Monday);
  t.Value("Tuesday", DayOfWeek::Tuesday);
  t.Value("Wednesday", DayOfWeek::Wednesday);
  t.Value("Thursday", DayOfWeek::Thursday);
  t.Value("Friday", DayOfWeek::Friday);
  t.Value("Saturday", DayOfWeek::Saturday);
}
void Describe(engine::TypeBuilder<ItemAttributeViewState>& t) {
  t.Value("Normal", ItemAttributeViewState::Normal);
  t.Value("Green", ItemAttributeViewState::Green);
  t.Value("Red", ItemAttributeViewState::Red);
  t.Value("Orange", ItemAttributeViewState::Orange);
  t.Value("Yellow", ItemAttributeViewState::Yellow);
  t.Value("White", ItemAttributeViewState::White);
}
// None has a name like the other values, so a reason without a restriction can be described too.
void Describe(engine::TypeBuilder<RestrictionReasonType>& t) {
  t.Value("None", RestrictionReasonType::None);
  t.Value("AffectedByJammed", RestrictionReasonType::AffectedByJammed);
  t.Value("AffectedByOverweight", RestrictionReasonType::AffectedByOverweight);
  t.Value("AffectedByDisabled", RestrictionReasonType::AffectedByDisabled);
}

// These are the three members that IsSame compares. A new member that distinguishes reasons
// belongs in both places.
void RestrictionReason::Describe(engine::TypeBuilder<RestrictionReason>& t) {
  t.Field("ReasonType", &RestrictionReason::ReasonType);
  t.Field("Abilities", &RestrictionReason::Abilities);
  t.Field("BodyPartId", &RestrictionReason::BodyPartId);
}
// The alert keeps its reason as a nested record, so the description of RestrictionReason above
// applies inside it.
void RestrictionAlertConfiguration::Describe(engine::TypeBuilder<RestrictionAlertConfiguration>& t) {
  t.Field("Reason", &RestrictionAlertConfiguration::Reason);
  t.Field("PopupNotification", &RestrictionAlertConfiguration::PopupNotification);
  t.Field("NotificationTimeout", &RestrictionAlertConfiguration::NotificationTimeout);
  t.Field("PlaySoundEffect", &RestrictionAlertConfiguration::PlaySoundEffect);
  t.Field("SoundFxId", &RestrictionAlertConfiguration::SoundFxId);
}
// Matches GooglePlayGroup in all names but LoginWithOldFacebookOrCreateNewAccount. Code or data
// that treats the two groups alike has to handle that one separately.
void FacebookGroup::Describe(engine::TypeBuilder<FacebookGroup>& t) {
  t.Field("ConnectButtonText", &FacebookGroup::ConnectButtonText);
  t.Field("LogIn", &FacebookGroup::LogIn);
  t.Field("LoggedIn", &FacebookGroup::LoggedIn);
  t.Field("ConnectConfirmMessage", &FacebookGroup::ConnectConfirmMessage);
  t.Field("ReloginConfirmMessage", &FacebookGroup::ReloginConfirmMessage);
  t.Field("LoginWithOldFacebookOrCreateNewAccount", &FacebookGroup::LoginWithOldFacebookOrCreateNewAccount);
  t.Field("AlreadyLoggedIn", &FacebookGroup::AlreadyLoggedIn);
}
// The groups share no base here, so a text that both logins need has to be added to each of them.
void GooglePlayGroup::Describe(engine::TypeBuilder<GooglePlayGroup>& t) {
  t.Field("ConnectButtonText", &GooglePlayGroup::ConnectButtonText);
  t.Field("LogIn", &GooglePlayGroup::LogIn);
  t.Field("LoggedIn", &GooglePlayGroup::LoggedIn);
  t.Field("ConnectConfirmMessage", &GooglePlayGroup::ConnectConfirmMessage);
  t.Field("ReloginConfirmMessage", &GooglePlayGroup::ReloginConfirmMessage);
  t.Field("LoginWithOldGooglePlayOrCreateNewAccount", &GooglePlayGroup::LoginWithOldGooglePlayOrCreateNewAccount);
  t.Field("AlreadyLoggedIn", &GooglePlayGroup::AlreadyLoggedIn);
}
void MonetizationGroup::Describe(engine::TypeBuilder<MonetizationGroup>& t) {
  t.Field("Buy", &MonetizationGroup::Buy);
  t.Field("FacebookLoginRequired", &MonetizationGroup::FacebookLoginRequired);
}
// Several names differ only in their last word, such as ButtonUndone and ButtonDone. If two
// members have the same type, swapping their pointers still compiles and exchanges the texts, so
// compare each name with the pointer beside it.
void AndroidGroup::Describe(engine::TypeBuilder<AndroidGroup>& t) {
  t.Field("MoveAccountPreferencesToExternalStorageLabel", &AndroidGroup::MoveAccountPreferencesToExternalStorageLabel);
  t.Field("MoveAccountPreferencesToExternalStorageButtonUndone",
          &AndroidGroup::MoveAccountPreferencesToExternalStorageButtonUndone);
  t.Field("MoveAccountPreferencesToExternalStorageButtonDone",
          &AndroidGroup::MoveAccountPreferencesToExternalStorageButtonDone);
  t.Field("LoadAccountPreferencesFromExternalStorageLabel",
          &AndroidGroup::LoadAccountPreferencesFromExternalStorageLabel);
  t.Field("NothingToLoadFromExternalStorageMessage", &AndroidGroup::NothingToLoadFromExternalStorageMessage);
  t.Field("MoveAccountPreferencesToExternalStorageConfirmMessage",
          &AndroidGroup::MoveAccountPreferencesToExternalStorageConfirmMessage);
  t.Field("LoadAccountPreferencesFromExternalStorageConfirmMessage",
          &AndroidGroup::LoadAccountPreferencesFromExternalStorageConfirmMessage);
}
void CraftLocalizations::Describe(engine::TypeBuilder<CraftLocalizations>& t) {
  t.Field("GetForFree", &CraftLocalizations::GetForFree);
  t.Field("GetForCurrency", &CraftLocalizations::GetForCurrency);
  t.Field("GetForAd", &CraftLocalizations::GetForAd);
}
void PriceLocalization::Describe(engine::TypeBuilder<PriceLocalization>& t) {
  t.Field("Free", &PriceLocalization::Free);
  t.Field("AnyLabel", &PriceLocalization::AnyLabel);
  t.Field("WatchAd", &PriceLocalization::WatchAd);
  t.Field("Craft", &PriceLocalization::Craft);
}
void MarketLocalization::Describe(engine::TypeBuilder<MarketLocalization>& t) {
  t.Field("MarketIsCurrentlyUnavailable", &MarketLocalization::MarketIsCurrentlyUnavailable);
}
// Value and its style are described per state, while the title and its style belong to
// ConditionLocalization.
void ConditionValue::Describe(engine::TypeBuilder<ConditionValue>& t) {
  t.Field("ConditionStateId", &ConditionValue::ConditionStateId);
  t.Field("Value", &ConditionValue::Value);
  t.Field("ValueStyle", &ConditionValue::ValueStyle);
}
void ConditionLocalization::Describe(engine::TypeBuilder<ConditionLocalization>& t) {
  t.Field("Title", &ConditionLocalization::Title);
  t.Field("TitleStyle", &ConditionLocalization::TitleStyle);
  t.Field("Values", &ConditionLocalization::Values);
}
// Has the same two names as ApplicationErrorCodeMessage below. The names alone don't tell the
// records apart, so the type of the record decides which kind of code is meant.
void ErrorCodeMessage::Describe(engine::TypeBuilder<ErrorCodeMessage>& t) {
  t.Field("Code", &ErrorCodeMessage::Code);
  t.Field("MessageConfiguration", &ErrorCodeMessage::MessageConfiguration);
}
void ApplicationErrorCodeMessage::Describe(engine::TypeBuilder<ApplicationErrorCodeMessage>& t) {
  t.Field("Code", &ApplicationErrorCodeMessage::Code);
  t.Field("MessageConfiguration", &ApplicationErrorCodeMessage::MessageConfiguration);
}
// Its key is called Type, unlike the Code of the two error records before it, so the three can't
// be searched by one common field name.
void CommonNetworkProblemMessage::Describe(engine::TypeBuilder<CommonNetworkProblemMessage>& t) {
  t.Field("Type", &CommonNetworkProblemMessage::Type);
  t.Field("MessageConfiguration", &CommonNetworkProblemMessage::MessageConfiguration);
}
// The member has the same name as its enum, so inside the record the plain name DayOfWeek means
// the member; the qualified pointer makes this clear.
void DayOfWeekLocalization::Describe(engine::TypeBuilder<DayOfWeekLocalization>& t) {
  t.Field("DayOfWeek", &DayOfWeekLocalization::DayOfWeek);
  t.Field("LocalizedName", &DayOfWeekLocalization::LocalizedName);
}
void BodyPartName::Describe(engine::TypeBuilder<BodyPartName>& t) {
  t.Field("BodyPartId", &BodyPartName::BodyPartId);
  t.Field("LocalizedName", &BodyPartName::LocalizedName);
}
// Pairs an Id with a text, as BodyPartName does with its BodyPartId; the two key names aren't
// interchangeable.
void EnumIdName::Describe(engine::TypeBuilder<EnumIdName>& t) {
  t.Field("Id", &EnumIdName::Id);
  t.Field("LocalizedName", &EnumIdName::LocalizedName);
}
// Name tells one group of names from another, so equal Ids can occur in different groups without
// clashing.
void EnumNames::Describe(engine::TypeBuilder<EnumNames>& t) {
  t.Field("Name", &EnumNames::Name);
  t.Field("IdNames", &EnumNames::IdNames);
}

}  // namespace battle
