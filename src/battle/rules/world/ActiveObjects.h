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

// Objects of the map that can be active for some players only, such as objects of quests. The server stores for whom;
// each client knows it for its own player.
namespace battle {

struct ActiveObjectOnScene {
  core::UniqueId TemplateId;              // of an item that describes the object; may be empty
  int32_t Id = 0;                         // used by design data
  core::UniqueId ActivateItemTemplateId;  // the player has to carry such an item; may be empty
  uint32_t IsActiveStateChangeTick = 0;   // on clients: of the newest command
};
struct ActiveOnStartAndForEveryoneTag {};
// The first object with that id; null when there is none.
engine::Entity FindActiveObject(const engine::World& world, const engine::EntityQuery& objects, int32_t objectId);

// A list on the object: the players who can use it.
struct AvailableFor {
  int32_t PlayerId = -1;

  // -1 when the player isn't in the list.
  static int GetIndexOfPlayer(const engine::DynamicList<AvailableFor>& players, int32_t playerId) {
    for (int i = 0; i < players.Count(); ++i)
      if (players[i].PlayerId == playerId) return i;
    return -1;
  }
};

// From quests: lets the player use the object.
struct ActivateObjectOnSceneRequest {
  int32_t ObjectId = 0;
  int32_t PlayerId = -1;
};

// An objective of a quest: to place items in an object.
struct PlaceItemDestinationQuestData {
  core::UniqueId QuestId;
  int32_t StageIndex = 0;
  int32_t ObjectiveIndex = 0;

  friend bool operator==(const PlaceItemDestinationQuestData&, const PlaceItemDestinationQuestData&) = default;
};
// A list on the object: the players who can place items in it, with their objectives.
struct PlaceItemDestination {
  int32_t PlayerId = -1;
  PlaceItemDestinationQuestData Data;

  friend bool operator==(const PlaceItemDestination&, const PlaceItemDestination&) = default;
};

// From quests: lets the player place items in the object, for that objective.
struct InitializePlaceItemDestinationRequest {
  int32_t PlayerId = -1;
  int32_t DestinationObjectId = 0;
  PlaceItemDestinationQuestData Data;
};

// From the server to a player: the player can use the object now. Ignored if it is older than the last command.
struct ActivateObjectOnSceneCommand {
  int32_t ObjectId = 0;
  uint32_t Tick = 0;
};
// From the server to a player: the player can't use the object any more. Ignored if not newer than the last command.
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
// From the server to a player: the player has placed all items.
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
