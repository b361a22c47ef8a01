#pragma once

#include <cstdint>

#include "engine/assets/Asset.h"
#include "engine/base/Event.h"

namespace engine {
class Sprite;
}

namespace items {
class Item;
}

namespace battle {

// Who shows the icon of an item.
class IIconListener {
 public:
  virtual ~IIconListener() = default;

  // Of the item that it asked for last. The studio keeps both here, so that the request ends with who made it.
  int32_t ItemConfigurationHash = 0;
  engine::Subscription IconRequest;

  // None when there is no icon.
  virtual void SetItemIcon(const engine::AssetRef<engine::Sprite>& sprite) = 0;
  virtual void SetBusyIndicatorVisible(bool visible) = 0;
};

class IPhotoStudio {
 public:
  virtual ~IPhotoStudio() = default;

  // Has the icon shown, at once or later; without an item, only withdraws what was asked for before. `recursive` icons
  // show the item with all that is attached to it.
  virtual void SetItemIcon(const items::Item* item, IIconListener& itemView, bool recursive) = 0;
  virtual void CancelRequestForItemView(IIconListener& itemView) = 0;
};

}  // namespace battle
