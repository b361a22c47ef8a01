#pragma once

#include <string>

#include "engine/tween/Tween.h"

namespace engine {
class Label;
}

namespace ui {

// Somebody's money, whose digits run whenever it has changed.
class BalanceAnimation {
 public:
  void Show(engine::Label& label, std::string balance, float seconds);

 private:
  std::string _balance;  // that the label shows, or is about to
  engine::Tween _tween;
};

}  // namespace ui
