#pragma once

#include "engine/entity/Entity.h"

namespace battle {
class ISceneObjectManager;
}
namespace meta {
struct SceneObjectId;
}

namespace ui {

// Finds objects that are marked or unmarked. "The nearest exit" stays the one that was marked: when its mark is taken
// away, the player may be nearer to another exit.
class MarkedNearestExit {
 public:
  // These return the null entity for missing objects.
  engine::Entity FindExit(const battle::ISceneObjectManager& objects, bool nearest, int32_t exitZoneId,
                          int32_t playerId, bool isActive);
  engine::Entity Find(const battle::ISceneObjectManager& objects, const meta::SceneObjectId* id, int32_t playerId,
                      bool isActive);

 private:
  engine::Entity _exit;  // null while the nearest exit has no mark
};

}  // namespace ui
