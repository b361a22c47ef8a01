#pragma once

#include <memory>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "battle/rules/zones/QuestGuidelineElements.h"
#include "core/events/GameEventArgs.h"
#include "core/values/UniqueId.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Ref.h"
#include "engine/scope/EntryPoints.h"
#include "items/model/EquipmentSlotType.h"
#include "meta/quests/messages/AbstractQuestGuideline.h"

namespace core {
class AbstractOperation;
class ConfigVarManager;
class EventManager;
}  // namespace core
namespace items {
class Item;
class ItemsOperationContext;
enum class InteractiveActionType : int32_t;
}  // namespace items
namespace meta {
class AbstractQuestGuidelineNotificationData;
class IAlertNotificationManager;
class Quest;
class QuestEquipmentSlotGuidelineNotificationData;
class QuestGlobalMapMissionGuidelineNotificationData;
class QuestInteractionGuidelineNotificationData;
class QuestItemsGuidelineNotificationData;
class QuestOrderGuidelineNotificationData;
class QuestRewardGuidelineNotificationData;
class QuestShelterModuleGuidelineNotificationData;
class QuestUiElementGuidelineNotificationData;
struct QuestInfo;
}  // namespace meta

namespace ui {

class IQuestGuidelineProcessor;
class QuestGuidelineProcessorFactory;
class UiElementsManager;

// Elements that guidelines can mark have appeared or disappeared.
class QuestGuidelineElementsRefreshedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestGuidelineElementsRefreshedEventArgs)
};

// An element for screens that have their own list of elements to mark.
struct QuestUiElementGuideline {
  ENGINE_RECORD(QuestUiElementGuideline)
  int32_t UiElementId = 0;
  engine::Ref<engine::SceneObject> UiElement;  // the object has a guideline controller
  bool WithoutUiElement = false;

  void SetGuidelineVisible(bool visible) const;
};

// Leads the player through quests. The first open objective of each quest's current stage has guidelines, which show
// what the player should touch next. The manager keeps the guidelines as alerts, marks the elements of screens to which
// they point, and can block all other actions until the player has followed a guideline.
//
// A screen looks up its guidelines whenever alerts change, and marks its elements itself or with the functions below.
// The manager stores the guideline to follow for each owner, usually a screen. The owner clears it on closing:
//
//   _guidelines->ClearActiveFollowingGuideline(*this);
//   for (...) _guidelines->ShowItemGuideline(item, itemView, *this);
//   ...
//   bool CanBecomeInvisible() { return !_guidelines->IsFollowingGuidelineRequired(*this); }
//
// Before an action, a screen calls one of the checks. If a check refuses, it tells the player what to do instead.
class QuestGuidelineManager final : public battle::IQuestGuidelineManager, public engine::ITickable {
 public:
  using Notification = meta::AbstractQuestGuidelineNotificationData;
  template <class T>
  using Ptr = std::shared_ptr<const T>;
  using Owner = const engine::RefTarget&;  // a component, mostly the screen

  struct ActiveGuidelineInfo {
    engine::Ref<engine::SceneObject> ElementObject;  // the element that the player has to touch; null if it isn't known
    Ptr<Notification> NotificationData;
  };

  // All services have to outlive the manager.
  QuestGuidelineManager(core::EventManager& eventManager, const UiElementsManager& uiElementsManager,
                        const items::ItemsOperationContext& itemsOperationContext,
                        meta::IAlertNotificationManager& notificationManager,
                        const QuestGuidelineProcessorFactory& guidelineProcessorFactory);
  ~QuestGuidelineManager() override;
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // Starts the guidelines: at home for the account's quests, in a raid for the player's quests.
  void InitializeFrom(const meta::QuestInfo& questInfo);
  void InitializeFrom(std::vector<std::shared_ptr<meta::Quest>> activeQuests);
  void Tick() override;

  // --- The current guidelines. These functions return null if there is none.

  // Without an id, returns the guideline for any element.
  Ptr<meta::QuestUiElementGuidelineNotificationData> GetUiElementGuidelineNotification(
      std::optional<int32_t> uiElementId = {}) const;
  bool HasUiElementGuidelineNotification(std::optional<int32_t> uiElementId = {}) const {
    return GetUiElementGuidelineNotification(uiElementId) != nullptr;
  }
  // Sets `isFollowGuidelineRequired` if the player has to follow the guideline.
  bool HasUiElementsGuidelines(int32_t uiElementId, bool* isFollowGuidelineRequired = nullptr) const;

