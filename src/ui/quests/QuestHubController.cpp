/*
 * Fills the quest lists of one mission type and shows the details of the selected quest, with
 * alerts and guidelines kept up to date around them. InjectFrom comes first, then InitializeFrom;
 * OpenTab or ListQuests then subscribes to the events and publishes the mission type, which clears
 * the selection and rebuilds the previews. The shared state is _selectedQuest: the id of the
 * quest, the id of its data and its state, which both the lists and the details read. The player's
 * actions go out through the functions in the options, and later changes come back through
 * HandleQuestInfoChanged and HandleQuestCompleted.
 */
#include "ui/quests/QuestHubController.h"

#include "core/events/EventManager.h"
#include "core/locale/LocalizationUtils.h"
#include "engine/log/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "meta/account/Account.h"
#include "meta/events/TrustedEvents.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "ui/controllers/ButtonController.h"
#include "ui/quests/QuestHubTabController.h"
#include "ui/quests/QuestLetters.h"
#include "ui/quests/QuestPreviewView.h"
#include "ui/rewards/LevelUpAndQuestCompletedController.h"

namespace ui {

using core::UniqueId;
using meta::QuestInfo;
using meta::QuestNotification;
using meta::QuestNotificationType;
using meta::QuestPtr;
using meta::QuestState;
using meta::ReadyToGiveRewardQuest;

static const engine::Logger kLog = engine::Logger::Get("QuestHubController");

void QuestHubController::Describe(engine::TypeBuilder<QuestHubController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &QuestHubController::_view);
  t.Field("_questGuidelineUiElements", &QuestHubController::_questGuidelineUiElements);
  t.Field("_fadeAnimation", &QuestHubController::_fadeAnimation);
  t.Field("_claimItemsCloseButton", &QuestHubController::_claimItemsCloseButton);
  t.Field("_dailyTab", &QuestHubController::_dailyTab);
  t.Field("_contractTab", &QuestHubController::_contractTab);
}

namespace {

// The getters that InjectFrom and Shutdown install return a reference to this object, so it has to
// live as long as the program; a local or temporary would dangle.
const QuestInfo kNoQuests;

bool IsHidden(const meta::QuestData& data) {
  return data.AvailabilityInfo.IsShadowQuest || data.DisplayInfo.HideInOrdersList;
}

// Returns a pointer to the element inside the list, or null. For a list of smart pointers that is
// a pointer to the smart pointer, hence the (*quest)-> in the callers. The result is only valid
// until the list changes.
template <class Quests, class Condition>
auto FindIn(const Quests& quests, Condition condition) {
  const auto quest = std::ranges::find_if(quests, condition);
  return quest == quests.end() ? nullptr : &*quest;
}

// Accepts either id, so that callers can pass the id of a running quest as well as the id of its
// data.
bool IsQuest(const meta::Quest& quest, const UniqueId& id) {
  return quest.Id == id || quest.DataId() == id;
}

bool IsQuest(const ReadyToGiveRewardQuest& quest, const UniqueId& id) {
  return quest.QuestId == id || quest.Data->Id == id;
}

QuestState GetState(const meta::Quest& quest) {
  return quest.IsCompleted() ? QuestState::Completed : QuestState::InProgress;
}

}  // namespace

std::string QuestHubController::SelectedQuest::ToLogText() const {
  return engine::Format("Selected: Id: {0} DataId {1}", Id, DataId);
}

// The details only report clicks; these callbacks bring them to the selected quest. They capture
// this, so the controller has to outlive the callbacks in the details.
void QuestHubController::OnCreate() {
  QuestFullController& details = View().GetQuestFullController();
  details.SetAcceptClickCallback([this] { return HandleAcceptButtonClicked(); });
  details.SetTakeRewardsClickCallback([this] { return HandleTakeRewardsButtonClicked(); });
  details.SetRefreshClickCallback([this](int32_t priceIndex) { return HandleRefreshButtonClicked(priceIndex); });
  if (const ButtonController* close = _claimItemsCloseButton.Get())
    close->OnClick().Add(this, [this] {
      // A guideline that must be followed here keeps the claim window open: the click is then
      // ignored.
      if (CanBecomeInvisible()) CloseClaimAll();
    });
}

void QuestHubController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_questDataRepository, _npcRepository, _eventManager, _questGuidelineManager, _alertNotificationManager,
            _levelUpAndQuestCompletedController);
  // Calling an empty std::function throws, so there is a getter from the start that reports no
  // quests until InitializeFrom brings the real one.
  _options.QuestInfoGetter = []() -> const QuestInfo& { return kNoQuests; };
}

