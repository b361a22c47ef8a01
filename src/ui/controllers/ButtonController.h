#pragma once

#include "engine/locale/LocalizedString.h"
#include "engine/ui/Widgets.h"
#include "ui/controllers/AbstractController.h"

namespace engine {
class LocalizedText;
}

namespace ui {

// The button of all screens, on the object that takes the click.
class ButtonController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ButtonController)

  engine::EventList& OnClick() const { return Button().OnClick(); }
  void SetInteractable(bool interactable) const { Button().SetInteractable(interactable); }
  // As if the player did.
  void Click() const { Button().Click(); }

  void SetName(const engine::LocalizedString& name) const;
  // Not to be clicked, and showing instead of its name that something is under way.
  void SetOperationInProgress(bool inProgress) const;
  void SetAlertVisible(bool visible) const;

 private:
  engine::Button& Button() const { return *Find<engine::Button>(); }

  engine::Ref<engine::LocalizedText> _nameLabel;
  engine::Ref<BaseView> _busyIndicator;
  engine::Ref<BaseView> _alertView;
};

}  // namespace ui
