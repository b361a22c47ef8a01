/*
 * Checks how items are made from templates: as stacks, filled containers, reward DTOs, weapons
 * with default parts and random loot. The fixture writes small templates and a preset as JSON,
 * loads them into repositories and lets a MetaItemsManager create items from them. Tests follow
 * the manager's added and removed events to see that leftovers don't stay registered, and read the
 * captured log to see that failures are reported. Further tests cover paying with items, free
 * space, currency and unlock requirements, partly with small fakes in place of an account.
 */
#include <gtest/gtest.h>

#include "MakeItem.h"
#include "core/events/MetaEventManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/LogCapture.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/account/IAccountStorage.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/OriginComponents.h"
#include "items/components/StackableComponent.h"
#include "items/events/CurrencyEvents.h"
#include "items/model/ItemUtils.h"
#include "items/model/MetaItemsManager.h"
#include "items/model/StatusesComponent.h"
#include "items/resources/ItemAsResourceUtils.h"
#include "items/resources/ItemWithOptionalContainer.h"
#include "items/resources/UnlockRequirement.h"
#include "items/spawn/ItemAtSpawnPointUtils.h"
#include "items/spawn/ItemByTemplateId.h"
#include "items/spawn/LootGenerators.h"
#include "items/spawn/SpawnPointItemsHelper.h"

namespace items {

namespace {

using engine::LogCapture;
using engine::LogLevel;

// Equal numbers give equal ids, so a test can name an id again without storing it. 99 has no
// template and plays the unknown id.
core::UniqueId Id(uint32_t number) {
  return core::UniqueId::FromWords({number, 0, 0, 1});
}

class ItemCreationTest : public testing::Test {
 protected:
  // Types are registered before WithTypeIds looks up their names, and each repository is
  // initialized before it loads. If an ASSERT fails here, googletest skips the test body, so no
  // test runs on half loaded data.
  void SetUp() override {
    RegisterTypes(engine::TypeRegistry::Shared());
    const core::TypeResolver typeResolver;
    const core::JsonAbstractionSerializer json(typeResolver, core::JsonAbstractionSerializer::Form::DesignData);
    std::string text = "[";
    // The text starts as "[", so a length above 1 means that a template is already there and a
    // comma is needed.
    auto add = [&](const core::UniqueId& id, std::string_view components) {
      text += std::string(text.size() > 1 ? "," : "") + R"({"$type": @Item, "_id": ")" + id.ToString() +
              R"(", "_components": [{"$type": @BaseComponent}, {"$type": @StatusesComponent}, )" +
              std::string(components) + "]}";
    };
    add(kBolts, R"({"$type": @StackableComponent, "_data": {"StackCapacity": 10}})");
    add(kStone, R"({"$type": @TrackingComponent})");
    add(kBag, R"({"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 2, "Height": 2}}})");
    add(kMagazine, R"({"$type": @MagazineComponent, "_data": {"CaliberType": 1, "Capacity": 25}})");
    add(kCartridges, R"({"$type": @StackableComponent, "_data": {"StackCapacity": 10}},
                        {"$type": @CartridgeComponent, "_data": {"CaliberType": 1}})");
    // Has no StackCapacity, so creating it fails; the tests use it for the error path.
    add(kBroken, R"({"$type": @StackableComponent}, {"$type": @CartridgeComponent, "_data": {"CaliberType": 2}})");
    add(kMount, R"({"$type": @WeaponModuleComponent, "_data": {"ModificationSlots": [
                     {"Type": 2, "DefaultItemTemplateId": ")" +
                    kSight.ToString() + R"("}]}})");
    add(kSight, R"({"$type": @SightComponent})");
    // The sight can be reached just through the mount, which names it as a default part. The
    // magazine slot has a filter but no default, so a magazine must be searched for among the
    // templates.
    add(kRifle, R"({"$type": @FirearmComponent, "_data": {"ModificationSlots": [
                     {"Type": 8, "DefaultItemTemplateId": ")" +
                    kMount.ToString() + R"("},
                     {"Type": 1, "ItemsFilter": {"$type": @ItemComponentFilter,
                                                 "_componentTypeNames": ["MagazineComponent"]}}]}})");
    _templates.InitializeFrom(json);
    ASSERT_TRUE(_templates.Load(engine::WithTypeIds(text + "]")));
    _presets.InitializeFrom(json);
    ASSERT_TRUE(_presets.Load(engine::WithTypeIds(R"([{"Id": ")" + kPreset.ToString() + R"(", "ItemsAtSpawnPoint": [
      {"$type": @ItemByTemplateId, "ItemItemplateId": ")" +
                                                  kBolts.ToString() + R"(", "MinCount": 3, "MaxCount": 4},
      {"$type": @ItemByTemplateId, "ItemItemplateId": ")" +
                                                  kStone.ToString() + R"("}]}])")));
  }
  static std::vector<int32_t> Quantities(const std::vector<ItemPtr>& items) {
    std::vector<int32_t> quantities;
    for (const ItemPtr& item : items) quantities.push_back(ItemUtils::GetQuantity(*item));
    return quantities;
  }
  std::vector<ItemPtr> Create(const ItemWithOptionalContainer& description) {
    // A failed creation has no value and becomes an empty list, which is why the tests read
    // empty() as failure.
    return ItemWithOptionalContainerUtils::CreateItems(description, _manager, false).value_or(std::vector<ItemPtr>());
  }

  const core::UniqueId kBolts = Id(1), kStone = Id(2), kBag = Id(3), kMagazine = Id(4), kCartridges = Id(5),
                       kBroken = Id(6), kMount = Id(7), kSight = Id(8), kRifle = Id(9), kPreset = Id(10);
  // Created before the repositories and the manager, so it also captures warnings from loading;
  // the checks for zero events include those.
  LogCapture _log{LogLevel::Warn};
  ItemTemplatesRepository _templates;
  ItemPresetDataRepository _presets;
  MetaItemsManager _manager{_templates};
};

}  // namespace

