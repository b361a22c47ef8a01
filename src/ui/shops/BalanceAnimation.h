#pragma once

#include <string>

#include "engine/tween/Tween.h"

namespace engine {
class Label;
}

namespace ui {

// Shows an amount of money, whose digits run when the amount changes.
class BalanceAnimation {
 public:
  void Show(engine::Label& label, std::string balance, float seconds);

 private:
  std::string _balance;  // the text of the label, or the end of the running animation
  engine::Tween _tween;
};

}  // namespace ui
