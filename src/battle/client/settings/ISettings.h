#pragma once

#include "engine/types/TypeInfo.h"

namespace engine {
class Scope;
}

namespace battle {

// A few values that change how the device draws, sounds or reacts. Design data and scenes have them.
class ISettings {
 public:
  ENGINE_INTERFACE(ISettings)

  // Puts them into effect, by the services of the place where the player is; null between places. Nothing where there
  // is no such thing. Clients share their settings: keep no service.
  virtual void Apply(engine::Scope* scope) const = 0;
  virtual bool IsValid() const { return true; }
};

}  // namespace battle