// Starts from a clean state, so it can be called again with other options. The options have to be
// stored before the details and the claim window are initialized, because both get their values
// from _options.
void QuestHubController::InitializeFrom(Options options) {
  Clear(true);
  _options = std::move(options);
  _missionTypeChanges = _missionType.Subscribe([this](int32_t) {
    // The old selection belongs to the previous list. With it gone, the rebuild below can select
    // the first suitable quest of the new list.
    SetSelectedQuest(UniqueId::Empty);
    InitializeQuests();
  });
  for (const auto& tab : {_dailyTab, _contractTab})
    if (QuestHubTabController* each = tab.Get()) each->SetHub(this);
  View().Initialize([this] { ShowMoreQuests(); });
  // In a session the details get no items provider and the account isn't touched. Outside a
  // session the account in the options must be set, as it is dereferenced here.
  View().GetQuestFullController().InitializeFrom(IsInSession() ? nullptr : &_options.Account->GetItemsProvider(),
                                                 _options.TakeItems, _options.GiveQuestItems,
                                                 _options.RefreshPriceGetter, IsInSession());
  if (ClaimLetterItemsController* claim = _options.ClaimAllController; claim && !IsInSession())
    claim->InitializeFrom(*_options.Account->GetInventory(), [this] { CloseClaimAll(); });
}

void QuestHubController::Shutdown() {
  // Without an event manager InjectFrom never ran, so there is nothing to undo, and Clear would
  // use managers that aren't there.
  if (!_eventManager) return;
  Clear(false);
  if (ClaimLetterItemsController* claim = _options.ClaimAllController) claim->Shutdown();
  View().Shutdown();
  _fadeAnimation.Stop();
  // The tabs keep a pointer to this controller; resetting it stops them from reaching a hub that
  // has been shut down.
  for (const auto& tab : {_dailyTab, _contractTab})
    if (QuestHubTabController* each = tab.Get()) each->SetHub(nullptr);
  _missionTypeChanges.End();
  // Comes last, since the steps above still need the claim controller from the options. It also
  // releases whatever the functions have captured, while the getter stays callable.
  _options = {.QuestInfoGetter = []() -> const QuestInfo& { return kNoQuests; }};
}

// Call it only where the template has this tab. InitializeFrom and Shutdown skip an absent tab,
// but this dereferences it.
QuestHubTabController& QuestHubController::DailyTab() const {
  return *_dailyTab;
}

QuestHubTabController& QuestHubController::ContractTab() const {
  return *_contractTab;
}

// --- Opening and closing

void QuestHubController::OpenTab(int32_t missionType) {
  // Comes before ListQuests, whose notification runs InitializeQuests, and that does nothing while
  // the controller isn't visible.
  View().SetVisible(true);
  ListQuests(missionType);
}

void QuestHubController::CloseTab() {
  OnBeforeClose();
  View().SetVisible(false);
  OnAfterClose();
}

void QuestHubController::ListQuests(int32_t missionType) {
  // The subscriptions must be there before the list is built, so that no change of a quest or an
  // alert goes unnoticed in between.
  SubscribeToEvents();
  _missionType.OnNext(missionType);  // notifies for the same type, too: every opening begins anew
}

// Brings back the close button, which ClaimQuestReward may have hidden, and hides the details so
// that the next opening can fade them in.
void QuestHubController::OnBeforeClose() {
  SetCloseButtonVisible(true);
  _fadeAnimation.ForceHide();
}

void QuestHubController::OnAfterClose() {
  if (_options.ClaimAllController) _options.ClaimAllController->SetVisible(false);
  Clear(true);
}

// Clears first, so that opening twice doesn't leave two handlers for the same event. The selection
// survives this; the notification of the mission type resets it.
void QuestHubController::SubscribeToEvents() {
  Clear(false);
  _eventManager->Subscribe<meta::QuestUpdatedEventArgs>(
      [this](const auto& eventArgs) {
        // Updates without a fade, because the same quest stays on screen and only its progress has
        // changed.
        if (eventArgs.Id == _selectedQuest.Id) UpdateSelectedQuest(false);
      },
      this);
  _eventManager->Subscribe<meta::NewNotificationsEventArgs>([this](const auto&) { DeactivateNewQuestAlert(); }, this);
  _eventManager->Subscribe<QuestGuidelineElementsRefreshedEventArgs>([this](const auto&) { UpdateGuidelines(); }, this);
  _alertNotificationManager->Subscribe([this] { OnAlertUpdate(); }, this, true);
}

// Subscriptions are keyed by this controller, so one call removes them without keeping handles.
// Pass false when the selected quest has to survive, as for a new subscription.
void QuestHubController::Clear(bool resetSelection) {
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  _eventManager->UnsubscribeByKey(this);
  _alertNotificationManager->UnsubscribeByKey(this);
  if (resetSelection) _selectedQuest = {};
}

bool QuestHubController::CanBecomeInvisible() const {
  return !_questGuidelineManager->IsFollowingGuidelineRequired(*this);
}

bool QuestHubController::HasAnyActiveGuideline() const {
  return _questGuidelineManager->HasAnyActiveFollowingGuideline(false) ||
         _questGuidelineManager->HasUiElementGuidelineNotification();
}

