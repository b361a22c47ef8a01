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
#include "items/equipment/EquipmentSlotType.h"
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

// The elements that guidelines can mark have come or gone.
class QuestGuidelineElementsRefreshedEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(QuestGuidelineElementsRefreshedEventArgs)
};

// An element of a screen that marks its elements by a list of its own.
struct QuestUiElementGuideline {
  ENGINE_RECORD(QuestUiElementGuideline)
  int32_t UiElementId = 0;
  engine::Ref<engine::SceneObject> UiElement;  // has a guideline controller
  bool WithoutUiElement = false;

  void SetGuidelineVisible(bool visible) const;
};

// A module of the shelter, and what marks it there.
struct QuestShelterModuleGuideline {
  ENGINE_RECORD(QuestShelterModuleGuideline)
  core::UniqueId ShelterModuleFoundationId;
  engine::Ref<engine::SceneObject> ShelterModuleGuideline;
};

// Leads the player through his quests. The first open objective of each quest's current stage tells by its guidelines
// what to touch next. The manager keeps these as alerts, marks the elements of the screens that they point at, and may
// refuse everything else until the player has followed.
//
// A screen asks for its guidelines whenever alerts change, and shows them itself or has it done by the functions below.
// What the player has to follow is remembered for the screen, its owner, which forgets it when it closes:
//
//   _guidelines->ClearActiveFollowingGuideline(*this);
//   for (...) _guidelines->ShowItemGuideline(item, itemView, *this);
//   ...
//   bool CanBecomeInvisible() { return !_guidelines->IsFollowingGuidelineRequired(*this); }
//
// Before it acts, it asks one of the checks, which tell the player what to do instead when they refuse.
class QuestGuidelineManager final : public battle::IQuestGuidelineManager, public engine::ITickable {
 public:
  using Notification = meta::AbstractQuestGuidelineNotificationData;
  template <class T>
  using Ptr = std::shared_ptr<const T>;
  using Owner = const engine::RefTarget&;  // a component, mostly the screen

  struct ActiveGuidelineInfo {
    engine::Ref<engine::SceneObject> ElementObject;  // what the player has to touch, if that is known
    Ptr<Notification> NotificationData;
  };

  // All of these have to outlive it.
  QuestGuidelineManager(core::EventManager& eventManager, const UiElementsManager& uiElementsManager,
                        const items::ItemsOperationContext& itemsOperationContext,
                        meta::IAlertNotificationManager& notificationManager,
                        const QuestGuidelineProcessorFactory& guidelineProcessorFactory);
  ~QuestGuidelineManager() override;
  static void RegisterConfigVars(core::ConfigVarManager& vars);

  // There are no guidelines before one of these: at home with the account's quests, in a raid with the player's.
  void InitializeFrom(const meta::QuestInfo& questInfo);
  void InitializeFrom(std::vector<std::shared_ptr<meta::Quest>> activeQuests);
  void Tick() override;

  // --- What the guidelines point at now. Null when there is none.

  // Without an id any element.
  Ptr<meta::QuestUiElementGuidelineNotificationData> GetUiElementGuidelineNotification(
      std::optional<int32_t> uiElementId = {}) const;
  bool HasUiElementGuidelineNotification(std::optional<int32_t> uiElementId = {}) const {
    return GetUiElementGuidelineNotification(uiElementId) != nullptr;
  }
  // Also tells whether the player has to follow it.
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
  // Without an id any module.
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
  // Which asks for the action, or forbids it.
  Ptr<meta::QuestInteractionGuidelineNotificationData> GetInteractionGuidelineNotification(
      items::InteractiveActionType action) const;
  bool HasInteractionGuidelineNotification(items::InteractiveActionType action) const {
    return GetInteractionGuidelineNotification(action) != nullptr;
  }
  // Without an item any that is about items.
  Ptr<meta::QuestItemsGuidelineNotificationData> GetItemGuidelineNotification(const items::Item* item) const;
  bool HasItemGuidelineNotification(const items::Item* item) const {
    return GetItemGuidelineNotification(item) != nullptr;
  }

  // --- Showing them

  // Marks the elements that have an id and a guideline controller, and no others. Unless the owner has a guideline to
  // follow already (`hasActiveGuideline`), it gets one of these; true when it did.
  bool UpdateUiElementsGuidelines(Owner owner, bool hasActiveGuideline);
  // Looks for elements that have come or gone, which otherwise happens once a frame. True when there were any.
  bool UpdateGuidelineControllersCache();
  // Null when the element isn't seen, or can't be marked.
  battle::IQuestUiElementGuidelineController* FindUiElementGuidelineController(int32_t uiElementId) const;

