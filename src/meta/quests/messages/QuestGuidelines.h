/*
 * Pairs guidelines from design data with the alerts made from them. A small target struct says
 * what a guideline points at, and two templates mix it into both sides, so that creating an alert
 * copies the target and the message from the guideline. Alerts may also offer an element id or a
 * check of item operations through separate interfaces, which lets a reader ask for an ability and
 * not for a concrete class. Two guidelines depart from the template: one adds a checker made by
 * another guideline, and one passes on the alert of its first step.
 */
#pragma once

#include <vector>

#include "items/components/RepairComponents.h"
#include "items/model/EquipmentSlotType.h"
#include "items/model/IItemsFilter.h"
#include "meta/quests/messages/AbstractQuestGuideline.h"

namespace core {
// This class and ItemsOperationContext are used here only by reference, so declarations are enough
// and their headers stay out of this one.
class AbstractOperation;
}
namespace items {
class ItemsOperationContext;
}

// The kinds of guidelines, and their alerts. A guideline and its alert have the same target.
namespace meta {

// An alert that highlights an element of the screen.
class IGuidelineUiElementIdProvider {
 public:
  ENGINE_INTERFACE(IGuidelineUiElementIdProvider)
  virtual int32_t GetUiElementId() const = 0;
};

// An alert that reacts to items that the player drags.
class IQuestGuidelineOperationChecker {
 public:
  ENGINE_INTERFACE(IQuestGuidelineOperationChecker)
  // Whether the operation follows the guideline.
  virtual bool IsCompatibleOperation(const items::ItemsOperationContext& context,
                                     const core::AbstractOperation& operation) const = 0;
};

// Marks guidelines with several steps.
class IComplexGuideline {
 public:
  ENGINE_INTERFACE(IComplexGuideline)
};

// Holds what the alerts have in common: the objective and the message. The message is taken over
// in the constructor, so an alert keeps no pointer to its guideline and can outlive it.
class AbstractQuestGuidelineNotificationData : public core::INotificationData {
 public:
  ENGINE_TYPE(AbstractQuestGuidelineNotificationData)
  AbstractQuestGuidelineNotificationData(const QuestGuidelineInfo& info, const AbstractQuestGuideline& guideline)
      : QuestGuidelineInfo(info),
        OverrideMessage(guideline.OverrideFollowGuidelineMessage),
        LocalizedMessage(guideline.FollowGuidelineLocalizedMessage) {}

  meta::QuestGuidelineInfo QuestGuidelineInfo;
  // Tells whether LocalizedMessage is meant to replace the objective's message; the message is
  // stored in either case.
  bool OverrideMessage;
  core::LocalizedReference LocalizedMessage;

  // True for the same kind of guideline for the same objective.
  bool Equals(const core::INotificationData& other) const final;
};

// Joins the common part of an alert with a target struct. Because the target is a base class, a
// concrete alert uses fields such as UiElementId as its own.
template <class Target>
class QuestGuidelineNotificationData : public AbstractQuestGuidelineNotificationData, public Target {
 public:
  // The type needs its namespace here because the inherited field QuestGuidelineInfo hides it.
  QuestGuidelineNotificationData(const meta::QuestGuidelineInfo& info, const AbstractQuestGuideline& guideline,
                                 const Target& target)
      : AbstractQuestGuidelineNotificationData(info, guideline), Target(target) {}
};

// The guideline's side of the pair. NotificationData must have a constructor that takes the
// objective, the guideline and the target, in this order; the alerts get it by inheriting the
// constructors of QuestGuidelineNotificationData.
template <class Target, class NotificationData>
class QuestGuideline : public AbstractQuestGuideline, public Target {
 public:
  std::shared_ptr<const core::INotificationData> CreateNotificationData(const QuestGuidelineInfo& info) const override {
    // The same object is passed twice: the first time it is read as the guideline, for the
    // message, and the second time as the Target base, which is copied into the alert.
    return std::make_shared<NotificationData>(info, *this, *this);
  }
};

// --- An element of the screen

struct UiElementTarget {
  int32_t UiElementId = 0;
};

class QuestUiElementGuidelineNotificationData final : public QuestGuidelineNotificationData<UiElementTarget>,
                                                      public IGuidelineUiElementIdProvider {
 public:
  ENGINE_TYPE(QuestUiElementGuidelineNotificationData)
  using QuestGuidelineNotificationData::QuestGuidelineNotificationData;
  // Returns the field inherited from the target, so a caller can get the id without knowing the
  // kind of alert.
  int32_t GetUiElementId() const override { return UiElementId; }
};

class QuestUiElementGuidelineData final
    : public QuestGuideline<UiElementTarget, QuestUiElementGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestUiElementGuidelineData)
};

