#include "ClientItems.h"
#include "battle/raid/RaidSession.h"
#include "battle/rules/damage/DamageEventSystem.h"
#include "battle/rules/items/DroppedItem.h"
#include "battle/rules/weapons/WeaponState.h"
#include "battle/stage/scene/HybridCompanionSystem.h"
#include "battle/stage/visuals/EquipmentVisualController.h"
#include "engine/entity/SystemGroup.h"
#include "engine/render/Renderer.h"
#include "engine/scenetest/HeadlessApp.h"
#include "net/rpc/OperationChannel.h"
#include "net/time/GameTime.h"
#include "net/world/InjectionExtensions.h"

namespace battle {

// What a player sees of another one.
class FigureTest : public RunningRaidTest {
 protected:
  FigureTest()
      : RunningRaidTest({.overUdp = true}),
        other(CharacterOf(Join())),
        viewer(Join()),
        items(viewer, *repositories, clientEvents),
        world(viewer.client.GetWorld()) {
    world.SetSingle(net::GlobalGameTime());
    items.EnterWorld(*scope);
    world.Initialization().Append(world.GetOrCreate<HybridCompanionSystem>());
  }
  void Wait(int frames) {
    for (int i = 0; i < frames; ++i) {
      Run(1);
      clientEvents.ProcessEvents(0);
      app.Step(1 / 60.0);
    }
  }
  engine::SceneObject* Figure() { return FindCompanion(world, viewer.client.CopyOf(other)); }

  engine::HeadlessApp app;
  engine::Entity other;
  Player& viewer;
  ClientItems items;
  engine::World& world;
};

TEST_F(FigureTest, NobodyIsSeenHalfDressed) {
  for (int i = 0; i < 200 && !Figure(); ++i) Wait(1);
  ASSERT_TRUE(Figure()) << log.Text();
  const auto& skin = *Figure()->FindChild("Skin")->Find<engine::Renderer>();
  const auto& clothes = *Figure()->Find<EquipmentVisualController>();
  int hidden = 0;
  for (; hidden < 200 && !skin.IsEnabled(); ++hidden) Wait(1);
  EXPECT_GT(hidden, 0);
  ASSERT_TRUE(skin.IsEnabled()) << log.Text();
  const engine::SceneObject* vest = clothes.GetAttachedVisualFromSlot(items::EquipmentSlotType::AssaultVest);
  ASSERT_TRUE(vest) << log.Text();
  EXPECT_TRUE(vest->IsActiveInHierarchy());
}

TEST_F(FigureTest, TheDeadDropTheVeryWeaponThatTheyHeld) {
  Wait(200);
  const engine::Entity weapon = world.Get<WeaponLink>(viewer.client.CopyOf(other))->Value;
  const engine::SceneObject* model = FindCompanion(world, weapon);
  ASSERT_TRUE(model && model->IsBelow(*Figure())) << log.Text();
  World().Create(DamageEvent{.Target = other,
                             .Tick = World().Tick(),
                             .Direction = {0, 0, 1},
                             .DamageData = {.InstantKill = true, .Damage = 500}});
  Wait(60);
  const engine::EntityQuery dropped = world.NewQuery().All<DroppedItem, HybridCompanionLink>();
  ASSERT_FALSE(dropped.IsEmpty()) << log.Text();
  EXPECT_EQ(FindCompanion(world, dropped.First()), model);
  EXPECT_FALSE(model->IsBelow(*Figure()));
}

}  // namespace battle
