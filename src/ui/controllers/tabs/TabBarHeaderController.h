/*
 * Declares a header controller that hands its text to a label and one state value to three style
 * configs.
 */
#pragma once

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"
#include "ui/framework/style/UiStyleConfig.h"

namespace engine {
class LocalizedText;
}

namespace ui {

// The title above a screen. Its colour shows the state of the screen's subject.
class TabBarHeaderController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(TabBarHeaderController)

  enum class State { Normal = 0, Green = 1, GreenGlow = 2, Red = 3, Orange = 4 };

  void SetText(const engine::LocalizedString& text) const;
  void SetState(State state) const;

 private:
  engine::Ref<engine::LocalizedText> _title;
  // The three configs are keyed by the same State, so a new value concerns each of them and also
  // has to be named in Describe.
  UiStyleConfig<State, ColorPresetAsset> _blinkAnimationStyleConfig;
  UiStyleConfig<State, ColorPresetAsset> _backgroundStyleConfig;
  UiStyleConfig<State, TextStylePresetAsset> _textStyleStyleConfig;
};
void Describe(engine::TypeBuilder<TabBarHeaderController::State>& t);

}  // namespace ui
