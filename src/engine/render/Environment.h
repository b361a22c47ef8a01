#pragma once

#include "engine/math/Color.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

// The environment of all scenes: distance fog, ambient light and the sky.
struct Environment {
  ENGINE_RECORD(Environment)
  static Environment& Get();

  bool hasFog = false;
  Color fogColor = {0.6f, 0.68f, 0.75f, 1};
  float fogStart = 20;  // in metres; only fog is visible beyond fogEnd
  float fogEnd = 200;
  Color ambient = {0.3f, 0.33f, 0.38f, 1};
  AssetRef<Material> sky;  // none: cameras clear to their colour

  // The sky's material for changes: the first call replaces the shared material by a copy. Null without a sky.
  Material* OwnSky();

 private:
  std::shared_ptr<Material> _ownSky;
};

// Sets the environment while the component is enabled. Every map has one; if there are several, the last one is used.
class EnvironmentSettings final : public Component {
 public:
  ENGINE_TYPE(EnvironmentSettings)
  void OnEnable() override;
  void OnDisable() override;

 private:
  Environment _values;
};

}  // namespace engine
