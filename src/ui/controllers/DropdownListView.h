#pragma once

#include "engine/locale/LocalizedString.h"
#include "ui/framework/BaseView.h"
#include "ui/framework/GenericSwitcher.h"

namespace ui {

class ButtonController;

// A button that opens and closes a list below it.
class DropdownListView final : public BaseView {
 public:
  ENGINE_TYPE(DropdownListView)

  engine::SceneObject& ElementsRoot() const { return *_elementsRoot.Get(); }
  void SetState(bool isOpen);
  // Of the button.
  void SetText(const engine::LocalizedString& text) const;
  void SetTextVisible(bool visible) const;
  void SetAlertVisible(bool visible) const;

  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

 private:
  engine::Ref<engine::SceneObject> _elementsRoot;
  engine::Ref<ButtonController> _switchButton;
  GenericSwitcher<bool> _stateSwitcher;  // what is seen of the open list, and of the closed one
  bool _state = false;                   // open

  bool _hideTextOnStart = false;
  bool _setTextOnStart = false;
  engine::LocalizedString _textLocalizedString;
  bool _setStateByEnable = false;  // whenever it is shown, to this one
  bool _stateByEnable = false;
};

}  // namespace ui
