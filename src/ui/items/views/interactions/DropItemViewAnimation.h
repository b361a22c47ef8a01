#pragma once

#include <unordered_map>

#include "core/values/UniqueId.h"
#include "engine/scope/EntryPoints.h"
#include "engine/tween/Tween.h"
#include "engine/ui/RectTransform.h"
#include "ui/framework/data/BaseView.h"
#include "ui/framework/data/GrowOnlyBehaviourPool.h"

namespace battle {
class IPhotoStudio;
}
namespace items {
class Item;
}

namespace ui {

class ItemView;

// Animates items that fly to their new cells, and disappear there. Lies over the screens.
class DropItemViewAnimation final : public BaseView, public engine::IInjectable {
 public:
  ENGINE_TYPE(DropItemViewAnimation)

  void InjectFrom(engine::Scope& scope) override;

  // Starts at the item's current place. If the item is already flying, the animation begins anew.
  void Play(const items::Item& item, const ItemView& targetView);
  void Play(const items::Item& item, const engine::RectTransform& target);
  // Starts at a point of the screen.
  void Play(const items::Item& item, engine::Vec2 screenPosition, const ItemView& targetView);

 private:
  // Both points are in the view's own space.
  void Play(const items::Item& item, engine::Vec2 from, engine::Vec2 to);

  float _animationDuration = 0.5f;  // seconds
  GrowOnlyBehaviourPool _pool;
  std::unordered_map<core::UniqueId, engine::Tween> _playingSequences;
  battle::IPhotoStudio* _photoStudioManager = nullptr;
};

}  // namespace ui
