/*
 * Lets the player rearrange a copy of the HUD: select an element, change its size and opacity with
 * sliders, and move it with buttons. Initialize creates the copy if there is none, applies a
 * layout to it and keeps the callbacks. The handlers change the copy directly and mark the layout
 * dirty, and Save hands the result to the caller's callback. InjectFrom has to run before
 * Initialize, because creating the copy needs the scope and the UiManager.
 */
#include "ui/layout/CustomLayoutEditorController.h"

#include "engine/base/Numeric.h"
#include "engine/log/Log.h"
#include "engine/scene/Template.h"
#include "engine/scope/Scope.h"
#include "engine/types/TypeBuilder.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/ButtonController.h"
#include "ui/layout/ControlSchemeView.h"
#include "ui/layout/CustomLayoutController.h"
#include "ui/screens/UiManager.h"

namespace ui {

namespace {

const engine::Logger kLog = engine::Logger::Get("CustomLayoutEditorController");

// The limits are set before the value, so that the value meets its own element's range and not
// that of the element selected before.
void ShowRange(engine::Slider& slider, const core::MinMaxRange& range, float value) {
  slider.SetMin(range.Min);
  slider.SetMax(range.Max);
  slider.SetValue(value);
}

}  // namespace

void CustomLayoutEditorController::Describe(engine::TypeBuilder<CustomLayoutEditorController>& t) {
  using Self = CustomLayoutEditorController;
  t.Base<AbstractController>();
  t.Field("_view", &Self::_view);
  t.Field("_layoutTemplate", &Self::_layoutTemplate);
  t.Field("_root", &Self::_root);
  t.Field("_saveButton", &Self::_saveButton);
  t.Field("_resetButton", &Self::_resetButton);
  t.Field("_closeButton", &Self::_closeButton);
  t.Field("_saveMessage", &Self::_saveMessage);
  t.Field("_saveWhenNothingToSaveMessage", &Self::_saveWhenNothingToSaveMessage);
  t.Field("_resetMessage", &Self::_resetMessage);
  t.Field("_exitWithUnsavedChangedMessage", &Self::_exitWithUnsavedChangedMessage);
  t.Field("_selectedElementRoot", &Self::_selectedElementRoot);
  t.Field("_sizeController", &Self::_sizeController);
  t.Field("_opacityController", &Self::_opacityController);
  t.Field("_sizeText", &Self::_sizeText);
  t.Field("_opacityText", &Self::_opacityText);
  t.Field("_pixelsPerPress", &Self::_pixelsPerPress);
  t.Field("_moveLeftController", &Self::_moveLeftController);
  t.Field("_moveRightController", &Self::_moveRightController);
  t.Field("_moveDownController", &Self::_moveDownController);
  t.Field("_moveUpController", &Self::_moveUpController);
  t.Method("SelectNothing", &Self::SelectNothing);
}

void CustomLayoutEditorController::InjectFrom(engine::Scope& scope) {
  AbstractController::InjectFrom(scope);
  // Kept for CreateCustomizableInstance, so the scope has to stay alive until the copy exists.
  _container = &scope;
  scope.Get(_layoutPresetRepository);
  _uiManager = Object().FindAbove<UiManager>();
}

void CustomLayoutEditorController::OnCreate() {
  _saveButton->OnClick().Add(this, [this] { AskToSave(); });
  _resetButton->OnClick().Add(this, [this] { AskToReset(); });
  _closeButton->OnClick().Add(this, [this] { Close(); });
  _sizeController->OnChanged().Add(this, [this] { OnSizeChanged(); });
  _opacityController->OnChanged().Add(this, [this] { OnOpacityChanged(); });
  // The labels share these variables with the slider handlers, which only set a new number to
  // change the text.
  _sizeText->GetString().Variables().Set("value", _shownSize);
  _opacityText->GetString().Variables().Set("value", _shownOpacity);
  // Only the direction is given here. Move multiplies it by _pixelsPerPress, so with 5, a press to
  // the left moves by (-5, 0).
  _moveLeftController->OnClick().Add(this, [this] { Move({-1, 0}); });
  _moveRightController->OnClick().Add(this, [this] { Move({1, 0}); });
  _moveDownController->OnClick().Add(this, [this] { Move({0, -1}); });
  _moveUpController->OnClick().Add(this, [this] { Move({0, 1}); });
}

// --- The copy of the HUD

void CustomLayoutEditorController::Initialize(const core::LayoutSettings& currentSettings, SaveCallback onSaveCallback,
                                              std::function<void()> onCloseCallback) {
  _onSaveCallback = std::move(onSaveCallback);
  _onCloseCallback = std::move(onCloseCallback);
  // The copy is kept for later openings, which only replace the callbacks and apply their layout.
  if (!_customLayoutController) CreateCustomizableInstance();
  if (currentSettings.IsValid() && _customLayoutController) {
    _customLayoutController->Apply(currentSettings);
  } else {
    // Without valid settings, the player starts from the default preset. This branch also runs if
    // the copy couldn't be created, and then applies nothing.
    ApplyDefaultPreset();
  }
  MarkLayoutAsSaved();
}

// The copy gets no services and no character. Only its components for keyboards and touch screens are told which of
// them the player has, so that the copy has the same controls as the HUD.
void CustomLayoutEditorController::CreateCustomizableInstance() {
  const auto* source = _layoutTemplate->Root().FindBelow<CustomLayoutController>();
  if (!source)
    return kLog.Error("The layout's template {Template} has no CustomLayoutController", _layoutTemplate->Root().Name());
  // Passed to Instantiate to prepare the copy before its components are created, as
  // SetEditModeEnabled requires. The copy's root has the CustomLayoutController, because the copy
  // is made from that component and not from the template's root.
  const auto prepare = [this](engine::SceneObject& copy) {
    engine::SetLayerRecursively(copy, _uiManager->BaseCanvas().Object().Layer());
    for (ControlSchemeView* part : copy.FindAllBelow<ControlSchemeView>()) part->InjectFrom(*_container);
    copy.Find<CustomLayoutController>()->SetEditModeEnabled(true, this);
  };
  _customLayoutController = engine::Instantiate(*source, _root.Get(), engine::Place::Local, prepare);
}

bool CustomLayoutEditorController::ApplyDefaultPreset() const {
  const auto* preset = _layoutPresetRepository->TryGetData(core::LayoutPresetRepository::DefaultPresetId);
  if (preset && _customLayoutController) _customLayoutController->Apply(*preset);
  // Tells whether the preset exists, even if there was no copy to apply it to.
  return preset;
}

// --- The selected element

void CustomLayoutEditorController::SetSelectedElement(CustomizableElement* element) {
  // Selecting the same element again skips this block, so the sliders aren't filled anew.
  if (element != _selectedElement.Get()) {
    if (_selectedElement) _selectedElement->SetEditModeSelectedState(false);
    _selectedElement = nullptr;  // the new limits of the sliders must not change an element
    if (element) {
      element->SetEditModeSelectedState(true);
      ShowRange(*_sizeController, element->SizePercentRange(), element->GetSizeInPercent());
      ShowRange(*_opacityController, element->OpacityPercentRange(), element->GetOpacityInPercent());
    }
    _selectedElement = element;
  }
  _selectedElementRoot->SetActive(element);
}

void CustomLayoutEditorController::OnSizeChanged() {
  const float value = _sizeController->Value();
  // The text follows the slider even without a selection, as happens while SetSelectedElement
  // fills the sliders for a new element.
  _shownSize->Set(value);
  // A slider that only repeats the element's present size changes nothing, so the layout doesn't
  // become dirty.
  if (!_selectedElement || engine::NearlyEqual(value, _selectedElement->GetSizeInPercent())) return;
  _selectedElement->SetSizePercent(value);
  // A larger element can reach over the edge, so its place is corrected after resizing.
  _selectedElement->KeepInLayout();
  MarkDirty();
}

void CustomLayoutEditorController::OnOpacityChanged() {
  const float value = _opacityController->Value();
  _shownOpacity->Set(value);
  // Same test as for the size. Opacity doesn't affect the area, so KeepInLayout isn't needed
  // afterwards.
  if (!_selectedElement || engine::NearlyEqual(value, _selectedElement->GetOpacityInPercent())) return;
  _selectedElement->SetOpacityPercent(value);
  MarkDirty();
}

void CustomLayoutEditorController::Move(engine::Vec2 direction) {
  // Elements whose position can't be customized ignore the buttons, and the layout isn't marked
  // dirty.
  if (!_selectedElement || !_selectedElement->AllowPositionCustomization()) return;
  engine::Transform& transform = _selectedElement->GetTransform();
  const engine::Vec2 way = direction * _pixelsPerPress;
  transform.SetLocalPosition(transform.LocalPosition() + engine::Vec3{way.x, way.y, 0});
  _selectedElement->KeepInLayout();
  MarkDirty();
}

// --- Saving

void CustomLayoutEditorController::SetChanges(bool isDirty, bool resetToDefaultLayout) {
  // Both flags are set in one call, so that neither keeps a value from an earlier state.
  _isDirty = isDirty;
  _resetToDefaultLayout = resetToDefaultLayout;
}

core::LayoutSettings CustomLayoutEditorController::GetLayoutToSave() const {
  using enum core::LayoutSettings::ElementSettings::PositionTypes;
  // With the reset flag set, the caller gets default-constructed settings instead of a list of
  // elements.
  if (_resetToDefaultLayout || !_customLayoutController) return {};
  return _customLayoutController->CreateLayoutSettings(LocalToLayoutController);
}

void CustomLayoutEditorController::Save() {
  if (!_customLayoutController || !_onSaveCallback) return;
  // The layout is marked as saved only after the callback has returned.
  _onSaveCallback(GetLayoutToSave());
  MarkLayoutAsSaved();
}

void CustomLayoutEditorController::AskToSave() {
  if (!_customLayoutController || !_onSaveCallback) return;
  if (!HasChangesToSave()) return _uiManager->ShowMessageBox(_saveWhenNothingToSaveMessage, {});
  // The answer can come after this controller is gone, so the lambda holds a Ref and tests it
  // instead of capturing this.
  _uiManager->ShowMessageBox(_saveMessage, [self = engine::Ref(this)] {
    if (self) self->Save();
  });
}

void CustomLayoutEditorController::AskToReset() {
  const auto reset = [self = engine::Ref(this)] {
    if (!self) return;
    // A missing preset ends the reset here, before the selection is cleared.
    if (!self->ApplyDefaultPreset()) return kLog.Error("Can't find DefaultPreset");
    self->SelectNothing();  // an element that stays selected would leave its old values on the sliders
    self->ResetToDefault();
  };
  _uiManager->ShowMessageBox(_resetMessage, reset, true);
}

void CustomLayoutEditorController::Close() {
  // Without changes there is nothing to ask, so the editor closes at once.
  if (!HasChangesToSave()) return Leave();
  const auto save = [self = engine::Ref(this)] {
    if (!self) return;
    // Save comes first, since Leave tells the caller that the editor is closed. If the player
    // discards, only Leave runs, and the save callback isn't called.
    self->Save();
    self->Leave();
  };
  const auto discard = [self = engine::Ref(this)] {
    if (self) self->Leave();
  };
  _uiManager->ShowMessageBox(_exitWithUnsavedChangedMessage, save, true, discard);
}

void CustomLayoutEditorController::Leave() {
  if (_onCloseCallback) _onCloseCallback();
  SetVisible(false);
}

void CustomLayoutEditorController::SetVisible(bool value) {
  // Runs for showing as well as hiding, so no selection is carried from one opening to the next.
  SelectNothing();
  AbstractController::SetVisible(value);
}

}  // namespace ui
