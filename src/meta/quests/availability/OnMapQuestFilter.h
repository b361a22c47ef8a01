#pragma once

#include <cstdint>

namespace meta {

class Quest;
struct QuestBehaviorScriptSettings;

// Tells which parts of a quest belong to a map. Modifiers of objectives, stages and quests name the maps; without such
// modifiers a quest belongs to all maps.
class OnMapQuestFilter final {
 public:
  // -1 for every map.
  explicit OnMapQuestFilter(int32_t mapId) : _mapId(mapId) {}

  // Whether the quest's current objective can make progress on the map. False for completed quests.
  bool IsCurrentObjectiveCompatible(const Quest& quest) const;
  bool IsQuestScriptCompatible(const Quest& quest, const QuestBehaviorScriptSettings& scriptSettings) const;

 private:
  const int32_t _mapId;
};

}  // namespace meta
