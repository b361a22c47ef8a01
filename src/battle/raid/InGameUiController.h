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

// Controls the screen of a raid: the time that is left, the button for giving up, and the result at the end. The screen
// appears as soon as its template is loaded, and is removed with this object.
class InGameUiController final : public IInGameUiController, public engine::TaskOwner {
 public:
  // `exitFromSession` is called when the player closes the result.
  InGameUiController(core::EventManager& eventManager, PhotoStudioManager& photoStudio, IUiManager& uiManager,
                     std::function<void()> exitFromSession);
  ~InGameUiController() override;

  void StartSessionCountdown() override { _hasCountdown = true; }
  void ShowTimeLeft(int32_t seconds);                 // negative: no limit
  void ShowTimeToExit(std::optional<float> seconds);  // while the player is in an exit
  void ShowHealth(float health);
  // Describes the weapon in hand; empty without a firearm.
  void ShowWeapon(const std::string& text);
  // How far automatic shooting is charged, 0 to 1.
  void ShowWeaponGlow(float glow, bool hasTarget) const;
  void SetConnectionLost(bool isLost);
  // Shows the button for giving up, which asks for a confirmation: while the player has a character to give up.
  void OfferToLeave(bool isOffered);
  // Describes the action that the player can do now; empty for none.
  void ShowAction(const std::string& text);
  engine::Event<> ActionClicked;
  // Call it first without the result data, and again when the data has arrived.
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
