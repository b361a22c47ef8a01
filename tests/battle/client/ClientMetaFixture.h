/*
 * Connects a client-side quest manager with a meta side in the same process, so that a test can
 * drive both and compare them. The account that the fixture inherits belongs to the client, and
 * served is its twin on the meta side. Item operations go through MetaSide, which answers within
 * the call, while service requests wait in the scripted sender until the test answers them. Their
 * results show once Step has run some frames and events. The members use one another, so their
 * order of declaration is part of the setup.
 */
#pragma once

#include <gtest/gtest.h>

#include "QuietAnalytics.h"
#include "battle/client/Register.h"
#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/services/IUiManager.h"
#include "core/events/EventManager.h"
#include "engine/testing/LogCapture.h"
#include "engine/testing/TestFrames.h"
#include "items/components/StackableComponent.h"
#include "items/operations/processing/IItemsOperationProcessor.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/notifications/IClientNotificationManager.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/payments/PaymentServices.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestManagerUtils.h"
#include "meta/quests/messages/QuestNotification.h"
#include "metatest/TestAccountContext.h"
#include "net/account/AccountManager.h"
#include "tests/items/operations/IdleProcessor.h"
#include "tests/net/ScriptedSender.h"

namespace battle {

// Carries out each operation at once on the meta side and on the client, except operations that the test answers.
struct MetaSide final : items::IdleProcessor {
  explicit MetaSide(std::shared_ptr<items::ItemsOperationContext> context) : context(std::move(context)) {}

  // The callback runs before this returns. The operation changes the meta side first and the
  // client after that; a refusal skips the client's part, and the callback then gets false
  // together with the refusing response.
  bool Execute(const items::ItemOperationPtr& operation, ResultCallback resultCallback,
               const core::ConnectionIdPtr&) override {
    operations.push_back(operation);
    if (std::exchange(dropsNext, false)) return true;
    // A prepared answer serves one operation and replaces the work on the meta side, whose account
    // then stays as it was.
    const items::ItemOperationPtr response =
        answer ? std::exchange(answer, nullptr) : operation->ExecuteAuthoritative(*context, nullptr);
    const bool isDone = !items::IsRefusal(response.get()) && response->ExecuteLocally(*clientContext, nullptr);
    if (resultCallback) resultCallback({isDone, response});
    return true;
  }
  bool CanExecute(items::AbstractItemOperation&, const core::ConnectionIdPtr&) override { return true; }

  std::shared_ptr<items::ItemsOperationContext> context;
  // Empty until the fixture's constructor sets it, because the client's context is built after
  // this object. Any operation that isn't refused needs it.
  std::shared_ptr<items::ItemsOperationContext> clientContext;
  items::ItemOperationPtr answer;
  bool dropsNext = false;  // leaves the next operation without an answer, as happens behind a refused operation
  std::vector<items::ItemOperationPtr> operations;
};

struct Cashier final : meta::IPaymentService {
  // Answers within the call, with the same error that CanPay reports; None stands for a successful
  // payment.
  void Pay(const core::UniqueId& id, const meta::IPrice&, std::function<void(meta::PaymentResult)> callback) override {
    callback({.Id = id, .Error = error});
  }
  items::ErrorCodes CanPay(const meta::IPrice&) override { return error; }
  items::ErrorCodes error = items::ErrorCodes::None;
};

struct Screen final : IUiManager {
  // Keeps the confirm action instead of running it, so the test decides when the player clicks. A
  // new box replaces the action of the one before.
  void ShowMessageBox(const MessageBoxConfiguration&, std::function<void()> confirm, bool,
                      std::function<void()>) override {
    ++boxes;
    lastConfirm = std::move(confirm);
  }
  int boxes = 0;
  std::function<void()> lastConfirm;
};

struct NoNotifications final : meta::IClientNotificationManager {
  const meta::AccountNotifications* GetNotifications() const override { return nullptr; }
  void MarkNotificationsAsRead(std::span<const core::UniqueId>) override {}
};

// Plays both checkers that the quest manager asks for, which is why the fixture passes it twice to
// InitializeFrom.
struct Shelter final : items::IShelterModuleChecker, meta::IMailboxChecker {
  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule&) const override { return false; }
  bool IsShelterModuleBuilt(const items::BuiltLeveledShelterModule&, items::ShelterModuleStatus) const override {
    return false;
  }
  bool IsRewardTakenOrRemoved(const core::UniqueId&) const override { return false; }
};