// Highlights an element of the screen; another guideline checks the player's operations there.
class QuestUiElementWithOperationCheckerGuidelineNotificationData final
    : public QuestGuidelineNotificationData<UiElementTarget>,
      public IGuidelineUiElementIdProvider,
      public IQuestGuidelineOperationChecker {
 public:
  ENGINE_TYPE(QuestUiElementWithOperationCheckerGuidelineNotificationData)
  QuestUiElementWithOperationCheckerGuidelineNotificationData(
      const meta::QuestGuidelineInfo& info, const AbstractQuestGuideline& guideline, const UiElementTarget& target,
      std::shared_ptr<const IQuestGuidelineOperationChecker> operationChecker)
      : QuestGuidelineNotificationData(info, guideline, target), OperationChecker(std::move(operationChecker)) {}

  // Must not be null, since IsCompatibleOperation uses it without a test. CreateNotificationData
  // makes this alert only when it has a checker, and makes a plain element alert otherwise.
  std::shared_ptr<const IQuestGuidelineOperationChecker> OperationChecker;

  int32_t GetUiElementId() const override { return UiElementId; }
  bool IsCompatibleOperation(const items::ItemsOperationContext& context,
                             const core::AbstractOperation& operation) const override {
    // The inner alert decides with its own target; the element id of this alert plays no part.
    return OperationChecker->IsCompatibleOperation(context, operation);
  }
};

// Becomes a simple element guideline if the other guideline can't check operations.
class QuestUiElementWithOperationCheckerGuidelineData final
    : public QuestGuideline<UiElementTarget, QuestUiElementGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestUiElementWithOperationCheckerGuidelineData)
  std::shared_ptr<const AbstractQuestGuideline> CheckerData;

  // Overridden because the alert with a checker takes a fourth constructor argument, which the
  // template can't supply. The template is therefore given the plain element alert, which serves
  // as the fallback.
  std::shared_ptr<const core::INotificationData> CreateNotificationData(const QuestGuidelineInfo& info) const override;
};

// --- Places for items

struct EquipmentSlotTarget {
  // Has the same name as its type, which is why the type is written with its namespace.
  items::EquipmentSlotType EquipmentSlotType = items::EquipmentSlotType::None;
};

// Compares the type of the slot and not its index, so if the equipment has two slots of the same
// type, either of them follows the guideline.
class QuestEquipmentSlotGuidelineNotificationData final : public QuestGuidelineNotificationData<EquipmentSlotTarget>,
                                                          public IQuestGuidelineOperationChecker {
 public:
  ENGINE_TYPE(QuestEquipmentSlotGuidelineNotificationData)
  using QuestGuidelineNotificationData::QuestGuidelineNotificationData;
  bool IsCompatibleOperation(const items::ItemsOperationContext& context,
                             const core::AbstractOperation& operation) const override;
};

class QuestEquipmentSlotGuidelineData final
    : public QuestGuideline<EquipmentSlotTarget, QuestEquipmentSlotGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestEquipmentSlotGuidelineData)
};

// A slot of an item, such as one for a weapon's module.
struct SlotInContainerTarget {
  // Used only for the highlight. The check of operations uses SlotType, so the design data has to
  // choose the two to match.
  int32_t UiElementId = 0;
  // A type as returned by GetSlotTypeByIndex, not an index: a value of 2 can match the slot at
  // index 0 if that slot has type 2.
  int32_t SlotType = 0;
};

class QuestSlotInContainerGuidelineNotificationData final
    : public QuestGuidelineNotificationData<SlotInContainerTarget>,
      public IGuidelineUiElementIdProvider,
      public IQuestGuidelineOperationChecker {
 public:
  ENGINE_TYPE(QuestSlotInContainerGuidelineNotificationData)
  using QuestGuidelineNotificationData::QuestGuidelineNotificationData;
  int32_t GetUiElementId() const override { return UiElementId; }
  bool IsCompatibleOperation(const items::ItemsOperationContext& context,
                             const core::AbstractOperation& operation) const override;
};

class QuestSlotInContainerGuidelineData final
    : public QuestGuideline<SlotInContainerTarget, QuestSlotInContainerGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestSlotInContainerGuidelineData)
};

// --- Items

struct ItemsTarget {
  items::ItemsFilterPtr ItemsFilter;
};

// Can check operations but gives no element id: the target is a filter for items, not a fixed
// place on the screen.
class QuestItemsGuidelineNotificationData final : public QuestGuidelineNotificationData<ItemsTarget>,
                                                  public IQuestGuidelineOperationChecker {
 public:
  ENGINE_TYPE(QuestItemsGuidelineNotificationData)
  using QuestGuidelineNotificationData::QuestGuidelineNotificationData;
  bool IsCompatibleOperation(const items::ItemsOperationContext& context,
                             const core::AbstractOperation& operation) const override;
};

class QuestItemsGuidelineData final : public QuestGuideline<ItemsTarget, QuestItemsGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestItemsGuidelineData)
};