  Ptr<meta::QuestOrderGuidelineNotificationData> GetOrderGuidelineNotification(const core::UniqueId& questDataId) const;
  bool HasOrderGuidelineNotification(const core::UniqueId& questDataId) const {
    return GetOrderGuidelineNotification(questDataId) != nullptr;
  }
  Ptr<meta::QuestRewardGuidelineNotificationData> GetRewardGuidelineNotification(
      const core::UniqueId& questDataId) const;
  bool HasRewardGuidelineNotification(const core::UniqueId& questDataId) const {
    return GetRewardGuidelineNotification(questDataId) != nullptr;
  }
  // Without an id, returns the guideline for any module.
  Ptr<meta::QuestShelterModuleGuidelineNotificationData> GetShelterModuleGuidelineNotification(
      const std::optional<core::UniqueId>& moduleFoundationId = {}) const;
  bool HasShelterModuleGuidelineNotification(const core::UniqueId& moduleFoundationId) const {
    return GetShelterModuleGuidelineNotification(moduleFoundationId) != nullptr;
  }
  Ptr<meta::QuestGlobalMapMissionGuidelineNotificationData> GetGlobalMapMissionGuidelineNotification(
      int32_t mapId) const;
  bool HasGlobalMapMissionGuidelineNotification(int32_t mapId) const {
    return GetGlobalMapMissionGuidelineNotification(mapId) != nullptr;
  }
  // The guideline that asks for the interaction, or forbids it.
  Ptr<meta::QuestInteractionGuidelineNotificationData> GetInteractionGuidelineNotification(
      items::InteractiveActionType action) const;
  bool HasInteractionGuidelineNotification(items::InteractiveActionType action) const {
    return GetInteractionGuidelineNotification(action) != nullptr;
  }
  // Without an item, returns any guideline about items.
  Ptr<meta::QuestItemsGuidelineNotificationData> GetItemGuidelineNotification(const items::Item* item) const;
  bool HasItemGuidelineNotification(const items::Item* item) const {
    return GetItemGuidelineNotification(item) != nullptr;
  }

  // --- Showing guidelines

  // Marks the elements with a guideline, and removes all other marks. Only elements with an id and a guideline
  // controller count. Without `hasActiveGuideline`, the owner gets a guideline to follow; returns whether it got one.
  bool UpdateUiElementsGuidelines(Owner owner, bool hasActiveGuideline);
  // Searches for new and removed elements, which otherwise happens once a frame. Returns whether there were any.
  bool UpdateGuidelineControllersCache();
  // Null if the element isn't visible, or can't be marked.
  battle::IQuestUiElementGuidelineController* FindUiElementGuidelineController(int32_t uiElementId) const;

  // Marks the view or removes its mark, and gives the owner a mandatory guideline. Returns whether the view is marked.
  template <class EquipSlotView>
  bool ShowEquipSlotGuideline(EquipSlotView& view, items::EquipmentSlotType slotType, Owner owner) {
    const bool visible = FollowEquipSlotGuideline(slotType, view.Object(), owner);
    view.SetGuidelineVisible(visible);
    return visible;
  }
  template <class ItemView>
  bool ShowItemGuideline(const items::Item& item, ItemView& view, Owner owner) {
    const bool visible = FollowItemGuideline(item, view.Object(), owner);
    view.SetGuidelineVisible(visible);
    return visible;
  }

  // Marks the elements of screens that have their own list.
  void UpdateUiElementsGuidelinesObsolete(std::span<const QuestUiElementGuideline> elements, Owner owner);
  static void ClearUiElementsGuidelinesObsolete(std::span<const QuestUiElementGuideline> elements);

  // --- The guideline that the player has to follow

  // An owner keeps its first guideline, unless only the later one has an element.
  void SetActiveFollowingGuideline(Ptr<Notification> notificationData, engine::SceneObject* element, Owner owner);
  void ClearActiveFollowingGuideline(Owner owner);
  // Null if the owner has no guideline of this type.
  template <class T>
  Ptr<T> GetActiveFollowingGuideline(Owner owner) const {
    return engine::As<const T>(FindActiveFollowingGuideline(owner));
  }
  // Whether the first guideline with an element, of any owner, is mandatory. Sets `found` to it, mandatory or not.
  bool HasAnyActiveFollowingGuideline(bool showFollowGuidelineMessage, ActiveGuidelineInfo* found = nullptr,
                                      bool onlyActiveInHierarchy = true);
  // Does nothing without data.
  void ShowFollowGuidelineMessage(const Notification* notificationData);