// The client of an account that the meta side has, too: see the test account's quests.
class ClientMetaQuestTest : public testing::Test, public meta::TestAccount {
 protected:
  // Both accounts start alike, and the manager starts with the quests that the meta side has just
  // refreshed. The contexts are handed over here because metaSide and accountManager are built
  // before the client's context exists. The last Step delivers what the setup has left in the
  // queue.
  ClientMetaQuestTest() {
    for (meta::TestAccount* side : std::initializer_list<meta::TestAccount*>{this, &served})
      side->Account.InitializeFrom({.Level = 2, .NextLevelExperienceGoal = 100}, {}, side->ItemsProvider, nullptr);
    metaSide.clientContext = meta::ItemsOperationContextFactory::Create(*context, meta::TestDesignData::Get());
    accountManager.SetAccountContext(context);
    manager.InitializeFrom(Account, shelter, shelter, meta::QuestManagerUtils::GetAccountQuestsAndRefresh(*server));
    manager.SubscribeToEvents(*context);
    events.Subscribe<meta::QuestProgressChangedEventArgs>([this](const auto& e) { states.push_back(e.State); }, this);
    Step();
  }

  // Alternates frames and events, because a finished task can publish an event whose handler
  // starts another task. One call takes 4 * 0.01 = 0.04 seconds of frame time, which tests with
  // deadlines must leave room for.
  void Step() {
    for (int i = 0; i < 4; ++i) {
      frames.Step(0.01);
      events.ProcessEvents(0);
    }
  }
  static core::UniqueId Data(size_t index) { return meta::TestDesignData::Get().Quests.GetAllData()[index]->Id; }
  // Creates the item under one id on both sides, so that an operation naming the id finds it in
  // either account. The quantity matters only for stackable items.
  core::UniqueId Put(meta::TestTemplate itemTemplate, int32_t quantity = 1) {
    const core::UniqueId id = core::UniqueId::New();
    for (meta::TestAccount* side : std::initializer_list<meta::TestAccount*>{this, &served}) {
      const items::ItemPtr item = side->Items.Create(id, IdOf(itemTemplate));
      if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->Quantity = quantity;
      EXPECT_TRUE(side->StashItem->Container()->AddItem(*item));
    }
    return id;
  }
  // Accepts the quest on both sides. Returns its id on the meta side.
  core::UniqueId Accept(const core::UniqueId& dataId, bool readyToGiveReward = false) {
    // The client asks first, so that its request is waiting when the answer is given below.
    const auto accepting = manager.AcceptQuest(dataId);
    meta::AcceptQuestResponse response;
    response.AcceptedQuestDto = meta::QuestManagerUtils::AcceptQuest(dataId, *server)->AcceptedQuest;
    if (readyToGiveReward) response.AcceptedQuestDto->Stages[0].Objectives[0].Progress = 5;
    response.ReadyToGiveReward = readyToGiveReward;
    sender.Answer<meta::AcceptQuestRequest>(response);
    Step();
    EXPECT_TRUE(accepting.IsFinished());
    return response.AcceptedQuestDto->Id;
  }
  bool HasAlert() const { return alerts.HasAlert<meta::QuestNotification>(meta::QuestNotificationType::CanGiveItem); }

  engine::TestFrames frames;
  engine::LogCapture log;
  core::EventManager events;
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  NoNotifications notifications;
  meta::AlertNotificationManager alerts{events, notifications};
  Screen screen;
  Shelter shelter;
  Cashier cashier;
  const MessageBoxConfiguration followGuideline;
  net::AccountManager accountManager{meta::TestDesignData::Get().Equipments, sender, auth, events, [] {}};
  QuietAnalytics analytics{accountManager};
  meta::TestAccount served;  // the same account on the meta side
  std::shared_ptr<meta::AccountContext> server = served.MakeContext();
  MetaSide metaSide{meta::ItemsOperationContextFactory::Create(*server, meta::TestDesignData::Get())};
  // Has to stand between the members above, which it uses, and context below, which is built from
  // the manager's quests.
  ClientMetaQuestManager manager{{.QuestDataRepository = meta::TestDesignData::Get().Quests,
                                  .EventManager = events,
                                  .AlertNotificationManager = alerts,
                                  .UiManager = screen,
                                  .FollowingGuidelineRequired = followGuideline,
                                  .MetaServiceSender = sender,
                                  .AuthServiceSender = auth,
                                  .ItemsManager = Items,
                                  .ItemsOperationProcessor = metaSide,
                                  .AccountManager = accountManager,
                                  .AnalyticManager = analytics.Manager,
                                  .PaymentService = cashier}};
  // The client's account, with the quests that the manager keeps.
  std::shared_ptr<meta::AccountContext> context = std::make_shared<meta::AccountContext>(
      meta::AccountContext::Parts{Account, Attributes, *ShelterItem, AutoRepairData, Items, Events, Mailbox,
                                  Notifications, manager.GetAccountQuests(), Shops, Pricelists, Missions, nullptr},
      server->GetRepositories(), server->ExperienceCalculator(), meta::AccountContext::Options());
  // Quest states in the order in which their events arrive. Tests compare the whole list, so an
  // extra event fails them, too.
  std::vector<meta::QuestState> states;
};

}  // namespace battle
