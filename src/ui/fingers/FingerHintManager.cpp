/*
 * Decides which finger hints of the active quests are on the screen and passes them with their
 * anchors to the canvas. Events, reasons to hide and newly registered objects start an update
 * directly, while Tick starts one when the anchors or the modal canvas have changed. An update
 * collects the candidates anew, lets the canvas recheck the hints that are already active, and
 * then adds others. Nothing happens before InitializeFrom. The anchors of a tested hint travel in
 * one shared buffer, which has to be used before the next test.
 */
#include "ui/fingers/FingerHintManager.h"

#include <algorithm>
#include <utility>

#include "battle/client/loading/SceneManager.h"
#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "items/model/IItemsManager.h"
#include "meta/quests/Quest.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/session/SessionEvents.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("FingerHintManager");

FingerHintManager::FingerHintManager(const UiManager& uiManager, const battle::SceneManager& sceneManager,
                                     core::EventManager& eventManager, const items::IItemsManager& itemsManager)
    : _uiManager(uiManager),
      _sceneManager(sceneManager),
      _eventManager(eventManager),
      _itemsManager(itemsManager),
      _anchors(uiManager.Object().Find<FingerHintAnchorsManager>()),
      _fingerHintCanvas(uiManager.Object().FindBelow<FingerHintCanvasController>()) {
  if (!_fingerHintCanvas || !_anchors) {
    kLog.Error("Can't find required object of type {ObjectType}",
               _anchors ? "FingerHintCanvasController" : "FingerHintAnchorsManager");
    return;
  }
  // The handlers capture this, and the last argument is the key by which the destructor removes
  // them all at once.
  _eventManager.Subscribe<meta::QuestInfoChangedEventArgs>(
      [this](const auto& eventArgs) {
        _activeQuests = eventArgs.QuestInfo->ActiveQuests;
        UpdateFingerHint();
      },
      this);
  _eventManager.Subscribe<meta::QuestUpdatedEventArgs>([this](const auto&) { UpdateFingerHint(); }, this);
  _eventManager.Subscribe<meta::ReadyForBattleEventArgs>([this](const auto&) { UpdateFingerHint(); }, this);
  _eventManager.Subscribe<GamePreferencesViewVisibleChangedEventArgs>(
      [this](const auto& eventArgs) {
        // The address of the event's type serves as the reason. It is the same in both calls, so
        // closing the preferences takes back exactly what opening them added.
        eventArgs.IsVisible ? AddObjectForHideHints(&GamePreferencesViewVisibleChangedEventArgs::StaticType())
                            : RemoveObjectForHideHints(&GamePreferencesViewVisibleChangedEventArgs::StaticType());
      },
      this);
}

FingerHintManager::~FingerHintManager() {
  _eventManager.UnsubscribeByKey(this);
}

void FingerHintManager::InitializeFrom(const meta::QuestInfo& questInfo,
                                       const items::IAccountItemsProvider& itemsProvider) {
  InitializeFrom(questInfo.ActiveQuests, itemsProvider);
}

void FingerHintManager::InitializeFrom(std::vector<meta::QuestPtr> activeQuests,
                                       const items::IAccountItemsProvider& itemsProvider) {
  _activeQuests = std::move(activeQuests);
  _itemsProvider = &itemsProvider;
  // Has to be set before the update, which returns at once without it.
  _isInitialized = true;
  UpdateFingerHint();
}

void FingerHintManager::AddObjectForHideHints(const void* reason) {
  // Reasons form a set: one that is added twice counts once, and a single removal ends it.
  _objectsForHideHints.insert(reason);
  UpdateFingerHint();
}

void FingerHintManager::RemoveObjectForHideHints(const void* reason) {
  _objectsForHideHints.erase(reason);
  UpdateFingerHint();
}

void FingerHintManager::AddHideWhenShowingHints(engine::SceneObject& object) {
  _hideWhenShowingHints.push_back(&object);
  UpdateFingerHint();
}

void FingerHintManager::SkipDelays() const {
  if (_fingerHintCanvas) _fingerHintCanvas->SkipAllDelays();
}

const items::Item* FingerHintManager::FindItem(const core::UniqueId& itemId) const {
  return _itemsManager.Find(itemId);
}

void FingerHintManager::Tick() {
  // Changes during a loading transition aren't lost: they are cleared only after an update, so the
  // first tick after the transition still finds them.
  if (!_fingerHintCanvas || _sceneManager.IsLoadingTransitionActive()) return;
  const bool isModalCanvasVisible = _uiManager.IsModalCanvasVisible();
  if (!_anchors->HasChanges() && isModalCanvasVisible == _isModalCanvasVisible) return;
  _isModalCanvasVisible = isModalCanvasVisible;
  UpdateFingerHint();
  _anchors->ClearChanges();
}

