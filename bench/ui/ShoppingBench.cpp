#include <benchmark/benchmark.h>

#include "../../tests/net/ScriptedSender.h"
#include "../../tests/ui/NoNotifications.h"
#include "../../tests/ui/items/TestStore.h"
#include "battle/client/home/MailboxManager.h"
#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/client/settings/GraphicsQuality.h"
#include "battle/raid/Register.h"
#include "battle/rules/accounts/Wallets.h"
#include "battle/rules/input/InputManager.h"
#include "battle/rules/world/InteractionData.h"
#include "battle/stage/scene/ObjectsPool.h"
#include "battle/stage/sound/ServerSoundSystem.h"
#include "core/config/ConfigVarManager.h"
#include "core/events/EventManager.h"
#include "core/prefs/GamePreferences.h"
#include "core/wire/IOperationSender.h"
#include "engine/base/Clock.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/scope/ScopeBuilder.h"
#include "engine/types/TypeRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Register.h"
#include "items/events/ItemEvents.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/api/ShopApi.h"
#include "meta/notifications/AlertNotificationManager.h"
#include "meta/operations/ItemsOperationContextDataProvider.h"
#include "meta/purchases/PurchaseChainFilter.h"
#include "meta/shops/LobbyShopManager.h"
#include "meta/shops/PriceManagers.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "metatest/TestAccountContext.h"
#include "net/account/AccountManager.h"
#include "ui/Register.h"
#include "ui/controllers/WidgetPooledFactory.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/guidance/QuestGuidelineProcessors.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/UiElements.h"
#include "ui/screens/UiManager.h"
#include "ui/shops/ShoppingController.h"

