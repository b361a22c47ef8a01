#pragma once

#include <memory>
#include <vector>

#include "items/containers/ItemsContainer.h"
#include "ui/items/views/item/UiItemsManager.h"

namespace items {
struct Letter;
}

namespace ui {

// What is left to take from a letter, laid out in a grid for the screens. These are copies under the ids of the
// letter's records: real items come into being when they are taken.
class LetterItemsContext {
 public:
  // As many columns as the screen has. Both repositories have to outlive it.
  LetterItemsContext(const items::Letter& letter, int32_t width,
                     const items::IItemTemplatesRepository& itemTemplatesRepository,
                     const items::IItemPresetDataRepository& itemPresetDataRepository);

  items::ItemsContainer& ItemsContainer() const { return *_itemsContainer; }
  const std::vector<items::ItemPtr>& ItemsCache() const { return _itemsCache; }

  // Takes out what isn't in the letter any more. The rest stays where it lies.
  void RemoveTaken(const items::Letter& letter);

 private:
  void CreateItems(const items::Letter& letter);
  void LayOut(int32_t width);

  UiItemsManager _itemsManager;
  std::unique_ptr<items::ItemsContainer> _itemsContainer;
  std::vector<items::ItemPtr> _itemsCache;
};

}  // namespace ui
