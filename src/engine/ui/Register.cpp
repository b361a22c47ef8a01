/*
 * Adds the component types of the UI and the font type to a type registry in a single call, under
 * the module name "ui".
 */
#include "engine/ui/Register.h"

#include "engine/types/TypeRegistry.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/RecyclingScrollView.h"
#include "engine/ui/Widgets.h"

namespace engine {

void RegisterUiTypes(TypeRegistry& r) {
  r.Module("ui");
  r.Add<RectTransform>();
  r.Add<Canvas>();
  r.Add<CanvasGroup>();
  r.Add<RectMask>();
  r.Add<Image>();
  r.Add<RawImage>();
  r.Add<Polyline>();
  r.Add<NonDrawingGraphic>();
  r.Add<GradientEffect>();
  r.Add<Label>();
  r.Add<LocalizedText>();
  r.Add<Font>();
  r.Add<LayoutElement>();
  r.Add<ContentFitter>();
  r.Add<RowGroup>();
  r.Add<ColumnGroup>();
  r.Add<GridGroup>();
  r.Add<Button>();
  r.Add<Toggle>();
  r.Add<Slider>();
  r.Add<TextField>();
  r.Add<Scrollbar>();
  // The base stands before the type derived from it: RecyclingScrollView names ScrollView as its
  // base in Describe.
  r.Add<ScrollView>();
  r.Add<RecyclingScrollView>();
}

}  // namespace engine