TEST_F(ItemCreationTest, DescriptionsBecomeStacksAndItems) {
  using Counts = std::vector<int32_t>;
  // 25 bolts at a capacity of 10 make stacks of 10, 10 and 5. Stones don't stack, so each is an
  // item of its own. A count of 0 still gives one item.
  EXPECT_EQ(Quantities(Create({25, kBolts})), (Counts{10, 10, 5}));
  EXPECT_EQ(Quantities(Create({0, kBolts})), Counts{1});
  EXPECT_EQ(Quantities(Create({3, kStone})), (Counts{1, 1, 1}));
  EXPECT_EQ(Quantities(Create({0, kStone})), Counts{1});
  EXPECT_EQ(_log.Events().size(), 0u) << _log.Text();
  EXPECT_TRUE(Create({5, kBroken}).empty());
  EXPECT_TRUE(Create({5, Id(99)}).empty());
  EXPECT_EQ(_log.Count(LogLevel::Error, "Can't create item (ItemTemplateId="), 2) << _log.Text();
}

TEST_F(ItemCreationTest, DescriptionsFillContainersAndMagazines) {
  // A description with contents makes one container whatever its count, and warns. The 2 x 2
  // places are filled exactly: two stones and 15 bolts in stacks of 10 and 5.
  const std::vector<ItemPtr> bags = Create({2, kBag, {}, {{{2, kStone}, {15, kBolts}}}});
  ASSERT_EQ(bags.size(), 1u);
  EXPECT_EQ(bags[0]->Container()->ItemsCount(), 4);
  EXPECT_EQ(_log.Count(LogLevel::Warn, "Will be created only one root item"), 1) << _log.Text();

  int registered = 0;
  const engine::Subscription added = _manager.ItemAdded().Subscribe([&](Item&) { ++registered; });
  const engine::Subscription removed = _manager.ItemRemoved().Subscribe([&](Item&) { --registered; });
  // 30 cartridges are three stacks of 10. The magazine takes 25, and the 5 that don't fit must not
  // stay registered either.
  const std::vector<ItemPtr> magazines = Create({1, kMagazine, {}, {{{30, kCartridges}}}});
  ASSERT_EQ(magazines.size(), 1u);
  EXPECT_TRUE(magazines[0]->GetComponent<MagazineComponent>()->IsFull());
  EXPECT_EQ(registered, 1);  // the magazine; the stacks of cartridges were used up

  // One piece of content that can't be made spoils the whole description, so no partly filled bag
  // comes back.
  EXPECT_TRUE(Create({1, kBag, {}, {{{1, Id(99)}}}}).empty());
  EXPECT_EQ(_log.Count(LogLevel::Error, "Can't create items from itemWithOptionalContainer"), 1) << _log.Text();
}

