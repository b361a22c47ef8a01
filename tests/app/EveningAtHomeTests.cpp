/*
 * Plays a random but repeatable session in the home part of the game against the in-process
 * offline server, and checks that client and server still agree on the account. LogIn starts the
 * game, SendThings fills the mailbox on the server, and EnterHome installs a client state that has
 * services but no screens; this order matters, because the client loads its data on entering. Acts
 * go through client managers or the operation processor, and their answers arrive while Pass
 * advances the clock. Describe turns each side's account into a map of strings, and Compare lists
 * the entries that differ. The last two tests replace random acts with a prepared situation and a
 * table of quests.
 */
#include <cmath>
#include <map>
#include <random>

#include "GameEntryFixture.h"
#include "QuestHelpers.h"
#include "app/client/ClientStates.h"
#include "app/client/ShelterServices.h"
#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/home/GlobalMapManager.h"
#include "battle/client/home/MailboxManager.h"
#include "cheats/QuestCheatOperations.h"
#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "core/events/NetworkProblems.h"
#include "core/prefs/AccountPreferences.h"
#include "core/time/DateTimeUtils.h"
#include "items/components/BodyComponents.h"
#include "items/components/EconomicComponents.h"
#include "items/components/MagazineComponent.h"
#include "items/components/ShelterComponents.h"
#include "items/containers/ItemsContainerUtils.h"
#include "items/containers/SlotItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "items/equipment/EquipmentUtils.h"
#include "items/mailbox/ItemsReward.h"
#include "items/mailbox/MailboxUtils.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "items/model/MetaItemsManager.h"
#include "items/operations/body/InstallBodyPartItemOperation.h"
#include "items/operations/body/UninstallBodyPartItemOperation.h"
#include "items/operations/cartridges/LoadCartridgesOperation.h"
#include "items/operations/cartridges/UnloadCartridgesRequest.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "items/operations/moving/MoveStackableItemOperation.h"
#include "items/operations/moving/SortItemsContainerOperation.h"
#include "items/operations/moving/SplitItemOperation.h"
#include "items/operations/moving/SwapItemsOperation.h"
#include "items/operations/moving/TakeItemsFromMailboxLetterOperation.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContext.h"
#include "meta/api/ServiceSenders.h"
#include "meta/calendars/EventCalendarComponent.h"
#include "meta/crafting/CraftOperations.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/market/PlaceLotOperation.h"
#include "meta/missions/InsuranceMissionData.h"
#include "meta/missions/MissionTemplateData.h"
#include "meta/quests/QuestEvents.h"
#include "meta/shelter/PowerGeneratorManager.h"
#include "meta/shops/BuyOperations.h"
#include "meta/shops/PriceManagers.h"
#include "meta/shops/SellOperation.h"
#include "meta/state/ShopComponent.h"
#include "net/account/AccountManager.h"
#include "net/offline/OfflineAccount.h"
#include "net/offline/OfflineMetaServer.h"
#include "ui/calendars/UiEventCalendarService.h"
#include "ui/screens/UiManager.h"

namespace app {

namespace {

using core::UniqueId;
using items::Item;

// Runs the shelter's services without its screens and its world.
class QuietHome final : public ClientState {
 public:
  using ClientState::ClientState;
  // Frames can run while Run still waits for the UI or the account data, so services may be null
  // here.
  void Update() override {
    if (services) services->Update();
  }
  // The services were built with this state's Ui(), so they are destroyed before the base class
  // leaves the state.
  void Leave() override {
    services.reset();
    ClientState::Leave();
  }

  // Null until Run has received the account data, and null again after Leave. EnterHome polls it
  // to learn when the home is usable.
  std::unique_ptr<ShelterServices> services;

