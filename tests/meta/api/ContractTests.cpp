/*
 * Pins down the JSON that requests and responses turn into and are read from. Some tests compare
 * whole texts, so a renamed, reordered, added or dropped member fails them; others read a text and
 * check the members. All share one serializer.
 */
#include "core/serial/JsonAbstractionSerializer.h"
#include "meta/api/AccountApi.h"
#include "meta/api/GlobalMapApi.h"
#include "meta/api/LoginApi.h"
#include "meta/api/MatchmakingApi.h"
#include "meta/api/NotificationsApi.h"
#include "meta/api/ShelterApi.h"

namespace meta {
namespace {

const core::TypeResolver types;
// Built from types, so it has to stay below it: globals in one source file are initialized in the
// order they are declared.
const core::JsonAbstractionSerializer json(types);

// Other versions of clients and services rely on the omitted members, and on the empty texts.
TEST(Contracts, TravelWithoutZerosButWithEmptyTexts) {
  EXPECT_EQ(json.SerializeObject(GetQosServersRequest()), "{}");
  EXPECT_EQ(json.SerializeObject(GetNotificationsRequest()), R"({"LoginId":"","ContentVersionId":""})");
  // An empty map is written as {}, unlike a zero, which is left out.
  EXPECT_EQ(json.SerializeObject(CreateMatchmakingTicketHttpRequest()), R"({"MapName":"","RegionToLatency":{}})");
  // The version is written because it is not zero, so raising it changes this text.
  EXPECT_EQ(json.SerializeObject(RefreshTokenRequest()), R"({"ApiVersion":3,"ContentVersionId":""})");
  EXPECT_EQ(json.SerializeObject(StartMissionRequest()), "{}");
  EXPECT_EQ(json.SerializeObject(CancelMatchmakingTicketHttpResponse()), "{}");
  GetMatchmakingTicketHttpResponse ticket;
  ticket.CurrentStatus = MatchmakingTicketStatus::Matched;
  // The status travels as its number, 4 for Matched, so renumbering the enum would change what the
  // other side reads.
  EXPECT_EQ(json.SerializeObject(ticket), R"({"TicketId":"","MatchId":"","QueueName":"","CurrentStatus":4})");
}

TEST(Contracts, ReadErrorsAndSharedAnswers) {
  const auto response = json.DeserializeObject<GetEquipmentResponse>(
      R"({"ErrorInfo":{"Message":"no","ErrorCode":4,"ApplicationErrorCode":42},)"
      R"("Equipment":{"Id":"00000000-0000-0000-0000-00000000000a"}})");
  ASSERT_TRUE(response.ErrorInfo);
  EXPECT_EQ(response.ErrorInfo->ToString(), "Message=no;ErrorCode=ApplicationError");
  // ToString names the error code but leaves this number out, so it is checked by itself.
  EXPECT_EQ(response.ErrorInfo->ApplicationErrorCode, 42);
  // Error info does not keep the rest of the response from being read.
  EXPECT_FALSE(response.Equipment.Id.IsEmpty());
  EXPECT_EQ(GetEquipmentRequest().GetRelativeUrl(), "equipment/get-equipment");
}

TEST(Contracts, BringWholeRecords) {
  const std::string id = R"("00000000-0000-0000-0000-00000000000a")";
  // The outer EquipmentDto wraps an inner one and holds the repair time beside it, hence the name
  // twice in a row.
  const std::string shelter = R"({"Result":{"AccountDto":{"Nickname":"Ann"},"EquipmentDto":{"EquipmentDto":{"Id":)" +
                              id + R"(},"AutoRepairStartedAtUtc":"2026-12-22T00:00:00Z"},"Shops":[{"Id":)" + id +
                              R"(,"OrderNumber":3,"Status":2,"Balance":{},"HideInInterface":true}]}})";
  const auto answer = json.DeserializeObject<GetAllDataForShelterApi::Response>(shelter);
  ASSERT_TRUE(answer.Result);
  EXPECT_EQ(answer.Result->AccountDto.Nickname, "Ann");
  EXPECT_TRUE(answer.Result->EquipmentDto.AutoRepairStartedAtUtc);
  // Stops the test here if the list is not as long as expected, since the next lines index into
  // it.
  ASSERT_EQ(answer.Result->Shops.size(), 1u);
  EXPECT_EQ(answer.Result->Shops[0].Status, ShopStatus::Locked);
  EXPECT_TRUE(answer.Result->Shops[0].HideInInterface);

  const std::string started = R"({"StartedMission":{"Id":)" + id + R"(,"DeletedItemIds":[)" + id +
                              R"(],"ChangedItemDtos":[],"MapName":"Yard"}})";
  // Reading and writing again must give the same text. The empty ChangedItemDtos list has to stay,
  // and no unset member may appear.
  EXPECT_EQ(json.SerializeObject(json.DeserializeObject<StartMissionResponse>(started)), started);
}

}  // namespace
}  // namespace meta
