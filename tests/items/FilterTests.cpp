/*
 * Checks item filters, which decide whether an item or a list of items passes under one of three
 * policies: all, any or none. Many filters are written as short JSON text that ReadFilter turns
 * into objects, so reading is tested along with judging; others are built directly in C++. The
 * fixture registers the types first, because the text names them. One table covers single filters,
 * and the later tests cover empty lists, groups, the reported culprit, counting, containers and
 * loaded weapons.
 */
#include <gtest/gtest.h>

#include "MakeItem.h"
#include "engine/serial/Json.h"
#include "engine/serial/TypeNames.h"
#include "engine/testing/ManualClock.h"
#include "items/Register.h"
#include "items/account/AccountComponent.h"
#include "items/components/AccessComponents.h"
#include "items/components/AttributeComponents.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/FirearmComponent.h"
#include "items/components/MagazineComponent.h"
#include "items/components/OriginComponents.h"
#include "items/components/SessionInfoComponent.h"
#include "items/components/StackableComponent.h"
#include "items/filters/CountFilter.h"
#include "items/filters/FilterGroups.h"
#include "items/filters/ItemComponentFilter.h"
#include "items/filters/ItemStateFilters.h"
#include "items/model/StatusesComponent.h"

namespace items {

namespace {

// Reads a filter in the form of design data, with the names of classes after "@".
ItemsFilterPtr ReadFilter(const std::string& text) {
  // WithTypeIds resolves the names after "@", so the types must be registered before this runs.
  // The Design options affect results too: a zero in the text counts as missing, which
  // LooksAroundAnItem relies on.
  return engine::FromJson<ItemsFilterPtr>(engine::WithTypeIds(text), engine::JsonOptions::Design());
}

ItemPtr MakeStack(int32_t quantity) {
  ItemPtr stack = MakeItem({}, StackableComponent({.StackCapacity = 100}));
  stack->GetComponent<StackableComponent>()->SetQuantity(quantity);
  return stack;
}

// Knows one float and one boolean attribute and answers nullopt for the rest. The table uses both
// sides: a minimum of 40 is met exactly by the 40 here, and a maximum of 5 passes for an attribute
// without a value.
class AttributeHost final : public IReadOnlyAttributeHost {
 public:
  std::optional<float> TryGetFloatValue(AttributeId id) const override {
    return id == AttributeId::CarryingWeightLimit ? std::optional(40.0f) : std::nullopt;
  }
  std::optional<float> TryGetFloatBaseValue(AttributeId id) const override { return TryGetFloatValue(id); }
  std::optional<bool> TryGetBooleanValue(AttributeId id) const override {
    return id == AttributeId::MiniMapAbility ? std::optional(true) : std::nullopt;
  }
  void GatherAllAttributeModificationSources(AttributeModificationsSourceGroup&) const override {}
};

class FilterTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { RegisterTypes(engine::TypeRegistry::Shared()); }

  // Owns the stacks that _items points to. Members are initialized in the order of declaration, so
  // this one must stay first. Each test gets its own fixture and may put the stacks into bags
  // without disturbing another test.
  const std::vector<ItemPtr> _twoPairs = {MakeStack(2), MakeStack(2)};
  const std::vector<Item*> _items = {_twoPairs[0].get(), _twoPairs[1].get()};
};

}  // namespace

