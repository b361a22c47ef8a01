/*
 * Checks that a DisableAfter component with a duration of 0.5 switches its object off between 0.4
 * and 0.8 seconds after activation, and that a second activation gets the full time again, not a
 * remainder.
 */
#include <gtest/gtest.h>

#include "battle/Register.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Template.h"
#include "engine/scenetest/HeadlessApp.h"
#include "engine/types/TypeRegistry.h"

namespace battle {

TEST(DisableAfter, CountsAnewEachTime) {
  RegisterTypes(engine::TypeRegistry::Shared());
  engine::HeadlessApp app;
  app.Assets().AddFile("Spark", R"({"format": 1, "objects": [{"name": "Spark", "components": [
      {"type": "DisableAfter", "_duration": 0.5}]}]})");
  engine::SceneObject& spark = *Instantiate(app.LoadTemplate("Spark"));
  for (int i = 0; i < 2; ++i) {
    spark.SetActive(true);
    app.Step(0.4);
    EXPECT_TRUE(spark.IsActiveSelf());
    app.Step(0.4);
    EXPECT_FALSE(spark.IsActiveSelf());
  }
}

}  // namespace battle
