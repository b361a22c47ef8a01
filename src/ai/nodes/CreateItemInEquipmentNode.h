#pragma once

#include <optional>

#include "ai/nodes/AbstractNodeWithAgent.h"
#include "items/equipment/Equipment.h"
#include "items/resources/ItemWithOptionalContainer.h"

namespace battle {
class BattleSession;
}
namespace core {
class EventManager;
}

namespace ai {

struct CreateItemInEquipmentNodeData {
  ENGINE_RECORD(CreateItemInEquipmentNodeData)
  std::optional<items::ItemWithOptionalContainer> Item;  // required
  // The slots that are tried first, before all others. Empty: the equipment's own order.
  std::vector<items::EquipmentSlotType> TargetSlotTypeByOrder;
};

// Gives a bot a new item: a full stack, or a firearm loaded with ammunition of the bot. Fails when the bot has no room
// for it.
class CreateItemInEquipmentNode final : public AgentNode<CreateItemInEquipmentNode, CreateItemInEquipmentNodeData> {
 public:
  ENGINE_TYPE(CreateItemInEquipmentNode)

 protected:
  bool OnInitialize() override;
  core::NodeState OnUpdate() override;

 private:
  void Fill(items::Item& item) const;
  std::vector<int32_t> GetSlotsOrder(const items::Item& item) const;
  void PublishChange(const items::Item& item) const;

  battle::BattleSession* _battleSession = nullptr;
  core::EventManager* _eventManager = nullptr;  // null: no events
};

}  // namespace ai
