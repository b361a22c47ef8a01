#pragma once

#include "battle/client/photostudio/IPhotoStudio.h"
#include "battle/rules/accounts/Wallets.h"
#include "battle/rules/world/InteractionData.h"
#include "core/wire/IOperationSender.h"
#include "engine/ui/Canvas.h"
#include "items/operations/processing/ItemsOperationContext.h"
#include "items/operations/processing/NonAuthoritativeItemsOperationProcessor.h"
#include "meta/lobby/AlertNotificationManager.h"
#include "meta/operations/ItemsOperationContextDataProvider.h"
#include "meta/shops/PriceManagers.h"
#include "metatest/TestAccountContext.h"
#include "tests/ui/NoNotifications.h"
#include "tests/ui/ScreenFixture.h"
#include "ui/screens/UiManager.h"

// For all tests of screens that show items. A player is at home with a stash and a loadout; the meta side decides on
// all operations.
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

// Makes no icons, but remembers which views have requested them.
struct TestPhotoStudio final : battle::IPhotoStudio {
  std::map<battle::IIconListener*, const items::Item*> Requests;
  void SetItemIcon(const items::Item* item, battle::IIconListener& itemView, bool) override {
    Requests[&itemView] = item;
  }
  void CancelRequestForItemView(battle::IIconListener& itemView) override { Requests.erase(&itemView); }
};

// No item has a price.
struct TestPrices final : meta::IPriceManager {
  bool ConfigureSellPrices(const items::IItemsContainer&) override { return false; }
  bool ConfigurePrices(const items::Equipment&) override { return false; }
  bool ConfigureSellPrice(items::Item&) override { return false; }
};

class ItemsUiTest : public ScreenTest {
 protected:
  ItemsUiTest();
  ~ItemsUiTest() override;

  // --- Items. Tests put them on client and meta side alike.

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
  // The screen's item selection. Tests still have to initialize it.
  ItemSelectionController& ShowSelection();
  // The key of the text in the message box; empty without a message.
  static std::string ShownMessage();
  // The key of the hint about an item that can't be put; empty without a hint.
  std::string ShownHint() const;

  // Runs frames, in which operations are answered and events delivered.
  void Pass(double seconds = 0.1);

  // While set, all operations are refused with this error.
  std::optional<items::ErrorCodes> refusal;

  meta::TestAccount account;   // the client's state, which the screens show
  meta::TestAccount metaSide;  // the meta side's state
  TestPhotoStudio photoStudio;

 private:
  // Executes the client's operations on the meta side, and answers before the next frame.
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
