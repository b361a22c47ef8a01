/*
 * Runs behaviour nodes about owned items against a real server-side player and checks the state
 * they return and the effect they have. The fixture connects one account, loads the data
 * repositories, and builds a scope with item and scripting services on top of the one it inherits.
 * Each node is made from plain data, bound to the scripting context and the shared blackboard, and
 * updated once. The tests then read the player's equipment directly, so they compare the node's
 * answer with the items themselves.
 */
#include "battle/raid/scripting/ItemNodes.h"
#include "battle/raid/scripting/ScriptingServices.h"
#include "battle/raid/scripting/SessionServerScriptingContext.h"
#include "battle/rules/items/ItemServices.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "battletest/RaidFixture.h"
#include "core/data/MultiObjectDataRepository.h"
#include "core/scripting/ScriptData.h"
#include "engine/files/Files.h"
#include "engine/scope/ScopeBuilder.h"
#include "items/components/ConditionComponent.h"
#include "items/containers/IItemsContainer.h"
#include "items/equipment/Equipment.h"
#include "meta/account/Account.h"
#include "net/rpc/OperationChannel.h"

namespace battle {

using core::NodeState;
using core::UniqueId;

// A player who wears his weapons, and has their magazines in his vest.
class ItemNodes : public RaidTest {
 protected:
  // The player is connected first and the repositories are loaded before the scope is built from
  // them. The script list is empty because the tests run their nodes directly and not through a
  // stored script.
  ItemNodes() {
    const UniqueId accountId = UniqueId::New();
    Allow(accountId);
    EXPECT_TRUE(TryConnect({accountId, meta::Account().GetCharacterTemplateId(), World().Create(), kPlayer}));
    Load(_blackboards, engine::ReadText(engine::PackagedFolder(), "Repositories/blackboard_properties.json").value());
    Load(_scripts, "[]");
    engine::ScopeBuilder builder(scope.get());
    builder.Instance(_blackboards).As<core::IBlackboardDataRepository>();
    builder.Instance(_scripts).As<core::IGameBehaviorScriptDataRepository>();
    builder.Instance(channel->Processor());
    AddRaidItemServices(builder);
    AddServerScripting(builder);
    _services = builder.Build();
    player._data = {core::PlayerSelectionType::AnyHumanPlayer, {}};
  }

  // Updates the node a single time, so the result is the state after the first update; a node that
  // needed several updates would not show its end state here.
  template <class Node>
  NodeState Run(typename Node::ReadonlyData data) {
    const auto node = Node::Make(std::move(data));
    node->InitializeFrom(_services->Get<SessionServerScriptingContext>(), variables);
    return node->Update();
  }
  // Dereferences the slot's content at once, so the slot must be filled.
  items::Item& Worn(items::EquipmentSlotType slot) {
    return *session->GetPlayerEquipment(kPlayer)->GetItemFromSlot(slot);
  }

  static constexpr int32_t kPlayer = 2;
  core::Blackboard variables;
  core::PlayerPropertyParam player;

 private:
  // The serializer has to be set before the text is parsed. A failed load marks the test as failed
  // but lets it go on.
  template <class Repository>
  void Load(Repository& repository, const std::string& text) {
    repository.InitializeFrom(
        core::JsonAbstractionSerializer(types, core::JsonAbstractionSerializer::Form::DesignData));
    EXPECT_TRUE(repository.Load(text));
  }

  // Both repositories are declared before the scope, so they are destroyed after it.
  core::BlackboardDataRepository _blackboards;
  core::GameBehaviorScriptDataRepository _scripts;
  std::unique_ptr<engine::Scope> _services;
};

TEST_F(ItemNodes, KnowWhetherSomethingIsWornOrCarried) {
  using enum CheckPlayerHasItemNodeData::EquipmentCheckType;
  // The node gets only the property's id and finds the wanted item through the blackboard.
  // Changing the value here therefore redirects the next run without building new data.
  const auto wanted = std::make_shared<core::UniqueIdProperty>();
  const UniqueId wantedId = UniqueId::New();
  variables.Add(wantedId, wanted);
  const auto has = [&](CheckPlayerHasItemNodeData::EquipmentCheckType type) {
    return Run<CheckPlayerHasItemNode>({.ItemIdPropertyId = wantedId, .PlayerParam = player, .CheckType = type}) ==
           NodeState::Success;
  };
  items::Item& vest = Worn(items::EquipmentSlotType::AssaultVest);
  // Takes just the first item in the vest and leaves the loop.
  for (items::Item& carried : vest.Container()->GetItems(false)) {
    wanted->Value = carried.Id();
    break;
  }
  EXPECT_TRUE(has(Contains)) << log.Text();
  EXPECT_FALSE(has(Equipped));
  wanted->Value = vest.Id();
  EXPECT_TRUE(has(Equipped));
  EXPECT_FALSE(has(HoldInHands));
  // A newly made id belongs to no item, so even the widest check must fail.
  wanted->Value = UniqueId::New();
  EXPECT_FALSE(has(Contains));
}

TEST_F(ItemNodes, WearOutWhatPlayersWear) {
  const auto* condition = Worn(items::EquipmentSlotType::PrimaryWeapon).GetComponent<items::ConditionComponent>();
  ASSERT_TRUE(condition);
  const auto change = [&](SetOwnedItemConditionNodeData::ConditionOperationType type, float value) {
    EXPECT_EQ(Run<SetOwnedItemConditionNode>(
                  {.OperationType = type,
                   .ConditionParam = {{.PropertyValue = std::make_shared<core::FloatProperty>(value)}},
                   .PlayerParam = player}),
              NodeState::Success);
    return condition->Value();
  };
  using enum SetOwnedItemConditionNodeData::ConditionOperationType;
  // Wear is counted in whole segments, of which the last may be partly used.
  EXPECT_EQ(condition->Value(), 5);
  // Setting 2 may end anywhere from 1 to 3, because the value is kept in segments.
  EXPECT_NEAR(change(Set, 2), 2, 1);
  const float worn = condition->Value();
  // The value was at most 3 and must now be lower, while the next step must end at 3 or more; so
  // setting is shown to raise the condition as well as lower it.
  EXPECT_LT(change(Change, -1.5f), worn);
  EXPECT_NEAR(change(Set, 4), 4, 1);
}

}  // namespace battle
