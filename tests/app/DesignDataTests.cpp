/*
 * Checks the packaged design data itself: whether it matches its editable sources, lasts for a
 * month of daily quests and gives the skill effects that the screen promises. The fixture
 * registers the types and reads each repository from the packaged folder, so the tests run the
 * real rules on the real data. A failure here can therefore come from a changed data file as well
 * as from changed code.
 */
#include <filesystem>
#include <set>

#include <gtest/gtest.h>

#include "app/Types.h"
#include "core/data/DesignNames.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/serial/TypeResolver.h"
#include "engine/files/Files.h"
#include "engine/serial/TypeNames.h"
#include "items/attributes/AttributeHost.h"
#include "items/model/ItemTemplatesRepository.h"
#include "meta/attributes/AttributeModificationsUtils.h"
#include "meta/quests/daily/DynamicQuestDraw.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"
#include "meta/skills/SkillData.h"
#include "meta/skills/SkillUtils.h"
#include "meta/state/AccountQuests.h"

namespace app {

class DesignData : public testing::Test {
 protected:
  DesignData() { RegisterTypes(engine::TypeRegistry::Shared()); }
  template <class Repository>
  bool Load(Repository& repository) const {
    repository.InitializeFrom(_serializer);
    return repository.Load(
        *engine::ReadText(engine::PackagedFolder(), "Repositories/" + std::string(repository.FilePath())));
  }

 private:
  // The order of these two matters: members are built as declared, and the serializer is given the
  // resolver.
  const core::TypeResolver _types;
  const core::JsonAbstractionSerializer _serializer{_types, core::JsonAbstractionSerializer::Form::DesignData};
};

// The content has to match the sources that people edit. If it doesn't: build/dev/import_content art content
TEST_F(DesignData, ContentMatchesItsSources) {
  namespace fs = std::filesystem;
  const std::string content = engine::PackagedFolder();
  // The sources are expected in a folder named art beside the content folder.
  const std::string art = (fs::path(content).parent_path() / "art").string();
  const core::DesignNames names(art, content);
  int count = 0;
  for (const fs::directory_entry& entry : fs::directory_iterator(content + "/Repositories")) {
    const std::string file = "Repositories/" + entry.path().filename().string();
    const std::optional<std::string> source = engine::ReadText(art, file);
    ASSERT_TRUE(source) << "art/" << file << " is missing";
    // The names in the source are turned into ids before the texts are compared as a whole.
    // EXPECT_TRUE keeps a failure down to the file's name, where EXPECT_EQ would print both texts.
    EXPECT_TRUE(engine::WithTypeIds(names.WithIds(*source)) == engine::ReadText(content, file)) << file;
    ++count;
  }
  // An empty folder would otherwise pass without a single comparison.
  EXPECT_GT(count, 0);
}

TEST_F(DesignData, HasEnoughDailyQuestsForThirtyDays) {
  meta::DynamicQuestsSettingsDataRepository settings;
  meta::DynamicQuestsPoolDataRepository pool;
  ASSERT_TRUE(Load(settings) && Load(pool));

  meta::AccountQuests quests;
  std::vector<meta::QuestSlot>& slots = quests.DynamicQuestSlots;
  for (const meta::QuestSlotSettingsData& slot : settings.GetData().SlotsList) slots.emplace_back().ApplySettings(slot);
  meta::DynamicQuestDraw draw(settings, pool, quests);
  // Counts the different quests in the slots. The number equals that of the slots only if no quest
  // is in two of them.
  const auto countKinds = [&] {
    std::set<core::UniqueId> kinds;
    for (const meta::QuestSlot& slot : slots) kinds.insert(slot.CurrentQuestDataId);
    return kinds.size();
  };
  // A fixed start makes the days independent of the clock.
  engine::UtcTime now = engine::UtcTime::Min() + engine::Duration::FromDays(700000);
  for (size_t day = 0; day < 30; ++day) {
    now = now + engine::Duration::FromDays(1);
    draw.ChooseNewQuestsForDynamicQuestSlots(now);
    EXPECT_EQ(countKinds(), slots.size()) << day;
    // Two neighbouring slots are refreshed each day, and the remainder keeps the index in range:
    // with three slots, day 4 takes slots 1 and 2.
    for (const size_t refresh : {day, day + 1}) {
      meta::QuestSlot& slot = slots[refresh % slots.size()];
      const core::UniqueId before = slot.CurrentQuestDataId;
      EXPECT_TRUE(draw.RefreshQuest(slot)) << day;
      EXPECT_NE(slot.CurrentQuestDataId, before) << day;
      EXPECT_EQ(countKinds(), slots.size()) << day;
    }
  }
}

// The screen shows the skill itself at the player's level, and each further perk at the level that brings it.
TEST_F(DesignData, SkillsGiveWhatTheirScreenSays) {
  constexpr int32_t kHighestLevel = 10;
  meta::SkillDataRepository skills;
  items::AttributeDataRepository attributes;
  items::ItemTemplatesRepository templates;
  ASSERT_TRUE(Load(skills) && Load(attributes) && Load(templates));
  int count = 0;
  for (const auto& skill : skills.GetAllData()) {
    items::AttributeHost shown(attributes), given(attributes);
    const items::Item* weapon = nullptr;
    for (const meta::PerkData& perk : skill->PerkList) {
      // The first perk is recognised by its address, which is why the loop must take references.
      // It is multiplied by 10, the highest level, while a perk that needs level 5 is multiplied
      // by 5.
      const int32_t level = &perk == &skill->PerkList.front() ? kHighestLevel : perk.Requirements.SkillLevel;
      for (const auto& source : perk.AttributeModifications)
        shown.AddAttributeModificationSource(items::WithMultiplier(source, static_cast<float>(level)));
      for (const auto& item : templates.GetAllData())
        if (meta::SkillUtils::IsAchieved(perk.Requirements, kHighestLevel, item.get())) weapon = item.get();
    }
    meta::AttributeModificationsUtils::Sources sources;
    meta::AttributeModificationsUtils::GatherAttributeModificationsSourcesFromSkills(
        sources, skills, {.Skills = {{.Id = skill->Id, .Level = kHighestLevel}}}, weapon);
    for (const auto& source : sources) given.AddAttributeModificationSource(source);
    for (const auto& attribute : attributes.GetAllData()) {
      const auto id = static_cast<items::AttributeId>(attribute->Id);
      EXPECT_EQ(given.TryGetFloatValue(id), shown.TryGetFloatValue(id)) << skill->Alias << " " << attribute->Id;
      // Only attributes that the skill really changes are counted. Without the check at the end,
      // skills that did nothing on either side would compare as equal and pass.
      if (given.TryGetFloatValue(id) != given.TryGetFloatBaseValue(id)) ++count;
    }
  }
  EXPECT_GT(count, 4);
}

}  // namespace app
