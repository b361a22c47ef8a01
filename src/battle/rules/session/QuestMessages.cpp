/*
 * Describes the quest operations for the wire, giving each a type id and its fields numbered keys;
 * those that come from players are marked as sent by clients.
 */
#include "battle/rules/session/QuestMessages.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void QuestProgressUpdatedMessage::Describe(engine::TypeBuilder<QuestProgressUpdatedMessage>& t) {
  t.TypeId("QuestProgressUpdatedMessage").Base<core::AbstractOperation>();
  t.Field("ChangedQuests", &QuestProgressUpdatedMessage::ChangedQuests).Key(0);
}

void ClientObjectiveProgressConfirmationMessage::Describe(
    engine::TypeBuilder<ClientObjectiveProgressConfirmationMessage>& t) {
  t.TypeId("ClientObjectiveProgressConfirmationMessage").Base<core::AbstractOperation>().Mark(core::kSentByClients);
  // There are no fields, so the arrival of the message is all it tells.
  t.Layout(0);
}

// Quest id, stage index and objective index together name one objective; the object and the
// desired items are checked against it.
void PlaceItemRequest::Describe(engine::TypeBuilder<PlaceItemRequest>& t) {
  t.TypeId("PlaceItemRequest").Base<core::AbstractOperation>().Mark(core::kSentByClients);
  t.Field("DestinationObjectId", &PlaceItemRequest::DestinationObjectId).Key(0);
  t.Field("QuestId", &PlaceItemRequest::QuestId).Key(1);
  t.Field("StageIndex", &PlaceItemRequest::StageIndex).Key(2);
  t.Field("ObjectiveIndex", &PlaceItemRequest::ObjectiveIndex).Key(3);
  t.Field("DesiredItemsToPlace", &PlaceItemRequest::DesiredItemsToPlace).Key(4);
}

// Confirmed means that the choice is reserved, not that items have moved.
void PlaceItemResponse::Describe(engine::TypeBuilder<PlaceItemResponse>& t) {
  t.TypeId("PlaceItemResponse").Base<core::AbstractOperation>();
  t.Field("Confirmed", &PlaceItemResponse::Confirmed).Key(0);
}

}  // namespace battle
