#include "meta/quests/AccountQuests.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void QuestStateCompressed::Describe(engine::TypeBuilder<QuestStateCompressed>& t) {
  t.Field("Id", &QuestStateCompressed::Id);
  t.Field("DataId", &QuestStateCompressed::DataId);
}

void ReadyToGiveRewardQuestInfo::Describe(engine::TypeBuilder<ReadyToGiveRewardQuestInfo>& t) {
  t.Field("QuestId", &ReadyToGiveRewardQuestInfo::QuestId);
  t.Field("QuestDataId", &ReadyToGiveRewardQuestInfo::QuestDataId);
}

void AccountQuests::Describe(engine::TypeBuilder<AccountQuests>& t) {
  t.Field("ActiveQuests", &AccountQuests::ActiveQuests);
  t.Field("ReadyToGiveRewardQuests", &AccountQuests::ReadyToGiveRewardQuests);
  t.Field("CompletedQuests", &AccountQuests::CompletedQuests);
}

}  // namespace meta
