/*
 * Checks how quest guidelines become alerts, when two quest notifications count as equal, and how
 * quest filters read an account's quest ids. Guidelines and filters are parsed from JSON through
 * Read, so type and member names are tested along with behaviour. A guideline makes notification
 * data from a QuestGuidelineInfo, and the tests then cast that data to narrower interfaces to ask
 * for a UI element or whether an operation fits. The filter test needs just an item with an
 * AccountComponent.
 */
#include <gtest/gtest.h>

#include "engine/serial/Json.h"
#include "engine/serial/TypeNames.h"
#include "items/account/AccountComponent.h"
#include "items/operations/moving/AddItemOperation.h"
#include "items/operations/moving/EquipItemOperation.h"
#include "meta/Register.h"
#include "meta/operations/ItemsOperationContextFactory.h"
#include "meta/quests/messages/QuestGuidelines.h"
#include "meta/quests/messages/QuestNotification.h"
#include "metatest/TestAccountContext.h"

namespace meta {

namespace {

// Reads design data in which class names stand after "@".
template <class T>
std::shared_ptr<const T> Read(const std::string& text) {
  // A class name after "@" is not valid JSON, so WithTypeIds has to replace it before parsing, and
  // the types have to be registered before that. Registration runs again on each Read, so
  // repeating it must do no harm.
  TestDesignData::Get();
  RegisterTypes(engine::TypeRegistry::Shared());
  return engine::FromJson<std::shared_ptr<const T>>(engine::WithTypeIds(text), engine::JsonOptions::Design());
}

using NotificationPtr = std::shared_ptr<const core::INotificationData>;

}  // namespace

TEST(QuestGuidelines, EachObjectiveAndKindHasOneAlert) {
  const QuestGuidelineInfo info{core::UniqueId::New(), core::UniqueId::New(), 2, 1, false};
  const auto element = Read<AbstractQuestGuideline>(R"({"$type": @QuestUiElementGuidelineData, "UiControlId": 7,
      "OverrideFollowGuidelineMessage": true,
      "FollowGuidelineLocalizedMessage": {"TableReference": "Quests", "TableEntryReference": 5}})");
  // The guidelines share one UiControlId, so alerts made for the same info can differ through the
  // checker and the message alone.
  const auto checked = Read<AbstractQuestGuideline>(
      R"({"$type": @QuestUiElementWithOperationCheckerGuidelineData, "UiControlId": 7,
          "CheckerData": {"$type": @QuestItemsGuidelineData, "ItemsFilter": {"$type": @TrueFilter}}})");
  const auto unchecked = Read<AbstractQuestGuideline>(
      R"({"$type": @QuestUiElementWithOperationCheckerGuidelineData, "UiControlId": 7,
          "CheckerData": {"$type": @QuestOrderGuidelineData}})");

  // The data comes back as a general notification. The casts below reach the interface with the
  // control id and the base class with the message, both filled from the guideline.
  const NotificationPtr alert = element->CreateNotificationData(info);
  EXPECT_EQ(engine::As<IGuidelineUiElementIdProvider>(alert)->GetUiElementId(), 7);
  const auto* data = engine::As<AbstractQuestGuidelineNotificationData>(alert.get());
  EXPECT_TRUE(data->OverrideMessage);
  EXPECT_EQ(data->LocalizedMessage.TableEntryReference, 5);

  // Each copy differs from info in one field. Making the guideline required keeps the alert equal,
  // while moving on to the next objective makes it a different one.
  QuestGuidelineInfo required = info, next = info;
  required.IsFollowGuidelineRequired = true;
  ++next.ObjectiveIndex;
  EXPECT_TRUE(alert->Equals(*element->CreateNotificationData(required)));
  EXPECT_FALSE(alert->Equals(*element->CreateNotificationData(next)));
  // An alert that can check operations is of another kind than a plain one, even for the same
  // control and objective.
  EXPECT_FALSE(alert->Equals(*checked->CreateNotificationData(info)));
  EXPECT_TRUE(checked->CreateNotificationData(info)->Equals(*checked->CreateNotificationData(info)));
  // The message takes no part in the comparison either: element overrides it, unchecked doesn't,
  // and their alerts are still equal.
  EXPECT_TRUE(alert->Equals(*unchecked->CreateNotificationData(info))) << "quest orders don't check operations";
}

