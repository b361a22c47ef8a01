/*
 * Plays the skill hub screen as a player would and checks its texts, buttons and message boxes.
 * The fixture loads the design data and injects a scope with the manager into the screen; Open
 * then hands one account state to both. Clicks make the manager send requests, which a test
 * answers or fails through the scripted sender, or cuts short with EndTasks, before it reads the
 * screen again.
 */
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "engine/ui/Label.h"
#include "items/ItemsUiFixture.h"
#include "meta/account/AccountEvents.h"
#include "meta/lobby/SkillHubManager.h"
#include "tests/net/ScriptedSender.h"
#include "ui/controllers/MessageBox.h"
#include "ui/items/views/containers/ItemsProviderCache.h"
#include "ui/skills/SkillHubController.h"
#include "ui/skills/SkillRows.h"

namespace ui {

// Tests the screen with a skill of three levels, each of which lets the player carry 1 more, and a skill that grows in
// raids.
class SkillScreenTest : public ItemsUiTest {
 protected:
  SkillScreenTest() {
    const core::JsonAbstractionSerializer json(design.TypeResolver, core::JsonAbstractionSerializer::Form::DesignData);
    skills.InitializeFrom(json);
    // The @ names are not valid JSON, so WithTypeIds has to rewrite the text before Load parses
    // it. The manager is already built at this point, from repositories that get their data only
    // in this constructor.
    EXPECT_TRUE(skills.Load(engine::WithTypeIds(R"([
        {"Id": 16, "Category": "Utility", "MaxVersion": 3, "Order": 2,
         "PerkList": [{"Requirements": {"SkillLevel": 1}, "AttributeModifications": [
                         {"$type": @AttributeDynamicModificationsSource, "AttributeModifiers": [
                           {"$type": @AttributeAbsoluteModifier, "AttributeId": 20, "AbsoluteChange": 1}]}]},
                      {"Requirements": {"SkillLevel": 2}}, {"IsDisabled": true}]},
        {"Id": 3, "Order": 1, "IgnoreFakeData": true, "PerkList": [{"LocalizedDescription":
          {"TableReference": "Skills", "TableEntryReference": 4102}}]},
        {"Id": 17, "Category": "Utility"}])")));
    attributes.InitializeFrom(json);
    EXPECT_TRUE(attributes.Load(R"([{"Id": 20, "FloatBaseValue": 60, "DisplayOptions": 2, "LocalizedName":
        {"TableReference": "Attributes", "TableEntryReference": 9902}}])"));
    engine::ScopeBuilder b(services.get());
    b.Instance(manager);
    b.Instance(design.Templates).As<items::IItemTemplatesRepository>();
    shelter = b.Build();
    screen = engine::Instantiate(app.LoadTemplate("UI/Screens/SkillHubView"), &uiManager.BaseCanvas().Object())
                 ->FindBelow<SkillHubController>();
    InjectScreen(*shelter, screen->Object());
  }
  // Runs before any member is destroyed, so the screen shuts down while the scope, manager and
  // items cache it uses still exist.
  ~SkillScreenTest() override { screen->Shutdown(); }

  static meta::SkillsDto Skills(int16_t points, int16_t level) {
    return {.SkillPointsCount = points, .Skills = {{.Id = 3, .Level = 1}, {.Id = 16, .Level = level}}};
  }
  void Open(int16_t points, int16_t level) {
    account.Account.MetaForceUpdateSkills(Skills(points, level));
    manager.InitializeFrom(account.Account);
    screen->InitializeFrom({.DataProvider = dataProvider,
                            .AccountContext = *accountContext,
                            .Equipment = account.Loadout,
                            .Inventory = *account.StashItem->Container(),
                            .ItemsCache = itemsCache,
                            .SetTabBarCloseButtonVisible = [this](bool value) { canLeave = value; }});
    screen->SetVisible(true);
    Pass();
  }
  // Takes the first button of that name that is active in the hierarchy, so a hidden one with the
  // same name is passed over. FAIL returns only from this function; the calling test goes on.
  void Press(std::string_view button) {
    for (const ButtonController* each : uiManager.Object().FindAllBelow<ButtonController>())
      if (each->Object().Name() == button && each->Object().IsActiveInHierarchy()) {
        each->Click();
        return Pass(1);
      }
    FAIL() << "no button " << button;
  }
  // The Utility list has two skills, 16 and 17. The tests expect the effects of 16, so its button
  // must come first.
  void PressSkill(std::string_view list) {
    screen->Object().FindChild(list)->FindBelow<ButtonController>()->Click();
    Pass();
  }
  void Confirm() {
    engine::FindInScenes<MessageBox>()->ConfirmButton().Click();
    Pass(1);
  }
  bool IsShown(std::string_view object) const { return screen->Object().FindChild(object)->IsActiveInHierarchy(); }
  // The shown effect of the skill, now and at its next level.
  std::string Effect() const {
    const auto* row = screen->Object().FindBelow<SkillModificationController>();
    if (!row || !row->Object().IsActiveInHierarchy()) return "";
    const engine::VariableList& values =
        row->Object().FindChild("Value")->Find<engine::LocalizedText>()->GetString().Variables();
    // At the top level there is no next-value: level 1 gives "+1 > +2", but level 3 gives just
    // "+3".
    const auto next = values.Find<engine::StringVariable>("next-value");
    return values.Find<engine::StringVariable>("value")->Get() + (next ? " > " + next->Get() : "");
  }

