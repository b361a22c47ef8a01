/*
 * Applies requested looks and visibility to numbered elements. Elements register with the
 * UiElementsStateManager above them and report when they are enabled or disabled; it keeps their
 * entries, requests for elements still to come, and a list of the visible ones. UiElementsManager
 * passes events on to it, and in each Tick ends the states of popups before it applies the held
 * ones again. Applying a state can add elements and so move the entries in memory, which is why
 * entries are copied before use and loops go by index.
 */
#include "ui/screens/UiElements.h"

#include <algorithm>

#include "core/events/EventManager.h"
#include "engine/log/Log.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "ui/controllers/UiStyleConfigType.h"
#include "ui/screens/UiEvents.h"
#include "ui/screens/UiManager.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("UiElementsManager");

// --- UiElementComponent

void UiElementComponent::Describe(engine::TypeBuilder<UiElementComponent>& t) {
  t.Base<engine::Component>();
  t.Field("_view", &UiElementComponent::_view);
  t.Field("_id", &UiElementComponent::_id);
  t.Field("_uiStyleGroupConfig", &UiElementComponent::_uiStyleGroupConfig);
  t.Field("_editMode", &UiElementComponent::_editMode);
}

void UiElementComponent::SetState(State state) const {
  if (state == State::Default) {
    _uiStyleGroupConfig.ClearOverride();
  } else {
    _uiStyleGroupConfig.SetValue(state);
  }
}

void UiElementComponent::OnCreate() {
  // Searched for only once. If it stays empty, the other callbacks do nothing.
  if (!_editMode) _stateManager = Object().FindAbove<UiElementsStateManager>();
  if (_stateManager) _stateManager->Add(*this);
}
void UiElementComponent::OnEnable() {
  if (_stateManager) _stateManager->ChangeVisibility(*this, true);
}
void UiElementComponent::OnDisable() {
  if (_stateManager) _stateManager->ChangeVisibility(*this, false);
}
void UiElementComponent::OnDestroy() {
  if (_stateManager) _stateManager->Remove(*this);
}

// --- UiElementsStateManager

void UiElementsStateManager::Describe(engine::TypeBuilder<UiElementsStateManager>& t) {
  t.Base<engine::Component>();
}

std::vector<UiElementsStateManager::UiElementStateCache>::iterator UiElementsStateManager::Find(
    const UiElementComponent& element) {
  // Compares addresses and not numbers, because several elements can have the same number.
  return std::ranges::find(_caches, &element, &UiElementStateCache::Element);
}

void UiElementsStateManager::Add(UiElementComponent& element) {
  // Only an entry that ChangeState made in advance is filled. For example, a request for 12 leaves
  // an entry without an element, and the first element 12 takes it over with its state. A second
  // element 12 finds no such entry and gets its own, without a request.
  const auto pending =
      std::ranges::find_if(_caches, [&](const auto& cache) { return !cache.Element && cache.Id == element.Id(); });
  ++_version;
  if (pending == _caches.end()) {
    _caches.push_back({.Id = element.Id(), .Element = &element});
    return;
  }
  pending->Element = &element;
  UiElementStateCache(*pending).ApplyState();  // a copy: showing or hiding the element can add others
}

void UiElementsStateManager::Remove(const UiElementComponent& element) {
  const auto cache = Find(element);
  if (cache == _caches.end()) return;
  // The request goes with the entry: an element created later doesn't inherit it. The pointer must
  // leave both lists, since the element is about to be destroyed.
  _caches.erase(cache);
  std::erase(_visibleElements, &element);
  ++_version;
}

void UiElementsStateManager::ChangeVisibility(UiElementComponent& element, bool visible) {
  if (Find(element) == _caches.end())
    return kLog.Error("Cant change visibility for unknown element (ElementId={Id})", element.Id());
  // The list holds at most one element for each number. If A and B share a number and A is shown,
  // then B, B takes A's place. Hiding A afterwards only logs a warning, while hiding B empties the
  // place.
  const auto known = std::ranges::find(_visibleElements, element.Id(), &UiElementComponent::Id);
  const bool isKnown = known != _visibleElements.end();
  // Nothing changes if this element is already the visible one, or if it is to be hidden and its
  // number isn't in the list. The version then stays the same.
  if (isKnown ? visible && *known == &element : !visible) return;
  if (!isKnown) {
    _visibleElements.push_back(&element);
  } else if (visible) {
    kLog.Warn("Replacing visible element with another one (ElementId={Id}; ElementName={Name})", element.Id(),
              element.Object().Name());
    *known = &element;
  } else if (*known == &element) {
    _visibleElements.erase(known);
  } else {
    return kLog.Warn("Trying to remove visible element but it already was replaced with another one (ElementId={Id})",
                     element.Id());
  }
  ++_version;
}

void UiElementsStateManager::Clear() {
  _caches.clear();
  _visibleElements.clear();
  _version = 1;
}

UiElementComponent* UiElementsStateManager::FindVisible(int32_t id) const {
  const auto element = std::ranges::find(_visibleElements, id, &UiElementComponent::Id);
  return element == _visibleElements.end() ? nullptr : *element;
}

// --- Requested states

