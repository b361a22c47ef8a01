/*
 * Turns the open objectives of active quests into alerts and processors, and tells screens what
 * those alerts ask for. Quest events lead to RefreshGuidelines, which compares the new objectives
 * with the former ones and activates or deactivates the difference. The notification manager holds
 * the alerts; lookups, marks and checks read them through the cached list of Alerts(). Tick keeps
 * the list of markable elements up to date, and UpdateUiElementsGuidelines puts the marks on them.
 * Guidelines to follow are stored per owner, and the checks at the end use them to refuse other
 * actions. No guideline starts until one of the InitializeFrom functions has run.
 */
#include "ui/guidance/QuestGuidelineManager.h"

#include <algorithm>

#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "meta/notifications/IAlertNotificationManager.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "ui/guidance/QuestGuidelineProcessors.h"
#include "ui/screens/UiElements.h"

namespace ui {

using battle::IQuestUiElementGuidelineController;

// Shared by all managers. RegisterConfigVars has to run before an initialized manager refreshes,
// because RefreshGuidelines reads the variable without a null check.
static core::ConfigVar* _questsGuidelinesDisabled;

void QuestGuidelineManager::RegisterConfigVars(core::ConfigVarManager& vars) {
  vars.RegisterConfigVar(_questsGuidelinesDisabled,
                         {"offline.disable_quests_guidelines", "false", "Disabled quests guidelines"});
}

// --- Records

void QuestGuidelineElementsRefreshedEventArgs::Describe(
    engine::TypeBuilder<QuestGuidelineElementsRefreshedEventArgs>& t) {
  t.Base<core::GameEventArgs>();
}

void QuestUiElementGuideline::Describe(engine::TypeBuilder<QuestUiElementGuideline>& t) {
  t.Field("UiElementId", &QuestUiElementGuideline::UiElementId);
  t.Field("UiElement", &QuestUiElementGuideline::UiElement);
  t.Field("WithoutUiElement", &QuestUiElementGuideline::WithoutUiElement);
}

// Does nothing if the element is unset or gone, or if it has no guideline controller. The mark is
// shown without notification data, unlike the marks from UpdateMarks.
void QuestUiElementGuideline::SetGuidelineVisible(bool visible) const {
  const engine::SceneObject* element = UiElement.Get();
  auto* controller = element ? element->Find<IQuestUiElementGuidelineController>() : nullptr;
  if (controller) controller->SetGuidelineVisible(visible, nullptr);
}

// --- Guidelines of active quests

QuestGuidelineManager::QuestGuidelineManager(core::EventManager& eventManager,
                                             const UiElementsManager& uiElementsManager,
                                             const items::ItemsOperationContext& itemsOperationContext,
                                             meta::IAlertNotificationManager& notificationManager,
                                             const QuestGuidelineProcessorFactory& guidelineProcessorFactory)
    : _eventManager(eventManager),
      _uiElementsManager(uiElementsManager),
      _itemsOperationContext(itemsOperationContext),
      _notificationManager(notificationManager),
      _guidelineProcessorFactory(guidelineProcessorFactory) {
  Subscribe();
}

QuestGuidelineManager::~QuestGuidelineManager() {
  // Destroys the processors while the other members still exist. Left to the implicit destruction,
  // they would go after the elements and the cached alerts, which are declared later.
  _guidelineProcessors.Clear();
  _eventManager.UnsubscribeByKey(this);
  // Controllers got a pointer to this manager in UpdateGuidelineControllersCache and may outlive
  // it, so the pointer is taken back here. Controllers that are already gone are skipped.
  for (const Element& element : _elements)
    if (IQuestUiElementGuidelineController* controller = element.Controller.Get())
      controller->OnAddToGuidelineManager(nullptr);
}

// Subscribes before the screens do: they ask for guidelines during the same event.
void QuestGuidelineManager::Subscribe() {
  // The constructor and both InitializeFrom functions come through here, so the old subscriptions
  // go first and don't pile up. This also drops the quest subscription of an earlier
  // InitializeFrom, which is why those functions subscribe to quest events after this call, not
  // before it.
  _eventManager.UnsubscribeByKey(this);
  // Only sets a flag: several changes in a row cost one new fetch, at the next call of Alerts().
  _notificationManager.Subscribe([this] { _areAlertsOutdated = true; }, this, false);
}

void QuestGuidelineManager::InitializeFrom(const meta::QuestInfo& questInfo) {
  Subscribe();
  _eventManager.Subscribe<meta::QuestInfoChangedEventArgs>(
      [this](const auto& eventArgs) {
        // The event brings a new list of quests, so the stored one has to be replaced before the
        // refresh reads it.
        _activeQuests = eventArgs.QuestInfo->ActiveQuests;
        RefreshGuidelines();
      },
      this);
  _activeQuests = questInfo.ActiveQuests;
  // Has to be set before the refresh, which returns at once on an uninitialized manager.
  _isInitialized = true;
  RefreshGuidelines();
}

void QuestGuidelineManager::InitializeFrom(std::vector<meta::QuestPtr> activeQuests) {
  Subscribe();
  // The event only causes another look at the quests passed in here, whose progress is read
  // through the shared pointers. The list itself stays the same until the next InitializeFrom.
  _eventManager.Subscribe<meta::QuestUpdatedEventArgs>([this](const auto&) { RefreshGuidelines(); }, this);
  _activeQuests = std::move(activeQuests);
  _isInitialized = true;
  RefreshGuidelines();
}

void QuestGuidelineManager::Tick() {
  // The cache is rebuilt before the event goes out, so handlers that look up a controller already
  // find the new elements.
  if (UpdateGuidelineControllersCache()) _eventManager.Publish(QuestGuidelineElementsRefreshedEventArgs());
  for (const auto& [guideline, processor] : _guidelineProcessors) processor->Tick();
}

// Takes at most one objective per quest. If objective 0 of the current stage is completed and 1
// and 2 are open, the result has one entry for the quest, with ObjectiveIndex 1. A quest without
// an uncompleted current stage adds nothing.
std::vector<QuestGuidelineManager::QuestObjectiveGuidelineInfo> QuestGuidelineManager::CollectObjectives() const {
  std::vector<QuestObjectiveGuidelineInfo> objectives;
  for (const meta::QuestPtr& quest : _activeQuests) {
    const meta::AbstractQuestStage* stage = quest->GetCurrentProgress().GetCurrentStageIfNotCompleted();
    for (int32_t i = 0; stage && i < stage->GetObjectivesCount(); ++i) {
      const meta::QuestObjective* objective = stage->GetObjective(i);
      if (!objective || objective->IsCompleted()) continue;
      // The second part is a shared pointer that owns the objective's data but points to the
      // guideline list inside it. So an entry keeps its guidelines alive even after the quest has
      // been dropped, and Deactivate can still walk them.
      objectives.push_back({{.QuestDataId = quest->DataId(),
                             .QuestId = quest->Id,
                             .StageIndex = stage->Index(),
                             .ObjectiveIndex = i,
                             .IsFollowGuidelineRequired = objective->Data->FollowGuidelineRequired},
                            {objective->Data, &objective->Data->Guidelines}});
      // Later open objectives of the stage have to wait until this one is completed.
      break;
    }
  }
  return objectives;
}

void QuestGuidelineManager::RefreshGuidelines() {
  // With the switch on, the refresh ends before it touches anything: guidelines that are already
  // active stay as they are.
  if (!_isInitialized || _questsGuidelinesDisabled->BoolValue()) return;
  // Swaps in the new objectives and keeps the old ones for the comparison. With former objectives
  // A0 and B1 and new ones A1 and B1, A1 is activated, A0 is deactivated, and B1 keeps its alerts
  // and its processor's state.
  const std::vector<QuestObjectiveGuidelineInfo> former = std::exchange(_objectives, CollectObjectives());
  for (const QuestObjectiveGuidelineInfo& objective : _objectives)
    if (std::ranges::find(former, objective) == former.end()) Activate(objective);
  for (const QuestObjectiveGuidelineInfo& objective : former)
    if (std::ranges::find(_objectives, objective) == _objectives.end()) Deactivate(objective);

  // Forgets guidelines to follow whose owner is gone, or whose objective is no longer open.
  // Otherwise a finished objective would go on blocking the player. If no objective is left, all
  // entries go.
  _activeFollowingGuideline.EraseIf([&](const auto& entry) {
    const auto& [owner, following] = entry;
    return !owner || std::ranges::none_of(_objectives, [&](const QuestObjectiveGuidelineInfo& objective) {
      return !objective.Guidelines->empty() &&
             objective.GuidelineInfo.DeepEquals(following.NotificationData->QuestGuidelineInfo);
    });
  });
}

void QuestGuidelineManager::Activate(const QuestObjectiveGuidelineInfo& objective) {
  // Set here too, so that the next lookup fetches the alerts again without depending on when the
  // notification manager calls back.
  _areAlertsOutdated = true;
  for (const auto& guideline : *objective.Guidelines) {
    _notificationManager.ActivateAlert(guideline->CreateNotificationData(objective.GuidelineInfo));
    // Processors are keyed by the address of the guideline, and a guideline has at most one. An
    // existing processor is kept rather than restarted.
    if (_guidelineProcessors.Has(guideline.get())) continue;
    // The factory may return null for a guideline. Nothing is stored then, which lets Tick call
    // the stored processors without a check.
    if (auto processor = _guidelineProcessorFactory.Create(guideline, objective.GuidelineInfo))
      _guidelineProcessors.Add(guideline.get(), std::move(processor));
  }
}

void QuestGuidelineManager::Deactivate(const QuestObjectiveGuidelineInfo& objective) {
  _areAlertsOutdated = true;
  for (const auto& guideline : *objective.Guidelines) {
    // Activate keeps no handle to its alerts, so the alert to remove is described by data created
    // from the same guideline and the same objective info.
    _notificationManager.DeactivateAlert(guideline->CreateNotificationData(objective.GuidelineInfo));
    _guidelineProcessors.Erase(guideline.get());
  }
}

// --- Finding guidelines

const std::vector<QuestGuidelineManager::Ptr<QuestGuidelineManager::Notification>>& QuestGuidelineManager::Alerts()
    const {
  // Resets the flag and fetches the list only if something has changed. The result is a reference
  // to the cache, so a later call can replace the contents under a caller that is still looping
  // over it.
  if (std::exchange(_areAlertsOutdated, false))
    _alerts = _notificationManager.GetAllAlertsWithInterface<Notification>();
  return _alerts;
}

template <class T, class Condition>
QuestGuidelineManager::Ptr<T> QuestGuidelineManager::FindAlert(const Condition& condition) const {
  for (const Ptr<Notification>& alert : Alerts()) {
    // The type has to match exactly: an alert of a class derived from T doesn't count. That also
    // makes the static cast below valid.
    if (&alert->GetType() != &T::StaticType()) continue;
    auto found = std::static_pointer_cast<const T>(alert);
    if (condition(*found)) return found;
  }
  return nullptr;
}

QuestGuidelineManager::Ptr<meta::QuestUiElementGuidelineNotificationData>
QuestGuidelineManager::GetUiElementGuidelineNotification(std::optional<int32_t> uiElementId) const {
  return FindAlert<meta::QuestUiElementGuidelineNotificationData>(
      [&](const auto& alert) { return !uiElementId || alert.UiElementId == *uiElementId; });
}

bool QuestGuidelineManager::HasUiElementsGuidelines(int32_t uiElementId, bool* isFollowGuidelineRequired) const {
  const auto alert = GetUiElementGuidelineNotification(uiElementId);
  // Written in both cases: without an alert the flag becomes false, so the caller doesn't have to
  // preset it.
  if (isFollowGuidelineRequired)
    *isFollowGuidelineRequired = alert && alert->QuestGuidelineInfo.IsFollowGuidelineRequired;
  return alert != nullptr;
}

QuestGuidelineManager::Ptr<meta::QuestOrderGuidelineNotificationData>
QuestGuidelineManager::GetOrderGuidelineNotification(const core::UniqueId& questDataId) const {
  return FindAlert<meta::QuestOrderGuidelineNotificationData>(
      [&](const auto& alert) { return alert.QuestDataId == questDataId; });
}

QuestGuidelineManager::Ptr<meta::QuestRewardGuidelineNotificationData>
QuestGuidelineManager::GetRewardGuidelineNotification(const core::UniqueId& questDataId) const {
  return FindAlert<meta::QuestRewardGuidelineNotificationData>(
      [&](const auto& alert) { return alert.QuestDataId == questDataId; });
}

QuestGuidelineManager::Ptr<meta::QuestShelterModuleGuidelineNotificationData>
QuestGuidelineManager::GetShelterModuleGuidelineNotification(
    const std::optional<core::UniqueId>& moduleFoundationId) const {
  return FindAlert<meta::QuestShelterModuleGuidelineNotificationData>(
      [&](const auto& alert) { return !moduleFoundationId || alert.ShelterModuleFoundationId == *moduleFoundationId; });
}

QuestGuidelineManager::Ptr<meta::QuestGlobalMapMissionGuidelineNotificationData>
QuestGuidelineManager::GetGlobalMapMissionGuidelineNotification(int32_t mapId) const {
  return FindAlert<meta::QuestGlobalMapMissionGuidelineNotificationData>(
      [&](const auto& alert) { return alert.MapId == mapId; });
}

QuestGuidelineManager::Ptr<meta::QuestInteractionGuidelineNotificationData>
QuestGuidelineManager::GetInteractionGuidelineNotification(items::InteractiveActionType action) const {
  return FindAlert<meta::QuestInteractionGuidelineNotificationData>([&](const auto& alert) {
    // Matches in two opposite cases, so a result alone doesn't say whether the action is wanted.
    // The caller has to compare RequiredAction with the action to tell them apart.
    return alert.RequiredAction == action || std::ranges::count(alert.DisabledActions, action) > 0;
  });
}

QuestGuidelineManager::Ptr<meta::QuestItemsGuidelineNotificationData>
QuestGuidelineManager::GetItemGuidelineNotification(const items::Item* item) const {
  // A null item skips the filter, so the first alert about items is found whatever it asks for.
  // IsCorrectGuidelineItemInteraction uses this to choose its message.
  return FindAlert<meta::QuestItemsGuidelineNotificationData>(
      [&](const auto& alert) { return !item || IsNullOrCompatible(alert.ItemsFilter, *item); });
}

// --- Marking elements

bool QuestGuidelineManager::UpdateGuidelineControllersCache() {
  // Most of the work is skipped while the version is the same, which makes it cheap to call this
  // every frame and again before marking.
  if (!_uiElementsManager.HasChanged(_lastUiManagerVersion)) return false;
  _lastUiManagerVersion = _uiElementsManager.CurrentVersion();
  // Detaches all former controllers first; those that are still visible are attached again below.
  // Former elements without marks need no more work and are dropped from the local list.
  std::vector<Element> marked = std::exchange(_elements, {});
  for (const Element& element : marked)
    if (auto* controller = element.Controller.Get()) controller->OnAddToGuidelineManager(nullptr);
  std::erase_if(marked, [](const Element& element) { return element.Shown.empty(); });

  for (const UiElementComponent* seen : _uiElementsManager.VisibleElements()) {
    auto* controller = seen->Object().Find<IQuestUiElementGuidelineController>();
    if (!controller) continue;
    controller->OnAddToGuidelineManager(this);
    Element& element = _elements.emplace_back(Element{.Id = seen->Id(), .Controller = controller});
    // Compares controllers, not ids, because the marks belong to the controller. Its list of marks
    // moves to the new entry and leaves the former one empty, which tells the loop below that the
    // element is still there.
    const auto former = std::ranges::find(marked, element.Controller, &Element::Controller);
    if (former != marked.end()) element.Shown = std::exchange(former->Shown, {});
  }
  // Entries that still have marks belong to elements that are no longer visible. If A and B were
  // marked and now A and D are visible, A has passed on its marks, B loses them here, and D starts
  // with none.
  for (const Element& element : marked) {
    auto* controller = element.Shown.empty() ? nullptr : element.Controller.Get();
    if (controller) controller->SetGuidelineVisible(false, nullptr);
  }
  return true;
}

// Searches the cached list, so an element that has appeared since the last update isn't found yet.
// If several elements share the id, the first one counts. The result is also null if the
// controller is gone.
IQuestUiElementGuidelineController* QuestGuidelineManager::FindUiElementGuidelineController(int32_t uiElementId) const {
  const auto element = std::ranges::find(_elements, uiElementId, &Element::Id);
  return element == _elements.end() ? nullptr : element->Controller.Get();
}

// Accepts null. Being in the list of elements isn't enough: the object must also be active in the
// hierarchy right now.
static bool IsSeen(IQuestUiElementGuidelineController* controller) {
  const engine::SceneObject* object = controller ? controller->GetElementObject() : nullptr;
  return object && object->IsActiveInHierarchy();
}

// Alerts that don't point to an element give no id, and an empty optional never equals the id of
// an element.
static std::optional<int32_t> GetUiElementId(const meta::AbstractQuestGuidelineNotificationData& alert) {
  const auto* provider = engine::As<meta::IGuidelineUiElementIdProvider>(&alert);
  return provider ? std::optional(provider->GetUiElementId()) : std::nullopt;
}

bool QuestGuidelineManager::UpdateUiElementsGuidelines(Owner owner, bool hasActiveGuideline) {
  // Picks up elements that have appeared since the last Tick, for example those of a screen that
  // has just opened and calls this.
  UpdateGuidelineControllersCache();
  for (Element& element : _elements) UpdateMarks(element);
  bool isFollowing = false;
  // Marks are updated in any case; this loop only looks for a guideline to follow. It doesn't stop
  // at the first hit, but SetActiveFollowingGuideline keeps the first one that has an element, so
  // later hits change nothing.
  for (const Ptr<Notification>& alert : Alerts()) {
    if (hasActiveGuideline || !alert->QuestGuidelineInfo.IsFollowGuidelineRequired) continue;
    const std::optional<int32_t> id = GetUiElementId(*alert);
    auto* controller = id ? FindUiElementGuidelineController(*id) : nullptr;
    if (!IsSeen(controller)) continue;
    // The object to touch can differ from the object of the element. Without one, the alert can't
    // be followed here.
    engine::SceneObject* target = controller->GetElementObjectWithActiveGuidelineForFollowGuidelineSupport();
    if (!target) continue;
    SetActiveFollowingGuideline(alert, target, owner);
    isFollowing = true;
  }
  return isFollowing;
}

// Shows the marks of an element. Leaves unchanged marks alone, since showing them again restarts their animations.
void QuestGuidelineManager::UpdateMarks(Element& element) const {
  IQuestUiElementGuidelineController* controller = element.Controller.Get();
  if (!controller) return;
  const bool isSeen = IsSeen(controller);
  // An element that isn't seen matches no alert, so its marks are removed by the same path as
  // those of an ended guideline.
  const auto isMarkedBy = [&](const Ptr<Notification>& alert) {
    return isSeen && GetUiElementId(*alert) == element.Id;
  };
  // True on the first pass after the element list was rebuilt. Marks carried over from the former
  // entry are then shown again even if they are the same.
  const bool mayHaveLostMarks = std::exchange(element.MayHaveLostMarks, false);
  size_t same = 0;
  bool isChanged = false;
  for (const Ptr<Notification>& alert : Alerts()) {
    if (!isMarkedBy(alert)) continue;
    // Compares the wanted alerts with the shown ones in order, without building a list. With a and
    // b shown, wanting a and c differs at index 1, and wanting a, b and c differs when `same`
    // reaches 2, the size. The size is tested first, so the index never runs past the end.
    isChanged = isChanged || same == element.Shown.size() || element.Shown[same] != alert;
    ++same;
  }
  // Catches marks that are no longer wanted: with a and b shown and only a wanted, `same` ends at
  // 1, which is less than 2.
  isChanged = isChanged || same < element.Shown.size();
  if (!isChanged && !mayHaveLostMarks) return;
  if (isChanged) {
    // One call without data takes away the old marks; the wanted ones are then shown one by one
    // below.
    if (!element.Shown.empty()) controller->SetGuidelineVisible(false, nullptr);
    element.Shown.clear();
    std::ranges::copy_if(Alerts(), std::back_inserter(element.Shown), isMarkedBy);
  }
  for (const Ptr<Notification>& alert : element.Shown) controller->SetGuidelineVisible(true, alert.get());
}

bool QuestGuidelineManager::FollowEquipSlotGuideline(items::EquipmentSlotType slotType, engine::SceneObject& element,
                                                     Owner owner) {
  return Follow(FindAlert<meta::QuestEquipmentSlotGuidelineNotificationData>(
                    [&](const auto& alert) { return alert.EquipmentSlotType == slotType; }),
                element, owner);
}

bool QuestGuidelineManager::FollowItemGuideline(const items::Item& item, engine::SceneObject& element, Owner owner) {
  return Follow(GetItemGuidelineNotification(&item), element, owner);
}

bool QuestGuidelineManager::Follow(const Ptr<Notification>& notificationData, engine::SceneObject& element,
                                   Owner owner) {
  // An optional guideline isn't stored, so it never blocks the player, but the result is still
  // true and the view gets its mark.
  if (notificationData && notificationData->QuestGuidelineInfo.IsFollowGuidelineRequired)
    SetActiveFollowingGuideline(notificationData, &element, owner);
  return notificationData != nullptr;
}

void QuestGuidelineManager::UpdateUiElementsGuidelinesObsolete(std::span<const QuestUiElementGuideline> elements,
                                                               Owner owner) {
  // Only adds marks. Marks of guidelines that have ended stay until the screen calls
  // ClearUiElementsGuidelinesObsolete.
  for (const QuestUiElementGuideline& element : elements) {
    engine::SceneObject* object = element.UiElement.Get();
    if (!object || !object->IsActiveInHierarchy()) continue;
    const auto alert = GetUiElementGuidelineNotification(element.UiElementId);
    if (!alert) continue;
    element.SetGuidelineVisible(true);
    Follow(alert, *object, owner);
  }
}

void QuestGuidelineManager::ClearUiElementsGuidelinesObsolete(std::span<const QuestUiElementGuideline> elements) {
  for (const QuestUiElementGuideline& element : elements) element.SetGuidelineVisible(false);
}

// --- Guidelines that the player has to follow

void QuestGuidelineManager::SetActiveFollowingGuideline(Ptr<Notification> notificationData,
                                                        engine::SceneObject* element, Owner owner) {
  // Creates an empty entry for a new owner, which the next check recognizes by its missing data.
  // The data passed in must not be null, since the checks below dereference what is stored.
  ActiveGuidelineInfo& following = _activeFollowingGuideline[engine::AnyRef(&owner)];
  // A guideline with an element stays. One without an element, or whose element has been
  // destroyed, gives way only to one that has an element: if both lack one, the first stays.
  if (following.NotificationData && (following.ElementObject || !element)) return;
  following = {element, std::move(notificationData)};
}

void QuestGuidelineManager::ClearActiveFollowingGuideline(Owner owner) {
  // Until this is called, a stored guideline with a living element can't be replaced by another
  // one, so owners clear before they look for guidelines again.
  _activeFollowingGuideline.Erase(engine::AnyRef(&owner));
}

QuestGuidelineManager::Ptr<QuestGuidelineManager::Notification> QuestGuidelineManager::FindActiveFollowingGuideline(
    Owner owner) const {
  const ActiveGuidelineInfo* following = _activeFollowingGuideline.Find(engine::AnyRef(&owner));
  return following ? following->NotificationData : nullptr;
}

const QuestGuidelineManager::ActiveGuidelineInfo* QuestGuidelineManager::FindFollowingGuideline(
    bool onlyActiveInHierarchy) const {
  // Entries of destroyed owners can remain until the next refresh, so they are skipped here. The
  // result points into the map and is valid only until an entry is added or removed.
  for (const auto& [owner, following] : _activeFollowingGuideline) {
    const engine::SceneObject* element = owner ? following.ElementObject.Get() : nullptr;
    if (element && (!onlyActiveInHierarchy || element->IsActiveInHierarchy())) return &following;
  }
  return nullptr;
}

bool QuestGuidelineManager::HasAnyActiveFollowingGuideline(bool showFollowGuidelineMessage, ActiveGuidelineInfo* found,
                                                           bool onlyActiveInHierarchy) {
  const ActiveGuidelineInfo* following = FindFollowingGuideline(onlyActiveInHierarchy);
  if (!following) return false;
  // Copied before the message is published, and also for an optional guideline, where the function
  // returns false. If there is no guideline at all, `found` is left unchanged.
  if (found) *found = *following;
  return IsRequired(*following->NotificationData, showFollowGuidelineMessage);
}

void QuestGuidelineManager::ShowFollowGuidelineMessage(const Notification* notificationData) {
  if (!notificationData) return;
  meta::ShowGuidelineFollowMessageEventArgs message;
  message.QuestDataId = notificationData->QuestGuidelineInfo.QuestDataId;
  message.OverrideMessage = notificationData->OverrideMessage;
  message.LocalizedMessage = notificationData->LocalizedMessage;
  _eventManager.Publish(std::move(message));
}

// --- Checks of what the player does

bool QuestGuidelineManager::IsRequired(const Notification& notificationData, bool showFollowGuidelineMessage) {
  if (!notificationData.QuestGuidelineInfo.IsFollowGuidelineRequired) return false;
  // Publishing is a side effect of the question. The checks therefore ask it last, behind the
  // conditions that allow the action, so that the player sees a message only when something is
  // refused.
  if (showFollowGuidelineMessage) ShowFollowGuidelineMessage(&notificationData);
  return true;
}

bool QuestGuidelineManager::IsFollowingGuidelineRequired(Owner owner) {
  // Holds a share of the data, which keeps it alive while the message goes out, even if a handler
  // clears the owner's guideline.
  const Ptr<Notification> following = FindActiveFollowingGuideline(owner);
  return following && IsRequired(*following, true);
}

bool QuestGuidelineManager::IsCorrectGuidelineUiElementInteraction(const engine::SceneObject* touched,
                                                                   bool showFollowGuidelineMessage) {
  const ActiveGuidelineInfo* following = FindFollowingGuideline(true);
  // Allowed if there is nothing to follow, if the right element was touched, or if the guideline
  // is optional. The stored element isn't null here, so a null `touched` never counts as the right
  // one.
  return !following || following->ElementObject.Get() == touched ||
         !IsRequired(*following->NotificationData, showFollowGuidelineMessage);
}

bool QuestGuidelineManager::IsCorrectGuidelineItemInteraction(const items::Item& item,
                                                              bool showFollowGuidelineMessage) {
  const ActiveGuidelineInfo* following = FindFollowingGuideline(true);
  // An item that fits any alert about items is allowed, even if the guideline being followed is
  // about something else.
  if (!following || GetItemGuidelineNotification(&item)) return true;
  // The item is wrong at this point. If some alert is about items, its message tells the player
  // more than that of the followed guideline, so it is shown instead, and the item is refused.
  const auto aboutItems = GetItemGuidelineNotification(nullptr);
  if (!aboutItems) return !IsRequired(*following->NotificationData, showFollowGuidelineMessage);
  if (showFollowGuidelineMessage) ShowFollowGuidelineMessage(aboutItems.get());
  return false;
}

bool QuestGuidelineManager::IsCorrectGuidelineItemOperation(const core::AbstractOperation& operation,
                                                            bool showFollowGuidelineMessage) {
  if (!FindFollowingGuideline(true)) return true;
  // The first alert that can judge operations decides alone; later ones aren't asked. The followed
  // guideline only switches the check on, and the deciding alert can be a different one. If no
  // alert can judge, the operation is allowed.
  for (const Ptr<Notification>& alert : Alerts())
    if (const auto* checker = engine::As<meta::IQuestGuidelineOperationChecker>(alert.get()))
      return checker->IsCompatibleOperation(_itemsOperationContext, operation) ||
             !IsRequired(*alert, showFollowGuidelineMessage);
  return true;
}

bool QuestGuidelineManager::IsCorrectGuidelineDeployToMissionInteraction(int32_t mapId,
                                                                         bool showFollowGuidelineMessage) {
  // The map is tested first, so deploying to the mission that a guideline asks for neither fails
  // nor shows a message.
  return HasGlobalMapMissionGuidelineNotification(mapId) || !HasAnyActiveFollowingGuideline(showFollowGuidelineMessage);
}

bool QuestGuidelineManager::CanShowItemInformationView() {
  // Unlike the checks above, this also counts a guideline whose element is currently hidden, as
  // long as the element exists. A refusal shows the message.
  return !HasAnyActiveFollowingGuideline(true, nullptr, false);
}

}  // namespace ui
