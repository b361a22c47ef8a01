/*
 * Shows a countdown and a person's picture for one active quest with a time limit, and announces
 * that quest when clicked. InitializeFrom shows the first data and then subscribes to changes, so
 * both paths run through InitializeQuest until Shutdown ends the subscription. _timedQuestId
 * connects the steps: it keeps a running timer from being restarted and tells the click which
 * quest is meant, with an empty id for none.
 */
#include "ui/quests/QuestTimerController.h"

#include "core/events/EventManager.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "items/data/LetterDescription.h"
#include "meta/quests/QuestEvents.h"
#include "meta/quests/QuestFactory.h"
#include "meta/quests/QuestUtils.h"
#include "ui/controllers/AssetImageController.h"
#include "ui/controllers/ButtonController.h"
#include "ui/controllers/progress/CountdownTimerController.h"
#include "ui/quests/QuestTimeLeft.h"
#include "ui/screens/UiEvents.h"

namespace ui {

void QuestTimerController::Describe(engine::TypeBuilder<QuestTimerController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &QuestTimerController::_view);
  t.Field("_timerController", &QuestTimerController::_timerController);
  t.Field("_npcIcon", &QuestTimerController::_npcIcon);
  t.Field("_goToQuestsButton", &QuestTimerController::_goToQuestsButton);
}

void QuestTimerController::OnCreate() {
  _goToQuestsButton->OnClick().Add(this, [this] { OnClick(); });
}

void QuestTimerController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  scope.Get(_npcRepository, _eventManager);
}

void QuestTimerController::InitializeFrom(const meta::QuestInfo& quests) {
  InitializeQuest(quests);
  // The handler captures this, and this is also the key for Shutdown, which therefore has to run
  // before the controller is destroyed.
  _eventManager->Subscribe<meta::QuestInfoChangedEventArgs>(
      [this](const auto& eventArgs) { InitializeQuest(*eventArgs.QuestInfo); }, this);
}

void QuestTimerController::Shutdown() {
  // The manager is null if Shutdown comes without a preceding injection.
  if (_eventManager) _eventManager->UnsubscribeByKey(this);
}

void QuestTimerController::InitializeQuest(const meta::QuestInfo& quests) {
  const auto isShown = [this](const meta::QuestPtr& quest) { return quest->Id == _timedQuestId; };
  if (std::ranges::any_of(quests.ActiveQuests, isShown)) return;  // the shown quest still runs, and so does its timer

  const auto& people = _npcRepository->GetAllData();
  // Only the first person marked for the main screen counts. If that person has no timed quest,
  // the controller hides, even if another marked person has one.
  const auto npc = std::ranges::find_if(people, [](const auto& person) { return person->ShowOnMainScreen; });
  const meta::QuestPtr quest = npc == people.end() ? nullptr : FindTimedQuest(quests, (*npc)->Id);
  _timedQuestId = quest ? quest->Id : core::UniqueId::Empty;
  SetVisible(quest != nullptr);
  if (!quest) return;
  // FindTimedQuest accepts only quests with a timed objective, which this dereference relies on.
  ShowTimeLeft(*_timerController, *meta::QuestUtils::GetTimedObjective(*quest));
  _npcIcon->InitializeFrom((*npc)->AtlasName, (*npc)->AvatarName);
}

meta::QuestPtr QuestTimerController::FindTimedQuest(const meta::QuestInfo& quests, const core::UniqueId& npcId) {
  const auto quest = std::ranges::find_if(quests.ActiveQuests, [&](const meta::QuestPtr& each) {
    // A sender of another type gives null, and the quest is passed over. Among several matches,
    // the first in the list wins.
    const auto* sender = engine::As<items::NpcReferenceRewardText>(each->Data->LetterSender.get());
    return sender && sender->NpcBioId == npcId && meta::QuestUtils::GetTimedObjective(*each);
  });
  return quest == quests.ActiveQuests.end() ? nullptr : *quest;
}

void QuestTimerController::OnClick() const {
  if (!_timedQuestId.IsEmpty()) _eventManager->Publish(QuestNotificationClickedEvent(_timedQuestId));
}

}  // namespace ui
