/*
 * Registers the fields of the quest records with the type system, each under a name and a numeric
 * key. Keys are counted within a type, so Id and QuestId can both have key 0, but two fields of
 * one type must not share one.
 */
#include "meta/quests/AccountQuests.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void QuestStateCompressed::Describe(engine::TypeBuilder<QuestStateCompressed>& t) {
  t.Field("Id", &QuestStateCompressed::Id).Key(0);
  t.Field("DataId", &QuestStateCompressed::DataId).Key(1);
}

void ReadyToGiveRewardQuestInfo::Describe(engine::TypeBuilder<ReadyToGiveRewardQuestInfo>& t) {
  t.Field("QuestId", &ReadyToGiveRewardQuestInfo::QuestId).Key(0);
  t.Field("QuestDataId", &ReadyToGiveRewardQuestInfo::QuestDataId).Key(1);
}

void AccountQuests::Describe(engine::TypeBuilder<AccountQuests>& t) {
  t.Field("ActiveQuests", &AccountQuests::ActiveQuests).Key(2);
  t.Field("ReadyToGiveRewardQuests", &AccountQuests::ReadyToGiveRewardQuests).Key(3);
  t.Field("CompletedQuests", &AccountQuests::CompletedQuests).Key(4);
}

}  // namespace meta
