/*
 * Tests that the exit timer on the screen follows the player into and out of exit zones. The test
 * writes the player into the list of a zone by hand and updates the world. The system compares
 * zones, tags and player, and calls the timer that it reaches through the injected UI controller.
 * A stub screen records these calls.
 */
#include <gtest/gtest.h>

#include "battle/rules/modes/GameModeManager.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/zones/ExitZoneClientSystem.h"
#include "engine/entity/SystemGroup.h"
#include "engine/entity/Worlds.h"
#include "engine/scope/ScopeBuilder.h"
#include "net/time/GameTime.h"
#include "net/world/PlayerComponents.h"

namespace battle {
namespace {

// Plays both the UI controller and its timer, so ExitTimer returns the object itself. Each start
// is kept as a pair of duration and time left.
struct ScreenWithTimer final : IInGameUiController, IExitTimer {
  void StartSessionCountdown() override {}
  IExitTimer* ExitTimer() override { return this; }

  bool IsVisible() const override { return isVisible; }
  void SetVisible(bool value) override { isVisible = value; }
  void StarCountdown(float duration, float timeLeft) override { started.emplace_back(duration, timeLeft); }

  bool isVisible = false;
  std::vector<std::pair<float, float>> started;
};

}  // namespace

TEST(ExitTimer, RunsWhileThePlayerIsInAnOpenExit) {
  engine::World& world = engine::Worlds::Create("Client", engine::WorldKind::Client, engine::SystemRegistry());
  world.SetSingle(net::GlobalGameTime());
  const engine::Entity player = world.Create(net::UnderPlayerControlTag());
  // Creates an exit that is assigned, active and has its conditions met, so only the player is
  // lacking. The list of those inside starts empty.
  const auto addExit = [&](float timeToExit) {
    return world.Create(ExitZone{.TimeToExit = timeToExit}, ExitZoneAssignedTag(), ExitZoneActiveTag(),
                        ExitZoneConditionsAreMetTag(), engine::DynamicList<InsideTriggerZone>());
  };
  const engine::Entity first = addExit(7), second = addExit(10);
  auto& system = world.Add(std::make_unique<ExitZoneClientSystem>());
  world.Initialization().Append(system);
  ScreenWithTimer screen;
  engine::ScopeBuilder b;
  b.Instance(screen).As<IInGameUiController>();
  const auto scope = b.Build();
  // The system must have the screen before the first update. The scope only refers to it, so the
  // screen has to outlive the updates.
  system.Inject(*scope);

  // Puts the player into the given exit and no other, then runs one update. A default entity
  // matches neither zone and so means outside.
  const auto standIn = [&](engine::Entity exit) {
    for (const engine::Entity zone : {first, second}) {
      auto& inside = *world.Get<engine::DynamicList<InsideTriggerZone>>(zone);
      inside.Clear();
      if (zone == exit) inside.Add({player});
    }
    world.Update(0.05);
  };
  const std::vector<std::pair<float, float>> twice = {{7, 7}, {10, 10}}, thrice = {{7, 7}, {10, 10}, {10, 10}};
  standIn({});
  EXPECT_FALSE(screen.isVisible);
  standIn(first);
  EXPECT_TRUE(screen.isVisible);
  // The player changes from one exit to the other without an update in between, so the timer has
  // to start anew with 10 s while it stays visible.
  standIn(second);
  EXPECT_TRUE(screen.isVisible);
  EXPECT_EQ(screen.started, twice) << "the second exit takes longer";
  // The player doesn't move, but the exit closes, which must hide the timer. When it opens again,
  // the countdown starts from the full 10 s, which is the third entry.
  world.Remove<ExitZoneActiveTag>(second);
  standIn(second);
  EXPECT_FALSE(screen.isVisible);
  world.Add(second, ExitZoneActiveTag());
  standIn(second);
  EXPECT_TRUE(screen.isVisible);
  EXPECT_EQ(screen.started, thrice);
  world.Dispose();
}

}  // namespace battle
