/*
 * Moves the alpha of an image up and down between 0 and 1, beginning dark, by a share of the glow
 * time in each frame.
 */
#include "ui/framework/animation/GlowView.h"

#include "engine/process/FrameClock.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"

namespace ui {

void GlowView::Describe(engine::TypeBuilder<GlowView>& t) {
  t.Base<BaseView>().Mark(engine::Steps::kUpdate);
  t.Field("_image", &GlowView::_image);
  t.Field("_glowTime", &GlowView::_glowTime);
}

void GlowView::OnStart() {
  _image->SetAlpha(0);
}

void GlowView::OnUpdate() {
  if (_glowTime == 0) return;
  engine::Image& image = *_image;
  const float step = engine::FrameClock::Get().Delta() / _glowTime;
  const float alpha = image.Alpha() + (_adding ? step : -step);
  image.SetAlpha(alpha);
  // Changes direction only at the ends; in between, the image keeps rising or falling.
  if (alpha >= 1 || alpha <= 0) _adding = alpha <= 0;
}

}  // namespace ui
