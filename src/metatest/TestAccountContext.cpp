/*
 * Provides the design data and the account that tests of the meta side work with. JSON texts hold
 * small sets of records, which refer to each other by id. The first call of TestDesignData::Get
 * registers the types and loads each text into its repository, and later calls share the result. A
 * TestAccount joins its own state with these repositories through GetParts and GetRepositories,
 * while Equip and Build put items in place directly. IdOf and TestRecipe look records up by
 * position, so the order within the texts matters as much as the ids.
 */
#include "metatest/TestAccountContext.h"

#include "core/Register.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/base/Error.h"
#include "engine/serial/TypeNames.h"
#include "items/Register.h"
#include "items/components/ShelterComponents.h"
#include "meta/Register.h"
#include "meta/attributes/AttributeHostRefresher.h"
#include "meta/quests/availability/QuestAvailabilityConditions.h"
#include "meta/state/BaseMissionData.h"

namespace meta {
namespace {

// IdOf finds a template by its position, so add new ones at the end: one inserted earlier would
// shift all that follow. For most of the 37 templates the number at the end of the id is also the
// position. The exceptions are the 13th and the 19th, which have ids of another form, and the 34th
// and 35th, which end in ca and cb. A name after @ is not JSON; WithTypeIds has to replace it
// before the text is parsed.
constexpr std::string_view kTestTemplates = R"([
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000001",
    "_components": [{"$type": @BaseComponent}, {"$type": @AccountComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000002",
    "_components": [{"$type": @BaseComponent}, {"$type": @ShelterComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 4, "Height": 4}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000003",
    "_components": [{"$type": @BaseComponent}, {"$type": @ShelterModuleComponent},
    {"$type": @PowerGeneratorComponent, "_data": {"MaxModulesCount": 2}},
    {"$type": @DurabilityComponent, "_data": {"MaxDurability": 10}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000004",
    "_components": [{"$type": @BaseComponent},
    {"$type": @ShelterModuleComponent, "_data": {"IsPowerGeneratorCompatible": true}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000005",
    "_components": [{"$type": @BaseComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 10, "Height": 10}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000006",
    "_components": [{"$type": @BaseComponent}, {"$type": @NotWipeableComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 4, "Height": 4}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000007",
    "_components": [{"$type": @BaseComponent}, {"$type": @TrackingComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 4, "Height": 4}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000008",
    "_components": [{"$type": @BaseComponent}, {"$type": @NotWipeableComponent},
    {"$type": @StackableComponent, "_data": {"StackCapacity": 60}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000009",
    "_components": [{"$type": @BaseComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000010",
    "_components": [{"$type": @BaseComponent, "_data": {"Mass": 30}}, {"$type": @ConditionComponent},
    {"$type": @BodyPartComponent, "_data": {"BodyPartId": 1, "MaxHealth": 100, "HealthMultiplierForDead": 0.25}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000011",
    "_components": [{"$type": @BaseComponent}, {"$type": @TrackingComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 2, "Height": 2}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000012",
    "_components": [{"$type": @BaseComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 10, "Height": 501}}}]},
  {"$type": @Item, "_id": "b4149a55-0e3a-4349-9486-2fc327726860", "_components": [{"$type": @BaseComponent},
    {"$type": @EquipmentComponent, "_data": {
      "DefaultBodyPartTemplateIds": ["00000000-0000-0000-0000-000000000010"]}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000014",
    "_components": [{"$type": @BaseComponent}, {"$type": @CategoryComponent, "_data": {"CategoryId": 5}},
    {"$type": @FirearmComponent, "_data": {"CaliberType": 1, "ModificationSlots": [
      {"Type": 3, "ItemsFilter": {"$type": @ItemComponentFilter, "_componentTypeNames": ["SilencerComponent"]}},
      {"Type": 1, "ItemsFilter": {"$type": @ItemComponentFilter, "_componentTypeNames": ["MagazineComponent"]}}]}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000015",
    "_components": [{"$type": @BaseComponent},
    {"$type": @MagazineComponent, "_data": {"CaliberType": 1, "Capacity": 30}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000016",
    "_components": [{"$type": @BaseComponent}, {"$type": @CartridgeComponent, "_data": {"CaliberType": 1}},
    {"$type": @StackableComponent, "_data": {"StackCapacity": 40}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000017",
    "_components": [{"$type": @BaseComponent}, {"$type": @CurrencyComponent},
    {"$type": @StackableComponent, "_data": {"StackCapacity": 1000}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000018",
    "_components": [{"$type": @BaseComponent}, {"$type": @StackableComponent, "_data": {"StackCapacity": 10}},
    {"$type": @BasePriceComponent, "_data": {"Price": {"Items": [
      {"ItemTemplateId": "00000000-0000-0000-0000-000000000017", "Count": 10}]}}}]},
  {"$type": @Item, "_id": "71ada3a7-37ef-4aa7-8011-0b00447440cf",
    "_components": [{"$type": @BaseComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 10, "Height": 10}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000020",
    "_components": [{"$type": @BaseComponent},
    {"$type": @ShopTemplateComponent, "_data": {"ShopTemplateId": "00000000-0000-0000-0008-000000000001"}},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 4, "Height": 4}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000021",
    "_components": [{"$type": @BaseComponent},
    {"$type": @ShelterModuleComponent, "_data": {"IsPowerGeneratorCompatible": true}},
    {"$type": @InventoryPagesComponent, "_data": {"NewPageTemplates": ["00000000-0000-0000-0000-000000000007"]}},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 2, "Height": 2}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000022", "_components": [{"$type": @BaseComponent},
    {"$type": @InAppPurchaseComponent, "_data": {"Sku": "stash"}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000023", "_components": [{"$type": @BaseComponent},
    {"$type": @InAppPurchaseComponent, "_data": {"Sku": "stash-sale", "IsOffer": true,
      "BaseInAppPurchaseId": "00000000-0000-0000-0000-000000000022"}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000024", "_components": [{"$type": @BaseComponent},
    {"$type": @InAppPurchaseComponent, "_data": {"Sku": "gift-late", "PaymentType": 2, "Priority": 2}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000025", "_components": [{"$type": @BaseComponent},
    {"$type": @InAppPurchaseComponent, "_data": {"Sku": "gift", "PaymentType": 2, "Priority": 1}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000026", "_components": [{"$type": @BaseComponent},
    {"$type": @InAppPurchaseComponent, "_data": {"Sku": "supplies", "PaymentType": 1}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000027", "_components": [
    {"$type": @BaseComponent, "_data": {"Size": {"Width": 1, "Height": 3}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000028", "_components": [
    {"$type": @BaseComponent, "_data": {"Size": {"Width": 2, "Height": 2}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000029", "_components": [{"$type": @BaseComponent},
    {"$type": @AuthenticatorChipComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000030",
    "_components": [{"$type": @BaseComponent}, {"$type": @CartridgeComponent, "_data": {"CaliberType": 2}},
    {"$type": @StackableComponent, "_data": {"StackCapacity": 40}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000031",
    "_components": [{"$type": @BaseComponent}, {"$type": @ConditionComponent},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 2, "Height": 2}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000032",
    "_components": [{"$type": @BaseComponent}, {"$type": @DurabilityComponent, "_data": {"MaxDurability": 10}},
    {"$type": @ConditionRestoreKitComponent, "_data": {"RestorePower": 1}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000033",
    "_components": [{"$type": @BaseComponent}, {"$type": @SessionEntranceRestrictionComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-0000000000ca",
    "_components": [{"$type": @BaseComponent}, {"$type": @ShelterModuleComponent},
    {"$type": @EventCalendarsModuleComponent, "_data": {
      "EventCalendarItemTemplateId": "00000000-0000-0000-0000-0000000000cb"}},
    {"$type": @SimpleContainerComponent, "_data": {"Size": {"Width": 1, "Height": 1}, "AllowExpand": true}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-0000000000cb",
    "_components": [{"$type": @BaseComponent}, {"$type": @EventCalendarComponent}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000036",
    "_components": [{"$type": @BaseComponent}, {"$type": @FleaMarketCategory, "_readonlyData": {
      "ItemsFilter": {"$type": @ItemTemplateIdFilter, "_templateIds": ["00000000-0000-0000-0000-000000000037"]}}}]},
  {"$type": @Item, "_id": "00000000-0000-0000-0000-000000000037",
    "_components": [{"$type": @BaseComponent}, {"$type": @FleaMarketCategory, "_readonlyData": {
      "ItemsFilter": {"$type": @ItemTemplateIdFilter, "_filterPolicy": 1, "_templateIds": [
        "00000000-0000-0000-0000-000000000008", "00000000-0000-0000-0000-000000000018"]}}}]}
])";

// Refers to templates by id: the 4th is the default module, the 2nd the shelter and the 1st the
// account. The account's template is named in kTestConstants too, so change both together. The
// market's categories begin at the 36th template, whose filter leads to the 37th, and that one
// lists the 8th and the 18th.
constexpr std::string_view kTestParameters = R"({
  "DefaultShelterModuleItemTemplateId": "00000000-0000-0000-0000-000000000004",
  "DefaultShelterItemTemplateId": "00000000-0000-0000-0000-000000000002",
  "MarketCategories": "00000000-0000-0000-0000-000000000036", "MarketCategoryRarity": 3,
  "AccountTemplateId": "00000000-0000-0000-0000-000000000001"
})";

// The first stands in every shelter. Its second level takes 10 cartridges and a piece of rubbish, and lets the account
// carry more. The next is for accounts of level 5, one can't be built yet, and the last is switched off.
constexpr std::string_view kTestFoundations = R"([
  {"Id": "00000000-0000-0000-0002-000000000001", "BuildPerLevelRequirements": [{}, {
    "BuildDuration": 600, "ItemTemplateId": "00000000-0000-0000-0000-000000000021",
    "RequiredItems": [{"ItemTemplateId": "00000000-0000-0000-0000-000000000016", "Count": 10},
                      {"ItemTemplateId": "00000000-0000-0000-0000-000000000009", "Count": 1}],
    "AttributeModifiers": [{"$type": @AttributeAbsoluteModifier, "AttributeId": 20, "AbsoluteChange": 5}]}]},
  {"Id": "00000000-0000-0000-0002-000000000002", "BuildPerLevelRequirements": [{"MinAccountLevel": 5},
    {"MinAccountLevel": 5, "ItemTemplateId": "00000000-0000-0000-0000-000000000021"}]},
  {"Id": "00000000-0000-0000-0002-000000000003", "BuildPerLevelRequirements": []},
  {"Id": "00000000-0000-0000-0002-000000000004", "BuildPerLevelRequirements": [{"MinAccountLevel": 61}]}
])";

// The first block has no modules, the second has the first foundation and the third has the second
// one. The third and fourth foundations are in no block. The ids are also used in kTestMissions,
// which does no harm because blocks and missions are loaded into separate repositories.
constexpr std::string_view kTestBlocks = R"([
  {"Id": "00000000-0000-0000-0009-000000000001", "LinkedTab": 13, "ModulesData": []},
  {"Id": "00000000-0000-0000-0009-000000000002", "LinkedTab": 13,
    "ModulesData": [{"ModuleFoundationId": "00000000-0000-0000-0002-000000000001"}]},
  {"Id": "00000000-0000-0000-0009-000000000003", "LinkedTab": 8, "SpecialBlockType": 1,
    "ModulesData": [{"ModuleFoundationId": "00000000-0000-0000-0002-000000000002"}]}
])";

// Body part 1 is the one that the 10th template describes, and the price of a repair is one piece
// of the 17th template, the currency. The options for full and for automatic repairs have equal
// values, so a test can't tell from the numbers which of the two was used.
constexpr std::string_view kTestConstants = R"({
  "ItemSettings": {"AccountItemTemplateId": "00000000-0000-0000-0000-000000000001"},
  "RepairSettings": {"RepairStatusBaseDurations": {"Damaged": 5}, "BodyPartsRemoveStatusOrder": [1],
    "BodyPartsRepairOrderByStatus": {"Damaged": {"BodyPartsIdsOrder": [1]}},
    "RepairStatusBasePrices": {"Damaged":
      {"Items": [{"ItemTemplateId": "00000000-0000-0000-0000-000000000017", "Count": 1}]}},
    "FullRepairBaseOptions": [{"RepairStatus": 1, "RepairEffect": 10, "ChargesCost": 1, "DurationMultiplier": 1}],
    "AutoRepairBaseOptions": [{"RepairStatus": 1, "RepairEffect": 10, "ChargesCost": 1, "DurationMultiplier": 1}]}
})";

// For beginners a safe stash, and a backpack with rubbish in it.
constexpr std::string_view kTestLoadouts = R"([
  {"Id": "00000000-0000-0000-0004-000000000001",
    "UnlockRequirements": {"$type": @AccountLevelFilter, "_minAccountLevel": 50}, "Equipments": []},
  {"Id": "00000000-0000-0000-0004-000000000002", "Equipments": [{
    "Id": "00000000-0000-0000-0005-000000000000", "SettingsId": "00000000-0000-0000-0003-000000000001",
    "SlotsInfo": [{"Index": 0, "ItemId": "00000000-0000-0000-0005-000000000001"},
                  {"Index": 1, "ItemId": "00000000-0000-0000-0005-000000000003"}],
    "Items": [
      {"Id": "00000000-0000-0000-0005-000000000001", "TemplateId": "00000000-0000-0000-0000-000000000007"},
      {"Id": "00000000-0000-0000-0005-000000000002", "TemplateId": "00000000-0000-0000-0000-000000000009",
        "ParentId": "00000000-0000-0000-0005-000000000001", "Position": {"I": 2, "J": 1}},
      {"Id": "00000000-0000-0000-0005-000000000003", "TemplateId": "00000000-0000-0000-0000-000000000011"}]}]}
])";

// Of faster crafts: the first of a day costs 10 coins, the second 20.
constexpr std::string_view kTestPayments = R"([
  {"Type": 7, "Configurations": [{"Prices": [
    {"$type": @CurrencyPrice,
      "Price": {"Items": [{"ItemTemplateId": "00000000-0000-0000-0000-000000000017", "Count": 10}]}},
    {"$type": @CurrencyPrice,
      "Price": {"Items": [{"ItemTemplateId": "00000000-0000-0000-0000-000000000017", "Count": 20}]}}]}]}
])";

// TestRecipe finds these by position. The first makes 25 cartridges from one item in 30 seconds. A
// stack holds 40 of them, so the output of one batch fits into one stack, while two batches make
// 50 and need a second stack. One batch also covers the 10 cartridges for the second level of the
// first foundation and leaves 15. The second recipe gives no duration, items or module, only a
// required account level of 3.
constexpr std::string_view kTestRecipes = R"([
  {"Id": "00000000-0000-0000-0001-000000000001", "CraftDuration": 30, "ShowInModuleScreen": true,
    "Inputs": [{"ItemTemplateId": "00000000-0000-0000-0000-000000000008", "Count": 1}],
    "Outputs": [{"ItemTemplateId": "00000000-0000-0000-0000-000000000016", "Count": 25}],
    "MainBuiltLeveledShelterModule":
      {"ShelterModuleFoundationId": "00000000-0000-0000-0002-000000000001", "MinLevel": 1}},
  {"Id": "00000000-0000-0000-0001-000000000002",
    "UnlockRequirement": {"$type": @AccountLevelFilter, "_minAccountLevel": 3}}
])";

// Offered at level 2: bring 5 pieces of rubbish, for 10 points and a backpack. Then somebody has something to give, and
// waits for the player's third raid.
constexpr std::string_view kTestQuests = R"([
  {"Id": "00000000-0000-0000-0006-000000000001", "DisplayInfo": {"DisplayPriority": 1},
    "AvailabilityInfo": {"AvailabilityCondition": {"$type": @AccountLevelCondition, "RequiredLevel": 2}},
    "Stages": [{"ParentStageIndex": -1, "Objectives": [{"$type": @GiveItemObjective, "Data": {"TargetProgress": 5},
      "ItemsFilter": {"$type": @ItemTemplateIdFilter, "_templateIds": ["00000000-0000-0000-0000-000000000009"]}}]}],
    "Rewards": [{"$type": @ExperiencePointsRewardData, "ExperiencePoints": 10}, {"$type": @ItemsRewardData,
      "ItemRewards": [{"Count": 1, "ItemTemplateId": "00000000-0000-0000-0000-000000000007"}]}]},
  {"Id": "00000000-0000-0000-0006-000000000002", "AvailabilityInfo": {"AcceptAutomatically": true,
      "AvailabilityCondition": {"$type": @QuestCompletedCondition,
        "QuestToComplete": "00000000-0000-0000-0006-000000000001"}},
    "Stages": [
      {"ParentStageIndex": -1, "Objectives": [{"$type": @TakeItemsObjective,
        "Items": [{"Count": 1, "ItemTemplateId": "00000000-0000-0000-0000-000000000009"}]}]},
      {"ParentStageIndex": -1, "Objectives": [{"$type": @GiveItemObjective}]}]},
  {"Id": "00000000-0000-0000-0006-000000000003", "AvailabilityInfo": {"CanBeShownInSpoilers": true,
      "AvailabilityCondition": {"$type": @SessionsFinishedCountCondition, "Count": 3}}, "Stages": []},
  {"Id": "00000000-0000-0000-0006-000000000004", "DisplayInfo": {"MissionType": 1},
    "Stages": [{"ParentStageIndex": -1, "Objectives": [{"$type": @GiveItemObjective}]}]},
  {"Id": "00000000-0000-0000-0006-000000000005", "DisplayInfo": {"MissionType": 1},
    "Stages": [{"ParentStageIndex": -1, "Objectives": [{"$type": @GiveItemObjective}]}]},
  {"Id": "00000000-0000-0000-0006-000000000006", "DisplayInfo": {"MissionType": 1}, "Stages": [{"ParentStageIndex": -1,
    "Objectives": [{"$type": @RelativeTimeObjective, "TargetProgressTimeType": 1}]}]},
  {"Id": "00000000-0000-0000-0006-000000000007",
    "AvailabilityInfo": {"AvailabilityCondition": {"$type": @SessionsFinishedCountCondition, "Count": 99}},
    "Stages": [{"ParentStageIndex": -1, "ExecutionOrder": 1},
      {"ParentStageIndex": 0, "Objectives": [{"$type": @TakeItemsObjective}]},
      {"ParentStageIndex": 0, "Objectives": [{"$type": @TakeItemsObjective}]},
      {"ParentStageIndex": -1, "Objectives": [{"$type": @TakeItemsObjective}]}]}
])";

// The fourth and the fifth take turns in the daily slot that accounts have from level 40 on, and pay with rubbish.
constexpr std::string_view kTestDynamicQuests = R"([
  {"Id": "00000000-0000-0000-0007-000000000001", "QuestTypeId": 1, "QuestCollectionList": [{"SlotTypeId": 1,
    "QuestList": [{"DataId": "00000000-0000-0000-0006-000000000004", "OverrideRewards":
      {"Fully": {"Rewards": [{"$type": @ItemsRewardData,
        "ItemRewards": [{"Count": 1, "ItemTemplateId": "00000000-0000-0000-0000-000000000009"}]}]}}}]}]},
  {"Id": "00000000-0000-0000-0007-000000000002", "QuestTypeId": 2, "QuestCollectionList": [{"SlotTypeId": 1,
    "QuestList": [{"DataId": "00000000-0000-0000-0006-000000000005", "OverrideRewards":
      {"Fully": {"Rewards": [{"$type": @ItemsRewardData,
        "ItemRewards": [{"Count": 1, "ItemTemplateId": "00000000-0000-0000-0000-000000000009"}]}]}}}]}]}
])";
// The slot's only type, 1, is also the SlotTypeId of both entries in kTestDynamicQuests, and this
// is what connects them. A period lasts 86400 seconds, which is 24 hours, and begins with the
// quest. No history capacity is given, so it stays 0 and QuestSlot::ApplySettings keeps no history
// of types. The slot has a fixed id because the default is a new one at each start.
constexpr std::string_view kTestDynamicQuestsSettings = R"({
  "SlotsList": [{"SlotId": "00000000-0000-0000-0007-000000000001", "QuestSlotTypeIds": [1], "DurationInSeconds": 86400,
    "IsRelativeTime": true, "UnlockRequirements": {"$type": @AccountLevelFilter, "_minAccountLevel": 40}}],
  "RefreshSettings": [{"Prices": [{"$type": @ForFree}, {"$type": @WatchRewardedAd}]}]
})";

// Sells 5 rations for 20 coins each, buys everything for half its price, and has 30 coins. The other one is for
// experts, and the last for raids. Both have the same merchant.
constexpr std::string_view kTestShops = R"([
  {"Id": "00000000-0000-0000-0008-000000000001", "WorkDuration": 3600, "RestDuration": 1800,
    "NpcBioId": "00000000-0000-0000-000a-000000000001",
    "ShopBalance": {"00000000-0000-0000-0000-000000000017": 30},
    "PricelistTemplate": {"BuyFromShopPriceCoefficient": 2, "SellToShopDatas": [{"PriceCoefficient": 0.5}],
      "Commodities": [{"Id": "rations", "Count": 5, "Chance": 1, "BuyFromShopPriceCoefficient": 1, "Item":
        {"$type": @ItemByTemplateId, "ItemItemplateId": "00000000-0000-0000-0000-000000000018"}}]}},
  {"Id": "00000000-0000-0000-0008-000000000002", "HideWhenLocked": true, "WorkSchedule": "0 12 * * *",
    "NpcBioId": "00000000-0000-0000-000a-000000000001",
    "WorkDuration": 7200, "UnlockRequirements": {"$type": @AccountLevelFilter, "_minAccountLevel": 50}},
  {"Id": "00000000-0000-0000-0008-000000000003", "ForSession": true}
])";

// Insures everything but heirlooms, the first return of a day for an advertisement.
constexpr std::string_view kTestMissions = R"([
  {"Id": "00000000-0000-0000-0009-000000000001", "MissionExpiresAfter": 3600, "BaseDuration": 100,
    "UnlockRequirement": {}, "MissionType": {"$type": @InsuranceMission,
      "CompatibleItems": {"$type": @ItemTemplateIdFilter, "_filterPolicy": 2,
        "_templateIds": ["00000000-0000-0000-0000-000000000008"]},
      "ReturnSettings": [{"Data": {"ItemsPriceCoefficient": 0.5, "DurationCoefficient": 2,
        "FirstReturnsPriceOverride": [{"$type": @WatchRewardedAd}]}}]}},
  {"Id": "00000000-0000-0000-0009-000000000002", "MissionType": {"$type": @RandomMission,
    "RandomRewards": [{"Chance": 1, "RewardCount": 2, "RewardFilter": {"$type": @ItemTemplateIdFilter,
      "_templateIds": ["00000000-0000-0000-0000-000000000008"]}}]}}
])";

// The order of ItemSlots matters, because kTestLoadouts refers to slots by index. Index 0 is the
// slot of type 5, which gets the backpack, and index 1 is the slot of type 13, which gets the safe
// stash. Type 13 is also among the UnlosableItemSlots. A slot inserted before these two would send
// the beginner's items to other places.
constexpr std::string_view kTestEquipment = R"([
  {"Id": "00000000-0000-0000-0003-000000000001", "IsDefault": true, "BodyPartSlots": [9], "UnlosableItemSlots": [9, 13],
    "EquippedItemSendToQuestGiverAllowedSlots": [1],
    "ResetSlotsDurabilitySettings": {"SlotsForReset": [22]},
    "ItemSlots": [{"$type": @ItemSlot, "_type": 5, "_pickable": 1, "_equippable": 3, "_swappable": 3},
                  {"$type": @ItemSlot, "_type": 13}, {"$type": @ItemSlot, "_type": 9},
                  {"$type": @ItemSlot, "_type": 22},
                  {"$type": @ItemSlot, "_type": 1, "_pickable": 3, "_equippable": 1, "_swappable": 3},
                  {"$type": @ItemSlot, "_type": 14, "_pickable": 3, "_equippable": 1, "_swappable": 3}]}
])";

// The speed to sprint, the weight to carry, the time of repairs, the generator's consumption and boost, how many
// missions bring insured gear back, the time of crafts and builds.
constexpr std::string_view kTestAttributes = R"([
  {"Id": 5, "FloatBaseValue": 100}, {"Id": 20, "FloatBaseValue": 10}, {"Id": 24, "FloatBaseValue": 1},
  {"Id": 8, "FloatBaseValue": 1}, {"Id": 37, "FloatBaseValue": 2}, {"Id": 38, "FloatBaseValue": 1},
  {"Id": 45, "FloatBaseValue": 0}, {"Id": 54, "FloatBaseValue": 1}, {"Id": 55, "FloatBaseValue": 0.5}
])";

// Overweight.
constexpr std::string_view kTestModifications = R"([
  {"Id": 1, "ModificationSource": {"$type": @AttributeDynamicModificationsSource,
    "AttributeModifiers": [{"$type": @AttributeRelativeModifier, "AttributeId": 5, "RelativeChange": -0.5}]}}
])";

// Backpacking: to carry more with every level, from the second on.
constexpr std::string_view kTestSkills = R"([
  {"Id": 16, "PerkList": [{"Requirements": {"SkillLevel": 2}, "AttributeModifications": [
    {"$type": @AttributeDynamicModificationsSource,
      "AttributeModifiers": [{"$type": @AttributeAbsoluteModifier, "AttributeId": 20, "AbsoluteChange": 5}]}]}]}
])";

}  // namespace

// Shared by all tests of a process, and not const: a change that one test makes to the data is
// seen by the tests after it.
TestDesignData& TestDesignData::Get() {
  // Built at the first call. If the constructor throws, the object doesn't count as built, and the
  // next call tries again.
  static TestDesignData data;
  return data;
}

TestDesignData::TestDesignData() {
  // Types come before data, since the texts name types that the serializer has to find in the
  // registry. All three modules are needed, as the texts mix types of the game's items with those
  // of its quests and shops.
  core::RegisterTypes(engine::TypeRegistry::Shared());
  items::RegisterTypes(engine::TypeRegistry::Shared());
  RegisterTypes(engine::TypeRegistry::Shared());
  // Each Load also adds the repository to the list that Find searches, in the order of these
  // lines.
  Load(Templates, kTestTemplates);
  Load(Constants, kTestConstants);
  // The first loadout requires level 50 and the second nothing, so a new account of level 1 can
  // only get the second. The rubbish in it names the backpack as its parent and lies at I 2, J 1,
  // inside the backpack's 4 by 4 cells.
  Load(DefaultEquipment, kTestLoadouts);
  // The sums are easy to follow: attribute 20 starts at 10, the second level of the first
  // foundation adds 5, and the skill's second level adds another 5, which makes 20.
  Load(Attributes, kTestAttributes);
  // The only modification halves attribute 5, from its base value of 100 to 50.
  Load(Modifications, kTestModifications);
  Load(Skills, kTestSkills);
  Load(Recipes, kTestRecipes);
  Load(Payments, kTestPayments);
  // The entries of BuildPerLevelRequirements stand for levels in order. The third foundation has
  // no entries, so there is no level to build, and the fourth asks for account level 61 at its
  // first.
  Load(Foundations, kTestFoundations);
  Load(Blocks, kTestBlocks);
  Load(Parameters, kTestParameters);
  // The second quest needs the first one completed, so a test has to play them in this order. In
  // the seventh, ParentStageIndex is a position in the same list of stages, and -1 means no
  // parent: the second and third stages belong to the first, and the fourth stands beside it.
  // Moving a stage therefore means correcting these indices.
  Load(Quests, kTestQuests);
  Load(DynamicQuestsSettings, kTestDynamicQuestsSettings);
  // The entries name the fourth and fifth quests by DataId and replace their rewards for full
  // completion. The sixth quest has the same MissionType but is in no list, so the slot can't get
  // it.
  Load(DynamicQuestsPool, kTestDynamicQuests);
  // A ration has a base price of 10 coins. The shop's coefficient of 2 and the commodity's of 1
  // make that 20 for the buyer. The shop itself pays half the base price, 5 coins, so its 30 coins
  // are enough for 6 rations. The shop for experts opens by its schedule at 12:00 each day, for
  // 7200 seconds, which is until 14:00.
  Load(Shops, kTestShops);
  // An empty list still has to be loaded: only then is the repository initialized and known to
  // Find. The same goes for the presets below.
  Load(ShopRandomByCriteria, "[]");
  // The second mission gives two pieces of the 8th template, the same one that the first mission's
  // filter names.
  Load(Missions, kTestMissions);
  Load(ItemPresets, "[]");
  Load(Equipments, kTestEquipment);
}

// Has nothing to do, whatever the argument, because the constructor has loaded the data already.
engine::Task<> TestDesignData::LoadRepositories(bool) {
  // Makes the function a coroutine. Without it there would be no task to return.
  co_return;
}

// Ignores the type and leaves the decision to cast, which gets one repository after another. The
// first result that isn't null wins, so if two repositories matched, the one loaded earlier would
// be returned.
void* TestDesignData::Find(const std::type_info&, void* (*cast)(core::ILoadableRepository&)) const {
  for (core::ILoadableRepository* repository : _all)
    if (void* found = cast(*repository)) return found;
  // Reached if no loaded repository matches, so callers have to expect null.
  return nullptr;
}

// Takes a repository from empty to ready for use: it gets its serializer, then its records, and is
// then listed for Find.
void TestDesignData::Load(core::DataRepository& repository, std::string_view text) {
  // Comes first, because the repository needs the serializer to read the text. The DesignData form
  // is the one these texts are written in.
  repository.InitializeFrom(
      core::JsonAbstractionSerializer(TypeResolver, core::JsonAbstractionSerializer::Form::DesignData));
  // Stops at the first text that can't be read, so that a mistake in the data shows up here and
  // not as a missing record in some test.
  if (!repository.Load(engine::WithTypeIds(std::string(text)))) throw engine::Argument("test data");
  // Keeps only a pointer, so the repository must live as long as this object.
  _all.push_back(&repository);
}

// Accepts values from 1 to 37, the number of templates. The values count from 1 and the list from
// 0: 14 leads to index 13, the firearm.
core::UniqueId IdOf(TestTemplate itemTemplate) {
  return TestDesignData::Get().Templates.GetAllData()[itemTemplate - 1]->Id();
}

// Counts from 0, unlike IdOf: 0 is the recipe for cartridges, 1 the one that requires account
// level 3.
core::UniqueId TestRecipe(size_t index) {
  return TestDesignData::Get().Recipes.GetAllData()[index]->Id;
}

TestAccount::TestAccount() {
  // Level 1 is below each account level that the test data asks for, the lowest being the 2 of the
  // first quest. That quest's reward of 10 points is a tenth of what the next level takes, so it
  // doesn't raise the level by itself.
  Account.InitializeFrom({.Level = 1, .NextLevelExperienceGoal = 100}, {}, ItemsProvider, nullptr);
}

AccountContext::Parts TestAccount::GetParts() {
  // Matched by position with the members of Parts, so the order has to follow that struct.
  // ShelterItem is dereferenced and must not be null here.
  return {Account,       Attributes, *ShelterItem, AutoRepairData, Items,    Events, Mailbox,
          Notifications, Quests,     Shops,        Pricelists,     Missions, nullptr};
}

// All accounts share these objects, which are made at the first call and live until the process
// ends. That call also loads the design data, if nothing did so before.
const AccountContext::Repositories& TestAccount::GetRepositories() {
  static TestDesignData& data = TestDesignData::Get();
  // Has to come before the repositories, which take it as their last part.
  static const AttributeHostRefresher refresher({data.Modifications, data.Skills, data.Constants});
  // Filled by position, like the parts above. The design data is passed first as a whole, and then
  // its repositories one by one.
  static const AccountContext::Repositories repositories{data,
                                                         data.Quests,
                                                         data.DynamicQuestsSettings,
                                                         data.DynamicQuestsPool,
                                                         data.Templates,
                                                         data.Recipes,
                                                         data.Constants,
                                                         data.DefaultEquipment,
                                                         refresher};
  return repositories;
}

const IExperienceCalculator& TestAccount::GetExperienceCalculator() {
  // Static, so that the returned reference stays valid after the call.
  static const AccountContextFactory::EmptyExperienceCalculator calculator;
  return calculator;
}

// Creates an item and puts it into the loadout. The slot is given by its type and translated into
// an index, so tests don't depend on the order of slots in kTestEquipment.
items::Item& TestAccount::Equip(TestTemplate itemTemplate, items::EquipmentSlotType slotType) {
  items::Item& item = *Items.Create(IdOf(itemTemplate));
  // The item exists by now, even if the loadout refuses it. The exception makes a wrong slot fail
  // at once, before the test goes on with an item that isn't equipped.
  if (!Loadout.EquipItem(item, Loadout.GetSlotTypeIndex(slotType))) throw engine::Argument("slotType");
  return item;
}

// Puts a finished module into the shelter, without the price, the duration or the account level
// that a real build asks for. The template must have a ShelterModuleComponent, as the 3rd, 4th,
// 21st and 34th have.
items::Item& TestAccount::Build(TestTemplate module, const core::UniqueId& foundationId) {
  items::Item& built = *Items.Create(IdOf(module));
  // Set before the module enters the shelter, so that it is never in there without its foundation.
  built.GetComponent<items::ShelterModuleComponent>()->ShelterModuleFoundationId = foundationId;
  ShelterItem->Container()->AddItem(built);
  return built;
}

}  // namespace meta