void FingerHintManager::UpdateFingerHint() {
  if (!_isInitialized || !_fingerHintCanvas) return;
  UpdateFingerHintsCache();
  UpdateActiveFingerHint();
}

void FingerHintManager::UpdateFingerHintsCache() {
  _fingerHintsCache.clear();
  for (const meta::QuestPtr& quest : _activeQuests) {
    // There is no stage once the progress is completed; the loop's condition then ends it before
    // the first pass.
    const meta::AbstractQuestStage* stage = quest->GetCurrentProgress().GetCurrentStageIfNotCompleted();
    for (int32_t i = 0; stage && i < stage->GetObjectivesCount(); ++i) {
      const meta::QuestObjective* objective = stage->GetObjective(i);
      if (!objective || objective->IsCompleted()) continue;
      const auto& hints = objective->Data->FingerHints;
      // The order of quests, objectives and hints is kept, because the first suitable hint that
      // must be alone wins.
      _fingerHintsCache.insert(_fingerHintsCache.end(), hints.begin(), hints.end());
    }
  }
}

bool FingerHintManager::IsCandidate(const FingerHintPtr& hint) const {
  return std::ranges::find(_fingerHintsCache, hint) != _fingerHintsCache.end();
}

// Tells whether a hint can be shown now, and leaves its anchors in _fingerHintAnchorsCache.
bool FingerHintManager::CanDisplayFingerHint(const FingerHintPtr& hint) {
  _fingerHintAnchorsCache.clear();
  // A hint belongs either to the time when a modal canvas is visible or to the time when none is,
  // never to both.
  if (hint->Anchors.empty() || hint->DisplaySettings.ShowInPopupCanvas != _uiManager.IsModalCanvasVisible() ||
      _fingerHintCanvas->IsOver(hint))
    return false;
  for (const auto& anchor : hint->Anchors) {
    const FingerHintAnchorComponent* element = _anchors->TryGetVisibleFingerHintAnchor(*anchor, *this);
    // One anchor out of sight rules out the whole hint. The buffer may then hold part of the
    // anchors, for example the first of three, so it is valid only after a result of true.
    if (!element) return false;
    _fingerHintAnchorsCache.emplace_back(*anchor, *element);
  }
  // Anchors with the orders 2, 1 come out as 1, 2, which decides where a drag begins. Those of
  // equal order stay as the hint lists them.
  std::ranges::stable_sort(_fingerHintAnchorsCache, {}, &FingerHintAnchorInfo::AnchorOrder);
  return true;
}

void FingerHintManager::UpdateActiveFingerHint() {
  FingerHintCanvasController& canvas = *_fingerHintCanvas;
  const auto findAnchors = [this](const FingerHintPtr& hint) -> FingerHintCanvasController::Anchors {
    // An empty result tells the canvas that the hint has no anchors to be shown at now.
    if (IsForceHideAll() || !IsCandidate(hint) || !CanDisplayFingerHint(hint)) return {};
    return _fingerHintAnchorsCache;
  };
  canvas.UpdateAllActiveFingerHints(findAnchors);
  if (IsForceHideAll()) return;

  // The search stops at the first match, so the buffer still holds that hint's anchors when it is
  // shown below.
  const auto alone = std::ranges::find_if(_fingerHintsCache, [this](const FingerHintPtr& hint) {
    return !hint->DisplaySettings.ShowMultiFingerHint && CanDisplayFingerHint(hint);
  });
  if (alone != _fingerHintsCache.end()) {
    // A hint that is active already is left alone, so an update doesn't start it again.
    if (!canvas.IsFingerHintActive(*alone)) {
      canvas.HideAllActiveFingerHints();
      canvas.ShowFingerHint(*alone, _fingerHintAnchorsCache);
    }
  } else {
    // Of three candidates whose second must be alone, only the second appears if it can be shown;
    // else the first and third may appear together. Each test refills the buffer just before it is
    // used.
    for (const FingerHintPtr& hint : _fingerHintsCache)
      if (!canvas.IsFingerHintActive(hint) && CanDisplayFingerHint(hint))
        canvas.ShowFingerHint(hint, _fingerHintAnchorsCache);
  }
  for (const auto& object : _hideWhenShowingHints)
    if (object) object->SetActive(!canvas.HasActiveFingerHint());
}

}  // namespace ui
