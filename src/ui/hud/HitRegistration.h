#pragma once

#include <string>
#include <vector>

#include "engine/entity/Entity.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/UiStyleConfig.h"
#include "ui/hud/IDamageEventProcessor.h"

namespace engine {
class Label;
class SequencePlayer;
}  // namespace engine

namespace ui {

enum class HitType : int32_t { Hit = 0, Head = 1, Armor = 2, HeadArmor = 3, Kill = 4 };
void Describe(engine::TypeBuilder<HitType>& t);

// The mark at the crosshair when the player has hit somebody, with the damage, and with the experience for a kill.
class HitRegistrationView final : public BaseView {
 public:
  ENGINE_TYPE(HitRegistrationView)

  // The mark of a kill is shown to its end: other marks don't replace it.
  void ShowMark(HitType hitType);
  // Empty texts change nothing.
  void ShowDamage(const std::string& text) const;
  void ShowExperience(const std::string& text) const;

 private:
  UiStyleGroupConfig<HitType> _styleConfig;
  engine::Ref<engine::SequencePlayer> _hitMark;
  engine::Ref<engine::SceneObject> _armorHitMark;
  engine::Ref<engine::Label> _infoText;
  engine::Ref<engine::SequencePlayer> _infoTextAnimation;
  engine::Ref<engine::Label> _experienceText;
  engine::Ref<engine::SequencePlayer> _experienceTextAnimation;
  HitType _currentHitType = HitType::Hit;
};

// Confirms the player's hits. The damage to one target adds up while the hits follow each other quickly, the experience
// of kills only if one shot or explosion has killed several.
class HitRegistrationController final : public GenericController<HitRegistrationView>, public IDamageEventProcessor {
 public:
  ENGINE_TYPE(HitRegistrationController)

  void AddRegisteredHit(const battle::RemoteDamageEvent& registeredHit) override;
  void AddRegisteredKill(const battle::IsDeadEvent& registeredKill) override;

 private:
  std::string _expFormat = "+{0}GB";
  float _secondsToKeepLastTarget = 0.5f;
  double _lastTargetHitTime = 0;  // in seconds of real time since the program's start
  int32_t _lastTargetDamage = 0;
  double _lastKillTime = 0;  // as _lastTargetHitTime
  int32_t _lastKillExperience = 0;
  std::vector<engine::Entity> _killedEntities;
  engine::Entity _lastTarget;
};

}  // namespace ui