  meta::TestDesignData& design = meta::TestDesignData::Get();
  meta::SkillDataRepository skills;
  items::AttributeDataRepository attributes;
  net::ScriptedSender<meta::IMetaServiceSender> sender;
  // Must stay below the sender, skills and attributes it takes, because members are built in order
  // of declaration and destroyed in reverse.
  meta::SkillHubManager manager{sender, alerts, events, skills, attributes};
  std::unique_ptr<engine::Scope> shelter;
  std::shared_ptr<meta::AccountContext> accountContext = account.MakeContext(false);
  meta::ItemsOperationContextDataProvider dataProvider{*accountContext, design};
  ItemsProviderCache itemsCache{account.ItemsProvider, false, account.Items};
  SkillHubController* screen = nullptr;
  bool canLeave = false;
};

TEST_F(SkillScreenTest, SpendsPoints) {
  Open(1, 1);
  EXPECT_TRUE(alerts.HasAlert<meta::SkillNotification>());
  PressSkill("Utility");
  EXPECT_FALSE(canLeave);
  EXPECT_EQ(Effect(), "+1 > +2");

  Press("Raise");
  Confirm();
  // NewLevel is the level to reach, not a number of steps: from level 1 the request asks for 2.
  // The response carries the whole new state, 0 points and level 2, which the screen shows after
  // the next Pass.
  meta::SkillLevelIncreaseResponse response;
  response.Skills = Skills(0, 2);
  const auto request = sender.Answer<meta::SkillLevelIncreaseRequest>(response);
  EXPECT_EQ(request.SkillLevelIncreaseList[0].NewLevel, 2);
  Pass();
  EXPECT_EQ(Effect(), "+2 > +3");
  EXPECT_FALSE(screen->HasNotification());
  EXPECT_FALSE(alerts.HasAlert<meta::SkillNotification>());

  Press("Raise");
  EXPECT_EQ(ShownMessage(), "no-points");
  EXPECT_EQ(sender.Count(), 0u);
  Confirm();
  Press("Close");
  EXPECT_TRUE(canLeave);
}

TEST_F(SkillScreenTest, CanBeUsedAfterAFailure) {
  Open(1, 1);
  PressSkill("Utility");
  // Fails first with an error answer, then by ending the tasks with no answer. The second round
  // also proves that Raise works again after the first failure.
  for (const bool isAnswered : {true, false}) {
    Press("Raise");
    EXPECT_EQ(ShownMessage(), "raise-question");
    Confirm();
    if (isAnswered)
      sender.Fail<meta::SkillLevelIncreaseRequest>(meta::ErrorInfo::Code::UnknownError);
    else
      manager.EndTasks();
    Pass();
    EXPECT_EQ(ShownMessage(), "raise-failed");
    Confirm();
    EXPECT_EQ(Effect(), "+1 > +2");
  }
}

TEST_F(SkillScreenTest, TellsWhySkillsCantBeRaised) {
  struct Case {
    int16_t points, level;
    const char *effect, *shown;
  };
  // The skill ends at level 3, so there Raise gives way to Maxed although a point is left. With 0
  // points Raise stays visible beside NoPoints, since pressing it explains the lack of points.
  for (const auto& [points, level, effect, shown] :
       {Case{1, 0, "+0 > +1", "Raise "}, Case{0, 1, "+1 > +2", "Raise NoPoints "}, Case{1, 3, "+3", "Maxed "}}) {
    Open(points, level);
    PressSkill("Utility");
    std::string parts;
    for (const char* part : {"Raise", "NoPoints", "Locked", "Maxed"})
      if (IsShown(part)) parts += std::string(part) + " ";
    EXPECT_EQ(parts, shown) << level;
    EXPECT_EQ(Effect(), effect) << level;
    screen->SetVisible(false);
  }
}

TEST_F(SkillScreenTest, CombatSkillsCantBeRaised) {
  Open(1, 1);
  PressSkill("Combat");
  EXPECT_NE(engine::FindInScenes<MessageBox>(), nullptr);
  // This starts as false, so true means that the screen has reported it through the callback given
  // in Open.
  EXPECT_TRUE(canLeave);
  EXPECT_FALSE(IsShown("Raise"));
}

}  // namespace ui
