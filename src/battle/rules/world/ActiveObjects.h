#pragma once

#include <cstdint>

#include "core/values/UniqueId.h"
#include "engine/entity/DynamicList.h"
#include "engine/entity/Entity.h"

namespace engine {
class CommandBuffer;
class EntityQuery;
class LayoutRegistry;
class World;
}  // namespace engine

// Objects of the map that some players can use and others can't, such as those of quests. The server knows for whom;
// each client hears of its own player.
namespace battle {

struct ActiveObjectOnScene {
  core::UniqueId TemplateId;              // of an item that shows what it is; may be empty
  int32_t Id = 0;                         // by which design data names it
  core::UniqueId ActivateItemTemplateId;  // of an item that the player has to carry; may be empty
  uint32_t IsActiveStateChangeTick = 0;   // clients: of the newest command
};
struct ActiveOnStartAndForEveryoneTag {};
// The first of these with that id; null when there is none.
engine::Entity FindActiveObject(const engine::World& world, const engine::EntityQuery& objects, int32_t objectId);

// A list on the object: those who can use it.
struct AvailableFor {
  int32_t PlayerId = -1;

  // -1 when the player can't.
  static int GetIndexOfPlayer(const engine::DynamicList<AvailableFor>& players, int32_t playerId) {
    for (int i = 0; i < players.Count(); ++i)
      if (players[i].PlayerId == playerId) return i;
    return -1;
  }
};

// From the side of the quests: has the player use the object from now on.
struct ActivateObjectOnSceneRequest {
  int32_t ObjectId = 0;
  int32_t PlayerId = -1;
};

// The task of a quest that is done by placing items in an object.
struct PlaceItemDestinationQuestData {
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;

  friend bool operator==(const PlaceItemDestinationQuestData&, const PlaceItemDestinationQuestData&) = default;
};
// A list on the object: whose tasks these are.
struct PlaceItemDestination {
  int32_t PlayerId = -1;
  PlaceItemDestinationQuestData Data;

  friend bool operator==(const PlaceItemDestination&, const PlaceItemDestination&) = default;
};

// From the side of the quests: has the player place items there for that task.
struct InitializePlaceItemDestinationRequest {
  int32_t PlayerId = -1;
  int32_t DestinationObjectId = 0;
  PlaceItemDestinationQuestData Data;
};

// From the server to a player who can use the object from now on. An older one than the last has no effect.
struct ActivateObjectOnSceneCommand {
  int32_t ObjectId = 0;
  uint32_t Tick = 0;
};
// He can't use it any more. One that isn't newer than the last command has no effect.
struct DeactivateObjectOnSceneCommand {
  int32_t ObjectId = 0;
  uint32_t Tick = 0;
};
struct PlaceItemDestinationActivationCommand {
  int32_t DestinationObjectId = 0;
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
};
// The items are there.
struct PlaceItemDestinationDeactivationCommand {
  int32_t DestinationObjectId = 0;
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;
};

void RegisterActiveObjectLayouts(engine::LayoutRegistry& layouts);

namespace ClientActivationUtils {

void SendClientActivationCommand(engine::CommandBuffer& commandBuffer, int32_t objectId, uint32_t tick,
                                 engine::Entity connection);
void SendClientPlaceItemDestinationActivationCommand(engine::CommandBuffer& commandBuffer, int32_t objectId,
                                                     const PlaceItemDestinationQuestData& data,
                                                     engine::Entity connection);

}  // namespace ClientActivationUtils
}  // namespace battle
