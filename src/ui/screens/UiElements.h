#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/scope/EntryPoints.h"
#include "meta/guidance/GuidanceEvents.h"
#include "ui/framework/BaseView.h"
#include "ui/framework/UiStyleConfig.h"

namespace core {
class EventManager;
}

// Quests and scripts hide, lock and mark elements of the screens by their numbers.
namespace ui {

class UiElementsStateManager;
class UiManager;

// Gives an element its number, and tells how it looks in each state.
class UiElementComponent final : public engine::Component {
 public:
  ENGINE_TYPE(UiElementComponent)
  using State = meta::ChangeUiElementStateEventArgs::State;

  int32_t Id() const { return _id; }
  BaseView* View() const { return _view.Get(); }
  // Both before it is created. In edit mode nobody finds it.
  void SetUiElementId(int32_t id) { _id = id; }
  void SetEditModeEnabled(bool value) { _editMode = value; }
  // By default it has its own look.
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
  engine::Ref<UiElementsStateManager> _stateManager;  // the one above it when it was created
};

// Knows the elements of all screens of a UiManager, on whose object it is, and what was asked of them.
class UiElementsStateManager final : public engine::Component {
 public:
  ENGINE_TYPE(UiElementsStateManager)

  void Add(UiElementComponent& element);
  void Remove(const UiElementComponent& element);
  // Of several with one number the latest counts.
  void ChangeVisibility(UiElementComponent& element, bool visible);
  void Clear();

  // Changes whenever elements come, go, appear or disappear.
  int64_t Version() const { return _version; }
  UiElementComponent* FindVisible(int32_t id) const;  // null without one
  const std::vector<UiElementComponent*>& VisibleElements() const { return _visibleElements; }

  // An element that isn't there yet gets it when it comes.
  void ChangeState(int32_t id, const meta::ChangeUiElementStateEventArgs& eventArgs);
  void ApplyHeldStates();
  // True while some states, which only last as long as popups do, still wait for their delay after the last one.
  bool EndStatesOfPopups(double secondsSinceLastPopup);

 private:
  struct UiElementStateCache {
    int32_t Id = 0;
    UiElementComponent* Element = nullptr;  // null: it isn't there yet
    bool OverrideElementVisible = false;
    bool IsVisibleAllowed = false;
    bool OverrideElementState = false;
    UiElementComponent::State State = UiElementComponent::State::Default;
    bool IsHeld = false;  // against the screen's own changes
    bool ActiveDuringPopups = false;
    float DelayAfterLastPopupClosed = 0;  // seconds

    void ApplyState() const;
    void ApplyDefaultState();
  };
  std::vector<UiElementStateCache>::iterator Find(const UiElementComponent& element);

  std::vector<UiElementStateCache> _caches;  // in the order in which they came
  std::vector<UiElementComponent*> _visibleElements;
  int64_t _version = 1;
};

// Does what the events of quests and scripts ask for, and tells guidelines which elements there are.
class UiElementsManager final : public engine::ITickable {
 public:
  UiElementsManager(core::EventManager& eventManager, const UiManager& uiManager);
  ~UiElementsManager() override;

  int64_t CurrentVersion() const;
  bool HasChanged(int64_t oldVersion) const { return oldVersion != CurrentVersion(); }
  // Until one comes or goes.
  std::span<UiElementComponent* const> VisibleElements() const;
  UiElementComponent* TryGetVisible(int32_t id) const;  // null without one

  void Tick() override;

 private:
  core::EventManager& _eventManager;
  engine::Ref<UiElementsStateManager> _stateManager;  // can be gone before this is
  double _allPopupMessageClosedTime = 0;              // real time; 0: nothing waits for it
};

}  // namespace ui