// Results of each filter with the policies all, any and none: 1 for an item that passes.
TEST_F(FilterTest, EachFilterAppliesPoliciesInItsWay) {
  // Fixes the time, so the bounds can be tried to the second: a start at 12:00:00 is met by the
  // same instant, and an end at 11:59:59 is just missed.
  engine::ManualClock clock(*engine::UtcTime::Parse("2026-05-01T12:00:00Z"));
  const core::UniqueId place = core::UniqueId::New();
  const AttributeHost attributes;

  // Shows what filters answer when the component they ask for is absent. Many then fail under each
  // policy ("000"), even under none, while the spawn point and position filters treat the lack as
  // a plain no ("001").
  const ItemPtr plain = MakeItem(1, 1);
  const ItemPtr rifle = MakeItem({}, CategoryComponent({.CategoryId = 7, .SubCategoryId = 3}),
                                 TagComponent({.Tags = {1, 2}}), FirearmComponent([] {
                                   FirearmComponentData data;
                                   data.Type = 4;
                                   data.CaliberType = 5;
                                   return data;
                                 }()));
  // Condition 3 and durability 50 of 100 sit on the edges of the cases: a range from 3 to 3
  // includes 3, and the share of 0.5 meets 0.5 but not 0.51. Where _perfectCondition is false, a
  // minimum of 4 doesn't reject the 3.
  const ItemPtr worn = MakeItem({}, ConditionComponent(), DurabilityComponent({.MaxDurability = 100}));
  worn->GetComponent<ConditionComponent>()->SetValue(3);
  worn->GetComponent<DurabilityComponent>()->SetDurability(50);
  const ItemPtr arm = MakeItem({}, BodyPartComponent({.BodyPartId = 6, .MaxHealth = 50}));
  arm->GetComponent<BodyPartComponent>()->Set({.Status = BodyPartStatus::Damaged | BodyPartStatus::Leaking});
  const ItemPtr found = MakeItem({}, FromSpawnPointComponent());
  found->GetComponent<FromSpawnPointComponent>()->SetFromSpawnPointId(place);
  const ItemPtr gift = MakeItem(1, 1);
  gift->GetComponent<StatusesComponent>()->AddStatuses(ItemStatusId::Free | ItemStatusId::Mint);
  const ItemPtr account = MakeItem({}, AccountComponent(), AttributeHostComponent());
  account->GetComponent<AccountComponent>()->AccountLevel = 10;
  AccountCounters& counters = account->GetComponent<AccountComponent>()->Counters;
  counters.SetValue(CounterType::SessionSurvivedCount, 4);
  counters.AddToValue<PermanentAccountCounters>(CounterType::KilledEntities, 3);  // as after a raid
  // The component gets a plain address, so the host has to outlive the account; it does, being
  // declared earlier in this function.
  account->GetComponent<AttributeHostComponent>()->SetAttributeHost(&attributes);
  const ItemPtr session = ItemUtils::CreateSessionInfoItem(4);
  using RestrictionMode = SessionEntranceRestrictionComponent::RestrictionMode;
  const ItemPtr restricted =
      MakeItem({}, SessionEntranceRestrictionComponent({RestrictionMode::OnlyWhenInOtherContainer}));

  // The filter is an unfinished piece of JSON without its closing brace, so that the loop can
  // append a policy. The item refers to one of the pointers above, and the answers hold one digit
  // for each of the policies 0, 1 and 2.
  struct Case {
    std::string filter;
    const ItemPtr& item;
    std::string_view answers;
  };
  // "110" is a match and "001" a mismatch, which the none policy accepts. "010" means that a part
  // of the listed values matched, as tags [1, 9] do on an item tagged 1 and 2. "000" means there
  // was nothing to judge. A tag filter without a list gives "101": all and none hold for no
  // values, any doesn't.
  const Case cases[] = {
      {R"(@ItemCategoryFilter, "_itemCategoryIds": [6, 7])", rifle, "110"},
      {R"(@ItemCategoryFilter, "_itemCategoryIds": [6])", rifle, "001"},
      {R"(@ItemCategoryFilter, "_itemCategoryIds": [7])", plain, "000"},
      {R"(@ItemSubCategoryFilter, "_itemSubCategoryIds": [3])", rifle, "110"},
      {R"(@ItemCaliberFilter, "_caliberTypes": [5])", rifle, "110"},
      {R"(@ItemWeaponTypeFilter, "_weaponTypes": [5])", rifle, "001"},
      {R"(@ItemWeaponTypeFilter, "_weaponTypes": [5])", plain, "000"},
      {R"(@ItemTagFilter, "_tagList": [1, 2])", rifle, "110"},
      {R"(@ItemTagFilter, "_tagList": [1, 9])", rifle, "010"},
      {R"(@ItemTagFilter)", rifle, "101"},
      {R"(@ItemTagFilter)", plain, "000"},
      {R"(@ItemComponentFilter, "_componentTypeNames": ["FirearmComponent", "TagComponent"])", rifle, "110"},
      {R"(@ItemComponentFilter, "_componentTypeNames": ["NoSuchComponent"])", rifle, "001"},
      {R"(@ItemSelfStatusesFilter, "_statuses": 6)", gift, "010"},
      {R"(@ItemSelfStatusesFilter)", gift, "101"},
      {R"(@ItemCompositeStatusesFilter, "_statuses": 3)", gift, "110"},
      {R"(@ItemMintFilter)", gift, "110"},
      {R"(@ItemMintFilter)", plain, "001"},
      {R"(@ItemConditionFilter, "_perfectCondition": false, "_minCondition": 4)", worn, "110"},
      {R"(@ItemConditionFilter, "_minCondition": 3, "_maxCondition": 3)", worn, "110"},
      {R"(@ItemConditionFilter, "_maxCondition": 2.5)", worn, "001"},
      {R"(@ItemConditionFilter)", plain, "000"},
      {R"(@DurabilityFilter, "_minDurabilityPercent": 0.5)", worn, "110"},
      {R"(@DurabilityFilter, "_minDurabilityPercent": 0.51)", worn, "001"},
      {R"(@BodyPartIdFilter, "_ids": [6])", arm, "110"},
      {R"(@BodyPartStatusFilter, "_statuses": [1, 4])", arm, "110"},
      {R"(@BodyPartStatusFilter, "_statuses": [0, 1])", arm, "010"},
      {R"(@ItemFromSpawnPointFilter, "_spawnPointIds": [")" + place.ToString() + "\"]", found, "110"},
      {R"(@ItemFromSpawnPointFilter)", plain, "001"},
      {R"(@ItemPositionFilter)", plain, "001"},
      {R"(@ParentFilter, "_includeItem": true, "_filter": {"$type": @TrueFilter})", plain, "110"},
      {R"(@ParentFilter, "_filter": {"$type": @TrueFilter})", plain, "000"},
      {R"(@AccountLevelFilter, "_minAccountLevel": 10)", account, "110"},
      {R"(@AccountLevelFilter, "_minAccountLevel": 11)", account, "001"},
      {R"(@AccountLevelFilter)", plain, "000"},
      {R"(@SessionSurvivedCountFilter, "_maxAmount": 3)", account, "001"},
      {R"(@SessionNumberFilter, "_minSessionNumber": 0)", account, "110"},
      {R"(@AccountCountersFilter, "_minValue": 4, "_maxValue": 4, "_counterType": 1)", account, "110"},
      {R"(@AccountCountersFilter, "_minValue": 3, "_maxValue": 3, "_counterType": 9)", account, "110"},
      {R"(@AttributeFilter, "_minAttributeValue": 40, "_attributeId": 20)", account, "110"},
      {R"(@AttributeFilter, "_maxAttributeValue": 5, "_attributeId": 1)", account, "110"},
      {R"(@AttributeFilter, "_isBooleanValue": true, "_attributeId": 52)", account, "110"},
      {R"(@AttributeFilter, "_isBooleanValue": true, "_attributeId": 20)", account, "001"},
      {R"(@AttributeModifierFilter, "_attributeModificationIds": [1])", account, "001"},
      {R"(@AttributeModifierFilter)", plain, "000"},
      {R"(@PlayersCountFilter, "_minPlayersCount": 2, "_maxPlayersCount": 4)", session, "110"},
      {R"(@PlayersCountFilter, "_minPlayersCount": 5)", session, "001"},
      {R"(@PlayersCountFilter)", account, "000"},
      {R"(@DateTimeFilter, "_fromUtc": "2026-05-01T12:00:00Z")", plain, "110"},
      {R"(@DateTimeFilter, "_toUtc": "2026-05-01T11:59:59Z")", plain, "001"},
      {R"(@SessionEntranceRestrictionFilter)", restricted, "001"},
      {R"(@SessionEntranceRestrictionFilter)", plain, "000"},
  };
  for (const Case& c : cases) {
    std::string answers;
    for (const int policy : {0, 1, 2}) {
      const auto filter =
          ReadFilter("{\"$type\": " + c.filter + ", \"_filterPolicy\": " + std::to_string(policy) + "}");
      answers += filter->IsCompatible(*c.item) ? '1' : '0';
    }
    EXPECT_EQ(answers, c.answers) << c.filter;
  }
}

