#pragma once

#include <deque>

#include "core/events/GameEventArgs.h"
#include "engine/scope/EntryPoints.h"
#include "ui/controllers/HintBoxController.h"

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

// Gives the hints of quests their turns in a raid: once the player has his character, one at a time, each after its own
// delay. Others wait behind it. Hints that only belong to the shelter are dropped.
class HintBoxManager final : public engine::ITickable {
 public:
  HintBoxManager(core::EventManager& eventManager, const UiManager& uiManager);
  ~HintBoxManager() override;
  void Tick() override;

 private:
  struct HintBoxToDisplay {
    ShowHintBoxEventArgs Hint;
    double TimeHandled;            // real time, as all here
    float DelayBeforeDisplay = 0;  // seconds
  };

  void HandleQuestHintBoxEvent(const meta::ShowQuestHintBoxEventArgs& eventArgs);

  core::EventManager& _eventManager;
  const UiManager& _uiManager;
  std::deque<HintBoxToDisplay> _hintBoxQueue;
  double _timeStartHandling = 0;
  bool _isEnabled = false;
};

}  // namespace ui