void UiElementsStateManager::UiElementStateCache::ApplyState() const {
  // A request for an element that doesn't exist yet is only stored; Add applies it later.
  if (!Element) return;
  const UiElementComponent& element = *Element;
  if (OverrideElementState) element.SetState(State);
  BaseView* view = element.View();
  // Held states come through here in each Tick, so the view is only called if its visibility
  // differs.
  if (OverrideElementVisible && view && view->IsVisible() != IsVisibleAllowed) view->SetVisible(IsVisibleAllowed);
}

void UiElementsStateManager::UiElementStateCache::ApplyDefaultState() {
  State = UiElementComponent::State::Default;
  // The visibility before the request isn't stored, so the end of a state is its opposite: an
  // element that was hidden (false) is shown (true). The override flags stay, so a part that the
  // request didn't touch isn't touched now either.
  IsVisibleAllowed = !IsVisibleAllowed;
  UiElementStateCache(*this).ApplyState();
}

void UiElementsStateManager::ChangeState(int32_t id, const meta::ChangeUiElementStateEventArgs& eventArgs) {
  // A new request overwrites the former one for the same number instead of adding to it.
  auto cache = std::ranges::find(_caches, id, &UiElementStateCache::Id);
  if (cache == _caches.end()) cache = _caches.insert(cache, {.Id = id});
  cache->OverrideElementVisible = eventArgs.OverrideElementVisible;
  cache->IsVisibleAllowed = eventArgs.ElementVisible;
  cache->OverrideElementState = eventArgs.OverrideElementState;
  cache->State = eventArgs.ElementState;
  // A state for popups is held too, until EndStatesOfPopups clears both flags.
  cache->IsHeld = eventArgs.HoldStateRequired || eventArgs.ActiveDuringPopups;
  cache->ActiveDuringPopups = eventArgs.ActiveDuringPopups;
  cache->DelayAfterLastPopupClosed = eventArgs.DelayAfterLastPopupClosed;
  UiElementStateCache(*cache).ApplyState();
}

void UiElementsStateManager::ApplyHeldStates() {
  // States that aren't held are applied once, and the screen may change them afterwards.
  for (size_t i = 0; i < _caches.size(); ++i)  // by index: showing an element can add others
    if (_caches[i].IsHeld) UiElementStateCache(_caches[i]).ApplyState();
}

bool UiElementsStateManager::EndStatesOfPopups(double secondsSinceLastPopup) {
  bool isWaiting = false;
  for (size_t i = 0; i < _caches.size(); ++i) {
    UiElementStateCache& cache = _caches[i];
    if (!cache.ActiveDuringPopups) continue;
    // With delays of 0.5 and 2 seconds, a call after 1 second ends the first state and returns
    // true for the second. A call after 2 seconds ends that one and returns false.
    if (secondsSinceLastPopup < double{cache.DelayAfterLastPopupClosed}) {
      isWaiting = true;
      continue;
    }
    // The flags are cleared first, so that the visibility is reversed only once. The reference
    // must not be used after the next call, which can move the entries.
    cache.ActiveDuringPopups = cache.IsHeld = false;
    cache.ApplyDefaultState();
  }
  return isWaiting;
}

// --- UiElementsManager

UiElementsManager::UiElementsManager(core::EventManager& eventManager, const UiManager& uiManager)
    : _eventManager(eventManager), _stateManager(uiManager.Object().Find<UiElementsStateManager>()) {
  _eventManager.Subscribe<meta::ChangeUiElementStateEventArgs>(
      [this](const auto& eventArgs) {
        if (!_stateManager) return;
        for (const int32_t id : eventArgs.UiElements) _stateManager->ChangeState(id, eventArgs);
      },
      this);
  _eventManager.Subscribe<AllPopupMessageClosedEventArgs>(
      [this](const auto&) { _allPopupMessageClosedTime = engine::FrameClock::Get().SinceStart(); }, this);
}

UiElementsManager::~UiElementsManager() {
  if (_stateManager) _stateManager->Clear();
  _eventManager.UnsubscribeByKey(this);
}

int64_t UiElementsManager::CurrentVersion() const {
  // An existing state manager has a version of at least 1, so 0 also tells HasChanged that the
  // manager has gone.
  return _stateManager ? _stateManager->Version() : 0;
}
std::span<UiElementComponent* const> UiElementsManager::VisibleElements() const {
  if (!_stateManager) return {};
  return _stateManager->VisibleElements();
}
UiElementComponent* UiElementsManager::TryGetVisible(int32_t id) const {
  return _stateManager ? _stateManager->FindVisible(id) : nullptr;
}

void UiElementsManager::Tick() {
  if (!_stateManager) return;
  UiElementsStateManager& elements = *_stateManager;
  const double now = engine::FrameClock::Get().SinceStart();
  // Comes before ApplyHeldStates, so that a state that ends now isn't applied again in the same
  // Tick. The time is reset once no state waits any more.
  if (_allPopupMessageClosedTime > 0 && !elements.EndStatesOfPopups(now - _allPopupMessageClosedTime))
    _allPopupMessageClosedTime = 0;
  elements.ApplyHeldStates();
}

}  // namespace ui
