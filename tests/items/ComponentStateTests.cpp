/*
 * Checks what item components store, how that state comes back and how the values behind it
 * change. A component writes only what differs from a new item made from the same data, so an
 * untouched item has no stored state. The table test changes an item, compares its stored text and
 * sends it through JSON and MsgPack into fresh items. The later tests go through single
 * components: wear and repair, locks, an old save format and stored resources.
 */
#include <functional>

#include <gtest/gtest.h>

#include "MakeItem.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/MsgPackRecord.h"
#include "engine/types/TypeRegistry.h"
#include "items/Register.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/BodyComponents.h"
#include "items/components/ConditionComponent.h"
#include "items/components/DescriptiveComponents.h"
#include "items/components/DissectableComponent.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/LockComponent.h"
#include "items/components/OriginComponents.h"
#include "items/components/ProcessOwnerComponent.h"
#include "items/components/ShelterComponents.h"
#include "items/dto/ItemFactory.h"
#include "items/interactions/InteractionComponents.h"

namespace items {

namespace {

const core::UniqueId kId = *core::UniqueId::Parse("01234567-89ab-cdef-0123-456789abcdef");
const std::string kIdText = '"' + kId.ToString() + '"';

// One row of the table. The function make is called several times and has to return an equal,
// untouched item each time, and stored is the expected text inside the "_data" object.
struct StateCase {
  std::string name;
  std::function<ItemPtr()> make;
  std::function<void(Item&)> change;
  std::string stored;
};

// The types in Data have to be named by the caller, since a parameter pack that isn't last can't
// be deduced. That is also what lets the cases pass their data as a plain braced list.
template <class Component, class... Data>
StateCase Case(const char* name, Data... data, std::function<void(Component&)> change, std::string stored) {
  return {name, [data...] { return MakeItem({}, Component(data...)); },
          [change](Item& item) { change(*item.GetComponent<Component>()); }, std::move(stored)};
}

std::string StoredState(const Item& item) {
  const ItemDto dto = ItemFactory::CreateDtoFrom(item);
  const core::TypeResolver typeResolver;
  // An item without any difference has no additional data at all, which this turns into an empty
  // text.
  return dto.AdditionalData ? core::JsonAbstractionSerializer(typeResolver).SerializeObject(*dto.AdditionalData) : "";
}

}  // namespace

TEST(ItemComponents, StoreOnlyDifferencesFromANewItem) {
  // Some states, such as the process and the stored resources, are written as objects with a type
  // id in "$t", so the types have to be registered first.
  RegisterTypes(engine::TypeRegistry::Shared());
  const DurabilityComponentData armor{.MaxDurability = 50, .DegradationAfterRepair = 5, .Repairable = true};
  std::vector<StateCase> cases = {
      Case<DurabilityComponent, DurabilityComponentData>(
          "Durability", armor, [](auto& c) { (c.SetDurability(20), c.Repair(10)); },
          R"("DurabilityComponent_durability":30.0,"DurabilityComponent_md":45.0)"),
      Case<ConditionComponent, ConditionComponentData>(
          "Condition", {.RepairsBeforeDegradation = 2}, [](auto& c) { (c.SetValue(1.5f), c.Repair(1)); },
          R"("Condition_d":3.0,"Condition_r":1)"),
      Case<LockComponent, LockComponentData>(
          "Lock", {.IsOpenByDefault = true}, [](auto& c) { c.Break(); }, R"("LockComponent_state":-1)"),
      Case<BodyPartComponent, BodyPartComponentData>(
          "BodyPart", {.MaxHealth = 50},
          [](auto& c) {
            // Health and maximum equal those of a new part, so only the flag is stored. In the
            // next case status, maximum and health all differ and the flag doesn't.
            c.Set({50, 50, BodyPartStatus::Normal, true});
          },
          R"("BodyPartComponent_BPS_IsD":true)"),
      Case<BodyPartComponent, BodyPartComponentData>(
          "HurtBodyPart", {.MaxHealth = 50},
          [](auto& c) {
            c.Set({20, 40, BodyPartStatus::Leaking, false});
          },
          R"("BodyPartComponent_BPS_S":4,"BodyPartComponent_BPS_MxH":40.0,"BodyPartComponent_BPS_H":20.0)"),
      Case<EquipmentComponent>(
          "Equipment", [](auto& c) { c.SetEquipmentId(kId); }, R"("EquipmentComponent_Id":)" + kIdText),
      Case<FromSpawnPointComponent>(
          "SpawnPoint", [](auto& c) { c.SetFromSpawnPointId(kId); }, R"("FromSpawnPointComponent_Id":)" + kIdText),
      Case<TrackingComponent>(
          "Tracking", [](auto& c) { c.InitializeFrom(TrackingComponent(TrackingType::InAppPurchase, kId)); },
          R"("TrackingComponent_trk_tp":1,"TrackingComponent_trk_id":)" + kIdText),
      Case<VisualStateComponent, VisualStateComponentData>(
          "VisualState", {.InitialStateId = 3}, [](auto& c) { c.SetState(0, 4000000000U); },
          R"("VisualStateComponent_cst":0,"VisualStateComponent_tck":4000000000)"),
      Case<InteractableComponent, InteractableComponentData>(
          "Interactable", {.InteractionsMaxCount = 1},
          [](auto& c) {
            EXPECT_TRUE(c.IsInteractionPossible());
            c.IncreaseInteractionsCount();
            EXPECT_FALSE(c.IsInteractionPossible());
          },
          R"("InteractableComponent_c":1)"),
      Case<DissectableComponent, DissectableComponentData>(
          "Dissectable", {.MaxDissectsCount = 2, .MaxSegmentsCount = 2},
          [](auto& c) {
            // Two segments make up one dissection, so two decreases use up one of the two allowed.
            // The segments have to be reset before the second round.
            for (int segment = 0; segment < 2; ++segment) c.Decrease();
            EXPECT_EQ(c.CurrentDissectsLeft(), 1);
            c.ResetSegmentsCount();
            for (int segment = 0; segment < 2; ++segment) c.Decrease();
            EXPECT_EQ(c.CurrentDissectsLeft(), 0);
          },
          R"("DissectableComponent_csc":0,"DissectableComponent_cdn":2)"),
      Case<PowerGeneratorComponent, PowerGeneratorComponentData>(
          "PowerGenerator", {.MaxModulesCount = 2},
          [](auto& c) {
            EXPECT_TRUE(c.TryIncrease() && c.TryIncrease());
            EXPECT_FALSE(c.TryIncrease());
          },
          R"("PowerGeneratorComponent_c":2)"),
      Case<ProcessOwnerComponent>(
          "Process",
          [](auto& c) {
            // The process has type 3, a duration of 10 and 2.5 left. While it is there a second
            // one can't be started, and the empty last field isn't written.
            EXPECT_TRUE(c.TryStartProcess({3, 10, 2.5f, nullptr}));
            EXPECT_FALSE(c.TryStartProcess({}));
          },
          R"("Process_d":{"$t":6035,"Duration":10.0,"DurationLeft":2.5,"ProcessTypeIndex":3})"),
      Case<ShelterModuleComponent>(
          "ShelterModule",
          [](auto& c) {
            c.IsPowerGeneratorConnected = true;
            c.CurrentLevel = 2;
            c.StoredResources = {{kId, 5}};
          },
          R"("ShelterModuleComponent_pgc":true,"ShelterModuleComponent_cl":2,"ShelterModuleComponent_sr":)"
          R"({"$t":12791,"Resources":[{"Value":)" +
              kIdText + R"(,"Count":5}]})"),
  };
  for (const StateCase& test : cases) {
    // Three equal items: the first is changed, and the other two receive its state by a different
    // format each.
    const ItemPtr item = test.make(), fromJson = test.make(), fromMsgPack = test.make();
    EXPECT_EQ(StoredState(*item), "") << test.name;
    test.change(*item);
    const std::string stored = StoredState(*item);
    // The whole text is compared, so a value that is stored without need fails here just like a
    // missing one.
    EXPECT_EQ(stored, "{\"_data\":{" + test.stored + "}}") << test.name;

    const ItemDto dto = ItemFactory::CreateDtoFrom(*item);
    const core::TypeResolver typeResolver;
    const core::JsonAbstractionSerializer json(typeResolver);
    ItemFactory::ApplyDtoWithoutRegistration(*fromJson, json.DeserializeObject<ItemDto>(json.SerializeObject(dto)));
    ItemFactory::ApplyDtoWithoutRegistration(*fromMsgPack, engine::FromMsgPack<ItemDto>(engine::ToMsgPack(dto)));
    EXPECT_EQ(StoredState(*fromJson), stored) << test.name;
    EXPECT_EQ(StoredState(*fromMsgPack), stored) << test.name;
    // A DTO without data has to bring the component back to its initial state, not leave the
    // values that were applied before.
    ItemFactory::ApplyDtoWithoutRegistration(*fromJson, ItemDto());
    EXPECT_EQ(StoredState(*fromJson), "") << test.name;
  }
}

TEST(ItemComponents, AModuleKnowsWhenItIsReady) {
  const ItemPtr module = MakeItem({}, ShelterModuleComponent()), copy = MakeItem({}, ShelterModuleComponent());
  const engine::UtcTime ready = *engine::UtcTime::Parse("2026-03-01T12:30:00Z");
  module->GetComponent<ShelterModuleComponent>()->WillBeReadyAtUtc = ready;
  const core::TypeResolver typeResolver;
  const core::JsonAbstractionSerializer json(typeResolver);
  const std::string text = json.SerializeObject(ItemFactory::CreateDtoFrom(*module));
  ItemFactory::ApplyDtoWithoutRegistration(*copy, json.DeserializeObject<ItemDto>(text));
  // The time has to come back equal after it was written as JSON text and read again.
  EXPECT_EQ(copy->GetComponent<ShelterModuleComponent>()->WillBeReadyAtUtc, ready);
}

TEST(ItemComponents, AChipKeepsItsOwnerAndTheKiller) {
  RegisterTypes(engine::TypeRegistry::Shared());
  const ItemPtr chip = MakeItem({}, AuthenticatorChipComponent()), copy = MakeItem({}, AuthenticatorChipComponent());
  // Sends the chip's current state to the copy and returns the copy's component. The same copy is
  // used for each call, so it is empty first and filled after the owner was set.
  auto restore = [&] {
    const std::vector<uint8_t> sent = engine::ToMsgPack(ItemFactory::CreateDtoFrom(*chip));
    ItemFactory::ApplyDtoWithoutRegistration(*copy, engine::FromMsgPack<ItemDto>(sent));
    return copy->GetComponent<AuthenticatorChipComponent>();
  };
  // A chip without an owner or a killer must not come back with empty ones made up by the format.
  EXPECT_FALSE(restore()->Nickname);
  EXPECT_FALSE(restore()->Killer);

  auto& owner = *chip->GetComponent<AuthenticatorChipComponent>();
  owner.AccountId = kId;
  owner.AccountLevel = 12;
  owner.Nickname = AccountNickname{{}, {"Names", 7}, {}};
  owner.SetKillerData(core::UniqueId::New(), core::UniqueId::New());
  const AuthenticatorChipComponent& restored = *restore();
  EXPECT_EQ(restored.AccountId, kId);
  EXPECT_EQ(restored.AccountLevel, 12);
  EXPECT_EQ(restored.Nickname, owner.Nickname);
  EXPECT_EQ(restored.Killer, owner.Killer);
}

TEST(BodyPartComponent, ReadsOldSaves) {
  const ItemPtr part = MakeItem({}, BodyPartComponent({.MaxHealth = 50}));
  ItemDto dto;
  // Older saves hold the whole state as one record, newer ones a value for each field. This DTO
  // has both, with health 5 in the record and 1 in the single value, and the record has to win.
  dto.AdditionalData.emplace().TryAddRecord("BodyPartComponent", "bodyPartState", BodyPartState{5, 40});
  dto.AdditionalData->TryAdd("BodyPartComponent", "BPS_H", 1.0f);
  ItemFactory::ApplyDtoWithoutRegistration(*part, dto);
  EXPECT_EQ(part->GetComponent<BodyPartComponent>()->BodyPartState(), (BodyPartState{5, 40}));
}

TEST(ConditionComponent, WearsInSegments) {
  const ItemPtr item = MakeItem({}, ConditionComponent({.RepairsBeforeDegradation = 2}));
  auto& condition = *item->GetComponent<ConditionComponent>();
  EXPECT_TRUE(condition.HasPerfectCondition());
  // There is nothing to repair on an item in perfect condition.
  EXPECT_FALSE(condition.CanBeRepaired(1));
  // A segment that has been started counts as whole, so the state is 5 minus the value rounded up:
  // 3.2 rounds to 4 and gives 1, 0.5 rounds to 1 and gives 4. Only a value of 0 reaches the last
  // state, 5.
  const std::vector<std::pair<float, int32_t>> states = {{5, 0}, {4, 1}, {3.2f, 1}, {0.5f, 4}, {0, 5}};
  for (const auto& [value, state] : states) {
    condition.SetValue(value);
    EXPECT_EQ(condition.GetConditionStateId(), state) << value;
  }
  EXPECT_FALSE(condition.CanBeRepaired(1));  // an item in its last state can't be repaired
  condition.SetValue(1);
  // However large the repair, it ends at 4 and not at the 5 of a new item.
  condition.Repair(9);
  EXPECT_EQ(condition.Value(), 4);
  condition.Repair(1);
  // This is the second of the two repairs that the data allows before degradation, so the maximum
  // drops to 3 and the count starts again at 0.
  EXPECT_EQ(condition.MaxValue(), 3);
  EXPECT_EQ(condition.RepairsCount(), 0);
}

TEST(DurabilityComponent, ARepairHasToGainSomething) {
  const ItemPtr item =
      MakeItem({}, DurabilityComponent({.MaxDurability = 60, .DegradationAfterRepair = 5, .Repairable = true}));
  auto& armor = *item->GetComponent<DurabilityComponent>();
  armor.SetDurability(50);
  // The repair lowers the maximum from 60 to 55, and 50 + 20 is held at that. It is worth doing
  // because 55 is still more than 50.
  EXPECT_TRUE(armor.CanBeRepaired(20));
  armor.Repair(20);
  EXPECT_EQ(armor.Durability(), 55);
  armor.SetDurability(50);
  EXPECT_FALSE(armor.CanBeRepaired(20)) << "it would only lower the maximum to 50";
}

TEST(DurabilityComponent, ShownStateFollowsTheLostMaximum) {
  const DurabilityComponentData data{.MaxDurability = 100, .MinimalRepairableDurability = 20, .Repairable = true};
  // Maximum durability, durability, and the state that is shown.
  const std::vector<std::tuple<float, float, int32_t>> states = {{100, 100, 0}, {100, 50, 1}, {90, 90, 1}, {70, 1, 2},
                                                                 {50, 50, 3},   {30, 5, 4},   {20, 5, 4},  {20, 0, 5}};
  for (const auto& [maximum, durability, state] : states) {
    const ItemPtr item = MakeItem({}, DurabilityComponent(data));
    auto& component = *item->GetComponent<DurabilityComponent>();
    component.SetMaxDurability(maximum);
    component.SetDurability(durability);
    EXPECT_EQ(component.GetConditionStateId(), state) << "durability " << durability << " of " << maximum;
    // A maximum that was lost can't be raised again by setting it.
    component.SetMaxDurability(100);
    EXPECT_EQ(component.MaxDurability(), maximum);
  }
  const ItemPtr endless = MakeItem({}, DurabilityComponent({.MaxDurability = 5, .InfiniteDurability = true}));
  endless->GetComponent<DurabilityComponent>()->Decrease(1000);
  // This is 2 to the power of 31, the float nearest to the largest 32-bit integer. The decrease by
  // 1000 leaves no mark, and nothing is stored.
  EXPECT_EQ(endless->GetComponent<DurabilityComponent>()->Durability(), 2147483648.0f);
  EXPECT_EQ(StoredState(*endless), "");
}

TEST(LockComponent, OpensForItsKeyUntilItIsBroken) {
  // The lock accepts items with a mass of 2 as its key. It gets no filter for closing, so even the
  // right key can't close it.
  const auto key = std::make_shared<MassFilter>(2.0f);
  const ItemPtr box = MakeItem({}, LockComponent({.OpenItemFilter = key}));
  const ItemPtr right = MakeItem({.Mass = 2}), wrong = MakeItem({.Mass = 1});
  auto& lock = *box->GetComponent<LockComponent>();
  EXPECT_FALSE(lock.TryOpen(*wrong));
  EXPECT_TRUE(lock.TryOpen(*right));
  EXPECT_FALSE(lock.TryClose(*right));  // no item closes this lock
  // Sets the state directly, without an item, so that the broken lock below is tested from a
  // closed one.
  lock.RevertState(LockComponent::LockState::Close);
  EXPECT_TRUE(lock.IsClose());
  lock.Break();
  EXPECT_FALSE(lock.TryOpen(*right));
}

TEST(ShelterModuleComponent, StoredResourcesMustMatchExactly) {
  ShelterModuleComponent module;
  module.StoredResources = {{kId, 5}};
  EXPECT_TRUE(module.HasEnoughStored(ItemAsResource{kId, 5}));
  // A larger amount isn't enough here: 5 stored units don't meet a demand for 3. An empty list of
  // demands is met by any module.
  EXPECT_FALSE(module.HasEnoughStored(ItemAsResource{kId, 3}));
  EXPECT_TRUE(module.HasEnoughStored(std::vector<ItemAsResource>()));
}

}  // namespace items
