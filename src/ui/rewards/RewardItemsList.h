#pragma once

#include <span>
#include <vector>

#include "items/spawn/ItemPresets.h"
#include "ui/framework/lists/GenericListController.h"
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

// The rewards of a screen, each shown as the cell of an example item. A described field of the screen's
// controller:
//
//   "_rewardContainer": {"_list": {"_pool": {"_template": {"asset": "UI/Items/ItemView"}}, "_listItemsRoot": ...}}
class RewardItemsList final {
 public:
  ENGINE_RECORD(RewardItemsList)
  void InjectFrom(engine::Scope& scope);

  int32_t Count() const { return _list.Count(); }
  engine::SceneObject* ItemsRoot() const { return _list.ItemsRoot(); }
  // Marks the reward's items as new. The handler gets the taps on them, and has to outlive the list.
  void Add(const items::ItemsRewardData& reward, ItemView::IClickEventsHandler& clickHandler);
  void Add(const items::ItemWithOptionalContainer& description, items::ItemStatusId statuses,
           ItemView::IClickEventsHandler& clickHandler);
  // Clears the list, and removes the example items.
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

// Removes the items that were created for a screen, and empties the list. Examples of templates stay, since all screens
// share them.
void ReleaseUiItems(IUiItemsManager& uiItemsManager, std::vector<items::ItemPtr>& items);

}  // namespace ui
