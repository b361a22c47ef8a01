#pragma once

#include <memory>
#include <set>
#include <vector>

#include "engine/scope/EntryPoints.h"
#include "ui/fingers/FingerHintAnchors.h"
#include "ui/fingers/FingerHintCanvas.h"

namespace battle {
class SceneManager;
}
namespace core {
class EventManager;
}
namespace items {
class IItemsManager;
}
namespace meta {
class Quest;
struct QuestInfo;
}  // namespace meta

namespace ui {

class UiManager;

// Shows the finger hints of the quests' current stages, as soon as everything to which they point is on the screen.
// Several hints appear together if all of them allow it; else only the first that doesn't.
class FingerHintManager final : public engine::ITickable, private IFingerHintDataProvider {
 public:
  FingerHintManager(const UiManager& uiManager, const battle::SceneManager& sceneManager,
                    core::EventManager& eventManager, const items::IItemsManager& itemsManager);
  ~FingerHintManager() override;

  // Begin to show hints: at home for the account's quests, in a raid for the player's quests. The provider has to
  // outlive the manager, or its next initialization.
  void InitializeFrom(const meta::QuestInfo& questInfo, const items::IAccountItemsProvider& itemsProvider);
  void InitializeFrom(std::vector<std::shared_ptr<meta::Quest>> activeQuests,
                      const items::IAccountItemsProvider& itemsProvider);

  // No hint is shown as long as there is a reason to hide them. Reasons are addresses of whatever they come from.
  void AddObjectForHideHints(const void* reason);
  void RemoveObjectForHideHints(const void* reason);
  bool IsForceHideAll() const { return !_objectsForHideHints.empty(); }
  // Hides the object while any hint is shown.
  void AddHideWhenShowingHints(engine::SceneObject& object);

  // The interactions that the raid's screen offers now. The hints follow with the next change of the screen.
  void ClearInteractiveActionTypes() { _interactiveActionTypes.clear(); }
  void AddInteractiveActionType(items::InteractiveActionType type) { _interactiveActionTypes.insert(type); }

  void UpdateFingerHint();
  // Lets hints that still wait appear at once.
  void SkipDelays() const;

  void Tick() override;

 private:
  const items::IAccountItemsProvider* GetAccountItemsProvider() const override { return _itemsProvider; }
  const items::Item* FindItem(const core::UniqueId& itemId) const override;
  bool HasInteractiveActionType(items::InteractiveActionType type) const override {
    return _interactiveActionTypes.contains(type);
  }

  void UpdateFingerHintsCache();
  void UpdateActiveFingerHint();
  bool IsCandidate(const FingerHintPtr& hint) const;
  bool CanDisplayFingerHint(const FingerHintPtr& hint);

  const UiManager& _uiManager;
  const battle::SceneManager& _sceneManager;
  core::EventManager& _eventManager;
  const items::IItemsManager& _itemsManager;
  engine::Ref<FingerHintAnchorsManager> _anchors;
  engine::Ref<FingerHintCanvasController> _fingerHintCanvas;
  const items::IAccountItemsProvider* _itemsProvider = nullptr;
  std::vector<std::shared_ptr<meta::Quest>> _activeQuests;

  std::vector<FingerHintPtr> _fingerHintsCache;               // of the current stages, in the order of the quests
  std::vector<FingerHintAnchorInfo> _fingerHintAnchorsCache;  // of the hint that was tested last
  std::set<const void*> _objectsForHideHints;
  std::vector<engine::Ref<engine::SceneObject>> _hideWhenShowingHints;
  std::set<items::InteractiveActionType> _interactiveActionTypes;
  bool _isInitialized = false;
  bool _isModalCanvasVisible = false;
};

}  // namespace ui
