/*
 * Tests what the server does with accounts around a raid: admitting them, reporting their results
 * and leftover equipment, and giving out quests and equipment. The tests with remote services work
 * in turns: a call queues a request, the test answers it with a made-up response, and stepping the
 * frames lets a waiting task go on. The offline repositories need no such answers and take their
 * equipment from a file.
 */
#include "battle/rules/accounts/OfflineSessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountEquipmentRepository.h"
#include "battle/rules/accounts/SessionAccountMetaManager.h"
#include "battle/rules/accounts/SessionAccountRepositories.h"
#include "battle/rules/session/BattleSession.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RaidFixture.h"
#include "engine/files/Files.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/testing/TestFrames.h"
#include "items/components/MagazineComponent.h"
#include "items/equipment/EquipmentFactory.h"
#include "meta/quests/QuestData.h"
#include "meta/quests/QuestFactory.h"
#include "net/session/HandshakeMessages.h"

namespace battle {

using core::UniqueId;
using engine::LogLevel;
using net::AccountConnectedStatus;

using SessionAccountTest = RaidTest;

TEST_F(SessionAccountTest, AccountRequestsRepeatUntilAdmitted) {
  const UniqueId accountId = UniqueId::New();
  configuration.SessionInfo.MapName = "Depot";
  const auto ask = [&](const UniqueId& id) { return accounts->AccountStartedSession(id, "?", configuration, 600); };
  // Asking again while the answer is outstanding must not send a second request, so three calls
  // leave one.
  for (int i = 0; i < 3; ++i) EXPECT_EQ(ask(accountId), AccountConnectedStatus::Processing);
  ASSERT_EQ(metaServices.RequestCount(), 1u);
  using Started = meta::AccountStartedSessionApi::Request;
  EXPECT_EQ(metaServices.Request<Started>().ClientVersion, "0.0.0.0");
  EXPECT_EQ(metaServices.Request<Started>().SessionInformation->MapName, "Depot");
  metaServices.Answer<Started>(MakeAccount(accountId));
  // Once admitted, an account may ask again: it is allowed without another answer, and the log
  // notes once that its info is already there.
  for (int i = 0; i < 2; ++i) EXPECT_EQ(ask(accountId), AccountConnectedStatus::Allowed);
  EXPECT_EQ(log.Count(LogLevel::Info, "Account info already set"), 1);
  EXPECT_TRUE(equipments->GetEquipment(accountId) && quests->TryGetQuests(accountId));
  EXPECT_EQ(accounts->TryGetAccountInfo(accountId)->Nickname, "Rook");

  const UniqueId refusedId = UniqueId::New();
  meta::AccountStartedSessionApi::Response refusal;
  refusal.ErrorInfo.emplace();
  // A refusal isn't remembered. The second round starts at Processing again with a new request, so
  // an account refused once can be admitted later.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(ask(refusedId), AccountConnectedStatus::Processing);
    metaServices.Answer<Started>(refusal);
    EXPECT_EQ(ask(refusedId), AccountConnectedStatus::Denied);
    EXPECT_FALSE(accounts->TryGetAccountInfo(refusedId));
  }
}

TEST_F(SessionAccountTest, ResultsAreReportedUntilTheyArrive) {
  const auto result = accounts->AccountFinishedSession({.AccountId = UniqueId::New()});
  meta::AccountFinishedSessionApi::Response failure;
  failure.ErrorInfo = {"No connection", meta::ErrorInfo::Code::NetworkError};
  for (int i = 0; i < 3; ++i) {
    metaServices.Answer<meta::AccountFinishedSessionApi::Request>(failure);
    // Each failure is followed by 12 steps of one second, in which the next request must have been
    // sent, or there is nothing to answer. After three failures the fourth request succeeds and
    // ends the task.
    for (int seconds = 0; seconds < 12; ++seconds) frames.Step(1);
  }
  meta::AccountFinishedSessionApi::Response success;
  success.UpdateExperienceResult.emplace();
  metaServices.Answer<meta::AccountFinishedSessionApi::Request>(success);
  for (int i = 0; i < 2; ++i) frames.Step();
  EXPECT_TRUE(result.Result());
}