TEST(QuestGuidelines, KnowTheOperationThatTheyAskFor) {
  TestAccount account;
  const std::shared_ptr<AccountContext> accountContext = account.MakeContext();
  const auto context = ItemsOperationContextFactory::Create(*accountContext, TestDesignData::Get());
  // The backpack is worn, whereas the rifle and the magazine merely exist in the account. An
  // operation that targets the backpack can therefore be traced to an equipment slot, and one that
  // targets the rifle can't.
  const core::UniqueId backpack = account.Equip(Backpack, items::EquipmentSlotType::Backpack).Id();
  const items::ItemPtr rifle = account.Items.Create(IdOf(Rifle));
  const items::ItemPtr magazine = account.Items.Create(IdOf(Magazine));

  // None of these operations is executed. The checker judges them by their ids and addresses and
  // by the account as it stands, so the cases can't influence one another.
  const items::AddItemOperation packed(magazine->Id(), backpack);
  const items::AddItemOperation loaded(magazine->Id(), rifle->Id());
  // Differs from loaded just in naming an address. For a guideline with SlotType 1 loaded fits
  // without one, but {0, 0} doesn't.
  const items::AddItemOperation loadedIntoFirstSlot(magazine->Id(), rifle->Id(), {0, 0});
  const items::EquipItemOperation worn(rifle->Id(), account.Loadout.Id(), 0);
  // Differs from worn just in the loadout id. An id that isn't the account's loadout makes the
  // operation unfit.
  const items::EquipItemOperation wornByNobody(rifle->Id(), core::UniqueId::New(), 0);
  const struct {
    const char* guideline;
    // A reference, because the operations are of different classes. They are locals declared
    // before the table and so outlive it.
    const core::AbstractOperation& operation;
    bool isCompatible;
  } cases[] = {
      {R"({"$type": @QuestEquipmentSlotGuidelineData, "EquipmentSlotType": 5})", packed, true},
      {R"({"$type": @QuestEquipmentSlotGuidelineData, "EquipmentSlotType": 13})", packed, false},
      {R"({"$type": @QuestEquipmentSlotGuidelineData, "EquipmentSlotType": 5})", worn, true},
      {R"({"$type": @QuestEquipmentSlotGuidelineData, "EquipmentSlotType": 5})", wornByNobody, false},
      {R"({"$type": @QuestEquipmentSlotGuidelineData, "EquipmentSlotType": 0})", loaded, false},
      {R"({"$type": @QuestSlotInContainerGuidelineData, "SlotType": 1})", loaded, true},
      {R"({"$type": @QuestSlotInContainerGuidelineData, "SlotType": 1})", loadedIntoFirstSlot, false},
      {R"({"$type": @QuestSlotInContainerGuidelineData, "SlotType": 1})", packed, false},
      {R"({"$type": @QuestItemsGuidelineData,
           "ItemsFilter": {"$type": @ItemComponentFilter, "_componentTypeNames": ["MagazineComponent"]}})",
       packed, true},
      {R"({"$type": @QuestItemsGuidelineData,
           "ItemsFilter": {"$type": @ItemComponentFilter, "_componentTypeNames": ["MagazineComponent"]}})",
       worn, false},
  };
  for (const auto& c : cases) {
    // An empty info is enough, because the answer depends on the guideline and the operation, not
    // on the quest.
    const NotificationPtr alert = Read<AbstractQuestGuideline>(c.guideline)->CreateNotificationData({});
    // On a failure the pointer difference prints the index of the case, counted from 0.
    EXPECT_EQ(engine::As<IQuestGuidelineOperationChecker>(alert)->IsCompatibleOperation(*context, c.operation),
              c.isCompatible)
        << &c - cases;
  }
}

