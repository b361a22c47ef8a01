#pragma once

#include "engine/math/Color.h"
#include "engine/render/Material.h"
#include "engine/scene/Component.h"

namespace engine {

// What surrounds all scenes: fog that thickens from one distance to another, the light that comes from everywhere, and
// the sky.
struct Environment {
  ENGINE_RECORD(Environment)
  static Environment& Get();

  bool hasFog = false;
  Color fogColor = {0.6f, 0.68f, 0.75f, 1};
  float fogStart = 20;  // metres; nothing but fog from the end on
  float fogEnd = 200;
  Color ambient = {0.3f, 0.33f, 0.38f, 1};
  AssetRef<Material> sky;  // none: cameras clear to their colour

  // The sky's material to change: the first call replaces the shared one by a copy. Null without a sky.
  Material* OwnSky();

 private:
  std::shared_ptr<Material> _ownSky;
};

// Gives the environment these values while it is enabled: every map has one. Of several the last one counts.
class EnvironmentSettings final : public Component {
 public:
  ENGINE_TYPE(EnvironmentSettings)
  void OnEnable() override;
  void OnDisable() override;

 private:
  Environment _values;
};

}  // namespace engine
