/*
 * Checks how entities of the scene are found: by id, by distance from a player, and by a filter or
 * place. Each test fills an empty stretch of the x axis with objects, so that distances can be
 * read from one number. The manager looks them up in the world of the fixture's session, and a
 * search without a match gives an empty entity.
 */
#include "battle/rules/session/BattleSession.h"
#include "battle/rules/state/DroppedItem.h"
#include "battle/rules/state/ItemEntityComponents.h"
#include "battle/rules/state/TriggerZone.h"
#include "battle/rules/world/ActiveObjects.h"
#include "battle/rules/world/SceneObjectManager.h"
#include "battle/rules/world/SpawnPoints.h"
#include "battle/rules/zones/ExitZones.h"
#include "battletest/RaidFixture.h"
#include "engine/entity/Transforms.h"
#include "items/filters/ItemValueFilters.h"
#include "meta/guidance/SceneObjectId.h"

namespace battle {

using core::UniqueId;
using engine::Entity;
using engine::Position;

namespace {

class SceneObjectManagerTest : public RaidTest {
 protected:
  // An item of the template, lying in the world.
  Entity Drop(float x, const UniqueId& templateId, int32_t personalForPlayerId = 0) {
    const UniqueId id = session->ItemsManager().Create(templateId)->Id();
    return World().Create(Position{{x, 0, 0}}, ItemId{id}, DroppedItem{id, templateId, personalForPlayerId});
  }

  const UniqueId kBandage = UniqueId::Parse("17e00000-0000-4000-8000-000000000008").value();
  const UniqueId kBolts = UniqueId::Parse("17e00000-0000-4000-8000-000000000002").value();
  SceneObjectManager manager{*session};
};

}  // namespace

TEST_F(SceneObjectManagerTest, FindsObjectsByTheirIds) {
  const UniqueId id = UniqueId::New(), itemPointId = UniqueId::New();
  const Entity item = Drop(0, kBolts);
  const UniqueId itemId = World().Get<ItemId>(item)->Value;
  const Entity exit = World().Create(Position(), ExitZone{.ExitZoneId = 3}, ExitZoneAssignedTag());
  using Type = meta::SceneObjectType;
  const struct {
    meta::SceneObjectId id;
    Entity entity;
  } cases[] = {
      {{.ObjectType = Type::ExitZone, .ExitZone = {false, 3}}, exit},
      {{.ObjectType = Type::ExitZone, .ExitZone = {false, 0}}, {}},
      {{.ObjectType = Type::ExitZone, .ExitZone = {true, 3}}, {}},  // there is no player to be near to
      {{.ObjectType = Type::Location, .LocationId = 4}, World().Create(Position(), Location{4}, TriggerZone())},
      {{.ObjectType = Type::ActiveObjectOnScene, .ActiveObjectOnSceneId = 5},
       World().Create(ActiveObjectOnScene{.Id = 5})},
      {{.ObjectType = Type::Item, .ItemId = itemId}, item},
      {{.ObjectType = Type::BotSpawnPoint, .BotSpawnPointId = id}, World().Create(AIPlayerSpawnPoint{id})},
      {{.ObjectType = Type::ItemSpawnPoint, .ItemSpawnPointId = itemPointId},
       World().Create(DroppedItemSpawnPoint{.ItemSpawnPointId = itemPointId})},
      {{.LocationId = 4}, {}},
  };
  for (const auto& [wanted, entity] : cases)
    EXPECT_EQ(manager.FindSceneObjectEntity(&wanted, -1), entity) << wanted.ToString();
  // Only the entity is destroyed, and the search by item id must not return it any longer.
  World().Destroy(item);
  EXPECT_FALSE(manager.FindItemEntity(itemId));
}

TEST_F(SceneObjectManagerTest, FindsTheNearestExitOfThePlayer) {
  session->SetPlayerEntity(1, World().Create(Position{{0, 0, 0}}));
  World().Create(Position{{1, 0, 0}}, ExitZone{.MainExit = true});  // isn't assigned to a player
  const Entity side = World().Create(Position{{2, 0, 0}}, ExitZone(), ExitZoneAssignedTag());
  World().Create(Position{{3, 0, 0}}, ExitZone(), ExitZoneAssignedTag());
  // The main exit at 1 is nearer but has no assigned tag, so the exit at 2 wins over the one at 3.
  EXPECT_EQ(manager.FindExitZoneEntity(true, 0, 1), side);
  const Entity main = World().Create(Position{{9, 0, 0}}, ExitZone{.MainExit = true}, ExitZoneAssignedTag());
  // An assigned main exit goes before distance: 9 beats 2.
  EXPECT_EQ(manager.FindExitZoneEntity(true, 0, 1), main);
}

TEST_F(SceneObjectManagerTest, FindsItemsByFilterAndPlace) {
  session->SetPlayerEntity(7, World().Create(Position{{10, 0, 0}}));
  World().Create(Position{{20, 0, 0}}, Location{1}, TriggerZone{.OverlapBox = {{0, 0, 0}, {6, 6, 6}}});
  // Seen from player 7 at 10, the bandage is 0 away, near 1, inside 8 and far 10. Of these items
  // only the one at 18 lies in the box around 20.
  const Entity far = Drop(0, kBolts), near = Drop(9, kBolts), bandage = Drop(10, kBandage), inside = Drop(18, kBolts),
               personal = Drop(30, kBolts, 7);
  const items::ItemTemplateIdFilter bolts(items::FilterPolicy::WithAny, {kBolts});
  const struct {
    ItemSearch search;
    Entity entity;
  } cases[] = {
      {{}, far},
      {{.Nearest = true, .PlayerId = 7}, bandage},
      {{.ItemsFilter = &bolts, .Nearest = true, .PlayerId = 7}, near},
      {{.ItemsFilter = &bolts, .Nearest = true, .PlayerId = 8}, {}},
      {{.LocationId = 1}, inside},
      {{.LocationId = 2}, {}},
      {{.Personal = true, .PlayerId = 7}, personal},
      {{.Personal = true}, {}},
      {{.LocationId = 1, .Personal = true, .PlayerId = 7}, {}},
  };
  for (size_t i = 0; i < std::size(cases); ++i)
    EXPECT_EQ(manager.FindItemEntity(cases[i].search), cases[i].entity) << i;
}

}  // namespace battle
