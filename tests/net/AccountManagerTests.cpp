/*
 * Plays the meta server and the auth service for an AccountManager and checks what the account,
 * its loadout and its inventory look like afterwards. A request waits in a scripted sender until
 * the test answers or fails it by its type, and the manager's reaction is checked after a Step,
 * which moves the clock, delivers published events and ticks the manager. Most tests first point
 * the manager at the fixture's account, either with InitializeFrom or through LoadAccount, which
 * also fills the account without any request.
 */
#include <gtest/gtest.h>

#include "ScriptedSender.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/events/GameEvents.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TemporaryFolder.h"
#include "engine/testing/TestFrames.h"
#include "items/dto/ItemFactory.h"
#include "items/equipment/EquipmentFactory.h"
#include "items/events/ItemEvents.h"
#include "items/model/BaseComponent.h"
#include "items/model/IItemsContainer.h"
#include "meta/account/LoginEvents.h"
#include "meta/shelter/ShelterEvents.h"
#include "metatest/TestAccountContext.h"
#include "net/Register.h"
#include "net/account/AccountManager.h"

namespace net {

namespace {

using engine::LogLevel;
using meta::ErrorInfo;
using Info = meta::GetAccountInfoRequest;
using Equipment = meta::GetEquipmentRequest;
using SlotsOnly = meta::GetEquipmentSlotsOnlyRequest;
using Cancel = meta::CancelLastSessionRequest;

class AccountManagerTest : public testing::Test {
 protected:
  // Members are built before this body runs, so the manager already exists when the variables are
  // registered.
  AccountManagerTest() { net::RegisterConfigVars(vars); }

  // The clock moves first, so that event handlers and the manager see the new time, and events are
  // delivered before the Tick that may act on them. The second round lets the manager go on with
  // what the first one has set off.
  void Step(double seconds = 0.1, int count = 2) {
    for (int i = 0; i < count; ++i) {
      frames.Step(seconds);
      events.ProcessEvents(0);
      manager.Tick();
    }
  }
  // A loadout that consists of a torso.
  meta::EquipmentResponse Loadout() {
    // The loadout is built on an account of its own and leaves only as a DTO, so the fixture's
    // account shares no item objects with it.
    meta::TestAccount server;
    server.Equip(meta::Torso, items::EquipmentSlotType::BodyPartTorso);
    meta::EquipmentResponse response;
    response.Equipment = items::EquipmentFactory::CreateDtoFrom(server.Loadout);
    return response;
  }
  // Loads an account with this loadout and an empty stash.
  void LoadAccount(const items::EquipmentDto& loadout, std::vector<core::UniqueId> idsToMove = {}) {
    // Hands the data straight to InitializeAccount, so no request is left to answer. Calling it
    // again loads the same account anew, which a test uses to try different ids.
    meta::GetAllDataForShelterApi::Result data;
    data.EquipmentDto.EquipmentDto = loadout;
    // Only the container's own item is described, with a fresh id. No contents are filled in,
    // which makes the stash empty.
    data.InventoryDto.ItemDto = {.Id = core::UniqueId::New(), .TemplateId = meta::IdOf(meta::Stash)};
    data.MoveItemsToInventoryAfterSessionIds = std::move(idsToMove);
    manager.InitializeFrom(account, &itemsManager);
    EXPECT_TRUE(manager.InitializeAccount(data));
  }
  void LoadAccount() { LoadAccount(Loadout().Equipment); }

