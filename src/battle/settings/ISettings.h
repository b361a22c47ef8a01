#pragma once

#include "engine/types/TypeInfo.h"

namespace battle {

// A few values that change how the device draws, sounds or reacts. Design data and scenes have them.
class ISettings {
 public:
  ENGINE_INTERFACE(ISettings)

  // Puts them into effect. Nothing where the device has no such thing.
  virtual void Apply() const = 0;
  virtual bool IsValid() const { return true; }
};

}  // namespace battle
