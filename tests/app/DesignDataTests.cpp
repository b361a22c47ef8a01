#include <filesystem>
#include <set>

#include <gtest/gtest.h>

#include "app/Types.h"
#include "core/data/DesignNames.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "core/serial/TypeResolver.h"
#include "engine/files/Files.h"
#include "engine/serial/TypeNames.h"
#include "meta/quests/daily/DynamicQuestDraw.h"
#include "meta/quests/daily/DynamicQuestsPoolData.h"
#include "meta/quests/daily/DynamicQuestsSettingsData.h"
#include "meta/state/AccountQuests.h"

namespace app {

// The content has to match the sources that people edit. If it doesn't: build/dev/import_content art content
TEST(DesignData, ContentMatchesItsSources) {
  namespace fs = std::filesystem;
  const std::string content = engine::PackagedFolder();
  const std::string art = (fs::path(content).parent_path() / "art").string();
  const core::DesignNames names(art, content);
  int count = 0;
  for (const fs::directory_entry& entry : fs::directory_iterator(content + "/Repositories")) {
    const std::string file = "Repositories/" + entry.path().filename().string();
    const std::optional<std::string> source = engine::ReadText(art, file);
    ASSERT_TRUE(source) << "art/" << file << " is missing";
    EXPECT_TRUE(engine::WithTypeIds(names.WithIds(*source)) == engine::ReadText(content, file)) << file;
    ++count;
  }
  EXPECT_GT(count, 0);
}

TEST(DesignData, HasEnoughDailyQuestsForThirtyDays) {
  RegisterTypes(engine::TypeRegistry::Shared());
  const core::TypeResolver types;
  const core::JsonAbstractionSerializer serializer(types, core::JsonAbstractionSerializer::Form::DesignData);
  const auto load = [&](core::DataRepository& repository, std::string_view file) {
    repository.InitializeFrom(serializer);
    return repository.Load(*engine::ReadText(engine::PackagedFolder(), "Repositories/" + std::string(file)));
  };
  meta::DynamicQuestsSettingsDataRepository settings;
  meta::DynamicQuestsPoolDataRepository pool;
  ASSERT_TRUE(load(settings, settings.FilePath()) && load(pool, pool.FilePath()));

  meta::AccountQuests quests;
  std::vector<meta::QuestSlot>& slots = quests.DynamicQuestSlots;
  for (const meta::QuestSlotSettingsData& slot : settings.GetData().SlotsList) slots.emplace_back().ApplySettings(slot);
  meta::DynamicQuestDraw draw(settings, pool, quests);
  const auto countKinds = [&] {
    std::set<core::UniqueId> kinds;
    for (const meta::QuestSlot& slot : slots) kinds.insert(slot.CurrentQuestDataId);
    return kinds.size();
  };
  engine::UtcTime now = engine::UtcTime::Min() + engine::Duration::FromDays(700000);
  for (size_t day = 0; day < 30; ++day) {
    now = now + engine::Duration::FromDays(1);
    draw.ChooseNewQuestsForDynamicQuestSlots(now);
    EXPECT_EQ(countKinds(), slots.size()) << day;
    for (const size_t refresh : {day, day + 1}) {
      meta::QuestSlot& slot = slots[refresh % slots.size()];
      const core::UniqueId before = slot.CurrentQuestDataId;
      EXPECT_TRUE(draw.RefreshQuest(slot)) << day;
      EXPECT_NE(slot.CurrentQuestDataId, before) << day;
      EXPECT_EQ(countKinds(), slots.size()) << day;
    }
  }
}

}  // namespace app
