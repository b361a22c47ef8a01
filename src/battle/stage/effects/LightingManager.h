#pragma once

#include "engine/scene/Component.h"

namespace battle {

// On the object that holds the lights of a map.
class LightingRootTag final : public engine::Component {
 public:
  ENGINE_TYPE(LightingRootTag)
};

class ILightingManager {
 public:
  virtual ~ILightingManager() = default;
  virtual LightingRootTag* GetLightingRoot() const = 0;  // null when there is none
};

// Finds the lighting root of the scenes that are loaded when the manager is made.
class LightingManager final : public ILightingManager {
 public:
  LightingManager();
  LightingRootTag* GetLightingRoot() const override { return _lightingRootTag.Get(); }

 private:
  engine::Ref<LightingRootTag> _lightingRootTag;
};

class NullLightingManager final : public ILightingManager {
 public:
  LightingRootTag* GetLightingRoot() const override { return nullptr; }
};

}  // namespace battle