TEST_F(SessionAccountTest, StagesForOneRaidBeginAnewWithIt) {
  meta::QuestDataRepository data;
  data.InitializeFrom(core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
  ASSERT_TRUE(data.Load(engine::WithTypeIds(R"([{"Id": "00000000-0000-0000-0000-000000000001", "Stages": [
    {"ParentStageIndex": -1, "Objectives": [{"$type": "@KillObjective", "Data": {"TargetProgress": 2}}],
     "Modifiers": [{"$type": "@ChangeStageProgressModifier", "OnEnterSession": true}]}]}])")));
  meta::AccountQuests stored;
  stored.ActiveQuests = {meta::QuestFactory::CreateQuestCompressedInInitialState(*data.GetAllData().front())};
  // The stored progress is 1 of 2. The stage's modifier is set for entering a session, so taking
  // over the quests puts it back to 0.
  stored.ActiveQuests[0].Stages[0].Objectives[0].Progress = 1;
  const UniqueId accountId = UniqueId::New();
  SessionAccountQuestRepository repository(data);
  repository.SetQuestsFor(accountId, stored);
  EXPECT_EQ(repository.TryGetQuests(accountId)->ActiveQuests[0]->GetObjective(0, 0)->Progress(), 0);
}

TEST_F(SessionAccountTest, LeftEquipmentIsReportedForEachAccount) {
  const engine::Task<> none = accounts->SessionFinished("session");
  frames.Step();
  EXPECT_TRUE(none.IsFinished());

  const UniqueId ids[] = {UniqueId::New(), UniqueId::New()};
  std::vector<engine::Task<std::optional<meta::UpdateExperienceResult>>> results;
  for (const UniqueId& id : ids) Allow(id);
  for (const UniqueId& id : ids) {
    meta::AccountFinishedSessionParameter parameter;
    parameter.AccountId = id;
    results.push_back(accounts->AccountFinishedSession(parameter));
  }
  meta::AccountFinishedSessionApi::Response result;
  result.UpdateExperienceResult.emplace().IsLevelIncreased = true;
  metaServices.Answer<meta::AccountFinishedSessionApi::Request>(result);
  // Answers go to the requests in the order of sending: the first account gets the level increase,
  // the second an empty response and so no result.
  metaServices.Answer<meta::AccountFinishedSessionApi::Request>({});
  for (int i = 0; i < 2; ++i) frames.Step();
  EXPECT_TRUE(results[0].Result()->IsLevelIncreased);
  EXPECT_FALSE(results[1].Result());

  // Both players came with items of the same ids, so the second player's items got new ids. The first player loses an
  // item.
  const items::EquipmentDto first = equipments->GetEquipmentBeforeSession(ids[0]);
  const items::EquipmentDto second = equipments->GetEquipmentBeforeSession(ids[1]);
  EXPECT_NE(first.Id, second.Id);
  // Items are compared by position, which works because both accounts were allowed with the same
  // equipment.
  for (size_t i = 0; i < first.Items->size(); ++i) EXPECT_NE((*first.Items)[i].Id, (*second.Items)[i].Id);
  // The report is built from the items that still exist, not from the equipment before the
  // session, hence one item less below.
  session->ItemsManager().Erase(first.Items->back().Id);

  const engine::Task<> finished = accounts->SessionFinished("session");
  using Left = meta::SessionFinishedApi::Request;
  ASSERT_EQ(metaServices.RequestCount(), 2u) << "both reports are sent at the same time";
  EXPECT_EQ(metaServices.Request<Left>().SessionEquipmentDto.LeftInSessionItems->size(), first.Items->size() - 1);
  meta::SessionFinishedApi::Response failure;
  failure.ErrorInfo.emplace();
  // The failed report is logged and not sent again; the task waits for the other one and then
  // finishes.
  metaServices.Answer<Left>(failure);
  frames.Step();
  EXPECT_FALSE(finished.IsFinished());
  metaServices.Answer<Left>({});
  for (int i = 0; i < 4; ++i) frames.Step();
  EXPECT_TRUE(finished.IsFinished());
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't process session finished equipment"), 1);
}

