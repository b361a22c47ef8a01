/*
 * Collects one text from live items or from their dtos, adding each container before its content.
 * Calls add up, so one object can list several items.
 */
#include "items/operations/processing/ItemTemplateAndIdForLog.h"

#include "items/model/IItemsContainer.h"

namespace items {

void ItemTemplateAndIdForLog::Append(const Item& item) {
  Append(item.TemplateId(), item.Id());
  if (!item.IsContainer()) return;
  for (const Item& inside : item.Container()->GetItems(true)) Append(inside.TemplateId(), inside.Id());
}

void ItemTemplateAndIdForLog::Append(std::span<const ItemWithContainerDto> items) {
  for (const ItemWithContainerDto& entry : items) {
    Append(entry.Item.TemplateId, entry.Item.Id);
    // A dto may come without a container, or with one that has no list of items; both give just
    // the entry of the item itself.
    if (!entry.Container || !entry.Container->Items) continue;
    for (const ItemDto& inside : *entry.Container->Items) Append(inside.TemplateId, inside.Id);
  }
}

// Item 1 of template A with item 2 of template B inside gives "(A;1)(B;2)".
void ItemTemplateAndIdForLog::Append(const core::UniqueId& templateId, const core::UniqueId& id) {
  _text += "(" + templateId.ToString() + ";" + id.ToString() + ")";
}

}  // namespace items
