#pragma once

#include "engine/math/Types.h"
#include "engine/scene/Component.h"

namespace battle {

// Belongs on the model of a sight, or of a weapon with a sight of its own: shows the sight as it looks from outside, to
// the aiming eye, and as a scope with a magnified picture.
class SightVisual final : public engine::Component {
 public:
  ENGINE_TYPE(SightVisual)

  enum class Mode : int32_t { Normal = 0, Ads = 1, AdsSniperScope = 2 };

  // Does nothing for a look that the sight doesn't have.
  void SetMode(Mode mode);

  void OnDisable() override { ShowScopePicture(false); }

 private:
  void ShowScopePicture(bool isShown);

  engine::Ref<engine::SceneObject> _normalVisual;
  engine::Ref<engine::SceneObject> _adsVisual;
  engine::Ref<engine::SceneObject> _adsSniperScopeVisual;
  float _adsSniperScopeFov = 7;  // degrees
  engine::Vec3 _adsSniperScopeOffset;
  bool _isScopePictureShown = false;  // by this sight: all sights share the passes that draw it
};

}  // namespace battle
