/*
 * Exercises the offline meta server from outside: tests log in, play raids through reports, send
 * requests and check both the answers and the text of offline.save. Where persistence matters, a
 * test starts the program a second time, often after EndWith has put down an exact save text, so
 * that the new run knows only what that file tells it. Some tests reach into the live account
 * through GetAccountContext to set up a state directly instead of playing towards it. Time is
 * simulated: host steps move crafts, tickets, missions and weekly ratings on, while Wait also
 * gives the threads that write saves some real time.
 */
#include <algorithm>
#include <filesystem>

#include "OfflineMetaServerFixture.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/operations/moving/GetEquipmentForAccountOperation.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "items/resources/ShoppingUtils.h"
#include "meta/api/GlobalMapApi.h"
#include "meta/api/ItemOperationApi.h"
#include "meta/api/MailboxApi.h"
#include "meta/api/PurchaseApi.h"
#include "meta/api/QuestApi.h"
#include "meta/api/ShelterApi.h"
#include "meta/api/ShopApi.h"
#include "meta/calendars/EventCalendarComponent.h"
#include "meta/calendars/EventCalendarOperations.h"
#include "meta/missions/InsuranceMissionData.h"
#include "meta/operations/GetLeaderboardTopOperation.h"
#include "meta/shops/SellOperation.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineLoginService.h"

