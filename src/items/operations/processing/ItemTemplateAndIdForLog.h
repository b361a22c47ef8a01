#pragma once

#include <span>
#include <string>

#include "items/dto/ItemDto.h"
#include "items/model/Item.h"

namespace items {

// Lists items for a log entry: "(template;id)" for each item and for all of its content.
class ItemTemplateAndIdForLog {
 public:
  void Append(const Item& item);
  void Append(std::span<const ItemWithContainerDto> items);

  // Empty when the list has no items.
  std::string ToString() const { return _text.empty() ? std::string() : "ItemTemplateAndId" + _text; }
  std::string ToLogText() const { return ToString(); }

 private:
  void Append(const core::UniqueId& templateId, const core::UniqueId& id);

  std::string _text;
};

}  // namespace items
