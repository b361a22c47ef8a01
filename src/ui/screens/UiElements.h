#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/scope/EntryPoints.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace core {
class EventManager;
}

// Quests and scripts can hide, lock and mark elements of screens, which they identify by numbers.
namespace ui {

class UiElementsStateManager;
class UiManager;

// Gives an element its number, and defines its look in each state.
class UiElementComponent final : public engine::Component {
 public:
  ENGINE_TYPE(UiElementComponent)
  using State = meta::ChangeUiElementStateEventArgs::State;

  int32_t Id() const { return _id; }
  BaseView* View() const { return _view.Get(); }
  // Call these setters before the component is created. In edit mode, the element isn't registered.
  void SetUiElementId(int32_t id) { _id = id; }
  void SetEditModeEnabled(bool value) { _editMode = value; }
  // Without a state, the element has its default look.
  void SetState(State state) const;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnDestroy() override;

 private:
  engine::Ref<BaseView> _view;
  int32_t _id = 0;
  UiStyleGroupConfig<State> _uiStyleGroupConfig;
  bool _editMode = false;
  engine::Ref<UiElementsStateManager> _stateManager;  // the manager above the element when it was created
};

// Contains the elements of all screens of a UiManager, and their requested states. Belongs on the UiManager's object.
class UiElementsStateManager final : public engine::Component {
 public:
  ENGINE_TYPE(UiElementsStateManager)

  void Add(UiElementComponent& element);
  void Remove(const UiElementComponent& element);
  // If several elements have the same number, the latest one counts.
  void ChangeVisibility(UiElementComponent& element, bool visible);
  void Clear();

  // Changes whenever an element is added, removed, shown or hidden.
  int64_t Version() const { return _version; }
  UiElementComponent* FindVisible(int32_t id) const;  // null if there is none
  const std::vector<UiElementComponent*>& VisibleElements() const { return _visibleElements; }

  // An element that doesn't exist yet gets the state when it is created.
  void ChangeState(int32_t id, const meta::ChangeUiElementStateEventArgs& eventArgs);
  void ApplyHeldStates();
  // Ends the states that only last while popups are open. Returns true while some still wait for their delay.
  bool EndStatesOfPopups(double secondsSinceLastPopup);

 private:
  struct UiElementStateCache {
    int32_t Id = 0;
    UiElementComponent* Element = nullptr;  // null if the element doesn't exist yet
    bool OverrideElementVisible = false;
    bool IsVisibleAllowed = false;
    bool OverrideElementState = false;
    UiElementComponent::State State = UiElementComponent::State::Default;
    bool IsHeld = false;  // the screen can't change the state
    bool ActiveDuringPopups = false;
    float DelayAfterLastPopupClosed = 0;  // seconds

    void ApplyState() const;
    void ApplyDefaultState();
  };
  std::vector<UiElementStateCache>::iterator Find(const UiElementComponent& element);

  std::vector<UiElementStateCache> _caches;  // in the order of the requests
  std::vector<UiElementComponent*> _visibleElements;
  int64_t _version = 1;
};

// Executes the events of quests and scripts for elements, and provides the visible elements for guidelines.
class UiElementsManager final : public engine::ITickable {
 public:
  UiElementsManager(core::EventManager& eventManager, const UiManager& uiManager);
  ~UiElementsManager() override;

  int64_t CurrentVersion() const;
  bool HasChanged(int64_t oldVersion) const { return oldVersion != CurrentVersion(); }
  // Valid until an element is added or removed.
  std::span<UiElementComponent* const> VisibleElements() const;
  UiElementComponent* TryGetVisible(int32_t id) const;  // null if there is none

  void Tick() override;

 private:
  core::EventManager& _eventManager;
  engine::Ref<UiElementsStateManager> _stateManager;  // may be destroyed before this manager
  double _allPopupMessageClosedTime = 0;              // real time; 0 if no state waits for its delay
};

}  // namespace ui