TEST_F(ItemCreationTest, RewardsCarryTheirOriginAndStatuses) {
  TrackingComponent purchase(TrackingType::InAppPurchase, Id(50));
  const auto rewards = ItemWithOptionalContainerUtils::CreateRewardsDto(
      std::vector<ItemWithOptionalContainer>{{25, kBolts}, {1, kBag, ItemStatusId::Free, {{{1, kStone}}}}}, _manager,
      &purchase);
  // 25 bolts give three DTOs and the bag gives one, with the stone nested inside it.
  ASSERT_EQ(rewards.size(), 4u);
  const ItemWithContainerDto& bag = rewards.back();
  EXPECT_TRUE(bag.Item.IsInspected);
  const ItemDto& stone = bag.Container->Items->at(0);
  // The stone's own description names no status. It takes Free from the bag around it, and its
  // origin from the argument that covers the whole call.
  EXPECT_EQ(stone.AdditionalData->RetrieveInt("StatusesComponent", "s_ss"), static_cast<int32_t>(ItemStatusId::Free));
  EXPECT_EQ(stone.AdditionalData->RetrieveId("TrackingComponent", "trk_id"), Id(50));

  // The DTO stands for a stack of 10, but the count passed here decides, so 25 pieces come out.
  const auto bolts = ItemWithOptionalContainerUtils::CreateItems(rewards[0], 25, _manager);
  EXPECT_EQ(Quantities(*bolts), (std::vector<int32_t>{10, 10, 5}));
  // Unlike a description, a DTO with contents can be made several times; each copy gets a new id
  // and a stone of its own.
  const auto bags = ItemWithOptionalContainerUtils::CreateItems(bag, 2, _manager);
  ASSERT_EQ(bags->size(), 2u);
  EXPECT_NE(bags->at(0)->Id(), bags->at(1)->Id());
  EXPECT_EQ(bags->at(1)->Container()->ItemsCount(), 1);
}

TEST_F(ItemCreationTest, PresetsGiveRewards) {
  // The unknown id is passed over without ending the list. Each known preset gives bolts and a
  // stone, so the second one starts at index 2.
  const std::vector<core::UniqueId> ids = {kPreset, Id(99), kPreset};
  const auto rewards = ItemPresetUtils::CreateRewardsDto(ids, _presets, _templates, _manager);
  ASSERT_EQ(rewards.size(), 4u);
  EXPECT_EQ(rewards[2].Item.AdditionalData->RetrieveInt("StackableComponent", "quantity"), 3);
  EXPECT_EQ(rewards[3].Item.TemplateId, kStone);
  EXPECT_FALSE(_manager.Has(rewards[3].Item.Id));
}

TEST_F(ItemCreationTest, WeaponsAreFoundReadyToShoot) {
  const ItemPtr rifle = _manager.Create(kRifle), bolts = _manager.Create(kBolts);
  SpawnPointItemsHelper::InitializeItemByDefaults(_manager, *rifle, _templates.GetAllData());
  const auto& firearm = *rifle->GetComponent<FirearmComponent>();
  EXPECT_TRUE(firearm.GetItemInSlot(WeaponSlotType::Sight));
  const Item* magazine = firearm.GetItemInSlot(WeaponSlotType::Magazine);
  ASSERT_TRUE(magazine);
  EXPECT_EQ(magazine->GetComponent<MagazineComponent>()->GetTopCartridgeDataIdAndCount().Count, 25);
  EXPECT_EQ(_manager.Find(magazine->Id()), magazine);
  SpawnPointItemsHelper::InitializeItemByDefaults(_manager, *bolts, _templates.GetAllData());
  EXPECT_EQ(ItemUtils::GetQuantity(*bolts), 10);
  EXPECT_EQ(_log.Events().size(), 0u) << _log.Text();

  // The magazine takes only cartridges that can't be made.
  const ItemPtr odd = MakeItem({}, MagazineComponent({2, 5}));
  // Caliber 2 is matched by kBroken alone, whose missing capacity makes its creation fail.
  SpawnPointItemsHelper::InitializeItemByDefaults(_manager, *odd, _templates.GetAllData());
  EXPECT_TRUE(odd->GetComponent<MagazineComponent>()->IsEmpty());
  EXPECT_EQ(_log.Count(LogLevel::Error, "Stack has no capacity"), 1) << _log.Text();
}

