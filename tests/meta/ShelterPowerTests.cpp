/*
 * Checks how the shelter's generator gets fuel and how modules are connected to its sockets. Fuel
 * is kept as durability, both in the cans and in the tank, so the tests set and compare
 * durability. The operations run directly on one account, which plays the client as well as the
 * meta side. Where both halves of an exchange are tested, the amounts are therefore set back by
 * hand in between.
 */
#include "engine/testing/LogCapture.h"
#include "items/components/DurabilityComponent.h"
#include "items/components/UsageComponents.h"
#include "meta/operations/AddFuelToPowerGeneratorOperation.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/operations/ShelterModuleSwitchPowerGeneratorOperation.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

using items::DurabilityComponent;
using items::ErrorCodes;

class ShelterPowerTest : public testing::Test {
 protected:
  // Puts a can with this amount of fuel into the stash.
  items::Item& AddFuel(float amount) {
    // An ordinary item becomes a can through its two added components. It starts full, with its
    // maximum durability as the amount of fuel.
    items::Item& can = *account.Items.Create(IdOf(Rubbish));
    can.AddComponent(std::make_unique<items::FuelComponent>());
    can.AddComponent(std::make_unique<DurabilityComponent>(items::DurabilityComponentData{.MaxDurability = amount}));
    EXPECT_TRUE(account.StashItem->Container()->AddItem(can));
    return can;
  }
  static float Amount(const items::Item& item) { return item.GetComponent<DurabilityComponent>()->Durability(); }
  static void SetAmount(items::Item& item, float amount) {
    item.GetComponent<DurabilityComponent>()->SetDurability(amount);
  }
  // Whether the module was switched, and the error if it wasn't.
  std::pair<bool, ErrorCodes> Switch(const items::Item& module) {
    // A new operation for each call, so the error read afterwards comes from this attempt alone.
    ShelterModuleSwitchPowerGeneratorOperation operation(module.Id());
    const bool isDone = !items::IsRefusal(operation.ExecuteAuthoritative(*context, nullptr).get());
    return {isDone, operation.ErrorCode};
  }

  engine::LogCapture log;
  TestAccount account;
  const std::shared_ptr<AccountContext> accountContext = account.MakeContext();
  const std::shared_ptr<items::ItemsOperationContext> context =
      ItemsOperationContextFactory::Create(*accountContext, TestDesignData::Get());
};

}  // namespace

TEST_F(ShelterPowerTest, PoursTheSelectedCansIntoTheTankUntilItIsFull) {
  items::Item& generator = account.Build(Generator);
  SetAmount(generator, 0);
  items::Item& last = AddFuel(3);
  items::Item& second = AddFuel(8);
  // The cans are created in the reverse of the order in which they are selected, so the result
  // shows that the selection decides.
  items::Item& first = AddFuel(6);

  // Refused are a can named twice, an unknown id next to a good one, and an item that is no can.
  // None of them may pour anything, because the amounts below start from full cans.
  for (const auto& wrong : {std::vector{first.Id(), first.Id()}, {first.Id(), core::UniqueId::New()}, {generator.Id()}})
    EXPECT_TRUE(
        items::IsRefusal(AddFuelToPowerGeneratorOperationRequest(wrong).ExecuteAuthoritative(*context, nullptr).get()));

  AddFuelToPowerGeneratorOperationRequest request({first.Id(), second.Id(), last.Id()});
  EXPECT_TRUE(request.ExecuteLocally(*context, nullptr));
  // The request changes no amounts on the client. The fuel moves there when the response is
  // executed.
  EXPECT_EQ(Amount(generator), 0);
  const items::ItemOperationPtr response = request.ExecuteAuthoritative(*context, nullptr);
  // The tank holds 10. It takes all 6 of the first can and 4 of the 8 in the second, and then it
  // is full, so the third keeps its 3.
  const auto expectPoured = [&] {
    EXPECT_EQ(Amount(generator), 10);
    EXPECT_EQ(Amount(first), 0);
    EXPECT_EQ(Amount(second), 4);
    EXPECT_EQ(Amount(last), 3);
  };
  expectPoured();

  SetAmount(generator, 0);  // back to the client's amounts from before the request
  SetAmount(first, 6);
  SetAmount(second, 8);
  EXPECT_TRUE(response->ExecuteLocally(*context, nullptr));
  expectPoured();
}

TEST_F(ShelterPowerTest, ConnectsModulesWhileThereAreFuelAndSockets) {
  using Outcome = std::pair<bool, ErrorCodes>;
  items::Item& module = account.Build(Module);
  EXPECT_EQ(Switch(module), Outcome(false, ErrorCodes::NoPowerGenerator));
  items::Item& generator = account.Build(Generator);
  SetAmount(generator, 0);
  EXPECT_EQ(Switch(module), Outcome(false, ErrorCodes::NoFuelInPowerGenerator));
  SetAmount(generator, 1);
  // This refusal has no error code, so a caller has to look at the refusal itself and not at the
  // code alone.
  EXPECT_EQ(Switch(generator), Outcome(false, ErrorCodes::None));  // a generator needs no power
  EXPECT_EQ(Switch(module), Outcome(true, ErrorCodes::None));
  EXPECT_EQ(Switch(account.Build(Module)), Outcome(true, ErrorCodes::None));
  // The generator has two sockets, both taken by now, so the third module finds none.
  EXPECT_EQ(Switch(account.Build(Module)), Outcome(false, ErrorCodes::NotEnoughSocketsInPowerGenerator));

  // Without fuel a module can only be disconnected. A refused switch is still reverted.
  ShelterModuleSwitchPowerGeneratorOperation connect(module.Id());
  // The module is connected at this point, so the first switch disconnects it and the local one
  // connects it again.
  EXPECT_TRUE(Switch(module).first && connect.ExecuteLocally(*context, nullptr));
  SetAmount(generator, 0);
  // With an empty tank the connection is undone and made again. Repeating an operation that had
  // already succeeded isn't refused for lack of fuel.
  EXPECT_TRUE(connect.RevertLocally(*context, nullptr) && connect.ExecuteLocally(*context, nullptr));
  const auto& state = *module.GetComponent<items::ShelterModuleComponent>();
  const auto& sockets = *generator.GetComponent<items::PowerGeneratorComponent>();
  ShelterModuleSwitchPowerGeneratorOperation disconnect(module.Id());
  EXPECT_TRUE(disconnect.ExecuteLocally(*context, nullptr));
  EXPECT_FALSE(state.IsPowerGeneratorConnected);
  // One socket is still used by the other module. Reverting the disconnection brings the count
  // back to 2, again without fuel.
  EXPECT_EQ(sockets.ModulesCount(), 1);
  EXPECT_TRUE(disconnect.RevertLocally(*context, nullptr));
  EXPECT_TRUE(state.IsPowerGeneratorConnected);
  EXPECT_EQ(sockets.ModulesCount(), 2);
}

}  // namespace meta