// Looks at active, finished and completed quests. A quest that is merely available gives no
// access, while a hidden one does count, because IsHidden isn't asked here.
bool QuestHubController::HasAccessToMissionOfType(int32_t missionType) const {
  const QuestInfo& quests = GetQuestInfo();
  const auto isOfType = [&](const auto& quest) { return quest.Data->DisplayInfo.MissionType == missionType; };
  return std::ranges::any_of(quests.ActiveQuests, [&](const QuestPtr& quest) { return isOfType(*quest); }) ||
         std::ranges::any_of(quests.ReadyToGiveRewardQuests, isOfType) ||
         std::ranges::any_of(quests.CompletedQuests, isOfType);
}

// --- The lists

bool QuestHubController::QuestDataVisible(const meta::QuestData& data) const {
  return !IsHidden(data) && data.DisplayInfo.MissionType == _missionType.Value();
}

// Rebuilds everything from the current quest info. The order of the calls matters: while nothing
// is selected, the first suitable preview that is added becomes the selection, so active and
// finished quests win over available ones. The last steps then show the result of that choice.
void QuestHubController::InitializeQuests() {
  if (!IsVisible()) return;
  // The methods below only add previews; without this each rebuild would list the quests twice.
  View().Clear();
  const QuestInfo& quests = GetQuestInfo();
  InitializeActiveAndReadyToGiveRewardQuests(quests);
  for (const meta::QuestDataPtr& data : quests.AvailableQuests)
    TryAddQuestPreview(data->Id, *data, QuestState::Available);
  if (quests.SpoilerQuestData) kLog.Trace("Spoiler quest: {QuestDataId}", quests.SpoilerQuestData->Id);
  InitializeCompletedQuests(quests);
  UpdateViewState();
  OnAlertUpdate();
  UpdateSelectQuestVisible();
  UpdateSelectedQuest(true);
}

// Active quests with an alert come first, except in the list of dynamic missions at home.
void QuestHubController::InitializeActiveAndReadyToGiveRewardQuests(const QuestInfo& quests) {
  std::vector<QuestPtr> active;
  std::ranges::copy_if(quests.ActiveQuests, std::back_inserter(active),
                       [this](const QuestPtr& quest) { return QuestDataVisible(*quest->Data); });
  auto firstWithoutAlert = active.begin();
  // The partition is stable, so quests keep their relative order within both groups.
  if (IsInSession() || _missionType.Value() != kDynamicMissionsTypeId)
    firstWithoutAlert = std::stable_partition(active.begin(), active.end(),
                                              [this](const QuestPtr& quest) { return HasAlertFor(quest->Id); });
  // Decides where the finished quests go. At home, for another type than the dynamic missions,
  // active quests A, B and C with an alert for B become B, then the finished ones, then A and C.
  // Otherwise the split point moves to the end: all active quests come first, the finished ones
  // follow and the second call gets an empty range.
  if (IsInSession() || _missionType.Value() == kDynamicMissionsTypeId) firstWithoutAlert = active.end();
  InitializeActiveQuests({active.begin(), firstWithoutAlert});
  for (const ReadyToGiveRewardQuest& quest : quests.ReadyToGiveRewardQuests)
    TryAddQuestPreview(quest.QuestId, *quest.Data, QuestState::ReadyToGiveReward);
  InitializeActiveQuests({firstWithoutAlert, active.end()});
}

void QuestHubController::InitializeActiveQuests(std::span<const QuestPtr> quests) {
  for (const QuestPtr& quest : quests) {
    const QuestState state = GetState(*quest);
    SetupQuestPreview(quest->Id, *quest->Data, View().AddInProgressQuest(), state);
    // Leaves a new quest unselected: selecting it would end its alert before the player has seen it.
    const bool isSelectable = IsInSession() || (!IsNew(quest->Id) && !HasAnyActiveGuideline());
    // Only fills an empty selection, so the first suitable quest wins and a choice of the player
    // survives a rebuild.
    if (_selectedQuest.IsNone() && isSelectable) _selectedQuest = {quest->Id, quest->DataId(), state};
  }
}

void QuestHubController::InitializeCompletedQuests(const QuestInfo& quests) {
  const auto isListed = [this](const ReadyToGiveRewardQuest& quest) {
    // Completed dynamic quests are left out of the list, and therefore also out of the count
    // below.
    return QuestDataVisible(*quest.Data) && !quest.Data->DisplayInfo.IsDynamicQuest();
  };
  // Counts all that could be listed, not just those shown, to decide whether there is more to
  // show. With a limit of 10 and 12 listed quests, the last 10 appear and the player can ask for
  // more; with exactly 10 there is nothing to ask for.
  const auto count = std::ranges::count_if(quests.CompletedQuests, isListed);
  View().ShowMoreQuests(count > _maxVisibleCompletedQuestsCount);
  int32_t shown = 0;
  // Runs backwards, so that the limit cuts off the front of the list and the entries added last
  // stay visible.
  for (auto quest = quests.CompletedQuests.rbegin(); quest != quests.CompletedQuests.rend(); ++quest) {
    if (shown == _maxVisibleCompletedQuestsCount) break;
    if (isListed(*quest) && TryAddQuestPreview(quest->QuestId, *quest->Data, QuestState::Completed)) ++shown;
  }
}

