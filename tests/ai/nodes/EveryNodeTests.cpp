#include "NodeFixture.h"
#include "aitest/BotFight.h"
#include "core/serial/JsonAbstractionSerializer.h"
#include "engine/serial/TypeNames.h"
#include "engine/types/TypeRegistry.h"

namespace ai {

using core::AbstractNode;

// A guard with an enemy before it, as most nodes need.
class EveryNode : public BotFight {};

// Each node that authors of scripts can use has to be read, run and stopped with only its defaults. A node may log
// that it lacks data; it must neither throw nor end the program.
TEST_F(EveryNode, CanBeReadRunAndStopped) {
  AIAgent& agent = AddBot(1);
  AddTarget(2, {0, 0, 12});
  Run(60);
  core::Blackboard variables(agent.Behavior->Blackboard());
  const core::JsonAbstractionSerializer json(types, core::JsonAbstractionSerializer::Form::DesignData);
  int count = 0;
  for (const engine::TypeInfo* type : engine::TypeRegistry::Shared().DerivedFrom(engine::TypeOf<AbstractNode>())) {
    const uint16_t id = engine::TypeRegistry::Shared().IdOf(*type);
    if (id == engine::TypeRegistry::kNoId || !type->CanCreate()) continue;
    SCOPED_TRACE(type->Name());
    // Nodes with children get a child. All other nodes ignore these members.
    const std::string text = engine::WithTypeIds(
        "{\"$type\": " + std::to_string(id) +
        R"(, "_child": {"$type": "@WaitNode"}, "_children": [{"$type": "@WaitNode"}, {"$type": "@WaitNode"}]})");
    ASSERT_NO_THROW({
      const auto made = json.DeserializeObject<std::unique_ptr<AbstractNode>>(text);
      const std::unique_ptr<AbstractNode> node = made->Clone();
      node->InitializeFrom(Manager().Context(), variables);
      node->Update();
      Run(2);
      node->Update();
      node->Stop();
      node->Shutdown();
    });
    ++count;
  }
  EXPECT_GT(count, 100);
}

}  // namespace ai
