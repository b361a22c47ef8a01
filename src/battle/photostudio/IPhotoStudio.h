#pragma once

#include <cstdint>

#include "engine/assets/Asset.h"

namespace engine {
class Sprite;
}

namespace items {
class Item;
}

namespace battle {

// Who shows the icon of an item. It withdraws its request before it ends.
class IIconListener {
 public:
  virtual ~IIconListener() = default;

  // Of the item that it asked for last; the studio keeps it here.
  int32_t ItemConfigurationHash = 0;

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
