#pragma once

#include <functional>
#include <memory>

#include "battle/client/localization/MessageBoxConfiguration.h"
#include "core/prefs/LayoutSettings.h"
#include "engine/assets/AssetService.h"
#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"
#include "ui/layout/CustomizableElement.h"

namespace engine {
class LocalizedText;
class Slider;
class Template;
}  // namespace engine

namespace ui {

class ButtonController;
class CustomLayoutController;
class UiManager;

// The screen on which the player arranges the controls of a raid. It shows a copy of the HUD, whose elements can be
// dragged, and controls for the element that was touched last. Its owner stores the layout.
class CustomLayoutEditorController final : public GenericController<BaseView>,
                                           private CustomizableElementEditModeController::IEventsHandler {
 public:
  ENGINE_TYPE(CustomLayoutEditorController)
  using SaveCallback = std::function<void(const core::LayoutSettings&)>;

  void InjectFrom(engine::Scope& scope) override;
  // Shows that layout; an invalid one stands for the default preset. The player's layout is passed on when it is saved:
  // an invalid one after a reset.
  void Initialize(const core::LayoutSettings& currentSettings, SaveCallback onSaveCallback,
                  std::function<void()> onCloseCallback);

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;
  // Closes the editor, like its button. Asks first whether to save changes.
  void Close();

  // The layout has been reset, and not been changed since.
  bool IsDefaultLayout() const { return _resetToDefaultLayout; }
  bool HasChangesToSave() const { return _isDirty || _resetToDefaultLayout; }
  core::LayoutSettings GetLayoutToSave() const;
  void ResetToDefault() { SetChanges(false, true); }
  void MarkDirty() { SetChanges(true, false); }
  void MarkLayoutAsSaved() { SetChanges(false, false); }

  void OnCreate() override;

 private:
  void OnSelected(CustomizableElement& element) override { SetSelectedElement(&element); }
  void OnDrag(CustomizableElement&) override { MarkDirty(); }

  void CreateCustomizableInstance();
  bool ApplyDefaultPreset() const;
  void SetChanges(bool isDirty, bool resetToDefaultLayout);
  void SetSelectedElement(CustomizableElement* element);  // null: none
  void SelectNothing() { SetSelectedElement(nullptr); }
  void OnSizeChanged();
  void OnOpacityChanged();
  void Move(engine::Vec2 direction);
  void AskToSave();
  void AskToReset();
  void Save();
  void Leave();

  engine::AssetRef<engine::Template> _layoutTemplate;  // the HUD; only the part with the CustomLayoutController is used
  engine::Ref<engine::SceneObject> _root;              // gets the copy of the HUD
  engine::Ref<ButtonController> _saveButton;
  engine::Ref<ButtonController> _resetButton;
  engine::Ref<ButtonController> _closeButton;
  battle::MessageBoxConfiguration _saveMessage;
  battle::MessageBoxConfiguration _saveWhenNothingToSaveMessage;
  battle::MessageBoxConfiguration _resetMessage;
  battle::MessageBoxConfiguration _exitWithUnsavedChangedMessage;
  engine::Ref<engine::SceneObject> _selectedElementRoot;
  engine::Ref<engine::Slider> _sizeController;
  engine::Ref<engine::Slider> _opacityController;
  engine::Ref<engine::LocalizedText> _sizeText;  // the texts get the percentages as {value}
  engine::Ref<engine::LocalizedText> _opacityText;
  float _pixelsPerPress = 10;
  engine::Ref<ButtonController> _moveLeftController;
  engine::Ref<ButtonController> _moveRightController;
  engine::Ref<ButtonController> _moveDownController;
  engine::Ref<ButtonController> _moveUpController;

  engine::Scope* _container = nullptr;
  const core::ILayoutPresetRepository* _layoutPresetRepository = nullptr;
  UiManager* _uiManager = nullptr;
  engine::Ref<CustomLayoutController> _customLayoutController;  // of the copy
  engine::Ref<CustomizableElement> _selectedElement;
  std::shared_ptr<engine::FloatVariable> _shownSize = std::make_shared<engine::FloatVariable>(100.0f);
  std::shared_ptr<engine::FloatVariable> _shownOpacity = std::make_shared<engine::FloatVariable>(100.0f);
  SaveCallback _onSaveCallback;
  std::function<void()> _onCloseCallback;
  bool _isDirty = false;
  bool _resetToDefaultLayout = false;
};

}  // namespace ui