TEST_F(FilterTest, EmptyListsAreJudgedByThePolicy) {
  const auto leaf = ReadFilter(R"({"$type": @ItemMintFilter, "_filterPolicy": 2})");
  const auto everything = ReadFilter(R"({"$type": @TrueFilter})");
  const auto noItems = ReadFilter(R"({"$type": @CountFilter, "_comparison": 9})");
  // The policy passed as an argument decides, not the filter's own: leaf carries policy 2
  // throughout, yet its answer changes. With no item to pass, leaf holds just under none;
  // TrueFilter is the reverse, and CountFilter fails just under any.
  for (const FilterPolicy policy : {FilterPolicy::WithAll, FilterPolicy::WithAny, FilterPolicy::WithNone}) {
    EXPECT_EQ(leaf->IsCompatible({}, policy), policy == FilterPolicy::WithNone);
    EXPECT_EQ(everything->IsCompatible({}, policy), policy != FilterPolicy::WithNone);
    EXPECT_EQ(noItems->IsCompatible({}, policy), policy != FilterPolicy::WithAny);
  }
}

TEST_F(FilterTest, ARequirementMayBeMetByDifferentItems) {
  const ItemPtr account = MakeItem({}, AccountComponent()), key = MakeItem({}, TagComponent({.Tags = {1}}));
  account->GetComponent<AccountComponent>()->AccountLevel = 10;
  const std::vector<Item*> items = {account.get(), key.get()};
  const std::string members = R"(, "_filtersList": [{"$type": @AccountLevelFilter, "_minAccountLevel": 10},
                                                    {"$type": @ItemTagFilter, "_tagList": [1]}]})";
  // This group lets different items satisfy its members: the account has the level and the key has
  // the tag. ItemsFilterGroup needs one item that satisfies both, and there is none.
  EXPECT_TRUE(ReadFilter(R"({"$type": @ItemListFilterGroup)" + members)->IsCompatible(items, FilterPolicy::WithAny));
  EXPECT_FALSE(ReadFilter(R"({"$type": @ItemsFilterGroup)" + members)->IsCompatible(items, FilterPolicy::WithAny));
}