// Returns false if the quest is hidden or of another mission type, so that callers can count what
// was really added. A completed or new quest never becomes the default selection here: the first
// has nothing left to do, and for the second the selection would end its alert.
bool QuestHubController::TryAddQuestPreview(const UniqueId& id, const meta::QuestData& data, QuestState state) {
  if (!QuestDataVisible(data)) return false;
  const bool isCompleted = state == QuestState::Completed;
  SetupQuestPreview(id, data, isCompleted ? View().AddCompleteQuest() : View().AddInProgressQuest(), state);
  if (_selectedQuest.IsNone() && !isCompleted && !IsNew(id)) _selectedQuest = {id, data.Id, state};
  return true;
}

void QuestHubController::SetupQuestPreview(const UniqueId& id, const meta::QuestData& data, QuestPreviewView& preview,
                                           QuestState state) {
  // Only a sender that refers to an NPC has a portrait. With another kind of sender, or an NPC
  // that the repository doesn't know, the preview gets empty image data.
  const auto* sender = engine::As<items::NpcReferenceRewardText>(data.LetterSender.get());
  const meta::NpcBioData* npc = sender ? _npcRepository->TryGetData(sender->NpcBioId) : nullptr;
  preview.SetQuestGiverImageData(npc ? SpriteData{npc->AtlasName, npc->AvatarName} : SpriteData());
  // Both ids are kept in the preview, because HandleQuestSelected builds the new selection from
  // the preview alone.
  preview.QuestId = id;
  preview.QuestDataId = data.Id;
  preview.SetName(core::LocalizationUtils::CreateLocalizedString(data.LocalizedName));
  preview.SetDescription({});
  preview.SetSelected(false);
  preview.SetQuestState(state);
  preview.SetVisible(true);
  preview.SetOnClickHandler([this](const QuestPreviewView& clicked) { HandleQuestSelected(clicked); });
}

void QuestHubController::ShowMoreQuests() {
  _maxVisibleCompletedQuestsCount += kShowedCompletedQuests;
  InitializeQuests();
}

void QuestHubController::UpdateViewState() const {
  const QuestInfo& quests = GetQuestInfo();
  const auto isShown = [](const auto& quest) { return !IsHidden(*quest.Data); };
  // Asks IsHidden and not QuestDataVisible, so quests of other mission types count as well.
  const bool hasInProgress =
      std::ranges::any_of(quests.ActiveQuests, [&](const QuestPtr& quest) { return isShown(*quest); }) ||
      std::ranges::any_of(quests.ReadyToGiveRewardQuests, isShown) ||
      std::ranges::any_of(quests.AvailableQuests, [](const meta::QuestDataPtr& data) { return !IsHidden(*data); });
  const bool listsCompleted = _missionType.Value() != kDynamicMissionsTypeId;  // done daily quests are gone at once
  View().SetState(hasInProgress, false, listsCompleted);
}

// --- The selection

void QuestHubController::SetSelectedQuest(const std::optional<UniqueId>& id) {
  // Either id may name the selected quest. If the quest with id r1 and data id d1 is selected,
  // both r1 and d1 return here, without a new fade or event.
  if (id && (*id == _selectedQuest.Id || *id == _selectedQuest.DataId)) return;
  SetSelectedQuest(id && !id->IsEmpty() ? FindQuest(*id) : SelectedQuest());
}

// Falls back to the standard type if the repository has no data for the quest that was found.
int32_t QuestHubController::GetMissionType(const UniqueId& id) const {
  const meta::QuestDataPtr data = _questDataRepository->FindData(FindQuest(id).DataId);
  return data ? data->DisplayInfo.MissionType : kStandardMissionsTypeId;
}

// Searches active quests, then available ones and, outside a session, those whose reward is
// waiting; completed quests aren't searched. A hidden quest gives an empty result. An active quest
// is reported as in progress even if its objectives are done, since ShowSelectedQuest determines
// the exact state later.
QuestHubController::SelectedQuest QuestHubController::FindQuest(const UniqueId& id) const {
  const QuestInfo& quests = GetQuestInfo();
  if (const QuestPtr* quest = FindIn(quests.ActiveQuests, [&](const QuestPtr& q) { return IsQuest(*q, id); })) {
    if (IsHidden(*(*quest)->Data)) return {};
    return {(*quest)->Id, (*quest)->DataId(), QuestState::InProgress};
  }
  // An available quest has no id of its own yet, so the data id stands in for both.
  // HandleQuestInfoChanged relies on this equality to notice that the quest has been accepted.
  if (FindIn(quests.AvailableQuests, [&](const auto& data) { return data->Id == id && !IsHidden(*data); }))
    return {id, id, QuestState::Available};
  if (IsInSession()) return {};
  if (const auto* quest = FindIn(quests.ReadyToGiveRewardQuests, [&](const auto& q) { return IsQuest(q, id); }))
    return {quest->QuestId, quest->Data->Id, QuestState::ReadyToGiveReward};
  kLog.Warn("Didn't found quest with id {ID}", id);
  return {};
}

