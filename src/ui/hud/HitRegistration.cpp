/*
 * Turns the damage and death events of the player's hits into a mark and two short texts. The
 * controller picks the kind of mark and keeps the running sums, and the view styles the mark and
 * restarts the animations. A kill is remembered by its entity, so the order of events matters: a
 * hit on a target already registered as dead gets the kill mark.
 */
#include "ui/hud/HitRegistration.h"

#include <algorithm>
#include <utility>

#include "battle/rules/damage/DamageMessages.h"
#include "engine/base/Numeric.h"
#include "engine/process/FrameClock.h"
#include "engine/scene/SceneObject.h"
#include "engine/tween/SequencePlayer.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Label.h"
#include "ui/controllers/UiStyleConfigType.h"

namespace ui {

void Describe(engine::TypeBuilder<HitType>& t) {
  using enum HitType;
  t.Value("Hit", Hit).Value("Head", Head).Value("Armor", Armor).Value("HeadArmor", HeadArmor).Value("Kill", Kill);
}

void HitRegistrationView::Describe(engine::TypeBuilder<HitRegistrationView>& t) {
  t.Base<BaseView>();
  t.Field("_styleConfig", &HitRegistrationView::_styleConfig);
  t.Field("_hitMark", &HitRegistrationView::_hitMark);
  t.Field("_armorHitMark", &HitRegistrationView::_armorHitMark);
  t.Field("_infoText", &HitRegistrationView::_infoText);
  t.Field("_infoTextAnimation", &HitRegistrationView::_infoTextAnimation);
  t.Field("_experienceText", &HitRegistrationView::_experienceText);
  t.Field("_experienceTextAnimation", &HitRegistrationView::_experienceTextAnimation);
}

void HitRegistrationView::ShowMark(HitType hitType) {
  engine::SequencePlayer& mark = *_hitMark;
  // This also holds for a second kill, which doesn't restart the mark. Once the animation has
  // ended, the old type no longer blocks anything.
  if (_currentHitType == HitType::Kill && mark.IsPlaying()) return;
  _currentHitType = hitType;
  _styleConfig.SetValue(hitType);
  if (hitType == HitType::Armor || hitType == HitType::HeadArmor)
    if (engine::SceneObject* armorMark = _armorHitMark.Get()) armorMark->SetActive(true);
  mark.Restart();
}

static void ShowText(const std::string& text, engine::Label& label, engine::SequencePlayer& animation) {
  if (text.empty()) return;
  label.SetText(text);
  animation.Restart();
}

void HitRegistrationView::ShowDamage(const std::string& text) const {
  ShowText(text, *_infoText, *_infoTextAnimation);
}

void HitRegistrationView::ShowExperience(const std::string& text) const {
  ShowText(text, *_experienceText, *_experienceTextAnimation);
}

void HitRegistrationController::Describe(engine::TypeBuilder<HitRegistrationController>& t) {
  t.Base<AbstractController>();
  t.Field("_view", &HitRegistrationController::_view);
  t.Field("_expFormat", &HitRegistrationController::_expFormat);
  t.Field("_secondsToKeepLastTarget", &HitRegistrationController::_secondsToKeepLastTarget);
}

void HitRegistrationController::AddRegisteredHit(const battle::RemoteDamageEvent& registeredHit) {
  HitType hitType = registeredHit.IsHeadShot() ? HitType::Head : HitType::Hit;
  if (registeredHit.ArmorHit) hitType = hitType == HitType::Head ? HitType::HeadArmor : HitType::Armor;
  // Death outranks head and armor: a head shot on armor gives HeadArmor, but Kill if the target is
  // in the list.
  if (std::ranges::find(_killedEntities, registeredHit.Target) != _killedEntities.end()) hitType = HitType::Kill;

  // Each hit is rounded before it is added, so two hits of 10.4 show 20, not 21. Halves go to the
  // even number: 2.5 counts as 2.
  const auto damage = static_cast<int32_t>(engine::RoundHalfEven(registeredHit.Damage));
  const double now = engine::FrameClock::Get().SinceStart();
  // The time runs from the latest hit, not the first. With 0.5 seconds, hits at 0, 0.4 and 0.8 all
  // add up, while one at 1.3 or later starts anew, as does a hit on another target.
  const bool isSameTarget = registeredHit.Target == _lastTarget && now < _lastTargetHitTime + _secondsToKeepLastTarget;
  _lastTargetDamage = isSameTarget ? _lastTargetDamage + damage : damage;
  _lastTarget = registeredHit.Target;
  _lastTargetHitTime = now;
  View().ShowMark(hitType);
  View().ShowDamage(std::to_string(_lastTargetDamage));
}

void HitRegistrationController::AddRegisteredKill(const battle::IsDeadEvent& registeredKill) {
  _killedEntities.push_back(registeredKill.Dead);
  View().ShowMark(HitType::Kill);
  // A kill without experience still gets its mark, but leaves the text and the sum as they were.
  if (registeredKill.Experience < 1) return;
  const double now = engine::FrameClock::Get().SinceStart();
  // Only exactly equal clock times count as one occasion. Kills worth 100 and 50 at the same time
  // show 100 and then 150; a kill at any other time starts again from zero.
  if (std::exchange(_lastKillTime, now) != now) _lastKillExperience = 0;
  _lastKillExperience += registeredKill.Experience;
  View().ShowExperience(engine::Format(_expFormat, _lastKillExperience));
}

}  // namespace ui