TEST_F(FilterTest, NullAmongFiltersDecidesNothing) {
  // Both ways of misreading a null are tried. Taken as a pass, it would make the any group succeed
  // despite its failing member; taken as a failure, it would make the all group fail despite its
  // passing member.
  for (const std::string group : {"@ItemsFilterGroup", "@ItemListFilterGroup"})
    for (const bool passes : {true, false}) {
      const std::string member = passes ? R"({"$type": @TrueFilter})" : R"({"$type": @ItemTagFilter, "_tagList": [1]})";
      for (const std::string policy : {"0", "1"}) {
        const auto filter = ReadFilter(R"({"$type": )" + group + R"(, "_filterPolicy": )" + policy +
                                       R"(, "_filtersList": [null, )" + member + ", null]}");
        EXPECT_EQ(filter->IsCompatible(*_items[0]), passes) << group << policy;
      }
    }
}

TEST_F(FilterTest, ReportsTheInnermostFailingFilter) {
  const auto mint = std::make_shared<ItemMintFilter>();
  const auto inner = std::make_shared<ItemsFilterGroup>(
      FilterPolicy::WithAll, std::vector<ItemsFilterPtr>{std::make_shared<TrueFilter>(), mint});
  // The plain item passes TrueFilter but not mint, so the inner group fails and the outer one with
  // it. The report has to look through both groups and name the leaf, which is compared by
  // address.
  const ItemsFilterGroup outer(FilterPolicy::WithAny, {inner});
  const FilterResult result = IsCompatibleDetailed(outer, *MakeItem(1, 1));
  EXPECT_FALSE(result.IsCompatible);
  EXPECT_EQ(result.IncompatibleFilter, mint.get());
}