void QuestHubController::SetSelectedQuest(SelectedQuest quest) {
  // Assigned before SelectNextQuest, which can come back with the empty id. The other overload
  // then finds that id already selected and returns, which ends the recursion.
  _selectedQuest = quest;
  if (quest.IsNone() && View().QuestViewCount() == 0) SelectNextQuest();
  _eventManager->Publish(meta::QuestInfoSelectedEventArgs(quest.DataId));
  UpdateSelectedQuest(true);
}

void QuestHubController::HandleQuestSelected(const QuestPreviewView& preview) {
  // While a guideline is active it decides which elements may be clicked; a click on another
  // preview changes nothing.
  if (!_questGuidelineManager->IsCorrectGuidelineUiElementInteraction(&preview.Object(), true)) return;
  SetSelectedQuest({preview.QuestId, preview.QuestDataId, preview.GetQuestState()});
}

// Prefers a quest that can be accepted, then one with a waiting reward, then a running one. This
// order differs from that of the list, where available quests come after the active ones.
void QuestHubController::SelectNextQuest() {
  // A guideline leads the player to a certain element, so nothing is selected on the player's
  // behalf; only the hints are updated.
  if (HasAnyActiveGuideline()) return UpdateSelectQuestVisible();
  const QuestInfo& quests = GetQuestInfo();
  if (const auto* data = FindIn(quests.AvailableQuests, [this](const auto& d) { return QuestDataVisible(*d); }))
    return SetSelectedQuest({(*data)->Id, (*data)->Id, QuestState::Available});
  const auto* ready =
      FindIn(quests.ReadyToGiveRewardQuests, [this](const auto& q) { return QuestDataVisible(*q.Data); });
  if (ready && !IsInSession())
    return SetSelectedQuest({ready->QuestId, ready->Data->Id, QuestState::ReadyToGiveReward});
  // Passes over quests with an alert, because selecting them could end the alert before the player
  // has noticed it.
  const QuestPtr* quest = FindIn(
      quests.ActiveQuests, [this](const QuestPtr& q) { return QuestDataVisible(*q->Data) && !HasAlertFor(q->Id); });
  if (!quest) return SetSelectedQuest(UniqueId::Empty);
  View().SetVisibleSelectQuest(false);
  SetSelectedQuest({(*quest)->Id, (*quest)->DataId(), QuestState::InProgress});
}

// The two hints exclude each other: one asks the player to choose from the list, the other says
// that it is empty. With a selection both are hidden.
void QuestHubController::UpdateSelectQuestVisible() const {
  const bool hasQuests = View().QuestViewCount() > 0;
  View().SetVisibleSelectQuest(_selectedQuest.IsNone() && hasQuests);
  View().SetVisibleNoQuest(_selectedQuest.IsNone() && !hasQuests);
}

// Ends the alerts that the selection has made obsolete, marks the preview and then fills the
// details, either at once or through the fade.
void QuestHubController::UpdateSelectedQuest(bool animateFade) {
  DeactivateNewQuestAlert();
  View().SetSelected(_selectedQuest.Id);
  QuestFullController& details = View().GetQuestFullController();
  if (_selectedQuest.IsNone()) {
    UpdateSelectQuestVisible();
    details.SetVisible(false);
    return;
  }
  // Details that were hidden may still contain an earlier quest. They are made transparent before
  // the fade starts, even if the caller wanted no animation.
  if (!details.IsVisible()) {
    details.SetVisible(true);
    _fadeAnimation.ForceHide();
    animateFade = true;
  }
  if (animateFade) return _fadeAnimation.Play([this] { UpdateSelectedQuestView(); });
  _fadeAnimation.ForceShow();
  UpdateSelectedQuestView();
}

void QuestHubController::UpdateSelectedQuestView() {
  // The fade calls this through a callback, and by then the selection may have been cleared.
  if (_selectedQuest.IsNone() && _selectedQuest.DataId.IsEmpty()) return;
  UpdateSelectQuestVisible();
  ShowSelectedQuest(GetQuestInfo());
  UpdateGuidelines();
  UpdateViewState();
}

