/*
 * Compares the map ids in the modifiers of a quest with the filter's map; a single modifier for
 * another map is enough to refuse.
 */
#include "meta/quests/availability/OnMapQuestFilter.h"

#include <algorithm>

#include "meta/quests/Quest.h"
#include "meta/quests/QuestModifiers.h"

namespace meta {

namespace {

// With mapId 3, modifiers for maps 3 and 5 give true because of the 5. Modifiers of other types
// are ignored, so an empty list gives false.
bool NamesAnotherMap(const QuestModifiers& modifiers, int32_t mapId) {
  return std::ranges::any_of(modifiers, [mapId](const QuestModifierPtr& modifier) {
    if (const auto* onMap = engine::As<OnMapModifier>(modifier.get())) return onMap->MapId != mapId;
    const auto* showOnMap = engine::As<ShowOnMapModifier>(modifier.get());
    return showOnMap && showOnMap->MapId != mapId;
  });
}

}  // namespace

bool OnMapQuestFilter::IsCurrentObjectiveCompatible(const Quest& quest) const {
  if (_mapId == -1) return true;
  const AbstractQuestStage* stage = quest.GetCurrentProgress().GetCurrentStageIfNotCompleted();
  // Only the first open objective is examined, together with its stage and the quest.
  const QuestObjective* objective = stage ? stage->GetFirstActiveObjective() : nullptr;
  return objective && !NamesAnotherMap(objective->Modifiers, _mapId) &&
         !NamesAnotherMap(stage->Data.Modifiers, _mapId) && !NamesAnotherMap(quest.Data->Modifiers, _mapId);
}

bool OnMapQuestFilter::IsQuestScriptCompatible(const Quest& quest,
                                               const QuestBehaviorScriptSettings& scriptSettings) const {
  // The script's own modifiers, if set, replace those of the quest instead of adding to them.
  const QuestModifiers& modifiers = scriptSettings.Modifiers ? *scriptSettings.Modifiers : quest.Data->Modifiers;
  return _mapId == -1 || !NamesAnotherMap(modifiers, _mapId);
}

}  // namespace meta
