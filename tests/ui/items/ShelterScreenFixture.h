/*
 * Sets up what the shelter's screens need beyond the base fixture: a scope with the item views,
 * design data, a wallet and two shared popups, and a scripted sender in place of the server. A
 * test opens a screen, which is created from its template, injected from that scope, initialized
 * with the player's account and shown; then it presses buttons by name. Opened screens are
 * remembered and shut down at the end, while the scope still exists.
 */
#pragma once

#include "ItemsUiFixture.h"
#include "meta/payments/IWallet.h"
#include "net/account/AccountManager.h"
#include "tests/net/ScriptedSender.h"
#include "ui/controllers/ButtonController.h"
#include "ui/items/screens/information/ItemActionListController.h"
#include "ui/items/screens/information/SplitItemController.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/ShelterScreen.h"

namespace ui {

// For tests of the shelter's full screens that show items. Each test opens a single screen.
//
//   auto& screen = Open<MailboxController>("UI/Screens/MailboxView");
//   Press(screen, "TakeAll");
class ShelterItemsTest : public ItemsUiTest {
 protected:
  ShelterItemsTest() {
    engine::ScopeBuilder b(services.get());
    b.Instance(uiItems).As<IUiItemsManager>();
    b.Instance(wallet).As<meta::IWallet>();
    b.Instance(accountManager);
    b.Instance(design.Templates).As<items::IItemTemplatesRepository>();
    b.Instance(design.ItemPresets).As<items::IItemPresetDataRepository>();
    b.Instance(design.Constants).As<items::IGameplayConstantsDataRepository>();
    b.Instance(Make<SplitItemController>("UI/Items/SplitItem"));
    b.Instance(Make<ItemActionListController>("UI/Items/ItemActionList"));
    shelter = b.Build();
    // The popups were made before the scope existed, so they get their services only now. Open
    // does the same for its screen, which is made later.
    InjectScreen(*shelter, uiManager.Object());
  }
  // The members of a derived fixture are already gone when this runs, so a screen that uses them
  // has to be shut down in the derived destructor.
  ~ShelterItemsTest() override {
    for (IShelterScreen* screen : _screens) screen->Shutdown();
  }

  template <class T>
  T& Make(std::string_view address) {
    // The template has to contain a `T`, as the result is dereferenced at once.
    return *engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object())->template FindBelow<T>();
  }
  // Opens the screen `T`, which is shut down at the end.
  template <class T>
  T& Open(std::string_view address) {
    T& screen = Make<T>(address);
    InjectScreen(*shelter, screen.Object());
    screen.InitializeFrom({.DataProvider = context.DataProvider(),
                           .AccountContext = *accountContext,
                           .Equipment = account.Loadout,
                           .Inventory = *account.StashItem->Container(),
                           .ItemsCache = itemsCache,
                           .SetTabBarCloseButtonVisible = [](bool) {},
                           .CloseShelterModule = [this] { ++closed; }});
    _screens.push_back(&screen);
    screen.SetVisible(true);
    Pass();
    return screen;
  }
  // Clicks the button below `where`. Returns whether the player can see and press it.
  static bool Press(const engine::Component& where, std::string_view button) {
    for (const ButtonController* each : where.Object().FindAllBelow<ButtonController>()) {
      // Passes over a hidden button and looks further, since another of the same name may be
      // visible.
      if (each->Object().Name() != button || !each->Object().IsActiveInHierarchy()) continue;
      each->Click();
      return true;
    }
    return false;
  }

  // Agrees to every price, so lack of money can't be tested with this wallet.
  struct Wallet final : meta::IWallet {
    core::UniqueId Id() const override { return {}; }
    std::string GetCurrenciesAsString() const override { return {}; }
    bool CanDecreaseCurrencies(const items::PriceDto&) const override { return true; }
  } wallet;
  meta::TestDesignData& design = meta::TestDesignData::Get();
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  net::ScriptedAuthSender auth;
  net::AccountManager accountManager{design.Equipments, sender, auth, events, [] {}};
  UiItemsManager uiItems{design.Templates, design.ItemPresets};
  std::shared_ptr<meta::AccountContext> accountContext = account.MakeContext(false);
  ItemsProviderCache itemsCache{account.ItemsProvider, false, account.Items};
  // Declared after the objects it hands out, so it is destroyed before them.
  std::unique_ptr<engine::Scope> shelter;
  int closed = 0;

 private:
  std::vector<IShelterScreen*> _screens;
};

}  // namespace ui
