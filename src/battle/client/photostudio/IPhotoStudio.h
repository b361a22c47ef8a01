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

// A view that shows the icon of an item.
class IIconListener {
 public:
  virtual ~IIconListener() = default;

  // Written by the studio: the item that was requested last. The request ends when the view is destroyed.
  int32_t ItemConfigurationHash = 0;
  engine::Subscription IconRequest;

  // An empty reference when there is no icon.
  virtual void SetItemIcon(const engine::AssetRef<engine::Sprite>& sprite) = 0;
  virtual void SetBusyIndicatorVisible(bool visible) = 0;
};

class IPhotoStudio {
 public:
  virtual ~IPhotoStudio() = default;

  // Requests the icon, which is shown at once or later; replaces the view's earlier request. Without an item, only
  // cancels that request. `recursive` icons show the item with all its attachments.
  virtual void SetItemIcon(const items::Item* item, IIconListener& itemView, bool recursive) = 0;
  virtual void CancelRequestForItemView(IIconListener& itemView) = 0;
};

}  // namespace battle
