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
  std::optional<items::ItemWithOptionalContainer> Item;  // has to be there
  // Where it goes, if it can; then come all other slots. Empty: where the equipment would put it.
  std::vector<items::EquipmentSlotType> TargetSlotTypeByOrder;
};

// Gives a bot a new item: a whole stack, or a firearm that is loaded from what the bot carries. Fails when there is no
// room for it.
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
  core::EventManager* _eventManager = nullptr;  // null: nobody is told
};

}  // namespace ai
