#pragma once

#include "engine/scope/EntryPoints.h"
#include "items/events/ItemEvents.h"

namespace core {
class EventManager;
}

namespace items {

class ItemsOperationContext;

// Handles items of players that break in a raid: some items fall off the character, and the content of containers falls
// out. Only the authority makes these items appear in the world.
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