TEST(LootGenerators, DrawNothingWithoutWeight) {
  // The draw is random, so a single run would prove little. When the weights add up to 0, index 0
  // is the fallback.
  for (int i = 0; i < 100; ++i) {
    EXPECT_EQ(ItemAtSpawnPointUtils::ChooseIndex(std::vector<float>{0, 2, 0}), 1);
    EXPECT_EQ(ItemAtSpawnPointUtils::ChooseIndex(std::vector<float>{0, 0}), 0);
  }
}

TEST_F(ItemCreationTest, LootIsDrawnAndPutTogether) {
  int registered = 0;
  const engine::Subscription added = _manager.ItemAdded().Subscribe([&](Item&) { ++registered; });
  const engine::Subscription removed = _manager.ItemRemoved().Subscribe([&](Item&) { --registered; });
  std::unordered_map<core::UniqueId, float> modifiers;
  // A modifier of 0 keeps a template out of the draw by criteria, which leaves the stone.
  // Generators that name a template directly aren't affected, as the rifle and the bags below
  // show.
  for (const auto& itemTemplate : _templates.GetAllData()) modifiers[itemTemplate->Id()] = 0;
  modifiers[kStone] = 1;
  const auto one = [](const core::UniqueId& id, int32_t count = 1) {
    auto generator = std::make_shared<ItemByTemplateId>();
    generator->ItemTemplateId = id;
    generator->MinCount = count;
    generator->MaxCount = count;
    return generator;
  };
  const auto generate = [&](const IItemAtSpawnPoint& generator, bool ignoreRandom = false) {
    std::vector<ItemPtr> generated;
    generator.Generate({_presets, _templates, modifiers, _manager, {}, ignoreRandom}, generated);
    return generated;
  };

  ItemByRandomPreset weapon;
  auto parts = std::make_shared<ItemsByList>();
  parts->Items.assign(3, {one(kCartridges, 10), 1});
  // The order becomes cartridges, mount, magazine, rifle, cartridges, cartridges. Parts come
  // before the weapon they belong to, so putting it together can't depend on the order of the
  // list.
  parts->Items.insert(parts->Items.begin() + 1, {{one(kMount), 1}, {one(kMagazine), 1}, {one(kRifle), 1}});
  weapon.RandomPresets = {{one(kBolts), 0}, {parts, 1}};
  const std::vector<ItemPtr> found = generate(weapon);
  // Six generated items shrink to two: the rifle with its parts, and the leftover cartridges, 30 -
  // 25 = 5.
  ASSERT_EQ(found.size(), 2u);
  const Item* magazine = found[0]->GetComponent<FirearmComponent>()->GetItemInSlot(WeaponSlotType::Magazine);
  ASSERT_TRUE(magazine);
  EXPECT_TRUE(magazine->GetComponent<MagazineComponent>()->IsFull());
  EXPECT_EQ(ItemUtils::GetQuantity(*found[1]), 5) << "the cartridges that don't fit into the magazine";

  registered = 0;
  ItemsByList different;
  different.Items = {{one(kBolts), 1}, {one(kBolts), 1, true}, {one(kStone), 0}};
  EXPECT_EQ(generate(different).size(), 1u);
  // The list returned by generate is gone by now, yet its stack still counts, so letting go of a
  // pointer doesn't unregister an item. The rejected stack has to be removed from the manager
  // explicitly.
  EXPECT_EQ(registered, 1) << "rejected items must not stay registered";

  ItemByContainer box;
  box.Container = one(kBag);
  auto stones = std::make_shared<ItemsByList>();
  stones->Items.assign(5, {one(kStone), 1});
  box.Content = stones;
  // At its default settings the box stays empty, though each stone has a chance of 1; ignoreRandom
  // below is what lets the content in.
  EXPECT_EQ(generate(box)[0]->Container()->ItemsCount(), 0);
  registered = 0;
  EXPECT_EQ(generate(box, true)[0]->Container()->ItemsCount(), 4);
  EXPECT_EQ(registered, 5) << "the fifth stone has no room in the bag";
  box.Container = one(kStone);
  EXPECT_TRUE(generate(box).empty());
  EXPECT_EQ(_log.Count(LogLevel::Error, "Incorrect container"), 1) << _log.Text();

  ItemByCriteria anything;
  EXPECT_EQ(generate(anything)[0]->TemplateId(), kStone);
  anything.ExcludeTags = {1};
  // No template has tags, so excluding one removes nothing, and ignoreRandom brings in even
  // templates with a modifier of 0. Requiring a tag leaves none.
  EXPECT_EQ(generate(anything, true).size(), _templates.GetAllData().size());
  anything.IncludeTags = {2};
  EXPECT_TRUE(generate(anything).empty());
}

