#include "meta/quests/Register.h"

#include "engine/types/TypeRegistry.h"
#include "meta/quests/QuestGuidelines.h"
#include "meta/quests/QuestItemFilters.h"
#include "meta/quests/QuestNotification.h"

namespace meta {

// One a line: each kind comes with a change of its own.
void RegisterQuestTypes(engine::TypeRegistry& r) {
  r.Add<QuestNotification>();
  r.Add<ShowMessageBoxNotification>();

  // Requirements
  r.Add<ActiveQuestFilter>();
  r.Add<CompletedQuestFilter>();
  r.Add<ReadyToGiveRewardQuestFilter>();
  r.Add<ReadyToGiveRewardOrCompletedQuestFilter>();

  // Guidelines
  r.Add<QuestUiElementGuidelineData>();
  r.Add<QuestUiElementWithOperationCheckerGuidelineData>();
  r.Add<QuestEquipmentSlotGuidelineData>();
  r.Add<QuestSlotInContainerGuidelineData>();
  r.Add<QuestItemsGuidelineData>();
  r.Add<QuestTapAndTapItemInteractionGuidelineData>();
  r.Add<QuestInteractionGuidelineData>();
  r.Add<QuestShelterModuleGuidelineData>();
  r.Add<QuestGlobalMapMissionGuidelineData>();
  r.Add<QuestOrderGuidelineData>();
  r.Add<QuestRewardGuidelineData>();
}

}  // namespace meta