namespace app {

namespace {

// These ids have to match templates in the item repository. The backpack and the pistol must also
// belong to the equipment of a new account, because tests look them up there by template id.
const core::UniqueId kCartridges = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000003");
const core::UniqueId kBackpack = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000009");
const core::UniqueId kHaulingPack = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000018");
const core::UniqueId kPistol = *core::UniqueId::Parse("17e00000-0000-4000-8000-000000000020");

}  // namespace

TEST_F(OfflineMetaServerTest, TheFirstAccountIsKept) {
  Start();
  const core::UniqueId accountId = LogIn();
  const std::optional<meta::UpdateExperienceResult> result = PlayRaid(accountId);
  ASSERT_TRUE(result) << log.Text();
  // Seven is the experience that PlayRaid reports for each raid.
  EXPECT_EQ(result->NewExperience.ExperiencePoints, 7);
  // A fresh id stands for a player who has never logged in here. The raid must work, and must not
  // disturb the account of the first login.
  EXPECT_FALSE(PlayRaid(core::UniqueId::New())->IsLevelIncreased) << "accounts of other processes can play, too";
  const auto equipment = Ask(meta::GetEquipmentRequest()).Equipment;

  Start();
  // The stranger's raid comes before LogIn on purpose: the login after it still has to find the
  // saved account, not the stranger's.
  EXPECT_TRUE(PlayRaid(core::UniqueId::New())) << "a raid works before the first login";
  EXPECT_EQ(LogIn(), accountId);
  EXPECT_EQ(CountOfRaids(), 1);
  EXPECT_EQ(Ask(meta::GetEquipmentRequest()).Equipment.Id, equipment.Id);
  EXPECT_EQ(Ask(meta::GetInventoryRequest()).Inventory.ItemsContainerDto.Items->size(), 16u);
  // CountOfRaids speaks for the account that logged in last, so the count goes from 1 to 0 with
  // the other device and back to 1 with the first one.
  EXPECT_NE(LogIn("another device"), accountId);
  EXPECT_EQ(CountOfRaids(), 0);
  EXPECT_EQ(LogIn(), accountId);
  EXPECT_EQ(CountOfRaids(), 1);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << log.Text();
}

TEST_F(OfflineMetaServerTest, QuestsAndCraftsOutliveTheProgram) {
  Start();
  // Only this login uses the social network token. After the restart the plain device token has to
  // find the same account, and the login provider checked at the end has to come from the save.
  const core::UniqueId accountId = LogIn(std::string(net::OfflineLoginService::kSocialNetworkToken));
  const auto getQuests = [&] { return Ask(meta::GetQuestInfoRequest()).AccountQuests; };
  const auto getIds = [&] {
    std::vector<core::UniqueId> ids;
    for (const meta::QuestStateCompressed& quest : getQuests().ActiveQuests) ids.push_back(quest.Id);
    return ids;
  };
  const std::vector<core::UniqueId> quests = getIds();
  ASSERT_FALSE(quests.empty());
  meta::SetAccountNicknameRequest nickname;
  nickname.Nickname = "Otter";
  Ask(nickname);
  // The nickname serves as a marker in the save's text, which shows when a save with this change
  // has been written.
  const auto isNameSaved = [this] { return Saved().find("Otter") != std::string::npos; };
  WaitUntil(isNameSaved);
  EXPECT_TRUE(isNameSaved());
  const std::string idle = Saved();
  // Ten simulated minutes without a request: the text must stay the same to the last character, so
  // time passing alone may not count as a change.
  Wait(600);
  EXPECT_TRUE(Saved() == idle) << "an idle account isn't saved again";

  // A reference into the live account, so the crafts start without requests, materials or waiting.
  std::vector<meta::CraftBenchDto>& benches = MetaServer().GetAccountContext(accountId)->CraftBenches();
  for (const size_t i : {0, 1, 2}) {
    benches.at(i).Status = meta::CraftBenchStatus::Crafting;
    // The benches get 5, 3005 and 6005 seconds. The program is closed for 3000, so the first is
    // done, the second is done with the few seconds that pass while the program runs, and the
    // third still has about half its time left.
    benches[i].DurationLeft = 5 + 3000.0f * static_cast<float>(i);
  }
  WaitUntil([&] { return Saved() != idle; });
  // Saved() is read before the program ends, so the restart sees the regular save and nothing that
  // the shutdown might add.
  EndWith(Saved());
  // Passes the time while no program exists; the next run has to work out the difference by
  // itself.
  host.Step(3000);
  Start();
  EXPECT_EQ(LogIn(), accountId);
  EXPECT_EQ(getIds(), quests);
  const auto context = MetaServer().GetAccountContext(accountId);
  EXPECT_EQ(context->CraftBenches().at(0).Status, meta::CraftBenchStatus::Done);
  EXPECT_EQ(context->CraftBenches().at(1).Status, meta::CraftBenchStatus::Done)
      << "crafts go on while the program is closed";
  EXPECT_EQ(context->CraftBenches().at(2).Status, meta::CraftBenchStatus::Crafting);
  EXPECT_EQ(context->GetAccountDto().ExternalLoginProvider, core::ExternalLoginProvider::Facebook);
}

TEST_F(OfflineMetaServerTest, ClientsReadTheSaveOfALocalBattleServer) {
  const Settings settings{{"offline.full_offline", "true"}};
  Start(settings);
  const core::UniqueId accountId = LogIn();
  WaitUntil([&] { return !Saved().empty(); });
  const std::string before = Saved();
  ASSERT_TRUE(PlayRaid(accountId));
  WaitUntil([&] { return Saved() != before; });
  // Further saves may follow the first changed one. Waiting lets them finish, so that `after`
  // holds the raid's final state.
  Wait(20);
  const std::string after = Saved();

  // The raid ends for other players after this player has gone home and saved new changes there.
  ASSERT_TRUE(engine::ReplaceFile("offline.save", before));
  meta::SessionFinishedApi::Request over;
  over.SessionEquipmentDto = {accountId, kRaid, {}};
  // This server still holds the account as it was after the raid. If it saved that now, it would
  // overwrite what the player has changed at home, so the file must stay equal to `before`.
  Report(over);
  Wait(20);
  EXPECT_EQ(Saved(), before);
  EndWith(before);

  Start(settings, "--client");
  ASSERT_EQ(LogIn(), accountId) << log.Text();
  // Counts raids through the request that a client sends when it comes home. CountOfRaids uses the
  // plain account request, which isn't what is examined here.
  const auto countRaids = [this] {
    return Ask(meta::GetAllDataForShelterApi::Request())
        .Result->AccountDto.Counters.GetValue(items::CounterType::SessionNumber);
  };
  EXPECT_EQ(countRaids(), 0);
  // The file is exchanged under the running client, as a battle server in another process would do
  // it. The count must go from 0 to 1 without a new login.
  ASSERT_TRUE(engine::ReplaceFile("offline.save", after));
  EXPECT_EQ(countRaids(), 1);

  // The battle server reads the save two seconds after the search has begun.
  Wait(20);
  meta::SetAccountNicknameRequest lastChange;
  lastChange.Nickname = "Zebrafish";
  Ask(lastChange);
  meta::CreateMatchmakingTicketHttpRequest search;
  search.MapName = "Depot";
  AskMatchmaking(search);
  const auto isSaved = [this] { return Saved().find(R"("Zebrafish")") != std::string::npos; };
  // At most 1000 steps of a millisecond make one simulated second, which stays below the two
  // seconds that the battle server waits. WaitUntil would step whole seconds and could hide a save
  // that comes too late.
  for (int i = 0; i < 1000 && !isSaved(); ++i) {
    host.Step(0.001);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  EXPECT_TRUE(isSaved());
}

TEST_F(OfflineMetaServerTest, ALocalBattleServerReadsTheSaveAgainWhenItsPlayerComesBack) {
  const Settings settings{{"offline.full_offline", "true"}};
  Start(settings);
  meta::AccountStartedSessionApi::Request started;
  started.AccountId = LogIn();
  started.SessionInformation.emplace().SessionId = kRaid;
  WaitUntil([&] { return !Saved().empty(); });
  EndWith(Saved());

  // Nobody logs in during this run: the server has to get the account from the save when the
  // started report arrives.
  Start(settings);
  // The quotes make the search below hit the nickname as a whole JSON string, not a part of some
  // longer text.
  const std::string name = '"' + Report(started).AccountDto.Nickname + '"';
  // Gives the server time to write its own state, so that the change below is made to a file it
  // has finished with.
  Wait(20);
  // The player leaves before he comes in, and changes something at home.
  std::string save = Saved();
  ASSERT_NE(save.find(name), std::string::npos);
  save.replace(save.find(name), name.size(), R"("Zebrafish")");
  ASSERT_TRUE(engine::ReplaceFile("offline.save", save));
  // The second started report for the same player must bring the name from the file, not the one
  // that the server already had in memory.
  EXPECT_EQ(Report(started).AccountDto.Nickname, "Zebrafish");
  // The answer alone isn't enough: later saves of this server must contain the new name as well.
  Wait(20);
  EXPECT_NE(Saved().find(R"("Zebrafish")"), std::string::npos) << "the battle server has lost the changes";
}

TEST_F(OfflineMetaServerTest, SavesWhenTheDiskHasRoomAgain) {
  const std::string inTheWay = folder.Path() + "/offline.save";
  // A directory with the save's name makes writing the file fail for as long as it exists.
  std::filesystem::create_directory(inTheWay);
  Start();
  const core::UniqueId accountId = LogIn();
  // A minute leaves room for several attempts, yet one error is expected in all, so repeated
  // failures mustn't fill the log.
  Wait(60);
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 1) << log.Text();
  std::filesystem::remove(inTheWay);
  // No request is sent after the directory is gone. The account must still be pending from the
  // failed attempts, and be written without a new change.
  WaitUntil([this] { return !Saved().empty(); });
  EndWith(Saved());
  Start();
  EXPECT_EQ(LogIn(), accountId);
}

TEST_F(OfflineMetaServerTest, KeepsACopyOfAnUnreadableSave) {
  Start();
  const core::UniqueId accountId = LogIn();
  WaitUntil([this] { return !Saved().empty(); });
  const std::string sound = Saved();
  std::string withLostItem = sound;
  const std::string cartridges = kCartridges.ToString();
  // Gives each stack of cartridges an unknown template id, so the text remains well-formed but
  // refers to items that don't exist. The loop ends because a replaced id can't be found again.
  for (size_t at; (at = withLostItem.find(cartridges)) != std::string::npos;)
    withLostItem.replace(at, cartridges.size(), core::UniqueId::New().ToString());
  ASSERT_NE(withLostItem, sound);
  // Compares the content as well as the name, because copies from earlier rounds lie in the same
  // folder.
  const auto isKept = [&](const std::string& text) {
    return std::ranges::any_of(std::filesystem::directory_iterator(folder.Path()), [&](const auto& file) {
      const std::string name = file.path().filename();
      return name.starts_with("offline.save.2") && engine::ReadText(folder.Path(), name) == text;
    });
  };
  // Four rounds: a sound save, one with unknown items, one cut off in the middle and an empty one.
  // Only the sound one may leave no copy behind.
  for (const std::string& save : {sound, withLostItem, sound.substr(0, sound.size() / 2), std::string()}) {
    EndWith(sound);
    // The sound text is put down first and the round's text then goes over it. As the login finds
    // the account even when the new text is empty, the sound one has to remain available as a
    // fallback.
    ASSERT_TRUE(engine::ReplaceFile("offline.save", save, true));
    Start();
    EXPECT_EQ(LogIn(), accountId) << log.Text();
    Wait(5);
    if (save != sound) WaitUntil([&] { return isKept(save); });
    EXPECT_EQ(isKept(save), save != sound) << save.size();
  }

  // Here both the earlier and the current text are unreadable, so no account can be restored. The
  // login must fail and the file must stay as it is, instead of being replaced by a new account.
  EndWith("{");
  ASSERT_TRUE(engine::ReplaceFile("offline.save", "}", true));
  Start();
  EXPECT_TRUE(LogIn().IsEmpty());
  EXPECT_TRUE(HasLogged("Can't read offline.save"));
  Wait(5);
  EXPECT_EQ(Saved(), "}");
}

TEST_F(OfflineMetaServerTest, ItemsThatANewVersionMakesLargerAreKept) {
  Start();
  const core::UniqueId accountId = LogIn();
  // Counts the items attached to letters, together with what lies directly inside them, so that a
  // packed box doesn't count as one.
  const auto countInLetters = [&] {
    size_t count = 0;
    for (const items::Letter& letter : MetaServer().GetAccountContext(accountId)->Mailbox())
      if (const auto* reward = letter.GetReward<items::ItemsReward>())
        for (const items::ItemWithContainerDto& item : reward->Items)
          count += 1 + (item.Container ? item.Container->Items->size() : 0);
    return count;
  };
  // Adds up stash, equipment and letters. An item that moves from one to another leaves the sum
  // unchanged, while a lost or doubled one changes it.
  const auto countItems = [&] {
    const items::IAccount& account = MetaServer().GetAccountContext(accountId)->Account();
    std::vector<items::Item*> all = account.GetInventory()->GetItems(true).ToList();
    account.GetEquipment()->GatherItems(all, true);
    return all.size() + countInLetters();
  };
  // Each top-level item of the inventory container is a page with a container of its own.
  // Cartridges go into every page until AddItem refuses, so no room is left for anything that
  // grows.
  const auto fillStash = [&] {
    const auto context = MetaServer().GetAccountContext(accountId);
    for (const items::Item& page : context->GetInventoryContainer()->GetItems(false))
      while (page.Container()->AddItem(*context->ItemsManager().Create(kCartridges))) {
      }
  };
  const size_t before = countInLetters();
  const char* const templates = "Repositories/item_templates.json";
  std::string text = engine::ReadText(engine::PackagedFolder(), templates).value();
  const std::string name = "\"Width\": ";
  // Points at the first digit behind the first "Width" that follows the magazine template's id, so
  // this template's own width has to come next in the file.
  const size_t width = text.find(name, text.find("\"17e00000-0000-4000-8000-000000000004\"")) + name.size();
  // With room in the stash, the larger magazines must find new places and no letter may be added.
  // With a full stash, what no longer fits must arrive by mail.
  for (const bool isFull : {false, true}) {
    if (isFull) fillStash();
    const size_t count = countItems();
    WaitUntil([this] { return !Saved().empty(); });
    MetaServer().Dispose();  // saves the account
    EndWith(Saved());
    // Adds one to the digit, as from 1 to 2. The text is kept between the rounds, so the second
    // round makes the magazines wider still; the digit has to stay below 9 before each step.
    ++text[width];  // of magazines
    host.Assets().AddFile(templates, text);
    Start();
    ASSERT_EQ(LogIn(), accountId);
    EXPECT_EQ(countItems(), count) << log.Text();
    EXPECT_EQ(countInLetters() > before, isFull);
  }
}

TEST_F(OfflineMetaServerTest, GuestsLeaveNothingBehind) {
  Start();
  const core::UniqueId guest = core::UniqueId::New();
  // The guest plays before anyone logs in, when the server has no account of its own yet that it
  // could tell him from.
  ASSERT_TRUE(PlayRaid(guest));
  const core::UniqueId accountId = LogIn();
  EXPECT_NE(accountId, guest) << "the host doesn't get the guest's account";
  // The equipment's id serves as a fingerprint: a new id means that the guest's account was made
  // anew.
  const auto getThings = [&] { return MetaServer().GetAccountContext(guest)->Account().GetEquipment()->Id(); };
  const core::UniqueId first = getThings();
  ASSERT_TRUE(PlayRaid(guest));
  EXPECT_NE(getThings(), first) << "a guest begins each raid anew";
  // Nothing is asked for the guest in these 40 seconds, after which his account must be gone from
  // memory while the host's stays.
  Wait(40);
  EXPECT_FALSE(MetaServer().HasContext(guest));
  EXPECT_TRUE(MetaServer().HasContext(accountId));
  EXPECT_TRUE(PlayRaid(guest)) << "a guest may come back";
}

TEST_F(OfflineMetaServerTest, PlayerFindsANewRaidAfterGivingOneUp) {
  // The setting makes the server offer a raid to return to, although none was played.
  Start({{"matchmaker.offline_emulate_session_for_reconnect", "true"}});
  LogIn();
  EXPECT_TRUE(Ask(meta::GetSessionForReconnectHttpRequest()).SessionServerInformation);
  meta::CreateMatchmakingTicketHttpRequest create;
  create.MapName = "Depot";
  // The same request is sent before and after the cancellation, so only the open raid can be the
  // cause of the refusal.
  EXPECT_TRUE(AskMatchmaking(create).ErrorInfo);
  EXPECT_EQ(Ask(meta::CancelLastSessionRequest()).State, meta::SessionState::CancelationCompleted);
  EXPECT_FALSE(AskMatchmaking(create).ErrorInfo) << log.Text();
}

TEST_F(OfflineMetaServerTest, RaidsChangeThePlayersItems) {
  Start();
  const core::UniqueId accountId = LogIn();
  const core::UniqueId loot = core::UniqueId::New();
  core::UniqueId purse;
  // The first raid only changes the coins: the stack comes back without additional data, and the
  // stash must accept it like that.
  ASSERT_TRUE(PlayRaid(accountId, [&](meta::AccountFinishedSessionParameter& parameter) {
    parameter.SessionCurrencies->at(0).AdditionalData.reset();  // a single coin has no additional data
    purse = parameter.SessionCurrencies->at(0).Id;
  }));
  const std::vector<items::ItemDto> stash = *Ask(meta::GetInventoryRequest()).Inventory.ItemsContainerDto.Items;
  EXPECT_FALSE(std::ranges::find(stash, purse, &items::ItemDto::Id)->AdditionalData);
  // The second raid brings cartridges home in the backpack, spends all coins and reports a
  // distance with a fraction.
  ASSERT_TRUE(PlayRaid(accountId, [&](meta::AccountFinishedSessionParameter& parameter) {
    std::vector<items::ItemDto>& items = *parameter.EquipmentAfterSession.Items;
    const auto backpack = std::ranges::find(items, kBackpack, &items::ItemDto::TemplateId);
    items.push_back({.Id = loot, .ParentId = backpack->Id, .TemplateId = kCartridges, .Position = {1, 0}});
    parameter.SessionCurrencies->clear();
    parameter.Statistics.DistancePassed = 12.9f;
  }));
  const meta::GetInventoryResponse inventory = Ask(meta::GetInventoryRequest());
  // The cartridges are the one item that wasn't there at the raid's start, so only they are
  // offered for moving into the stash.
  EXPECT_EQ(inventory.MoveItemsToInventoryAfterSessionIds, std::vector{loot});
  // A new account has 16 entries in the stash, as TheFirstAccountIsKept shows. The loot still lies
  // in the backpack and isn't counted, so losing the coins leaves 15.
  EXPECT_EQ(inventory.Inventory.ItemsContainerDto.Items->size(), 15u) << "the coins are spent";

  // After a death there is nothing to put away, and the finds of the raid before must no longer be
  // offered or worn.
  ASSERT_TRUE(PlayRaid(accountId, [](auto& parameter) { parameter.BattleResult = meta::BattleResultType::Died; }));
  EXPECT_FALSE(Ask(meta::GetInventoryRequest()).MoveItemsToInventoryAfterSessionIds);
  const auto equipment = Ask(meta::GetEquipmentRequest()).Equipment;
  EXPECT_EQ(std::ranges::count(*equipment.Items, loot, &items::ItemDto::Id), 0);

  // A finished report with a foreign session id gets no result and must not count. The counters
  // therefore show three raids, two of them survived.
  EXPECT_FALSE(PlayRaid(accountId, [](auto& parameter) { parameter.SessionId = "another raid"; }));
  const items::AccountCounters counters = Ask(meta::GetAccountInfoRequest()).AccountDto.Counters;
  EXPECT_EQ(counters.GetValue(items::CounterType::SessionNumber), 3);
  EXPECT_EQ(counters.GetValue(items::CounterType::SessionSurvivedCount), 2);
  // The reported 12.9 counts as 12: the fraction is dropped, not rounded.
  EXPECT_EQ(counters.GetValue<items::PermanentAccountCounters>(items::CounterType::DistancePassed), 12);

  EXPECT_TRUE(PlayRaid(accountId, [&](auto&) {
    // PlayRaid calls this after its connected report, so setting the state back looks as if that
    // report had never arrived.
    MetaServer().GetAccountContext(accountId)->CurrentSession->State = meta::SessionState::Started;
  })) << "the report that the player is in the raid can get lost";
}

// The player has put on a found pack, in which the old pack and a pistol with a found magazine lie.
TEST_F(OfflineMetaServerTest, FindsInPacksInsidePacksAreOfferedAtHome) {
  Start();
  const core::UniqueId accountId = LogIn();
  const core::UniqueId newPack = core::UniqueId::New(), inNewPack = core::UniqueId::New(),
                       inOldPack = core::UniqueId::New();
  ASSERT_TRUE(PlayRaid(accountId, [&](meta::AccountFinishedSessionParameter& parameter) {
    std::vector<items::ItemDto>& items = *parameter.EquipmentAfterSession.Items;
    items.insert(items.begin(), {.Id = newPack, .TemplateId = kHaulingPack});
    // Moves an item of the equipment into the new pack. It returns the id and not a reference,
    // because the push_back calls below can move the vector's elements.
    const auto put = [&](const core::UniqueId& templateId, items::Cell position) {
      items::ItemDto& item = *std::ranges::find(items, templateId, &items::ItemDto::TemplateId);
      item.ParentId = newPack;
      item.Position = position;
      return item.Id;
    };
    const core::UniqueId oldPack = put(kBackpack, {0, 0}), pistol = put(kPistol, {0, 4});
    // The item whose parent is the pistol is its magazine. A new id turns it into a find that the
    // account didn't own before.
    std::ranges::find(items, pistol, &items::ItemDto::ParentId)->Id = core::UniqueId::New();
    items.push_back({.Id = inOldPack, .ParentId = oldPack, .TemplateId = kCartridges, .Position = {1, 0}});
    items.push_back({.Id = inNewPack, .ParentId = newPack, .TemplateId = kCartridges, .Position = {0, 5}});
    using Slot = items::EquipmentDto::SlotInfo;
    std::vector<Slot>& slots = *parameter.EquipmentAfterSession.SlotsInfo;
    // The slots have to agree with the new parents: the new pack takes the old one's slot, and the
    // pistol, which now lies in the pack, gives up its own.
    std::ranges::find(slots, oldPack, &Slot::ItemId)->ItemId = newPack;
    slots.erase(std::ranges::find(slots, pistol, &Slot::ItemId));
  }));
  // Four ids are new, but only the two loose stacks are offered. The worn pack and the magazine in
  // the pistol stay where they are, and the stack in the inner pack comes first.
  EXPECT_EQ(Ask(meta::GetInventoryRequest()).MoveItemsToInventoryAfterSessionIds, (std::vector{inOldPack, inNewPack}));
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << log.Text();
}

TEST_F(OfflineMetaServerTest, SimulatesNetworkFailures) {
  Start();
  const core::UniqueId accountId = LogIn();
  const std::string cancel = "META/account/cancel-last-session";
  // Puts the account into a raid that can be cancelled, so that the first handled request and a
  // repeated one leave different traces in the log.
  MetaServer().GetAccountContext(accountId)->CurrentSession.emplace().State = meta::SessionState::ConnectedAfterStarted;
  struct Case {
    const char* variable;
    const char* value;
    const char* error;
  };
  // The request id "first" is the same in all three cases. A request that never arrives must leave
  // no trace, while one whose answer gets lost has done its work already.
  for (const Case& c : {Case{"offline.meta_server.no_internet", "true", "No internet"},
                        {"offline.meta_server.request_packages_drop_rate", "1", "Can't send request"},
                        {"offline.meta_server.response_packages_drop_rate", "1", "Can't receive response"}}) {
    Set(c.variable, c.value);
    const engine::HttpResponse response = Post(accountId, cancel, "first");
    EXPECT_EQ(response.status, 400);
    EXPECT_NE(response.body.find(c.error), std::string::npos) << response.body;
    EXPECT_EQ(Post(core::UniqueId::Empty, "auth/login-as-session-server", "").status, 200)
        << "the simulated failures spare logins of battle servers";
    // Each failure is switched off again, so that the next case meets only its own.
    configuration->ConfigVars().Get(c.variable)->ResetToDefault();
  }
  // Only the last request was handled. Its repetition gets the lost answer.
  const std::string handledAgain = "Cancelation of session is completed";
  // The id is known from the lost answer, so the stored answer is returned and the log shows no
  // second handling. The id "second" is new: it is handled, and finds the raid already cancelled.
  EXPECT_EQ(Post(accountId, cancel, "first").body, R"({"State":2})");
  EXPECT_FALSE(HasLogged(handledAgain)) << log.Text();
  EXPECT_EQ(Post(accountId, cancel, "second").body, R"({"State":2})");
  EXPECT_TRUE(HasLogged(handledAgain)) << log.Text();

  // Three requests that can't be answered: an unknown address, broken JSON and an account without
  // a context. Each must yield a message of its own instead of ending the server.
  EXPECT_NE(Post(accountId, "META/account/get-updates", "third").body.find("Unknown request"), std::string::npos);
  EXPECT_NE(Post(accountId, cancel, "fourth", "{").body.find("Got exception in HandleRequest"), std::string::npos);
  EXPECT_NE(Post(core::UniqueId::New(), "META/inventory/get-inventory", "").body.find("No context"), std::string::npos);
}

TEST_F(OfflineMetaServerTest, AnImpatientRequestIsHandledOnce) {
  Start();
  const core::UniqueId accountId = LogIn();
  MetaServer().GetAccountContext(accountId)->CurrentSession.emplace().State = meta::SessionState::ConnectedAfterStarted;
  // Holding this lock keeps the server from handling requests, so both copies are under way at the
  // same time.
  auto busy = MetaServer().LockContext();
  ASSERT_TRUE(busy.IsFinished());
  const auto first = StartPost(accountId, "META/account/cancel-last-session", "same");
  const auto second = StartPost(accountId, "META/account/cancel-last-session", "same");
  // Fifty steps of 0.05 make 2.5 simulated seconds, in which the first request has to keep waiting
  // instead of failing.
  for (int i = 0; i < 50; ++i) host.Step(0.05);
  EXPECT_FALSE(first.IsFinished());
  // Assigning an empty value gives the lock back, and the waiting requests can go on.
  busy = {};
  EXPECT_EQ(Finish(first).body, R"({"State":2})");
  EXPECT_EQ(Finish(second).body, R"({"State":2})");
  // This message appears when a cancelled raid is cancelled again. Its absence shows that the
  // second copy shared the first one's answer.
  EXPECT_FALSE(HasLogged("Cancelation of session is completed")) << log.Text();
}

TEST_F(OfflineMetaServerTest, PartialWipeResetsProgressButKeepsTheName) {
  Start();
  const core::UniqueId accountId = LogIn();
  meta::SetAccountNicknameRequest nickname;
  nickname.Nickname = "Otter";
  EXPECT_EQ(Ask(nickname).Result->Status, meta::SetAccountNicknameStatus::Success);
  // The first round wipes while the program runs, the second after a restart, so the request for a
  // wipe has to be in the save as well.
  for (const int wipes : {1, 2}) {
    ASSERT_TRUE(PlayRaid(accountId));
    const auto context = MetaServer().GetAccountContext(accountId);
    context->PartialWipeRequested.emplace().MessageAfterWipe = {"Quests", 1};
    // Until the next login the account information can still be read, so that the client can show
    // the message, but the stash is already out of reach.
    EXPECT_TRUE(Ask(meta::GetAccountInfoRequest()).AccountDto.PartialWipeRequested);
    EXPECT_EQ(Ask(meta::GetInventoryRequest()).ErrorInfo->Message, "No context");

    if (wipes == 2) {  // the player ends the program while the message is open
      EndWith(Saved());
      Start();
    }
    // The login carries out the wipe: the id and the name remain, while experience and raids go
    // back to zero.
    EXPECT_EQ(LogIn(), accountId);
    const meta::AccountDto account = Ask(meta::GetAccountInfoRequest()).AccountDto;
    EXPECT_FALSE(account.PartialWipeRequested);
    EXPECT_EQ(account.Nickname, "Otter");
    EXPECT_EQ(account.ExperienceDto.ExperiencePoints, 0);
    EXPECT_EQ(account.Counters.GetValue(items::CounterType::SessionNumber), 0);
    // This counter must survive the wipe that it counts, so it is 1 after the first round and 2
    // after the second.
    EXPECT_EQ(account.Counters.GetValue(items::CounterType::PartialWipesCount), wipes);
  }
}

TEST_F(OfflineMetaServerTest, PlayersLookAfterTheirAccounts) {
  Start();
  const core::UniqueId accountId = LogIn();
  const auto data = Ask(meta::GetAllDataForShelterApi::Request()).Result.value();
  EXPECT_EQ(data.AccountDto.AccountId, accountId);
  EXPECT_FALSE(data.ShelterDto.Container->Items->empty());
  for (const meta::ShopDto& shop : data.Shops) {
    meta::GetShopDetailsRequest details;
    details.ShopId = shop.Id;
    EXPECT_FALSE(Ask(details).Pricelist.Commodities.empty()) << shop.ShopTemplateDataId.ToString() << log.Text();
  }

  meta::ExecuteItemOperationRequest look;
  // The id belongs to no known account. The server must still answer with equipment that a client
  // can show.
  look.ItemOperation = std::make_shared<items::GetEquipmentForAccountOperationRequest>(core::UniqueId::New());
  const auto seen = Ask(look).ItemOperation;
  const auto* equipment = engine::As<items::GetEquipmentForAccountOperationResponse>(seen.get());
  ASSERT_TRUE(equipment) << log.Text();
  EXPECT_FALSE(equipment->EquipmentDto->Items->empty());

  // Requests without ids name no quest and no shop, and both are refused with a message. A mission
  // without an id is different: neither a mission nor an error comes back.
  EXPECT_EQ(Ask(meta::AcceptQuestRequest()).ErrorInfo->Message, "Can't accept quest");
  EXPECT_EQ(Ask(meta::GetShopDetailsRequest()).ErrorInfo->Message, "Can't get shop details");
  const meta::StartMissionResponse mission = Ask(meta::StartMissionRequest());
  EXPECT_FALSE(mission.StartedMission || mission.ErrorInfo);
}

TEST_F(OfflineMetaServerTest, PlayersFindRaids) {
  Start();
  const core::UniqueId accountId = LogIn();
  meta::CreateMatchmakingTicketHttpRequest create;
  // No such map is needed for the search: the ticket waits at first and is matched after 2.5
  // simulated seconds, which are 50 steps of 0.05.
  create.MapName = "Nowhere";
  meta::GetMatchmakingTicketHttpRequest poll;
  poll.TicketId = AskMatchmaking(create).TicketId.value();
  EXPECT_EQ(AskMatchmaking(poll).CurrentStatus, meta::MatchmakingTicketStatus::WaitingForMatch);
  for (int i = 0; i < 50; ++i) host.Step(0.05);
  const auto ticket = AskMatchmaking(poll);
  EXPECT_EQ(ticket.CurrentStatus, meta::MatchmakingTicketStatus::Matched);
  meta::GetMatchHttpRequest getMatch;
  getMatch.MatchId = ticket.MatchId;
  EXPECT_EQ(AskMatchmaking(getMatch).ServerDetails.IpV4Address, "127.0.0.1");
  EXPECT_TRUE(AskMatchmaking(getMatch).ErrorInfo) << "a match can be fetched once";

  // A raid that the player is still connected to blocks a new search, with the same request that
  // worked above.
  MetaServer().GetAccountContext(accountId)->CurrentSession.emplace().State = meta::SessionState::ConnectedAfterStarted;
  EXPECT_EQ(AskMatchmaking(create).ErrorInfo->Message, "Can't create ticket") << "the last raid isn't over";
}

TEST_F(OfflineMetaServerTest, RaidsBringPlayersIntoTheLeaderboards) {
  Start();
  const core::UniqueId accountId = LogIn();
  const auto getTop = [&] {
    meta::ExecuteItemOperationRequest request;
    const auto operation = std::make_shared<meta::GetLeaderboardTopOperationRequest>();
    operation->Type = items::LeaderboardType::DistancePassed;
    request.ItemOperation = operation;
    const items::ItemOperationPtr response = Ask(request).ItemOperation;
    // Returns a copy, because the response ends with this lambda. The cast to a reference throws
    // if the server answers with another operation, so a refusal can't pass unnoticed.
    return dynamic_cast<const meta::GetLeaderboardTopOperationResponse&>(*response);
  };
  EXPECT_EQ(getTop().Top.size(), 100u);
  EXPECT_FALSE(getTop().MyRating.RatingNumber);
  const auto walk = [&](float distance) {
    PlayRaid(accountId, [&](auto& parameter) { parameter.Statistics.DistancePassed = distance; });
  };
  walk(900);
  // The list shows 100 places, so a rank of 201 tells that players get a rating even when they
  // aren't in it.
  EXPECT_EQ(getTop().MyRating.RatingNumber, 201);
  walk(1100);
  const auto leader = getTop();
  EXPECT_EQ(leader.MyRating.RatingNumber, 1);
  // The distances of both raids add up: 900 and 1100 make 2000, which is enough for the first
  // place.
  EXPECT_EQ(leader.Top[0].Value, 2000);
  // The player leads, so this is the name that the new account received without choosing one. It
  // has to come out the same in each run.
  EXPECT_EQ(leader.Top[0].Nickname, "9yj-6moy");
  Start();
  LogIn();
  EXPECT_EQ(getTop().MyRating.RatingNumber, 1);
  // Seven days in seconds. The program keeps running meanwhile, so the change of week must be
  // noticed without a restart.
  host.Step(7 * 24 * 3600);
  EXPECT_FALSE(getTop().MyRating.RatingNumber) << "a new week begins without ratings";
  EXPECT_EQ(getTop().Top.size(), 100u);
  // After a restart the old rating must not return from the save.
  Start();
  LogIn();
  EXPECT_FALSE(getTop().MyRating.RatingNumber);
}

TEST_F(OfflineMetaServerTest, PaidMissionsBringLostItemsBack) {
  Start();
  const core::UniqueId accountId = LogIn();
  // Expects the newest mission at the front of the list. The time at which it will be done is set
  // only once it has started.
  const auto startNewest = [&] {
    meta::StartMissionRequest request;
    request.MissionId = Ask(meta::GetMissionsRequest()).Missions.Missions.at(0).Id;
    request.UseAlternativePrice = true;
    const auto answer = Ask(request);
    EXPECT_TRUE(answer.StartedMission && answer.StartedMission->WillBeDoneAtUtc) << log.Text();
  };
  const auto countLetters = [&] {
    Ask(meta::GetMissionsRequest());
    return Ask(meta::GetMailboxRequest()).MailboxDto->Letters.size();
  };
  const auto buyCartridges = [&] {  // nobody brings the free gear after a death back
    const auto context = MetaServer().GetAccountContext(accountId);
    const items::Item& rig = *context->Account().GetEquipment()->GetItemFromSlot(items::EquipmentSlotType::AssaultVest);
    EXPECT_TRUE(rig.Container()->AddItem(*context->ItemsManager().Create(kCartridges)));
  };
  // New accounts already have letters, so the test counts what is added.
  const size_t before = countLetters();
  LoseEverything(accountId);
  // Only the first of the two missions is paid for. The second remains in the list unstarted, and
  // can't bring a letter.
  startNewest();
  buyCartridges();
  LoseEverything(accountId);
  EXPECT_EQ(Ask(meta::GetMissionsRequest()).Missions.Missions.size(), 2u);
  Start();
  // The hour passes before the login, so the mission has to end without its player.
  host.Step(3600);
  LogIn();
  EXPECT_EQ(countLetters(), before + 1) << "a mission goes on during another raid, and without the player";

  buyCartridges();
  // Without the report of the raid's end the server can't know yet what was left behind. The
  // restart then cuts the raid off, and the mission must be startable all the same.
  LoseEverything(accountId, false);
  Start();
  LogIn();
  startNewest();
  host.Step(3600);
  EXPECT_EQ(countLetters(), before + 2) << "a mission works even if the program was closed before the raid's end";
}

// A friend can save a dead player's things: guests keep nothing of what they bring out.
TEST_F(OfflineMetaServerTest, WhatGuestsBringOutCanBeReturned) {
  Start();
  const core::UniqueId accountId = LogIn();
  // Taken before the death, so the guest can bring out these very items with their ids.
  const items::EquipmentDto carried = Ask(meta::GetEquipmentRequest()).Equipment;
  LoseEverything(accountId, false);
  ASSERT_TRUE(PlayRaid(core::UniqueId::New(), [&](meta::AccountFinishedSessionParameter& parameter) {
    parameter.EquipmentAfterSession = carried;
  }));
  meta::SessionFinishedApi::Request over;
  // The list is empty but present: nothing was left in the raid. What the mission returns can
  // therefore only come from the guest's report.
  over.SessionEquipmentDto = {accountId, kRaid, std::vector<items::ItemDto>()};
  Report(over);
  const auto& missions = MetaServer().GetAccountContext(accountId)->GetMissions();
  ASSERT_FALSE(missions.empty());
  const auto& mission = static_cast<const meta::InsuranceMissionData&>(*missions.back());
  EXPECT_GT(mission.Reward.size(), 0u) << log.Text();
  // Each insured item has to be among the returned ones, not just some of them.
  EXPECT_EQ(mission.Reward.size(), mission.InsuredItems.size());
}

TEST_F(OfflineMetaServerTest, DyingForFreeGearDoesntPay) {
  Start();
  const core::UniqueId accountId = LogIn();
  LoseEverything(accountId);
  // The count after the first death is the measure. Deaths in the gear that the account gets for
  // free afterwards must not add to it.
  const size_t missions = Ask(meta::GetMissionsRequest()).Missions.Missions.size();
  for (const meta::ShopDto& shop : Ask(meta::GetShopsRequest()).Shops) {
    if (shop.InAppShop) continue;
    // Dies again for each shop, so that every shop is offered a fresh set of free gear.
    LoseEverything(accountId);
    EXPECT_EQ(Ask(meta::GetMissionsRequest()).Missions.Missions.size(), missions) << "missions don't bring it back";
    std::vector<core::UniqueId> gear;  // what lies in something comes before it
    const items::Equipment& equipment = *MetaServer().GetAccountContext(accountId)->Account().GetEquipment();
    for (const auto& [slot, worn] : equipment.GetEquippedItems()) {
      // Body parts and the safe stash fill slots, too, but aren't gear that a player could sell.
      if (equipment.IsBodyPartSlot(slot) || equipment.GetSlotType(slot) == items::EquipmentSlotType::SafeStash)
        continue;
      // Things in a plain container are sold one by one before it. Items with slots of their own,
      // such as a weapon with its magazine, are sold whole.
      if (worn.IsContainer() && !items::GetSlots(worn))
        for (const items::Item& spare : worn.Container()->GetItems(false)) gear.push_back(spare.Id());
      gear.push_back(worn.Id());
    }
    int64_t income = 0;
    for (const core::UniqueId& id : gear) {
      const auto sell = std::make_shared<meta::SellItemOperationRequest>();
      sell->ShopId = shop.Id;
      sell->SellingItems = {{id, 1}};
      meta::ExecuteItemOperationRequest request;
      request.ItemOperation = sell;
      const items::ItemOperationPtr answer = Ask(request).ItemOperation;
      // A shop may refuse an item. The answer is then of another type and adds nothing to the
      // income.
      if (const auto* sold = engine::As<meta::SellItemOperationResponse>(answer.get()))
        for (const auto& [currency, count] : items::ShoppingUtils::ToDictionary(sold->EarnedCurrencies))
          income += count;
    }
    EXPECT_GT(income, 0) << "players can get rid of it";
    // The limit holds for the whole set in one shop, and adds up all currencies alike, so that
    // dying again and again isn't a way to earn.
    EXPECT_LE(income, 30);
  }
}

TEST_F(OfflineMetaServerTest, NamesFollowTheRules) {
  using enum meta::SetAccountNicknameStatus;
  Start();
  LogIn();
  const auto rename = [&](std::string nickname) {
    meta::SetAccountNicknameRequest request;
    request.Nickname = std::move(nickname);
    return Ask(request).Result.value();
  };
  // The answer to a refused name tells the limits, so that a client can show them.
  EXPECT_EQ(rename("").MinNicknameLength, 1);
  // One character more than the limit of 32.
  const meta::SetAccountNicknameResult tooLong = rename(std::string(33, 'a'));
  EXPECT_EQ(tooLong.Status, LengthLimitsViolated);
  EXPECT_EQ(tooLong.MaxNicknameLength, 32);
  // Three blanks are long enough, so the characters are what is refused. The same goes for the
  // letter beyond ASCII in the next name.
  EXPECT_EQ(rename("   ").Status, InvalidCharset);
  EXPECT_EQ(rename("\u00d6tter").Status, InvalidCharset);
  // This is the name that a new account already has. Taking it doesn't start the waiting time,
  // since the next change succeeds at once.
  EXPECT_EQ(rename("9yj-6moy").Status, Success);
  EXPECT_TRUE(rename("Otter").NextPossibleNicknameChange);
  // Even the current name is refused during the waiting time, and 300 seconds later the same
  // request succeeds.
  EXPECT_EQ(rename("Otter").Status, RateLimitExceeded);
  host.Step(300);
  EXPECT_EQ(rename("Otter").Status, Success);
  EXPECT_EQ(Ask(meta::GetAccountInfoRequest()).AccountDto.Nickname, "Otter");
}

TEST_F(OfflineMetaServerTest, AResetAccountBeginsAnew) {
  Start();
  const core::UniqueId accountId = LogIn();
  ASSERT_TRUE(PlayRaid(accountId));
  // This request goes through the auth sender of the client scope, so Ask, which uses another
  // sender, can't be used.
  EXPECT_TRUE(Finish(ClientScope().Get<meta::IAuthServiceSender>().Send(meta::ResetAccountRequest())).Success);
  Start();
  LogIn();
  // After the restart the device gets an account without the raid played above.
  EXPECT_EQ(CountOfRaids(), 0);
  EXPECT_TRUE(std::ranges::any_of(std::filesystem::directory_iterator(folder.Path()), [](const auto& file) {
    return file.path().filename().string().starts_with("offline.save.2");
  })) << "the old save is kept as a copy";
}

TEST_F(OfflineMetaServerTest, NewAccountsFollowTheConfiguration) {
  Start({{"offline.initial_mailbox_letter_count", "5"},
         {"offline.initial_account_level", "2"},
         {"game.session_server.override_battle_session_number", "3"}});
  LogIn();
  const std::vector<items::Letter> letters = Ask(meta::GetMailboxRequest()).MailboxDto->Letters;
  ASSERT_EQ(letters.size(), 5u);
  EXPECT_EQ(letters[4].LetterDescription->RewardsExpiresAfterSending, 180);
  // The letters at 1 and 2 carry different gifts: three items and seven.
  for (const size_t i : {1, 2}) EXPECT_EQ(letters[i].GetReward<items::ItemsReward>()->Items.size(), i == 1 ? 3u : 7u);
  EXPECT_EQ(Ask(meta::GetAccountInfoRequest()).AccountDto.ExperienceDto.Level, 2);
  // The setting gives the number of the battle that comes next, so 3 means that two raids count as
  // played.
  EXPECT_EQ(CountOfRaids(), 2);
}

TEST_F(OfflineMetaServerTest, MaintenanceRefusesLogins) {
  Start({{"offline.login_status", "Maintenance"}});
  EXPECT_TRUE(LogIn().IsEmpty());
  // Changes the variable in the running program: the same server must accept the next login
  // without a restart.
  Set("offline.login_status", "Success");
  EXPECT_FALSE(LogIn().IsEmpty());
  EXPECT_FALSE(Ask(meta::GetAccountInfoRequest()).ErrorInfo);
}

TEST_F(OfflineMetaServerTest, GiftsAreTakenOnce) {
  // The product goes behind the first bracket and so becomes the first template of the list, which
  // is why it ends with a comma. It has to be in place before Start loads the repositories.
  ChangeFile("Repositories/item_templates.json", "[", R"(
    {"$type": "@Item", "_id": "17e00000-0000-4000-8000-0000000000f1", "_components": [{"$type": "@BaseComponent"},
      {"$type": "@InAppPurchaseComponent", "_data": {"Sku": "gift", "PaymentType": 2, "ProductViaOperation":
        {"$type": "@PurchaseItems", "Rewards": [{"$type": "@ItemsRewardData", "ItemRewards":
          [{"Count": 1, "ItemTemplateId": "17e00000-0000-4000-8000-000000000003"}]}]}}}]},)");
  meta::CanPurchaseProductApi::Request question;
  question.ServiceType = meta::PaymentServiceType::Free;
  question.Sku = "gift";
  meta::ProductPurchasePaidApi::Request purchase;
  purchase.ServiceType = question.ServiceType;
  purchase.Sku = question.Sku;
  const auto isGranted = [&] {
    // A fresh token for each attempt, so that a refusal is due to the gift having been taken and
    // not to a repeated token.
    purchase.Token = core::UniqueId::New().ToString();
    return !items::IsRefusal(Ask(purchase).ResultOperation.get());
  };
  Start();
  LogIn();
  EXPECT_TRUE(Ask(question).Success);
  EXPECT_TRUE(isGranted()) << log.Text();
  EXPECT_FALSE(isGranted());
  // The new run must know from the save that the gift is gone, both when asked and when the
  // purchase is tried anyway.
  Start();
  LogIn();
  EXPECT_FALSE(Ask(question).Success);
  EXPECT_FALSE(isGranted());
  EXPECT_EQ(Ask(meta::GetMailboxRequest()).MailboxDto->Letters.size(), 1u);
}

TEST_F(OfflineMetaServerTest, CalendarsRunAndCanBeBought) {
  // Each call refreshes the calendars and reads the first one from the answer. It returns a copy
  // of the record, because the answer ends with the lambda.
  const auto getCalendar = [&] {
    meta::ExecuteItemOperationRequest refresh;
    refresh.ItemOperation = std::make_shared<meta::RefreshEventCalendarModuleOperationRequest>();
    const items::ItemOperationPtr answer = Ask(refresh).ItemOperation;
    const auto& module = dynamic_cast<const meta::RefreshEventCalendarModuleOperationResponse&>(*answer);
    const items::ItemDto& calendar = module.FreshEventCalendarModule.Container->Items->at(0);
    return *calendar.AdditionalData->TryGetRecord<meta::EventCalendarComponentCompressed>("EventCalendarComponent",
                                                                                          "Compressed");
  };
  Start();
  const core::UniqueId accountId = LogIn();
  // The first day begins when the player comes home for the first time, so that the first raid counts.
  const auto data = Ask(meta::GetAllDataForShelterApi::Request()).Result.value();
  ASSERT_EQ(getCalendar().CalendarState, meta::EventCalendarState::Active) << log.Text();
  // The calendar's first event points to a quest, which must be among the quests that the shelter
  // request has already delivered.
  const core::UniqueId questId = getCalendar().Events.at(0).ActivatedQuestId;
  EXPECT_NE(std::ranges::find(data.AccountQuests.ActiveQuests, questId, &meta::QuestStateCompressed::Id),
            data.AccountQuests.ActiveQuests.end());

  // The third day's premium reward is experience. Players get it even if they buy the premium part later.
  const auto context = MetaServer().GetAccountContext(accountId);
  const items::Item& module = *context->FindShelterModuleWithComponent<meta::EventCalendarsModuleComponent>();
  auto& calendar = *module.Container()->GetItemAtIndex(0)->GetComponent<meta::EventCalendarComponent>();
  // Index 2 is the third day. It is set up as if its free reward had been taken while the premium
  // one was still closed.
  calendar.Events.at(2).EventState = meta::EventCalendarComponent::Event::State::RewardTook;
  calendar.Events[2].TookRewardTypes = {meta::EventCalendarRewardType::Free};
  meta::ProductPurchasePaidApi::Request purchase;
  purchase.ServiceType = meta::PaymentServiceType::Free;
  purchase.Sku = "calendar-premium-1";
  purchase.Token = "token";
  EXPECT_FALSE(items::IsRefusal(Ask(purchase).ResultOperation.get())) << log.Text();
  // No raid was played, so the 50 points can only come from the purchase, which makes up for the
  // missed reward.
  EXPECT_EQ(Ask(meta::GetAccountInfoRequest()).AccountDto.ExperienceDto.ExperiencePoints, 50);
  Start();
  LogIn();
  EXPECT_TRUE(getCalendar().Purchased);
  // The same quest id after the restart shows that the calendar was continued and not begun again.
  EXPECT_EQ(getCalendar().Events.at(0).ActivatedQuestId, questId);
}

TEST_F(OfflineMetaServerTest, FirstRaidCountsForTheCalendarWithoutAVisitHome) {
  Start();
  meta::AccountStartedSessionApi::Request started;
  started.AccountId = LogIn();
  started.SessionInformation.emplace().SessionId = kRaid;
  // The raid begins without a shelter request before it. If the calendar started only at home, its
  // quest would be missing here and the two lists would differ in size.
  const auto inRaid = Report(started).AccountQuests.ActiveQuests;
  const auto atHome = Ask(meta::GetAllDataForShelterApi::Request()).Result->AccountQuests.ActiveQuests;
  EXPECT_EQ(inRaid.size(), atHome.size()) << log.Text();
}

TEST_F(OfflineMetaServerTest, QuestsThatHaveChangedBeginAnew) {
  Start();
  LogIn();
  const auto running = [&] { return Ask(meta::GetQuestInfoRequest()).AccountQuests.ActiveQuests; };
  const auto isBeginners = [](const meta::QuestStateCompressed& quest) {
    return quest.DataId == *core::UniqueId::Parse("9de50000-0000-4000-8000-000000000007");
  };
  const std::vector<meta::QuestStateCompressed> before = running();
  // The iterator points into `before`, which therefore has to live on through the restart until
  // the comparison at the end.
  const auto old = std::ranges::find_if(before, isBeginners);
  ASSERT_NE(old, before.end());
  // The text has to match the file including its line breaks and indentation. The new stage goes
  // in front of the existing ones and changes the quest between the two runs.
  ChangeFile("Repositories/quests.json", R"("AcceptAutomatically": true
    },
    "Stages": [)",
             R"({"ParentStageIndex": -1, "Objectives": [{"$type": "@EnterSessionObjective"}]},)");
  Start();
  LogIn();
  const std::vector<meta::QuestStateCompressed> after = running();
  const auto renewed = std::ranges::find_if(after, isBeginners);
  ASSERT_NE(renewed, after.end());
  // The quest keeps its id although its content was renewed, and the one inserted stage makes the
  // count grow by exactly one.
  EXPECT_EQ(renewed->Id, old->Id);
  EXPECT_EQ(renewed->Stages.size(), old->Stages.size() + 1);
}

TEST_F(OfflineMetaServerTest, GrantsNoUnknownProducts) {
  Start();
  LogIn();
  meta::CanPurchaseProductApi::Request question;
  question.ServiceType = meta::PaymentServiceType::Free;
  question.Sku = "everything";
  EXPECT_FALSE(Ask(question).Success);
  meta::ProductPurchasePaidApi::Request purchase;
  purchase.ServiceType = question.ServiceType;
  purchase.Sku = question.Sku;
  const auto answer = Ask(purchase);
  // The request itself succeeds. The refusal lies in the operation that it returns, so a caller
  // who looks only at ErrorInfo would take the product for granted.
  EXPECT_FALSE(answer.ErrorInfo);
  EXPECT_TRUE(items::IsRefusal(answer.ResultOperation.get()));
}

}  // namespace app
