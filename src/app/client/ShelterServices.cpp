/*
 * Builds a child of the game loop's scope with the shelter's managers, fills them from the meta
 * server's answer and connects them to services of the loop. The constructor registers and
 * connects; Initialize then passes on the data, makes the account context from the managers and
 * hands that shared context out. Item operations go through one processor, which Update moves
 * forward and which purchases use too. The destructor detaches the loop's account manager and
 * purchase services, because they outlive this scope.
 */
#include "app/client/ShelterServices.h"

#include "app/client/ClientGameLoop.h"
#include "app/client/ScreenServices.h"
#include "battle/client/home/ClientMetaQuestManager.h"
#include "battle/client/home/GlobalMapManager.h"
#include "battle/client/home/MailboxManager.h"
#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/client/payments/AdsManager.h"
#include "battle/client/payments/PurchaseManager.h"
#include "battle/client/payments/StoreInAppPurchaseManager.h"
#include "battle/client/services/AnalyticManager.h"
#include "battle/rules/accounts/Wallets.h"
#include "battle/stage/camera/CameraManager.h"
#include "battle/stage/effects/LightingManager.h"
#include "battle/stage/effects/VisualFxManager.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "cheats/CheatingManager.h"
#include "core/data/LoadableRepositoryManager.h"
#include "core/events/EventManager.h"
#include "core/time/Scheduler.h"
#include "core/time/SparseUpdateManager.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/equipment/EquipmentSettingsRepository.h"
#include "items/model/SessionItemsManager.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/account/Account.h"
#include "meta/account/AccountContextFactory.h"
#include "meta/api/IAuthServiceSender.h"
#include "meta/attributes/LobbyAttributeManager.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/lobby/LobbyCraftManager.h"
#include "meta/lobby/LobbyNotificationManager.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/lobby/ShelterModulesManager.h"
#include "meta/lobby/SkillHubManager.h"
#include "meta/notifications/NotificationEvents.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/operations/ItemsOperationContextDataProvider.h"
#include "meta/payments/PaymentServiceConfigurationManager.h"
#include "meta/payments/PaymentServices.h"
#include "meta/shelter/PowerGeneratorManager.h"
#include "meta/state/AccountShop.h"
#include "net/account/AccountManager.h"
#include "net/api/MetaServerItemOperationSender.h"
#include "net/offline/OfflineMetaServer.h"
#include "net/rpc/RpcConnectionId.h"
#include "ui/calendars/UiEventCalendarService.h"
#include "ui/market/MarketManager.h"
#include "ui/screens/UiManager.h"
#include "ui/social/UiLeaderboardManager.h"

