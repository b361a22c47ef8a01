#pragma once

#include <functional>
#include <string>

#include "battle/client/modes/BattleResults.h"
#include "battle/rules/modes/GameModeManager.h"
#include "engine/base/Event.h"
#include "engine/scene/SceneObject.h"
#include "engine/tasks/TaskOwner.h"

namespace battle {

class CharacterDamagedEventArgs;
class InGameView;
class IUiManager;
class PhotoStudioManager;

// The screen of a raid: the time that is left, the way out for who gives up, and in the end what came of it. It comes
// up as soon as its picture is loaded and goes with this.
class InGameUiController final : public IInGameUiController, public engine::TaskOwner {
 public:
  // `exitFromSession` is called when the player has seen how the raid ended.
  InGameUiController(core::EventManager& eventManager, PhotoStudioManager& photoStudio, IUiManager& uiManager,
                     std::function<void()> exitFromSession);
  ~InGameUiController() override;

  void StartSessionCountdown() override { _hasCountdown = true; }
  void ShowTimeLeft(int32_t seconds);                 // negative without a limit
  void ShowTimeToExit(std::optional<float> seconds);  // while he stands in an exit
  void ShowHealth(float health);
  // The weapon in hand; empty without one that needs ammunition.
  void ShowWeapon(const std::string& text);
  void SetConnectionLost(bool isLost);
  // Whether the player can give up: as long as he has a character, and until he has done so. He is asked first.
  void OfferToLeave(bool isOffered);
  // What the player can do now; empty for nothing.
  void ShowAction(const std::string& text);
  engine::Event<> ActionClicked;
  // First without the numbers, and again when they are there.
  void ShowEndGameView(const BattleResults& battleResults);

 private:
  void Initialize(engine::SceneObject& object);
  void AskWhetherToLeave();
  void Show() const;
  void ShowDamage(const CharacterDamagedEventArgs& eventArgs) const;

  core::EventManager& _eventManager;
  PhotoStudioManager& _photoStudio;
  IUiManager& _uiManager;
  const std::function<void()> _exitFromSession;
  engine::Ref<engine::SceneObject> _object;
  engine::Ref<const InGameView> _view;
  bool _hasCountdown = false;
  int32_t _secondsLeft = -1;
  int32_t _secondsToExit = -1;
  int32_t _health = 0;
  bool _isConnectionLost = false;
  bool _canLeave = false;
  std::string _action;
  std::string _weapon;
  std::optional<BattleResults> _battleResults;
};

}  // namespace battle
