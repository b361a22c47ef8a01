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

// It is the hint's turn.
class ShowHintBoxEventArgs final : public core::GameEventArgs {
 public:
  ENGINE_TYPE(ShowHintBoxEventArgs)
  engine::LocalizedString Message;
  HintBoxController::Configuration Configuration;
  bool IsLast = false;  // no other one waits
};

// Gives the hints of quests their turns: each when nothing else has to be read. Who hears of them shows them.
class HintBoxManager final : public engine::ITickable {
 public:
  HintBoxManager(core::EventManager& eventManager, const UiManager& uiManager);
  ~HintBoxManager() override;

  // For places that don't tell it by ReadyForBattleEventArgs.
  void AllowMessagesShowing(bool isShelterMode) { _hintBoxQueue.Begin(isShelterMode); }
  void Tick() override;

 private:
  void HandleQuestHintBoxEvent(const meta::ShowQuestHintBoxEventArgs& eventArgs);

  core::EventManager& _eventManager;
  const UiManager& _uiManager;
  MessageQueue<ShowHintBoxEventArgs> _hintBoxQueue;
};

}  // namespace ui
