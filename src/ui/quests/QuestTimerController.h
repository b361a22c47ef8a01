#pragma once

#include "core/values/UniqueId.h"
#include "meta/npcs/NpcBioData.h"
#include "meta/quests/Quest.h"
#include "ui/controllers/AbstractController.h"

namespace core {
class EventManager;
}
namespace meta {
class RelativeTimeObjective;
struct QuestInfo;
}  // namespace meta

namespace ui {

class AssetImageController;
class ButtonController;
class CountdownTimerController;

// In a corner of the shelter: a person whose quest ends today, and the time that is left for the quest. A tap opens the
// quest. Hidden if there is no such quest.
class QuestTimerController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(QuestTimerController)
  void InjectFrom(engine::Scope& scope) override;
  // Follows the account's quests from now on.
  void InitializeFrom(const meta::QuestInfo& quests);
  void Shutdown();

  void OnCreate() override;

 private:
  void InitializeQuest(const meta::QuestInfo& quests);
  // Returns null if the person has no quest with a time limit.
  static meta::QuestPtr FindTimedQuest(const meta::QuestInfo& quests, const core::UniqueId& npcId);
  void OnClick() const;

  engine::Ref<CountdownTimerController> _timerController;
  engine::Ref<AssetImageController> _npcIcon;
  engine::Ref<ButtonController> _goToQuestsButton;

  core::UniqueId _timedQuestId;  // empty if there is no such quest
  const meta::INpcBioDataRepository* _npcRepository = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace ui