  engine::TestFrames frames;
  engine::TemporaryFolder folder;
  engine::LogCapture log;
  core::ConfigVarManager vars;
  core::EventManager events;
  ScriptedSender<meta::IMetaServiceSender> sender;
  ScriptedAuthSender auth;
  items::MetaItemsManager itemsManager{meta::TestDesignData::Get().Templates};
  meta::Account account;
  bool hasQuit = false;
  // Declared last, so that it is built after the senders, events and flag it works with and
  // destroyed before them.
  AccountManager manager{meta::TestDesignData::Get().Equipments, sender, auth, events, [this] { hasQuit = true; }};
};

}  // namespace

TEST_F(AccountManagerTest, GivesUpOnSessionsThatCantBeCancelled) {
  const engine::Task<> cancelled = manager.CancelLastSession();
  Cancel::Response requested;
  requested.State = meta::SessionState::CancelationRequested;
  int requests = 0;
  // Requests are expected in rounds 0, 5, 10 and so on up to 50, because five steps of 1.001
  // seconds add up to just over five seconds. That makes 11 answers which all say that the
  // cancellation is still pending. Then the manager logs an error and finishes the task rather
  // than asking on. The bound of 70 rounds keeps the test from hanging if it doesn't.
  for (int seconds = 0; seconds < 70 && !cancelled.IsFinished(); ++seconds) {
    Step(1.001, 1);
    if (sender.Count() == 0) continue;
    EXPECT_EQ(seconds / 5, requests++);
    sender.Answer<Cancel>(requested);
  }
  EXPECT_EQ(requests, 11);
  EXPECT_TRUE(cancelled.IsFinished());
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't cancel session due to hang"), 1);

  // Having given up once doesn't block later calls: a new request goes out, and a default answer
  // finishes the task without a further one.
  const engine::Task<> again = manager.CancelLastSession();
  Step();
  sender.Answer<Cancel>();  // the account has no session
  Step();
  EXPECT_TRUE(again.IsFinished());
}

TEST_F(AccountManagerTest, LoadsTheLoadoutUnlessAWipeComesFirst) {
  manager.InitializeFrom(account, &itemsManager);
  auto loaded = manager.InitializeAccountWithEquipment();
  Info::Response info;
  info.AccountDto.PartialWipeRequested.emplace();
  sender.Answer<Info>(info);
  // A requested wipe ends the loading early but counts as success. PartialWipeRequested is how the
  // caller learns of it, and no equipment request follows.
  Step();
  EXPECT_TRUE(loaded.Result().Success);
  EXPECT_TRUE(manager.PartialWipeRequested());
  EXPECT_EQ(sender.Count(), 0u);

  // Loading can be repeated after a wipe or a failure without another InitializeFrom.
  loaded = manager.InitializeAccountWithEquipment();
  sender.Fail<Info>(ErrorInfo::Code::NetworkError);
  Step();
  EXPECT_FALSE(loaded.Result().Success);
  EXPECT_EQ(loaded.Result().Error->ErrorCode, ErrorInfo::Code::NetworkError);

  loaded = manager.InitializeAccountWithEquipment();
  // The same response is used again, so the wipe has to be taken out or the loading would stop
  // before the equipment.
  info.AccountDto.PartialWipeRequested.reset();
  info.AccountDto.Nickname = "Somebody";
  sender.Answer<Info>(info);
  Step();
  Equipment::Response equipment;
  // The response type derives from EquipmentResponse, so the cast fills just that base part with
  // the loadout.
  static_cast<meta::EquipmentResponse&>(equipment) = Loadout();
  sender.Answer<Equipment>(equipment);
  Step();
  EXPECT_TRUE(loaded.Result().Success);
  EXPECT_EQ(account.GetNickname(), "Somebody");
  ASSERT_TRUE(account.GetEquipment());
  EXPECT_TRUE(account.GetEquipment()->GetItemFromSlot(items::EquipmentSlotType::BodyPartTorso));
}

TEST_F(AccountManagerTest, NewAccountIgnoresAnswersForTheOld) {
  manager.InitializeFrom(account, &itemsManager);
  const auto old = manager.InitializeAccountWithEquipment();
  meta::Account other;
  // Switching to another account cancels the loading that still waits for its answer.
  manager.InitializeFrom(other, nullptr);
  const engine::Task<> received = manager.ReceiveAccountInfo();
  Info::Response info;
  info.AccountDto.Nickname = "Late";
  // The older request is answered first, so this name belongs to the cancelled loading and must
  // reach neither account. The next answer is for the new account.
  sender.Answer<Info>(info);
  Step();
  EXPECT_EQ(old.State(), engine::TaskState::Cancelled);
  EXPECT_EQ(account.GetNickname() + other.GetNickname(), "");
  info.AccountDto.Nickname = "Somebody";
  sender.Answer<Info>(info);
  Step();
  EXPECT_TRUE(received.IsFinished());
  EXPECT_EQ(other.GetNickname(), "Somebody");
  // The other account dies at the end of this test, before the fixture's manager does, so the
  // manager is pointed back at an account that outlives it.
  manager.InitializeFrom(account, nullptr);
}

TEST_F(AccountManagerTest, FollowsChangesOfTheShelter) {
  events.Publish(meta::ShelterModuleChangedEventArgs());
  Step();
  EXPECT_EQ(sender.Count(), 0u) << "without an account no request is sent";

  LoadAccount();
  int updates = 0;
  events.Subscribe<core::ResponseUpdateAutoRepairEventArgs>([&](const auto&) { ++updates; }, this);
  events.Publish(meta::ShelterModuleChangedEventArgs());
  Step();
  SlotsOnly::Response equipment;
  static_cast<meta::EquipmentResponse&>(equipment) = Loadout();
  sender.Answer<SlotsOnly>(equipment);
  Step();
  // LoadAccount has already put a torso into this slot, so comparing the id with the answer's
  // shows that the loadout was really replaced.
  EXPECT_EQ(account.GetEquipment()->GetItemFromSlot(items::EquipmentSlotType::BodyPartTorso)->Id(),
            equipment.Equipment.Items->at(0).Id);
  EXPECT_EQ(updates, 1);
  // The shelter change has sent this request as well. It is dealt with here so that the sender can
  // be empty at the end.
  sender.Fail<meta::GetInventoryConfigurationUpdateRequest>(ErrorInfo::Code::NetworkError);
  Step();
  events.Publish(core::RequestUpdateAutoRepairEventArgs());
  Step();
  sender.Fail<SlotsOnly>(ErrorInfo::Code::NetworkError);
  Step();
  EXPECT_EQ(sender.Count(), 0u);
  EXPECT_EQ(updates, 2) << "a failed update is answered, too";
}

TEST_F(AccountManagerTest, TakesAwayWhatTheServicesNoLongerHave) {
  LoadAccount();
  items::IItemsContainer& inventory = *account.GetInventory();
  const items::ItemPtr page = itemsManager.Create(meta::IdOf(meta::Page));
  const items::ItemPtr sold = itemsManager.Create(meta::IdOf(meta::Heirloom));
  // The heirloom lies in the page and the page in the inventory, so the loss has to be found one
  // level down.
  ASSERT_TRUE(inventory.AddItem(*page) && page->Container()->AddItem(*sold));
  meta::GetInventoryResponse response;
  response.Inventory = {items::ItemFactory::CreateDtoFrom(*inventory.Owner()),
                        items::ItemsContainerFactory::CreateDtoFrom(inventory)};
  // The answer is a copy of the current inventory without the heirloom, which makes the heirloom
  // the sole difference to find.
  std::erase_if(*response.Inventory.ItemsContainerDto.Items,
                [&](const items::ItemDto& dto) { return dto.Id == sold->Id(); });
  std::vector<core::UniqueId> changed;
  events.Subscribe<items::ContainerChangedEventArgs>(
      [&](const auto& eventArgs) { changed.push_back(eventArgs.ContainerItemId); }, this);
  manager.ReceiveLosses();
  sender.Answer<meta::GetInventoryRequest>(response);
  Step();
  // Comparing pointers shows that the page is still the same object and wasn't rebuilt from the
  // answer.
  EXPECT_EQ(inventory.FindItem(page->Id(), true), page.get());
  EXPECT_FALSE(inventory.FindItem(sold->Id(), true));
  EXPECT_EQ(std::ranges::count(changed, page->Id()), 1) << "screens show single pages";
}

TEST_F(AccountManagerTest, UnlocksItemsWhenTheirOperationEnds) {
  LoadAccount();
  items::Item& torso = *account.GetEquipment()->GetItemFromSlot(items::EquipmentSlotType::BodyPartTorso);
  auto& base = *torso.GetComponent<items::BaseComponent>();
  base.SetParticipateInContinuousOperation(
      items::ContinuousOperationDto{.OperationDuration = 5, .StartDateTime = frames.Clock().UtcNow()});
  items::ItemChangedEventArgs changed;
  changed.ItemId = torso.Id();
  // The component was changed directly, so this event is what reports the running operation.
  events.Publish(changed);
  // The operation takes 5 seconds: after four steps of one second it still runs, after two more,
  // at 6 seconds, it is over.
  Step(1, 4);
  EXPECT_TRUE(base.IsParticipatingInContinuousOperation());
  Step(1, 2);
  EXPECT_FALSE(base.IsParticipatingInContinuousOperation());
  sender.Fail<SlotsOnly>(ErrorInfo::Code::NetworkError);  // the loadout is requested, since the torso is in it
}

TEST_F(AccountManagerTest, NicknamesChangeOnlyWhenTheMetaServerSaysSo) {
  using Request = meta::SetAccountNicknameRequest;
  using Status = meta::SetAccountNicknameStatus;
  manager.InitializeFrom(account, nullptr);
  struct Case {
    bool hasResult, hasError;
    Status status;
  };
  // A missing result and a result that comes with an error both count as failure and leave the
  // name empty. Success has to come last, since the account keeps the new name from then on.
  for (const Case& c :
       {Case{false, false, Status::Failed}, {true, true, Status::Failed}, {true, false, Status::Success}}) {
    const auto result = manager.ChangeNickname("New");
    Request::Response response;
    if (c.hasResult) response.Result.emplace();
    if (c.hasError) response.ErrorInfo.emplace();
    EXPECT_EQ(sender.Answer<Request>(response).Nickname, "New");
    Step();
    EXPECT_EQ(result.Result().Status, c.status);
    EXPECT_EQ(account.GetNickname(), c.status == Status::Success ? "New" : "");
  }
}

TEST_F(AccountManagerTest, OffersToMoveExistingItemsOnly) {
  LoadAccount();
  std::optional<AccountManager::DeclinedEvent> reason;
  EXPECT_FALSE(manager.IsMoveItemsToInventoryAfterSessionEnabled(reason));
  const items::EquipmentDto loadout = Loadout().Equipment;
  // Neither id belongs to an item of the loadout, so there is nothing to offer, and the log gets
  // one error for each id.
  LoadAccount(loadout, {core::UniqueId::New(), core::UniqueId::New()});
  EXPECT_FALSE(manager.IsMoveItemsToInventoryAfterSessionEnabled(reason));
  EXPECT_EQ(reason.value().Reason, AccountManager::DeclinedEvent::Reasons::NothingToShow);
  EXPECT_EQ(log.Count(LogLevel::Error, "Can't find item in equipment for moving"), 2);
  // This id is the torso's. The offer is now enabled, and the reason left over from the refusal
  // above is cleared.
  LoadAccount(loadout, {loadout.Items->at(0).Id});
  EXPECT_TRUE(manager.IsMoveItemsToInventoryAfterSessionEnabled(reason));
  EXPECT_FALSE(reason);
}

TEST_F(AccountManagerTest, AResetAccountEndsTheProgram) {
  // A click without an account is dropped: it isn't kept for the account that is set afterwards.
  events.Publish(meta::ResetAccountClickedEventArgs());
  Step();
  manager.InitializeFrom(account, nullptr);
  EXPECT_EQ(auth.Count(), 0u);
  // The refusal comes first because hasQuit is never set back to false.
  for (const bool success : {false, true}) {
    events.Publish(meta::ResetAccountClickedEventArgs());
    Step();
    manager.InitializeFrom(account, nullptr);  // the manager begins anew before the answer comes
    meta::ResetAccountResponse response;
    response.Success = success;
    auth.Answer<meta::ResetAccountRequest>(response);
    Step();
    EXPECT_EQ(hasQuit, success);
  }
}

}  // namespace net