namespace app {

namespace {

// The lookups run when the scope calls this function, not at registration. The alert, quest and
// payment services come from BuildScope, the account manager from the loop's scope.
std::unique_ptr<battle::GlobalMapManager> MakeGlobalMapManager(engine::Scope& scope) {
  return std::make_unique<battle::GlobalMapManager>(
      battle::GlobalMapManager::Services{.EventManager = scope.Get<core::EventManager>(),
                                         .GameplayConstants = scope.Get<items::IGameplayConstantsDataRepository>(),
                                         .EquipmentSettings = scope.Get<items::IEquipmentSettingsRepository>(),
                                         .MapSettings = scope.Get<meta::IMapSettingsDataRepository>(),
                                         .ItemsManager = scope.Get<items::IItemsManager>(),
                                         .AccountManager = scope.Get<net::AccountManager>(),
                                         .UiManager = scope.Get<battle::IUiManager>(),
                                         .AlertNotificationManager = scope.Get<meta::IAlertNotificationManager>(),
                                         .MetaServiceSender = scope.Get<meta::IMetaServiceSender>(),
                                         .QuestManager = scope.Get<battle::ClientMetaQuestManager>(),
                                         .PaymentService = scope.Get<meta::IPaymentService>()});
}

// Ties one payment service to each type of price: the template argument is the price, the object
// the service that settles it. A new type of price needs its own line here.
std::unique_ptr<meta::PaymentManager> MakePaymentManager(engine::Scope& scope) {
  auto payments = std::make_unique<meta::PaymentManager>();
  payments->Add<meta::ForFree>(std::make_shared<meta::FreePaymentService>());
  // The wallet behind this interface is the AccountWallet, which gets its account later, in
  // Initialize.
  payments->Add<meta::CurrencyPrice>(std::make_shared<meta::ClientCurrencyPaymentService>(scope.Get<meta::IWallet>()));
  payments->Add<meta::InAppPrice>(
      std::make_shared<battle::InAppPaymentService>(scope.Get<battle::IInAppPurchaseManager>()));
  payments->Add<meta::WatchRewardedAd>(
      std::make_shared<battle::RewardedAdsPaymentService>(scope.Get<battle::IAdsManager>()));
  return payments;
}

}  // namespace

// The scope has to be built first, because the remaining steps take their services from it.
ShelterServices::ShelterServices(ClientGameLoop& owner, ui::UiManager& uiManager,
                                 ui::SharedControllers* sharedControllers)
    : _owner(owner) {
  BuildScope(uiManager, sharedControllers);
  auto& processor = _scope->Get<items::NonAuthoritativeItemsOperationProcessor>();
  processor.SetLocalConnectionId(net::RpcConnectionId::Empty());
  // The processor is made from an operation context that already contains this sender, so the
  // sender can get the processor only afterwards. The callback holds the account manager by
  // reference, which works because the loop's scope lives longer.
  _scope->Get<net::MetaServerItemOperationSender>().InitializeFrom(
      processor, [&accountManager = _scope->Get<net::AccountManager>()] { accountManager.ReceiveLosses(); });
  SetPurchasesProcessor(&processor);
}

// Members are destroyed after this body, so the scope and its processor still exist while the
// loop's services are detached from them. Freeing the scope first would leave those services with
// dangling pointers.
ShelterServices::~ShelterServices() {
  SetPurchasesProcessor(nullptr);
  auto& accountManager = _owner.CurrentScope().Get<net::AccountManager>();
  accountManager.ResetAccountContext();
  accountManager.RemoveEquipment();
  // The account belongs to the loop and stays; null replaces the items manager, which goes away
  // with the scope.
  accountManager.InitializeFrom(_owner.Account(), nullptr);
}

// Sets the processor that adds purchased items to the account.
void ShelterServices::SetPurchasesProcessor(items::IItemsOperationProcessor* processor) const {
  // The constructor passes the processor and the destructor null, both through this list, so a
  // purchase service added here is also detached at the end.
  engine::Scope& services = _owner.CurrentScope();
  services.Get<battle::StoreInAppPurchaseManager>().InitializeFrom(processor);
  services.Get<battle::RewardedAdManager>().InitializeFrom(processor);
  services.Get<battle::FreePurchaseManager>().InitializeFrom(processor);
}

// In Single the first type is the one to make and the rest are its constructor arguments; As adds
// an interface that leads to the same object. Types not registered here, such as
// net::AccountManager, are looked up in the loop's scope, the parent.
void ShelterServices::BuildScope(ui::UiManager& uiManager, ui::SharedControllers* sharedControllers) {
  engine::ScopeBuilder b(&_owner.CurrentScope());
  b.Instance(uiManager).As<battle::IUiManager>();
  core::AddSparseUpdateManager(b);

  // Visual effects and light.
  b.Single<battle::ObjectsPool>();
  b.Single<battle::VisualFxManager, battle::ObjectsPool>().As<battle::IVisualFxManager>().As<core::ISparseTickable>();
  b.Single<battle::LightingManager>().As<battle::ILightingManager>();

  // Items, and operations on them.
  b.Single<items::IdProvider>();
  // Needs a function, because the scope can't supply the plain bool at the end.
  b.Make<items::SessionItemsManager>([](engine::Scope& scope) {
     return std::make_unique<items::SessionItemsManager>(scope.Get<items::IItemTemplatesRepository>(),
                                                         scope.Get<items::IdProvider>(), false);
   }).As<items::IItemsManager>();
  b.Single<meta::ItemsOperationContextDataProvider, core::ILoadableRepositoryManager>();
  b.Single<net::MetaServerItemOperationSender, meta::IMetaServiceSender, meta::IMarketServiceSender>();
  // The data provider is still empty when it goes in here; Initialize fills it once the account
  // context exists.
  b.Make<items::ItemsOperationContext>([](engine::Scope& scope) {
    return std::make_unique<items::ItemsOperationContext>(
        scope.Get<meta::ItemsOperationContextDataProvider>(), scope.Get<items::IItemsManager>(),
        scope.Get<net::MetaServerItemOperationSender>(), scope.Get<core::IEventPublisher>());
  });
  // Known by its class and by its interface, but one object: the constructor sets its connection
  // id through the class, and Update moves it through the interface.
  b.Single<items::NonAuthoritativeItemsOperationProcessor, items::ItemsOperationContext>()
      .As<items::IItemsOperationProcessor>();
  b.Single<cheats::CheatingManager, cheats::ICheatOperationDataRepository, items::IItemsOperationProcessor,
           meta::IAuthServiceSender>();
  b.Single<battle::AccountWallet>().As<meta::IWallet>();
  b.Make<meta::PaymentManager>(MakePaymentManager).As<meta::IPaymentService>();

  b.Single<meta::LobbyNotificationManager, meta::IMetaServiceSender, core::EventManager>()
      .As<meta::IClientNotificationManager>()
      .EntryPoint();
  b.Single<meta::AlertNotificationManager, core::EventManager, meta::IClientNotificationManager>()
      .As<meta::IAlertNotificationManager>()
      .EntryPoint();
  b.Single<battle::MailboxManager, meta::IMetaServiceSender, core::EventManager, net::AccountManager>().EntryPoint();
  // Needs a function, because FollowingGuidelineRequired comes from the localization asset and not
  // from the scope.
  b.Make<battle::ClientMetaQuestManager>([](engine::Scope& scope) {
     return std::make_unique<battle::ClientMetaQuestManager>(battle::ClientMetaQuestManager::Services{
         .QuestDataRepository = scope.Get<meta::IQuestDataRepository>(),
         .EventManager = scope.Get<core::EventManager>(),
         .AlertNotificationManager = scope.Get<meta::IAlertNotificationManager>(),
         .UiManager = scope.Get<battle::IUiManager>(),
         .FollowingGuidelineRequired = battle::LocalizationConstantsAsset::Instance()->FollowingGuidelineRequired,
         .MetaServiceSender = scope.Get<meta::IMetaServiceSender>(),
         .AuthServiceSender = scope.Get<meta::IAuthServiceSender>(),
         .ItemsManager = scope.Get<items::IItemsManager>(),
         .ItemsOperationProcessor = scope.Get<items::IItemsOperationProcessor>(),
         .AccountManager = scope.Get<net::AccountManager>(),
         .AnalyticManager = scope.Get<battle::AnalyticManager>(),
         .PaymentService = scope.Get<meta::IPaymentService>()});
   }).EntryPoint();

  b.Make<battle::GlobalMapManager>(MakeGlobalMapManager).EntryPoint();

  // Modules, power and crafting.
  b.Make<meta::ShelterModulesManager>([](engine::Scope& scope) {
     // The modules need the quest manager here, and it needs the modules too. The circle is cut by
     // making the quest manager without them and passing them to it in Initialize.
     return std::make_unique<meta::ShelterModulesManager>(meta::ShelterModulesManager::Services{
         .MetaServiceSender = scope.Get<meta::IMetaServiceSender>(),
         .ShelterModuleFoundationDataRepository = scope.Get<meta::IShelterModuleFoundationDataRepository>(),
         .ShelterBlockDataRepository = scope.Get<meta::IShelterBlockDataRepository>(),
         .ItemsManager = scope.Get<items::IItemsManager>(),
         .ItemsOperationProcessor = scope.Get<items::NonAuthoritativeItemsOperationProcessor>(),
         .EventManager = scope.Get<core::EventManager>(),
         .QuestChecker = scope.Get<battle::ClientMetaQuestManager>()});
   }).EntryPoint();
  b.Single<meta::PowerGeneratorManager, items::IItemsOperationProcessor, core::EventManager>()
      .As<meta::IPowerGenerator>();
  b.Single<meta::PaymentServiceConfigurationManager>();
  b.Single<meta::LobbyCraftManager, meta::ICraftRecipeDataRepository, core::EventManager, meta::IPowerGenerator,
           items::IItemsOperationProcessor, meta::PaymentServiceConfigurationManager>()
      .As<meta::ICraftInfoProvider>();

  // Shops, prices, attributes and skills.
  b.Single<meta::LobbyShopManager, meta::IMetaServiceSender, meta::INpcBioDataRepository,
           meta::IAlertNotificationManager, core::EventManager>()
      .EntryPoint();
  // ShopSettings is a part of the gameplay constants, not a type of the scope, so a function picks
  // it out.
  b.Make<meta::LobbyPriceManager>([](engine::Scope& scope) {
     return std::make_unique<meta::LobbyPriceManager>(
         scope.Get<meta::LobbyShopManager>(), scope.Get<items::IItemsManager>(), scope.Get<core::EventManager>(),
         scope.Get<items::IGameplayConstantsDataRepository>().GetData().ShopSettings);
   })
      .As<meta::IPriceManager>()
      .EntryPoint();
  b.Single<meta::ChangedSlotContainersPriceUpdater, core::EventManager, items::IItemsManager, meta::IPriceManager>()
      .EntryPoint();

  b.Make<meta::LobbyAttributeManager>([](engine::Scope& scope) {
    return std::make_unique<meta::LobbyAttributeManager>(
        scope.Get<items::IAttributeDataRepository>(),
        meta::AttributeModificationsUtils::Repositories{scope.Get<items::IAttributeModificationsDataRepository>(),
                                                        scope.Get<meta::ISkillDataRepository>(),
                                                        scope.Get<items::IGameplayConstantsDataRepository>()},
        scope.Get<core::EventManager>());
  });
  b.Single<meta::SkillHubManager, meta::IMetaServiceSender, meta::IAlertNotificationManager, core::EventManager,
           meta::ISkillDataRepository, items::IAttributeDataRepository>();
  b.Single<ui::UiEventCalendarService, battle::ClientMetaQuestManager, meta::IQuestDataRepository,
           meta::IEventCalendarTemplateRepository, net::AccountManager, items::IItemsOperationProcessor,
           battle::IInAppPurchaseManager, items::IItemTemplatesRepository, core::Scheduler>();
  // Without shared controllers the camera manager, the leaderboards and the market aren't
  // registered. Code that runs in both cases has to use TryGet for them, as Initialize does for
  // the market.
  if (sharedControllers) {
    AddScreenServices(b, *sharedControllers, ui::SharedControllers::RegistrationMode::ItemOperationsAvailable);
    b.Single<battle::CameraManager>().As<battle::ICameraManager>().As<core::ISparseTickable>();
    b.Single<ui::UiLeaderboardManager, items::IItemsOperationProcessor, items::IItemTemplatesRepository,
             items::IEquipmentSettingsRepository, core::EventManager>();
    ui::MarketBuilderExtensions::RegisterMarket(b);
  }
  _scope = b.Build();
}

// Works in stages that build on each other: the account and the modules, the managers that use
// them, the account context made from these, and the handing out of that context. False comes only
// from the first stage, before a context exists.
bool ShelterServices::Initialize(const meta::GetAllDataForShelterApi::Result& data) {
  meta::Account& account = _owner.Account();
  auto& itemsManager = _scope->Get<items::IItemsManager>();
  auto& accountManager = _scope->Get<net::AccountManager>();
  auto& processor = _scope->Get<items::NonAuthoritativeItemsOperationProcessor>();
  accountManager.InitializeFrom(account, &itemsManager, &processor);
  // The wipe flag is read only after the account was initialized, as || stops at a failure. A
  // requested wipe ends the method even then.
  if (!accountManager.InitializeAccount(data) || accountManager.PartialWipeRequested()) return false;
  auto& modules = _scope->Get<meta::ShelterModulesManager>();
  // Kept as a member, because CreateAccountContext dereferences it; the check below makes sure
  // that it isn't null there.
  _shelter = modules.InitializeFrom(account, data.ShelterDto);
  if (!_shelter) return false;

  _scope->Get<battle::AccountWallet>().InitializeFrom(account);
  _scope->Get<meta::SkillHubManager>().InitializeFrom(account);
  _scope->Get<meta::LobbyShopManager>().InitializeFrom(itemsManager, data.Shops, &processor);
  auto& mailbox = _scope->Get<battle::MailboxManager>();
  // If the answer has no mailbox, a default one is used, since quests and the context need one.
  mailbox.Initialize(data.MailboxDto.value_or(items::MailboxDto()));
  auto& quests = _scope->Get<battle::ClientMetaQuestManager>();
  // Has to follow the modules and the mailbox, because it takes both.
  quests.InitializeFrom(account, modules, mailbox, data.AccountQuests);
  auto& attributes = _scope->Get<meta::LobbyAttributeManager>();
  // Passing a function lets the attributes fetch the manager's present quests at each call. The
  // capture refers to the manager in the scope, so it stays valid after this method returns.
  attributes.InitializeFrom(
      account, modules.GetAttributeModificationSource(),
      [&quests]() -> const meta::AccountQuests& { return quests.GetAccountQuests(); }, itemsManager);

  // Has to wait until here, because it reads the attribute host, the mailbox and the quests from
  // managers that were initialized above.
  CreateAccountContext();
  quests.SubscribeToEvents(*_accountContext);
  _scope->Get<meta::PowerGeneratorManager>().InitializeFrom(_accountContext);
  modules.SetAccountContext(_accountContext);
  accountManager.SetAccountContext(_accountContext);
  _scope->Get<battle::GlobalMapManager>().SetAccountContext(_accountContext);
  // From here on the operation context made in BuildScope can reach the account and its
  // attributes.
  _scope->Get<meta::ItemsOperationContextDataProvider>().InitializeFrom(*_accountContext,
                                                                        &attributes.GetAttributesDataProvider());
  _scope->Get<meta::LobbyCraftManager>().InitializeFrom(_accountContext, data.BenchesInProgress);
  if (auto* marketManager = _scope->TryGet<ui::MarketManager>()) marketManager->InitializeFrom(_accountContext);
  _scope->Get<meta::LobbyNotificationManager>().Initialize(data.Notifications);
  _scope->Get<meta::PaymentServiceConfigurationManager>().InitializeFrom(_accountContext,
                                                                         data.PaymentServiceConfigurations);
  // The session's own manager only has what the shelter's server sends: LobbyNotificationManager has the account's.
  _scope->Get<core::EventManager>().Publish(meta::InitialSessionNotificationsEventArgs({}));
  return true;
}

void ShelterServices::CreateAccountContext() {
  // The unlock checker below captures this reference and asks the modules anew at each call. It
  // therefore depends on the scope being alive. The logger it is given isn't used.
  const auto& modules = _scope->Get<meta::ShelterModulesManager>();
  _accountContext = _scope->Get<meta::IAccountContextFactory>().Create(
      {.Account = _owner.Account(),
       .AttributeHost = _scope->Get<meta::LobbyAttributeManager>().GetAttributeHost(),
       .Shelter = *_shelter,
       .AutoRepairData = _autoRepairData,
       .ItemsManager = _scope->Get<items::IItemsManager>(),
       .EventPublisher = _scope->Get<core::EventManager>(),
       .Mailbox = _scope->Get<battle::MailboxManager>().GetMailbox(),
       .Notifications = _scope->Get<meta::LobbyNotificationManager>().Notifications(),
       .Quests = _scope->Get<battle::ClientMetaQuestManager>().GetAccountQuests(),
       .Shops = _shops,
       .Pricelists = _pricelists,
       .Missions = _missions,
       .UnlockRequirementChecker = [&modules](const engine::Logger*) { return modules.GetUnlockRequirementChecker(); }},
      net::OfflineMetaServer::GetContextOptions(false));
  // Read once per context, so a change of the local offset during a visit isn't noticed.
  _accountContext->LastLoginLocalDateTimeDelta = engine::LocalOffset();
}

// Takes the step from its own stopwatch, in seconds: two calls 20 ms apart pass about 0.02 to the
// processor.
void ShelterServices::Update() {
  _scope->Get<items::IItemsOperationProcessor>().Update(static_cast<float>(_sinceUpdate.Seconds()));
  _sinceUpdate.Restart();
}

}  // namespace app
