/*
 * Checks what a quest objective gives the player to read and to see: the variables put into
 * localized texts, and the item icons shown with the objective. The text tests write through the
 * helper into a LocalizedString and read single variables back by name, so they don't depend on
 * the wording around them. The icon test collects items for an objective and compares their
 * template ids, in order. Both kinds describe the wanted items with filters that Only builds from
 * the shared test templates.
 */
#include <set>

#include <gtest/gtest.h>

#include "engine/testing/LogCapture.h"
#include "items/components/AuthenticatorChipComponent.h"
#include "items/components/EconomicComponents.h"
#include "items/equipment/EquipmentContainerAdapter.h"
#include "items/filters/FilterGroups.h"
#include "items/filters/ItemValueFilters.h"
#include "meta/quests/objectives/AccountObjectives.h"
#include "meta/quests/objectives/RaidObjectives.h"
#include "metatest/TestAccountContext.h"
#include "ui/framework/LocalizationHelper.h"
#include "ui/framework/QuestTexts.h"
#include "ui/items/views/interactions/QuestItems.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace ui {
namespace {

const meta::TestDesignData& Design() {
  return meta::TestDesignData::Get();
}

// The filter matches an item whose template is any one of these. The order of the templates
// matters to the icon test, which expects its icons in the same order.
items::ItemsFilterPtr Only(std::vector<meta::TestTemplate> templates) {
  std::vector<core::UniqueId> ids;
  for (const meta::TestTemplate each : templates) ids.push_back(meta::IdOf(each));
  return std::make_shared<items::ItemTemplateIdFilter>(items::FilterPolicy::WithAny, std::move(ids));
}

// The variable's value; "?" for a missing variable.
std::string Value(const engine::LocalizedString& text, std::string_view name) {
  const auto variable = text.Variables().Find(name);
  if (!variable) return "?";
  std::string shown;
  engine::AppendSmartValue(shown, variable->Value());
  return shown;
}

// Each test gets a new helper and an empty text, so a variable found in the text was set by that
// test.
struct LocalizationHelperTest : testing::Test {
  LocalizationHelper helper{Design().Templates, Design().Foundations};
  engine::LocalizedString text;
};

// A copy shares the time variable with its source instead of freezing it. The copy is made at 61
// seconds ("01:01"), and the later change of the source to 60 makes the copy show "01:00".
TEST_F(LocalizationHelperTest, CopiesOfATextFollowItsTime) {
  helper.ApplyTime(text, engine::Duration::FromSeconds(61), R"(mm\:ss)");
  const engine::LocalizedString shown = text;
  helper.ApplyTime(text, engine::Duration::FromSeconds(60), R"(mm\:ss)");
  EXPECT_EQ(Value(shown, "time"), "01:00");
}

// The cast makes a currency the helper doesn't know. It must leave the variable out and log one
// error, rather than show a wrong icon.
TEST_F(LocalizationHelperTest, UnknownMoneyHasNoIcon) {
  engine::LogCapture log;
  helper.ApplyCurrencyVariable(text, static_cast<items::CurrencyType>(7));
  EXPECT_EQ(Value(text, "currency-type"), "?");
  EXPECT_EQ(log.Count(engine::LogLevel::Error, "Unknown currency type 7"), 1) << log.Text();
}

// The character has no name of its own: the name is null until a chip with a nickname sits in the
// chip slot of the same loadout.
TEST_F(LocalizationHelperTest, CharactersAreCalledByTheirChip) {
  meta::TestAccount account;
  const items::ItemPtr character = items::EquipmentUtils::CreateEquipmentItem(account.Loadout);
  EXPECT_EQ(LocalizedReferenceUtils::GetName(*character), nullptr);

  items::Item& chip = account.Equip(meta::Chip, items::EquipmentSlotType::AuthenticatorChip);
  chip.GetComponent<items::AuthenticatorChipComponent>()->Nickname = {.FullName = "Bear"};
  EXPECT_EQ(std::get<std::string>(LocalizedReferenceUtils::GetName(*character)->Value()), "Bear");
}

// The blank is a separator between two names. With the first or the last name alone the result
// must be that name without a blank before or after it.
TEST_F(LocalizationHelperTest, BotsWithOneNameHaveNoBlankBesideIt) {
  const core::LocalizedReference name{"BotFirstName", 1};
  const std::string shown = LocalizedReferenceUtils::GetNicknameAsString({.FirstName = name});
  EXPECT_FALSE(shown.empty());
  EXPECT_EQ(shown, LocalizedReferenceUtils::GetNicknameAsString({.LastName = name}));
  EXPECT_EQ(shown + " " + shown, LocalizedReferenceUtils::GetNicknameAsString({.FirstName = name, .LastName = name}));
}

// Each objective sets the variables of its own kind and no others from the list. Progress is set
// in all cases, even for a null objective, which has nothing else to tell.
TEST_F(LocalizationHelperTest, ObjectiveTextsNameItemsAndModules) {
  meta::GiveItemObjective give;
  give.ItemsFilter = Only({meta::Rubbish, meta::Board});
  meta::DissectObjective dissect;
  dissect.ItemsFilter = give.ItemsFilter;
  meta::EarnCurrencyObjective earn;
  meta::UpgradeShelterModuleObjective upgrade;
  upgrade.ShelterModuleFoundationId = meta::kTestFoundation;
  upgrade.Level = 2;
  const struct {
    const meta::QuestObjective* objective;
    std::set<std::string> variables;
  } cases[] = {{nullptr, {}},
               {&give, {"item-name"}},
               {&dissect, {"item-name"}},
               {&earn, {"currency-type"}},
               {&upgrade, {"module-name", "module-level"}}};
  for (const auto& [objective, variables] : cases) {
    engine::LocalizedString localized;
    QuestUtils::LocalizeObjective(localized, objective, helper, 1, 3);
    EXPECT_EQ(Value(localized, "progress") + "/" + Value(localized, "target-progress"), "1/3");
    for (const char* name : {"item-name", "currency-type", "module-name", "module-level"})
      EXPECT_EQ(localized.Variables().Find(name) != nullptr, variables.contains(name)) << name;
  }
}

// The lambda also checks that the returned flag agrees with the list: true just when at least one
// item was added.
TEST(QuestItems, ObjectivesShowTheIconsOfTheirItems) {
  items::ItemPresetDataRepository presets;
  UiItemsManager items{Design().Templates, presets};
  const auto icons = [&](const meta::QuestObjective& objective) {
    std::vector<items::ItemPtr> shown;
    const bool hasAny = QuestUtils::CollectUiItemsForObjective(items, objective, shown);
    EXPECT_EQ(hasAny, !shown.empty());
    std::vector<core::UniqueId> ids;
    for (const items::ItemPtr& item : shown) ids.push_back(item->TemplateId());
    return ids;
  };
  const auto idsOf = [](std::vector<meta::TestTemplate> templates) {
    std::vector<core::UniqueId> ids;
    for (const meta::TestTemplate each : templates) ids.push_back(meta::IdOf(each));
    return ids;
  };

  meta::GiveItemObjective give;
  // Nested filters are flattened in their order: the two templates of the first filter come before
  // the one of the second.
  give.ItemsFilter = std::make_shared<items::ItemsFilterGroup>(
      items::FilterPolicy::WithAny, std::vector{Only({meta::Backpack, meta::Board}), Only({meta::Rubbish})});
  EXPECT_EQ(icons(give), idsOf({meta::Backpack, meta::Board, meta::Rubbish}));

  // Hiding the objective's own icons drops the three from the filter but keeps the additional
  // ones. A count of 3 still gives one icon, not three.
  auto data = std::make_shared<meta::QuestObjective::ReadonlyData>();
  data->HideObjectiveIcons = true;
  data->AdditionalItemIcons = {{.Count = 3, .ItemTemplateId = meta::IdOf(meta::Engine)}};
  give.Data = data;
  EXPECT_EQ(icons(give), idsOf({meta::Engine}));

  meta::TakeItemsObjective take;
  take.Items = {{.Count = 1, .ItemTemplateId = meta::IdOf(meta::Toolbox)}};
  EXPECT_EQ(icons(take), idsOf({meta::Toolbox}));
  EXPECT_TRUE(icons(meta::KillObjective()).empty());

  // With true as the last argument one item is enough, although the filter names two templates.
  std::vector<items::ItemPtr> first;
  QuestUtils::AddItemFromTemplateIdFilter(items, Only({meta::Board, meta::Rubbish}).get(), first, true);
  EXPECT_EQ(first.size(), 1u);
}

}  // namespace
}  // namespace ui
