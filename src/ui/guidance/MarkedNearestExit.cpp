/*
 * Looks up scene objects and exits, and remembers the nearest exit in _exit from its marking until
 * its unmarking.
 */
#include "ui/guidance/MarkedNearestExit.h"

#include "battle/rules/world/ISceneObjectManager.h"
#include "meta/guidance/SceneObjectId.h"

namespace ui {

engine::Entity MarkedNearestExit::FindExit(const battle::ISceneObjectManager& objects, bool nearest, int32_t exitZoneId,
                                           int32_t playerId, bool isActive) {
  if (!nearest) return objects.FindExitZoneEntity(false, exitZoneId, playerId);
  // A remembered exit goes before a new search. Marking stores exit A; unmarking returns A again,
  // wherever the player is now, and then forgets it.
  const engine::Entity exit = _exit ? _exit : objects.FindExitZoneEntity(true, exitZoneId, playerId);
  _exit = isActive ? exit : engine::Entity();
  return exit;
}

engine::Entity MarkedNearestExit::Find(const battle::ISceneObjectManager& objects, const meta::SceneObjectId* id,
                                       int32_t playerId, bool isActive) {
  if (!id || id->ObjectType != meta::SceneObjectType::ExitZone) return objects.FindSceneObjectEntity(id, playerId);
  return FindExit(objects, id->ExitZone.Nearest, id->ExitZone.ExitZoneId, playerId, isActive);
}

}  // namespace ui
