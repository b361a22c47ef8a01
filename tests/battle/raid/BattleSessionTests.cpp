/*
 * Checks the session's knowledge of its players: their status, account, connection, equipment and
 * character, and the answers it works out from them, such as whether the raid is over, who owns an
 * item, how far away loot is and who may loot whom. The tests set this state directly and read the
 * answers at once, without advancing the raid. The last test covers the loot statistics, which
 * compare the equipment a player came with against what the player has at the end.
 */
#include "battle/rules/accounts/SessionAccountEquipmentRepository.h"
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/session/SessionConnectionManager.h"
#include "battle/rules/state/CharacterState.h"
#include "battle/rules/state/ContinuousOperationState.h"
#include "battle/rules/world/InteractionColliderLink.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "battletest/ProgramRepositories.h"
#include "battletest/RaidFixture.h"
#include "core/data/LoadableRepositoryManager.h"
#include "engine/entity/Transforms.h"
#include "engine/physics/Collider.h"
#include "items/components/EconomicComponents.h"
#include "items/data/GameplayConstantsData.h"
#include "items/equipment/Equipment.h"
#include "items/model/IItemsContainer.h"
#include "items/model/ItemUtils.h"
#include "net/rpc/RpcConnectionId.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using Statuses = BattleSession::Statuses;

namespace {

class BattleSessionTest : public RaidTest {
 protected:
  // The account has to be allowed before it connects, and a fresh entity serves as the connection.
  // A failed ASSERT leaves this helper but not the test that called it, so later failures in the
  // test may stem from here.
  void Join(int32_t playerId, const UniqueId& accountId) {
    Allow(accountId);
    ASSERT_TRUE(TryConnect({accountId, UniqueId::New(), World().Create(), playerId}));
  }
};

}  // namespace

TEST_F(BattleSessionTest, CountsHowRaidsEnd) {
  // Two humans are expected; player 3 is a bot, so its death says nothing about whether the humans
  // have finished.
  session->SetPlayersCountConfiguration(2);
  for (const int32_t playerId : {1, 2, 3}) session->SetPlayerIsBot(playerId, playerId == 3);
  session->SetPlayerStatus(3, Statuses::Dead);
  session->SetPlayerStatus(1, Statuses::Escaped);
  // An unknown id is ignored without an error. If it were counted, players 1 and 9 could already
  // pass for the two expected humans.
  session->SetPlayerStatus(9, Statuses::Escaped);  // player 9 isn't in the raid
  EXPECT_FALSE(session->AllExpectedHumanPlayersFinishedSession());
  EXPECT_EQ(session->GetHumanPlayerIds(Statuses::Normal), std::vector<int32_t>{2});
  // Player 1 escaped before being removed, so the raid can still end with a single human left on
  // the list. A lost signal counts as finished, too.
  session->RemovePlayer(1);
  session->SetPlayerStatus(2, Statuses::LostSignal);
  EXPECT_TRUE(session->AllExpectedHumanPlayersFinishedSession());
  EXPECT_FALSE(session->HasHumanPlayers(Statuses::Normal));
  // Unlike a status for an unknown player, choosing a removed player as the local one throws.
  EXPECT_THROW(session->SetLocalPlayerId(1), engine::Error);
}

TEST_F(BattleSessionTest, FindsPlayersByAccountConnectionAndItem) {
  const UniqueId accountId = UniqueId::New();
  Join(1, accountId);
  // A second player, so that the lookups below have someone to confuse player 1 with.
  Join(2, UniqueId::New());
  const items::Equipment& equipment = *session->GetPlayerEquipment(1);
  const UniqueId itemId = equipment.GetItemFromSlot(0)->Id();
  EXPECT_EQ(session->FindEquipment(equipment.Id()), &equipment);
  EXPECT_EQ(session->FindEquipmentContainingItem(itemId), &equipment);
  EXPECT_EQ(session->FindOwnerPlayerId(itemId), 1);
  EXPECT_EQ(session->FindPlayerIdByAccountId(accountId), 1);
  const core::ConnectionIdPtr connection = net::RpcConnectionId::Of(session->GetPlayerConnection(1));
  EXPECT_EQ(session->FindPlayerIdByConnectionId(connection), 1);
  EXPECT_EQ(session->GetAccount(connection)->GetNickname(), "Rook");
  EXPECT_EQ(session->GetPlayerAccountItems(1).size(),
            equipments->GetEquipmentBeforeSession(accountId).Items->size() + 1)
      << "the account has an item beside the player's equipment";
  // Counted anew because the removed item may hold others, which leave the account with it; the
  // check therefore asks for fewer items, not for exactly one less.
  const size_t itemsBefore = session->GetPlayerAccountItems(1).size();
  session->GetPlayerEquipment(1)->RemoveItem(*session->ItemsManager().Find(itemId));
  EXPECT_LT(session->GetPlayerAccountItems(1).size(), itemsBefore) << "a removed item no longer belongs to the player";

  // An empty connection marks the player as disconnected and records the time. A null or empty id
  // must then not match this player, although the player has no connection either. A new
  // connection clears the time again.
  session->SetPlayerConnection(1, {});
  EXPECT_TRUE(session->GetPlayerDisconnectedAtUtc(1));
  EXPECT_FALSE(session->FindPlayerIdByConnectionId(nullptr));
  EXPECT_FALSE(session->FindPlayerIdByConnectionId(net::RpcConnectionId::Empty()));
  session->SetPlayerConnection(1, World().Create());
  EXPECT_FALSE(session->GetPlayerDisconnectedAtUtc(1));
}

