/*
 * Keeps the client's mailbox in step with the meta services and tells screens and notifications
 * what changed. Ticks and events lead to RefreshMailbox, which lets one request run at a time; the
 * answer is merged by letter id, with an event for each letter added or removed. Initialize has to
 * come first, because _canUpdate blocks requests until then. A separate function turns a letter's
 * sender into text.
 */
#include "battle/client/home/MailboxManager.h"

#include <unordered_set>

#include "battle/client/localization/LocalizedTexts.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "meta/api/MailboxApi.h"
#include "meta/api/ServiceSenders.h"
#include "meta/mailbox/MailboxEvents.h"
#include "meta/missions/MissionEvents.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/quests/QuestEvents.h"
#include "net/account/AccountManager.h"

namespace battle {

using core::UniqueId;

static const engine::Logger kLog = engine::Logger::Get("MailboxManager");
// Counted from the end of the previous request, whether it succeeded or failed.
static constexpr double kRefreshingTime = 60;  // seconds between two refreshes

MailboxManager::MailboxManager(meta::IMetaServiceSender& metaServiceSender, core::EventManager& eventManager,
                               net::AccountManager& accountManager)
    : _metaServiceSender(metaServiceSender), _eventManager(eventManager), _accountManager(accountManager) {
  // Shared by the four events that may mean new letters. One of them is published by
  // GlobalMapManager after each load of missions.
  const auto refresh = [this](const auto&) { RefreshMailbox(); };
  _eventManager.Subscribe<meta::QuestCompletedEventArgs>(refresh, this);
  _eventManager.Subscribe<meta::TakeQuestItemsEventArgs>(refresh, this);
  _eventManager.Subscribe<meta::GlobalMapMissionsUpdatedEventArgs>(refresh, this);
  _eventManager.Subscribe<meta::RequestMailboxRefreshEventArgs>(refresh, this);
  // Brings a whole mailbox along, so it is merged directly, without a request and without regard
  // to _canUpdate.
  _eventManager.Subscribe<meta::UpdateMailboxFromDtoEventArgs>(
      [this](const auto& eventArgs) { UpdateMailboxFromDto(eventArgs.MailboxDto); }, this);
}

MailboxManager::~MailboxManager() {
  EndTasks();
  _eventManager.UnsubscribeByKey(this);
}

void MailboxManager::Initialize(items::MailboxDto mailboxDto) {
  _mailbox = items::Mailbox(std::move(mailboxDto));
  _canUpdate = true;
  std::vector<UniqueId> letterIds;
  // Selects letters that still need attention: unread ones, and read ones that have rewards.
  // OnNewLetterReceived isn't raised for the initial letters.
  for (const items::Letter& letter : _mailbox)
    if (!letter.ReadTimeUtc || letter.HasRewards()) letterIds.push_back(letter.Id);
  SendNotifications(letterIds);
}

bool MailboxManager::IsRewardTakenOrRemoved(const UniqueId& originId) const {
  // Answers from the local copy, so the result is as recent as the last merge.
  return meta::MailboxManagerUtils::MailboxChecker(_mailbox).IsRewardTakenOrRemoved(originId);
}

// --- Loading letters

void MailboxManager::Tick() {
  if (_canUpdate && _sinceRefresh.Seconds() >= kRefreshingTime) RefreshMailbox();
}

void MailboxManager::RefreshMailbox() {
  // _canUpdate is false before Initialize and during a request. A refresh asked for in that time
  // is dropped, not queued.
  if (!_canUpdate || _accountManager.PartialWipeRequested()) return;
  _canUpdate = false;
  RequestMailbox();
}

engine::Task<> MailboxManager::RequestMailbox() {
  const meta::GetMailboxResponse response = co_await _metaServiceSender.Send(meta::GetMailboxRequest());
  if (response.MailboxDto) {
    UpdateMailboxFromDto(*response.MailboxDto);
  } else if (!response.ErrorInfo || response.ErrorInfo->ErrorCode != meta::ErrorInfo::Code::ErrorAlreadyProcessed) {
    kLog.Error("Can't refresh mailbox (ErrorInfo=({ErrorInfo}))",
               response.ErrorInfo ? response.ErrorInfo->ToString() : std::string());
  }
  // Restarted after failures as well, otherwise the next tick would send another request at once.
  _sinceRefresh.Restart();
  // Released after the merge, so a listener that asks for a refresh during it doesn't start a
  // second request.
  _canUpdate = true;
}

// Compares by id only. With A and B here and B and C in the new mailbox, A is deleted, C is added,
// and B keeps its local state.
void MailboxManager::UpdateMailboxFromDto(const items::MailboxDto& newMailbox) {
  std::unordered_set<UniqueId> newIds, knownIds;
  for (const items::Letter& letter : newMailbox.Letters) newIds.insert(letter.Id);
  std::vector<UniqueId> deleted, added;
  for (const items::Letter& letter : _mailbox) {
    knownIds.insert(letter.Id);
    // Collected first, because deleting from _mailbox inside this loop would change what it
    // iterates over.
    if (!newIds.contains(letter.Id)) deleted.push_back(letter.Id);
  }
  for (const UniqueId& id : deleted) {
    // Deleted before the event, so listeners already see the mailbox without the letter.
    _mailbox.DeleteLetter(id);
    OnLetterDeleted.Raise(id);
  }
  for (const items::Letter& letter : newMailbox.Letters) {
    // Insertion fails for letters that are here already and for an id repeated in the new mailbox,
    // so each new letter is added once.
    if (!knownIds.insert(letter.Id).second) continue;
    _mailbox.AddLetter(letter);
    OnNewLetterReceived.Raise(letter);
    added.push_back(letter.Id);
  }
  SendNotifications(added);
}

void MailboxManager::SendNotifications(const std::vector<UniqueId>& letterIds) const {
  // Keeps a merge without new letters from publishing an empty event.
  if (letterIds.empty()) return;
  std::vector<meta::Notification> notifications;
  for (const UniqueId& id : letterIds) {
    auto data = std::make_shared<meta::MailboxNotification>();
    data->LetterId = id;
    notifications.push_back(meta::Notification::Create(std::move(data), false));
  }
  _eventManager.Publish(meta::NewNotificationsEventArgs(std::move(notifications)));
}

// --- Actions of the player

void MailboxManager::MarkLetterAsRead(const UniqueId& letterId) {
  // Doesn't wait for the answer; the letter turns read when the services reply.
  ReportAsRead(letterId);
}

// Takes the id by value because the coroutine goes on after the caller's reference may have ended.
engine::Task<> MailboxManager::ReportAsRead(UniqueId letterId) {
  meta::MarkLetterAsReadRequest request;
  request.LetterId = letterId;
  const meta::MarkLetterAsReadResponse response = co_await _metaServiceSender.Send(std::move(request));
  // Uses the time from the services. Without one the letter stays unread here.
  if (response.ReadTimeUtc) _mailbox.MarkLetterAsRead(letterId, *response.ReadTimeUtc);
}

// --- MailboxTexts

std::string MailboxTexts::GetSenderName(const items::IRewardText* senderName,
                                        const meta::INpcBioDataRepository& npcBioDataRepository) {
  // Tries the known kinds of sender in turn: plain text, a localized reference, then an NPC looked
  // up by id.
  if (const auto* plain = engine::As<items::StringRewardText>(senderName)) return plain->Text;
  if (const auto* reference = engine::As<items::LocalizedReferenceRewardText>(senderName))
    return TextOf(reference->Text);
  const auto* npc = engine::As<items::NpcReferenceRewardText>(senderName);
  if (!npc) {
    kLog.Error("Unsupported reward text type: {RewardTextType}",
               senderName ? senderName->GetType().Name() : std::string_view("null"));
    // An unsupported or null sender gives a single space, while an NPC without data gives an empty
    // text.
    return " ";
  }
  if (const meta::NpcBioData* bio = npcBioDataRepository.TryGetData(npc->NpcBioId)) return TextOf(bio->LocalizedName);
  kLog.Error("Can't get npc bio data for mailbox (NpcBioId={NpcBioId})", npc->NpcBioId);
  return {};
}

}  // namespace battle
