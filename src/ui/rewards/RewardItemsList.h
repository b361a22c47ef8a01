#pragma once

#include <span>
#include <vector>

#include "items/spawn/ItemPresets.h"
#include "ui/framework/GenericListController.h"
#include "ui/items/views/item/ItemView.h"

namespace battle {
class IPhotoStudio;
}
namespace engine {
class Scope;
}
namespace items {
enum class ItemStatusId : int32_t;
class ItemsRewardData;
struct ItemWithOptionalContainer;
}  // namespace items

namespace ui {

class IUiItemsManager;

// The rewards of a screen, each as a cell with an item that stands for it. A described field of the screen's
// controller:
//
//   "_rewardContainer": {"_list": {"_pool": {"_template": {"asset": "UI/Items/ItemView"}}, "_listItemsRoot": ...}}
class RewardItemsList final {
 public:
  ENGINE_RECORD(RewardItemsList)
  void InjectFrom(engine::Scope& scope);

  int32_t Count() const { return _list.Count(); }
  engine::SceneObject* ItemsRoot() const { return _list.ItemsRoot(); }
  // Its items are marked as new. Taps go to the handler, which outlives the list.
  void Add(const items::ItemsRewardData& reward, ItemView::IClickEventsHandler& clickHandler);
  void Add(const items::ItemWithOptionalContainer& description, items::ItemStatusId statuses,
           ItemView::IClickEventsHandler& clickHandler);
  // Ends the items as well.
  void Clear();

 private:
  void Show(std::span<const items::ItemPtr> items, items::ItemStatusId statuses,
            ItemView::IClickEventsHandler& clickHandler);

  GenericListController _list;
  std::vector<items::ItemPtr> _items;
  IUiItemsManager* _uiItemsManager = nullptr;
  const items::IItemTemplatesRepository* _itemTemplatesRepository = nullptr;
  const items::IItemPresetDataRepository* _itemPresetDataRepository = nullptr;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
};

// Gives back what was made for a screen to show, and empties the list. Examples of templates are there once for all
// screens, and stay.
void ReleaseUiItems(IUiItemsManager& uiItemsManager, std::vector<items::ItemPtr>& items);

}  // namespace ui