// The player has to tap an item, and then its new place. The alert begins with the item.
class QuestTapAndTapItemInteractionGuidelineData final : public AbstractQuestGuideline, public IComplexGuideline {
 public:
  // Derives from the abstract guideline directly, because it has two inner guidelines and no
  // target struct of its own.
  ENGINE_TYPE(QuestTapAndTapItemInteractionGuidelineData)
  std::shared_ptr<const QuestItemsGuidelineData> ItemGuidelineData;
  // May be of any kind, unlike the first step, which has to be an items guideline. The alert
  // carries nothing of this second step.
  std::shared_ptr<const AbstractQuestGuideline> DestinationGuidelineData;

  std::shared_ptr<const core::INotificationData> CreateNotificationData(const QuestGuidelineInfo& info) const override {
    // The result is an ordinary items alert with the message settings of the inner guideline, not
    // those of this object. It therefore equals the alert of a simple items guideline for the same
    // objective. Without an item guideline the result is null, which callers have to expect.
    return ItemGuidelineData ? ItemGuidelineData->CreateNotificationData(info) : nullptr;
  }
};

// --- Objects in a raid

struct InteractionTarget {
  // Stays Undefined unless the design data sets an action.
  items::InteractiveActionType RequiredAction = items::InteractiveActionType::Undefined;
  std::vector<items::InteractiveActionType> DisabledActions;
};

// Carries the actions as data only. It offers neither an element id nor a check of operations, so
// it can't act as the checker of an element guideline.
class QuestInteractionGuidelineNotificationData final : public QuestGuidelineNotificationData<InteractionTarget> {
 public:
  ENGINE_TYPE(QuestInteractionGuidelineNotificationData)
  using QuestGuidelineNotificationData::QuestGuidelineNotificationData;
};

class QuestInteractionGuidelineData final
    : public QuestGuideline<InteractionTarget, QuestInteractionGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestInteractionGuidelineData)
};

// --- Entries of the shelter's screens

struct ShelterModuleTarget {
  // The element id is also available through the provider interface; the foundation and the level
  // can be read only from the concrete alert.
  int32_t UiElementId = 0;
  core::UniqueId ShelterModuleFoundationId;
  int32_t ModuleLevel = 0;
};

class QuestShelterModuleGuidelineNotificationData final : public QuestGuidelineNotificationData<ShelterModuleTarget>,
                                                          public IGuidelineUiElementIdProvider {
 public:
  ENGINE_TYPE(QuestShelterModuleGuidelineNotificationData)
  using QuestGuidelineNotificationData::QuestGuidelineNotificationData;
  int32_t GetUiElementId() const override { return UiElementId; }
};

class QuestShelterModuleGuidelineData final
    : public QuestGuideline<ShelterModuleTarget, QuestShelterModuleGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestShelterModuleGuidelineData)
};

struct GlobalMapMissionTarget {
  int32_t MapId = 0;
};

class QuestGlobalMapMissionGuidelineNotificationData final
    : public QuestGuidelineNotificationData<GlobalMapMissionTarget> {
 public:
  ENGINE_TYPE(QuestGlobalMapMissionGuidelineNotificationData)
  using QuestGuidelineNotificationData::QuestGuidelineNotificationData;
};

class QuestGlobalMapMissionGuidelineData final
    : public QuestGuideline<GlobalMapMissionTarget, QuestGlobalMapMissionGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestGlobalMapMissionGuidelineData)
};

struct QuestTarget {
  // The quest to be highlighted. It is separate from QuestGuidelineInfo::QuestDataId, which names
  // the quest that the guideline belongs to, and the two may differ.
  core::UniqueId QuestDataId;
};

// Highlights the quest in the list of orders.
class QuestOrderGuidelineNotificationData final : public QuestGuidelineNotificationData<QuestTarget> {
 public:
  ENGINE_TYPE(QuestOrderGuidelineNotificationData)
  using QuestGuidelineNotificationData::QuestGuidelineNotificationData;
};

class QuestOrderGuidelineData final : public QuestGuideline<QuestTarget, QuestOrderGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestOrderGuidelineData)
};

// Highlights the quest's reward.
class QuestRewardGuidelineNotificationData final : public QuestGuidelineNotificationData<QuestTarget> {
 public:
  ENGINE_TYPE(QuestRewardGuidelineNotificationData)
  using QuestGuidelineNotificationData::QuestGuidelineNotificationData;
};

// Shares its target struct with the order guideline but has its own alert class. An order alert
// and a reward alert for the same objective are therefore not equal.
class QuestRewardGuidelineData final : public QuestGuideline<QuestTarget, QuestRewardGuidelineNotificationData> {
 public:
  ENGINE_TYPE(QuestRewardGuidelineData)
};

}  // namespace meta