 private:
  // The UI has to be loaded first, because ShelterServices takes Ui() in its constructor. A
  // refused account ends the task with an exception instead of leaving a half-usable home.
  engine::Task<> Run() override {
    co_await LoadUi();
    const auto asked =
        _owner.CurrentScope().Get<meta::IMetaServiceSender>().Send(meta::GetAllDataForShelterApi::Request());
    const meta::GetAllDataForShelterApi::Response data = co_await asked;
    services = std::make_unique<ShelterServices>(_owner, Ui(), nullptr);
    if (!services->Initialize(*data.Result)) throw engine::Error("The account can't be loaded");
  }
};

// The argument must be exactly three hex digits, because the prefix leaves three places in the
// last group: Template("026") ends in 000000000026. The result of Parse is dereferenced unchecked,
// so only literals belong here.
UniqueId Template(std::string_view end) {
  return *UniqueId::Parse("17e00000-0000-4000-8000-000000000" + std::string(end));
}
const UniqueId kMoney = Template("001"), kCartridges = Template("003"), kFuel = Template("026");

using Things = std::map<std::string, std::string>;

// Describes all items with their places and quantities, and quests, letters, calendars and experience.
Things Describe(const meta::AccountContext& account) {
  Things all;
  // Raw pointers into the account, valid only while nothing changes it. That holds here, since
  // this function only reads and returns plain strings.
  std::vector<Item*> items;
  account.GatherItems(items, true);
  for (const Item* item : items) {
    std::string& text = all[item->Id().ToString()];
    // An id has 36 characters, so substr(33) keeps the last three, the part that Template() takes.
    // A stack of 5000 money starts as "5000 of 001".
    text = std::to_string(items::ItemUtils::GetQuantity(*item)) + " of " + item->TemplateId().ToString().substr(33);
    // An item inside another is placed by parent id, cell and rotation, so a move within the same
    // container also shows as a difference. An item without a parent is placed by its equipment
    // slot.
    if (const Item* parent = item->Parent()) {
      text += " in " + parent->Id().ToString() + parent->Container()->GetItemPosition(*item).ToLogText() +
              (item->IsRotated() ? " rotated" : "");
    } else {
      text += " in slot " + std::to_string(account.Account().GetEquipment()->GetSlotIndexForItem(item->Id()));
    }
    // The cartridges left in a magazine are added to the text because the item's own quantity
    // doesn't change when it is loaded or emptied.
    if (const auto* magazine = item->GetComponent<items::MagazineComponent>())
      text += " with " + std::to_string(magazine->CartridgesLeft());
  }
  // Modules are keyed by id as items are. A connected module of level 2 that stores 40 and 3
  // resources reads "2 connected + 40 + 3"; only the counts are compared, in their stored order.
  for (const Item& item : account.GetShelterModules()) {
    const auto& module = *item.GetComponent<items::ShelterModuleComponent>();
    std::string& text = all[item.Id().ToString()];
    text = std::to_string(module.CurrentLevel) + (module.IsPowerGeneratorConnected ? " connected" : "");
    if (const auto* generator = item.GetComponent<items::PowerGeneratorComponent>())
      text += " feeds " + std::to_string(generator->ModulesCount());
    for (const core::CountedUniqueId& stored : module.StoredResources) text += " + " + std::to_string(stored.Count);
  }
  // Progress of all objectives is appended in stage order, so two stages with progress 1 and 0
  // give " 1 0". A quest without objectives leaves no entry.
  for (const meta::QuestStateCompressed& quest : account.GetAccountQuests().ActiveQuests)
    for (const meta::QuestStageCompressed& stage : quest.Stages)
      for (const meta::QuestObjectiveStateCompressed& objective : stage.Objectives)
        all["quest " + quest.DataId.ToString()] += " " + std::to_string(objective.Progress);
  // A letter without rewards is left out, so an emptied letter and a deleted one look the same.
  // The count comes from the first reward only.
  for (const items::Letter& letter : account.Mailbox())
    if (letter.HasRewards()) all["letter " + letter.Id.ToString()] = std::to_string(letter.Rewards[0]->GetCount());
  // The account must have a module with the calendar component; the pointer is dereferenced
  // without a check.
  const Item& board = *account.FindShelterModuleWithComponent<meta::EventCalendarsModuleComponent>();
  for (const Item& item : board.Container()->GetItems(false)) {
    const auto& calendar = *item.GetComponent<meta::EventCalendarComponent>();
    std::string& text = all["calendar " + item.Id().ToString()];
    text = calendar.Purchased ? "bought" : "free";
    // Each event becomes its state and the number of reward types already taken, so state 1 with
    // two rewards taken reads " 1:2".
    for (const auto& event : calendar.Events)
      text +=
          " " + std::to_string(static_cast<int>(event.EventState)) + ":" + std::to_string(event.TookRewardTypes.size());
  }
  all["experience"] = std::to_string(account.Account().GetExperience().ExperiencePoints);
  return all;
}

// Returns an empty string when both maps are equal. An entry whose text differs is listed twice,
// once per side; an entry that exists on one side only is listed once.
std::string Compare(const Things& left, const Things& right) {
  std::string differences;
  // The tuples hold pointers, so the maps aren't copied, and one loop body serves both directions.
  for (const auto& [one, other, name] : {std::tuple(&left, &right, "left: "), std::tuple(&right, &left, "right: ")})
    for (const auto& [id, text] : *one)
      if (const auto found = other->find(id); found == other->end() || found->second != text)
        differences.append(name).append(id).append(" ").append(text).append("\n");
  return differences;
}

// A player acts at random at home, even while answers are on their way.
class EveningAtHomeTest : public GameEntryTest {
 protected:
  // May be called again within a test to start the game anew. Clearing the log first is essential
  // then: otherwise the message of the earlier login would end the wait at once.
  void LogIn() {
    log.Clear();
    core::AccountPreferences::Shared().AcceptTermsAndPolicy();
    Start({"--client"}, "Scenes/Logo.scene",
          {{"offline.shelter.force_build_shelter_module_first_level", "true"}, {"cheating.enabled", "true"}});
    ASSERT_TRUE(StepUntil([this] { return HasLogged("is logged in"); })) << log.Text();
  }
  // The letters are sent before the client asks for its data, so they are in the mailbox that it
  // loads.
  void ComeHome() {
    LogIn();
    SendThings();
    EnterHome();
  }
  // Needs a finished LogIn. Get and everything built on it work only after this call.
  void EnterHome() {
    auto state = std::make_unique<QuietHome>(Client());
    // The client takes ownership of the state in the next step, so a plain pointer is kept. It is
    // valid only as long as the client holds that state.
    home = state.get();
    Client().SetState(std::move(state));
    ASSERT_TRUE(StepUntil([this] { return home->services != nullptr; })) << log.Text();
    // Counts reported network problems rather than failing at once. Play and WaitForAnswers stop
    // as soon as the count leaves zero, and the tests check it at the end.
    Client().EventManager().Subscribe<core::CommonNetworkProblemEventArgs>([this](const auto&) { ++problems; }, this);
    Get<battle::GlobalMapManager>().InitializeFrom({});
    // The task is kept in a local because the wait below polls it; it needs frames to finish.
    const engine::Task<> map = Get<battle::GlobalMapManager>().InitializeData();
    ASSERT_TRUE(StepUntil([&] { return map.IsFinished(); }));
  }
  // Each step is one act followed by a short pause, with an occasional long jump or comparison.
  // HasFailure is part of the condition because a failed EXPECT doesn't stop the loop, and
  // everything after the first difference would only repeat it.
  void Play(int steps) {
    for (int i = 0; i < steps && problems == 0 && !HasFailure(); ++i) {
      Act();
      // One to three frames of 0 to 0.1 seconds each, short enough that the next act can start
      // before the last one is answered.
      Pass(0.02 * Next(6), 1 + Next(3));
      // About one step in fifty jumps by up to 19 minutes in a single frame, so that work which
      // takes time can end between two acts.
      if (Next(50) == 0) Pass(60 * Next(20));
      if (Next(60) == 0) Pass(SecondsToMidnight() - 0.1 * Next(5));  // the day changes while the player acts
      if (Next(20) == 0) ExpectSameThings(i);
    }
    ExpectSameThings(steps);
    EXPECT_EQ(problems, 0);
    // With 300 steps at least 16 operations must succeed, which proves that the run did more than
    // collect refusals. Only operations sent through Execute count, not calls to the managers.
    EXPECT_GT(done, steps / 20);  // usually a seventh, since most random acts are refused
  }

