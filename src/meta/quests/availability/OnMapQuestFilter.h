#pragma once

#include <cstdint>

namespace meta {

class Quest;
struct QuestBehaviorScriptSettings;

// Tells what of a quest belongs on a map. Modifiers of objectives, stages and quests name maps; without any, all maps
// will do.
class OnMapQuestFilter final {
 public:
  // -1 for every map.
  explicit OnMapQuestFilter(int32_t mapId) : _mapId(mapId) {}

  // Whether the quest can go on there. False when it is complete.
  bool IsCurrentObjectiveCompatible(const Quest& quest) const;
  bool IsQuestScriptCompatible(const Quest& quest, const QuestBehaviorScriptSettings& scriptSettings) const;

 private:
  const int32_t _mapId;
};

}  // namespace meta