// Looks the quest up anew, because it may have moved to another list since it was selected, and
// stores the state that follows from the list. Available and completed quests are matched by data
// id, active ones and those with a waiting reward by their own id.
void QuestHubController::ShowSelectedQuest(const QuestInfo& quests) {
  // These names refer to the members of _selectedQuest and aren't copies, so selectedState has to
  // be read before State is assigned further down.
  const auto& [id, dataId, selectedState] = _selectedQuest;
  QuestFullController& details = View().GetQuestFullController();
  if (const auto* data = FindIn(quests.AvailableQuests, [&](const auto& d) { return d->Id == dataId; })) {
    _selectedQuest.State = QuestState::Available;
    return details.SetQuest(*data, QuestState::Available, (*data)->GetReward(meta::QuestCompletionType::Fully));
  }
  if (const QuestPtr* quest = FindIn(quests.ActiveQuests, [&](const QuestPtr& q) { return q->Id == id; })) {
    _selectedQuest.State = GetState(**quest);
    return details.SetQuest(*quest, _selectedQuest.State);
  }
  QuestState state = QuestState::ReadyToGiveReward;
  const auto* finished = FindIn(quests.ReadyToGiveRewardQuests, [&](const auto& q) { return q.QuestId == id; });
  if (!finished) {
    state = QuestState::Completed;
    finished = FindIn(quests.CompletedQuests, [&](const auto& q) { return q.Data->Id == dataId; });
  }
  if (!finished) {
    // The quest was completed just now: the list of completed quests comes a moment later.
    const meta::QuestDataPtr data = _questDataRepository->FindData(dataId);
    if (data && selectedState == QuestState::Completed)
      return details.SetQuest(data, state, data->GetReward(meta::QuestCompletionType::Fully));
    return kLog.Error("Couldn't find QuestData for {SelectedQuest}", _selectedQuest.ToLogText());
  }
  _selectedQuest.State = state;
  // With a saved state the quest is rebuilt, so the details can show its progress. Without one
  // only the design data is left, and the reward depends on how the quest was completed.
  if (finished->CompressedState)
    details.SetQuest(meta::QuestFactory::CreateQuestFrom(*finished->CompressedState, *_questDataRepository), state);
  else
    details.SetQuest(finished->Data, state, finished->Data->GetReward(finished->CompletionType));
}

// --- Changes of quests

void QuestHubController::HandleQuestInfoChanged() {
  InitializeQuests();
  const QuestInfo& quests = GetQuestInfo();
  const auto findActive = [&](auto isMeant) { return FindIn(quests.ActiveQuests, isMeant); };
  if (!_selectedQuest.IsNone() && _selectedQuest.Id == _selectedQuest.DataId)  // an available quest was selected
    if (const QuestPtr* quest = findActive([&](const QuestPtr& q) { return q->DataId() == _selectedQuest.DataId; }))
      SetSelectedQuest({(*quest)->Id, (*quest)->DataId(), QuestState::InProgress});

  const meta::QuestDataPtr data = _questDataRepository->FindData(_selectedQuest.DataId);
  // Other quests may stay selected after they leave the lists. Dynamic ones are replaced by
  // others, so a selection that is no longer listed has to go.
  if (!data || !data->DisplayInfo.IsDynamicQuest()) return;
  const bool isThere =
      findActive([&](const QuestPtr& q) { return q->Id == _selectedQuest.Id; }) ||
      FindIn(quests.ReadyToGiveRewardQuests, [&](const auto& q) { return q.QuestId == _selectedQuest.Id; }) ||
      FindIn(quests.CompletedQuests, [&](const auto& q) { return q.Data->Id == _selectedQuest.DataId; });
  if (!isThere) SetSelectedQuest(UniqueId::Empty);
}

void QuestHubController::HandleQuestCompleted(const meta::QuestCompletedEventArgs& eventArgs,
                                              battle::MailboxManager& mailboxManager) {
  const UniqueId& questDataId = eventArgs.QuestDataId;
  const QuestPreviewView* preview = View().GetQuestPreview(questDataId);
  // Without a preview the quest isn't in the current list, so neither the list nor the reward
  // window reacts.
  if (!preview) return;
  // Removed before the completed preview is added, or the quest would be listed twice.
  View().RemoveQuestPreview(*preview);
  const meta::QuestDataPtr data = _questDataRepository->FindData(questDataId);
  if (!data) return kLog.Error("Couldn't find QuestData for {QuestDataId}", questDataId);
  if (!TryAddQuestPreview(data->Id, *data, QuestState::Completed)) return;
  ++_maxVisibleCompletedQuestsCount;  // room for one more, so that no other quest disappears
  if (_selectedQuest.DataId == questDataId) {
    // The running quest is gone, and ShowSelectedQuest finds completed quests by data id, so that
    // id now serves as both.
    _selectedQuest = {questDataId, questDataId, QuestState::Completed};
    // Completed dynamic quests have no place in the list, so their details close as well.
    if (data->DisplayInfo.IsDynamicQuest()) SetSelectedQuest(UniqueId::Empty);
    UpdateSelectedQuest(false);
  }
  if (IsInSession()) return;

  _levelUpAndQuestCompletedController->InitializeFrom(
      {.Account = *_options.Account,
       .UpdateExperienceResults = eventArgs.UpdateExperienceResults,
       .Reward = &eventArgs.Reward,
       .Guidelines = _questGuidelineManager,
       .QuestDataId = questDataId,
       .CheckContinueForBusy =
           [&](const ButtonController& button) { AwaitRewards(button, questDataId, mailboxManager); },
       .ContinueCallback =
           [this](const UniqueId& id) {
             // Opens the letter with the reward before TakeAll, which takes what the claim window
             // holds. Closing the window instead only clears the selection and claims nothing.
             ClaimQuestReward<items::QuestCompleteRewardOrigin>(id);
             if (_options.ClaimAllController) _options.ClaimAllController->TakeAll();
             SetSelectedQuest(UniqueId::Empty);
           },
       .CloseCallback = [this] { SetSelectedQuest(UniqueId::Empty); }});
  _levelUpAndQuestCompletedController->SetVisible(true);
}

