#pragma once

#include <string>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "battle/stage/effects/MaterialAnimationAsset.h"
#include "engine/scene/Component.h"
#include "engine/scene/Ref.h"

namespace engine {
class Button;
class Graphic;
class Image;
class Label;
}  // namespace engine

namespace battle {

class Blit;

// The texts and buttons over the picture of a raid. InGameUiController updates it.
class InGameView final : public engine::Component {
 public:
  ENGINE_TYPE(InGameView)
  void OnCreate() override;

  void SetTimeLeft(std::string text) const;
  void SetMessage(std::string text) const;
  void SetHealth(std::string text) const;
  void SetWeapon(std::string text) const;
  // How far automatic shooting is charged, 0 to 1. Without a target, it fades.
  void SetWeaponGlow(float glow, bool hasTarget) const;
  void ShowHurt() const;            // the player was hit
  void ShowHit(bool isHead) const;  // the player has hit a character
  // Shows the button for an action; an empty text hides the button.
  void SetAction(std::string text) const;
  // Hides everything else.
  void ShowResult(std::string header, std::string details) const;

  // These buttons may be null.
  engine::Button* LeaveButton() const;
  const battle::MessageBoxConfiguration& LeaveMessageConfiguration() const { return _leaveMessageConfiguration; }
  engine::Button* ContinueButton() const;
  engine::Button* ActionButton() const;

 private:
  engine::Ref<engine::Label> _timeText;
  engine::Ref<engine::Label> _messageText;
  engine::Ref<engine::Label> _healthText;
  engine::Ref<engine::Label> _weaponText;
  engine::Ref<engine::Image> _weaponGlow;
  std::string _damageEffectName;  // of the Blit that shows the damage
  engine::AssetRef<MaterialAnimationAsset> _damageAnimation;
  engine::Ref<engine::Graphic> _hitMarker;
  engine::Ref<engine::Button> _actionButton;
  engine::Ref<engine::Label> _actionText;
  engine::Ref<engine::SceneObject> _raid;
  engine::Ref<engine::Button> _leaveButton;
  battle::MessageBoxConfiguration _leaveMessageConfiguration;  // the confirmation for giving up
  engine::Ref<engine::SceneObject> _result;
  engine::Ref<engine::Label> _resultHeader;
  engine::Ref<engine::Label> _resultDetails;
  engine::Ref<engine::Button> _continueButton;
  engine::Ref<Blit> _damageEffect;
};

}  // namespace battle