  // Resolves a service from the scope of the home, so EnterHome must have succeeded before.
  template <class T>
  T& Get() const {
    return home->services->Scope().Get<T>();
  }
  // The server's own copy of the account, reached without a request. It is looked up on each call,
  // so it also works after a second LogIn. A change made through it isn't announced to the client,
  // which has to load it.
  std::shared_ptr<net::OfflineAccountContext> MetaSide() const {
    return entry->RootScope().Get<net::OfflineMetaServer>().GetAccountContext(Client().AccountId());
  }

  // Sends three letters with usual items, and raises the account's level so that it can build every module.
  void SendThings() {
    const auto account = MetaSide();
    for (int i = 0; i < 4; ++i) account->ApplyLevelUpCheat();
    // Each letter holds three large stacks and two pieces of each template in the list below, 17
    // entries in all. Three letters thus bring 15000 money.
    std::vector<items::ItemWithOptionalContainer> things = {{5000, kMoney}, {100, Template("002")}, {100, kCartridges}};
    for (const char* end :
         {"004", "005", "007", "008", "010", "011", "023", "025", "026", "027", "028", "141", "142", "240"})
      things.push_back({2, Template(end)});
    items::MetaItemsManager itemsManager(account->GetRepositories().ItemTemplates);
    const auto text = std::make_shared<items::StringRewardText>();
    for (int i = 0; i < 3; ++i) {
      // A new reward is made for each letter, so no two letters share one reward object.
      const auto reward = std::make_shared<items::ItemsReward>();
      reward->Items = items::ItemWithOptionalContainerUtils::CreateRewardsDto(things, itemsManager);
      entry->RootScope().Get<net::OfflineMetaServer>().SendLetter(
          Client().AccountId(), {{reward}, items::MailboxUtils::CreateEternalLetter(text, text)});
    }
  }

