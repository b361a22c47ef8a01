/*
 * Checks what happens when an item is dropped on another, taken into the loadout or used, without
 * any screen around it. ItemsInteractionManager picks an operation, asks the player where needed
 * and passes it to the processor. The client's items change at once, while the answer of the meta
 * side arrives during Pass, so a check before Pass sees the expected result and one after it the
 * accepted result. Other tests cover the action list's rules, copies of items for the UI, the
 * cache of gathered items and the input lock.
 */
#include "ItemsUiFixture.h"
#include "battle/client/localization/MessageBoxConfiguration.h"
#include "items/components/ConditionComponent.h"
#include "items/model/ItemUtils.h"
#include "items/operations/cartridges/LoadCartridgesOperation.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "ui/guidance/QuestGuidelineManager.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/items/views/interactions/ItemActionListManager.h"
#include "ui/items/views/interactions/ItemsInteractionManager.h"
#include "ui/items/views/item/UiItemsManager.h"
#include "ui/screens/InputLock.h"

namespace ui {

using items::ErrorCodes;

struct ItemInteractionTest : ItemsUiTest {
  // Keeps the callbacks of a question. Tests call them to answer.
  struct Questions final : battle::IUiManager {
    // Answers nothing by itself. A new question replaces the callbacks of the last one, so a test
    // has to answer before it causes another.
    void ShowMessageBox(const battle::MessageBoxConfiguration& configuration, std::function<void()> onConfirm, bool,
                        std::function<void()> onCancel) override {
      message = configuration.Message.Entry().key;
      ++count;
      confirm = std::move(onConfirm);
      cancel = std::move(onCancel);
    }
    std::string message;
    int count = 0;
    std::function<void()> confirm, cancel;
  };

  // Asks whether T, or any operation by default, can be done, and returns the reason if not. It
  // also demands that a refusal has an error code. The two flags are members, so a test can read
  // them after the call.
  template <class T = items::AbstractItemOperation>
  ErrorCodes Refusal(items::Item& origin, items::Item& target) {
    items::ErrorInfo error;
    const bool canInteract = interactions.CanInteract<T>(&origin, &target, hasOperation, hasReverse, error);
    EXPECT_EQ(canInteract, error.ErrorCode == ErrorCodes::None);
    return error.ErrorCode;
  }
  // True also when a question was merely asked and nothing has been done yet. Errors reported
  // through the callback are collected in failures, which starts empty for each drop.
  bool Drop(items::Item& origin, items::Item& target) {
    items::ErrorInfo error;
    failures.clear();
    return interactions.Interact(&origin, &target, error, {},
                                 [this](const items::ErrorInfo& info) { failures.push_back(info.ErrorCode); });
  }
  static float Condition(const items::Item& item) { return item.GetComponent<items::ConditionComponent>()->Value(); }
  // Lowers the condition to 2 on both sides, so that the client and the meta side agree about what
  // a repair does.
  items::Item& PutWorn(meta::TestTemplate itemTemplate, items::Cell position) {
    items::Item& item = PutInStash(itemTemplate, position);
    for (meta::TestAccount* side : {&account, &metaSide})
      side->Items.Find(item.Id())->GetComponent<items::ConditionComponent>()->SetValue(2);
    return item;
  }

