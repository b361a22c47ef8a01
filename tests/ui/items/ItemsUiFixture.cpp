/*
 * Gives item screens a client and a meta side, each with its own copy of one account. The
 * constructor registers types, loads the texts and builds the services from which screens are
 * injected. Test items are created on both sides under one id, so an operation the client sends
 * can be executed on the other copy. The answer goes straight back to the client's processor, and
 * Pass then runs the frames in which screens and events catch up.
 */
#include "ItemsUiFixture.h"

#include "battle/client/localization/LocalizationConstantsAsset.h"
#include "battle/raid/Register.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/scene/Scenes.h"
#include "engine/types/ValueKind.h"
#include "engine/ui/Label.h"
#include "items/components/StackableComponent.h"
#include "items/operations/processing/ItemOperationResponses.h"
#include "net/rpc/RpcConnectionId.h"
#include "ui/controllers/MessageBox.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/guidance/QuestGuidelineProcessors.h"
#include "ui/items/screens/dragging/DraggableItemController.h"
#include "ui/items/screens/dragging/ItemSelectionController.h"
#include "ui/items/screens/information/ItemMessageBoxController.h"
#include "ui/items/views/interactions/DropItemViewAnimation.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/items/views/interactions/ItemHighlightingManager.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/items/views/interactions/RefusalHintView.h"
#include "ui/screens/UiElements.h"

namespace ui {

ItemsUiTest::Side::Side(meta::TestAccount& account, core::IOperationSender& sender, core::IEventPublisher& events,
                        bool isAuthoritative)
    : AccountContext(account.MakeContext(isAuthoritative)),
      DataProvider(*AccountContext, meta::TestDesignData::Get()),
      Context(DataProvider, account.Items, sender, events) {
  // Runs for the client and for the meta side, so both start with an inspected stash.
  // PutOnBothSides does the same for each container it creates.
  account.StashItem->Container()->SetInspected(true);
}

void ItemsUiTest::Connection::Send(const core::AbstractOperation& operation, const core::ConnectionIdPtr&) {
  // The meta side executes its own deep copy, so the operation that the client still holds can't
  // change under it.
  const std::unique_ptr<core::AbstractOperation> copy = engine::DeepCopy(operation);
  // Throws std::bad_cast for anything but an item operation, so a test that sends another kind
  // doesn't go on without an answer.
  auto& request = dynamic_cast<items::AbstractItemOperation&>(*copy);
  // A refusal is answered without executing the request, which leaves the items of the meta side
  // as they were.
  items::ItemOperationPtr answer = test.refusal
                                       ? items::FailedItemOperationResponse::Create(request.OperationId, *test.refusal)
                                       : request.ExecuteAuthoritative(test._server.Context, {});
  // No answer from the execution counts as success. The client still gets a response that carries
  // the id of its request.
  if (!answer) answer = items::SuccessItemOperationResponse::Create(request.OperationId);
  test.processor.ReceiveOperation(answer, net::RpcConnectionId::Empty());
}

ItemsUiTest::ItemsUiTest() {
  battle::RegisterTypes(engine::TypeRegistry::Shared());
  // The texts load asynchronously, and the task advances with the frames of the app, so frames are
  // stepped here until it has finished.
  const engine::Task<> texts = battle::LocalizationConstantsAsset::Initialize();
  while (!texts.IsFinished()) app.Step();
  // The same empty id that Connection::Send passes along with each answer.
  processor.SetLocalConnectionId(net::RpcConnectionId::Empty());
  // Items share an id through PutOnBothSides, but each account makes its own loadout. This gives
  // both loadouts one id too.
  metaSide.Loadout.SetId(account.Loadout.Id());

  interactions.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                              core::JsonAbstractionSerializer::Form::DesignData));
  interactions.Load(R"([{"Id": 1}])");  // the default interactions

  engine::ScopeBuilder b(scope.get());
  b.Instance(events).As<core::IEventPublisher>();
  b.Instance(uiManager).As<battle::IUiManager>();
  b.Instance(photoStudio).As<battle::IPhotoStudio>();
  b.Instance(account.Items).As<items::IItemsManager>();
  b.Instance(context);
  b.Instance(processor).As<items::IItemsOperationProcessor>();
  b.Make<WidgetPooledFactory>([](engine::Scope& s) { return std::make_unique<WidgetPooledFactory>(s); });
  b.Make<ItemHighlightingManager>([](engine::Scope&) {
     return std::make_unique<ItemHighlightingManager>();
   }).As<IItemHighlightingManager>();
  b.Instance(alerts).As<meta::IAlertNotificationManager>();
  b.Single<UiElementsManager, core::EventManager, UiManager>().EntryPoint();
  b.Single<QuestGuidelineProcessorFactory, core::EventManager, meta::IAlertNotificationManager>();
  b.Single<QuestGuidelineManager, core::EventManager, UiElementsManager, items::ItemsOperationContext,
           meta::IAlertNotificationManager, QuestGuidelineProcessorFactory>()
      .EntryPoint();
  b.Single<ItemsInteractionManager, battle::IUiManager, items::ItemsOperationContext, items::IItemsOperationProcessor,
           QuestGuidelineManager>()
      .As<IItemsInteractionManager>();
  b.Single<ItemActionListManager, items::ItemsOperationContext>();
  b.Instance(meta::TestDesignData::Get().Attributes).As<items::IAttributeDataRepository>();
  b.Instance(prices).As<meta::IPriceManager>();
  b.Instance(interactions).As<battle::IInteractionDataRepository>();
  // Both components belong to the dragAndDrop object, which a member initializer has made before
  // this body runs. Its template has to contain them.
  b.Instance(*dragAndDrop.FindBelow<DraggableItemController>());
  b.Instance(*dragAndDrop.FindBelow<DropItemViewAnimation>());
  wallet.InitializeFrom(account.Account);
  b.Instance(wallet).As<meta::IWallet>();
  b.Instance(*engine::Instantiate(app.LoadTemplate("UI/Items/ItemMessageBox"), &uiManager.BaseCanvas().Object())
                  ->FindBelow<ItemMessageBoxController>());
  services = b.Build();
  // Has to come after Build, because the injected objects take their services from the finished
  // scope.
  InjectScreen(*services, dragAndDrop);
  InjectScreen(*services, uiManager.Object());  // includes the message box for items
}