  // The result is above 0 and at most 86400: at 23:00 UTC fmod gives 82800, which leaves 3600, and
  // exactly at midnight a full day is left.
  static double SecondsToMidnight() {
    constexpr double kDay = 24 * 3600;
    return kDay - std::fmod(core::DateTimeUtils::UtcNow().UnixSeconds(), kDay);
  }
  // The seconds are per frame, not in total: Pass(0.1, 60) advances the clock by 6 seconds, while
  // Pass(3600) is one frame that lasts an hour.
  void Pass(double seconds, int frames = 1) {
    for (int i = 0; i < frames; ++i) {
      host.Step(seconds);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));  // real threads read the requests
    }
  }
  // Lets pending requests finish, then polls for up to 90 rounds of ten 0.1-second frames. These
  // 90 seconds outlast the minute between two mailbox loads, so only a lasting difference fails.
  void ExpectSameThings(int step) {
    WaitForAnswers();
    // Both sides are described anew on each call, because the frames between two calls can change
    // either of them.
    const auto compare = [this] {
      return Compare(Describe(*Get<net::AccountManager>().GetAccountContext()), Describe(*MetaSide()));
    };
    Calendar();
    // A module may have been finished just now, and clients load the mailbox once a minute.
    for (int i = 0; i < 90 && !compare().empty(); ++i) Pass(0.1, 10);
    // Comparing with an empty string instead of testing empty() makes a failure print the
    // differing entries, together with the step.
    EXPECT_EQ(compare(), "") << step;
  }
  // Sends a request and waits for its answer. After a refusal the client also drops the request, so it is sent again.
  void WaitForAnswers() {
    bool isAnswered = false;
    for (int i = 0; i < 100 && !isAnswered && problems == 0; ++i) {
      // The request goes through the same processor as the player's operations.
      const auto question = Processor().ExecuteAsync(std::make_shared<meta::GetCraftBenchesOperationRequest>());
      // Each question gets up to 3000 frames of 0.05 seconds, which is 150 seconds of game time.
      for (int frame = 0; frame < 3000 && !question.IsFinished() && problems == 0; ++frame) Pass(0.05);
      // A task that ended with an error is finished but not Done, so the outer loop asks again, up
      // to 100 times.
      isAnswered = question.State() == engine::TaskState::Done;
    }
    EXPECT_TRUE(isAnswered);
    Pass(0.1, 60);  // time for all other requests
  }

  // --- What the player does

  void Act() {
    meta::AccountContext& account = *Get<net::AccountManager>().GetAccountContext();
    // The lists hold raw pointers, and answers that arrived since the last act may have removed
    // items. They are therefore gathered anew before each act.
    things.clear();
    account.GatherItems(things, true);
    modules.clear();
    account.GatherShelterModules(modules);
    // Of 32 equally likely values 15 move items, 3 trade, 6 use modules, 3 answer people, 4 use
    // the calendar and 1 asks for the automatic repair.
    const int kind = Next(32);
    if (kind < 15) return Move(*account.Account().GetEquipment());
    if (kind < 18) return Trade();
    if (kind < 24) return UseModules();
    if (kind < 27) return AnswerPeople();
    if (kind < 31) return UseCalendar();
    Client().EventManager().Publish(core::RequestUpdateAutoRepairEventArgs());  // like the screen for repairs
  }

  // Many of the combinations chosen here are invalid on purpose of chance alone: both sides have
  // to refuse them alike and stay equal.
  void Move(const items::Equipment& equipment) {
    const Item& item = Any();
    // The random slot survives only if no slot accepts the item; otherwise the last accepting slot
    // replaces it.
    int32_t slot = Next(equipment.SlotsCount());
    for (int32_t i = 0; i < equipment.SlotsCount(); ++i)
      if (equipment.IsAcceptItemInSlot(item, i)) slot = i;
    const items::Cell cell = Next(2) ? items::Cell::None : items::Cell{Next(10), Next(10)};
    const bool isWorn = equipment.GetSlotIndexForItem(item.Id()) != -1;
    switch (Next(12)) {
      case 0:
      case 1:
        return Execute(std::make_shared<items::EquipItemOperation>(item.Id(), equipment.Id(), slot));
      case 2:
        if (const Item* worn = equipment.GetItemFromSlot(slot))
          Execute(std::make_shared<items::SwapItemsOperation>(item.Id(), worn->Id(), false));
        return;
      case 3:
        // Asks for 1 to 30 pieces regardless of the stack's size, so the request can exceed what
        // is there.
        return Execute(std::make_shared<items::SplitItemOperationRequest>(item, 1 + Next(30)));
      case 4:
        return Execute(std::make_shared<items::MoveStackableItemOperation>(item.Id(), AnyContainer().Id(), false));
      case 5:
        return Execute(std::make_shared<items::LoadCartridgesOperation>(Any(kCartridges).Id(), AnyMagazine().Id()));
      case 6:
        return Execute(std::make_shared<items::UnloadCartridgesRequest>(AnyMagazine().Id()));
      case 7:
        return Execute(std::make_shared<items::SortItemsContainerOperation>(AnyContainer().Id(),
                                                                            items::SortingData::CreateDefault()));
      case 8:
        if (!item.HasComponent<items::BodyPartComponent>()) return;
        // The same item is removed if it sits in an equipment slot and installed if it doesn't, so
        // body parts go both ways during a run.
        if (isWorn)
          return Execute(
              std::make_shared<items::UninstallBodyPartItemOperationRequest>(item.Id(), AnyContainer().Id()));
        return Execute(std::make_shared<items::InstallBodyPartItemOperation>(item.Id(), equipment.Id(), slot));
      // Values 9 to 11 end here, which makes a plain move the most frequent choice, with 3 of 12.
      default:
        return Execute(std::make_shared<items::AddItemOperation>(item.Id(), AnyContainer().Id(), cell, Next(3) == 0));
    }
  }