// Keeps the button busy until the letter with the quest's rewards has come.
void QuestHubController::AwaitRewards(const ButtonController& claimRewardsButton, const UniqueId& questDataId,
                                      battle::MailboxManager& mailboxManager) {
  using Origin = items::QuestCompleteRewardOrigin;
  const bool isHere = HasLetterToClaim<Origin>(mailboxManager, questDataId, _options.ClaimAllController);
  claimRewardsButton.SetOperationInProgress(!isHere);
  // Ends the wait for an earlier quest, so that its letter can't release a button that now belongs
  // to this one.
  _awaitedRewards.End();
  if (isHere) return;
  _awaitedRewards = mailboxManager.OnNewLetterReceived.Subscribe(
      [this, questDataId, button = engine::Ref(&claimRewardsButton)](const items::Letter& letter) {
        // Letters from other origins or for other quests leave the button busy and the
        // subscription running.
        if (!items::MailboxUtils::LetterHasRewardFromOrigin<Origin>(letter, questDataId)) return;
        // The button may have been destroyed while the letter was on its way, so the reference is
        // checked first.
        if (const ButtonController* waiting = button.Get()) waiting->SetOperationInProgress(false);
        // Ends the subscription from within its own handler, so nothing that was captured may be
        // used after this.
        _awaitedRewards.End();
      });
}

// --- Alerts

bool QuestHubController::HasAlertFor(const UniqueId& questId) const {
  return _alertNotificationManager->HasAlert<QuestNotification>(
      [&](const QuestNotification& alert) { return alert.QuestId == questId; });
}

// Narrower than HasAlertFor, which accepts an alert of any type.
bool QuestHubController::IsNew(const UniqueId& questId) const {
  return _alertNotificationManager->HasAlert<QuestNotification>([&](const QuestNotification& alert) {
    return alert.QuestId == questId && alert.Type == QuestNotificationType::NewQuest;
  });
}

bool QuestHubController::HasNotification() const {
  return HasNotification(kStandardMissionsTypeId);  // the other types have tabs of their own
}

// Takes the mission type from the quest data and not from the previews, so it also works for a
// type whose list isn't open. An alert without known data doesn't count.
bool QuestHubController::HasNotification(int32_t missionType) const {
  return _alertNotificationManager->HasAlert<QuestNotification>([&](const QuestNotification& alert) {
    const meta::QuestDataPtr data = _questDataRepository->FindData(alert.QuestDataId);
    return data && data->DisplayInfo.MissionType == missionType;
  });
}

void QuestHubController::OnAlertUpdate() {
  // Starts with no markers, so that a preview whose alert has ended loses its own. Alerts for
  // quests outside the current list have no preview and are skipped.
  View().DisableAlerts();
  for (const auto& alert : _alertNotificationManager->GetAllAlerts<QuestNotification>())
    if (QuestPreviewView* preview = View().GetQuestPreview(alert->QuestId)) preview->SetAlertVisible(true, alert->Type);
  UpdateGuidelines();
}

void QuestHubController::DeactivateNewQuestAlert() {
  if (_alertNotificationManager->DeactivateAlert<QuestNotification>(
          [this](const QuestNotification& alert) { return IsAlertObsolete(alert); }))
    OnAlertUpdate();
}

// Tells whether an alert has served its purpose, or can no longer be shown because its ids, its
// data or its place in the lists are missing.
bool QuestHubController::IsAlertObsolete(const QuestNotification& alert) const {
  if (alert.QuestId.IsEmpty() || alert.QuestDataId.IsEmpty()) return true;
  const meta::QuestDataPtr data = _questDataRepository->FindData(alert.QuestDataId);
  if (!data || IsHidden(*data)) return true;
  const QuestInfo& quests = GetQuestInfo();
  const auto isReady = [&](const ReadyToGiveRewardQuest& quest) { return quest.QuestId == alert.QuestId; };
  if (data->DisplayInfo.IsDynamicQuest()) {
    // Viewing a dynamic quest ends its alerts, except the one that says an item can be handed in:
    // that still needs an action. While it isn't selected, an alert lasts as long as the quest is
    // active or its reward is waiting.
    if (alert.QuestId == _selectedQuest.Id) return alert.Type != QuestNotificationType::CanGiveItem;
    return !FindIn(quests.ActiveQuests, [&](const QuestPtr& quest) { return quest->Id == alert.QuestId; }) &&
           !FindIn(quests.ReadyToGiveRewardQuests, isReady);
  }
  const auto isSelected = [this](const UniqueId& id) { return id == _selectedQuest.Id || id == _selectedQuest.DataId; };
  // Other quests keep their alerts until the player selects them, whichever of the two ids the
  // alert and the selection share.
  if (!isSelected(alert.QuestId) && !isSelected(alert.QuestDataId)) return false;
  switch (alert.Type) {
    case QuestNotificationType::NewQuest:
    case QuestNotificationType::ObjectiveCompleted:
    case QuestNotificationType::ObjectiveChanged:
      return true;
    case QuestNotificationType::Completed:
      // Seeing the quest isn't enough here: at home the alert stays while the reward can still be
      // taken, and in a session it always stays.
      return !IsInSession() && !FindIn(quests.ReadyToGiveRewardQuests, [&](const auto& quest) {
        return isReady(quest) || quest.Data->Id == alert.QuestDataId;
      });
    default:
      return false;
  }
}

