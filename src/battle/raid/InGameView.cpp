#include "battle/raid/InGameView.h"

#include "battle/stage/effects/Blit.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiTweens.h"
#include "engine/ui/Widgets.h"

namespace battle {

void InGameView::Describe(engine::TypeBuilder<InGameView>& t) {
  t.Base<engine::Component>();
  t.Field("_timeText", &InGameView::_timeText);
  t.Field("_messageText", &InGameView::_messageText);
  t.Field("_healthText", &InGameView::_healthText);
  t.Field("_weaponText", &InGameView::_weaponText);
  t.Field("_weaponGlow", &InGameView::_weaponGlow);
  t.Field("_damageEffectName", &InGameView::_damageEffectName);
  t.Field("_damageAnimation", &InGameView::_damageAnimation);
  t.Field("_hitMarker", &InGameView::_hitMarker);
  t.Field("_actionButton", &InGameView::_actionButton);
  t.Field("_actionText", &InGameView::_actionText);
  t.Field("_raid", &InGameView::_raid);
  t.Field("_leaveButton", &InGameView::_leaveButton);
  t.Field("_leaveMessageConfiguration", &InGameView::_leaveMessageConfiguration);
  t.Field("_result", &InGameView::_result);
  t.Field("_resultHeader", &InGameView::_resultHeader);
  t.Field("_resultDetails", &InGameView::_resultDetails);
  t.Field("_continueButton", &InGameView::_continueButton);
}

void InGameView::OnCreate() {
  if (!_damageEffectName.empty()) _damageEffect = engine::As<Blit>(engine::FindFeature(_damageEffectName));
}

void InGameView::SetTimeLeft(std::string text) const {
  engine::SetText(_timeText, std::move(text));
}

void InGameView::SetMessage(std::string text) const {
  engine::SetText(_messageText, std::move(text));
}

void InGameView::SetHealth(std::string text) const {
  engine::SetText(_healthText, std::move(text));
}

void InGameView::SetWeapon(std::string text) const {
  engine::SetText(_weaponText, std::move(text));
}

void InGameView::SetWeaponGlow(float glow, bool hasTarget) const {
  engine::Image* image = _weaponGlow.Get();
  if (!image) return;
  image->Parent()->SetActive(glow > 0);
  image->SetFillAmount(glow);
  image->SetColor(hasTarget ? engine::Color{0.95f, 0.72f, 0.29f, 1} : engine::Color{0.91f, 0.93f, 0.95f, 0.6f});
}

void InGameView::ShowHurt() const {
  Blit* effect = _damageEffect.Get();
  engine::Material* material = effect ? effect->OwnMaterial() : nullptr;
  if (!material || !_damageAnimation) return;
  engine::KillAll(effect);  // the flash of the last hit
  effect->SetEnabled(true);
  _damageAnimation->CreateSequence(*material, *effect).Call([effect] { effect->SetEnabled(false); }).Play();
}

void InGameView::ShowHit(bool isHead) const {
  engine::Graphic* marker = _hitMarker.Get();
  if (!marker) return;
  marker->SetColor(isHead ? engine::Color{0.9f, 0.25f, 0.2f, 1} : engine::Color{1, 1, 1, 1});
  engine::FadeTo(*marker, 0, 0.35f).Play();
}

void InGameView::SetAction(std::string text) const {
  if (engine::Button* button = _actionButton.Get()) button->Object().SetActive(!text.empty());
  engine::SetText(_actionText, std::move(text));
}

void InGameView::ShowResult(std::string header, std::string details) const {
  engine::SetText(_resultHeader, std::move(header));
  engine::SetText(_resultDetails, std::move(details));
  if (engine::SceneObject* raid = _raid.Get()) raid->SetActive(false);
  if (engine::SceneObject* result = _result.Get()) result->SetActive(true);
}

engine::Button* InGameView::LeaveButton() const {
  return _leaveButton.Get();
}

engine::Button* InGameView::ContinueButton() const {
  return _continueButton.Get();
}

engine::Button* InGameView::ActionButton() const {
  return _actionButton.Get();
}

}  // namespace battle