  void Trade() {
    auto& shops = Get<meta::LobbyShopManager>();
    const UniqueId shopId = shops.GetFirstShopId();
    const Item* shop = shops.GetShop(shopId);
    Item& item = Any();
    // Next gives 0 to quantity - 1, so the count is between 1 and the whole stack.
    const int32_t count = 1 + Next(items::ItemUtils::GetQuantity(item));
    // Goods that aren't loaded yet are only requested here; buying has to wait for a later act.
    if (!shop || shop->Container()->ItemsCount() == 0) {
      shops.GetShopDetails(shopId);
    } else if (Next(3) == 0) {
      const std::vector<Item*> goods = items::ItemsEnumerable(shop->Container(), false).ToList();
      const auto buy = std::make_shared<meta::BuyItemOperationRequest>();
      buy->ShopId = shopId;
      buy->BuyingItems = {{goods[static_cast<size_t>(Next(static_cast<int>(goods.size())))]->Id(), 1}};
      Execute(buy);
    } else if (Next(2) && !item.HasComponent<items::BodyPartComponent>()) {
      Get<meta::IPriceManager>().ConfigureSellPrice(item);
      const auto sell = std::make_shared<meta::SellItemOperationRequest>();
      sell->ShopId = shopId;
      sell->SellingItems = {{item.Id(), count}};
      Execute(sell);
    } else {
      const auto offer = std::make_shared<meta::market::PlaceLotItemOperationRequest>();
      offer->ItemIds = {item.Id()};
      offer->ItemCounts = {count};
      offer->PricePerItem.Items = {{kMoney, 1 + Next(100)}};
      Execute(offer);
    }
  }

  void UseModules() {
    const Item& module = *modules[static_cast<size_t>(Next(static_cast<int>(modules.size())))];
    auto& crafts = Get<meta::LobbyCraftManager>();
    // The list is kept in a local because bench refers to one of its elements until the end of the
    // method.
    const auto benches = crafts.GetCraftBenches();
    const meta::CraftBenchDto& bench = benches[static_cast<size_t>(Next(static_cast<int>(benches.size())))];
    switch (Next(6)) {
      case 0:
        Get<meta::PowerGeneratorManager>().TryConnectModule(module.Id());
        break;
      case 1:
        Get<meta::PowerGeneratorManager>().AddFuelToPowerGenerator({Any(kFuel).Id()});
        break;
      case 2:
        Get<meta::ShelterModulesManager>().SendResourcesToModule(module.Id(), AllIds());
        break;
      case 3:
        Get<meta::ShelterModulesManager>().StartBuildShelterModule(
            module.GetComponent<items::ShelterModuleComponent>()->ShelterModuleFoundationId);
        break;
      // Values 4 and 5 work at a bench. What is done follows the client's view of it: take a
      // finished craft, boost a running one, otherwise start one with everything the player owns.
      default:
        if (bench.IsReadyToTake())
          crafts.TakeCraftResults(bench.CraftRecipeDataId);
        else if (bench.IsInProgress())
          crafts.BoostCraft(bench.Id);
        else
          crafts.StartCraft(bench.Id, AllIds(), 1);
    }
  }