TEST_F(BattleSessionTest, MeasuresTheWayToLoot) {
  SceneObjectManager objects(*session);
  // The session looks up item entities through this object manager, so it is handed over before
  // anyone joins and stays alive for the whole test.
  session->InitializeFrom(*repositories, session->GameplayConstantsData(), objects, nullptr);
  Join(1, UniqueId::New());
  Join(2, UniqueId::New());
  const UniqueId itemId = UniqueId::New();
  const auto place = [&](const UniqueId& id, engine::Vec3 at) {
    // An item has a place in the world through the entity registered for its id.
    objects.SetItemEntity(id, World().Create(engine::Position{at}));
  };
  // Nothing has been placed yet, and -1 is the answer for a distance that can't be measured.
  EXPECT_EQ(session->CalculateDistanceToItem(1, itemId), -1);
  for (const int32_t playerId : {1, 2}) {
    session->FindPlayer(playerId)->CharacterItemId = UniqueId::New();
    // The characters stand on the x axis, player 1 at x = 1 and player 2 at x = 2.
    place(session->GetCharacterItemId(playerId), {static_cast<float>(playerId), 0, 0});
  }
  place(itemId, {1, 3, 4});
  // From (1, 0, 0) to (1, 3, 4) the offsets are 3 and 4, which makes 5.
  EXPECT_EQ(session->CalculateDistanceToItem(1, itemId), 5);
  // The equipment has no entity of its own here, so its distance is that of the character wearing
  // it: 2 - 1 = 1.
  EXPECT_EQ(session->CalculateDistanceToItem(1, session->GetPlayerEquipment(2)->Id()), 1);
  // The distance to a crate counts from its side, as long as the player can reach it.
  const engine::Collider crate = engine::Collider::Box({{}, {2, 2, 2}}, {.belongsTo = 0x20});
  const auto distanceToCrate = [&](float x) {
    const UniqueId crateId = UniqueId::New();
    // The collider sits on a linked entity of its own, while the position is that of the crate.
    objects.SetItemEntity(crateId,
                          World().Create(engine::Position{{x, 0, 0}}, InteractionColliderLink{World().Create(crate)}));
    return session->CalculateDistanceToItem(1, crateId);
  };
  const float range = session->GameplayConstantsData().InteractionSettings.ItemsLootingMaxRange;
  // The crate reaches 1 to each side, so its near side is at 1 + range / 2. From the player at x =
  // 1 that leaves range / 2, which is within reach.
  EXPECT_NEAR(distanceToCrate(2 + range / 2), range / 2, 1e-3f);
  // Here the near side is 1 + range away and out of reach, so the distance runs to the centre
  // instead: 3 + range - 1 = 2 + range.
  EXPECT_NEAR(distanceToCrate(3 + range), 2 + range, 1e-3f);

  EXPECT_FALSE(session->CanPlayerLootVictim(1, 2));
  session->SetPlayerIsDead(2, true);
  EXPECT_TRUE(session->CanPlayerLootVictim(1, 2));
  EXPECT_FALSE(session->CanPlayerLootVictim(2, 1)) << "dead players can't loot";
  session->SetPlayerIsDead(1, true);
  // Player 2 is still a dead victim, as in the allowed case above, so the death of the looter is
  // what turns the answer round.
  EXPECT_FALSE(session->CanPlayerLootVictim(1, 2));
}

// The answer is found step by step from the connection to the player, on to the character and its
// state. The test adds one link at a time and asks again after each.
TEST_F(BattleSessionTest, KnowsTheContinuousOperationOfAPlayer) {
  const Entity character =
      World().Create(CharacterState{}, ContinuousOperationState{.OperationId = 4, .IsActive = true});
  const core::ConnectionIdPtr connection = net::RpcConnectionId::Of(World().Create());
  EXPECT_TRUE(session->HasStartedContinuousOperation(connection)) << "a connection without a player counts as busy";
  // The connection id is turned back into its entity, since the session takes the entity here but
  // is asked by id.
  session->SetPlayerConnection(1, net::RpcConnectionId::EntityOf(connection));
  EXPECT_FALSE(session->HasStartedContinuousOperation(connection)) << "a player without a character isn't busy";
  session->SetPlayerEntity(1, character);
  // The operation is marked active, but the character's action doesn't show one, and both are
  // needed to count as busy.
  EXPECT_FALSE(session->HasStartedContinuousOperation(connection));
  World().Get<CharacterState>(character)->Action = CharacterBase::Action::AfterContinuousOperation;
  EXPECT_TRUE(session->HasStartedContinuousOperation(connection));
  // With an id given, the player is busy only for that operation: 4 is the active one, 5 is not.
  EXPECT_TRUE(session->HasStartedContinuousOperation(connection, 4));
  EXPECT_FALSE(session->HasStartedContinuousOperation(connection, 5));
}

