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

// In a corner of the shelter: who wants something done today, and how much time is left for it. A tap leads to the
// quest. Hidden when nobody does.
class QuestTimerController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(QuestTimerController)
  void InjectFrom(engine::Scope& scope) override;
  // Follows the account's quests from here on.
  void InitializeFrom(const meta::QuestInfo& quests);
  void Shutdown();

  void OnCreate() override;

 private:
  void InitializeQuest(const meta::QuestInfo& quests);
  // Null when the person wants nothing that has to be done in time.
  static meta::QuestPtr FindTimedQuest(const meta::QuestInfo& quests, const core::UniqueId& npcId);
  void OnClick() const;

  engine::Ref<CountdownTimerController> _timerController;
  engine::Ref<AssetImageController> _npcIcon;
  engine::Ref<ButtonController> _goToQuestsButton;

  core::UniqueId _timedQuestId;  // empty without one
  const meta::INpcBioDataRepository* _npcRepository = nullptr;
  core::EventManager* _eventManager = nullptr;
};

}  // namespace ui
