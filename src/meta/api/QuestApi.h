/*
 * Contracts for reading an account's quests and for accepting one by its QuestDataId. A request
 * has its response type and route as template arguments, and the response names the request in
 * turn.
 */
#pragma once

#include <optional>
#include <string_view>

#include "core/values/UniqueId.h"
#include "meta/api/HttpContracts.h"
#include "meta/state/AccountQuests.h"

namespace meta {

namespace Routes::Meta {
inline constexpr std::string_view kGetQuestInfo = "quest/get-quest-info";
inline constexpr std::string_view kAcceptQuest = "quest/accept-quest";
}  // namespace Routes::Meta

// The word struct in the argument declares the response here, because it is defined only after the
// request.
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
