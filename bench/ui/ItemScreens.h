/*
 * Sets up, without a display, what item screens need in order to run: a test account, a headless
 * app with the base UI, scripted senders in place of a server, and a scope of services. Types and
 * config variables are registered first, then the members are built in the order of their
 * declaration, then the constructor fills the repositories and the container, and at last the
 * scope is built from all of them. Benchmarks make their screens with Make and inject them from
 * `services` or from a scope nested in it.
 */
#pragma once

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
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/lobby/LobbyShopManager.h"
#include "meta/operations/ItemsOperationContextDataProvider.h"
#include "meta/purchases/PurchaseChainFilter.h"
#include "meta/shops/PriceManagers.h"
#include "meta/shops/ShoppingManagerUtils.h"
#include "metatest/TestAccountContext.h"
#include "net/account/AccountManager.h"
#include "tests/net/ScriptedSender.h"
#include "tests/ui/NoNotifications.h"
#include "tests/ui/items/TestStore.h"
#include "ui/Register.h"
#include "ui/framework/data/WidgetPooledFactory.h"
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

namespace ui {

// Takes requests for icons and never answers them, so no icon is rendered and the listeners hear
// nothing.
struct NoIcons final : battle::IPhotoStudio {
  void SetItemIcon(const items::Item*, battle::IIconListener&, bool) override {}
  void CancelRequestForItemView(battle::IIconListener&) override {}
};
// Returns false for each request and changes no price on the items.
struct NoPrices final : meta::IPriceManager {
  bool ConfigureSellPrices(const items::IItemsContainer&) override { return false; }
  bool ConfigurePrices(const items::Equipment&) override { return false; }
  bool ConfigureSellPrice(items::Item&) override { return false; }
};

// The services that screens with items need, and a container with this number of things.
class ItemScreens {
 public:
  // The members are complete when this body starts. It only loads data into them, and MakeServices
  // comes last because it registers them and makes screens on the canvas.
  explicit ItemScreens(int things) {
    people.InitializeFrom(
        core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    // A single entry each is all that these two repositories get.
    people.Load(R"([{"Id": "00000000-0000-0000-000a-000000000001"}])");
    interactions.InitializeFrom(
        core::JsonAbstractionSerializer(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
    interactions.Load(R"([{"Id": 1}])");
    wallet.InitializeFrom(account.Account);
    // The shops are derived from the account's context, so they follow the account that the wallet
    // also reads.
    shops.InitializeFrom(account.Items, meta::ShoppingManagerUtils::GetShops(*accountContext, {}));
    warehouse->Container()->SetInspected(true);
    // The things are separate items made from one template, and each is added without a position.
    for (int i = 0; i < things; ++i) warehouse->Container()->AddItem(*account.Items.Create(meta::IdOf(meta::Ration)));
    MakeServices();
  }

  // Makes a template on the base canvas.
  template <class T>
  T& Make(std::string_view address) {
    // The result is dereferenced at once, so the template must exist and FindBelow must find a T
    // in what is made of it. The new object belongs to the scene, and the reference is good only
    // as long as the object is there.
    return *engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object())->template FindBelow<T>();
  }
  // Holds the setup that isn't tied to one screen: types go into the shared registry, and config
  // variables are registered before they get their defaults.
  struct Program {
    Program() {
      engine::RegisterUiTypes(engine::TypeRegistry::Shared());
      battle::RegisterTypes(engine::TypeRegistry::Shared());
      RegisterTypes(engine::TypeRegistry::Shared());
      battle::InputManager::RegisterConfigVars(ConfigVars);
      RegisterConfigVars(ConfigVars);
      // Resetting comes after both registrations, so the variables of input and of the UI start
      // from their defaults. A benchmark that needs another value sets it after this.
      ConfigVars.ResetAllToDefault();
      battle::SoundSystem::Initialize(std::make_unique<battle::ServerSoundSystem>());
    }
    // The sound system is static, so it is shut down by hand; as `program` is destroyed last, the
    // other members can still use it while they go.
    ~Program() { battle::SoundSystem::Shutdown(); }
    core::ConfigVarManager ConfigVars;
  } program;  // comes before all screens, and outlives them
  core::EventManager events;
  engine::HeadlessApp app;
  core::GamePreferences preferences;
  battle::GraphicsQuality graphics{preferences.GraphicsQualitySettings};
  core::LayoutPresetRepository layoutPresets;  // empty
  meta::TestDesignData& design = meta::TestDesignData::Get();
  meta::TestAccount account;
  // Much of what follows holds references to members above it. The chain runs from `account` to
  // `accountContext`, `dataProvider`, `context` and `processor`, so moving one of them up would
  // hand out a reference to an object that isn't built yet.
  std::shared_ptr<meta::AccountContext> accountContext = account.MakeContext();
  items::ItemPtr warehouse = account.Items.Create(meta::IdOf(meta::Warehouse));
  // Operations run in `context` are given this sender, so none of them leaves the process.
  core::NullOperationSender nobody;
  meta::ItemsOperationContextDataProvider dataProvider{*accountContext, design};
  items::ItemsOperationContext context{dataProvider, account.Items, nobody, events};
  items::NonAuthoritativeItemsOperationProcessor processor{context};
  // The base UI is made from its template here, which needs both `app` and the types that
  // `program` has registered. Screens are later hung below its base canvas.
  UiManager& uiManager = *engine::Instantiate(app.LoadTemplate("UI/UIBaseSystems"))->FindBelow<UiManager>();
  NoIcons photoStudio;
  NoPrices prices;
  NoNotifications notifications;
  meta::AlertNotificationManager alerts{events, notifications};
  battle::InteractionDataRepository interactions;
  battle::AccountWallet wallet;
  UiItemsManager uiItems{design.Templates, design.ItemPresets};
  // Shared by the shops, the account manager and the mailbox, so a script set here is seen by all
  // three.
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  meta::NpcBioDataRepository people;
  meta::LobbyShopManager shops{sender, people, alerts, events};
  TestStore store;
  meta::PurchaseChainFilterService purchaseChains{design.Templates};
  net::ScriptedAuthSender auth;
  net::AccountManager accountManager{design.Equipments, sender, auth, events, [] {}};
  battle::MailboxManager mailbox{sender, events, accountManager};
  ItemsProviderCache itemsCache{account.ItemsProvider, false, account.Items};
  // Declared last and so destroyed first: the scope refers to the members above and must go before
  // them.
  std::unique_ptr<engine::Scope> services;

 private:
  // Registers the members by reference and names the services that the scope makes itself. The
  // scope doesn't own the former, so they have to outlive it.
  void MakeServices() {
    engine::ScopeBuilder b;
    b.Instance(events).As<core::IEventPublisher>();
    b.Instance(preferences);
    b.Instance(graphics);
    b.Instance(layoutPresets).As<core::ILayoutPresetRepository>();
    b.Single<battle::ObjectsPool>();
    // The manager gets a condition that is always false.
    b.Make<battle::InputManager>(
        [](engine::Scope&) { return std::make_unique<battle::InputManager>([] { return false; }); });
    // An instance can be asked for by its own type as well as by its interface: UiElementsManager
    // below needs UiManager, and ItemsInteractionManager needs IUiManager. Both get this one
    // object.
    b.Instance(uiManager).As<battle::IUiManager>();
    b.Instance(photoStudio).As<battle::IPhotoStudio>();
    b.Instance(account.Items).As<items::IItemsManager>();
    b.Instance(context);
    b.Instance(processor).As<items::IItemsOperationProcessor>();
    // The factory gets the scope itself, so the widgets it makes can be given services from there.
    b.Make<WidgetPooledFactory>([](engine::Scope& s) { return std::make_unique<WidgetPooledFactory>(s); });
    b.Make<ItemHighlightingManager>([](engine::Scope&) {
       return std::make_unique<ItemHighlightingManager>();
     }).As<IItemHighlightingManager>();
    b.Instance(alerts).As<meta::IAlertNotificationManager>();
    // The types after the first are the services that the first is made from. Each of them has to
    // be registered in this builder: core::EventManager, for instance, is the `events` from above.
    b.Single<UiElementsManager, core::EventManager, UiManager>();
    b.Single<QuestGuidelineProcessorFactory, core::EventManager, meta::IAlertNotificationManager>();
    b.Single<QuestGuidelineManager, core::EventManager, UiElementsManager, items::ItemsOperationContext,
             meta::IAlertNotificationManager, QuestGuidelineProcessorFactory>();
    b.Single<ItemsInteractionManager, battle::IUiManager, items::ItemsOperationContext, items::IItemsOperationProcessor,
             QuestGuidelineManager>()
        .As<IItemsInteractionManager>();
    b.Single<ItemActionListManager, items::ItemsOperationContext>();
    b.Instance(design.Attributes).As<items::IAttributeDataRepository>();
    b.Instance(design.Constants).As<items::IGameplayConstantsDataRepository>();
    b.Instance(prices).As<meta::IPriceManager>();
    b.Instance(interactions).As<battle::IInteractionDataRepository>();
    b.Instance(wallet).As<meta::IWallet>();
    b.Instance(uiItems).As<IUiItemsManager>();
    b.Instance(shops);
    b.Instance(store).As<battle::IInAppPurchaseManager>();
    b.Instance(purchaseChains);
    b.Instance(mailbox);
    b.Instance(design.Templates).As<items::IItemTemplatesRepository>();
    b.Instance(design.ItemPresets).As<items::IItemPresetDataRepository>();
    // Both parts are sought from the parent, so the animation is found even if it lies beside the
    // controller and not below it.
    const engine::SceneObject& dragAndDrop = Make<DraggableItemController>("UI/Items/DragAndDrop").Object();
    b.Instance(*dragAndDrop.Parent()->FindBelow<DraggableItemController>());
    b.Instance(*dragAndDrop.Parent()->FindBelow<DropItemViewAnimation>());
    // These are made on the canvas right away, before the scope exists, and are then shared by all
    // screens that ask for them.
    b.Instance(Make<ItemMessageBoxController>("UI/Items/ItemMessageBox"));
    b.Instance(Make<SplitItemController>("UI/Items/SplitItem"));
    b.Instance(Make<ItemActionListController>("UI/Items/ItemActionList"));
    // Until this line `services` is null, so nothing above may use it.
    services = b.Build();
  }
};

}  // namespace ui
