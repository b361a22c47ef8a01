#pragma once

#include <optional>

#include "core/values/UniqueId.h"
#include "meta/api/HttpContracts.h"
#include "meta/api/Routes.h"
#include "meta/quests/AccountQuests.h"

namespace meta {

struct GetQuestInfoRequest : AbstractHttpRequest<struct GetQuestInfoResponse, Routes::Meta::kGetQuestInfo> {};
struct GetQuestInfoResponse : AbstractHttpResponse<GetQuestInfoRequest> {
  ENGINE_TYPE(GetQuestInfoResponse)
  meta::AccountQuests AccountQuests;
};

struct AcceptQuestRequest : AbstractHttpRequest<struct AcceptQuestResponse, Routes::Meta::kAcceptQuest> {
  ENGINE_TYPE(AcceptQuestRequest)
  core::UniqueId QuestDataId;
};
struct AcceptQuestResponse : AbstractHttpResponse<AcceptQuestRequest> {
  ENGINE_TYPE(AcceptQuestResponse)
  std::optional<QuestStateCompressed> AcceptedQuestDto;
  bool ReadyToGiveReward = false;
};

}  // namespace meta