TEST_F(ItemCreationTest, ResourcesAreTakenInTheOrderOfTheItems) {
  using namespace ItemAsResourceUtils;
  const std::vector<ItemPtr> owned = Create({30, kBolts});
  const ItemPtr fullBag = Create({1, kBag, {}, {{{1, kStone}}}})[0], emptyBag = _manager.Create(kBag);
  const std::vector<Item*> items = {owned[0].get(), owned[1].get(), owned[2].get(), fullBag.get(), emptyBag.get()};
  const auto stacks = std::span(items).first(3);
  // The result is the amount still missing: 30 bolts cover 25, while the first two stacks leave 25
  // - 20 = 5.
  EXPECT_EQ(CountItemsLeft({kBolts, 25}, stacks), 0);
  EXPECT_EQ(CountItemsLeft({kBolts, 25}, stacks.first(2)), 5);
  EXPECT_EQ(CountTotal(items, kBolts), 30);

  // Stacks are chosen whole, so 25 bolts take three. A shortage still reports what was found: 31
  // gives three stacks and false. Just one of the two bags qualifies, since the other has a stone
  // in it. No resources count as not covered. Two requests for 5 bolts take two stacks, as a stack
  // chosen for one isn't used for the next.
  struct {
    std::vector<ItemAsResource> resources;
    size_t chosen;
    bool areCovered;
  } const cases[] = {{{{kBolts, 25}}, 3, true},
                     {{{kBolts, 10}}, 1, true},
                     {{{kBolts, 31}}, 3, false},
                     {{{kBag, 1}}, 1, true},
                     {{{kBag, 2}}, 1, false},
                     {{}, 0, false},
                     {{{kBolts, 5}, {kBolts, 5}}, 2, true}};
  for (const auto& test : cases) {
    std::vector<core::UniqueId> chosen;
    EXPECT_EQ(FindItemsToConsume(items, test.resources, &chosen), test.areCovered);
    EXPECT_EQ(chosen.size(), test.chosen);
  }

  // The inventory holds a page with four places.
  const ItemPtr inventory = MakeBag(1, 1), page = _manager.Create(kBag);
  ASSERT_TRUE(inventory->Container()->AddItem(*page));
  auto fits = [&](int32_t multiplier, const std::vector<ItemAsResource>& resources) {
    return HasEnoughSpaceFor(multiplier, resources, inventory->Container(), _manager);
  };
  // Four places with 10 bolts each hold 40; the 41st would need a fifth stack.
  EXPECT_TRUE(fits(1, {{kBolts, 40}}));
  EXPECT_FALSE(fits(1, {{kBolts, 41}}));
  // 2 x 2 stones already fill the page, so the template that can't be made and the unknown one
  // must take no place.
  EXPECT_TRUE(fits(2, {{kStone, 2}, {kBroken, 5}, {Id(99), 1}}));
  EXPECT_FALSE(fits(3, {{kStone, 2}}));
  // The product, 4 * 10^18, is far beyond int32_t; if it wrapped around, it could seem to fit.
  EXPECT_FALSE(fits(2000000000, {{kStone, 2000000000}}));
  EXPECT_FALSE(fits(1, {}));
  // A stash without pages offers the places of its own grid.
  const ItemPtr stash = MakeBag(1, 2);
  EXPECT_TRUE(HasEnoughSpaceFor(1, std::vector<ItemAsResource>{{kStone, 2}}, stash->Container(), _manager));
  EXPECT_FALSE(HasEnoughSpaceFor(1, std::vector<ItemAsResource>{{kStone, 3}}, stash->Container(), _manager));
}

