#pragma once

#include "core/events/GameEventArgs.h"
#include "engine/scope/EntryPoints.h"
#include "ui/controllers/HintBoxController.h"
#include "ui/screens/MessageQueue.h"

namespace core {
class EventManager;
}
namespace meta {
class ShowQuestHintBoxEventArgs;
}

namespace ui {

class UiManager;

// A hint should be shown now.
class ShowHintBoxEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShowHintBoxEventArgs)
  engine::LocalizedString Message;
  HintBoxController::Configuration Configuration;
  bool IsLast = false;  // no other hint is waiting
};

// Publishes the hints of quests one after the other, while no other message is open. The event's subscribers show them.
class HintBoxManager final : public engine::ITickable {
 public:
  HintBoxManager(core::EventManager& eventManager, const UiManager& uiManager);
  ~HintBoxManager() override;

  // Starts the hints, for places that don't publish ReadyForBattleEventArgs.
  void AllowMessagesShowing(bool isShelterMode) { _hintBoxQueue.Begin(isShelterMode); }
  void Tick() override;

 private:
  void HandleQuestHintBoxEvent(const meta::ShowQuestHintBoxEventArgs& eventArgs);

  core::EventManager& _eventManager;
  const UiManager& _uiManager;
  MessageQueue<ShowHintBoxEventArgs> _hintBoxQueue;
};

}  // namespace ui
