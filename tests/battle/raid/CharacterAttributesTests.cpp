/*
 * Checks that a character's speed, sprint ability and overweight level follow its body parts and
 * its load. Each test joins a player to a running raid, changes a body part or an attribute on the
 * server's side and runs a few ticks before it reads the result. Parts 3 and 4 are the legs.
 */
#include "battle/raid/RaidSession.h"
#include "battle/rules/attributes/CharacterAttributesFromEquipmentManager.h"
#include "battle/rules/damage/Health.h"
#include "battle/rules/state/AttributesHolders.h"
#include "battle/rules/state/CharacterAttributes.h"
#include "battletest/RunningRaid.h"
#include "items/equipment/Equipment.h"
#include "items/events/ItemEvents.h"

namespace battle {

using items::BodyPartStatus;

class CharacterAttributesTest : public RunningRaidTest {
 protected:
  CharacterAttributesTest() : manager(raid->BattleSession(), events) {
    // The manager is started first, so it is already running when the player's character comes
    // into the raid.
    manager.Start();
    character = CharacterOf(Join());
  }
  // The component is looked up at each call, so no reference to it is kept while the raid runs.
  const CharacterAttributesState& State() { return *World().Get<CharacterAttributesState>(character); }
  BodyPart& Part(int32_t id) {
    BodyPartsList& parts = *World().Get<BodyPartsList>(character);
    // The id must be in the list, because the result of the search is used without a check.
    return *std::ranges::find(parts, id, &BodyPart::Id);
  }

  CharacterAttributesFromEquipmentManager manager;
  engine::Entity character;
};

TEST_F(CharacterAttributesTest, FollowThePartsOfTheBody) {
  const float speed = State().RunMoveSpeed;
  EXPECT_GT(speed, 0);
  EXPECT_TRUE(State().SprintAbility);
  Part(3).State.Status = BodyPartStatus::Disabled;
  Run(5);
  const float limping = State().RunMoveSpeed;
  EXPECT_LT(limping, speed);
  EXPECT_TRUE(State().SprintAbility) << "characters sprint with a single broken leg";
  Part(4).State.Status = BodyPartStatus::Jammed;
  Run(5);
  EXPECT_FALSE(State().SprintAbility) << "characters can't sprint when both legs are hurt";
  EXPECT_FLOAT_EQ(State().RunMoveSpeed, limping) << "a jammed leg doesn't slow a limping character further";
  Part(3).State.Status = Part(4).State.Status = BodyPartStatus::Normal;
  Run(5);
  EXPECT_FLOAT_EQ(State().RunMoveSpeed, speed);
  Part(3).State.Status = BodyPartStatus::Jammed;
  Part(4).State.Status = BodyPartStatus::Damaged;
  // The tick is read after both legs are changed but before the raid runs, so only the handling of
  // this double change can raise it.
  const uint32_t before = State().AttributesChangedTick;
  Run(5);
  EXPECT_GT(State().AttributesChangedTick, before) << "changes of two legs at once are noticed";
}

TEST_F(CharacterAttributesTest, FollowThePartsOfBotsToo) {
  const CharacterAttributesDataProvider bot(raid->BattleSession(), 99);  // bots get no modifiers of people
  const auto speed = [&] { return *bot.GetAttributeHost().TryGetFloatValue(items::AttributeId::Run_MoveSpeed); };
  const float healthy = speed();
  Part(3).State.Status = BodyPartStatus::Disabled;
  Run(5);
  // The modifiers are handed over by hand, since this provider belongs to no character. Nothing
  // else changes between the two readings, so they alone explain the lower speed.
  bot.Attributes()->BodyPartsModifiers = World().Get<CharacterAttributesHolder>(character)->Value->BodyPartsModifiers;
  EXPECT_LT(speed(), healthy);
}

TEST_F(CharacterAttributesTest, FollowTheLoad) {
  const items::IAttributesDataProvider& attributes = *raid->BattleSession().FindPlayer(1)->Attributes;
  const float light = attributes.GetCarryingWeight();
  EXPECT_GT(light, 0);
  EXPECT_EQ(attributes.GetOverweightLevel(), 0);
  // The limit falls until the same load is too heavy.
  const float limit = attributes.GetCarryingWeightLimit(), speed = State().RunMoveSpeed;
  auto& host = World().Get<CharacterAttributesHolder>(character)->Value->AttributeHost;
  // The load becomes 1.1 times the limit: for a load of 11, the limit is 10.
  host.SetAttributeValue(items::AttributeId::CarryingWeightLimit, {items::AttributeType::Number, light / 1.1f});
  const items::Equipment& equipment = *raid->BattleSession().GetPlayerEquipment(1);
  // No item has moved, so the event that makes the raid look at the load again is published by
  // hand.
  events.Publish(items::ContainerChangedEventArgs(equipment.Id()));
  Run(5);
  EXPECT_LT(attributes.GetCarryingWeightLimit(), limit);
  EXPECT_EQ(attributes.GetOverweightLevel(), 2);
  EXPECT_LT(State().RunMoveSpeed, speed);
}

}  // namespace battle
