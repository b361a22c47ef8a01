/*
 * Finds a map object by its id and defines how activation commands travel from the server to a
 * client. The registration lists the fields of each command, and the send functions fill a command
 * from plain values and pass it to the caller's command buffer, addressed to one connection.
 */
#include "battle/rules/world/ActiveObjects.h"

#include "engine/entity/World.h"
#include "engine/replication/LayoutRegistry.h"
#include "engine/replication/RemoteCall.h"

namespace battle {

// Walks the query's list in order, so the earlier object wins if two share an id.
// ActiveObjectOnScene is read without a null check: the query has to ask for that component.
engine::Entity FindActiveObject(const engine::World& world, const engine::EntityQuery& objects, int32_t objectId) {
  for (const engine::Entity object : objects.ToList())
    if (world.Get<ActiveObjectOnScene>(object)->Id == objectId) return object;
  return {};
}

void RegisterActiveObjectLayouts(engine::LayoutRegistry& layouts) {
  layouts.Call<ActivateObjectOnSceneCommand>("ActivateObjectOnSceneCommand", engine::Direction::ToClient)
      .Fields(&ActivateObjectOnSceneCommand::ObjectId, &ActivateObjectOnSceneCommand::Tick);
  layouts.Call<DeactivateObjectOnSceneCommand>("DeactivateObjectOnSceneCommand", engine::Direction::ToClient)
      .Fields(&DeactivateObjectOnSceneCommand::ObjectId, &DeactivateObjectOnSceneCommand::Tick);
  using Activation = PlaceItemDestinationActivationCommand;
  // The last three fields are the members of PlaceItemDestinationQuestData laid out flat. A member
  // added there reaches clients only if the command, its layout and the send function get it too.
  layouts.Call<Activation>("PlaceItemDestinationActivationCommand", engine::Direction::ToClient)
      .Fields(&Activation::DestinationObjectId, &Activation::QuestId, &Activation::StageIndex,
              &Activation::ObjectiveIndex);
  using Deactivation = PlaceItemDestinationDeactivationCommand;
  layouts.Call<Deactivation>("PlaceItemDestinationDeactivationCommand", engine::Direction::ToClient)
      .Fields(&Deactivation::DestinationObjectId, &Deactivation::QuestId, &Deactivation::StageIndex,
              &Deactivation::ObjectiveIndex);
}

void ClientActivationUtils::SendClientActivationCommand(engine::CommandBuffer& commandBuffer, int32_t objectId,
                                                        uint32_t tick, engine::Entity connection) {
  engine::Call(commandBuffer, ActivateObjectOnSceneCommand{objectId, tick}, engine::To(connection));
}

void ClientActivationUtils::SendClientPlaceItemDestinationActivationCommand(engine::CommandBuffer& commandBuffer,
                                                                            int32_t objectId,
                                                                            const PlaceItemDestinationQuestData& data,
                                                                            engine::Entity connection) {
  // The braces fill the command by position. StageIndex and ObjectiveIndex are both int32_t, so
  // swapping them would still compile.
  engine::Call(commandBuffer,
               PlaceItemDestinationActivationCommand{objectId, data.QuestId, data.StageIndex, data.ObjectiveIndex},
               engine::To(connection));
}

}  // namespace battle
