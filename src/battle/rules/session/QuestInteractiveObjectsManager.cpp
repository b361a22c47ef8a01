/*
 * Turns the open objectives of a player's quests into requests to the world. For each objective
 * that needs an object of the map, it asks for the object's activation unless the player has it
 * already, and for a placement objective also for a destination. The requests are entities that it
 * creates and doesn't wait for.
 */
#include "battle/rules/session/QuestInteractiveObjectsManager.h"

#include <algorithm>

#include "battle/rules/world/ActiveObjects.h"
#include "engine/entity/World.h"
#include "engine/log/Log.h"
#include "meta/quests/objectives/RaidObjectives.h"

namespace battle {

static const engine::Logger kLog = engine::Logger::Get("QuestInteractiveObjectsManager");

// An object counts as activated if it has a list of players and lacks the tag for objects that are
// active for everyone from the start.
QuestInteractiveObjectsManager::QuestInteractiveObjectsManager(engine::World& world)
    : _world(world),
      _activatedObjectsQuery(world.NewQuery()
                                 .All<ActiveObjectOnScene, engine::DynamicList<AvailableFor>>()
                                 .None<ActiveOnStartAndForEveryoneTag>()) {}

void QuestInteractiveObjectsManager::HandleQuest(int32_t playerId, std::span<const meta::QuestPtr> activeQuests) {
  for (const meta::QuestPtr& quest : activeQuests) {
    const meta::AbstractQuestStage* stage = quest->GetCurrentProgress().GetCurrentStageIfNotCompleted();
    // A null stage ends the loop at once, so a quest without an open stage asks for nothing.
    for (int32_t i = 0; stage && i < stage->GetObjectivesCount(); ++i) {
      const meta::QuestObjective* objective = stage->GetObjective(i);
      if (objective->IsCompleted()) continue;
      const auto* interaction = engine::As<meta::InteractWithActiveObjectOnSceneObjective>(objective);
      const auto* placement = engine::As<meta::PlaceItemObjective>(objective);
      if (!interaction && !placement) continue;

      // At least one of the two pointers is set here. If objective 0 is an interaction with object
      // 7 and objective 1 a placement in object 9, both objects are checked for activation, but
      // only 9 gets a destination, with objective index 1.
      const int32_t objectId = interaction ? interaction->ObjectId : placement->DestinationObjectId;
      if (!IsAvailable(objectId, playerId)) {
        kLog.Info(
            "Activate new object on scene. "
            "(playerId={PlayerId};questId={QuestId};questDataId={QuestDataId};activeObjectId={ActiveObjectId})",
            playerId, quest->Id, quest->DataId(), objectId);
        _world.Create(ActivateObjectOnSceneRequest{objectId, playerId});
      }
      if (!placement) continue;
      // Also sent for destinations that exist already, so that the player's client hears of them again.
      kLog.Info(
          "Initialize new place items destination. "
          "(playerId={PlayerId};questId={QuestId};questDataId={QuestDataId};activeObjectId={ActiveObjectId})",
          playerId, quest->Id, quest->DataId(), objectId);
      // Quest id, stage index and objective index are the values by which PlaceItemRequestHandler
      // later finds this objective again.
      _world.Create(InitializePlaceItemDestinationRequest{playerId, objectId, {quest->Id, stage->Index(), i}});
    }
  }
}

// Being active for other players isn't enough: this player must be in the object's own list.
bool QuestInteractiveObjectsManager::IsAvailable(int32_t objectId, int32_t playerId) const {
  return std::ranges::any_of(_activatedObjectsQuery.ToList(), [&](engine::Entity object) {
    return _world.Get<ActiveObjectOnScene>(object)->Id == objectId &&
           std::ranges::count(*_world.Get<engine::DynamicList<AvailableFor>>(object), playerId,
                              &AvailableFor::PlayerId) > 0;
  });
}

}  // namespace battle
