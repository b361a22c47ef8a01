/*
 * Registers two messages with the type system under fixed type ids: one carries a list of changed
 * quests under key 0, the other has no fields, so its arrival says everything.
 */
#include "battle/session/QuestMessages.h"

#include "engine/types/TypeBuilder.h"

namespace battle {

void QuestProgressUpdatedMessage::Describe(engine::TypeBuilder<QuestProgressUpdatedMessage>& t) {
  t.TypeId("QuestProgressUpdatedMessage").Base<core::AbstractOperation>();
  t.Field("ChangedQuests", &QuestProgressUpdatedMessage::ChangedQuests).Key(0);
}

void ClientObjectiveProgressConfirmationMessage::Describe(
    engine::TypeBuilder<ClientObjectiveProgressConfirmationMessage>& t) {
  t.TypeId("ClientObjectiveProgressConfirmationMessage").Base<core::AbstractOperation>().Mark(core::kSentByClients);
  t.Layout(0);
}

}  // namespace battle
