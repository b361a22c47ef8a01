#include "core/serial/JsonAbstractionSerializer.h"
#include "meta/api/AccountApi.h"
#include "meta/api/GlobalMapApi.h"
#include "meta/api/LoginApi.h"
#include "meta/api/MatchmakingApi.h"
#include "meta/api/NotificationsApi.h"

namespace meta {
namespace {

const core::TypeResolver types;
const core::JsonAbstractionSerializer json(types);

// Peers rely on what is left out, and on what isn't.
TEST(Contracts, TravelWithoutZerosButWithEmptyTexts) {
  EXPECT_EQ(json.SerializeObject(GetQosServersRequest()), "{}");
  EXPECT_EQ(json.SerializeObject(GetNotificationsRequest()), R"({"LoginId":"","ContentVersionId":""})");
  EXPECT_EQ(json.SerializeObject(CreateMatchmakingTicketHttpRequest()), R"({"MapName":"","RegionToLatency":{}})");
  EXPECT_EQ(json.SerializeObject(RefreshTokenRequest()), R"({"ApiVersion":3,"ContentVersionId":""})");
  EXPECT_EQ(json.SerializeObject(StartMissionRequest()), "{}");
  EXPECT_EQ(json.SerializeObject(CancelMatchmakingTicketHttpResponse()), "{}");
  GetMatchmakingTicketHttpResponse ticket;
  ticket.CurrentStatus = MatchmakingTicketStatus::Matched;
  EXPECT_EQ(json.SerializeObject(ticket), R"({"TicketId":"","MatchId":"","QueueName":"","CurrentStatus":4})");
}

TEST(Contracts, ReadErrorsAndSharedAnswers) {
  const auto response = json.DeserializeObject<GetEquipmentResponse>(
      R"({"ErrorInfo":{"Message":"no","ErrorCode":4,"ApplicationErrorCode":42},)"
      R"("Equipment":{"Id":"00000000-0000-0000-0000-00000000000a"}})");
  ASSERT_TRUE(response.ErrorInfo);
  EXPECT_EQ(response.ErrorInfo->ToString(), "Message=no;ErrorCode=ApplicationError");
  EXPECT_EQ(response.ErrorInfo->ApplicationErrorCode, 42);
  EXPECT_FALSE(response.Equipment.Id.IsEmpty());
  EXPECT_EQ(GetEquipmentRequest().GetRelativeUrl(), "equipment/get-equipment");
}

}  // namespace
}  // namespace meta