  Questions questions;
  // Declared after questions, which it is built with.
  ItemsInteractionManager interactions{questions, context, processor, services->Get<QuestGuidelineManager>()};
  std::vector<ErrorCodes> failures;
  bool hasOperation = false;
  bool hasReverse = false;
};

TEST_F(ItemInteractionTest, TellsWhyADropMeansNothing) {
  items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  items::Item& magazine = Put(meta::Magazine, rifle, {1, 0});
  items::Item& looseMagazine = PutInStash(meta::Magazine, {1, 0});
  items::Item& cartridges = PutInStash(meta::Cartridges, {2, 0}, 10);
  items::Item& shells = PutInStash(meta::Shells, {3, 0}, 10);
  items::Item& board = PutInStash(meta::Board, {4, 0});
  items::Item& toolbox = PutInStash(meta::Toolbox, {5, 0});

  // The cartridges can go on the rifle because of the magazine in it; the next check names the
  // operation that does it.
  EXPECT_EQ(Refusal(cartridges, rifle), ErrorCodes::None);
  EXPECT_EQ(Refusal<items::LoadCartridgesOperation>(cartridges, rifle), ErrorCodes::None);
  EXPECT_EQ(Refusal(shells, rifle), ErrorCodes::NotMatchCaliber);
  EXPECT_EQ(Refusal(cartridges, looseMagazine), ErrorCodes::None);
  EXPECT_EQ(Refusal(shells, looseMagazine), ErrorCodes::NotMatchCaliber);
  EXPECT_FALSE(hasReverse);
  // A magazine can't be put into cartridges, but the opposite drop would load it. This is reported
  // as an error of its own, together with hasReverse.
  EXPECT_EQ(Refusal(looseMagazine, cartridges), ErrorCodes::OnlyReverseOperation);
  EXPECT_TRUE(hasReverse);
  // An operation exists here and fails for lack of space, so hasOperation is true. For the board
  // and the magazine below there is none at all.
  EXPECT_EQ(Refusal(board, toolbox), ErrorCodes::NotEnoughSpace);
  EXPECT_TRUE(hasOperation);
  EXPECT_EQ(Refusal(board, magazine), ErrorCodes::NotCombinableItems);
  EXPECT_FALSE(hasOperation);

  items::ErrorInfo error;
  // Refusal can't be used for these two: they return false without an error, which its own check
  // doesn't allow.
  EXPECT_FALSE(interactions.CanInteract<items::EquipItemOperation>(&board, &toolbox, hasOperation, hasReverse, error));
  EXPECT_FALSE(interactions.CanInteract(&board, &board, hasOperation, hasReverse, error));
  EXPECT_EQ(error.ErrorCode, ErrorCodes::None);
  EXPECT_FALSE(Drop(board, board));
  EXPECT_TRUE(failures.empty());
  EXPECT_FALSE(Drop(shells, rifle));
  EXPECT_EQ(failures, std::vector{ErrorCodes::NotMatchCaliber});
}

TEST_F(ItemInteractionTest, TakesAStackWholeWhenSomeOfItFillsUpAnother) {
  items::Item& pouch = Equip(meta::SafeStash, items::EquipmentSlotType::SafeStash);
  items::Item& backpack = Equip(meta::Backpack, items::EquipmentSlotType::Backpack);
  // Fills the free slots with rubbish, so that the cartridges can't end up in a slot.
  for (int32_t i = 0; i < account.Loadout.SlotsCount(); ++i)
    if (!account.Loadout.GetItemFromSlot(i)) Equip(meta::Rubbish, account.Loadout.GetSlotType(i));
  // This stack lacks 2 cartridges and the other three in the pouch are full. Of the 40 found, 2
  // fill it up to 40, and the found stack itself goes to the backpack with the remaining 38.
  const items::Item& opened = Put(meta::Cartridges, pouch, {0, 0}, 38);
  for (const items::Cell cell : {items::Cell{1, 0}, items::Cell{0, 1}, items::Cell{1, 1}})
    Put(meta::Cartridges, pouch, cell, 40);
  items::Item& found = PutInStash(meta::Cartridges, {0, 0}, 40);
  items::ErrorInfo error;
  EXPECT_TRUE(interactions.CanTake(&account.Loadout, &found));
  EXPECT_TRUE(interactions.Take(&account.Loadout, &found, error));
  Pass();
  EXPECT_EQ(items::ItemUtils::GetQuantity(opened), 40);
  EXPECT_EQ(found.Parent(), &backpack);
}

TEST_F(ItemInteractionTest, AsksBeforeARepairKitIsUsed) {
  items::Item& kit = PutInStash(meta::RepairKit, {0, 0});
  items::Item& toolbox = PutWorn(meta::Toolbox, {1, 0});
  items::Item& torso = PutWorn(meta::Torso, {2, 0});

  // The kit repairs only after the player has confirmed.
  EXPECT_TRUE(Drop(kit, torso));
  EXPECT_EQ(questions.message, "confirm-action-message");
  EXPECT_EQ(Condition(torso), 2);
  // No Pass is needed: the client repairs at once, from 2 to 3.
  questions.confirm();
  EXPECT_EQ(Condition(torso), 3);

  // A container can be repaired with the kit, or take it inside.
  EXPECT_TRUE(Drop(kit, toolbox));
  EXPECT_EQ(questions.message, "select-action-message");
  // In this question cancel doesn't give up but picks the second action, the repair. Confirm, used
  // below, puts the kit inside.
  questions.cancel();
  EXPECT_EQ(Condition(toolbox), 3);
  EXPECT_TRUE(Drop(kit, toolbox));
  questions.confirm();
  EXPECT_EQ(kit.Parent(), &toolbox);
  Pass();
  EXPECT_EQ(kit.Parent(), &toolbox);  // the meta side has accepted the move
}

TEST_F(ItemInteractionTest, OffersTheOnlyPossibleAction) {
  items::Item& kit = PutInStash(meta::RepairKit, {0, 0});
  items::Item& toolbox = PutInStash(meta::Toolbox, {1, 0});  // needs no repair
  EXPECT_TRUE(Drop(kit, toolbox));
  // A repair is impossible, so one action is left. The player is still asked, and the kit stays in
  // the stash until the confirmation.
  EXPECT_EQ(questions.message, "select-action-one-operation-error-message");
  EXPECT_EQ(kit.Parent(), account.StashItem.get());
  questions.confirm();
  EXPECT_EQ(kit.Parent(), &toolbox);
}

TEST_F(ItemInteractionTest, FindsASlotForAnItem) {
  items::Item& board = PutInStash(meta::Board, {0, 0});
  items::Item& backpack = PutInStash(meta::Backpack, {1, 0});
  items::ErrorInfo error;
  // The operation type can't be deduced from the item, so it is passed as an empty tag object.
  // That is easier to write than naming the template argument of a lambda's call operator.
  const auto take = [&]<class T>(items::Item& item, std::type_identity<T>) {
    return interactions.Interact<T>(&account.Loadout, &item, error, {}, {});
  };
  // Nothing in the loadout can hold the board yet. Once the backpack is equipped, the same call
  // succeeds.
  EXPECT_FALSE(take(board, std::type_identity<items::AddItemOperation>()));
  EXPECT_EQ(error.ErrorCode, ErrorCodes::NotEnoughSpace);
  EXPECT_TRUE(take(backpack, std::type_identity<items::EquipItemOperation>()));
  EXPECT_TRUE(account.Loadout.IsEquipped(backpack));
  EXPECT_TRUE(take(board, std::type_identity<items::AddItemOperation>()));
  EXPECT_EQ(board.Parent(), &backpack);

  // An item dropped on a full slot is swapped with the slot's item, even if that is a container.
  items::Item& other = PutInStash(meta::Backpack, {5, 0});
  // The index is looked up because the backpack was equipped without naming a slot. The backpack
  // still holds the board when it is swapped.
  const int32_t slotIndex = account.Loadout.GetSlotIndexForItem(backpack.Id());
  EXPECT_TRUE(interactions.Interact<items::AbstractItemOperation>(&account.Loadout, slotIndex, &other, error, {}, {}));
  EXPECT_EQ(account.Loadout.GetItemFromSlot(slotIndex), &other);
}

TEST_F(ItemInteractionTest, OffersThePossibleActionsOfASelectedItem) {
  ItemActionListManager actions(context);
  items::Item& backpack = Equip(meta::Backpack, items::EquipmentSlotType::Backpack);
  items::Item& boardInBackpack = Put(meta::Board, backpack, {0, 0});
  items::Item& board = PutInStash(meta::Board, {0, 0});
  items::Item& engine = PutInStash(meta::Engine, {2, 0});
  items::Item& rations = PutInStash(meta::Ration, {4, 0}, 2);
  items::Item& ration = PutInStash(meta::Ration, {5, 0});

  EXPECT_FALSE(actions.CheckCanBeRemoved(&boardInBackpack));  // the backpack isn't on the screen
  actions.AddEquipment(account.Loadout, nullptr, false, false);
  EXPECT_TRUE(actions.CheckCanBeRemoved(&boardInBackpack));
  EXPECT_TRUE(actions.CheckCanBeRemoved(&backpack));
  EXPECT_FALSE(actions.CheckCanBeRemoved(&board));
  EXPECT_FALSE(ItemActionListManager::IsPickableItem(backpack, {.Equipment = &account.Loadout, .IsVictim = true}));
  // The filter stays set for the rest of the test. It forbids removing, but turning and splitting
  // are still offered below.
  actions.SetActionsFilter([](const items::Item&) { return false; });
  EXPECT_FALSE(actions.CheckCanBeRemoved(&backpack));

  EXPECT_TRUE(actions.CheckCanRotate(&board));
  EXPECT_TRUE(actions.CheckCanRotate(&boardInBackpack));
  EXPECT_FALSE(actions.CheckCanRotate(&engine));
  // With the stash added and both flags false, the board that could be turned a moment ago no
  // longer can.
  actions.AddContainer(*account.StashItem->Container(), nullptr, false, false);
  EXPECT_FALSE(actions.CheckCanRotate(&board));

  // A split needs at least two units, as one has to stay in the stack.
  EXPECT_TRUE(actions.CheckCanBeSplitted(&rations));
  EXPECT_FALSE(actions.CheckCanBeSplitted(&ration));
}

TEST_F(ItemInteractionTest, ScreensHaveItemsOfTheirOwn) {
  const meta::TestDesignData& data = meta::TestDesignData::Get();
  UiItemsManager uiItems(data.Templates, data.ItemPresets);
  const core::UniqueId rifleTemplate = meta::IdOf(meta::Rifle);
  const items::ItemPtr example = uiItems.GetTemplateAsItem(rifleTemplate);
  // The same pointer shows that the item is kept after the first request.
  EXPECT_EQ(uiItems.GetTemplateAsItem(rifleTemplate), example);
  uiItems.Remove(rifleTemplate);
  EXPECT_FALSE(uiItems.TryRemove(rifleTemplate));
  // Still holding example matters here: the old item stays alive, so the new one can't get the
  // same address by chance.
  EXPECT_NE(uiItems.GetTemplateAsItem(rifleTemplate), example);
  EXPECT_EQ(uiItems.GetTemplateAsItem({}), nullptr);

  // Weapons are copied with their modules, backpacks without their contents.
  items::Item& rifle = PutInStash(meta::Rifle, {0, 0});
  items::Item& magazine = Put(meta::Magazine, rifle, {1, 0});
  magazine.SetBroken(true);
  const items::ItemPtr copy = uiItems.CreateItemCopyForUi(rifle.Id(), rifle);
  // Stops the test if the module is missing, since the next line dereferences it.
  ASSERT_EQ(copy->Container()->ItemsCount(), 1);
  const items::Item& magazineCopy = *copy->Container()->GetItemAt({1, 0});
  EXPECT_EQ(magazineCopy.TemplateId(), magazine.TemplateId());
  // The copy of a module keeps its template and its broken state, but has an id of its own.
  EXPECT_NE(magazineCopy.Id(), magazine.Id());
  EXPECT_TRUE(magazineCopy.IsBroken());
  items::Item& backpack = PutInStash(meta::Backpack, {1, 0});
  Put(meta::Board, backpack, {0, 0});
  EXPECT_EQ(uiItems.CreateItemCopyForUi(backpack.Id(), backpack)->Container()->ItemsCount(), 0);
}

TEST_F(ItemInteractionTest, GathersItemsOnceForAllQuestions) {
  ItemsProviderCache cache(account.ItemsProvider, false, account.Items);
  items::Item& backpack = Equip(meta::Backpack, items::EquipmentSlotType::Backpack);
  items::Item& packed = Put(meta::Ration, backpack, {0, 0}, 3);
  items::Item& stored = PutInStash(meta::Ration, {0, 0}, 4);
  // Copies the result into a vector, so that the order is compared as well. The local variable
  // named items doesn't disturb items::Item, because a name before :: is looked up among
  // namespaces and types.
  const auto idsOf = [&](ItemsCollectionType type) {
    const auto items = cache.GetItems(type);
    return std::vector<items::Item*>(items.begin(), items.end());
  };
  EXPECT_EQ(idsOf(ItemsCollectionType::All), (std::vector{&stored, &backpack, &packed}));
  EXPECT_EQ(idsOf(ItemsCollectionType::Equipment), (std::vector{&backpack, &packed}));

  // The backpack has 3 rations and the stash 4, so 2 of the 9 are missing, and left reports these.
  const items::ItemAsResource rations{.ItemTemplateId = meta::IdOf(meta::Ration), .Count = 9};
  int32_t left = 0;
  EXPECT_FALSE(cache.HasEnoughResourcesFor(rations, ItemsCollectionType::All, left));
  EXPECT_EQ(left, 2);
  // With 2 more there are 9, but the cache still answers from what it gathered before. MarkAsDirty
  // makes it gather again.
  PutInStash(meta::Ration, {1, 0}, 2);
  EXPECT_FALSE(cache.HasEnoughResourcesFor(rations, ItemsCollectionType::All, left));
  cache.MarkAsDirty();
  EXPECT_TRUE(cache.HasEnoughResourcesFor(rations, ItemsCollectionType::All, left));
}

TEST_F(ItemInteractionTest, SaysOnceThatSomebodyElseWasFaster) {
  const items::Item& board = PutInStash(meta::Board, {0, 0});
  refusal = ErrorCodes::IsInUse;
  // The first case leaves the message to the manager, the second shows it in the callback. Either
  // way the player must see one message, not two. The call names IUiManager because the override
  // in Questions hides the base class's other overloads of ShowMessageBox.
  const IItemsInteractionManager::ResultCallback callbacks[] = {
      {}, [this](const auto& result) { questions.IUiManager::ShowMessageBox(result.ErrorInfo, true); }};
  for (const auto& callback : callbacks) {
    questions.count = 0;
    items::ErrorInfo error;
    interactions.Interact(
        std::make_shared<items::AddItemOperation>(board.Id(), account.StashItem->Id(), items::Cell{3, 3}), error,
        callback, {});
    Pass();
    EXPECT_EQ(questions.count, 1);
  }
}

TEST_F(ItemInteractionTest, InputComesBackAlsoForOperationsThatAreNeverAnswered) {
  const items::Item& board = PutInStash(meta::Board, {0, 0});
  // The board is removed from the meta side alone. The client still has it and sends operations
  // that are bound to be refused.
  metaSide.StashItem->Container()->RemoveItem(board.Id());
  metaSide.Items.Erase(board.Id());
  std::string answers;
  for (const items::Cell cell : {items::Cell{3, 3}, items::Cell{5, 5}}) {
    processor.Execute(
        std::make_shared<items::AddItemOperation>(board.Id(), account.StashItem->Id(), cell),
        [&answers, lock = InputLock(&uiManager)](const auto& result) { answers += result.Success ? "yes " : "no "; });
  }
  EXPECT_FALSE(uiManager.BaseCanvas().ReceivesInput());
  Pass();
  EXPECT_EQ(answers, "no ") << "the first refusal drops the second operation, too";
  EXPECT_TRUE(uiManager.BaseCanvas().ReceivesInput());
}

}  // namespace ui
