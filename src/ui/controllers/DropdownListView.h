#pragma once

#include "engine/locale/LocalizedString.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/style/GenericSwitcher.h"

namespace ui {

class ButtonController;

// A button that opens and closes a list below it.
class DropdownListView final : public BaseView {
 public:
  ENGINE_TYPE(DropdownListView)

  engine::SceneObject& ElementsRoot() const { return *_elementsRoot; }
  void SetState(bool isOpen);
  // Sets the text of the button.
  void SetText(const engine::LocalizedString& text) const;
  void SetTextVisible(bool visible) const;
  void SetAlertVisible(bool visible) const;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::SceneObject> _elementsRoot;
  engine::Ref<ButtonController> _switchButton;
  GenericSwitcher<bool> _stateSwitcher;  // shows the parts of the open or the closed list
  bool _state = false;                   // whether the list is open

  bool _hideTextOnStart = false;
  bool _setTextOnStart = false;
  engine::LocalizedString _textLocalizedString;
  bool _setStateByEnable = false;  // whether showing the view sets the list to the value of the next field
  bool _stateByEnable = false;
};

}  // namespace ui