  // The id of the running calendar; empty without a calendar.
  UniqueId Calendar() {
    ui::UnlockedRewardTypes types;
    const auto current = Get<ui::UiEventCalendarService>().TryGetCurrentCalendarInfo(types);
    return current ? current->Id : UniqueId();
  }
  void UseCalendar() {
    auto& calendars = Get<ui::UiEventCalendarService>();
    const UniqueId calendar = Calendar();
    if (calendar.IsEmpty()) return;
    // Of eight values one buys the premium, three complete the active event and four take rewards,
    // so there are usually completed events to take rewards for.
    switch (Next(8)) {
      case 0:
        calendars.BuyPremium(calendar);
        return;
      case 1:
      case 2:
      case 3:
        return Execute(std::make_shared<cheats::CompleteActiveEventCheatOperationRequest>());
      default:
        calendars.TakeRewards(calendar);
    }
  }

  // Answers letters and quests, and starts missions.
  void AnswerPeople() {
    auto& quests = Get<battle::ClientMetaQuestManager>();
    const meta::QuestInfo& info = quests.GetQuestInfo();
    auto& map = Get<battle::GlobalMapManager>();
    switch (Next(5)) {
      // Rewards come before new quests, so a finished quest is closed first.
      case 0:
        if (!info.ReadyToGiveRewardQuests.empty())
          quests.TakeQuestRewards(info.ReadyToGiveRewardQuests[0].QuestId);
        else if (!info.AvailableQuests.empty())
          quests.AcceptQuest(info.AvailableQuests[0]->Id);
        return;
      case 1:
        // Each active quest gets a coin toss and the first winner receives the items, so the later
        // quests have a turn too, and sometimes none has.
        for (const meta::QuestPtr& quest : info.ActiveQuests)
          if (Next(2))
            return void(quests.SendItemsToQuest(quest->Id, quest->GetCurrentProgress().CurrentStageIndex, 0, AllIds()));
        return;
      case 2: {
        // The first mission that hasn't started is started. If there is none, one is put straight
        // into the server's list and the client is told to load its missions, so that a later act
        // can start it.
        for (const meta::MissionDto& mission : map.GetMissions())
          if (!mission.StartedAtUtc) return void(map.StartMission(mission.Id, false));
        const auto mission = std::make_shared<meta::InsuranceMissionData>();
        mission->Id = UniqueId::New();
        mission->TemplateId = *UniqueId::Parse("a1550000-0000-4000-8000-000000000001");
        mission->CreatedAtUtc = core::DateTimeUtils::UtcNow();
        mission->InsuredItemsPrice.Items = {{kMoney, 500}};
        MetaSide()->GetMissions().push_back(mission);
        return void(map.InitializeMissions());
      }
      default:
        using Take = items::TakeItemsFromMailboxLetterOperationRequest;
        for (const items::Letter& letter : Get<battle::MailboxManager>().GetMailbox())
          if (letter.HasRewards())
            return Execute(Next(2) ? Take::TakeAllItems(letter.Id)
                                   : Take::TakeSingleItem(letter.Id, Next(5), {}, items::Cell::None, false));
    }
  }

  items::NonAuthoritativeItemsOperationProcessor& Processor() const {
    return Get<items::NonAuthoritativeItemsOperationProcessor>();
  }
  // Returns at once; the callback adds 1 to done when a successful result arrives, which may be
  // some frames later. Use WaitForAnswers before relying on the effect.
  void Execute(const items::ItemOperationPtr& operation) {
    Processor().Execute(operation, [this](const auto& result) { done += result.Success; });
  }

  // --- Random choices

  int32_t Next(int32_t count) { return static_cast<int32_t>(random() % static_cast<uint32_t>(std::max(count, 1))); }
  // The list must not be empty: Next(0) gives 0, which would read past the end.
  Item& Any() { return *things[static_cast<size_t>(Next(static_cast<int32_t>(things.size())))]; }
  // A random item that passes the test. If none is found, any item.
  template <class Test>
  Item& AnyWith(Test test) {
    // A hundred draws can still miss a rare item: if one in fifty passes, about 13 runs in 100
    // fall through to any item. Callers must therefore cope with an item of the wrong kind.
    for (int i = 0; i < 100; ++i)
      if (Item& item = Any(); test(item)) return item;
    return Any();
  }
  Item& Any(const UniqueId& templateId) {
    return AnyWith([&](const Item& item) { return item.TemplateId() == templateId; });
  }
  Item& AnyContainer() {
    // Items with slots are left out although they are containers too; the caller wants plain
    // storage.
    return AnyWith([](const Item& item) { return item.IsContainer() && !items::GetSlots(item); });
  }
  Item& AnyMagazine() {
    return AnyWith([](const Item& item) { return item.HasComponent<items::MagazineComponent>(); });
  }
  // Lists what the last gathering found, so things has to be fresh when this is used outside Act.
  std::vector<UniqueId> AllIds() const {
    std::vector<UniqueId> ids;
    for (const Item* item : things) ids.push_back(item->Id());
    return ids;
  }

