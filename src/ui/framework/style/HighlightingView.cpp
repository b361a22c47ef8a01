/*
 * Colours a graphic by its highlight state and passes the same state on to further views. The
 * first call stores the graphic's current colour as the normal one before painting over it, so
 * that a later return to normal can restore it.
 */
#include "ui/framework/style/HighlightingView.h"

#include "engine/base/Error.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Graphics.h"

namespace ui {

void HighlightingView::Colors::Describe(engine::TypeBuilder<Colors>& t) {
  t.Field("Normal", &Colors::Normal);
  t.Field("Available", &Colors::Available);
  t.Field("NotAvailable", &Colors::NotAvailable);
  t.Field("Action", &Colors::Action);
}

void HighlightingView::Describe(engine::TypeBuilder<HighlightingView>& t) {
  t.Base<BaseView>();
  t.Field("_targetGraphic", &HighlightingView::_targetGraphic);
  t.Field("_colors", &HighlightingView::_colors);
  t.Field("_additionalViews", &HighlightingView::_additionalViews);
}

bool HighlightingView::HasGraphic() const {
  return _targetGraphic.Get() != nullptr;
}

void HighlightingView::SetHighlighting(Highlighting highlighting) {
  if (engine::Graphic* graphic = _targetGraphic.Get()) {
    // Has to run before SetColor and only once, or a tint would be stored as the normal colour. It
    // also replaces a normal colour that the template has set.
    if (!_isInitialize) _colors.Normal = graphic->GetColor();
    graphic->SetColor(ColorOf(highlighting));
  }
  _isInitialize = true;
  // Each of these views uses its own colours for the state. They must not lead back to this view,
  // or the calls would never end.
  for (const auto& view : _additionalViews) view->SetHighlighting(highlighting);
}

const engine::Color& HighlightingView::ColorOf(Highlighting highlighting) const {
  switch (highlighting) {
    case Highlighting::Normal:
      return _colors.Normal;
    case Highlighting::Available:
      return _colors.Available;
    case Highlighting::NotAvailable:
      return _colors.NotAvailable;
    case Highlighting::Action:
      return _colors.Action;
  }
  // Reached only by a value outside the enumeration, such as one from a cast.
  throw engine::OutOfRange("highlighting");
}

}  // namespace ui
