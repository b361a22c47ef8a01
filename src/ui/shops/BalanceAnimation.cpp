/*
 * Starts a new run of digits only for a changed text, ending one still underway.
 */
#include "ui/shops/BalanceAnimation.h"

#include "engine/ui/UiTweens.h"

namespace ui {

void BalanceAnimation::Show(engine::Label& label, std::string balance, float seconds) {
  if (balance == _balance) return;
  _tween.Kill();
  _tween = engine::TextTo(label, balance, seconds);
  _balance = std::move(balance);
}

}  // namespace ui