  QuietHome* home = nullptr;
  // The fixed seed makes the choices repeatable. The standard fixes the sequence of mt19937, and
  // the plain modulo in Next keeps it independent of the library, which its distributions don't
  // promise.
  std::mt19937 random{20261224};
  std::vector<Item*> things, modules;  // as they were when the step began
  int done = 0;
  int problems = 0;
};

}  // namespace

// Compares client and server during and after the session, then the server's account before and
// after a new login. Whatever the login loses or changes appears with "left: ".
TEST_F(EveningAtHomeTest, ClientMetaSideAndSaveHaveTheSameItems) {
  ComeHome();
  Play(300);
  Pass(3600);  // all modules under construction are done
  ExpectSameThings(300);
  const Things before = Describe(*MetaSide());
  LogIn();
  EXPECT_EQ(Compare(before, Describe(*MetaSide())), "");
}

// Fills the storage until nothing more fits, so that the finished craft can only be taken once the
// storeroom is ready. All of it is set up on the server before EnterHome, so the client loads it
// as its starting state.
TEST_F(EveningAtHomeTest, NewRoomInAFullStashCanBeUsedAtOnce) {
  LogIn();
  const auto account = MetaSide();
  while (items::ItemsContainerUtils::AddItemInNestedContainer(*account->GetInventoryContainer(),
                                                              *account->ItemsManager().Create(Template("002")))) {
  }
  // A reference into the server's account, so the loop below sees the change itself and not the
  // client's view. It hides the counter of the same name.
  meta::CraftBenchDto& done = account->CraftBenches()[0];
  done.Status = meta::CraftBenchStatus::Done;
  auto& storeroom = *account->GetShelterModule(*UniqueId::Parse("f0da0000-0000-4000-8000-000000000003"))
                         ->GetComponent<items::ShelterModuleComponent>();
  storeroom.Status = items::ShelterModuleStatus::Building;
  // The loop below lasts up to 200 frames of 0.1 seconds, 20 in all, so the first requests come
  // too early and later ones after the 5 seconds.
  storeroom.WillBeReadyAtUtc = core::DateTimeUtils::UtcNow() + 5;
  EnterHome();
  // The crafted item goes to the storeroom's new page as soon as the meta side has built the storeroom.
  for (int i = 0; i < 200 && done.Status == meta::CraftBenchStatus::Done; ++i) {
    Get<meta::LobbyCraftManager>().TakeCraftResults(done.CraftRecipeDataId);
    Pass(0.1);
  }
  EXPECT_NE(done.Status, meta::CraftBenchStatus::Done);
  ExpectSameThings(0);
  // The requests refused before the storeroom was ready must not have been reported as network
  // problems.
  EXPECT_EQ(problems, 0) << log.Text();
}