// --- Guidelines

void QuestHubController::UpdateGuidelines() {
  if (!IsVisible()) return;
  _levelUpAndQuestCompletedController->UpdateGuideline();
  const bool hasGuideline = _questGuidelineManager->HasOrderGuidelineNotification(_selectedQuest.DataId);
  // Clears what this controller has set before the view sets it again, so that a guideline of the
  // previously selected quest doesn't remain.
  _questGuidelineManager->ClearActiveFollowingGuideline(*this);
  View().UpdateGuidelines(hasGuideline, *this);
  _questGuidelineManager->ClearUiElementsGuidelinesObsolete(_questGuidelineUiElements);
  if (hasGuideline && _selectedQuest.State != QuestState::InProgress)
    _questGuidelineManager->UpdateUiElementsGuidelinesObsolete(_questGuidelineUiElements, *this);
}

// --- Accepting, refreshing and rewards

engine::Task<> QuestHubController::HandleAcceptButtonClicked() {
  if (!_options.AcceptQuest) co_return;
  // A copy, since the selection can change while the task is running; the checks below must be
  // about the quest that was accepted.
  const UniqueId dataId = _selectedQuest.DataId;
  const engine::Task<> accepting = _options.AcceptQuest(dataId);
  co_await accepting;
  const auto& offered = GetQuestInfo().AvailableQuests;
  if (FindIn(offered, [&](const auto& data) { return data->Id == dataId; })) co_return;  // refused
  // The list goes on to the next quest that can be accepted. Without one it stays, also when this quest has an alert:
  // the player may already have the things that it asks for.
  const bool hasNext = FindIn(offered, [this](const auto& data) { return QuestDataVisible(*data); });
  // If d4 was accepted and d5 is still offered in this list, the selection is left empty and
  // SelectNextQuest goes to d5, because it looks at available quests first. Otherwise FindQuest
  // looks up d4 among the running quests, and SelectNextQuest only steps in if it isn't found.
  const SelectedQuest accepted = hasNext ? SelectedQuest() : FindQuest(dataId);
  accepted.IsNone() ? SelectNextQuest() : SetSelectedQuest(accepted);
}

// Leaves the selection alone. If the refresh replaces the quest, HandleQuestInfoChanged drops the
// selection.
engine::Task<> QuestHubController::HandleRefreshButtonClicked(int32_t priceIndex) {
  if (!_options.RefreshQuest) co_return;
  const engine::Task<> refresh = _options.RefreshQuest(_selectedQuest.Id, priceIndex);
  co_await refresh;
}

engine::Task<> QuestHubController::HandleTakeRewardsButtonClicked() {
  if (!_options.TakeQuestRewards) co_return;
  // Lives in the coroutine until the task has ended, so the id stays valid even if the selection
  // changes meanwhile.
  const UniqueId questId = _selectedQuest.Id;
  _alertNotificationManager->DeactivateAlert<QuestNotification>(questId);
  const engine::Task<> taking = _options.TakeQuestRewards(questId);
  co_await taking;
}

void QuestHubController::QuestItemsArrived(const UniqueId& questDataId) {
  ClaimQuestReward<items::QuestItemsOrigin>(questDataId);
}

// Opens the letter for this quest and origin in the claim window. The screen's own close button is
// hidden meanwhile, so the player leaves through the claim window; CloseClaimAll undoes both
// steps. Without a claim controller nothing happens.
template <class Origin>
void QuestHubController::ClaimQuestReward(const UniqueId& questDataId) {
  ClaimLetterItemsController* claim = _options.ClaimAllController;
  if (!claim) return;
  claim->TryOpenLetterWithRewards<Origin>(questDataId);
  claim->SetVisible(true);
  SetCloseButtonVisible(false);
  UpdateSelectedQuestView();
}

// Requires a claim controller in the options, as it is dereferenced without a check.
void QuestHubController::CloseClaimAll() const {
  _options.ClaimAllController->SetVisible(false);
  SetCloseButtonVisible(true);
}

void QuestHubController::SetCloseButtonVisible(bool visible) const {
  // The function is optional: a screen that has no close button of its own can leave it empty.
  if (_options.SetCloseButtonVisible) _options.SetCloseButtonVisible(visible);
}

}  // namespace ui
