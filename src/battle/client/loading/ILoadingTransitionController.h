#pragma once

#include "engine/types/TypeInfo.h"

namespace battle {

// The component that shows and hides the loading screen.
class ILoadingTransitionController {
 public:
  ENGINE_INTERFACE(ILoadingTransitionController)

  virtual bool IsVisible() const = 0;
  // With `animated` the screen fades. `shouldUnlockInput` unlocks the player's input afterwards.
  virtual void SetVisible(bool visible, bool animated, bool shouldUnlockInput) = 0;
};

}  // namespace battle
