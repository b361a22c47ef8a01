/*
 * Decides whether an item operation follows a guideline, compares alerts, and registers guidelines
 * and alerts with the type system. A check takes the ids out of the operation, looks them up in
 * the operation context, and compares the item or slot it finds with the target stored in the
 * alert. The helpers at the top hide the differences between the kinds of operations from the
 * checks. The registrations list fields for the guidelines, but only bases and interfaces for the
 * alerts.
 */
#include "meta/quests/messages/QuestGuidelines.h"

#include "engine/types/TypeBuilder.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/operations/body/InstallBodyPartItemOperation.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/processing/ItemOperationBases.h"
#include "items/operations/processing/ItemsOperationContext.h"

namespace meta {

using core::INotificationData;
using items::EquipmentSlotType;

// --- Operations that fit a guideline

namespace {

// Returns the id of the item that the operation moves, or an empty id.
core::UniqueId MovedItemId(const core::AbstractOperation& operation) {
  // The kinds are tried in turn, and the first cast that succeeds gives the id. A new kind of
  // operation that moves an item has to be added here, or an items guideline will treat it like
  // one that moves nothing.
  if (const auto* add = engine::As<items::AddItemOperation>(&operation)) return add->ItemId;
  if (const auto* equip = engine::As<items::EquipItemOperation>(&operation)) return equip->ItemId;
  if (const auto* install = engine::As<items::InstallBodyPartItemOperation>(&operation)) return install->ItemId;
  return core::UniqueId::Empty;
}

// Returns the type of the slot, or None when there is no such slot.
EquipmentSlotType SlotTypeAt(const items::Equipment* equipment, int32_t slotIndex) {
  // The index is checked before GetSlotType sees it, so callers may pass -1 for an item that is in
  // no slot.
  return equipment && equipment->IsValidSlotIndex(slotIndex) ? equipment->GetSlotType(slotIndex)
                                                             : EquipmentSlotType::None;
}

// Returns the type of the slot that the operation changes, or nothing when it doesn't change any.
std::optional<EquipmentSlotType> TargetSlotType(const items::ItemsOperationContext& context,
                                                const core::AbstractOperation& operation) {
  // Keeps two cases apart: no equipment gives an empty optional, while equipment with an invalid
  // slot index gives None. An empty optional equals no slot type, but None equals a target of
  // None.
  const auto slotOf = [&](const items::Equipment* equipment, int32_t slotIndex) {
    return equipment ? std::optional(SlotTypeAt(equipment, slotIndex)) : std::nullopt;
  };
  // The operation names a container, not a slot. The container is itself looked up as an item in
  // its owner's equipment, so adding something to a container counts for the slot that holds the
  // container.
  if (const auto* add = engine::As<items::AddItemOperation>(&operation)) {
    const items::Equipment* owner = context.FindOwner(add->DestinationContainerId);
    // The -1 only avoids a call through a null owner; slotOf returns an empty optional for that
    // owner without looking at the index.
    return slotOf(owner, owner ? owner->GetSlotIndexForItem(add->DestinationContainerId) : -1);
  }
  // Equipping and installing name both the equipment and the slot index, so no search for the slot
  // is needed.
  if (const auto* equip = engine::As<items::EquipItemOperation>(&operation))
    return slotOf(context.FindEquipment(equip->DestinationEquipmentId), equip->SlotIndex);
  if (const auto* install = engine::As<items::InstallBodyPartItemOperation>(&operation))
    return slotOf(context.FindEquipment(install->DestinationEquipmentId), install->SlotIndex);
  // A dissection names only its target item. The way to the slot leads from the item to the player
  // who owns it, from there to that player's equipment, and then to the slot that holds the item.
  if (const auto* dissect = engine::As<items::IDissectItemOperation>(&operation)) {
    const core::UniqueId itemId = dissect->GetTargetItemId();
    const std::optional<int32_t> playerId = context.FindOwnerPlayerId(itemId);
    // Without an owning player there is no equipment to search, and the empty result matches no
    // guideline.
    if (!playerId) return {};
    const items::Equipment* equipment = context.FindEquipmentByPlayerId(*playerId);
    // SlotTypeAt tests the pointer before the index, so null equipment gives None here.
    return SlotTypeAt(equipment, equipment ? equipment->GetSlotIndexForItem(itemId) : -1);
  }
  return {};
}

}  // namespace

// Looks only at the item that is moved, not at where it goes. An operation that MovedItemId
// doesn't know is looked up with the empty id, and is compatible only if the context returns an
// item for it.
bool QuestItemsGuidelineNotificationData::IsCompatibleOperation(const items::ItemsOperationContext& context,
                                                                const core::AbstractOperation& operation) const {
  const items::Item* item = context.FindItem(MovedItemId(operation));
  return item && IsNullOrCompatible(ItemsFilter, *item);
}

bool QuestEquipmentSlotGuidelineNotificationData::IsCompatibleOperation(
    const items::ItemsOperationContext& context, const core::AbstractOperation& operation) const {
  // Compares an optional with a plain value: an empty optional is unequal to every slot type, so
  // operations that change no slot are refused without a test of their own. The right side is the
  // alert's field, which hides the type of the same name.
  return TargetSlotType(context, operation) == EquipmentSlotType;
}

// Accepts only add operations, because the target is a slot inside another item and not one of the
// equipment. It needs the moved item, the destination item and the slots of that destination; if
// one can't be found, the answer is false.
bool QuestSlotInContainerGuidelineNotificationData::IsCompatibleOperation(
    const items::ItemsOperationContext& context, const core::AbstractOperation& operation) const {
  const auto* add = engine::As<items::AddItemOperation>(&operation);
  if (!add) return false;
  const items::Item* item = context.FindItem(add->ItemId);
  const items::Item* destination = context.FindItem(add->DestinationContainerId);
  const items::SlotItemsContainer* slots = destination ? items::GetSlots(*destination) : nullptr;
  if (!item || !slots) return false;
  if (add->Position != items::Cell::None) return slots->GetSlotTypeByIndex(add->Position.I) == SlotType;
  // Without a position, the container is asked where it would put the item, and the type of that
  // slot decides. If it finds no place, the operation isn't compatible.
  const std::optional<items::ItemPlacement> placement = slots->AddItemCheck(*item);
  return placement && slots->GetSlotTypeByIndex(placement->Position.I) == SlotType;
}

// --- Alerts

bool AbstractQuestGuidelineNotificationData::Equals(const INotificationData& other) const {
  // The types are compared first because the static_cast is valid only when the other alert is of
  // the same class. The target isn't compared: two element alerts for the same objective are equal
  // even if one has element 5 and the other element 7. The same goes for the messages and
  // IsFollowGuidelineRequired.
  return &other.GetType() == &GetType() &&
         static_cast<const AbstractQuestGuidelineNotificationData&>(other).QuestGuidelineInfo.DeepEquals(
             QuestGuidelineInfo);
}

std::shared_ptr<const INotificationData> QuestUiElementWithOperationCheckerGuidelineData::CreateNotificationData(
    const QuestGuidelineInfo& info) const {
  // The inner guideline makes a complete alert for the same objective, and this alert is then used
  // only as a checker. An equipment slot guideline can serve here; the alert of an interaction
  // guideline can't, as it doesn't implement the checker interface.
  auto checker = engine::As<const IQuestGuidelineOperationChecker>(
      CheckerData ? CheckerData->CreateNotificationData(info) : nullptr);
  // The qualified call picks the template's version, which makes a plain element alert. An
  // unqualified call would reach this override again and recurse without end.
  if (!checker) return QuestGuideline::CreateNotificationData(info);
  // The guideline is passed twice, first as the source of the message and then as the element
  // target. The checker is moved into the alert, so it must not be used after this.
  return std::make_shared<QuestUiElementWithOperationCheckerGuidelineNotificationData>(info, *this, *this,
                                                                                       std::move(checker));
}

// --- Descriptions

void AbstractQuestGuideline::Describe(engine::TypeBuilder<AbstractQuestGuideline>& t) {
  // The class is abstract and can't be created from data by itself, so it gets no TypeId; the
  // concrete kinds name it as their base.
  t.Field("OverrideFollowGuidelineMessage", &AbstractQuestGuideline::OverrideFollowGuidelineMessage);
  t.Field("FollowGuidelineLocalizedMessage", &AbstractQuestGuideline::FollowGuidelineLocalizedMessage);
}

void QuestUiElementGuidelineData::Describe(engine::TypeBuilder<QuestUiElementGuidelineData>& t) {
  // The base named here skips the QuestGuideline template, which isn't declared as an engine type.
  // The fields inherited from the target struct therefore have to be registered by the guideline
  // itself.
  t.TypeId("QuestUiElementGuidelineData").Base<AbstractQuestGuideline>();
  // The registered name differs from the field's: it is UiControlId here and in the next
  // guideline, but UiElementId in the slot and shelter module guidelines. Renaming the field must
  // leave the string as it is.
  t.Field("UiControlId", &QuestUiElementGuidelineData::UiElementId);
}

void QuestUiElementWithOperationCheckerGuidelineData::Describe(
    engine::TypeBuilder<QuestUiElementWithOperationCheckerGuidelineData>& t) {
  t.TypeId("QuestUiElementWithOperationCheckerGuidelineData").Base<AbstractQuestGuideline>();
  t.Field("UiControlId", &QuestUiElementWithOperationCheckerGuidelineData::UiElementId);
  t.Field("CheckerData", &QuestUiElementWithOperationCheckerGuidelineData::CheckerData);
}

void QuestEquipmentSlotGuidelineData::Describe(engine::TypeBuilder<QuestEquipmentSlotGuidelineData>& t) {
  t.TypeId("QuestEquipmentSlotGuidelineData").Base<AbstractQuestGuideline>();
  t.Field("EquipmentSlotType", &QuestEquipmentSlotGuidelineData::EquipmentSlotType);
}

void QuestSlotInContainerGuidelineData::Describe(engine::TypeBuilder<QuestSlotInContainerGuidelineData>& t) {
  t.TypeId("QuestSlotInContainerGuidelineData").Base<AbstractQuestGuideline>();
  t.Field("UiElementId", &QuestSlotInContainerGuidelineData::UiElementId);
  t.Field("SlotType", &QuestSlotInContainerGuidelineData::SlotType);
}

void QuestItemsGuidelineData::Describe(engine::TypeBuilder<QuestItemsGuidelineData>& t) {
  t.TypeId("QuestItemsGuidelineData").Base<AbstractQuestGuideline>();
  t.Field("ItemsFilter", &QuestItemsGuidelineData::ItemsFilter);
}

void QuestTapAndTapItemInteractionGuidelineData::Describe(
    engine::TypeBuilder<QuestTapAndTapItemInteractionGuidelineData>& t) {
  // This is the one guideline here that is marked as complex, so the interface has to be
  // registered next to the base.
  t.TypeId("QuestTapAndTapItemInteractionGuidelineData").Base<AbstractQuestGuideline>().Implements<IComplexGuideline>();
  t.Field("ItemGuidelineData", &QuestTapAndTapItemInteractionGuidelineData::ItemGuidelineData);
  t.Field("DestinationGuidelineData", &QuestTapAndTapItemInteractionGuidelineData::DestinationGuidelineData);
}

void QuestInteractionGuidelineData::Describe(engine::TypeBuilder<QuestInteractionGuidelineData>& t) {
  t.TypeId("QuestInteractionGuidelineData").Base<AbstractQuestGuideline>();
  t.Field("RequiredAction", &QuestInteractionGuidelineData::RequiredAction);
  t.Field("DisabledActions", &QuestInteractionGuidelineData::DisabledActions);
}

void QuestShelterModuleGuidelineData::Describe(engine::TypeBuilder<QuestShelterModuleGuidelineData>& t) {
  t.TypeId("QuestShelterModuleGuidelineData").Base<AbstractQuestGuideline>();
  t.Field("UiElementId", &QuestShelterModuleGuidelineData::UiElementId);
  t.Field("ShelterModuleFoundationId", &QuestShelterModuleGuidelineData::ShelterModuleFoundationId);
  t.Field("ModuleLevel", &QuestShelterModuleGuidelineData::ModuleLevel);
}

void QuestGlobalMapMissionGuidelineData::Describe(engine::TypeBuilder<QuestGlobalMapMissionGuidelineData>& t) {
  t.TypeId("QuestGlobalMapMissionGuidelineData").Base<AbstractQuestGuideline>();
  t.Field("MapId", &QuestGlobalMapMissionGuidelineData::MapId);
}

void QuestOrderGuidelineData::Describe(engine::TypeBuilder<QuestOrderGuidelineData>& t) {
  t.TypeId("QuestOrderGuidelineData").Base<AbstractQuestGuideline>();
  // The order and reward guidelines register the same single field; only their type ids tell them
  // apart.
  t.Field("QuestDataId", &QuestOrderGuidelineData::QuestDataId);
}

void QuestRewardGuidelineData::Describe(engine::TypeBuilder<QuestRewardGuidelineData>& t) {
  t.TypeId("QuestRewardGuidelineData").Base<AbstractQuestGuideline>();
  t.Field("QuestDataId", &QuestRewardGuidelineData::QuestDataId);
}

// Notification data of guidelines never leaves the client, so its fields aren't described.

void AbstractQuestGuidelineNotificationData::Describe(engine::TypeBuilder<AbstractQuestGuidelineNotificationData>& t) {
  // The notification interface is registered once here, and the concrete alerts name this class as
  // their base. Their own interfaces are listed by hand and have to be kept in step with the C++
  // base classes.
  t.Implements<INotificationData>();
}

void QuestUiElementGuidelineNotificationData::Describe(
    engine::TypeBuilder<QuestUiElementGuidelineNotificationData>& t) {
  t.Base<AbstractQuestGuidelineNotificationData>().Implements<IGuidelineUiElementIdProvider>();
}

void QuestUiElementWithOperationCheckerGuidelineNotificationData::Describe(
    engine::TypeBuilder<QuestUiElementWithOperationCheckerGuidelineNotificationData>& t) {
  t.Base<AbstractQuestGuidelineNotificationData>();
  t.Implements<IGuidelineUiElementIdProvider, IQuestGuidelineOperationChecker>();
}

void QuestEquipmentSlotGuidelineNotificationData::Describe(
    engine::TypeBuilder<QuestEquipmentSlotGuidelineNotificationData>& t) {
  // Has no element id interface, since its target holds only a slot type.
  t.Base<AbstractQuestGuidelineNotificationData>().Implements<IQuestGuidelineOperationChecker>();
}

void QuestSlotInContainerGuidelineNotificationData::Describe(
    engine::TypeBuilder<QuestSlotInContainerGuidelineNotificationData>& t) {
  t.Base<AbstractQuestGuidelineNotificationData>();
  t.Implements<IGuidelineUiElementIdProvider, IQuestGuidelineOperationChecker>();
}

void QuestItemsGuidelineNotificationData::Describe(engine::TypeBuilder<QuestItemsGuidelineNotificationData>& t) {
  t.Base<AbstractQuestGuidelineNotificationData>().Implements<IQuestGuidelineOperationChecker>();
}

void QuestInteractionGuidelineNotificationData::Describe(
    engine::TypeBuilder<QuestInteractionGuidelineNotificationData>& t) {
  t.Base<AbstractQuestGuidelineNotificationData>();
}

void QuestShelterModuleGuidelineNotificationData::Describe(
    engine::TypeBuilder<QuestShelterModuleGuidelineNotificationData>& t) {
  t.Base<AbstractQuestGuidelineNotificationData>().Implements<IGuidelineUiElementIdProvider>();
}

void QuestGlobalMapMissionGuidelineNotificationData::Describe(
    engine::TypeBuilder<QuestGlobalMapMissionGuidelineNotificationData>& t) {
  t.Base<AbstractQuestGuidelineNotificationData>();
}

void QuestOrderGuidelineNotificationData::Describe(engine::TypeBuilder<QuestOrderGuidelineNotificationData>& t) {
  t.Base<AbstractQuestGuidelineNotificationData>();
}

void QuestRewardGuidelineNotificationData::Describe(engine::TypeBuilder<QuestRewardGuidelineNotificationData>& t) {
  t.Base<AbstractQuestGuidelineNotificationData>();
}

}  // namespace meta