TEST_F(BattleSessionTest, StatisticsCountFoundItems) {
  const UniqueId accountId = UniqueId::New();
  Join(1, accountId);
  items::Equipment& equipment = *session->GetPlayerEquipment(1);
  // The player found a box of cartridges in the backpack, and another in the stash that dead players keep.
  const UniqueId cartridges = *UniqueId::Parse("17e00000-0000-4000-8000-000000000003");
  // Takes the initial snapshot, puts one box in each of two slots, takes the final snapshot and
  // removes the boxes again. The cleanup lets the lambda run several times from the same
  // equipment.
  const auto collected = [&](bool isDead) {
    meta::BattlePlayerStatistics statistics;
    statistics.SetInitialEquipment(equipment);
    std::vector<items::ItemPtr> found;
    for (const auto slot : {items::EquipmentSlotType::Backpack, items::EquipmentSlotType::SafeStash}) {
      found.push_back(session->ItemsManager().Create(cartridges));
      EXPECT_TRUE(equipment.GetItemFromSlot(slot)->Container()->AddItem(*found.back()));
    }
    statistics.SetFinalEquipment(equipment, isDead);
    for (const items::ItemPtr& item : found) item->Parent()->Container()->RemoveItem(*item);
    return statistics.GetRawData();
  };
  EXPECT_EQ(collected(false).LootCollected, 2);
  // For a dead player the box in the backpack is lost and the one in the safe stash remains, so 2
  // becomes 1.
  EXPECT_EQ(collected(true).LootCollected, 1);
  EXPECT_GT(collected(true).LootWeightCollected, 0);

  // The price of a stack counts each of its pieces, that of a rifle includes its magazine.
  const items::ItemPtr stack = session->ItemsManager().Create(cartridges);
  // A piece costs 2 and there are 37 of them, so 74 is expected. No initial equipment is set, and
  // the total shows that the rest of the gear adds no price.
  stack->AddComponent(std::make_unique<items::CommodityComponent>(items::PriceDto{{{cartridges, 2}}}, 37));
  ASSERT_TRUE(equipment.GetItemFromSlot(items::EquipmentSlotType::Backpack)->Container()->AddItem(*stack));
  meta::BattlePlayerStatistics priced;
  priced.SetFinalEquipment(equipment, false);
  EXPECT_EQ(priced.GetRawData().LootPriceCollected, 74);
  // Taken out so that its 74 doesn't end up in the price of the rifle.
  stack->Parent()->Container()->RemoveItem(*stack);
  const items::ItemPtr rifle = session->ItemsManager().Create(*UniqueId::Parse("17e00000-0000-4000-8000-000000000005")),
                       magazine =
                           session->ItemsManager().Create(*UniqueId::Parse("17e00000-0000-4000-8000-000000000004"));
  for (const auto& [item, price] : {std::pair(rifle, 30), {magazine, 10}})
    item->AddComponent(std::make_unique<items::CommodityComponent>(items::PriceDto{{{cartridges, price}}}, 1));
  // The magazine goes into the rifle first, so it reaches the backpack as a part of the rifle. The
  // total must then be 30, not 30 + 10.
  ASSERT_TRUE(rifle->Container()->AddItem(*magazine) &&
              equipment.GetItemFromSlot(items::EquipmentSlotType::Backpack)->Container()->AddItem(*rifle));
  meta::BattlePlayerStatistics armed;
  armed.SetFinalEquipment(equipment, false);
  EXPECT_EQ(armed.GetRawData().LootPriceCollected, 30);
  rifle->Parent()->Container()->RemoveItem(*rifle);

  // A full bag adds its weight once, though each item in it counts as loot.
  const int32_t slot = equipment.GetSlotTypeIndex(items::EquipmentSlotType::Backpack);
  // The slot may hold the last owner of the bag, so a shared pointer is taken before the slot is
  // emptied.
  const items::ItemPtr bag = equipment.GetItemFromSlot(slot)->shared_from_this();
  ASSERT_TRUE(bag->Container()->AddItem(*session->ItemsManager().Create(cartridges)));
  // The bag is off during the initial snapshot and worn during the final one, which makes it and
  // its contents new.
  equipment.RemoveItemFromSlot(slot);
  meta::BattlePlayerStatistics statistics;
  statistics.SetInitialEquipment(equipment);
  ASSERT_TRUE(equipment.EquipItem(*bag, slot));
  statistics.SetFinalEquipment(equipment, false);
  // The bag and the cartridges make at least two pieces of loot.
  EXPECT_GT(statistics.GetRawData().LootCollected, 1);
  // The weight of the bag already includes what is in it; adding the weight of each item on top
  // would count the cartridges twice.
  EXPECT_NEAR(statistics.GetRawData().LootWeightCollected, items::ItemUtils::CalculateWeight(*bag), 1e-3f);
}

}  // namespace battle
