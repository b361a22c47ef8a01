#pragma once

#include "engine/ui/Layout.h"
#include "ui/controllers/AbstractController.h"

namespace battle {
class IPhotoStudio;
}
namespace core {
class EventManager;
}
namespace engine {
class EventList;
}
namespace items {
class Item;
}

namespace ui {

class ButtonController;
class IItemSelectionController;
class ItemsContainerController;
class ItemView;
class TabBarController;

// A window for one container: its picture, and its content on the first tab.
class ItemContainerInformationController final : public GenericController<BaseView> {
 public:
  ENGINE_TYPE(ItemContainerInformationController)

  void InjectFrom(engine::Scope& scope) override;
  // Follows the container until the window closes. With `selfDropBanned`, its items can't be moved within it.
  void InitializeFrom(items::Item& item, IItemSelectionController& itemSelectionController, bool selfDropBanned);
  // Raised for clicks on the close button.
  engine::EventList& OnClose() const;

  using AbstractController::SetVisible;
  void SetVisible(bool value) override;

  void OnCreate() override;
  void OnDestroy() override { Clear(); }

 private:
  void OnAfterClose() override { Clear(); }
  void Clear();
  void ShowPicture(const items::Item& item) const;

  engine::Ref<ButtonController> _closeButton;
  engine::Ref<engine::RectTransform> _contentContainer;
  engine::Ref<ItemView> _itemView;
  engine::Ref<ItemsContainerController> _itemsContainerController;
  engine::Ref<TabBarController> _tabBarController;

  core::EventManager* _eventManager = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
  bool _isFollowing = false;
};

}  // namespace ui
