#pragma once

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/rules/accounts/Wallets.h"
#include "battle/rules/world/InteractionData.h"
#include "core/wire/IOperationSender.h"
#include "engine/ui/Canvas.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/notifications/AlertNotificationManager.h"
#include "meta/operations/ItemsOperationContextDataProvider.h"
#include "meta/shops/PriceManagers.h"
#include "metatest/TestAccountContext.h"
#include "tests/ui/NoNotifications.h"
#include "tests/ui/ScreenFixture.h"
#include "ui/screens/UiManager.h"

// For all tests of screens that show items: a player at home, with a stash, a loadout, and the meta side that has the
// last word.
//
//   TEST_F(ItemsUiTest, ...) {
//     items::Item& board = PutInStash(meta::Board, {0, 0});
//     auto& grid = ShowOnScreen<ItemsContainerController>("UI/Items/Grid");
//     ...
//     app.Touch(0).Down(100, 1000);
//     Pass(0.2);
//   }
namespace ui {

class ItemSelectionController;

// Shows no icons, but remembers who wants one.
struct TestPhotoStudio final : battle::IPhotoStudio {
  std::map<battle::IIconListener*, const items::Item*> Requests;
  void SetItemIcon(const items::Item* item, battle::IIconListener& itemView, bool) override {
    Requests[&itemView] = item;
  }
  void CancelRequestForItemView(battle::IIconListener& itemView) override { Requests.erase(&itemView); }
};

// Nothing has a price.
struct TestPrices final : meta::IPriceManager {
  bool ConfigureSellPrices(const items::IItemsContainer&) override { return false; }
  bool ConfigurePrices(const items::Equipment&) override { return false; }
  bool ConfigureSellPrice(items::Item&) override { return false; }
};

class ItemsUiTest : public ScreenTest {
 protected:
  ItemsUiTest();
  ~ItemsUiTest() override;

  // --- Items. What a test puts is known to both sides.

  items::Item& Put(meta::TestTemplate itemTemplate, const items::Item& container, items::Cell position,
                   int32_t quantity = 1);
  items::Item& PutInStash(meta::TestTemplate itemTemplate, items::Cell position, int32_t quantity = 1) {
    return Put(itemTemplate, *account.StashItem, position, quantity);
  }
  items::Item& Equip(meta::TestTemplate itemTemplate, items::EquipmentSlotType slotType);

  // --- The screen, of 1920 x 1080 pixels

  // Makes a template on the base canvas, with all services.
  template <class T>
  T& ShowOnScreen(std::string_view address) {
    engine::SceneObject* object = engine::Instantiate(app.LoadTemplate(address), &uiManager.BaseCanvas().Object());
    InjectScreen(*services, *object);
    return *object->FindBelow<T>();
  }
  // What taps select, still to be initialized.
  ItemSelectionController& ShowSelection();
  // The key of the text in the message box; empty when there is none.
  static std::string ShownMessage();
  // The same of the hint where an item couldn't be put.
  std::string ShownHint() const;

  // Lets frames go by, in which operations are answered and events delivered.
  void Pass(double seconds = 0.1);

  // Answers in place of the meta side, while there is one.
  std::optional<items::ErrorCodes> refusal;

  meta::TestAccount account;   // as the screens know it
  meta::TestAccount metaSide;  // as it really is
  TestPhotoStudio photoStudio;

 private:
  // Executes what the client sends, and answers before the next frame.
  struct Connection final : core::IOperationSender {
    explicit Connection(ItemsUiTest& test) : test(test) {}
    void Send(const core::AbstractOperation& operation, const core::ConnectionIdPtr& receiver) override;
    ItemsUiTest& test;
  };
  struct Side {
    Side(meta::TestAccount& account, core::IOperationSender& sender, core::IEventPublisher& events,
         bool isAuthoritative);
    std::shared_ptr<meta::AccountContext> AccountContext;
    meta::ItemsOperationContextDataProvider DataProvider;
    items::ItemsOperationContext Context;
  };
  template <class Place>
  items::Item& PutOnBothSides(meta::TestTemplate itemTemplate, int32_t quantity, Place place);

  Connection _connection{*this};
  Side _client{account, _connection, events, false};
  core::NullOperationSender _nobody;
  Side _server{metaSide, _nobody, metaSide.Events, true};

 protected:
  items::ItemsOperationContext& context = _client.Context;
  items::NonAuthoritativeItemsOperationProcessor processor{context};
  UiManager& uiManager = Show<UiManager>("UI/UIBaseSystems");
  engine::SceneObject& dragAndDrop =
      *engine::Instantiate(app.LoadTemplate("UI/Items/DragAndDrop"), &uiManager.BaseCanvas().Object());
  TestPrices prices;
  NoNotifications notifications;
  meta::AlertNotificationManager alerts{events, notifications};
  battle::InteractionDataRepository interactions;
  battle::AccountWallet wallet;
  std::unique_ptr<engine::Scope> services;
};

}  // namespace ui
