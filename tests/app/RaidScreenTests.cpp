#include <algorithm>
#include <cstdio>
#include <vector>

#include "GameEntryFixture.h"
#include "RaidScreens.h"
#include "engine/testing/Allocations.h"
#include "ui/globalmap/GlobalMapLocationInformationController.h"
#include "ui/shelter/ShelterHudView.h"

namespace app {

class RaidScreenTest : public GameEntryTest {
 protected:
  // From the shelter to the Depot, as a player does.
  bool EnterRaid() {
    const auto click = [](const engine::Component& screen, std::string_view name) {
      for (const ui::ButtonController* button : screen.Object().FindAllBelow<ui::ButtonController>())
        if (button->Object().Name() == name) button->Click();
    };
    if (!StepUntil([] { return engine::FindInScenes<ui::ShelterHudView>(); })) return false;
    click(*engine::FindInScenes<ui::ShelterHudView>(), "Play");
    const ui::GlobalMapLocationInformationController* depot = nullptr;
    const auto findDepot = [&depot] {
      for (const auto* location : engine::FindAllInScenes<ui::GlobalMapLocationInformationController>())
        if (location->GetMapName() == "Depot") depot = location;
      return depot;
    };
    if (!StepUntil(findDepot)) return false;
    depot->Object().FindBelow<ui::ButtonController>()->Click();
    return StepUntil(IsInRaid);
  }
};

// The world around the screens goes on, so that only their own steps count.
TEST_F(RaidScreenTest, TakeNoMemoryWhileNothingHappens) {
  Start({"--client_server"}, "Scenes/Depot.scene", {{"ai.spawn_enabled", "false"}});
  ASSERT_TRUE(StepUntil(IsInRaid)) << log.Text();
  for (int i = 0; i < 200; ++i) host.Step(0.05);
  const RaidScreens screens;
  size_t least = SIZE_MAX;
  for (int i = 0; i < 40; ++i) {
    const size_t before = engine::AllocationCount();
    screens.Step();
    least = std::min(least, engine::AllocationCount() - before);
  }
  EXPECT_EQ(least, 0u);
}

static size_t CountObjects(const engine::SceneObject& object) {
  size_t count = 1;
  for (size_t i = 0; i < object.ChildCount(); ++i) count += CountObjects(object.Child(i));
  return count;
}

TEST_F(RaidScreenTest, LeaveNothingBehindWhenTheRaidIsOver) {
  Start({"--client_server"}, "Scenes/Logo.scene",
        {{"battle.game_mode.main_time_phase_duration", "2"}, {"ai.spawn_enabled", "false"}});
  std::vector<size_t> objects;
  for (int raid = 1; raid <= 6; ++raid) {
    ASSERT_TRUE(StepUntilHome()) << log.Text();
    log.Clear();
    ASSERT_TRUE(EnterRaid()) << log.Text();
    size_t count = 0;
    for (const engine::SceneObject* root : engine::AllRoots()) count += CountObjects(*root);
    objects.push_back(count);
    engine::UnloadUnusedAssets();
    std::printf("raid %d: %zu objects, %lld live\n", raid, count, (long long)engine::LiveAllocationCount());
    ASSERT_TRUE(StepUntil([&] { return HasLogged("ResultDataExists=True)"); })) << log.Text();
    EXPECT_FALSE(HasLogged("UnsubscribeKeysCount mismatch")) << log.Text();
  }
  EXPECT_EQ(objects.back(), objects[2]);
}

}  // namespace app