namespace ui {

namespace {

struct NoIcons final : battle::IPhotoStudio {
  void SetItemIcon(const items::Item*, battle::IIconListener&, bool) override {}
  void CancelRequestForItemView(battle::IIconListener&) override {}
};
struct NoPrices final : meta::IPriceManager {
  bool ConfigureSellPrices(const items::IItemsContainer&) override { return false; }
  bool ConfigurePrices(const items::Equipment&) override { return false; }
  bool ConfigureSellPrice(items::Item&) override { return false; }
};
// A player with so many things to sell, in front of a merchant.
class Trade {
 public:
  explicit Trade(int things) {
    _people.InitializeFrom(
        core::JsonAbstractionSerializer(_design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    _people.Load(R"([{"Id": "00000000-0000-0000-000a-000000000001"}])");
    _interactions.InitializeFrom(
        core::JsonAbstractionSerializer(_design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    _interactions.Load(R"([{"Id": 1}])");
    _wallet.InitializeFrom(_account.Account);
    _shops.InitializeFrom(_account.Items, meta::ShoppingManagerUtils::GetShops(*_accountContext, {}));
    _warehouse->Container()->SetInspected(true);
    for (int i = 0; i < things; ++i) _warehouse->Container()->AddItem(*_account.Items.Create(meta::IdOf(meta::Ration)));
    MakeServices();
    _screen = &Make<ShoppingController>("UI/Screens/ShoppingView");
    InjectScreen(*_services, _uiManager.Object());
    _screen->InitializeFrom({.DataProvider = _dataProvider,
                             .AccountContext = *_accountContext,
                             .Equipment = _account.Loadout,
                             .Inventory = *_warehouse->Container(),
                             .ItemsCache = _itemsCache});
  }
  ~Trade() { _screen->Shutdown(); }

  void Open() {
    _screen->SetVisible(true);
    if (_sender.Count() > 0) {
      meta::GetShopDetailsResponse response;
      response.Pricelist = *meta::ShoppingManagerUtils::GetShopDetails(_shops.GetFirstShopId(), *_accountContext);
      _sender.Answer<meta::GetShopDetailsRequest>(response);
    }
    Frame(0);
  }
  void Close() { _screen->SetVisible(false); }
  void Frame(int changedItems) {
    for (int i = 0; i < changedItems; ++i) {
      items::ItemChangedEventArgs changed;
      changed.ItemId = _warehouse->Container()->GetItemAtIndex(i)->Id();
      _events.Publish(changed);
    }
    _events.Update();
    _app.Step();
  }

 private:
  template <class T>
  T& Make(std::string_view address) {
    return *engine::Instantiate(_app.LoadTemplate(address), &_uiManager.BaseCanvas().Object())->template FindBelow<T>();
  }
  void MakeServices() {
    engine::ScopeBuilder b;
    b.Instance(_events).As<core::IEventPublisher>();
    b.Instance(_preferences);
    b.Instance(_graphics);
    b.Single<battle::ObjectsPool>();
    b.Make<battle::InputManager>(
        [](engine::Scope&) { return std::make_unique<battle::InputManager>([] { return false; }); });
    b.Instance(_uiManager).As<battle::IUiManager>();
    b.Instance(_photoStudio).As<battle::IPhotoStudio>();
    b.Instance(_account.Items).As<items::IItemsManager>();
    b.Instance(_context);
    b.Instance(_processor).As<items::IItemsOperationProcessor>();
    b.Make<WidgetPooledFactory>([](engine::Scope& s) { return std::make_unique<WidgetPooledFactory>(s); });
    b.Make<ItemHighlightingManager>([](engine::Scope&) {
       return std::make_unique<ItemHighlightingManager>();
     }).As<IItemHighlightingManager>();
    b.Instance(_alerts).As<meta::IAlertNotificationManager>();
    b.Single<UiElementsManager, core::EventManager, UiManager>();
    b.Single<QuestGuidelineProcessorFactory, core::EventManager, meta::IAlertNotificationManager>();
    b.Single<QuestGuidelineManager, core::EventManager, UiElementsManager, items::ItemsOperationContext,
             meta::IAlertNotificationManager, QuestGuidelineProcessorFactory>();
    b.Single<ItemsInteractionManager, battle::IUiManager, items::ItemsOperationContext, items::IItemsOperationProcessor,
             QuestGuidelineManager>()
        .As<IItemsInteractionManager>();
    b.Single<ItemActionListManager, items::ItemsOperationContext>();
    b.Instance(_design.Attributes).As<items::IAttributeDataRepository>();
    b.Instance(_design.Constants).As<items::IGameplayConstantsDataRepository>();
    b.Instance(_prices).As<meta::IPriceManager>();
    b.Instance(_interactions).As<battle::IInteractionDataRepository>();
    b.Instance(_wallet).As<meta::IWallet>();
    b.Instance(_uiItems).As<IUiItemsManager>();
    b.Instance(_shops);
    b.Instance(_store).As<battle::IInAppPurchaseManager>();
    b.Instance(_purchaseChains);
    b.Instance(_mailbox);
    b.Instance(_design.Templates).As<items::IItemTemplatesRepository>();
    b.Instance(_design.ItemPresets).As<items::IItemPresetDataRepository>();
    const engine::SceneObject& dragAndDrop = Make<DraggableItemController>("UI/Items/DragAndDrop").Object();
    b.Instance(*dragAndDrop.Parent()->FindBelow<DraggableItemController>());
    b.Instance(*dragAndDrop.Parent()->FindBelow<DropItemViewAnimation>());
    b.Instance(Make<ItemMessageBoxController>("UI/Items/ItemMessageBox"));
    b.Instance(Make<SplitItemController>("UI/Items/SplitItem"));
    b.Instance(Make<ItemActionListController>("UI/Items/ItemActionList"));
    _services = b.Build();
  }

  struct Program {
    Program() {
      engine::RegisterUiTypes(engine::TypeRegistry::Shared());
      battle::RegisterTypes(engine::TypeRegistry::Shared());
      RegisterTypes(engine::TypeRegistry::Shared());
      battle::InputManager::RegisterConfigVars(ConfigVars);
      RegisterConfigVars(ConfigVars);
      ConfigVars.ResetAllToDefault();
      battle::SoundSystem::Initialize(std::make_unique<battle::ServerSoundSystem>());
    }
    ~Program() { battle::SoundSystem::Shutdown(); }
    core::ConfigVarManager ConfigVars;
  } _program;  // comes before all screens, and outlives them
  core::EventManager _events;
  engine::HeadlessApp _app;
  core::GamePreferences _preferences;
  battle::GraphicsQuality _graphics{_preferences.GraphicsQualitySettings};
  meta::TestDesignData& _design = meta::TestDesignData::Get();
  meta::TestAccount _account;
  std::shared_ptr<meta::AccountContext> _accountContext = _account.MakeContext();
  items::ItemPtr _warehouse = _account.Items.Create(meta::IdOf(meta::Warehouse));
  core::NullOperationSender _nobody;
  meta::ItemsOperationContextDataProvider _dataProvider{*_accountContext, _design};
  items::ItemsOperationContext _context{_dataProvider, _account.Items, _nobody, _events};
  items::NonAuthoritativeItemsOperationProcessor _processor{_context};
  UiManager& _uiManager = *engine::Instantiate(_app.LoadTemplate("UI/UIBaseSystems"))->FindBelow<UiManager>();
  NoIcons _photoStudio;
  NoPrices _prices;
  NoNotifications _notifications;
  meta::AlertNotificationManager _alerts{_events, _notifications};
  battle::InteractionDataRepository _interactions;
  battle::AccountWallet _wallet;
  UiItemsManager _uiItems{_design.Templates, _design.ItemPresets};
  net::ScriptedSender<meta::IMetaServiceSender> _sender;
  meta::NpcBioDataRepository _people;
  meta::LobbyShopManager _shops{_sender, _people, _alerts, _events};
  TestStore _store;
  meta::PurchaseChainFilterService _purchaseChains{_design.Templates};
  net::ScriptedAuthSender _auth;
  net::AccountManager _accountManager{_design.Equipments, _sender, _auth, _events, [] {}};
  battle::MailboxManager _mailbox{_sender, _events, _accountManager};
  ItemsProviderCache _itemsCache{_account.ItemsProvider, false, _account.Items};
  std::unique_ptr<engine::Scope> _services;
  ShoppingController* _screen = nullptr;
};

}  // namespace

// With 1000 things it may take 11 times as long as with 100.
static void OpenMerchant(benchmark::State& state) {
  Trade trade(static_cast<int>(state.range(0)));
  for (auto _ : state) {
    trade.Open();
    trade.Close();
  }
}
BENCHMARK(OpenMerchant)->Arg(100)->Arg(1000)->Unit(benchmark::kMicrosecond);

// A frame in which 50 things change may take twice as long as one with a single change.
static void ChangesBesideAMerchant(benchmark::State& state) {
  Trade trade(1000);
  trade.Open();
  for (auto _ : state) trade.Frame(static_cast<int>(state.range(0)));
}
BENCHMARK(ChangesBesideAMerchant)->Arg(1)->Arg(50)->Unit(benchmark::kMicrosecond);

}  // namespace ui