TEST_F(SessionAccountTest, OfflineEquipmentComesFromTheFile) {
  OfflineSessionAccountEquipmentRepository offline(
      *session, *repositories->GetRepository<items::IItemTemplatesRepository>(),
      *repositories->GetRepository<items::IEquipmentSettingsRepository>(), serializer);
  const UniqueId accountId = UniqueId::New();
  const items::Equipment* equipment = offline.GetEquipment(accountId);
  std::vector<items::Item*> items;
  equipment->GatherItems(items, true);
  int fullMagazines = 0;
  for (const items::Item* item : items)
    if (const auto* magazine = item->GetComponent<items::MagazineComponent>()) fullMagazines += magazine->IsFull();
  EXPECT_GT(fullMagazines, 0);
  // The snapshot must hold the nested items too, as many as GatherItems finds in the live
  // equipment.
  EXPECT_EQ(offline.GetEquipmentBeforeSession(accountId).Items->size(), items.size());
  // Asking twice for one account gives equipment with another id, so the call is no lookup of the
  // earlier one.
  EXPECT_NE(offline.GetEquipment(accountId)->Id(), equipment->Id());
}

TEST_F(SessionAccountTest, DemonstrationPlayersWearTheSameClothes) {
  DemoOfflineSessionAccountEquipmentRepository demo(
      *session, *repositories->GetRepository<items::IItemTemplatesRepository>(),
      *repositories->GetRepository<items::IEquipmentSettingsRepository>(), serializer);
  // Collects template ids rather than item ids, since each player's items are things of their own
  // and only the kinds can match.
  const auto wornBy = [&](const UniqueId& accountId) {
    std::vector<items::Item*> items;
    demo.GetEquipment(accountId)->GatherItems(items, true);
    std::vector<UniqueId> templateIds;
    for (const items::Item* item : items) templateIds.push_back(item->TemplateId());
    return templateIds;
  };
  const UniqueId ids[] = {UniqueId::New(), UniqueId::New()};
  // The account made of d's has the clothes that random accounts get; the one of f's has others.
  // The clothes are alike, but each account still has equipment with its own id.
  const std::vector<UniqueId> clothes = wornBy(*UniqueId::Parse("dddddddd-dddd-dddd-dddd-dddddddddddd"));
  for (const UniqueId& id : ids) EXPECT_EQ(wornBy(id), clothes);
  EXPECT_NE(wornBy(*UniqueId::Parse("ffffffff-ffff-ffff-ffff-ffffffffffff")), clothes);
  EXPECT_NE(demo.GetEquipmentBeforeSession(ids[0]).Id, demo.GetEquipmentBeforeSession(ids[1]).Id);
}

// Cartridges of a wrong calibre must not keep the server busy for ever.
TEST_F(SessionAccountTest, MagazinesStayEmptyWhenNothingFits) {
  const std::string packagedFolder = engine::PackagedFolder();
  const engine::TemporaryFolder folder;
  engine::ReplaceFile("account_equipment_data.json", R"({"AccountEquipments": [{
    "AccountId": "ffffffff-ffff-ffff-ffff-ffffffffffff",
    "Data": [{"SlotType": "Backpack", "ItemInfo": {
      "TemplateId": "17e00000-0000-4000-8000-000000000009",
      "NestedItems": [{"TemplateId": "17e00000-0000-4000-8000-000000000004",
                       "CartridgeDataId": "17e00000-0000-4000-8000-000000000022"}]}}]}]})");
  // This setting is global, so it is put back at once for later tests. The repository must read
  // its file while it is constructed, as GetEquipment is called after the folder has changed back.
  engine::SetPackagedFolder(folder.Path());
  OfflineSessionAccountEquipmentRepository offline(
      *session, *repositories->GetRepository<items::IItemTemplatesRepository>(),
      *repositories->GetRepository<items::IEquipmentSettingsRepository>(), serializer);
  engine::SetPackagedFolder(packagedFolder);
  std::vector<items::Item*> items;
  // The file lists only the account of f's, yet a random account gets its things: that entry
  // serves accounts that aren't listed. The two items are the backpack and, after it, the magazine
  // inside.
  offline.GetEquipment(UniqueId::New())->GatherItems(items, true);
  ASSERT_EQ(items.size(), 2u);
  EXPECT_TRUE(items[1]->GetComponent<items::MagazineComponent>()->IsEmpty());
}

}  // namespace battle