  // --- Checks whether the player may do something

  // Returns true if the player has to follow a guideline first, and may not leave the owner.
  bool IsFollowingGuidelineRequired(Owner owner);
  bool IsCorrectGuidelineUiElementInteraction(const engine::SceneObject* touched,
                                              bool showFollowGuidelineMessage) override;
  bool IsCorrectGuidelineItemInteraction(const items::Item& item, bool showFollowGuidelineMessage);
  bool IsCorrectGuidelineItemOperation(const core::AbstractOperation& operation, bool showFollowGuidelineMessage);
  bool IsCorrectGuidelineDeployToMissionInteraction(int32_t mapId, bool showFollowGuidelineMessage);
  bool CanShowItemInformationView();

 private:
  // The open objective that has a quest's current guidelines.
  struct QuestObjectiveGuidelineInfo {
    meta::QuestGuidelineInfo GuidelineInfo;
    Ptr<std::vector<Ptr<meta::AbstractQuestGuideline>>> Guidelines;

    bool operator==(const QuestObjectiveGuidelineInfo& other) const {
      return GuidelineInfo.DeepEquals(other.GuidelineInfo) && Guidelines == other.Guidelines &&
             GuidelineInfo.IsFollowGuidelineRequired == other.GuidelineInfo.IsFollowGuidelineRequired;
    }
  };
  struct Element {
    int32_t Id = 0;
    engine::Ref<battle::IQuestUiElementGuidelineController> Controller;
    std::vector<Ptr<Notification>> Shown;
    bool MayHaveLostMarks = true;  // the element is new, or was hidden for a while
  };

  void Subscribe();
  void RefreshGuidelines();
  std::vector<QuestObjectiveGuidelineInfo> CollectObjectives() const;
  void Activate(const QuestObjectiveGuidelineInfo& objective);
  void Deactivate(const QuestObjectiveGuidelineInfo& objective);
  void UpdateMarks(Element& element) const;

  const std::vector<Ptr<Notification>>& Alerts() const;
  // The oldest alert of exactly this type that fits the condition.
  template <class T, class Condition>
  Ptr<T> FindAlert(const Condition& condition) const;

  bool FollowEquipSlotGuideline(items::EquipmentSlotType slotType, engine::SceneObject& element, Owner owner);
  bool FollowItemGuideline(const items::Item& item, engine::SceneObject& element, Owner owner);
  bool Follow(const Ptr<Notification>& notificationData, engine::SceneObject& element, Owner owner);
  Ptr<Notification> FindActiveFollowingGuideline(Owner owner) const;
  // The first guideline with an element, of all owners. Null if there is none.
  const ActiveGuidelineInfo* FindFollowingGuideline(bool onlyActiveInHierarchy) const;
  // Whether the guideline is mandatory. With `showFollowGuidelineMessage`, the player is told so.
  bool IsRequired(const Notification& notificationData, bool showFollowGuidelineMessage);

  core::EventManager& _eventManager;
  const UiElementsManager& _uiElementsManager;
  const items::ItemsOperationContext& _itemsOperationContext;
  meta::IAlertNotificationManager& _notificationManager;
  const QuestGuidelineProcessorFactory& _guidelineProcessorFactory;

  std::vector<std::shared_ptr<meta::Quest>> _activeQuests;
  bool _isInitialized = false;
  std::vector<QuestObjectiveGuidelineInfo> _objectives;  // the objectives with active guidelines
  engine::OrderedMap<const meta::AbstractQuestGuideline*, std::unique_ptr<IQuestGuidelineProcessor>>
      _guidelineProcessors;

  mutable std::vector<Ptr<Notification>> _alerts;  // all alerts about guidelines
  mutable bool _areAlertsOutdated = true;

  engine::OrderedMap<engine::AnyRef, ActiveGuidelineInfo> _activeFollowingGuideline;  // the guideline of each owner
  std::vector<Element> _elements;                                                     // the visible elements
  int64_t _lastUiManagerVersion = -1;
};

}  // namespace ui
