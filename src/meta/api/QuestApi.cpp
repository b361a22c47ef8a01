/*
 * Registers the fields of the quest messages under the names of their members. Responses also
 * register BaseHttpResponse as their base; GetQuestInfoRequest has no fields and so no Describe.
 */
#include "meta/api/QuestApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void GetQuestInfoResponse::Describe(engine::TypeBuilder<GetQuestInfoResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("AccountQuests", &GetQuestInfoResponse::AccountQuests);
}

void AcceptQuestRequest::Describe(engine::TypeBuilder<AcceptQuestRequest>& t) {
  t.Field("QuestDataId", &AcceptQuestRequest::QuestDataId);
}

void AcceptQuestResponse::Describe(engine::TypeBuilder<AcceptQuestResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("AcceptedQuestDto", &AcceptQuestResponse::AcceptedQuestDto);
  t.Field("ReadyToGiveReward", &AcceptQuestResponse::ReadyToGiveReward);
}

}  // namespace meta
