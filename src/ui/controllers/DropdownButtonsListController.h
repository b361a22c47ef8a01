#pragma once

#include <functional>
#include <vector>

#include "engine/locale/LocalizedString.h"
#include "ui/controllers/AbstractController.h"
#include "ui/controllers/DropdownListView.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"

namespace ui {

class ButtonController;

// A drop-down list of buttons, each with its callback.
class DropdownButtonsListController final : public GenericController<DropdownListView> {
 public:
  ENGINE_TYPE(DropdownButtonsListController)

  struct DropdownButtons {
    engine::LocalizedString Text;
    std::function<void()> Callback;
  };

  // Replaces all buttons of the list.
  void InitializeFrom(const std::vector<DropdownButtons>& buttons, bool isOpenState);
  void SetState(bool isOpen) const { View().SetState(isOpen); }

 private:
  GrowOnlyBehaviourPool _buttonsPool;
  std::vector<engine::Ref<ButtonController>> _buttonsList;
};

}  // namespace ui
