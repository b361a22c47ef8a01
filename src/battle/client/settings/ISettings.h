#pragma once

#include "engine/types/TypeInfo.h"

namespace engine {
class Scope;
}

namespace battle {

// A group of settings for drawing, sound or controls. Comes from design data and from scenes.
class ISettings {
 public:
  ENGINE_INTERFACE(ISettings)

  // Applies the settings to the services in `scope`, the scope of the client's current state, which may be null. Skips
  // missing services. Clients share the settings, so keep no pointer to a service.
  virtual void Apply(engine::Scope* scope) const = 0;
  virtual bool IsValid() const { return true; }
};

}  // namespace battle
