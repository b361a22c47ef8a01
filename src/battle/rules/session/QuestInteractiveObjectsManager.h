#pragma once

#include <cstdint>
#include <span>

#include "engine/entity/Query.h"
#include "meta/quests/Quest.h"

namespace battle {

// Activates objects of the map for players, as soon as an objective of their quests needs the object.
class QuestInteractiveObjectsManager {
 public:
  explicit QuestInteractiveObjectsManager(engine::World& world);

  void HandleQuest(int32_t playerId, std::span<const meta::QuestPtr> activeQuests);

 private:
  bool IsAvailable(int32_t objectId, int32_t playerId) const;

  engine::World& _world;
  const engine::EntityQuery _activatedObjectsQuery;
};

}  // namespace battle