  // Marks the view, or takes its mark, and has the owner follow it if that is required. Whether there is a mark.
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

  // The same for screens with a list of their own.
  void UpdateUiElementsGuidelinesObsolete(std::span<const QuestUiElementGuideline> elements, Owner owner);
  static void ClearUiElementsGuidelinesObsolete(std::span<const QuestUiElementGuideline> elements);

  // --- What the player has to follow

  // An owner keeps its first one, unless only the later one has an element.
  void SetActiveFollowingGuideline(Ptr<Notification> notificationData, engine::SceneObject* element, Owner owner);
  void ClearActiveFollowingGuideline(Owner owner);
  // Null when the owner has none, or one of another kind.
  template <class T>
  Ptr<T> GetActiveFollowingGuideline(Owner owner) const {
    return engine::As<const T>(FindActiveFollowingGuideline(owner));
  }
  // Whether the first one with an element, of any owner, has to be followed; `found` gets it, also if not.
  bool HasAnyActiveFollowingGuideline(bool showFollowGuidelineMessage, ActiveGuidelineInfo* found = nullptr,
                                      bool onlyActiveInHierarchy = true);
  // Nothing without data.
  void ShowFollowGuidelineMessage(const Notification* notificationData);

  // --- Whether the player may do something

  // True when not: the owner may not be left.
  bool IsFollowingGuidelineRequired(Owner owner);
  bool IsCorrectGuidelineUiElementInteraction(const engine::SceneObject* touched,
                                              bool showFollowGuidelineMessage) override;
  bool IsCorrectGuidelineItemInteraction(const items::Item& item, bool showFollowGuidelineMessage);
  bool IsCorrectGuidelineItemOperation(const core::AbstractOperation& operation, bool showFollowGuidelineMessage);
  bool IsCorrectGuidelineDeployToMissionInteraction(int32_t mapId, bool showFollowGuidelineMessage);
  bool CanShowItemInformationView();

 private:
  // The open objective that a quest's guidelines are of.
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
    bool MayHaveLostMarks = true;  // it was hidden meanwhile, or is new
  };

  void Subscribe();
  void RefreshGuidelines();
  std::vector<QuestObjectiveGuidelineInfo> CollectObjectives() const;
  void Activate(const QuestObjectiveGuidelineInfo& objective);
  void Deactivate(const QuestObjectiveGuidelineInfo& objective);
  void UpdateMarks(Element& element) const;

  const std::vector<Ptr<Notification>>& Alerts() const;
  // The oldest of exactly that kind.
  template <class T, class Condition>
  Ptr<T> FindAlert(const Condition& condition) const;

  bool FollowEquipSlotGuideline(items::EquipmentSlotType slotType, engine::SceneObject& element, Owner owner);
  bool FollowItemGuideline(const items::Item& item, engine::SceneObject& element, Owner owner);
  bool Follow(const Ptr<Notification>& notificationData, engine::SceneObject& element, Owner owner);
  Ptr<Notification> FindActiveFollowingGuideline(Owner owner) const;
  // Of all owners, the first with an element. Null without one.
  const ActiveGuidelineInfo* FindFollowingGuideline(bool onlyActiveInHierarchy) const;
  // Whether the player has to follow it, of which he is told then.
  bool IsRequired(const Notification& notificationData, bool showFollowGuidelineMessage);

  core::EventManager& _eventManager;
  const UiElementsManager& _uiElementsManager;
  const items::ItemsOperationContext& _itemsOperationContext;
  meta::IAlertNotificationManager& _notificationManager;
  const QuestGuidelineProcessorFactory& _guidelineProcessorFactory;

  std::vector<std::shared_ptr<meta::Quest>> _activeQuests;
  bool _isInitialized = false;
  std::vector<QuestObjectiveGuidelineInfo> _objectives;  // whose guidelines are active
  engine::OrderedMap<const meta::AbstractQuestGuideline*, std::unique_ptr<IQuestGuidelineProcessor>>
      _guidelineProcessors;

  mutable std::vector<Ptr<Notification>> _alerts;  // all that are about guidelines
  mutable bool _areAlertsOutdated = true;

  engine::OrderedMap<engine::AnyRef, ActiveGuidelineInfo> _activeFollowingGuideline;  // by owner
  std::vector<Element> _elements;                                                     // that are seen
  int64_t _lastUiManagerVersion = -1;
};

}  // namespace ui
