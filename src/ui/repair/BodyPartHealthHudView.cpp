/*
 * Colours the images of a body part with the palette entry for its health status. UpdateView runs
 * when a displayed number changes, but touches the images only if the status has changed too.
 */
#include "ui/repair/BodyPartHealthHudView.h"

#include <utility>

#include "core/utils/CheckUtils.h"
#include "engine/scene/SceneObject.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"
#include "ui/framework/style/ValueMappedColorPalette.h"

namespace ui {

void BodyPartHealthHudView::Describe(engine::TypeBuilder<BodyPartHealthHudView>& t) {
  t.Base<AbstractHealthView>();
  t.Field("_images", &BodyPartHealthHudView::_images);
  t.Field("_palette", &BodyPartHealthHudView::_palette);
}

void BodyPartHealthHudView::OnCreate() {
  core::CheckUtils::ReferenceExistOrThrow(_palette, "_palette", Object().Name());
}

void BodyPartHealthHudView::UpdateView() {
  const Status status = GetHealthVisualizationStatus();
  if (std::exchange(_lastStateUpdate, status) == status) return;
  const engine::Color color = _palette->FindColor(static_cast<float>(status));
  // Only red, green and blue come from the palette, so an image that is partly transparent stays
  // so.
  for (const auto& image : _images) image->SetColor({color.r, color.g, color.b, image->Alpha()});
}

}  // namespace ui
