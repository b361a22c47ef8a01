#pragma once

#include "engine/scope/EntryPoints.h"
#include "items/events/ItemEvents.h"

namespace core {
class EventManager;
}

namespace items {

class ItemsOperationContext;

// Sees to what players carry when it breaks in a raid: some things fall off them, and all that was inside. Only the
// authority lets them appear in the world.
class ItemBreakHandler final : public engine::IStartable {
 public:
  ItemBreakHandler(core::EventManager& eventManager, ItemsOperationContext& context, bool authoritative)
      : _eventManager(eventManager), _context(context), _authoritative(authoritative) {}
  ~ItemBreakHandler() override;

  void Start() override;

 private:
  void HandleBroken(Item& item);
  void TakeOff(Item& item, int32_t ownerId);
  void TakeOutContents(Item& item);
  void Spawn(const Item& item, const core::UniqueId& sourceId, float delay);

  core::EventManager& _eventManager;
  ItemsOperationContext& _context;
  const bool _authoritative;
};

}  // namespace items
