/*
 * Turns the records of a letter into displayable item copies and packs them into a grid of a given
 * width. The constructor first creates the copies and then lays them out, since the height of the
 * grid depends on all of them. Later, RemoveTaken compares the copies with the letter by id and
 * drops those whose records are gone, without a new layout.
 */
#include "ui/rewards/LetterItemsContext.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "items/containers/ItemsContainerSizeCalculator.h"
#include "items/mailbox/ItemsReward.h"

namespace ui {

static const engine::Logger kLog = engine::Logger::Get("LetterItemsContext");

LetterItemsContext::LetterItemsContext(const items::Letter& letter, int32_t width,
                                       const items::IItemTemplatesRepository& itemTemplatesRepository,
                                       const items::IItemPresetDataRepository& itemPresetDataRepository)
    : _itemsManager(itemTemplatesRepository, itemPresetDataRepository) {
  CreateItems(letter);
  LayOut(width);
}

void LetterItemsContext::CreateItems(const items::Letter& letter) {
  const auto* reward = letter.GetReward<items::ItemsReward>();
  // A letter without items leaves the cache empty. LayOut still creates a container, so
  // ItemsContainer() has something to return.
  if (!reward) return;
  for (const items::ItemWithContainerDto& record : reward->Items) {
    items::ItemPtr item = _itemsManager.GetItemFromRewardDto(record);
    if (!item) {
      kLog.Error("Can't create item from template {TemplateId}", record.Item.TemplateId);
      // The cache can become shorter than the list of records, so an index in one must not be used
      // in the other.
      continue;
    }
    item->SetRotated(false);
    _itemsCache.push_back(std::move(item));
  }
}

void LetterItemsContext::LayOut(int32_t width) {
  items::ItemsContainerSizeCalculator calculator;
  calculator.InitializeFrom(width);
  std::vector<items::Cell> cells;
  // The cells keep the order of the cache: cells[2] belongs to _itemsCache[2]. Items are added to
  // the real container in a second pass, because its size is known only after this one.
  for (const items::ItemPtr& item : _itemsCache) cells.push_back(calculator.AddItem(*item, true));
  const items::ItemSize size = calculator.FindMinimalContainerDimensions();
  _itemsContainer = std::make_unique<items::ItemsContainer>(nullptr, size.Width, size.Height);
  _itemsContainer->SetInspected(true);
  for (size_t i = 0; i < cells.size(); ++i) {
    items::Item& item = *_itemsCache[i];
    // An item without a cell is logged and stays in the cache, though it has no place in the grid.
    if (cells[i] == items::Cell::None || !_itemsContainer->AddItem(item, cells[i]))
      kLog.Error("Can't add item to mailbox container {ItemTemplateId}", item.TemplateId());
  }
}

void LetterItemsContext::RemoveTaken(const items::Letter& letter) {
  const auto* reward = letter.GetReward<items::ItemsReward>();
  // If the letter has no item reward any more, isLeft is false for each copy and all are removed.
  std::erase_if(_itemsCache, [&](const items::ItemPtr& item) {
    const bool isLeft = reward && std::ranges::any_of(reward->Items, [&](const items::ItemWithContainerDto& record) {
                          return record.Item.Id == item->Id();
                        });
    if (isLeft) return false;
    // The item leaves the grid while the cache still holds its pointer, which erase_if drops
    // afterwards.
    _itemsContainer->RemoveItem(*item);
    return true;
  });
}

}  // namespace ui