TEST_F(EveningAtHomeTest, QuestsAtHomeCanBeCompleted) {
  LogIn();
  MetaSide()->Account().Counters().AddToValue(items::CounterType::SessionNumber, 1);  // opens the armoury
  SendThings();
  EnterHome();
  // Only the first letter with rewards is emptied, so the cases below share one set of things.
  for (const items::Letter& letter : Get<battle::MailboxManager>().GetMailbox())
    if (letter.HasRewards()) {
      Execute(items::TakeItemsFromMailboxLetterOperationRequest::TakeAllItems(letter.Id));
      break;
    }
  WaitForAnswers();

  auto& quests = Get<battle::ClientMetaQuestManager>();
  auto& crafts = Get<meta::LobbyCraftManager>();
  auto& modules = Get<meta::ShelterModulesManager>();
  auto& shops = Get<meta::LobbyShopManager>();
  // Also refills things from the client's account, and AllIds depends on that. The item must
  // exist, since the result is dereferenced.
  const auto find = [&](std::string_view end) -> Item& {
    things.clear();
    Get<net::AccountManager>().GetAccountContext()->GatherItems(things, true);
    const auto found = std::ranges::find(things, Template(end), &Item::TemplateId);
    EXPECT_NE(found, things.end()) << end;
    return **found;
  };
  UniqueId questId;
  // Quests are added and changed on the server here, so the client has to ask before it knows of
  // them.
  const auto refresh = [&] {
    Client().EventManager().Publish(meta::RequestGetQuestInfoEventArgs());
    WaitForAnswers();
  };
  // Gives null when the client doesn't list the quest; give and borrow dereference the result, so
  // refresh has to come first.
  const auto active = [&] {
    for (const meta::QuestPtr& quest : quests.GetQuestInfo().ActiveQuests)
      if (quest->Id == questId) return quest;
    return meta::QuestPtr();
  };
  const auto give = [&](std::string_view item, int32_t stage = 0) {
    quests.SendItemsToQuest(active()->Id, stage, 0, {find(item).Id()});
  };
  const auto borrow = [&] {
    // Borrowed items arrive by letter, so exactly one more letter must exist afterwards.
    const auto letters = std::ranges::distance(MetaSide()->Mailbox());
    quests.TakeObjectiveItems(active()->Id, 0, 0);
    WaitForAnswers();
    EXPECT_EQ(std::ranges::distance(MetaSide()->Mailbox()), letters + 1);
    for (meta::QuestStateCompressed& quest : MetaSide()->GetAccountQuests().ActiveQuests)
      if (quest.Id == questId) quest.Stages[1].Objectives[0].Progress = 1;  // skips the objective to kill
    refresh();
    give("005", 2);
  };
  const auto craft = [&] {
    const meta::CraftBenchDto bench = crafts.GetCraftBenches()[0];
    // Called only to refill things for AllIds; the returned item isn't needed.
    find("002");
    crafts.StartCraft(bench.Id, AllIds(), 2);
    WaitForAnswers();
    // The start is answered before the clock jumps, and the wait after it gives the client time to
    // learn the outcome before it takes the results.
    Pass(300);
    WaitForAnswers();
    crafts.TakeCraftResults(bench.CraftRecipeDataId);
  };
  // Fills in the shop and the person for both buying and selling, and has the goods loaded before
  // buy looks through them.
  const auto visit = [&](const char* shop, items::AbstractShopItemOperationRequest& request) {
    request.ShopId =
        shops.FindShopIdByShopTemplateDataId(*UniqueId::Parse("5409a000-0000-4000-8000-000000000" + std::string(shop)));
    shops.GetShopDetails(request.ShopId);
    WaitForAnswers();
    request.NpcId = UniqueId::New();  // the meta side ignores a wrong id
  };
  const auto buy = [&](std::string_view end, int32_t count) {
    const auto request = std::make_shared<meta::BuyItemOperationRequest>();
    visit("003", *request);
    // The loop runs through the whole stock even after a match, because each item on sale is also
    // checked for its required parts.
    for (const Item& item : shops.GetShop(request->ShopId)->Container()->GetItems(false)) {
      EXPECT_TRUE(items::EquipmentUtils::IsRequiredPartsEquipped(item)) << "a weapon on sale can't fire";
      if (item.TemplateId() == Template(end)) request->BuyingItems = {{item.Id(), count}};
    }
    Execute(request);
  };
  const auto sell = [&](std::string_view end) {
    const auto request = std::make_shared<meta::SellItemOperationRequest>();
    visit("001", *request);
    Item& item = find(end);
    Get<meta::IPriceManager>().ConfigureSellPrice(item);
    request->SellingItems = {{item.Id(), 1}};
    Execute(request);
  };
  const auto buildWorkshop = [&] {
    const UniqueId workshop = *UniqueId::Parse("f0da0000-0000-4000-8000-000000000001");
    find("002");
    // The resources must have arrived before the construction is started, hence the wait between
    // the two requests.
    modules.SendResourcesToModule(modules.TryGetShelterModuleByFoundationId(workshop)->Id(), AllIds());
    WaitForAnswers();
    modules.StartBuildShelterModule(workshop);
    WaitForAnswers();
    Pass(400);
  };
  const auto pack = [&] {
    for (const char* item : {"003", "008"})
      Execute(std::make_shared<items::AddItemOperation>(find(item).Id(), find("009").Id()));
  };
  // The cases run in this order on one account, so each starts with what the earlier ones left.
  // Check the items used further down when adding a case or changing the order.
  const struct {
    const char* quest;
    std::function<void()> act;
  } cases[] = {{"040", pack},
               {"036", craft},
               {"065", craft},
               {"037", [&] { buy("020", 2); }},
               {"067", [&] { buy("050", 1); }},
               {"060", [&] { give("240"); }},
               {"061", [&] { give("008"); }},
               {"039", buildWorkshop},
               {"035", borrow},
               {"038",
                [&] {
                  for (meta::QuestStateCompressed& quest : MetaSide()->GetAccountQuests().ActiveQuests)
                    if (quest.Id == questId) quest.Stages[0].Objectives[0].Progress = 600;  // 600 were sold before
                  sell("005");
                }},
               {"066", [&] { sell("023"); }}};
  for (const auto& c : cases) {
    questId = AddQuest(*MetaSide(), QuestDataId(c.quest)).Id;
    refresh();
    // The quest must be open before the act, or the check after it would prove nothing.
    ASSERT_FALSE(IsQuestFinished(*MetaSide(), questId)) << c.quest;
    c.act();
    WaitForAnswers();
    EXPECT_TRUE(IsQuestFinished(*MetaSide(), questId)) << c.quest << log.Text();
    // Keeps the log printed for a failing quest free of messages from the quests before it.
    log.Clear();
  }
}

}  // namespace app
