#pragma once

#include <memory>
#include <vector>

#include "items/containers/ItemsContainer.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace items {
struct Letter;
}

namespace ui {

// The items that are left in a letter, placed in a grid for the screens. The items are copies with the ids from the
// letter's records: the real items are created when the player takes them.
class LetterItemsContext {
 public:
  // `width` is the number of columns on the screen. Both repositories have to outlive this object.
  LetterItemsContext(const items::Letter& letter, int32_t width,
                     const items::IItemTemplatesRepository& itemTemplatesRepository,
                     const items::IItemPresetDataRepository& itemPresetDataRepository);

  items::ItemsContainer& ItemsContainer() const { return *_itemsContainer; }
  const std::vector<items::ItemPtr>& ItemsCache() const { return _itemsCache; }

  // Removes the items that are no longer in the letter. The others keep their places.
  void RemoveTaken(const items::Letter& letter);

 private:
  void CreateItems(const items::Letter& letter);
  void LayOut(int32_t width);

  UiItemsManager _itemsManager;
  std::unique_ptr<items::ItemsContainer> _itemsContainer;
  std::vector<items::ItemPtr> _itemsCache;
};

}  // namespace ui