ItemsUiTest::~ItemsUiTest() = default;

// Makes one copy of the item per account under a single new id and lets place put each copy. The
// quantity is ignored for templates that don't stack. A copy that can't be placed fails the test
// but doesn't stop it. The result is the client's copy; tests reach the other one by its id in
// metaSide.
template <class Place>
items::Item& ItemsUiTest::PutOnBothSides(meta::TestTemplate itemTemplate, int32_t quantity, Place place) {
  const core::UniqueId id = core::UniqueId::New();
  for (meta::TestAccount* side : {&metaSide, &account}) {
    const items::ItemPtr item = side->Items.Create(id, meta::IdOf(itemTemplate));
    if (auto* stack = item->GetComponent<items::StackableComponent>()) stack->Quantity = quantity;
    if (item->IsContainer()) item->Container()->SetInspected(true);
    EXPECT_TRUE(place(*side, *item));
  }
  return *account.Items.Find(id);
}

// The container passed in is one side's object, so each side looks up its own by id. It therefore
// has to exist on both sides, as the stash does or an item from an earlier Put.
items::Item& ItemsUiTest::Put(meta::TestTemplate itemTemplate, const items::Item& container, items::Cell position,
                              int32_t quantity) {
  return PutOnBothSides(itemTemplate, quantity, [&](meta::TestAccount& side, items::Item& item) {
    return side.Items.Find(container.Id())->Container()->AddItem(item, position);
  });
}

items::Item& ItemsUiTest::Equip(meta::TestTemplate itemTemplate, items::EquipmentSlotType slotType) {
  return PutOnBothSides(itemTemplate, 1, [&](meta::TestAccount& side, items::Item& item) {
    return side.Loadout.EquipItem(item, side.Loadout.GetSlotTypeIndex(slotType));
  });
}

ItemSelectionController& ItemsUiTest::ShowSelection() {
  app.Assets().AddFile("Selection", R"({"format": 1, "objects": [{"name": "Selection", "components": [
      {"type": "BaseView", "id": "view"}, {"type": "ItemSelectionController", "_view": {"ref": "view"}}]}]})");
  return ShowOnScreen<ItemSelectionController>("Selection");
}

std::string ItemsUiTest::ShownMessage() {
  const auto* box = engine::FindInScenes<MessageBox>();
  return box ? box->Object().FindBelow<engine::LocalizedText>()->GetString().Entry().key : std::string();
}

// The hint view is part of dragAndDrop and stays there while hidden, so its visibility decides,
// not its presence as with the message box.
std::string ItemsUiTest::ShownHint() const {
  const auto* hint = dragAndDrop.FindBelow<RefusalHintView>();
  return hint->IsVisible() ? hint->Object().FindBelow<engine::LocalizedText>()->GetString().Entry().key : std::string();
}

// Rounds up to whole frames: Pass(0.05) runs three, at 0, 0.02 and 0.04. Events are updated last,
// after the step and the processor have had their turn in the frame.
void ItemsUiTest::Pass(double seconds) {
  constexpr double kFrame = 0.02;
  for (double time = 0; time < seconds; time += kFrame) {
    app.Step(kFrame);
    processor.Update(kFrame);
    events.Update();
  }
}

}  // namespace ui
