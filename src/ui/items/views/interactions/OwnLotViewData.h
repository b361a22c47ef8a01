#pragma once

#include "ui/framework/data/Property.h"

namespace ui {

// What players see of their own offers only.
struct OwnLotViewData {
  Property<bool> IsCanceled;    // on its way back
  Property<float> SecondsLeft;  // until the goods go back
  Property<Unit> CancelLotCommand;
  Property<bool> IsOwnLot;
};

}  // namespace ui