TEST(Currency, IsCountedWhereverItLies) {
  // The inventory starts as null, so the first check covers an account without one and expects 0.
  struct Storage final : IAccountStorage {
    Equipment* GetEquipment() const override { return nullptr; }
    IItemsContainer* GetInventory() const override { return inventory; }
    IItemsContainer* inventory = nullptr;
  } account;
  EXPECT_EQ(CurrencyTypeUtils::GetCurrencyAmount(account, CurrencyType::Zazoru), 0);
  const ItemPtr stash = MakeBag(4, 4), purse = MakeBag(1, 1), stone = MakeItem(1, 1);
  auto makeCoins = [](int32_t amount) {
    ItemPtr coins = MakeItem({}, CurrencyComponent(), StackableComponent({1000}));
    coins->GetComponent<StackableComponent>()->SetQuantity(amount);
    return coins;
  };
  for (const ItemPtr& item : {purse, stone, makeCoins(500)}) ASSERT_TRUE(stash->Container()->AddItem(*item));
  // The pointer from makeCoins ends with this statement, so the container has to keep the coins
  // alive. They lie one level deeper than the other 500, and both amounts are expected in the
  // total.
  ASSERT_TRUE(purse->Container()->AddItem(*makeCoins(250)));
  account.inventory = stash->Container();
  EXPECT_EQ(CurrencyTypeUtils::GetCurrencyAmount(account, CurrencyType::Zazoru), 750);

  core::MetaEventManager events;
  std::vector<std::pair<PriceDto, int32_t>> spent;
  events.Subscribe<CurrencySpentEventArgs>(
      [&](const CurrencySpentEventArgs& e) { spent.emplace_back(e.SpentCurrencies, e.GetPlayerId()); }, &events);
  // A single resource becomes a price with one entry, and without a player id the event carries
  // -1. The next call shows that an empty price is published too.
  EventPublisherUtils::PublishCurrencySpentEvents(events, Id(1), Id(2), ItemAsResource{Id(3), 5});
  EventPublisherUtils::PublishCurrencySpentEvents(events, Id(1), Id(2), PriceDto(), 7);
  events.ProcessEvents();
  EXPECT_EQ(spent, (decltype(spent){{PriceDto{{{Id(3), 5}}}, -1}, {PriceDto(), 7}}));
}

TEST(UnlockRequirementChecker, NamesTheFirstMissingRequirement) {
  // Plays all three checkers: levels up to 5 are reached, quest 1 is done, and modules count as
  // built up to level 2.
  struct Account final : IAccountChecker, IQuestChecker, IShelterModuleChecker {
    bool IsLevelReached(int32_t level) const override { return level <= 5; }
    bool IsCompleted(const core::UniqueId& questId) const override { return questId == Id(1); }
    bool IsReadyToGiveReward(const core::UniqueId&) const override { return false; }
    bool IsStageCompleted(const core::UniqueId&, int32_t) const override { return false; }
    bool IsShelterModuleBuilt(const BuiltLeveledShelterModule& module) const override { return module.MinLevel < 3; }
    bool IsShelterModuleBuilt(const BuiltLeveledShelterModule&, ShelterModuleStatus) const override { return false; }
  } const account;
  const engine::Logger kLog = engine::Logger::Get("Caller");
  const UnlockRequirementChecker checker(account, account, account, &kLog);
  // Checks run in the order level, quests, modules and stop at the first failure. The third case
  // also misses quest 2, and the fourth also misses quest 3, but each logs one message.
  const std::vector<std::pair<UnlockRequirement, std::string>> cases = {
      {{}, ""},
      {{5, {{Id(1)}}, {{{Id(7), 2}}}}, ""},
      {{6, {{Id(2)}}}, "Account didn't reach required level (Required=6)"},
      {{5, {{Id(1), Id(2), Id(3)}}}, "Quest didn't complete (QuestId=" + Id(2).ToString() + ")"},
      {{5, {}, {{{Id(7), 3}}}}, "Shelter module didn't build or low level"},
  };
  for (const auto& [requirement, problem] : cases) {
    LogCapture log;
    EXPECT_EQ(checker.CheckAll(requirement), problem.empty());
    EXPECT_EQ(log.Events().size(), problem.empty() ? 0u : 1u);
    EXPECT_EQ(log.Count(LogLevel::Error, problem), problem.empty() ? 0 : 1) << log.Text();
  }
  // The index picks from quests 1, 2 and 3: the first is done, the second is not, and index 3 lies
  // past the end, where nothing is required.
  EXPECT_TRUE(checker.CheckCompletedQuest(cases[3].first, 0));
  EXPECT_FALSE(checker.CheckCompletedQuest(cases[3].first, 1));
  EXPECT_TRUE(checker.CheckCompletedQuest(cases[3].first, 3));
}

}  // namespace items
