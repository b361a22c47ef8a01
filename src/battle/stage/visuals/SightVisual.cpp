/*
 * Switches a sight between its looks by activating one of its visual objects and deactivating the
 * others, and turns the render passes for the magnified picture on or off to match. SetMode uses
 * the mode's number as an index and then calls ShowScopePicture, which remembers whether this
 * sight has the picture on.
 */
#include "battle/stage/visuals/SightVisual.h"

#include "engine/render/RenderFeature.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"

namespace battle {

void SightVisual::Describe(engine::TypeBuilder<SightVisual>& t) {
  t.Base<engine::Component>();
  t.Field("_normalVisual", &SightVisual::_normalVisual);
  t.Field("_adsVisual", &SightVisual::_adsVisual);
  t.Field("_adsSniperScopeVisual", &SightVisual::_adsSniperScopeVisual);
  t.Field("_adsSniperScopeFov", &SightVisual::_adsSniperScopeFov);
  t.Field("_adsSniperScopeOffset", &SightVisual::_adsSniperScopeOffset);
}

void SightVisual::SetMode(Mode mode) {
  const engine::Ref<engine::SceneObject> visuals[] = {_normalVisual, _adsVisual, _adsSniperScopeVisual};
  const auto shown = static_cast<size_t>(mode);
  if (shown >= std::size(visuals) || !visuals[shown]) return;
  for (size_t i = 0; i < std::size(visuals); ++i)
    if (engine::SceneObject* visual = visuals[i].Get()) visual->SetActive(i == shown);
  ShowScopePicture(mode == Mode::AdsSniperScope);
}

void SightVisual::ShowScopePicture(bool isShown) {
  // The passes are shared, so a sight that never turned them on must not turn them off for another
  // when it's disabled.
  if (isShown == _isScopePictureShown) return;
  _isScopePictureShown = isShown;
  for (const char* name : {"AdsSniperScopeOpaque", "AdsSniperScopeTransparent"}) {
    auto* pass = dynamic_cast<engine::LayerFeature*>(engine::FindFeature(name));
    if (!pass) continue;
    pass->SetEnabled(isShown);
    if (!isShown) continue;
    pass->SetFieldOfView(_adsSniperScopeFov);
    pass->SetCameraOffset(_adsSniperScopeOffset);
  }
}

}  // namespace battle