TEST(QuestNotification, NotificationsOfAnObjectiveAreEqual) {
  const core::UniqueId data = core::UniqueId::New(), quest = core::UniqueId::New();
  using enum QuestNotificationType;
  const QuestNotification completed(data, quest, ObjectiveCompleted, 1, 2);
  // The type is left out of the comparison, so completed and changed are equal for the same ids
  // and indices 1 and 2. A last index of 3 makes the notification another one.
  EXPECT_TRUE(completed.Equals(QuestNotification(data, quest, ObjectiveChanged, 1, 2)));
  EXPECT_FALSE(completed.Equals(QuestNotification(data, quest, ObjectiveCompleted, 1, 3)));
  // CompareData takes one value at a time and matches it against the data id, the quest id or the
  // type.
  EXPECT_TRUE(completed.CompareData(data) && completed.CompareData(quest) && completed.CompareData(ObjectiveCompleted));

  ShowMessageBoxNotification box;
  // Without a message a box isn't equal even to itself, so code that looks for duplicates can't
  // rely on Equals being true for the same object.
  EXPECT_FALSE(box.Equals(box));
  box.Message = {"Quests", 5};
  EXPECT_TRUE(box.Equals(box));
}

TEST(QuestItemFilters, AskTheAccountForItsQuests) {
  const core::UniqueId active = *core::UniqueId::Parse("00000000-0000-0000-0000-00000000000a");
  const core::UniqueId completed = *core::UniqueId::Parse("00000000-0000-0000-0000-00000000000c");
  const core::UniqueId ready = *core::UniqueId::Parse("00000000-0000-0000-0000-00000000000e");
  // The filters take an item, so the account is an ordinary item whose AccountComponent holds the
  // three id lists.
  const items::ItemPtr account = items::Item::CreateDefault();
  auto component = std::make_unique<items::AccountComponent>();
  component->ActiveQuestIds = {active};
  component->CompletedQuestDataIds = {completed};
  component->ReadyToGiveRewardQuestDataIds = {ready};
  account->AddComponent(std::move(component));

  // The filter's answers for all, any and none of the ids.
  const struct {
    const char* type;
    const char* member;
    std::vector<core::UniqueId> ids;
    // One digit for each policy, in the order 0, 1, 2. With {active, ready} against the active
    // list one id of two is found, which gives "010". With no ids "all" and "none" both hold and
    // "any" fails, which gives "101".
    const char* answers;
  } cases[] = {
      {"ActiveQuestFilter", "_activeQuestIds", {active}, "110"},
      {"ActiveQuestFilter", "_activeQuestIds", {active, ready}, "010"},
      {"ActiveQuestFilter", "_activeQuestIds", {completed}, "001"},
      {"ActiveQuestFilter", "_activeQuestIds", {}, "101"},
      {"CompletedQuestFilter", "_completedQuestIds", {completed}, "110"},
      {"CompletedQuestFilter", "_completedQuestIds", {ready}, "001"},
      {"ReadyToGiveRewardQuestFilter", "_readyToGiveRewardQuestIds", {ready}, "110"},
      {"ReadyToGiveRewardQuestFilter", "_readyToGiveRewardQuestIds", {completed}, "001"},
      {"ReadyToGiveRewardOrCompletedQuestFilter", "_questIds", {ready, completed}, "110"},
      {"ReadyToGiveRewardOrCompletedQuestFilter", "_questIds", {active, completed}, "010"},
  };
  for (const auto& c : cases) {
    std::string answers;
    for (const char* policy : {"0", "1", "2"}) {
      const auto filter = Read<items::IItemsFilter>(
          R"({"$type": @)" + std::string(c.type) + R"(, "_filterPolicy": )" + policy + ", \"" + c.member +
          "\": " + engine::ToJson(c.ids, engine::JsonOptions::Design()) + "}");
      answers += filter->IsCompatible(*account) ? '1' : '0';
      // An item that was given no AccountComponent fails under each policy, even under "none" and
      // even when the filter lists no ids.
      EXPECT_FALSE(filter->IsCompatible(*items::Item::CreateDefault()));
    }
    EXPECT_EQ(answers, c.answers) << &c - cases;
  }
}

}  // namespace meta
