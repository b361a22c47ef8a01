#pragma once

#include "engine/types/TypeInfo.h"

namespace battle {

// The component that shows and hides the loading screen.
class ILoadingTransitionController {
 public:
  ENGINE_INTERFACE(ILoadingTransitionController)

  virtual bool IsVisible() const = 0;
  // Animated, it fades out. Then the player's input may be unlocked.
  virtual void SetVisible(bool visible, bool animated, bool shouldUnlockInput) = 0;
};

}  // namespace battle
