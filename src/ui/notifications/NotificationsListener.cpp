/*
 * Turns account notifications into note records and hands them to one callback. InitializeFrom
 * subscribes to new deliveries and then replays the unread notifications through the same
 * HandleNotifications. That method scans a delivery for its highest skill point count, then lets
 * CreateNote build a record according to the notification's concrete type. InjectFrom must come
 * first, and Shutdown ends both the subscription and the callback.
 */
#include "ui/notifications/NotificationsListener.h"

#include <algorithm>

#include "battle/client/home/MailboxManager.h"
#include "battle/client/localization/LocalizedTexts.h"
#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/model/IItemsManager.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/SkillHubManager.h"
#include "meta/missions/MissionEvents.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/shelter/ShelterNotifications.h"
#include "meta/shops/ShopNotifications.h"
#include "meta/state/CraftRecipeData.h"
#include "meta/state/ShopComponent.h"
#include "ui/framework/LocalizationHelper.h"

namespace ui {

using State = NotificationController::State;

void NotificationsListener::Describe(engine::TypeBuilder<NotificationsListener>& t) {
  t.Base<engine::Component>().Implements<engine::IInjectable>();
  t.Field("_newMessageText", &NotificationsListener::_newMessageText);
  t.Field("_craftCompletedText", &NotificationsListener::_craftCompletedText);
  t.Field("_newSkillPointText", &NotificationsListener::_newSkillPointText);
  t.Field("_newSkillPointCountText", &NotificationsListener::_newSkillPointCountText);
  t.Field("_moduleBuildCompletedText", &NotificationsListener::_moduleBuildCompletedText);
  t.Field("_unlockShopTitle", &NotificationsListener::_unlockShopTitle);
  t.Field("_unlockItemsInShopTitle", &NotificationsListener::_unlockItemsInShopTitle);
  t.Field("_unlockShopText", &NotificationsListener::_unlockShopText);
  t.Field("_newMissionTitle", &NotificationsListener::_newMissionTitle);
  t.Field("_newMissionText", &NotificationsListener::_newMissionText);
}

// Raids lack some of these services, and never call InitializeFrom.
void NotificationsListener::InjectFrom(engine::Scope& scope) {
  scope.Get(_eventManager);
  _npcBioDataRepository = scope.TryGet<meta::INpcBioDataRepository>();
  _mailboxManager = scope.TryGet<battle::MailboxManager>();
  _craftManager = scope.TryGet<meta::LobbyCraftManager>();
  _clientNotificationManager = scope.TryGet<meta::IClientNotificationManager>();
  _itemsManager = scope.TryGet<items::IItemsManager>();
  _foundations = scope.TryGet<meta::IShelterModuleFoundationDataRepository>();
}

// The callback is stored before the replay, because HandleNotifications drops notes while there is
// none. The subscription uses this as its key, which Shutdown needs to remove it.
void NotificationsListener::InitializeFrom(std::function<void(const Data&)> handleNotificationCallback) {
  _handleNotificationCallback = std::move(handleNotificationCallback);
  _eventManager->Subscribe<meta::NewNotificationsEventArgs>(
      [this](const meta::NewNotificationsEventArgs& eventArgs) { HandleNotifications(eventArgs.Notifications); }, this);
  if (const auto* notifications = _clientNotificationManager->GetNotifications())
    HandleNotifications(notifications->Notifications);
}

void NotificationsListener::Shutdown() {
  _handleNotificationCallback = nullptr;
  _eventManager->UnsubscribeByKey(this);
}

void NotificationsListener::HandleNotifications(std::span<const meta::Notification> notifications) {
  // Starts from 0 so that the count of an earlier delivery can't suppress notes of this one. The
  // maximum has to be known before any note is made, hence the two passes over the same list.
  _maxSkillPointCount = 0;
  for (const meta::Notification& notification : notifications)
    if (const auto* skill = engine::As<meta::SkillNotification>(notification.Data.get()))
      _maxSkillPointCount = std::max(_maxSkillPointCount, skill->SkillPointsCount);
  for (const meta::Notification& notification : notifications) {
    // An entry without data gives no note, and neither does one that CreateNote turns down. The
    // loop goes on with the next entry in both cases.
    std::optional<Data> note = notification.Data ? CreateNote(*notification.Data) : std::nullopt;
    if (!note || !_handleNotificationCallback) continue;
    // The reason is attached here for all kinds at once, since CreateNote gets a plain reference
    // and can't share ownership of the data.
    note->NotificationData = notification.Data;
    _handleNotificationCallback(*note);
  }
}

// Returns the text with the value in place of its variable.
static std::string Fill(engine::LocalizedString text, std::string variableName, const std::string& value) {
  // The text is a by-value parameter, so the variable is set on this call's own object and not on
  // the member that the caller passes.
  LocalizationHelper::ApplyOrAddValue(text, std::move(variableName), value);
  return text.Text();
}

// Tries the concrete types one after another, and the first match decides. It isn't const because
// the skill branch uses up _maxSkillPointCount.
std::optional<NotificationsListener::Data> NotificationsListener::CreateNote(
    const core::INotificationData& notification) {
  if (const auto* craft = engine::As<meta::CraftNotification>(&notification)) {
    const meta::CraftRecipeData* recipe = _craftManager->GetCraftRecipeData(craft->CraftRecipeDataId);
    // Without the recipe there is no name for the title, so no note is made.
    if (!recipe) return {};
    return Data{
        .Title = battle::TextOf(recipe->LocalizedName), .Description = _craftCompletedText.Text(), .IsToggle = true};
  }
  if (const auto* mail = engine::As<meta::MailboxNotification>(&notification)) {
    const items::Letter* letter = _mailboxManager->GetMailbox().GetLetter(mail->LetterId);
    // The sender's name comes from the letter's description, so both the letter and its
    // description must exist.
    if (!letter || !letter->LetterDescription) return {};
    return Data{
        .State = State::Yellow,
        .Title = battle::MailboxTexts::GetSenderName(letter->LetterDescription->From.get(), *_npcBioDataRepository),
        .Description = _newMessageText.Text()};
  }
  if (const auto* skill = engine::As<meta::SkillNotification>(&notification)) {
    // One delivery gives at most one skill note, the one with the highest count. With counts 2, 5
    // and 3 the maximum is 5: the 2 is below it, the 5 makes the note and resets the maximum to 0,
    // and the 3 then stops at the test for 0. A second 5 would stop there too.
    if (_maxSkillPointCount == 0 || skill->SkillPointsCount < _maxSkillPointCount) return {};
    const std::string count = std::to_string(std::exchange(_maxSkillPointCount, int16_t{0}));
    return Data{.Title = _newSkillPointText.Text(), .Description = Fill(_newSkillPointCountText, "count", count)};
  }
  if (const auto* build = engine::As<meta::BuildShelterModuleNotification>(&notification)) {
    const auto* foundation = _foundations->TryGetData(build->ShelterModuleFoundationId);
    if (!foundation) return {};
    // A module without a name still gets its note, with an empty title and an empty value for the
    // variable. Only a missing foundation prevents the note.
    const std::string name = foundation->LocalizedName.IsEmpty() ? "" : battle::TextOf(foundation->LocalizedName);
    return Data{.Title = name, .Description = Fill(_moduleBuildCompletedText, "module-name", name)};
  }
  // Tests for the common base, so the different shop notifications share one branch, and
  // CreateShopNote tells them apart.
  if (const auto* shop = engine::As<meta::AbstractShopNotification>(&notification)) return CreateShopNote(*shop);
  if (const auto* mission = engine::As<meta::MissionNotification>(&notification)) {
    const auto* foundation = _foundations->TryGetData(mission->ModuleFoundationId);
    if (!foundation) return {};
    return Data{.Title = _newMissionTitle.Text(),
                .Description = Fill(_newMissionText, "module-name", battle::TextOf(foundation->LocalizedName))};
  }
  return {};
}

std::optional<NotificationsListener::Data> NotificationsListener::CreateShopNote(
    const meta::AbstractShopNotification& notification) const {
  // A shop is looked up as an item that carries a ShopComponent. If the item, the component or the
  // vendor is missing, there is no note, because the text needs the vendor's name.
  const items::Item* item = _itemsManager->Find(notification.ShopId);
  const auto* shop = item ? item->GetComponent<meta::ShopComponent>() : nullptr;
  if (!shop || !shop->Npc) return {};
  // The kind of notification changes only the title; the description is the same for a new shop
  // and for new items in it.
  const bool hasNewItems = engine::As<meta::UnlockItemsInShopNotification>(&notification);
  return Data{.Title = (hasNewItems ? _unlockItemsInShopTitle : _unlockShopTitle).Text(),
              .Description = Fill(_unlockShopText, "vendor-name", battle::TextOf(shop->Npc->LocalizedName))};
}

}  // namespace ui
