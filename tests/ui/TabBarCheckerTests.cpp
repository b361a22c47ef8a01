/*
 * Tests which tabs of a configured tab bar are visible and available for an account, and which
 * message a locked tab gives. The fixture loads one bar with three groups into a repository, and
 * the checker combines it with the account's state. Messages go to a small recorder instead of a
 * screen. Visible and Refusal condense the answers into a string of tab ids and a message number.
 */
#include <gtest/gtest.h>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "battle/client/services/IUiManager.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "items/components/ShelterComponents.h"
#include "metatest/TestAccountContext.h"
#include "ui/controllers/tabs/TabBarChecker.h"
#include "ui/framework/LocalizationHelper.h"

namespace ui {

struct TabBarCheckerTest : testing::Test {
  // Keeps the text of the latest message and ignores the callbacks, so no message is ever
  // confirmed or cancelled here.
  struct Messages final : battle::IUiManager {
    void ShowMessageBox(const battle::MessageBoxConfiguration& configuration, std::function<void()>, bool,
                        std::function<void()>) override {
      message = configuration.Message;
    }
    engine::LocalizedString message;
  };

  TabBarCheckerTest() {
    repository.InitializeFrom(core::JsonAbstractionSerializer(meta::TestDesignData::Get().TypeResolver,
                                                              core::JsonAbstractionSerializer::Form::DesignData));
    // The @ names aren't valid JSON, so WithTypeIds has to replace them before the text is loaded.
    // Tab 10 is free, 11 is locked outright, 12 needs level 50 and 13 stays hidden until its
    // module exists. Tabs 20 and 30 are each alone in their group and differ in the header flag.
    EXPECT_TRUE(repository.Load(engine::WithTypeIds(R"([{"TabBarId": 1, "Groups": [
        {"Tabs": [
          {"TabUiElementId": 10, "WindowUiElementId": 110},
          {"TabUiElementId": 11, "IsLock": true, "UnlockMessage": {"TableReference": "T", "TableEntryReference": 1},
           "AccountRequirements": {"$type": @AccountLevelFilter, "_minAccountLevel": 1}},
          {"TabUiElementId": 12, "AccountRequirements": {"$type": @AccountLevelFilter, "_minAccountLevel": 50},
           "UnlockAccountRequirementMessage": {"TableReference": "T", "TableEntryReference": 2}},
          {"TabUiElementId": 13, "HideIfUnavailable": true, "ShelterRequirements": {
            "$type": @ShelterModuleFoundationFilter,
            "_shelterModuleFoundationId": "00000000-0000-0000-0002-000000000001", "_minModuleLevel": 1},
           "UnlockShelterRequirementMessage": {"TableReference": "T", "TableEntryReference": 3}}]},
        {"Tabs": [{"TabUiElementId": 20, "ShowAsHeaderIfOnlyTab": true}]},
        {"Tabs": [{"TabUiElementId": 30}]}]}])")));
  }
  // The visible tabs while the given tab is selected.
  std::string Visible(std::optional<int32_t> selected) const {
    std::string visible;
    for (const int32_t id : {10, 11, 12, 13, 20, 30})
      if (checker->IsVisible(selected, id)) visible += std::to_string(id) + " ";
    return visible;
  }
  // The number of the message about a locked tab, 0 without a message.
  int64_t Refusal(int32_t id) {
    // Cleared first, so that a message from an earlier call can't pass for this one. A tab must be
    // either available or explained by a message, never both or neither.
    ui.message = {};
    const bool isAvailable = checker->IsAvailable(id, true);
    EXPECT_EQ(isAvailable, ui.message.IsEmpty());
    return ui.message.Entry().id;
  }

  meta::TestAccount account;
  std::shared_ptr<meta::AccountContext> context = account.MakeContext();
  Messages ui;
  LocalizationHelper texts{meta::TestDesignData::Get().Templates, meta::TestDesignData::Get().Foundations};
  TabBarConfigurationDataRepository repository;
  // Optional because the repository is filled in the constructor's body, after all members exist.
  // SetUp then creates the checker from the loaded data.
  std::optional<TabBarChecker> checker;
  void SetUp() override { checker.emplace(*context, 1, repository, ui, texts); }
};

TEST_F(TabBarCheckerTest, TabsShowWithTheirGroup) {
  EXPECT_EQ(Visible({}), "");
  EXPECT_EQ(Visible(10), "10 11 12 ");
  EXPECT_EQ(Visible(20), "20 ") << "a header without other tabs";
  EXPECT_EQ(Visible(30), "");
  // The checker already exists when the module is built, so it has to follow the account's current
  // state.
  account.Build(meta::Storeroom).GetComponent<items::ShelterModuleComponent>()->CurrentLevel = 1;
  EXPECT_EQ(Visible(10), "10 11 12 13 ") << "the tab's module is built";
  EXPECT_EQ(checker->GetTabElementIdByWindowId(110), 10);
  EXPECT_EQ(checker->GetTabElementIdByWindowId(111), -1);

  // The repository has no bar with the id 2. Without a configuration nothing is restricted, not
  // even tab 11.
  const TabBarChecker unknownBar(*context, 2, repository, ui, texts);
  EXPECT_TRUE(unknownBar.IsVisible({}, 11) && unknownBar.IsAvailable(11, true));
}

TEST_F(TabBarCheckerTest, LockedTabsNameTheirRequirement) {
  EXPECT_EQ(Refusal(10), 0);
  EXPECT_EQ(Refusal(11), 1) << "this tab is locked for all players";
  EXPECT_EQ(Refusal(12), 2);
  // The text needs this variable to tell the player the required level.
  EXPECT_TRUE(ui.message.Variables().Find("account-level"));
  EXPECT_EQ(Refusal(13), 3);

  // Tabs 10 and 12 each get two checks, which refuse with 7 and then 8. Tab 10 stops at its first
  // check. Tab 12 is refused by its own level requirement before an added check is asked, so only
  // one "7" is recorded.
  std::string asked;
  for (const int64_t number : {7, 8})
    for (const int32_t id : {10, 12})
      checker->AddAdditionalAvailabilityCheck(id, [&asked, number]() -> TabBarChecker::Availability {
        asked += std::to_string(number);
        return {.IsAvailable = false, .ErrorMessage = engine::LocalizedString("T", number)};
      });
  EXPECT_EQ(Refusal(10), 7);
  EXPECT_EQ(Refusal(12), 2);
  EXPECT_EQ(asked, "7") << "the first refusal ends the checks";
}

}  // namespace ui
