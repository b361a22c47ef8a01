#include "meta/api/QuestApi.h"

#include "engine/types/TypeBuilder.h"

namespace meta {

void AcceptQuestRequest::Describe(engine::TypeBuilder<AcceptQuestRequest>& t) {
  t.Field("QuestDataId", &AcceptQuestRequest::QuestDataId);
}

void AcceptQuestResponse::Describe(engine::TypeBuilder<AcceptQuestResponse>& t) {
  t.Base<BaseHttpResponse>();
  t.Field("ReadyToGiveReward", &AcceptQuestResponse::ReadyToGiveReward);
}

}  // namespace meta
