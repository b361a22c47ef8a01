#pragma once

#include "core/values/UniqueId.h"
#include "meta/api/HttpContracts.h"
#include "meta/api/Routes.h"

namespace meta {

struct GetQuestInfoRequest : AbstractHttpRequest<struct GetQuestInfoResponse, Routes::Meta::kGetQuestInfo> {};
struct GetQuestInfoResponse : AbstractHttpResponse<GetQuestInfoRequest> {};

struct AcceptQuestRequest : AbstractHttpRequest<struct AcceptQuestResponse, Routes::Meta::kAcceptQuest> {
  ENGINE_TYPE(AcceptQuestRequest)
  core::UniqueId QuestDataId;
};
struct AcceptQuestResponse : AbstractHttpResponse<AcceptQuestRequest> {
  ENGINE_TYPE(AcceptQuestResponse)
  bool ReadyToGiveReward = false;
};

}  // namespace meta