TEST_F(FilterTest, CountFilterCountsStacksAndContentsOfBags) {
  const auto threeOrMore = std::make_shared<CountFilter>(nullptr, FilterComparisonType::GreaterOrEqual, 3, false);
  EXPECT_TRUE(threeOrMore->IsCompatible(_items, FilterPolicy::WithAll));
  // The stacks add up to 4 when the filter is asked directly, but within the group the same list
  // fails, so the group doesn't hand on that sum. Each stack alone has 2, less than 3.
  EXPECT_FALSE(ItemListFilterGroup(FilterPolicy::WithAll, {threeOrMore}).IsCompatible(_items, FilterPolicy::WithAll));

  const ItemPtr bag = MakeBag(2, 2), pouch = MakeBag(1, 1);
  ASSERT_TRUE(bag->Container()->AddItem(*pouch) && pouch->Container()->AddItem(*_items[0]) &&
              bag->Container()->AddItem(*_items[1]));
  const auto stacks =
      std::make_shared<ItemComponentFilter>(FilterPolicy::WithAny, std::vector<std::string>{"StackableComponent"});
  // With true as the last argument, contents are counted down into the pouch: 2 + 2 = 4. Without a
  // filter the bag and the pouch add one each, giving 6. With false just the bag is judged, and as
  // it isn't stackable the count is 0.
  EXPECT_TRUE(CountFilter(stacks, FilterComparisonType::Equal, 4, true).IsCompatible(*bag));
  EXPECT_TRUE(CountFilter(nullptr, FilterComparisonType::Equal, 6, true).IsCompatible(*bag));
  EXPECT_TRUE(CountFilter(stacks, FilterComparisonType::Equal, 0, false).IsCompatible(*bag));
}

TEST_F(FilterTest, LooksAroundAnItem) {
  const ItemPtr bag = MakeBag(2, 1), pouch = MakeBag(1, 1), coin = MakeItem({}, TagComponent({.Tags = {1}}));
  ASSERT_TRUE(bag->Container()->AddItem(*pouch, Cell{1, 0}) && pouch->Container()->AddItem(*coin));
  // The coin lies in the pouch and not directly in the bag, so the search has to go through nested
  // containers.
  EXPECT_TRUE(
      ReadFilter(R"({"$type": @ItemContainsFilter, "_itemsFilter": {"$type": @ItemTagFilter, "_tagList": [1]}})")
          ->IsCompatible(*bag));
  EXPECT_FALSE(ReadFilter(R"({"$type": @ItemContainsFilter})")->IsCompatible(*bag));
  EXPECT_TRUE(ReadFilter(R"({"$type": @ItemPositionFilter, "_position": {"I": 1}})")->IsCompatible(*pouch));
  // Zeros in files count as missing, so this filter asks for no cell.
  const std::string firstCell = R"({"$type": @ItemPositionFilter, "_position": {"I": 0, "J": 0}, "_filterPolicy": )";
  // The coin does lie in the first cell, the single one of its pouch. Still, all fails and none
  // passes, because no position is left to compare.
  EXPECT_FALSE(ReadFilter(firstCell + "0}")->IsCompatible(*coin));
  EXPECT_TRUE(ReadFilter(firstCell + "2}")->IsCompatible(*coin));
}

TEST_F(FilterTest, CountsTheCartridgesOfAWeapon) {
  const auto loaded = ReadFilter(R"({"$type": @AmmoInMagazineFilter, "_comparison": 9, "_count": 1})");
  const ItemPtr rifle =
      MakeItem({}, FirearmComponent([] {
                 FirearmComponentData data;
                 data.ModificationSlots = {{.Type = WeaponSlotType::Magazine, .IsRequiredToEquip = true}};
                 return data;
               }()));
  const auto complete = ReadFilter(R"({"$type": @FirearmRequiredPartsEquippedFilter})");
  // A weapon without a magazine counts as having no cartridges. An empty magazine then completes
  // the required slot but leaves the count at 0, so the two filters part ways below.
  EXPECT_FALSE(loaded->IsCompatible(*rifle));
  EXPECT_FALSE(complete->IsCompatible(*rifle));

  const ItemPtr magazine = MakeItem({}, MagazineComponent({.Capacity = 5}));
  ASSERT_TRUE(rifle->Container()->AddItem(*magazine));
  EXPECT_FALSE(loaded->IsCompatible(*rifle));
  EXPECT_TRUE(complete->IsCompatible(*rifle));
  // This stack has no cartridge component, yet ForceLoadCartridge takes it, and one piece meets
  // the count of 1. The filter then accepts the rifle through its magazine as well as the magazine
  // itself.
  magazine->GetComponent<MagazineComponent>()->ForceLoadCartridge(*MakeStack(1));
  EXPECT_TRUE(loaded->IsCompatible(*rifle));
  EXPECT_TRUE(loaded->IsCompatible(*magazine));
}

}  // namespace items
